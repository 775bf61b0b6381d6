#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

namespace engine {
class Camera;
class Renderer;
}  // namespace engine

// A model, or any object in space, that stands over a widget.
class ModelDisplay : public engine::Component {
  public:
    engine::Ref<engine::Object> FollowUIObject{};
    glm::vec3 LookAt{0, 0, 0};  // the point that the model faces; 0: the widget
    float DistToCam = 0;
    engine::Ref<engine::Object> Model{};  // null for objects that are no models
    bool KeepFollow = true;               // false: moved to the widget once, and again by Show(true)
    bool FollowRotation = false;          // objects that are no models turn with the widget

    void Init(engine::Camera& camera, engine::Object* model, float distance);
    void Show(bool show);
    void UpdatePosition();
    void SetLookAtScreenPoint(glm::vec2 point);

    float Brightness() const { return _brightness; }
    void WriteBrightness(float brightness);  // does not end a gradual change
    void SetBrightness(float brightness);    // ends a gradual change
    void TweenBrightness(float brightness, float seconds);

    void OnLateFrame() override;

  private:
    void CollectRenderers();

    engine::Ref<engine::Camera> _camera{};
    std::vector<engine::Ref<engine::Renderer>> _renderers{};
    bool _renderersChanged = true;
    bool _follow = true;
    float _brightness = 1, _targetBrightness = -1;
    glm::vec3 _lastFollowPosition{0, 0, 0};
    glm::vec2 _lastScreenSize{0, 0};
};
