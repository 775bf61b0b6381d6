#pragma once
#include "battle/figures/animators/HeroAnimator.h"

// For models that show nothing of what happens to them.
class EmptyAnimator : public HeroAnimator {};
