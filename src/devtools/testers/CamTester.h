#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

class LevelCamera;

// The battle's camera over a board without a battle: a finger drags it. Obstacles look different at each
// start.
class CamTester : public engine::Component {
  public:
    engine::Ref<engine::Object> LevelTemplate{};      // the board is below it
    engine::Ref<engine::Object> ObstacleContainer{};  // optional

    void OnCreated() override;
    void OnFrame() override;

  private:
    engine::Ref<LevelCamera> _camera{};
    bool _dragging = false;
};
