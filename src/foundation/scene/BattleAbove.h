#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <string>

namespace engine {
class Object;
}

// Gives access to the battle to lower code, which can't include src/battle.
class BattleAbove : public engine::Upward<BattleAbove> {
  public:
    virtual ~BattleAbove() = default;
    virtual int32_t GameID() const { return 0; }  // id of the open battle, for orders that name no battle
    // The object that holds the battle's sounds: they end when it is destroyed.
    virtual engine::Object* SoundPlace() const { return nullptr; }
    // Makes a hero's figure for use outside of battles.
    virtual engine::Object* MakeFigure(const std::string& /*model*/) const { return nullptr; }
};
