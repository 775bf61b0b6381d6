/*
 * Adds a picture to the frame's draw list unless it is missing, fully transparent or out of view,
 * where both the view test and the world bounds start from the same local rectangle around the
 * pivot.
 */
#include "engine/scene/SpriteRenderer.h"

#include "engine/authored/Registry.h"

namespace engine {

glm::vec2 SpriteRenderer::DrawnSize() const {
    if (!Sprite) return {0, 0};
    // A picture of 200 pixels with 100 pixels per unit is 2 units wide. A Size with just one side
    // 0 is taken as it stands.
    return Size == glm::vec2(0) ? Sprite->Size() / Sprite->PixelsPerUnit : Size;
}

Bounds SpriteRenderer::Local() const {
    const glm::vec2 size = DrawnSize(), min = Sprite ? -Sprite->Pivot * size : glm::vec2(0);
    return {glm::vec3(min, 0), glm::vec3(min + size, 0)};
}

Bounds SpriteRenderer::Bounds() const { return BoundsAt(Local(), Host().Transform().Matrix()); }

void SpriteRenderer::Show(DrawList& list) {
    if (!Sprite || Color.A <= 0) return;
    const glm::mat4& place = Host().Transform().Matrix();
    if (!MaySee(list, Local(), place)) return;
    SpriteDraw draw;
    draw.Sprite = Sprite.get();
    draw.Material = SharedMaterial();
    draw.Place = place;
    // The raw Size goes on, so 0 still means the picture's own size to whoever reads the list.
    draw.Size = Size;
    draw.Tint = Color;
    draw.FlipX = FlipX;
    draw.FlipY = FlipY;
    draw.Order = SortingOrder();
    list.Add(draw);
}

AUTHORED(SpriteRenderer, Renderer, Sprite, Color, Size, FlipX, FlipY);

}  // namespace engine
