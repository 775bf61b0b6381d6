#pragma once
#include "engine/core/Color.h"
#include "engine/core/Layers.h"
#include "engine/data/EnumNames.h"
#include "engine/render/Ray.h"

#include <cstdint>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <optional>

namespace engine {

enum class ClearMode { Color, Depth, Nothing };
ENUM_NAMES(ClearMode, Color, Depth, Nothing)

// The view of a camera. Screen points are pixels from the bottom left; their z is the depth: the distance
// along the camera's forward direction.
struct CameraView {
    uint32_t Number = 0;  // number of the camera component: some canvases are shown by one camera only
    glm::mat4 Place{1};   // from the camera to the world: x right, y up, z forward
    bool Orthographic = false;
    float FieldOfView = 60;  // degrees, from bottom to top
    float Size = 5;          // orthographic: half of the height, in world units
    float Near = 0.3f, Far = 1000;
    std::optional<glm::mat4> OwnProjection{};  // replaces the projection that the fields above give
    glm::vec2 Pixels{1280, 720};
    uint32_t Layers = LayerMask{}.Bits;  // a bit for each layer that it shows
    int Order = 0;                       // cameras with a higher number draw over others
    ClearMode Clear = ClearMode::Color;
    Color Background{0, 0, 0, 1};
    bool Fog = true;  // draws the scene's fog, if it has any
    bool Blurred = false;
    std::optional<float> GreyRamp{};  // shows greys, moved by this much towards white
    bool IsScreen = false;            // the last pass, in which a unit of the world is a pixel

    static CameraView Screen(glm::vec2 pixels);

    bool Shows(int layer) const { return layer >= 0 && layer < 32 && (Layers >> layer & 1u) != 0; }
    glm::vec3 Position() const { return Place[3]; }
    glm::vec3 Forward() const { return Place[2]; }
    glm::mat4 FromWorld() const;  // from the world into the camera's space
    glm::mat4 Projection() const;
    glm::mat4 ViewProjection() const { return Projection() * FromWorld(); }

    Ray ScreenRay(glm::vec2 pixel) const;
    glm::vec3 WorldToScreen(glm::vec3 point) const;
    glm::vec3 WorldToViewport(glm::vec3 point) const;  // x and y from 0 to 1 instead of pixels
    glm::vec3 ScreenToWorld(glm::vec3 pixelAndDepth) const;
};

}  // namespace engine
