#pragma once
#include "battle/figures/animators/HeroAnimator.h"

// For models without animations.
// No asset uses it yet.
class EmptyAnimator : public HeroAnimator {};
