/*
 * Shows drawn cards, turns them up one by one and lets them fly to the hand. OnPerform reads,
 * sorts and logs the cards, then the routine Draw leads through the phases and calls Drawn, which
 * completes the action. A tap means something else in each phase, so Draw sets a new handler as
 * each begins; handlers and routine share _waitTimer and _fastForward. The shown widgets in _shown
 * are separate from the records in _cards, so the hand gets its cards even if nothing could be
 * shown.
 */
#include "battle/actions/cards/PostActionDraw.h"

#include "battle/actions/cards/CardChange.h"
#include "battle/actions/log/LogActionCards.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattlePanel.h"
#include "battle/scene/LevelManager.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Surely.h"
#include "foundation/look/GameConfig.h"
#include "gui/boxes/PopupAnimText.h"
#include "net/session/VaneNetwork.h"
#include "state/cards/ServerCard.h"
#include "state/player/GameOptions.h"

#include <algorithm>

// Both codes run the same action; OnPerform tells them apart only for the log.
POST_ACTION("nc", PostActionDraw);
POST_ACTION("ncd", PostActionDraw);

void PostActionDraw::OnPerform(bool) {
    _cards = CardChange::ReadCards(ActionData);
    if (_cards.empty()) return ActionCompleted();
    _userID = _cards.back()->OwnerUserID;
    // Groups the cards by the card that drew them, those without one first. The sort is stable, so
    // the server's order holds within a group.
    std::stable_sort(_cards.begin(), _cards.end(),
                     [](const auto& a, const auto& b) { return a->DrawnByCard < b->DrawnByCard; });
    if (ActionData["t"].View() == "ncd")
        LogActionCards::RecordDrawCardsFromDiscard(_userID, _cards);
    else
        LogActionCards::RecordDrawCards(_userID, _cards);
    engine::StartRoutineFor(*this, Draw(engine::Surely(*this, [this] { Drawn(); })));
}

engine::Routine PostActionDraw::Draw(Callback drawn) {
    WaitForTap(&PostActionDraw::SkipPause);
    co_await Pause(GameOptions::GetAnimationSpeed(0.75F, 0.25F));
    ShowCards();

    // From here a tap also shortens the pauses still to come. Three cards take 0.2 + 0.5 + 0.5
    // seconds of pauses, or 0.1 each after an early tap.
    WaitForTap(&PostActionDraw::HurryTurning);
    float pause = 0.2F;
    for (const CardRef& card : _shown) {
        co_await Pause(_fastForward ? 0.1F : pause);
        if (card) TurnUp(*card);
        pause = 0.5F;
    }
    if (!_shown.empty()) {
        BattlePanel::Instance().LetRead(Tracked(), GameOptions::GetCardDisplayTime(1.5F, 0.75F));
        while (IsCallbackBusy()) co_await engine::NextFrame();
    }

    // Cleared so that a tap while the cards were turning does not hurry their flight as well.
    _fastForward = false;
    WaitForTap(&PostActionDraw::HurryFlight);
    for (const CardRef& card : _shown) {
        if (card) FlyToHand(*card);
        co_await Pause(_fastForward ? 0.1F : 0.5F);
    }
    while (_flying > 0) co_await engine::NextFrame();
    // No flight is still counted at this point, so Drawn can hide the display.
    drawn();
}

// ---- showing the drawn cards ------------------------------------------------------------------------------

void PostActionDraw::ShowCards() {
    const bool endsTurn = ParentAction && ParentAction->JSONNode["t"].View() == "etf";
    GUICardListDisplay* display =
        BattlePanel::Instance().DisplayCardsDraw(endsTurn ? "End turn draw" : "You draw", _cards);
    // _shown then stays empty, both loops in Draw pass at once, and Drawn adds all cards to the
    // hand.
    if (!display) return;
    for (GUICard* card : display->GetCards()) _shown.emplace_back(*card);
    ShowWhatDrewThem();
}

// Makes the texts while the cards are being shown, and files them by card id so that TurnUp can
// start each with its own card.
void PostActionDraw::ShowWhatDrewThem() {
    const engine::Object* source = GameConfig::Instance ? GameConfig::Instance->CardDrawPopup.Get() : nullptr;
    for (const CardRef& card : _shown) {
        if (!source || !card->Card || card->Card->DrawnByCard.empty()) continue;
        engine::Object& popup = engine::Copy(*source, &card->Host());
        popup.Transform().SetLocalScale(1);
        popup.Rect()->SetAnchoredPosition({0, 0});
        auto* text = popup.Get<PopupAnimText>();
        text->Init(card->Card->DrawnByCard, "");
        _popupTexts.Set(card->Card->CardID, *text);
    }
}

void PostActionDraw::TurnUp(GUICard& card) {
    if (card.CardAnimator) card.CardAnimator->ShowFaceUp(true);
    const auto* text = card.Card ? _popupTexts.Find(card.Card->CardID) : nullptr;
    // The second check is for a text that was filed but no longer exists.
    if (!text || !*text) return;
    (*text)->StartAnimation();
    // Puts the text above all cards: the next card would cover it.
    if (GUICardListDisplay* display = BattlePanel::Instance().CardDisplay())
        (*text)->Host().SetParent(display->Host().Parent());
}

// The count goes up before the flight starts, so that an arrival always finds its own flight
// counted. A card without an animator is not counted, and Draw does not wait for it.
void PostActionDraw::FlyToHand(GUICard& card) {
    if (!card.CardAnimator) return;
    ++_flying;
    card.CardAnimator->PlayToHand([arrived = engine::Surely(*this, [this] {
                                       --_flying;
                                       AddNextToHand();
                                   })](GUICardAnimator*) { arrived(); });
}

// ---- adding the cards to the hand -------------------------------------------------------------------------

void PostActionDraw::AddNextToHand() {
    // Each arrival adds the next card in the order of _cards, whichever widget has landed. The
    // counter moves on even if the card is not added, because another player drew it or the hand
    // has it already; the loop in Drawn needs that to end.
    if (_cardsAddedCounter >= _cards.size()) return;
    const auto& card = _cards[_cardsAddedCounter++];
    if (_userID == VaneNetwork::GetUserID() && LevelManager::Instance && !CardChange::IsInHand(card->CardID))
        LevelManager::Instance->Table.AddCardToHand(card);
}

void PostActionDraw::Drawn() {
    while (_cardsAddedCounter < _cards.size()) AddNextToHand();
    _shown.clear();  // a late tap has nothing left to speed up
    if (GUICardListDisplay* display = BattlePanel::Instance().CardDisplay()) display->Hide();
    ActionCompleted();
}

// ---- taps -------------------------------------------------------------------------------------------------

engine::Wait PostActionDraw::Pause(float seconds) {
    // The end time is a member that the wait reads anew at each check, so a change to it during
    // the pause takes effect at once.
    _waitTimer = engine::Clock::Time() + seconds;
    return engine::Until([this] { return engine::Clock::Time() >= _waitTimer; });
}

void PostActionDraw::WaitForTap(void (PostActionDraw::*tapped)()) {
    // Holds a reference that is checked at the tap, since the handler may outlive this action.
    BattlePanel::Instance().ModalEnable(
        [self = engine::Ref(*this), tapped] {
            if (self) ((*self).*tapped)();
        },
        0);
}

// Ends the present pause, shortens the later ones and doubles the turning speed of all shown
// cards, including those whose turn is still to come.
void PostActionDraw::HurryTurning() {
    SkipPause();
    _fastForward = true;
    for (const CardRef& card : _shown)
        if (card && card->CardAnimator) card->CardAnimator->SetFaceupSpeed(2);
}

// Does for the flight what HurryTurning does for the turning: cards that have not started yet will
// fly faster too.
void PostActionDraw::HurryFlight() {
    SkipPause();
    _fastForward = true;
    for (const CardRef& card : _shown)
        if (card && card->CardAnimator) card->CardAnimator->SetToHandSpeed(2);
}
