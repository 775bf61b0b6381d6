/*
 * Replaces one stretched sprite by a grid of child tiles when the object is created. It measures
 * the drawn area, works out the tile's size and scale for each axis, places the copies and then
 * switches the own renderer off.
 */
#include "foundation/scene/RepeatSpriteBoundary.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/scene/SpriteRenderer.h"

#include <cmath>

AUTHORED(RepeatSpriteBoundary, Component, gridX, gridY);

void RepeatSpriteBoundary::OnCreated() {
    auto* own = Host().Get<engine::SpriteRenderer>();
    if (!own || !own->Sprite) return;
    if (own->Sprite->Pivot != glm::vec2(1, 1))
        engine::LogError("You forgot change the sprite pivot to Top Right.");
    const engine::Transform& here = Host().Transform();
    const glm::vec2 whole = own->DrawnSize() * glm::vec2(here.Scale());
    // Takes the object's own stretch out again: a sprite 1 wide at local scale 6, without a scaled
    // parent, covers 6 and gives tiles of 1. With gridX 3 the tile becomes 2 wide at scale 2.
    glm::vec2 tile = whole / glm::vec2(here.LocalScale()), scale(1);
    const glm::vec2 grid(gridX, gridY);
    for (int axis = 0; axis < 2; ++axis) {
        if (grid[axis] <= 0) continue;
        const float width = whole[axis] / grid[axis];
        scale[axis] = width / tile[axis];
        tile[axis] = width;
    }
    const glm::vec2 area(std::nearbyint(whole.x), std::nearbyint(whole.y));
    // A tile of size 0 would keep the loops below running forever.
    if (tile.x <= 0 || tile.y <= 0) return;
    for (int row = 0; area.y > tile.y * static_cast<float>(row); ++row)
        for (int column = 0; area.x > tile.x * static_cast<float>(column); ++column) {
            engine::Object& copy = engine::Object::Create("Tile", &Host());
            auto& renderer = copy.Add<engine::SpriteRenderer>();
            renderer.Sprite = own->Sprite;
            renderer.Color = own->Color;
            copy.Transform().SetPosition(here.Position() - glm::vec3(tile * glm::vec2(column, row), 0));
            // The copy is a child and inherits this object's scale, so dividing by that scale
            // cancels it.
            copy.Transform().SetLocalScale(glm::vec3(scale, 1) / here.Scale());
        }
    own->SetOn(false);
}
