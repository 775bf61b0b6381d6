#pragma once
#include "engine/render/Sprite.h"
#include "engine/scene/Renderer.h"

namespace engine {

// Shows a picture in the world, on the plane of its object.
class SpriteRenderer : public Renderer {
  public:
    engine::Bounds Bounds() const override;
    glm::vec2 DrawnSize() const;  // in units, before the object's own scale

    std::shared_ptr<engine::Sprite> Sprite{};
    engine::Color Color{};
    glm::vec2 Size{0, 0};  // 0: the picture's own size
    bool FlipX = false, FlipY = false;

  protected:
    void Show(DrawList& list) override;

  private:
    engine::Bounds Local() const;
};

}  // namespace engine
