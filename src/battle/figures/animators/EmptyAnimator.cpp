/*
 * Registers an animator that takes its behaviour unchanged from HeroAnimator.
 */
#include "battle/figures/animators/EmptyAnimator.h"

#include "engine/authored/Registry.h"

AUTHORED(EmptyAnimator, HeroAnimator);
