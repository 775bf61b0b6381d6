/*
 * Keeps the ongoing effects shown on a unit in step with the cards that lie on it. A requested
 * refresh is done late in the frame: Rebuild ends effects no longer wanted, then makes the missing
 * ones. Effects are kept by name, so cards that share a name share one effect.
 */
#include "battle/figures/effects/GameUnitEffectManager.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "foundation/look/EffectConfig.h"
#include "state/cards/ServerCard.h"

#include <algorithm>
#include <utility>

AUTHORED(GameUnitEffectManager, Component);

void GameUnitEffectManager::Init(GameHero& hero) { _hero = hero; }

void GameUnitEffectManager::OnLateFrame() {
    // The request stays set until there is a hero and a loaded level, so it is delayed and not
    // lost.
    if (!_refresh || !_hero || !BattleBoard::Instance().IsLevelLoaded()) return;
    _refresh = false;
    Rebuild();
}

void GameUnitEffectManager::Rebuild() {
    const WantedEffects wanted = Wanted();
    bool hasEnded = false;
    _currentEffects.RemoveIf([&](const std::string& name, const auto& effect) {
        // An entry whose effect is already gone is removed too, even if its name is wanted; the
        // loop below then makes it anew.
        if (effect && wanted.Has(name)) return false;
        if (effect) effect->Disable();
        return hasEnded = true;
    });
    if (hasEnded) _hero->UpdateHudColor(false);  // the effect may have coloured the ring
    for (const auto& [name, card] : wanted) {
        if (_currentEffects.Has(name) || !EffectConfig::Instance) continue;
        const engine::Object* source = EffectConfig::Instance->GetOngoingEffect(name);
        BaseEffectOngoing* effect = source ? BaseEffectOngoing::Instantiate(*source, Host()) : nullptr;
        // Nothing is recorded for a name that gave no effect, so the next rebuild tries it again.
        if (!effect) continue;
        effect->SetCard(card);
        _currentEffects.Set(name, *effect);
    }
}

// If several cards have the same effect, takes the card that costs the least mana. An effect that is already
// shown keeps its card.
GameUnitEffectManager::WantedEffects GameUnitEffectManager::Wanted() const {
    RecordList<ServerCard> cards;
    for (const auto& card : BattleBoard::Instance().CardsInPlay())
        if (card->InPlayTargetID == _hero->HeroID && !card->OngoingEffectName.empty()) cards.push_back(card);
    std::stable_sort(cards.begin(), cards.end(),
                     [](const auto& a, const auto& b) { return a->Power > b->Power; });
    WantedEffects wanted;
    // The last card set for a name stays: of cards with Power 5, 3 and 1 it is the one with 1. At
    // equal Power the later card in play wins, as the sort is stable.
    for (const auto& card : cards) wanted.Set(card->OngoingEffectName, card);
    return wanted;
}

void GameUnitEffectManager::TriggerEffectFromCard(const ServerCard& card, std::string_view type,
                                                  Callback done) {
    // Looked up by name, so the effect also reacts for a card other than the one it holds. If none
    // is shown, the callback comes at once.
    const auto effect = _currentEffects.Get(card.OngoingEffectName);
    if (effect)
        effect->CardTriggered(type, std::move(done));
    else if (done)
        done();
}
