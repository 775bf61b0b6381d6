#pragma once
#include "engine/core/Upward.h"
#include "state/codes/CardCodes.h"

#include <cstdint>
#include <optional>

namespace engine {
class Json;
}

// What the records need from the battle on the board, whose code lies above theirs. Without a board, the
// defaults below hold.
class RunningBattle : public engine::Upward<RunningBattle> {
  public:
    struct SelectedHero {
        int32_t HeroID = 0;
        HeroClass Class = HeroClass::None;
        int32_t PowerCost = 0;
    };

    virtual ~RunningBattle() = default;
    virtual void LoadBattle(const engine::Json& /*reply*/) {}
    virtual void LeaveBattle() {}
    virtual int32_t CurrentBattle() { return 0; }          // id of the battle on the board; 0: none
    virtual bool BattleMayHurry() const { return false; }  // a board is shown, and no story plays on it
    virtual std::optional<SelectedHero> SelectedOwnHero() { return {}; }
};
