#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <string>

namespace engine {
class Object;
}

// Gives code of lower folders access to the battle.
class BattleAbove : public engine::Upward<BattleAbove> {
  public:
    virtual ~BattleAbove() = default;
    virtual int32_t GameID() const { return 0; }  // of the open battle: orders that name none are about it
    // the object for the battle's sounds, which end with it
    virtual engine::Object* SoundPlace() const { return nullptr; }
    // The figure of a hero outside of battles.
    virtual engine::Object* MakeFigure(const std::string& /*model*/) const { return nullptr; }
};
