#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <glm/vec3.hpp>
#include <vector>

class OverlayTile;
namespace engine {
class SpriteRenderer;
}

// The marker on a tile that was tapped once. It hovers over a unit that stands there.
class Indicator : public engine::Component {
  public:
    engine::Ref<engine::Object> MainIndicator{};  // the part that hovers

    void Show(OverlayTile& tile, engine::Color color);
    void Hide();

    void OnCreated() override;

  private:
    std::vector<engine::Ref<engine::SpriteRenderer>> _sprites{};
    glm::vec3 _mainPositionOriginal{0};
};
