#include "battle/figures/effects/GameUnitEffectManager.h"

#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "state/cards/ServerCard.h"

#include <utility>

AUTHORED(GameUnitEffectManager, Component);

void GameUnitEffectManager::Init(GameHero& hero) { _hero = hero; }

void GameUnitEffectManager::OnLateFrame() {
    if (std::exchange(_refresh, false)) Rebuild();
}

void GameUnitEffectManager::Rebuild() {}

void GameUnitEffectManager::TriggerEffectFromCard(const ServerCard& card, std::string_view type,
                                                  Callback done) {
    const auto effect = _currentEffects.Get(card.OngoingEffectName);
    if (effect)
        effect->CardTriggered(type, std::move(done));
    else if (done)
        done();
}
