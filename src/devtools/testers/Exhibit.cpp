/*
 * Copies the named content below its own object at creation; empty names are skipped.
 */
#include "devtools/testers/Exhibit.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/level/LevelTemplate.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"

AUTHORED(Exhibit, Component, Figure, Board, Obstacles, Distance);

void Exhibit::OnCreated() {
    if (!Figure.empty()) engine::Copy(*GameHero::GetHeroTemplate(Figure), &Host());
    const auto* board = Board.empty() ? nullptr : AssetBundleManager::GetLevelTemplate<LevelTemplate>(Board);
    if (board) engine::Copy(board->Host(), &Host());
    // Centres the row: three obstacles at distance 4 stand at -4, 0 and 4. The size becomes a
    // float before the subtraction, so an empty list can't wrap around.
    float x = -Distance * (static_cast<float>(Obstacles.size()) - 1) / 2;
    for (const std::string& name : Obstacles) {
        const auto* obstacle = AssetBundleManager::GetGameObstacle<GameObstacle>(name);
        if (obstacle) engine::Copy(obstacle->Host(), &Host()).Transform().SetLocalPosition({x, 0, 0});
        // Moves on for an unknown name too, which leaves a gap.
        x += Distance;
    }
}
