#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/scene/Camera.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>

// Keeps units and tiles visible behind obstacles and behind other units.

namespace {

constexpr glm::vec3 FrontOfRing{0, 0, -0.9F}, ArmorBadge{0.68F, 0.3F, -0.72F};
// Units of length in the picture.
constexpr glm::vec2 NumbersOverHead{0, 0.35F}, HalfOfNumbers{0.5F, 0.3F};
constexpr glm::vec2 FaceBelowHead{0, -0.5F}, HalfOfFace{0.25F, 0.4F};
// A unit's chest, and three points of the ring below it.
constexpr glm::vec3 PartsOfUnit[] = {{0, 1, 0}, {-0.8F, 0, 0}, {0.8F, 0, 0}, {0, 0, 0.8F}};

}  // namespace

// An obstacle is see-through while it hides a living unit, or a tile that can be tapped.
void BoardView::SeeThroughObstacles() const {
    const LevelCamera* camera = Camera();
    if (!camera || !camera->GameCam || !_board->ObstacleContainer()) return;
    std::vector<glm::vec3> wanted;
    for (const GameHero* hero : _board->GetHeroes())
        if (hero->Life() > 0 && !hero->Hidden && hero->Host().IsActive())
            for (const glm::vec3& part : PartsOfUnit)
                wanted.push_back(hero->Host().Transform().Position() + part);
    if (_board->TileManager)
        for (const auto& tile : _board->TileManager->ShownTiles())
            if (tile && tile->CanClick) wanted.push_back(tile->Host().Transform().Position());
    const glm::vec3 eye = camera->GameCam->Host().Transform().Position();
    for (GameObstacle* obstacle : _board->ObstacleContainer()->GetAllBelow<GameObstacle>())
        obstacle->SeeThrough(obstacle->HidesAny(wanted, eye));
}

// The mark of a unit that stands behind another one is drawn over both.
void BoardView::LiftHiddenMarks() const {
    const LevelCamera* camera = Camera();
    if (!camera || !camera->GameCam) return;
    const glm::vec3 eye = camera->GameCam->Host().Transform().Position();
    const LevelManager::Heroes heroes = _board->GetHeroes();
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

// The numbers over a unit's head go down to its feet while they would cover the face of a unit behind it. The
// tiles of the units decide, so that the numbers do not move when a unit only walks past.
void BoardView::UncoverFaces() const {
    const LevelCamera* camera = Camera();
    if (!camera || !camera->GameCam) return;
    struct Figure {
        GameHero* Hero = nullptr;
        glm::vec2 Head{0};  // in pixels
        float Unit = 0;     // pixels that a unit of length takes there
    };
    std::vector<Figure> figures;
    for (GameHero* hero : _board->GetHeroes()) {
        if (hero->Life() < 1 || hero->Hidden || !hero->Host().IsActive()) continue;
        const glm::vec3 head = HeadOf(*hero);
        const glm::vec2 seen(camera->GameCam->WorldToScreen(head)),
            beside(camera->GameCam->WorldToScreen(head + glm::vec3(1, 0, 0)));
        figures.push_back({hero, seen, glm::distance(seen, beside)});
    }
    const auto covers = [](const Figure& one, const Figure& other) {
        const glm::vec2 way = other.Head + FaceBelowHead * other.Unit - one.Head - NumbersOverHead * one.Unit;
        return glm::all(glm::lessThan(glm::abs(way), HalfOfNumbers * one.Unit + HalfOfFace * other.Unit));
    };
    for (const Figure& one : figures)
        one.Hero->LowerNumbers(std::ranges::any_of(figures, [&](const Figure& other) {
            return other.Unit < one.Unit && covers(one, other);  // the other one stands farther away
        }));
}
