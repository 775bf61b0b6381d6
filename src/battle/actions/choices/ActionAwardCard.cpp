/*
 * Shows the cards a player has gained, one after another, then waits for a tap, pops them in and
 * ends the action. Global cards are also put into play, whether the action is performed or
 * skipped. DoShowCards leads to CardShowDone by the tap, and that starts DoCardShowDone; OnEnded
 * clears up.
 */
#include "battle/actions/choices/ActionAwardCard.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "battle/scene/LevelManager.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/core/Surely.h"
#include "state/cards/ServerCard.h"

BATTLE_ACTION("nac", ActionAwardCard);

void ActionAwardCard::DoReadJSON(const engine::Json& element) {
    _cards = JSONSerializable::ListFromJSON<ServerCard>(element["cs"]);
    _global = element["st"].View() == "global";
}

void ActionAwardCard::PutIntoPlay() const {
    if (!_global) return;
    for (const auto& card : _cards) LevelManager::Instance->Table.AddCardToPlay(card);
}

void ActionAwardCard::OnSkip(bool) { PutIntoPlay(); }

void ActionAwardCard::OnPerform(bool) {
    PutIntoPlay();
    _display.Show(_global ? "Global Card" : "Acquired Cards", _cards);
    // All cards start hidden, and DoShowCards reveals them in turn.
    for (const auto& card : _display.Cards()) AwardDisplay::Reveal(*card, false);
    _showing = engine::StartRoutineFor(*this, DoShowCards());
}

engine::Routine ActionAwardCard::DoShowCards() {
    for (const auto& card : _display.Cards()) {
        if (!card) continue;
        AwardDisplay::Reveal(*card, true);
        AwardDisplay::PlayFlare(*card);
        AwardDisplay::ShowNumber(*card);
        // Three cards take 6 seconds before the tap is asked for.
        co_await engine::Seconds(2);
    }
    BattlePanel::Instance().ShowClickToContinue(true);
    BattlePanel::Instance().ModalEnable(engine::Surely(*this, [this] { CardShowDone(); }), 0);
}

void ActionAwardCard::CardShowDone() {
    // A tap outside the performing state starts nothing.
    if (State == PerformState::Performing) _showing = engine::StartRoutineFor(*this, DoCardShowDone());
}

engine::Routine ActionAwardCard::DoCardShowDone() {
    BattlePanel::Instance().ShowClickToContinue(false);
    for (const auto& card : _display.Cards())
        if (card && card->CardAnimator) card->CardAnimator->PlayPopIn();
    // Leaves the pop-in 0.3 seconds before the action completes.
    co_await engine::Seconds(0.3);
    ActionCompleted();
}

void ActionAwardCard::OnEnded() {
    // Stops a routine still under way, so that it does not go on to reveal cards or ask for a tap.
    _showing.Stop();
    BattlePanel::Instance().ShowClickToContinue(false);
    _display.Hide();
}
