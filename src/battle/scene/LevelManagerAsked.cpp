#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/LevelObject.h"
#include "battle/scene/level/LevelTemplate.h"
#include "battle/scene/tiles/PathFinding.h"

// What figures and records ask of the board.

glm::vec3 LevelManager::TilePosition(const Coordinate& tile) const {
    return TileManager ? TileManager->GetTilePosition(tile) : glm::vec3(0);
}

Coordinate LevelManager::LineEnd(const Coordinate& from, int32_t direction) const {
    return PathFinding ? PathFinding->GetCoordLineLast(from, direction) : from;
}

engine::Object* LevelManager::LevelObject(std::string_view name) const {
    if (!GameBoard) return nullptr;
    for (const ::LevelObject* marker : GameBoard->Host().GetAll<::LevelObject>())
        if (marker->Name == name && marker->WorldObject && marker->WorldObject->IsActive())
            return marker->WorldObject.Get();
    return nullptr;
}

engine::Object* LevelManager::EffectPlace() const { return _effectContainer.Get(); }

void LevelManager::MakeVisible(glm::vec3 point, Callback done) {
    View.MakeVisible(BoardView::Reason::Action, point, std::move(done));
}

void LevelManager::HideTiles() {
    if (TileManager) TileManager->HideTiles();
}

// ---- records ----------------------------------------------------------------------------------------------

bool LevelManager::BattleMayHurry() const {
    return _isLevelLoaded && Host().IsActiveInTree() && _game && _game->State == GameState::Combat;
}

std::optional<RunningBattle::SelectedHero> LevelManager::SelectedOwnHero() {
    const GameHero* hero = GameUnit::SelectedHero();
    if (!hero || !hero->IsAlly()) return {};
    return RunningBattle::SelectedHero{hero->HeroID, hero->Class, hero->GetStat(Stat::PowerCost)};
}
