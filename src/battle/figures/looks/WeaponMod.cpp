#include "battle/figures/looks/WeaponMod.h"

#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"

AUTHORED(WeaponMod, Component, WeaponSoundType);

void WeaponMod::Process(const GameHero& hero) const {
    if (hero.Animator()) hero.Animator()->SoundAttackType = WeaponSoundType;
}
