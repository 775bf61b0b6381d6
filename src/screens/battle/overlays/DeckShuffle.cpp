/*
 * Plays the animation that fills up a deck with cards. Show keeps the sizes, cards and callback,
 * and Start queues copies of the cards and runs the Shuffle routine. That routine sends one random
 * card after another to the deck, where each arrival raises the number shown, until End sets the
 * final state. _running and _done tell the phases apart: a click skips during the first and hides
 * during the second. Once both are false, the end of the fade puts the cards away and calls the
 * callback.
 */
#include "screens/battle/overlays/DeckShuffle.h"

#include "battle/board/BattlePanel.h"
#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Pool.h"
#include "engine/core/Tween.h"
#include "engine/data/Random.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "foundation/device/PanelDB.h"
#include "foundation/sound/AudioUtil.h"
#include "screens/shared/MusicOnce.h"
#include "state/cards/ServerCard.h"

#include <algorithm>
#include <utility>

AUTHORED(DeckShuffle, GUIElement, Content, ShuffleAnimator, CardsToInsert, TargetPoint, DeckSizeReq,
         DeckCount, BasicText, InitialDelay, IntervalMax, IntervalMin, IntervalCurve, ShuffleAnimTime,
         AfterDelay, Stinger, StingerDone, SoundShuffleSingle, SoundShuffleMulti, SoundCountSingle, Click);

engine::Ref<DeckShuffle> DeckShuffle::Instance;

void DeckShuffle::DoAwake() {
    if (engine::BecomeInstance(*this)) Content->SetActive(false);
}

// ---- show and hide ----------------------------------------------------------------------------------------

void DeckShuffle::Show(int32_t deckSize, int32_t deckSizeReq, const RecordList<ServerCard>& cards,
                       Callback callback) {
    _deckSize = deckSize;
    _deckSizeReq = deckSizeReq;
    _cards = cards;
    _callback = std::move(callback);
    Content->SetActive(true);
    Host().Get<engine::Animator>()->SetTrigger("Show");
    Start();
}

void DeckShuffle::Click() {
    if (_running)
        _skipping = true;
    else if (_done)
        Hide();
}

void DeckShuffle::Hide() {
    // Otherwise the routine could still ask for the click to continue after the box has gone.
    _shuffle.Stop();
    if (std::exchange(_done, false)) BattlePanel::Instance().ShowClickToContinue(false);
    _running = false;
    // The callback normally waits for the end of the fade. Where nothing is shown, the box is put
    // away directly.
    if (Host().IsActiveInTree() && Content->IsActive())
        return Host().Get<engine::Animator>()->SetTrigger("Hide");
    _callback = nullptr;
    PutAway();
}

// A new shuffle may have begun while the last one faded out.
void DeckShuffle::OnAnimateHideDone() {
    if (_running || _done) return;
    // Taken out before the call, so the callback may itself call Show and store a new one without
    // losing it.
    const Callback callback = std::exchange(_callback, nullptr);
    PutAway();
    if (callback) callback();
}

void DeckShuffle::PutAway() {
    for (engine::Object* card : CardsToInsert->Children()) engine::Pool::Return(*card);
    Content->SetActive(false);
}

// For developers, while the debug log is on: R plays the shuffle again.
void DeckShuffle::OnFrame() {
    if (_done && engine::Input::WentDown(engine::Key::R) && PanelDB::IsLogging()) Start();
}

// ---- the shuffle ------------------------------------------------------------------------------------------

void DeckShuffle::Start() {
    _shuffle.Stop();
    _running = true;
    _skipping = _done = false;
    ShuffleAnimator->SetTrigger("Default");
    DeckCount->Host().SetActive(false);
    BasicText->Host().Parent()->SetActive(false);
    _cardQueue.clear();
    // GetNextCard counts Number down, so the queue gets copies and _cards stays whole for a
    // replay. Entries with 0 or less are left out, because their count would never reach exactly 0
    // and they would stay in the queue for good.
    for (const auto& card : _cards)
        if (card && card->Number > 0) _cardQueue.push_back(std::make_shared<ServerCard>(*card, true));
    _shuffle = engine::StartRoutineFor(*this, Shuffle());
}

engine::Routine DeckShuffle::Shuffle() {
    engine::Ref<GUICard> current = ShowNextCard(false);
    CountTo(_deckSize);
    DeckCount->Host().SetActive(true);
    DeckSizeReq->SetText(std::to_string(_deckSizeReq));
    PlayMusicOnce(Stinger, 0.2F);
    co_await engine::Seconds(InitialDelay);
    for (_count = 0; current; ++_count) {
        // The next card is laid behind before the current one leaves, so the pile does not look
        // empty in between. After a skip there is no next card: the current one still flies, then
        // the loop ends.
        const engine::Ref<GUICard> next = _skipping ? nullptr : ShowNextCard(true);
        Fly(*current);
        current = next;
        // With IntervalCurve 10, IntervalMax 0.5 and IntervalMin 0.1, the wait is 0.5 seconds
        // after the first card, 0.3 at _count 5 and 0.1 from 10 on.
        const float part = std::clamp(static_cast<float>(_count) / IntervalCurve, 0.F, 1.F);
        co_await engine::Seconds(IntervalMax + (IntervalMin - IntervalMax) * part);
    }
    End();
    co_await engine::Seconds(AfterDelay);
    // A player who skipped has already tapped and is not asked again.
    if (_skipping)
        Hide();
    else
        BattlePanel::Instance().ShowClickToContinue(true);
}

void DeckShuffle::End() {
    // Jumps to the final number, as cards may still be flying or were skipped. With _done set,
    // later arrivals no longer count.
    CountTo(_deckSizeReq);
    _done = true;
    _running = false;
    BasicText->Host().Parent()->SetActive(true);
    // A deck of 24 that needs 30 shows 6.
    BasicText->SetText(std::to_string(_deckSizeReq - _deckSize) + "\n<size=-150>Basic Cards\nAdded");
    AudioUtil::PlayClip2D(StingerDone, 1);
    ShuffleAnimator->SetTrigger("Done");
}

void DeckShuffle::CountTo(int32_t deckSize) {
    _currentDeckSize = deckSize;
    DeckCount->SetText(std::to_string(deckSize));
}

// ---- the flying cards -------------------------------------------------------------------------------------

std::shared_ptr<ServerCard> DeckShuffle::GetNextCard() {
    if (_cardQueue.empty()) return nullptr;
    // Draws among entries, not single cards: an entry with Number 3 is as likely as one with
    // Number 1.
    const int which = engine::Random::Int(0, static_cast<int>(_cardQueue.size()));
    const auto card = _cardQueue[static_cast<size_t>(which)];
    // An entry stays in the queue until its last copy is drawn, so Number 2 yields two cards.
    if (--card->Number == 0) _cardQueue.erase(_cardQueue.begin() + which);
    return card;
}

// Puts the card behind those that wait already.
GUICard* DeckShuffle::ShowNextCard(bool tilted) {
    const auto card = GetNextCard();
    engine::Object* made =
        card && engine::Pool::Instance() ? engine::Pool::Instance()->Spawn("CardForPlay") : nullptr;
    // An empty queue, a missing pool or a failed spawn gives null, which ends the loop in Shuffle.
    if (!made) return nullptr;
    GUICard& widget = *made->Get<GUICard>();
    widget.ResetOnSpawn();
    made->SetParent(CardsToInsert.Get(), engine::Keep::Local);
    made->Transform().SetLocalPosition({0, 0, 0});
    made->Transform().SetLocalScale(1);
    made->Transform().SetLocalAngles({0, 0, tilted ? engine::Random::Float(-2, 2) : 0});
    widget.SetDisplayObject(card, 0, 0);
    made->MoveToFirst();
    widget.SetWidth(500);
    return &widget;
}

void DeckShuffle::Fly(GUICard& card) {
    // The card may be gone before the flight ends, so the callback tests a reference.
    const engine::Ref flown(card);
    engine::Tweens::Move(card.Host(), TargetPoint->Transform().Position(), ShuffleAnimTime,
                         {.Curve = engine::Ease::QuadInOut, .Done = [this, flown] {
                              if (flown) CardAnimated(*flown);
                          }});
    if (_count < SoundCountSingle - 1) AudioUtil::PlayClip2D(SoundShuffleSingle, 1);
    // Tested for equality, so this sound plays once and not for each later card.
    if (_count == SoundCountSingle) AudioUtil::PlayClip2D(SoundShuffleMulti, 1);
}

void DeckShuffle::CardAnimated(GUICard& card) {
    // Late cards go back to the pool as well; only the counting stops after End.
    engine::Pool::Return(card.Host());
    if (!_done) CountTo(_currentDeckSize + 1);
}
