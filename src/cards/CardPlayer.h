#pragma once
#include "state/codes/CardCodes.h"
#include "state/codes/HeroEffect.h"

#include <cstdint>

// What cards need to know of a hero on the board.
class CardPlayer {
  public:
    // The hero's values are in one record because GameHero already has functions with their names.
    struct State {
        bool IsAlly = false;
        bool PlayCardAllowed = false, CanAttack = false, CanMove = false, CanSprint = false;
        HeroClass Class = HeroClass::None;
        int32_t Life = 0, Power = 0, AttacksLeft = 0, Range = 0;
    };

    virtual ~CardPlayer() = default;
    virtual State ForCards() const = 0;
    // True if the effect is on the hero, whatever its value.
    virtual bool HasEffect(HeroEffect effect) const = 0;
    virtual int32_t GetEffect(HeroEffect effect) const = 0;  // value of the effect; -1: not on the hero
    // Whether this card of the catalogue is in play on the hero.
    virtual bool HasRealCard(int32_t realCardID) const = 0;
};
