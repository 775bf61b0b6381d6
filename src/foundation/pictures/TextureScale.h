#pragma once

namespace engine {
class Texture;
}

// Resizes a texture in place. Several threads each scale some of its rows; the caller waits until all are
// done.
namespace TextureScale {

void Point(engine::Texture& texture, int newWidth, int newHeight);
void Bilinear(engine::Texture& texture, int newWidth, int newHeight);

}  // namespace TextureScale
