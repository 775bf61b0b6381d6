#pragma once
#include "engine/core/Component.h"
#include "engine/data/EnumNames.h"

#include <glm/vec3.hpp>

// Swings around the place where it begins.
class SinusTransform : public engine::Component {
  public:
    enum class TimerType { None, Single, Vector };

    glm::vec3 Position{0};  // how far
    TimerType PositionTimerType = TimerType::None;
    float PositionTimerSingle = 0;     // how fast along all axes
    glm::vec3 PositionTimerVector{0};  // ... or along each

    void OnStarted() override;
    void OnFrame() override;

  private:
    glm::vec3 _orgPosition{0};
};
ENUM_NAMES(SinusTransform::TimerType, None, Single, Vector)
