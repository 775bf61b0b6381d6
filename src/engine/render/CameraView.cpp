#include "engine/render/CameraView.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/matrix.hpp>

namespace engine {

CameraView CameraView::Screen(glm::vec2 pixels) {
    constexpr float depth = 5000;
    CameraView view;
    view.Place[3] = {pixels / 2.f, -depth, 1};
    view.Orthographic = true;
    view.Size = pixels.y / 2;
    view.Near = 0;
    view.Far = 2 * depth;
    view.Pixels = pixels;
    view.Layers = 1u << Layers::Screen;
    view.Clear = ClearMode::Depth;
    view.Fog = false;
    view.IsScreen = true;
    return view;
}

glm::mat4 CameraView::FromWorld() const {
    // Leaves out the scale: a camera whose parent is stretched must not see a stretched picture.
    glm::mat4 place = Place;
    for (int i = 0; i < 3; ++i)
        if (const float length = glm::length(glm::vec3(place[i])); length > 0) place[i] /= length;
    return glm::inverse(place);
}

glm::mat4 CameraView::Projection() const {
    if (OwnProjection) return *OwnProjection;
    const float aspect = Pixels.x / std::max(Pixels.y, 1.f);
    if (Orthographic) return glm::orthoLH_NO(-Size * aspect, Size * aspect, -Size, Size, Near, Far);
    return glm::perspectiveLH_NO(glm::radians(FieldOfView), aspect, Near, Far);
}

glm::vec3 CameraView::WorldToViewport(glm::vec3 point) const {
    const glm::vec4 seen = FromWorld() * glm::vec4(point, 1);
    const glm::vec4 clip = Projection() * seen;
    const float w = clip.w == 0 ? 1e-9f : clip.w;
    return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z};
}

glm::vec3 CameraView::WorldToScreen(glm::vec3 point) const {
    return WorldToViewport(point) * glm::vec3(Pixels, 1);
}

glm::vec3 CameraView::ScreenToWorld(glm::vec3 pixelAndDepth) const {
    const glm::mat4 back = glm::inverse(Projection());
    const glm::vec2 place = glm::vec2(pixelAndDepth) / Pixels * 2.f - 1.f;
    const auto at = [&](float depth) {
        const glm::vec4 point = back * glm::vec4(place, depth, 1);
        return glm::vec3(point) / point.w;
    };
    const glm::vec3 near = at(-1), far = at(1);
    const float part = (pixelAndDepth.z - near.z) / (far.z - near.z);
    return glm::inverse(FromWorld()) * glm::vec4(near + (far - near) * part, 1);
}

Ray CameraView::ScreenRay(glm::vec2 pixel) const {
    const glm::vec3 from = ScreenToWorld({pixel, Near});
    const glm::vec3 to = ScreenToWorld({pixel, Near + 1});
    return {from, glm::normalize(to - from)};
}

}  // namespace engine
