#pragma once
#include "battle/board/PostAction.h"
#include "engine/data/OrderedMap.h"
#include "foundation/records/JSONSerializable.h"

#include <vector>

class GUICard;
class PopupAnimText;
class ServerCard;

// A player draws cards. They lie face down, turn one after another and fly into the hand; taps hurry them.
class PostActionDraw : public PostAction {
  protected:
    void OnPerform(bool turnReplay) override;

  private:
    using CardRef = engine::Ref<GUICard>;

    engine::Routine Draw(Callback drawn);
    void ShowCards();
    void ShowWhatDrewThem();
    void TurnUp(GUICard& card);
    void FlyToHand(GUICard& card);
    void AddNextToHand();
    void Drawn();  // adds to the hand each card that has not flown there, and ends the action

    // Waits for some seconds, or until the player taps.
    engine::Wait Pause(float seconds);
    void SkipPause() { _waitTimer = 0; }
    void WaitForTap(void (PostActionDraw::*tapped)());
    void HurryTurning();
    void HurryFlight();

    RecordList<ServerCard> _cards{};
    int32_t _userID = -1;
    std::vector<CardRef> _shown{};
    // By the drawn card's id: a text with the name of the card that has made the player draw it.
    engine::OrderedMap<int32_t, engine::Ref<PopupAnimText>> _popupTexts{};
    size_t _cardsAddedCounter = 0;
    size_t _flying = 0;
    double _waitTimer = 0;  // game time at which the wait ends
    bool _fastForward = false;
};
