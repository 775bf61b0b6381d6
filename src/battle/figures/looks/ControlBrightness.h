#pragma once
#include "engine/core/Component.h"

class GameUnit;

// How bright a whole unit is, for clips to change.
// No asset uses it yet.
class ControlBrightness : public engine::Component {
  public:
    float Brightness = 1;

    static void Set(const GameUnit& unit, float brightness);  // also for parts that are switched off

    void OnFrame() override;

  private:
    float _lastBrightness = -1;
};
