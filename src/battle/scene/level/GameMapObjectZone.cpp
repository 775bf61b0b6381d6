#include "battle/scene/level/GameMapObjectZone.h"

#include "engine/authored/Registry.h"
#include "engine/data/Json.h"
#include "engine/scene/SpriteRenderer.h"

#include <algorithm>

AUTHORED(GameMapObjectZone, GameMapObject, tileSprite, GoalSprite, ColorBlue, ColorGreen, ColorRed,
         ColorYellow);

namespace {

constexpr float Height = 0.1F;  // units above the ground
constexpr float Spare = 0.1F;   // added to the picture's width and height

}  // namespace

void GameMapObjectZone::Init(const engine::Json& data, bool instant) {
    GameMapObject::Init(data, instant);
    const std::string_view color = data[4].View();
    _tiles = {{data[0].Int(), data[1].Int()}, {data[2].Int(), data[3].Int()}};
    _isRed = color == "r";
    const glm::vec2 tiles{data[2].Int(), data[3].Int()};
    const glm::vec3 middle(tiles.x - 1, Height, tiles.y - 1);
    if (GoalSprite) {
        GoalSprite->Host().SetActive(color == "y");
        GoalSprite->Host().Transform().SetLocalPosition(middle);
        GoalSprite->Size = glm::vec2(std::min(tiles.x, tiles.y) * 2.F);
    }
    if (!tileSprite) return;
    tileSprite->Host().Transform().SetLocalPosition(middle);
    tileSprite->Size = tiles * 2.F + Spare;
    if (color == "b") tileSprite->Color = ColorBlue;
    if (color == "g") tileSprite->Color = ColorGreen;
    if (color == "r") tileSprite->Color = ColorRed;
    if (color == "y") tileSprite->Color = ColorYellow;
}
