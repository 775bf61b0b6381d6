/*
 * Places its object in space so that the camera shows it at a widget's pixel, and sets the
 * brightness of the renderers below it. It needs a camera from Init and a widget in
 * FollowUIObject, or it does not move. OnLateFrame compares the widget's place and the screen size
 * with those that UpdatePosition noted last, and moves the object only on a difference. Sudden and
 * gradual changes of brightness both go through WriteBrightness.
 */
#include "gui/models/ModelDisplay.h"

#include "engine/authored/Registry.h"
#include "engine/core/Screen.h"
#include "engine/core/Tween.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Renderer.h"

#include <algorithm>

AUTHORED(ModelDisplay, Component);

void ModelDisplay::Init(engine::Camera& camera, engine::Object* model, float distance) {
    _camera = camera;
    Model = model;
    DistToCam = distance;
    KeepFollow = true;
    FollowRotation = false;
    _lastScreenSize = engine::Screen::Size();
}

void ModelDisplay::Show(bool show) {
    if (Host().IsActive() == show) return;
    Host().SetActive(show);
    // With KeepFollow false, OnLateFrame stops after its first move, so showing the object must
    // place it anew.
    if (show) UpdatePosition();
}

// ---- place ------------------------------------------------------------------------------------------------

void ModelDisplay::OnLateFrame() {
    if (!_follow || !_camera || !FollowUIObject) return;
    // On a screen of another size the same pixel is another place in space.
    if (FollowUIObject->Transform().Position() == _lastFollowPosition &&
        engine::Screen::Size() == _lastScreenSize)
        return;
    UpdatePosition();
    _follow = KeepFollow;
}

void ModelDisplay::UpdatePosition() {
    if (!_camera || !FollowUIObject) return;
    // A widget's place in the world is its pixel on the screen.
    _lastFollowPosition = FollowUIObject->Transform().Position();
    _lastScreenSize = engine::Screen::Size();
    engine::Transform& place = Host().Transform();
    place.SetPosition(_camera->ScreenToWorld({_lastFollowPosition.x, _lastFollowPosition.y, DistToCam}));
    if (Model) {
        const glm::vec3 point = LookAt == glm::vec3(0) ? _lastFollowPosition : LookAt;
        engine::Transform& model = Model->Transform();
        // The target takes the model's own height, so the model turns without tilting up or down.
        model.LookAt({point.x, model.Position().y, point.z});
    } else if (FollowRotation) {
        place.SetRotation(FollowUIObject->Transform().Rotation());
    }
}

void ModelDisplay::SetLookAtScreenPoint(glm::vec2 point) {
    if (_camera) LookAt = _camera->ScreenToWorld({point, DistToCam});
}

// ---- light ------------------------------------------------------------------------------------------------

void ModelDisplay::CollectRenderers() {
    // A destroyed renderer leaves an empty Ref, which WriteBrightness would dereference; one such
    // entry makes the whole list be gathered again.
    const bool lost = std::ranges::any_of(_renderers, [](const auto& renderer) { return !renderer; });
    if (!_renderersChanged && !lost) return;
    _renderersChanged = false;
    _renderers.clear();
    for (engine::Renderer* renderer : Host().GetAllBelow<engine::Renderer>(engine::Parts::All))
        _renderers.emplace_back(renderer);
}

void ModelDisplay::WriteBrightness(float brightness) {
    _brightness = brightness;
    CollectRenderers();
    for (const engine::Ref<engine::Renderer>& renderer : _renderers)
        renderer->SetValue("_Brightness", brightness);
}

void ModelDisplay::SetBrightness(float brightness) {
    engine::Tweens::Stop(Host(), "brightness");
    _targetBrightness = brightness;
    WriteBrightness(brightness);
}

void ModelDisplay::TweenBrightness(float brightness, float seconds) {
    // Compares with the target, not the present value, so repeated calls with the same goal do not
    // restart the change. A new goal starts from the brightness reached so far: a change from 1 to
    // 0 that is turned back at 0.4 runs from 0.4 to 1.
    if (_targetBrightness == brightness) return;
    _targetBrightness = brightness;
    engine::Tweens::Value(*this, "brightness", _brightness, brightness, seconds,
                          [this](float step) { WriteBrightness(step); }, {.Curve = engine::Ease::CubicOut});
}
