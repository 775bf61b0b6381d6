/*
 * Keeps a list of the enabled cameras and turns a camera's settings into a CameraView, a snapshot
 * that the drawing code works from. The view is shaped for the camera's target or, without one,
 * for the screen. Render draws such a view straight into the target, which must exist.
 */
#include "engine/scene/Camera.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Screen.h"

#include <algorithm>
#include <cmath>
#include <glm/trigonometric.hpp>

namespace engine {

namespace {

// Holds bare pointers in the order of enabling, so a camera has to be disabled before it is
// destroyed.
std::vector<Camera*>& Working() {
    static std::vector<Camera*> cameras;
    return cameras;
}

}  // namespace

// A living camera marked IsMain wins; otherwise it is the living one enabled earliest, or null if
// there is none.
Camera* Camera::Main() {
    const auto& cameras = Working();
    const auto marked = std::find_if(cameras.begin(), cameras.end(), [](const Camera* camera) {
        return camera->IsMain && camera->IsAlive();
    });
    if (marked != cameras.end()) return *marked;
    const auto first =
        std::find_if(cameras.begin(), cameras.end(), [](const Camera* camera) { return camera->IsAlive(); });
    return first == cameras.end() ? nullptr : *first;
}

void Camera::OnEnabled() {
    Working().push_back(this);
    StartViewing();
}

void Camera::OnDisabled() {
    std::erase(Working(), this);
    StopViewing();
}

CameraView Camera::View() const { return View(_target ? glm::vec2(_target->Size()) : Screen::Size()); }

CameraView Camera::View(glm::vec2 pixels) const {
    CameraView view;
    view.Number = Number();
    view.Place = Host().Transform().Matrix();
    view.Orthographic = Orthographic;
    view.FieldOfView = FieldOfView;
    // Widens the angle on narrow pictures so that the visible width stays that of LeastShape. With
    // 60 degrees, a LeastShape of 1.5 and a shape of 0.75, the tangent of 30 degrees doubles to
    // about 1.15, which gives about 98 degrees. A width or height of zero leaves the angle
    // unchanged.
    if (const float shape = pixels.x / pixels.y; shape > 0 && shape < LeastShape)
        view.FieldOfView =
            2 * glm::degrees(std::atan(std::tan(glm::radians(FieldOfView) / 2) * LeastShape / shape));
    view.Size = Size;
    view.Near = Near;
    view.Far = Far;
    view.OwnProjection = _projection;
    view.Pixels = pixels;
    view.Layers = Layers.Bits;
    view.Order = Order;
    view.Clear = Clear;
    view.Background = Background;
    view.Fog = Fog;
    view.Blurred = Blur;
    if (Grey) view.GreyRamp = GreyRamp;
    return view;
}

void Camera::Render() {
    Check(_target != nullptr, "A camera without a target can't draw by itself: " + Host().Path());
    Stage::Instance().DrawView(View(), *_target);
}

AUTHORED(Camera, Component, IsMain, Orthographic, FieldOfView, LeastShape, Size, Near, Far, Layers, Order,
         Clear, Background, Fog, Blur, Grey, GreyRamp);

}  // namespace engine
