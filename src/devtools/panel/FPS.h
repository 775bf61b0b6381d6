#pragma once
#include "engine/core/Component.h"

namespace engine {
class Label;
}

// Tells how fast the client draws: the mean of the frames' own rates, on its object's label. It shows while
// the debug log is on.
class FPS : public engine::Component {
  public:
    float updateInterval = 0.5F;  // seconds of game time that one number stands for

    void OnStarted() override;
    void OnFrame() override;

  private:
    void ShowRate();
    void BeginWindow();

    engine::Ref<engine::Label> _label{};
    float accum = 0, timeleft = 0;
    int frames = 0;
};
