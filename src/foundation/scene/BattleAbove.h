#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <string>

namespace engine {
class Object;
}

// What the floors below the battle ask of it.
class BattleAbove : public engine::Upward<BattleAbove> {
  public:
    virtual ~BattleAbove() = default;
    virtual int32_t GameID() const { return 0; }  // of the open one: orders that name none are about it
    virtual engine::Object* SoundPlace() const { return nullptr; }  // its sounds lie below it, and end with it
    // A hero as he looks outside of battles.
    virtual engine::Object* MakeFigure(const std::string& /*model*/) const { return nullptr; }
};
