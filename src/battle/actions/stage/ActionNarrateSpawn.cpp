#include "battle/actions/stage/ActionNarrateSpawn.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleStory.h"
#include "battle/figures/effects/GameHeroSpawnOptions.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/BoardView.h"

BATTLE_ACTION("nspawn", ActionNarrateSpawn);

void ActionNarrateSpawn::DoReadJSON(const engine::Json& element) {
    _heroNode = element["gh"];
    _cardsNode = element["cs"];
}

GameHero* ActionNarrateSpawn::Spawn() {
    if (std::exchange(_spawned, true)) return nullptr;
    // Reads the cards before it adds the unit, so that the unit shows their effects at once.
    LevelManager::Instance->Table.ReadCardsInPlay(_cardsNode);
    if (_heroNode) _hero = LevelManager::Instance->AddGameHeroDuringPlay(_heroNode);
    return _hero.Get();
}

void ActionNarrateSpawn::ShowNewcomers() const {
    if (dynamic_cast<const ActionNarrateSpawn*>(NextAction.Get()) || BattleStory::Instance().IsBlack())
        return;
    std::vector<glm::vec3> places;
    for (const auto* spawn = this; spawn;
         spawn = dynamic_cast<const ActionNarrateSpawn*>(spawn->PreviousAction.Get()))
        if (spawn->_hero) places.push_back(spawn->_hero->Host().Transform().Position());
    BoardView::Instance().Show(BoardView::Reason::Newcomer, places);
}

void ActionNarrateSpawn::OnPerform(bool) {
    const GameHero* hero = Spawn();
    ShowNewcomers();
    auto* entrance = hero ? hero->Host().GetBelow<GameHeroSpawnOptions>() : nullptr;
    if (!entrance) return ActionCompleted();
    entrance->PerformSpawn(Completion());
}

void ActionNarrateSpawn::OnSkip(bool) { Spawn(); }
