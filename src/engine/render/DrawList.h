#pragma once
#include "engine/core/Color.h"
#include "engine/render/CameraView.h"
#include "engine/render/QuadBatch.h"

#include <glm/mat4x4.hpp>
#include <limits>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class Mesh;
class ParticleSystem;
class Sprite;

struct MeshDraw {
    const engine::Mesh* Mesh = nullptr;
    int Part = 0;
    const engine::Material* Material = nullptr;
    glm::mat4 Place{1};
    Color Tint{};
    bool Shadow = false;  // throws a shadow on the ground, but only if the mesh is not transparent
    int Order = 0;        // for transparent meshes: a higher number is drawn later
};

struct SpriteDraw {
    const engine::Sprite* Sprite = nullptr;
    const engine::Material* Material = nullptr;  // none: the plain picture
    glm::mat4 Place{1};
    glm::vec2 Size{0, 0};  // drawn size in units; 0: the sprite's own
    Color Tint{};
    bool FlipX = false, FlipY = false;
    int Order = 0;
};

struct LineDraw {
    std::span<const glm::vec3> Points{};
    Color From{}, To{};
    float WidthFrom = 0.1f, WidthTo = 0.1f;
    const engine::Material* Material = nullptr;  // its main texture runs along the line
    int Order = 0;
};

struct QuadDraw {
    const QuadBatch* Batch = nullptr;
    glm::mat4 Place{1};  // from the batch's space to the world
    Color Tint{};
    int Order = 0;
    bool InFront = false;  // drawn even over solid objects that stand nearer to the camera
};

struct LightDraw {
    glm::vec3 Position{0};
    Color Tint{};
    float Intensity = 1;
    float Range = 10;
};

// The light, shadows and fog of the whole scene.
struct Atmosphere {
    Color Ambient{0.62f, 0.68f, 0.80f, 1};
    float AmbientIntensity = 0.66f;
    Color Sun{1.0f, 0.90f, 0.74f, 1};
    float SunIntensity = 0.74f;
    glm::vec3 SunDirection{-0.45f, -0.78f, 0.43f};  // the direction in which the sunlight goes
    float ShadowStrength = 0.42f;
    float GroundHeight = 0;  // height at which the shadows of figures lie
    bool Fog = false;
    Color FogColor{0.5f, 0.55f, 0.6f, 1};
    float FogNear = 20, FogFar = 60;
};

// The objects that one camera draws: first solid meshes, then shadows, then everything transparent, by Order
// and from back to front within the same Order. All of them must live until the drawing is done.
class DrawList {
  public:
    explicit DrawList(const CameraView& camera);

    // False only if a sphere is out of sight for sure.
    bool MaySee(glm::vec3 center, float radius) const;

    bool IsFlat() const { return _solid.empty() && _transparent.empty(); }  // nothing but quads
    bool ShowsFog() const { return Air.Fog && Camera.Fog; }

    void Add(const MeshDraw& mesh);
    void Add(const SpriteDraw& sprite);
    void Add(const LineDraw& line);
    void Add(const QuadDraw& quads);
    void Add(const LightDraw& light) { _lights.push_back(light); }
    void Add(const ParticleSystem& particles, const glm::mat4& place, const Material* material,
             int order = 0);

    const CameraView Camera;
    Atmosphere Air{};

  private:
    friend class Painter;
    // A mesh, a batch or some loose quads, to be sorted among the transparent objects.
    struct Item {
        int Order = 0;
        float Depth = 0;
        uint32_t Number = 0;
        const Material* Surface = nullptr;
        const Texture* Picture = nullptr;
        int FirstCorner = -1, CornerCount = 0;
        int Mesh = -1, Batch = -1;
    };
    void AddQuads(std::span<const QuadVertex> corners, const Texture* picture, const Material* material,
                  int order, glm::vec3 center);
    float DepthOf(glm::vec3 point) const;

    glm::mat4 _fromWorld;
    glm::vec2 _slopes;  // factors of the projection for x and y: they give the sides of the visible space

    std::vector<MeshDraw> _solid{}, _transparent{};
    std::vector<QuadDraw> _batches{};
    std::vector<LightDraw> _lights{};
    std::vector<QuadVertex> _corners{};
    std::vector<Item> _items{};
};

}  // namespace engine
