#pragma once
#include "engine/render/QuadBatch.h"

#include <cstdint>
#include <glm/mat4x4.hpp>
#include <span>

namespace engine {

class DrawList;
class Material;
class Mesh;
class Program;
class RenderTarget;
class Sum;
class Texture;
namespace gl {
struct Frame;
}
struct CameraView;
struct MeshDraw;
struct QuadDraw;

// Puts draw lists on the screen. Everything that it holds belongs to the window's context.
class Painter {
  public:
    static Painter& Instance();

    void Paint(const DrawList& list, RenderTarget& target);
    // Draws the lists one over the other into `place` of the window. The rest of the window is black. The
    // target is only a buffer: it may lack the last list afterwards.
    void Show(std::span<const DrawList> lists, RenderTarget& target, const Rect& place);
    // A checksum of all that the picture depends on.
    static Sum SumOf(std::span<const DrawList> lists, const RenderTarget& target);

  private:
    void Prepare();
    void Draw(const DrawList& list, glm::ivec2 pixels);
    static gl::Frame FrameOf(const DrawList& list);
    static void AddTo(Sum& sum, const DrawList& list);
    static const Material& MaterialOf(const QuadBatch::Run& run);
    static const Texture* PictureOf(const QuadBatch::Run& run);
    void SetFrame(const DrawList& list);
    void Clear(const CameraView& camera);
    void DrawSolid(const DrawList& list);
    void DrawShadows(const DrawList& list);
    void DrawTransparent(const DrawList& list, glm::ivec2 pixels);
    void DrawMesh(const MeshDraw& mesh);
    void DrawBatch(const DrawList& list, const QuadDraw& quads, glm::ivec2 pixels);
    void DrawCorners(int quads, size_t first) const;
    void Bind(const Mesh& mesh);
    // Makes a program current, with the values of its material. `picture` replaces the material's main
    // texture.
    const Program& Use(const Material& material, const Texture* picture);
    void UseTransparent(const Program& program, bool testsDepth);
    void Cover(const char* shader, uint32_t picture, glm::vec4 values);  // draws over the whole target
    void Blur(RenderTarget& target);
    void Grey(RenderTarget& target, float ramp);
    void NeedQuads(size_t quads);

    uint32_t _context = 0;
    uint32_t _frame = 0, _corners = 0;  // buffers of the graphics library
    uint32_t _stream = 0, _streamArray = 0;
    uint32_t _empty = 0;
    uint32_t _small[2] = {0, 0}, _smallPictures[2] = {0, 0};
    glm::ivec2 _smallSize{0, 0};
    size_t _quads = 0;
};

}  // namespace engine
