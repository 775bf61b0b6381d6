#pragma once
#include "cards/CardDiscard.h"
#include "gui/elements/GUIElement.h"

#include <functional>
#include <vector>

class GUICard;
class GUICardListDisplay;
class GUICardListPlayerHand;

// Shows how cards are discarded: the player's own fly out of his hand and shatter there, all others and those
// of a replayed turn on the card display. A tap speeds it up. Each replay calls back once, at its end,
// unless Forget() ends it.
class GUICardListDiscard : public GUIElement {
  public:
    using Callback = std::function<void()>;
    static engine::Ref<GUICardListDiscard> Instance;

    engine::Ref<GUICardListPlayerHand> HandCardDisplay{};
    float MoveY = 300, MoveTime = 0.4f;  // how far a card flies out of the hand, and for how many seconds

    // At its end, the player's own cards leave the hand. A replay that still runs is ended first.
    void ReplayDiscardedCards(const CardDiscard& discard, Callback callbackDone);
    void Forget();  // called after a battle: the next one may have cards with the same ids

    void DoAwake() override;
    void OnDestroyed() override;

  private:
    std::vector<engine::Ref<GUICard>> FindInHand() const;
    std::vector<engine::Ref<GUICard>> ShowOnDisplay();
    void LiftOutOfHand(GUICard& card) const;
    engine::Routine Shatter();  // shatters one card after another
    engine::Routine Fall();     // then lets the pieces of each card fall
    void DiscardDisplayDone();  // the player has seen the cards
    void CardRemoved();         // called when one of the cards is gone
    void DisplayDone();
    void FastForward();
    Callback InThisReplay(void (GUICardListDiscard::*then)());
    void SetShatterSpeed(float speed) const;

    CardDiscard _discard{};
    Callback _callbackDone{};
    std::vector<engine::Ref<GUICard>> _guiCardsToDiscard{};
    // The display on which the cards lie; null if they are in the hand.
    engine::Ref<GUICardListDisplay> _display{};
    engine::RoutineHandle _routine{};
    size_t _cardsRemovedCounter = 0;
    int _replay = 0;  // number of this replay: late calls of others are ignored
    int32_t _tap = 0;
    float _waitTimer = -1;
    bool _isRunning = false, _fromHand = false, _fastForward = false;
};
