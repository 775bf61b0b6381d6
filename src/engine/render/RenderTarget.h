#pragma once
#include "engine/render/Bitmap.h"

#include <cstdint>
#include <glm/vec2.hpp>
#include <memory>

namespace engine {

class Texture;

// A picture that cameras draw into: colour with alpha, and depth.
class RenderTarget {
  public:
    RenderTarget(int width, int height, int samples = 4);  // more samples: smoother edges
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    glm::ivec2 Size() const { return _size; }
    void Resize(glm::ivec2 size);
    int Samples() const { return _samples; }
    void SetSamples(int samples);

    // The last drawn picture. The texture object stays the same.
    const std::shared_ptr<Texture>& Picture() const { return _picture; }
    // Copies the last drawn picture into memory. All pixels are transparent if nothing has been drawn.
    Bitmap Read() const;

    // For the drawing code: binds the buffer to draw into, with smooth edges if they are wanted. With `keep`,
    // the picture so far stays visible; true if the caller has to copy it into the buffer first.
    bool Begin(bool smoothEdges, bool keep);
    void End();  // copies what was drawn into the picture
    bool IsSmooth() const { return _inSmooth; }
    uint32_t Native() const { return _plain; }
    void ForgetSmooth();  // frees the buffers for smooth edges until a view needs them again

  private:
    void Release();
    void Prepare(bool smooth);

    glm::ivec2 _size;
    int _samples;
    std::shared_ptr<Texture> _picture;
    uint32_t _context = 0;
    uint32_t _plain = 0, _plainDepth = 0;                      // draws into the picture itself
    uint32_t _smooth = 0, _smoothColor = 0, _smoothDepth = 0;  // several samples a pixel
    bool _inSmooth = false;
};

}  // namespace engine
