#pragma once
#include "engine/core/Routine.h"
#include "engine/sound/Sound.h"
#include "foundation/records/JSONSerializable.h"
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <deque>
#include <functional>
#include <memory>

class GUIButton;
class GUICard;
class GUICardList;
class ListItem;
class ServerCard;
class UIFader;

// Shows newly won cards face down: the player turns them over one by one, and goes on. Back does not close
// it. If a request for cards has failed, the caller has to call StopLoading.
class PackCards : public GUIElement, public IGUIModalScreen {
  public:
    using Callback = std::function<void()>;
    static engine::Ref<PackCards> Instance;

    // ---- set in the layout ----
    engine::Ref<UIFader> FaderBlack{}, FaderAll{};
    engine::Ref<GUICardList> CardList{};
    engine::Ref<GUIButton> ButtonContinue{};
    engine::Ref<engine::Object> Waiting{};  // shown until the server answers
    engine::Ref<engine::Object> Hint{};     // shown until all cards are turned over
    std::shared_ptr<engine::Sound> ShowStinger{}, HideSound{};
    float DoneButtonDelay = 0.5F, DelayMusic = 0.2F, DelayCards = 0.6F;  // seconds

    // Waits for the server's answer, 10 seconds at most. Cards that come later still open the box through
    // ShowCards.
    void ShowLoading(GUICard* originCard = nullptr);
    void StopLoading();  // one request brings no cards; others may still be awaited
    // `done` is called once, also for an empty list. Further cards wait until the player is done with these.
    // Cards that come during a battle, while the box is closed, wait for the end of the battle.
    void ShowCards(const RecordList<ServerCard>& cards, Callback done);
    void ClickBeside();  // turns over the next card
    void ClickDone();
    void EnableDoneButton();
    void FadeDone();

    void OnSubmit() override {}
    void OnBack() override {}
    bool HearsBack() const override { return false; }
    void DoAwake() override;
    void OnHide() override;

  private:
    void Open(bool waits);
    void Lay(RecordList<ServerCard> cards, Callback done);
    static bool IsBusy();  // a battle runs or is loading
    engine::Routine LayAfterBattle();
    void TurnDown(GUICard& card);
    engine::Routine LetGo();
    engine::Routine Deal(RecordList<ServerCard> cards);
    void ClickCard(ListItem& item);
    engine::Routine TurnOver(engine::Ref<GUICard> card);
    void Celebrate(GUICard& card);

    struct Pack {
        RecordList<ServerCard> Cards{};
        Callback Done{};
    };
    std::deque<Pack> _next{}, _afterBattle{};
    int _awaited = 0;        // requests whose cards the open box waits for
    bool _isDealt = false;   // cards lie on the screen, or are being dealt
    int32_t _cardCount = 0;  // cards that are still face down
    double _breathEnd = 0;   // game time until which a rare card keeps the next from turning
    Callback _doneCallback{};
};
