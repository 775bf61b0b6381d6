#pragma once
#include "gui/resolution/ResolutionBase.h"

#include <optional>

// Moves its object from its authored place. PositionSmall is added on all screens, PositionNormal or
// PositionBig on larger ones as well.
// No asset uses it yet.
class ResolutionPosition : public ResolutionBase {
  public:
    glm::vec2 PositionSmall{0, 0}, PositionNormal{0, 0}, PositionBig{0, 0};

    void ReScale() override;

  private:
    std::optional<glm::vec2> _original{};  // local position, with PositionNormal or PositionBig added
};
