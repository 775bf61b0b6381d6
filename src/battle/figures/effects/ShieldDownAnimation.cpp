/*
 * Chooses the idle animation of a unit by the state of its shield card. The authored idle is
 * remembered once at the start; after that, each update of a card that targets the hero makes
 * Refresh look through the cards in play again.
 */
#include "battle/figures/effects/ShieldDownAnimation.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/animators/SimpleAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/data/Unicode.h"
#include "state/cards/ServerCard.h"

#include <fmt/format.h>

AUTHORED(ShieldDownAnimation, Component, ShieldDownAnimationName);

void ShieldDownAnimation::OnStarted() {
    _gameHero = Host().GetAbove<GameHero>();
    _simpleAnimator = Host().Get<SimpleAnimator>();
    // Read before the first Refresh, which may replace it; without this copy the authored idle
    // could not come back.
    if (_simpleAnimator) _defaultIdleAnimation = _simpleAnimator->IdleAnimation;
    Refresh();
}

void ShieldDownAnimation::OnEnabled() {
    BattleBoard::CardInPlayUpdated.Add(this, &ShieldDownAnimation::CardInPlayUpdated);
}
void ShieldDownAnimation::OnDisabled() { BattleBoard::CardInPlayUpdated.Remove(this); }

void ShieldDownAnimation::CardInPlayUpdated(const std::shared_ptr<ServerCard>& card) {
    // With no hero the ID is -1. A card whose target is -1 then passes the test below, but Refresh
    // returns early.
    const int32_t heroID = _gameHero ? _gameHero->HeroID : -1;
    engine::LogInfo(fmt::format("CARD IN PLAY UPDATED!! {} != {}", card->InPlayTargetID, heroID));
    if (card->InPlayTargetID == heroID) Refresh();
}

void ShieldDownAnimation::Refresh() {
    if (!BattleBoard::Instance().IsLevelLoaded() || !_gameHero || !_simpleAnimator) return;
    for (const auto& card : BattleBoard::Instance().CardsInPlay()) {
        if (card->InPlayTargetID != _gameHero->HeroID) continue;
        // Upper and lower case count the same, and the first match decides.
        if (engine::ToLower(card->Name).find("shield") == std::string::npos) continue;
        return _simpleAnimator->ChangeIdleAnimation(card->Exhausted ? ShieldDownAnimationName
                                                                    : _defaultIdleAnimation);
    }
}
