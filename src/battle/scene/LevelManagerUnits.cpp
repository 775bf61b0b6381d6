#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"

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

GameHero* LevelManager::AddGameHero(const engine::Json&) { return nullptr; }

GameHero* LevelManager::AddGameHeroDuringPlay(const engine::Json& record) {
    GameHero* hero = AddGameHero(record);
    RefreshGameUnitMap();
    return hero;
}

void LevelManager::DestroyGameHero(int32_t, bool, Callback done) {
    if (done) done();
}

void LevelManager::RefreshGameUnitMap() {}

void LevelManager::MoveGameUnit(GameUnit&) { RefreshGameUnitMap(); }

GameUnit* LevelManager::GetGameUnitAtPos(const Coordinate& pos) const { return _gameUnitsMap.Get(pos).Get(); }

glm::vec3 LevelManager::GetCenterHeroPosition() const { return glm::vec3(0); }
