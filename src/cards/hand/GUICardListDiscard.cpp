/*
 * Plays the discard of cards in two steps, each a routine that takes the cards one after another.
 * ReplayDiscardedCards collects the widgets, from the hand or from the card display, and starts
 * Shatter; when the player has had time to look, DiscardDisplayDone starts Fall, and the last
 * CardRemoved leads to DisplayDone, which cleans up and calls back. Both routines share _waitTimer
 * and _fastForward, which a tap changes. The number in _replay ties each late callback to its
 * replay, so that one left over from an ended replay does nothing.
 */
#include "cards/hand/GUICardListDiscard.h"

#include "cards/CardTable.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Completions.h"
#include "engine/core/Surely.h"
#include "net/session/VaneNetwork.h"
#include "state/cards/ServerCard.h"
#include "state/player/GameOptions.h"

#include <algorithm>
#include <utility>

AUTHORED(GUICardListDiscard, GUIElement, HandCardDisplay, MoveY, MoveTime);

engine::Ref<GUICardListDiscard> GUICardListDiscard::Instance;

// The first object to awake becomes the Instance; a later one destroys its own host object.
void GUICardListDiscard::DoAwake() {
    if (!Instance)
        Instance = *this;
    else if (Instance != this)
        engine::Destroy(Host());
}

void GUICardListDiscard::OnDestroyed() {
    // A caller that still waits gets its callback even if this object goes first. It is posted,
    // not called here, since this object is already being destroyed.
    if (_callbackDone) engine::Completions::Post(std::exchange(_callbackDone, nullptr));
}

// ---- begin and end ----

void GUICardListDiscard::ReplayDiscardedCards(const CardDiscard& discard, Callback callbackDone) {
    while (_isRunning) DisplayDone();  // the callback of one replay may begin another
    _isRunning = true;
    // Callbacks made from here on carry the new number; those of earlier replays no longer match
    // it.
    ++_replay;
    _discard = discard;
    // FindInHand and DisplayDone read the id of each record without a check, so null records have
    // to go first.
    std::erase(_discard.Which, nullptr);
    _callbackDone = std::move(callbackDone);
    _cardsRemovedCounter = 0;
    _fastForward = false;
    _fromHand = discard.UserID == VaneNetwork::GetUserID() && !discard.IsTurnReplay;
    if (!_discard.Which.empty()) _guiCardsToDiscard = _fromHand ? FindInHand() : ShowOnDisplay();
    // Without records or widgets there is nothing to animate, but DisplayDone still takes the
    // player's own cards out of the hand and calls back.
    if (_guiCardsToDiscard.empty()) return DisplayDone();
    _tap = CardTable::Instance().ModalEnable(InThisReplay(&GUICardListDiscard::FastForward), 0);
    _routine = engine::StartRoutineFor(*this, Shatter());
}

// The records and the callback are emptied before DisplayDone runs, so it only stops the animation
// and hides the display: no card leaves the hand and nobody is called back.
void GUICardListDiscard::Forget() {
    _discard = {};
    _callbackDone = nullptr;
    if (_isRunning) DisplayDone();
}

// All state is reset or moved into locals before the callback runs, because the callback may start
// the next replay, which fills the same members again.
void GUICardListDiscard::DisplayDone() {
    _isRunning = false;
    _routine.Stop();
    if (const int32_t tap = std::exchange(_tap, 0)) CardTable::Instance().ModalDisable(tap);
    _guiCardsToDiscard.clear();
    if (GUICardListDisplay* display = std::exchange(_display, nullptr).Get()) display->Hide();
    const CardDiscard discard = std::exchange(_discard, {});
    const Callback done = std::exchange(_callbackDone, nullptr);
    if (discard.UserID == VaneNetwork::GetUserID())
        for (const auto& card : discard.Which) CardTable::Instance().RemoveCardFromHand(card->CardID);
    if (done) done();
}

// ---- finding the cards ----

// Finds one card for each discarded record, even if several have the same id.
std::vector<engine::Ref<GUICard>> GUICardListDiscard::FindInHand() const {
    std::vector<engine::Ref<GUICard>> found;
    if (!HandCardDisplay) return found;
    RecordList<ServerCard> records = _discard.Which;
    for (GUICard* card : HandCardDisplay->GetCards()) {
        const auto record = std::find_if(records.begin(), records.end(),
                                         [&](const auto& other) { return other->CardID == card->GetID(); });
        if (record == records.end()) continue;
        found.emplace_back(card);
        // A used record is taken out of the copy, so each matches one widget. With two records of
        // id 7 and three such cards in the hand, the first two cards are found.
        records.erase(record);
    }
    return found;
}

std::vector<engine::Ref<GUICard>> GUICardListDiscard::ShowOnDisplay() {
    const bool own = _discard.UserID == VaneNetwork::GetUserID();
    _display = CardTable::Instance().DisplayCardsInfo(own ? "You discard" : "Enemy discards", _discard.Which);
    if (!_display) return {};
    const std::vector<GUICard*> cards = _display->GetCards();
    return {cards.begin(), cards.end()};
}

// ---- the animation ----

void GUICardListDiscard::LiftOutOfHand(GUICard& card) const {
    card.Content->Rect()->SetPivot({0.5f, 0.5f});
    card.SetEnabled(true);
    card.CardAnimator->Enable(true);
    card.CardAnimator->Init();
    card.CardAnimator->MoveCardBy({0, MoveY}, _fastForward ? MoveTime / 2 : MoveTime);
}

engine::Routine GUICardListDiscard::Shatter() {
    const auto waited = [this] { return (_waitTimer -= engine::Clock::Delta()) <= 0; };
    // Goes through a copy, since DisplayDone may clear the member while the routine waits. Three
    // cards from the hand start after about 0.1, 0.2 and 0.3 seconds, those on the display after
    // 0.5, 1 and 1.5.
    for (const engine::Ref<GUICard> card : std::vector(_guiCardsToDiscard)) {
        const float slow = _fromHand ? 0.1f : 0.5f;
        const float fast = _fromHand ? 0.05f : 0.1f;
        _waitTimer = _fastForward ? fast : slow;
        co_await engine::Until(waited);
        // The widget may have been destroyed during the wait.
        if (!card || !card->CardAnimator) continue;
        if (_fromHand) LiftOutOfHand(*card);
        card->CardAnimator->PlayShatter({}, _discard.ShatterBlue);
    }
    _tap = CardTable::Instance().LetRead(InThisReplay(&GUICardListDiscard::DiscardDisplayDone),
                                         GameOptions::GetCardDisplayTime(1, _fromHand ? 0.5f : 0.25f));
}

// Goes back to normal speed, so that a tap during the shattering does not also hurry the fall;
// another tap can.
void GUICardListDiscard::DiscardDisplayDone() {
    _fastForward = false;
    SetShatterSpeed(1);
    _tap = CardTable::Instance().ModalEnable(InThisReplay(&GUICardListDiscard::FastForward), 0);
    _routine = engine::StartRoutineFor(*this, Fall());
}

engine::Routine GUICardListDiscard::Fall() {
    const auto waited = [this] { return (_waitTimer -= engine::Clock::Delta()) <= 0; };
    _waitTimer = 0.1f;
    for (const engine::Ref<GUICard> card : std::vector(_guiCardsToDiscard)) {
        co_await engine::Until(waited);
        // Sets the wait before the next card: three cards start to fall after about 0.1, 0.4 and
        // 0.7 seconds.
        _waitTimer = _fastForward ? 0.1f : 0.3f;
        // Called even if the card is gone by now, or if another animation replaces this one.
        const Callback gone = engine::Surely(*this, [this, replay = _replay] {
            if (_isRunning && replay == _replay) CardRemoved();
        });
        if (card && card->CardAnimator)
            card->CardAnimator->PlayShatter2([gone](GUICardAnimator*) { gone(); });
    }
}

void GUICardListDiscard::CardRemoved() {
    // Lost cards have to be counted too, or the counter would not reach the size and the replay
    // would not end.
    if (++_cardsRemovedCounter == _guiCardsToDiscard.size()) DisplayDone();
}

// ---- taps ----

GUICardListDiscard::Callback GUICardListDiscard::InThisReplay(void (GUICardListDiscard::*then)()) {
    return [self = engine::Ref(this), then, replay = _replay] {
        if (self && self->_isRunning && self->_replay == replay) (self.Get()->*then)();
    };
}

void GUICardListDiscard::FastForward() {
    // Each tap ends the current wait at its next check, but only the first one doubles the speed
    // of the animation.
    _waitTimer = 0;
    if (!std::exchange(_fastForward, true)) SetShatterSpeed(2);
}

void GUICardListDiscard::SetShatterSpeed(float speed) const {
    for (const engine::Ref<GUICard>& card : _guiCardsToDiscard)
        if (card && card->CardAnimator) card->CardAnimator->SetShatterSpeed(speed);
}
