/*
 * Keeps a texture that can be drawn into, directly or through a buffer with several samples a
 * pixel. Begin creates missing buffers through Prepare and binds the right one; End resolves the
 * smooth buffer into the texture, so it has to run before the picture is used or read. Changes of
 * size or samples only free buffers, and the next Begin builds them again. Names are deleted only
 * while the context that made them is current, and are otherwise just forgotten.
 */
#include "engine/render/RenderTarget.h"

#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/Context.h"

#include <algorithm>
#include <glm/glm.hpp>

namespace engine {
namespace {

// Attaches to the framebuffer that is bound at the moment, so the caller binds its own first. With
// 0 samples, the storage is an ordinary one.
uint32_t DepthBuffer(glm::ivec2 size, int samples) {
    uint32_t depth = 0;
    glGenRenderbuffers(1, &depth);
    glBindRenderbuffer(GL_RENDERBUFFER, depth);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH24_STENCIL8, size.x, size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth);
    return depth;
}

}  // namespace

RenderTarget::RenderTarget(int width, int height, int samples)
    : _size(std::max(width, 1), std::max(height, 1)),
      _samples(samples),
      _picture(std::make_shared<Texture>(1, 1)) {
    _picture->BeDrawnInto(_size.x, _size.y);
}

RenderTarget::~RenderTarget() { Release(); }

void RenderTarget::Release() {
    // Has to come first: it compares _context, which is set to 0 below.
    ForgetSmooth();
    if (_context != 0 && _context == gl::Context()) {
        glDeleteFramebuffers(1, &_plain);
        glDeleteRenderbuffers(1, &_plainDepth);
    }
    _plain = _plainDepth = _context = 0;
}

void RenderTarget::ForgetSmooth() {
    if (_smooth != 0 && _context == gl::Context()) {
        const uint32_t buffers[] = {_smoothColor, _smoothDepth};
        glDeleteFramebuffers(1, &_smooth);
        glDeleteRenderbuffers(2, buffers);
    }
    _smooth = _smoothColor = _smoothDepth = 0;
    _inSmooth = false;
}

void RenderTarget::Resize(glm::ivec2 size) {
    size = glm::max(size, glm::ivec2(1));
    // With an unchanged size, buffers and picture stay, so this can be called every frame.
    if (size == _size) return;
    Release();
    _size = size;
    _picture->BeDrawnInto(size.x, size.y);
}

void RenderTarget::SetSamples(int samples) {
    if (samples == _samples) return;
    Release();
    _samples = samples;
}

void RenderTarget::Prepare(bool smooth) {
    gl::Renew(_context, _plain, _plainDepth, _smooth, _smoothColor, _smoothDepth);
    if (_plain == 0) {
        const uint32_t picture = _picture->Native();
        glGenFramebuffers(1, &_plain);
        glBindFramebuffer(GL_FRAMEBUFFER, _plain);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture, 0);
        _plainDepth = DepthBuffer(_size, 0);
    }
    if (smooth && _smooth == 0) {
        const int samples = std::min(_samples, gl::MaxSamples());
        glGenFramebuffers(1, &_smooth);
        glBindFramebuffer(GL_FRAMEBUFFER, _smooth);
        glGenRenderbuffers(1, &_smoothColor);
        glBindRenderbuffer(GL_RENDERBUFFER, _smoothColor);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, _size.x, _size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _smoothColor);
        _smoothDepth = DepthBuffer(_size, samples);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
            LogWarning("No smooth edges here");
            // Begin then falls back to the plain buffer, and later frames don't try again until
            // SetSamples asks for another number.
            _samples = 1;
        }
    }
}

bool RenderTarget::Begin(bool smoothEdges, bool keep) {
    // Marks the picture as changed, since drawing alters its pixels without going through the
    // texture.
    _picture->_version = NewVersion();
    const bool wantsSmooth = smoothEdges && _samples > 1 && gl::MaxSamples() > 1;
    Prepare(wantsSmooth);
    // Asks for _samples again because Prepare may just have set it to 1.
    const bool smooth = wantsSmooth && _samples > 1;
    const bool moved = smooth != _inSmooth;
    // On the way from smooth to plain, the picture so far is still in the smooth buffer and has to
    // be resolved first.
    if (moved && _inSmooth && keep) End();
    _inSmooth = smooth;
    glBindFramebuffer(GL_FRAMEBUFFER, smooth ? _smooth : _plain);
    glViewport(0, 0, _size.x, _size.y);
    // The opposite way is left to the caller. As End clears _inSmooth, this is also true for each
    // smooth Begin with `keep` that follows an End.
    return moved && smooth && keep;
}

void RenderTarget::End() {
    // In the plain buffer, drawing went straight into the picture, so nothing is left to copy.
    if (!_inSmooth) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _smooth);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _plain);
    // Only colour is copied; the plain buffer's depth is not that of the smooth drawing.
    glBlitFramebuffer(0, 0, _size.x, _size.y, 0, 0, _size.x, _size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, _plain);
    _inSmooth = false;
}

Bitmap RenderTarget::Read() const {
    Bitmap pixels(_size.x, _size.y);
    if (gl::Context() == 0 || _context != gl::Context() || _plain == 0) return pixels;
    // Reads the plain buffer, so smooth drawing shows up only after End. The buffer stays bound
    // afterwards.
    glBindFramebuffer(GL_FRAMEBUFFER, _plain);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, _size.x, _size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.Row(0));
    // Drawn colours are multiplied by their alpha, those of a Bitmap are not.
    uint8_t* pixel = pixels.Row(0);
    for (int i = 0; i < _size.x * _size.y; ++i, pixel += 4) {
        const int alpha = pixel[3];
        // An alpha of 0 can't be divided by, and 255 changes nothing. Otherwise, with alpha 128, a
        // channel of 64 becomes (16320 + 64) / 128 = 128; the limit of 255 catches channels
        // brighter than their alpha.
        if (alpha == 0 || alpha == 255) continue;
        for (int c = 0; c < 3; ++c)
            pixel[c] = static_cast<uint8_t>(std::min(255, (pixel[c] * 255 + alpha / 2) / alpha));
    }
    return pixels;
}

}  // namespace engine
