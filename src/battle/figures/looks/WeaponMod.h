#pragma once
#include "engine/core/Component.h"
#include "foundation/sound/SoundConfig.h"

class GameHero;

// How a weapon sounds. Applied to the hero once his look has been chosen.
class WeaponMod : public engine::Component {
  public:
    AttackWeaponType WeaponSoundType = AttackWeaponType::NA;

    void Process(const GameHero& hero) const;
};
