#pragma once
#include "engine/core/Component.h"
#include "engine/data/EnumNames.h"

#include <glm/vec3.hpp>

// Swings its object around the place where the object starts.
// No asset uses it yet.
class SinusTransform : public engine::Component {
  public:
    enum class TimerType { None, Single, Vector };

    glm::vec3 Position{0};  // how far the object swings along each axis
    TimerType PositionTimerType = TimerType::None;
    float PositionTimerSingle = 0;     // radians a second, along all axes
    glm::vec3 PositionTimerVector{0};  // radians a second, along each axis

    void OnStarted() override;
    void OnFrame() override;

  private:
    glm::vec3 _orgPosition{0};
};
ENUM_NAMES(SinusTransform::TimerType, None, Single, Vector)
