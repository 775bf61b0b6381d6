#pragma once
#include "battle/figures/animators/HeroAnimator.h"

// For models without animations.
class EmptyAnimator : public HeroAnimator {};
