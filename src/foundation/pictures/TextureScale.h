#pragma once

namespace engine {
class Texture;
}

// Resizes a texture in place, its rows shared out over the processors. The caller waits for them.
namespace TextureScale {

void Point(engine::Texture& texture, int newWidth, int newHeight);
void Bilinear(engine::Texture& texture, int newWidth, int newHeight);

}  // namespace TextureScale
