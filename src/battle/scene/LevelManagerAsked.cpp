#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/LevelObject.h"
#include "battle/scene/level/LevelTemplate.h"
#include "battle/scene/tiles/PathFinding.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

// What figures, records and the server ask of the board.

namespace {

LevelManager::Cards ByID(LevelManager::Cards cards) {
    std::stable_sort(cards.begin(), cards.end(),
                     [](const auto& a, const auto& b) { return a->CardID < b->CardID; });
    return cards;
}

}  // namespace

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

engine::Object* LevelManager::SoundPlace() const { return &Host(); }

engine::Object* LevelManager::MakeFigure(const std::string& model) const {
    return GameHero::MakeDisplayModel(model);
}

void LevelManager::MakeVisible(glm::vec3 point, Callback done) {
    if (View.FollowsActions())
        View.ShowDeed({point}, std::move(done));
    else
        View.MakeVisible(BoardView::Reason::Action, point, std::move(done));
}

void LevelManager::HideTiles() {
    if (TileManager) TileManager->HideTiles();
}

// ---- questions of records ---------------------------------------------------------------------------------

bool LevelManager::BattleMayHurry() const {
    return _isLevelLoaded && Host().IsActiveInTree() && _game && _game->State == GameState::Combat;
}

std::optional<RunningBattle::SelectedHero> LevelManager::SelectedOwnHero() {
    const GameHero* hero = GameUnit::SelectedHero();
    if (!hero || !hero->IsAlly()) return {};
    return RunningBattle::SelectedHero{hero->HeroID, hero->Class, hero->GetStat(Stat::PowerCost)};
}

// ---- questions of the server connection -------------------------------------------------------------------

BattleLink::BoardState LevelManager::DescribeState() const {
    Heroes heroes = GetHeroes();
    std::sort(heroes.begin(), heroes.end(),
              [](const GameHero* a, const GameHero* b) { return a->HeroID < b->HeroID; });
    BattleLink::BoardState state{.Readable = "H", .Spent = std::to_string(_game ? _game->Turn : 0)};
    for (const GameHero* hero : heroes) {
        const Coordinate& pos = hero->Pos();
        state.Digested += fmt::format("{}{}{}", pos.X, pos.Y, hero->Life());
        state.Readable += fmt::format("{}:{},{}/{} ", hero->HeroID, pos.X, pos.Y, hero->Life());
        state.Spent += fmt::format(" {}/{}/{}/{}", hero->MovesLeft(), hero->AttacksLeft(),
                                   hero->GetStat(Stat::Power), hero->GetStat(Stat::PotionsLeftInTurn));
    }
    state.Readable += 'C';
    for (const CardPointer& card : ByID(CardsInPlay())) {
        state.Digested += fmt::format("{}{}", card->CardID, card->InPlayTargetID);
        state.Readable += fmt::format("{}:{} ", card->CardID, card->InPlayTargetID);
    }
    state.Readable += 'H';
    for (const CardPointer& card : ByID(Table.PlayerHand())) {
        state.Digested += fmt::format("{}", card->CardID);
        state.Readable += fmt::format("{} ", card->CardID);
    }
    return state;
}
