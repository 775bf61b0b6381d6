#pragma once
#include "engine/core/Component.h"
#include "engine/core/Curve.h"
#include "engine/data/EnumNames.h"

#include <glm/vec2.hpp>

namespace engine {
class Image;
}

// A streak of light that wanders along an edge of a card, again and again.
class CardGlow2 : public engine::Component {
  public:
    enum class Direction { Up, Down, Left, Right };

    Direction MoveDirection = Direction::Up;
    float Duration = 1, MoveSpeed = 0, RotationSpeed = 0;
    engine::Curve ScaleCurve{}, AlphaCurve{};  // over one run

    void Init();
};
ENUM_NAMES(CardGlow2::Direction, Up, Down, Left, Right)
