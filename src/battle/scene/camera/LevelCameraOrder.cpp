/*
 * Moves the camera to a chosen tile or, if none was given, to the average position of the player's
 * heroes.
 */
#include "battle/scene/camera/LevelCameraOrder.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"

#include <utility>

namespace {

constexpr float OrderSpeed = 0.5F;

glm::vec3 MiddleOfHeroes(const LevelManager& board) {
    const LevelManager::Heroes heroes = board.PlayerHeroes();
    // Without heroes the average would divide by zero, so the board's own position serves as the
    // target.
    if (heroes.empty()) return board.Host().Transform().Position();
    glm::vec3 sum(0);
    for (const GameHero* hero : heroes) sum += hero->Host().Transform().Position();
    return sum / static_cast<float>(heroes.size());
}

}  // namespace

void LevelCameraOrder::MoveCam(std::function<void()> done) {
    glm::vec3 target(0);
    if (const LevelManager* board = LevelManager::Instance.Get())
        target = _coords ? BattleBoard::Instance().TilePosition(*_coords) : MiddleOfHeroes(*board);
    // Called without a board too: the target is then the origin.
    BoardView::Instance().GoTo(BoardView::Reason::Story, target, std::move(done), OrderSpeed, ForcePosition);
}
