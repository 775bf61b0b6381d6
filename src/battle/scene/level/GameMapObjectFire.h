#pragma once
#include "battle/scene/level/GameMapObject.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"

// A fire that spreads over the board, to points that are tagged "fire": the nearest first, and only some of
// the farther ones. A fire that the battle begins with shows all its flames at once.
class GameMapObjectFire : public GameMapObject {
  public:
    engine::Ref<engine::Object> FlameSpreadTemplate{};
    float InitialSpreadDelay = 0, SpreadDistanceDelayModifier = 0;  // seconds; seconds a unit of distance

    void Init(const engine::Json& data, bool instant) override;

    void OnStarted() override;

  private:
    engine::Routine Spread();
};
