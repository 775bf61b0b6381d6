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
    engine::Curve ScaleCurve{}, AlphaCurve{};  // size and opacity during one run

    void Init();  // starts at a random point of a run
    void OnStarted() override;
    void OnFrame() override;

  private:
    void FindParts();
    void BeginLater();
    void ResetTimer();  // starts a new run
    void Refresh();
    bool GoesAcross() const { return MoveDirection != Direction::Up && MoveDirection != Direction::Down; }

    engine::Ref<engine::Image> _image{};
    float _moveMod = 1, _rotationMod = 1, _scaleMod = 1, _timeMod = 1;
    glm::vec2 _anchorMin{0, 0}, _anchorMax{0, 0};
    float _timer = 0;
    bool _running = false;
};
ENUM_NAMES(CardGlow2::Direction, Up, Down, Left, Right)
