#pragma once
#include "engine/scene/Renderer.h"

namespace engine {

// A line through any number of points, from one colour and width to another.
class LineRenderer : public Renderer {
  public:
    engine::Bounds Bounds() const override;

    std::vector<glm::vec3> Points{};
    bool InWorld = true;  // points are in world space, else relative to the object
    Color StartColor{}, EndColor{};
    float StartWidth = 0.1f, EndWidth = 0.1f;

  protected:
    void Show(DrawList& list) override;

  private:
    std::vector<glm::vec3> WorldPoints() const;
};

}  // namespace engine
