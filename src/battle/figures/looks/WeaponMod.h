#pragma once
#include "engine/core/Component.h"
#include "foundation/sound/SoundConfig.h"

class GameHero;

// How a weapon sounds. The hero asks all that are left on him once his look is chosen.
class WeaponMod : public engine::Component {
  public:
    AttackWeaponType WeaponSoundType = AttackWeaponType::NA;

    void Process(const GameHero& hero) const;
};
