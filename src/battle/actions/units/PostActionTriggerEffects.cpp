/*
 * Goes through the listed cards in order and lets those with an ongoing effect react. A card
 * marked `soa` is first shown to the player, with its hero in view. The effects themselves may
 * overlap: `TriggerCard` starts one and returns, and `TriggerAll` waits at the end until
 * `_effectsRunning` is back at 0.
 */
#include "battle/actions/units/PostActionTriggerEffects.h"

#include "battle/actions/cards/CardChange.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "engine/core/Log.h"
#include "engine/core/Surely.h"
#include "engine/core/Transform.h"
#include "state/cards/ServerCard.h"

POST_ACTION("tcs", PostActionTriggerEffects);

void PostActionTriggerEffects::OnPerform(bool) { engine::StartRoutineFor(*this, TriggerAll(Completion())); }

engine::Routine PostActionTriggerEffects::TriggerAll(Callback done) {
    for (const engine::Json& id : ActionData.Elements()) {
        const CardPointer card = CardChange::InPlay(id.Int());
        // A card that is no longer in play is passed over, and the others still get their turn.
        if (!card) continue;
        engine::RoutineHandle triggered = engine::StartRoutineFor(*this, TriggerCard(card));
        co_await triggered;
    }
    while (_effectsRunning > 0) co_await engine::NextFrame();
    done();
}

engine::Routine PostActionTriggerEffects::TriggerCard(CardPointer card) {
    const HeroRef hero = CardChange::HeroOf(*card);
    const bool isShown = hero && card->HasMod("soa");
    if (isShown) {
        BattleBoard::Instance().MakeVisible(hero->Host().Transform().Position(), Tracked());
        while (IsCallbackBusy()) co_await engine::NextFrame();
        engine::RoutineHandle shown =
            engine::StartRoutineFor(*this, ShowTriggerCard(card, hero, Trigger::Effect));
        co_await shown;
    }
    if (card->OngoingEffectName.empty()) co_return;
    if (!hero) {
        engine::LogInfo("The triggered card " + card->Name + " has no hero");
        co_return;
    }
    // Counted before `React`, which might report its end at once. The decrement is wrapped in
    // `Surely`, because a missed one would keep `TriggerAll` waiting forever.
    ++_effectsRunning;
    React(hero, *card, Type, engine::Surely(*this, [this] { --_effectsRunning; }));
    if (isShown) co_await engine::Seconds(0.5);
}
