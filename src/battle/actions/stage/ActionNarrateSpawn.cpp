#include "battle/actions/stage/ActionNarrateSpawn.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/figures/effects/GameHeroSpawnOptions.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"

BATTLE_ACTION("nspawn", ActionNarrateSpawn);

void ActionNarrateSpawn::DoReadJSON(const engine::Json& element) {
    _heroNode = element["gh"];
    _cardsNode = element["cs"];
}

GameHero* ActionNarrateSpawn::Spawn() {
    if (std::exchange(_spawned, true)) return nullptr;
    LevelManager::Instance->ReadCardsInPlay(_cardsNode);  // first: he comes with their effects
    return _heroNode ? LevelManager::Instance->AddGameHeroDuringPlay(_heroNode) : nullptr;
}

void ActionNarrateSpawn::OnPerform(bool) {
    const GameHero* hero = Spawn();
    auto* entrance = hero ? hero->Host().GetBelow<GameHeroSpawnOptions>() : nullptr;
    if (!entrance) return ActionCompleted();
    entrance->PerformSpawn(Completion());
}

void ActionNarrateSpawn::OnSkip(bool) { Spawn(); }
