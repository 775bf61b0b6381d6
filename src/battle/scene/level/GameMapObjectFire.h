#pragma once
#include "battle/scene/level/GameMapObject.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"

// A fire that spreads over the board, to all that is tagged "fire": the nearest first. A fire that the battle
// begins with burns everywhere at once.
class GameMapObjectFire : public GameMapObject {
  public:
    engine::Ref<engine::Object> FlameSpreadTemplate{};
    float InitialSpreadDelay = 0, SpreadDistanceDelayModifier = 0;  // seconds; for each unit of the way

    void Init(const engine::Json& data, bool instant) override;

    void OnStarted() override;

  private:
    engine::Routine Spread();
};
