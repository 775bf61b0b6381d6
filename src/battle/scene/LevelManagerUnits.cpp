#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/PathFinding.h"
#include "foundation/sound/MusicManager.h"
#include "gui/elements/EnableInContext.h"

#include <algorithm>

// Who stands on the board, and where.

GameHero* LevelManager::GetHero(int32_t heroID) const { return _heroes.Get(heroID).Get(); }

LevelManager::Heroes LevelManager::GetHeroes() const {
    Heroes heroes;
    for (const auto& [id, hero] : _heroes)
        if (hero) heroes.push_back(hero.Get());
    return heroes;
}

LevelManager::Heroes LevelManager::GetHeroes(const std::vector<int32_t>& heroIDs) const {
    const auto listed = [&](int32_t id) {
        return std::find(heroIDs.begin(), heroIDs.end(), id) != heroIDs.end();
    };
    Heroes heroes = GetHeroes();
    if (!listed(-1)) std::erase_if(heroes, [&](const GameHero* hero) { return !listed(hero->HeroID); });
    return heroes;
}

LevelManager::Heroes LevelManager::PlayerHeroes() const {
    Heroes heroes = GetHeroes();
    std::erase_if(heroes, [](const GameHero* hero) { return !hero->IsAlly(); });
    return heroes;
}

GameHero* LevelManager::AddGameHero(const engine::Json& record) {
    engine::Object& object =
        engine::Copy(*GameHero::GetHeroTemplate(GetPartString(record, 1)), _heroContainer.Get());
    auto* hero = object.Get<GameHero>();
    if (!hero || !engine::Guard("the record of a hero", [&] { hero->Init(_gameID, record); })) {
        engine::LogError("HERO LEFT OUT: " + record.TextOr(""));
        engine::Destroy(object);
        return nullptr;
    }
    EnableInContext::UpdateContext(object, ContextType::InGame);
    object.SetName(fmt::format("{} ({})", hero->Name, hero->HeroID));
    if (MusicManager::Instance) MusicManager::Instance->AddToSoundEffectGroup(object);
    PutOnBoard(*hero);
    return hero;
}

void LevelManager::PutOnBoard(GameHero& hero) {
    if (GameHero* former = GetHero(hero.HeroID)) {
        RemoveFromBoard(*former);
        engine::Destroy(former->Host());
    }
    _heroes.Set(hero.HeroID, hero);
    _gameUnits.emplace_back(hero);
    hero.Host().Transform().SetPosition(TilePosition(hero.Pos()));
    engine::Transform& anchor = hero.GetAnchor().Transform();
    // A large figure stands in the middle of its tiles, each of which measures 2 by 2 in the world.
    if (&hero.GetAnchor() != &hero.Host()) anchor.SetLocalPosition({hero.Size().X - 1, 0, hero.Size().Y - 1});
    anchor.LookAt(anchor.Position() + PathFinding::GetDirectionVector(hero.Facing));
}

GameHero* LevelManager::AddGameHeroDuringPlay(const engine::Json& record) {
    GameHero* hero = AddGameHero(record);
    RefreshGameUnitMap();
    return hero;
}

void LevelManager::RemoveFromBoard(GameHero& hero) {
    _heroes.Remove(hero.HeroID);
    std::erase(_gameUnits, engine::Ref<GameUnit>(hero));
}

void LevelManager::DestroyGameHero(int32_t heroID, bool instant, Callback done) {
    if (GameHero* hero = GetHero(heroID)) {
        RemoveFromBoard(*hero);
        RefreshGameUnitMap();
        hero->Destroy(instant, {});
    }
    if (done) done();
}

// Leaves out units in ambush, whose place is a secret. Of several units on a tile the one that blocks the way
// counts.
void LevelManager::RefreshGameUnitMap() {
    _gameUnitsMap.Clear();
    for (const auto& unit : _gameUnits) {
        const auto* hero = dynamic_cast<const GameHero*>(unit.Get());
        if (!unit || (hero && hero->Hidden)) continue;
        for (const Coordinate& tile : Coordinates::GetCoords(unit->Pos(), unit->Size()))
            if (unit->BlockMovement() || !_gameUnitsMap.Get(tile)) _gameUnitsMap.Set(tile, unit);
    }
}

void LevelManager::MoveGameUnit(GameUnit&) { RefreshGameUnitMap(); }

GameUnit* LevelManager::GetGameUnitAtPos(const Coordinate& pos) const { return _gameUnitsMap.Get(pos).Get(); }

glm::vec3 LevelManager::GetCenterHeroPosition() const {
    glm::vec3 sum(0);
    float count = 0;
    for (const GameHero* hero : PlayerHeroes()) {
        if (hero->Life() <= 0) continue;
        sum += hero->Host().Transform().Position();
        ++count;
    }
    return count > 0 ? sum / count : sum;
}

// ---- where heroes can go, and whom they can strike --------------------------------------------------------

void LevelManager::ComputePathfinding() {
    if (!PathFinding) return;
    PathFinding->ClearBlockedNodes();
    for (const auto& unit : _gameUnits)
        if (unit && unit->BlockMovement())
            PathFinding->SetBlockedNodes(Coordinates::GetCoords(unit->Pos(), unit->Size()), 1);
    for (GameHero* hero : GetHeroes()) {
        hero->Paths = nullptr;
        if (hero->UserID == _game->ActiveUserID) ComputeTargets(*hero);
        if (hero->IsSelected()) ComputePathfinding(*hero);
    }
}

void LevelManager::ComputePathfinding(GameHero& hero) {
    hero.Paths = nullptr;
    if (!PathFinding || hero.Life() < 1) return;
    const bool active = hero.UserID == _game->ActiveUserID;
    if (!active || hero.MovesLeft() >= 1)
        hero.Paths = PathFinding->GetValidMoveNodes(hero, hero.Pos(),
                                                    active ? hero.FullMoveLeft() : hero.FullMove(), false);
    if (active) ComputeTargets(hero);
}

void LevelManager::ComputeTargets(GameHero& hero) {
    hero.TargetsMelee.clear();
    hero.TargetsMissile.clear();
    if (hero.AttacksLeft() < 1) return;
    hero.TargetsMelee = TileManager->Reach.GetPossibleMeleeTargets(hero, TileManager::Faction::Enemy, true);
    hero.TargetsMissile = TileManager->Reach.GetPossibleRangedTargets(hero, {});
}
