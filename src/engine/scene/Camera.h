#pragma once
#include "engine/core/Component.h"
#include "engine/core/Layers.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"

#include <memory>
#include <optional>

namespace engine {

// Looks along its object's forward direction. Screen points are pixels from the bottom left; their z is the
// depth.
class Camera : public Component, public Viewer {
  public:
    // The first working camera with IsMain, else the first working one. Null if there is none.
    static Camera* Main();

    CameraView View() const;
    Ray ScreenRay(glm::vec2 pixel) const { return View().ScreenRay(pixel); }
    glm::vec3 WorldToScreen(glm::vec3 point) const { return View().WorldToScreen(point); }
    glm::vec3 WorldToViewport(glm::vec3 point) const { return View().WorldToViewport(point); }
    glm::vec3 ScreenToWorld(glm::vec3 pixelAndDepth) const { return View().ScreenToWorld(pixelAndDepth); }

    glm::mat4 Projection() const { return View().Projection(); }
    void SetProjection(const glm::mat4& projection) { _projection = projection; }
    void ResetProjection() { _projection.reset(); }
    void SetShown(int layer, bool shown) { Layers.Set(layer, shown); }

    // The camera draws into `target` instead of the screen. Null: into the screen again.
    void SetTarget(std::shared_ptr<RenderTarget> target) { _target = std::move(target); }
    RenderTarget* Target() const override { return _target.get(); }
    // Draws into the target at once, with everything as it is now, also when the camera is switched off. Read
    // the target afterwards.
    void Render();

    void OnEnabled() override;
    void OnDisabled() override;
    CameraView View(glm::vec2 pixels) const override;
    bool IsLooking() const override { return IsAlive(); }

    bool IsMain = false;
    bool Orthographic = false;
    float FieldOfView = 60;  // degrees, from bottom to top
    // Width divided by height. In a narrower picture the view gets higher, so that nothing is cut off at the
    // sides. Has no effect on an orthographic camera.
    float LeastShape = 0;
    float Size = 5;  // orthographic: half of the height
    float Near = 0.3f, Far = 1000;
    LayerMask Layers{};
    int Order = 0;
    ClearMode Clear = ClearMode::Color;
    Color Background{0.12f, 0.14f, 0.2f, 1};
    bool Fog = true;  // off for what does not stand in the scene: models on widgets, faces of cards
    bool Blur = false;
    bool Grey = false;
    float GreyRamp = 0;  // moves greys towards white

  private:
    std::optional<glm::mat4> _projection{};
    std::shared_ptr<RenderTarget> _target{};
};

}  // namespace engine
