#pragma once
#include "engine/core/Component.h"

#include <memory>

namespace engine {
class MeshRenderer;
class Texture;
}  // namespace engine

// Lets a model blink. Off on the board, where figures are too small to see it; MakeIntoDisplayModel switches
// it on.
// No asset uses it yet.
class BlinkEyes : public engine::Component {
  public:
    engine::Ref<engine::MeshRenderer> EyeRenderer{};
    std::shared_ptr<engine::Texture> TextureMain{}, TextureBlink{};
    float Interval = 0, IntervalRange = 0, Duration = 0, DurationRange = 0;  // seconds

    void OnStarted() override;
    void OnFrame() override;

  private:
    float _timer = 0;
    bool _isBlinking = false;
};
