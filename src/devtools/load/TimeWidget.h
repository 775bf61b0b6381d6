#pragma once
#include "engine/core/Component.h"

// How often something happens in a second, on its object's label.
class TimeWidget : public engine::Component {
  public:
    float Interval = 5;  // seconds of game time that one number stands for

    void AddCount() { ++_count; }

    void OnFrame() override;

  private:
    int32_t _count = 0;
    float _passed = 0;
};
