#include "battle/scene/camera/BoardView.h"

#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"
#include "foundation/scene/UtilScene.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace {

constexpr float FarDrag = 1.5F;  // units: no finger that only trembles
constexpr glm::vec3 FrontOfRing{0, 0, -0.9F}, ArmorBadge{0.68F, 0.3F, -0.72F};

}  // namespace

// Where he stands, and how high his numbers are.
glm::vec3 BoardView::PlaceOf(const GameHero& hero) const {
    constexpr float Numbers = 0.5F;
    const glm::vec3 tile = _board.TilePosition(hero.Pos());
    return {tile.x, hero.SpeechPosition().Transform().Position().y - tile.y + Numbers, tile.z};
}

void BoardView::Show(const std::vector<glm::vec3>& points, bool isNew) const {
    if (!_board.CameraTarget) return;
    std::vector<glm::vec3> rest;
    for (const GameHero* hero : _board.GetHeroes())
        if (hero->Life() > 0 && !hero->IsNeutral() && hero->Host().IsActive()) rest.push_back(PlaceOf(*hero));
    _board.CameraTarget->MoveToFrame(points, BattlePanel::Instance().Covered(), rest, isNew);
}

void BoardView::ShowTargets() const {
    std::vector<glm::vec3> marked;
    for (const GameHero* target : _board.GetHeroes())
        if (target->Crosshair && target->Crosshair->Host().IsActive()) marked.push_back(PlaceOf(*target));
    if (!_board.CameraTarget || !_board.CameraTarget->GameCam) return;
    // Where there is no room for all, whom the player looks at stays.
    const glm::vec3 middle =
        Util::CamScreenPointToGroundPoint(*_board.CameraTarget->GameCam, engine::Screen::Size() / 2.F);
    std::ranges::sort(marked, {}, [&](glm::vec3 place) { return glm::distance(place, middle); });
    if (const GameHero* hero = GameUnit::SelectedHero()) marked.push_back(PlaceOf(*hero));
    Show(marked);
}

void BoardView::ShowReach() const {
    const GameHero* hero = GameUnit::SelectedHero();
    if (!hero || !_board.Game() || !_board.Game()->IsMyTurn()) return;
    const glm::vec3 own = PlaceOf(*hero);
    if (!hero->IsAlly() || IsOwn()) return Show({own});  // the player has chosen what he looks at
    std::vector<glm::vec3> marked{own}, friends, enemies;
    for (const GameHero* other : _board.GetHeroes()) {
        if (other == hero || other->Life() < 1 || !other->Host().IsActive()) continue;
        const glm::vec3 place = PlaceOf(*other);
        if (other->Crosshair && other->Crosshair->Host().IsActive())
            marked.push_back(place);
        else if (other->IsEnemy())
            enemies.push_back(place);
        else if (other->IsAlly() && !other->IsTurnDone())
            friends.push_back(place);
    }
    const auto nearest =
        std::ranges::min_element(enemies, {}, [&](glm::vec3 place) { return glm::distance(place, own); });
    if (marked.size() == 1 && nearest != enemies.end()) marked.push_back(*nearest);
    // What the player is about to tap should not move below his finger for those who can wait.
    const bool isNew = _turnOfDeeds != Turn();
    if (isNew) marked.insert(marked.end(), friends.begin(), friends.end());
    Show(marked, isNew);
}

// ---- what the player does ----

void BoardView::Drag() {
    if (!_board.CameraTarget) return;
    const glm::vec3 before = _board.CameraTarget->TargetPosition;
    _board.CameraTarget->TrackMovement();
    _dragged += glm::distance(before, _board.CameraTarget->TargetPosition);
    if (_dragged > FarDrag) _turnOfOwnView = Turn();
}

void BoardView::EndDrag() {
    if (_board.CameraTarget) _board.CameraTarget->StopTracking();
    _dragged = 0;
}

void BoardView::NoteDeed() { _turnOfDeeds = Turn(); }

bool BoardView::IsOwn() const { return Turn() >= 0 && _turnOfOwnView == Turn(); }

int32_t BoardView::Turn() const { return _board.Game() ? _board.Game()->Turn : -1; }

// ---- what stands in the way ----

// Whoever stands on the board is seen, and so is the tile that was tapped.
void BoardView::SeeThroughObstacles() const {
    if (!_board.ObstacleContainer() || !_board.CameraTarget || !_board.CameraTarget->GameCam) return;
    std::vector<glm::vec3> wanted;
    for (const GameHero* hero : _board.GetHeroes())
        if (hero->Life() > 0 && !hero->Hidden && hero->Host().IsActive())
            wanted.push_back(hero->Host().Transform().Position());
    if (_board.TileManager && _board.TileManager->HoverGUI && _board.TileManager->HoverGUI->CurrentTile)
        wanted.push_back(_board.TileManager->HoverGUI->CurrentTile->Host().Transform().Position());
    const glm::vec3 eye = _board.CameraTarget->GameCam->Host().Transform().Position();
    for (GameObstacle* obstacle : _board.ObstacleContainer()->GetAllBelow<GameObstacle>())
        obstacle->SeeThrough(
            std::ranges::any_of(wanted, [&](glm::vec3 place) { return obstacle->Hides(place, eye); }));
}

// The mark of somebody who stands behind another one lies over both.
void BoardView::LiftHiddenMarks() const {
    if (!_board.CameraTarget || !_board.CameraTarget->GameCam) return;
    const glm::vec3 eye = _board.CameraTarget->GameCam->Host().Transform().Position();
    const LevelManager::Heroes heroes = _board.GetHeroes();
    const auto isHidden = [&](const GameHero& marked, glm::vec3 part) {
        const glm::vec3 way = marked.Host().Transform().Position() + part - eye;
        return std::ranges::any_of(heroes, [&](const GameHero* other) {
            const auto hit = other == &marked ? std::nullopt : other->Cast({eye, glm::normalize(way)});
            return hit && *hit < glm::length(way);
        });
    };
    for (const GameHero* hero : heroes)
        if (hero->Crosshair && hero->Crosshair->Host().IsActive())
            hero->Crosshair->Lift(isHidden(*hero, FrontOfRing) || isHidden(*hero, ArmorBadge));
}
