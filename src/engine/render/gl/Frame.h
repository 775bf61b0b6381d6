#pragma once
#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>

namespace engine::gl {

constexpr unsigned FrameBinding = 0;
constexpr int MostLights = 4;

// The values of the view that all shaders can read: the block "Frame" of their prelude, member for member.
struct Frame {
    glm::mat4 ViewProjection{1};
    glm::vec4 CameraPosition{0};  // w: 1 for an orthographic camera
    glm::vec4 CameraForward{0};
    glm::vec4 SunDirection{0};  // the direction to the sun
    glm::vec4 SunColor{0};
    glm::vec4 SkyColor{0};
    glm::vec4 GroundColor{0};
    glm::vec4 FogColor{0};
    glm::vec4 FogRange{0};      // near, 1 / (far - near)
    glm::vec4 ShadowGround{0};  // height, strength
    glm::vec4 LightCount{0};
    glm::vec4 LightPlace[MostLights]{};  // w: 1 / range
    glm::vec4 LightColor[MostLights]{};
};

}  // namespace engine::gl
