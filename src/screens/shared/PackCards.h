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

// Cards that the player has just got lie face down: he turns them over, one by one, and goes on. Back does
// not close it; a caller who has asked in vain stops the loading.
class PackCards : public GUIElement, public IGUIModalScreen {
  public:
    using Callback = std::function<void()>;
    static engine::Ref<PackCards> Instance;

    // ---- set in the layout ----
    engine::Ref<UIFader> FaderBlack{}, FaderAll{};
    engine::Ref<GUICardList> CardList{};
    engine::Ref<GUIButton> ButtonContinue{};
    engine::Ref<engine::Object> Waiting{};  // for the server's answer
    engine::Ref<engine::Object> Hint{};     // until all are turned over
    std::shared_ptr<engine::Sound> ShowStinger{}, HideSound{};
    float DoneButtonDelay = 0.5F, DelayMusic = 0.2F, DelayCards = 0.6F;  // seconds

    // Waits for the server's answer, but keeps nobody for long: late cards come by `ShowCards` all the same.
    void ShowLoading(GUICard* originCard = nullptr);
    void StopLoading();  // it brings no cards; others may still be awaited
    // `done` comes once, also for a list that holds nothing to turn over. Cards that come while others lie
    // there follow them. Those that come by themselves during a battle wait for its end.
    void ShowCards(const RecordList<ServerCard>& cards, Callback done);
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
    static bool IsBusy();  // the player fights, or is about to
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
    int _awaited = 0;        // packs whose answers the player sees coming
    bool _isDealt = false;   // cards lie there, or are about to
    int32_t _cardCount = 0;  // still face down
    double _breathEnd = 0;   // until then the player looks at what he has just got
    Callback _doneCallback{};
};
