#pragma once
#include "engine/core/Routine.h"
#include "engine/sound/Sound.h"
#include "foundation/records/JSONSerializable.h"
#include "gui/elements/GUIElement.h"

#include <functional>
#include <memory>

class GUICard;
class ServerCard;
namespace engine {
class Animator;
class Label;
}  // namespace engine

// Basic cards fly into a deck that is too small for the battle. A tap ends the animation early.
class DeckShuffle : public GUIElement {
  public:
    using Part = engine::Ref<engine::Object>;
    using Clip = std::shared_ptr<engine::Sound>;
    using Callback = std::function<void()>;
    static engine::Ref<DeckShuffle> Instance;

    // ---- set in the layout; times are seconds ----
    Part Content{};
    engine::Ref<engine::Animator> ShuffleAnimator{};  // animates the deck
    // where the cards wait, and where they fly to
    Part CardsToInsert{}, TargetPoint{};
    // to hide BasicText, hide its parent
    engine::Ref<engine::Label> DeckSizeReq{}, DeckCount{}, BasicText{};
    float InitialDelay = 0, IntervalMax = 0, IntervalMin = 0;
    float IntervalCurve = 1;  // after so many cards, the interval has shrunk to IntervalMin
    float ShuffleAnimTime = 0, AfterDelay = 0;
    Clip Stinger{}, StingerDone{}, SoundShuffleSingle{}, SoundShuffleMulti{};
    int32_t SoundCountSingle = 0;

    void Show(int32_t deckSize, int32_t deckSizeReq, const RecordList<ServerCard>& cards, Callback callback);
    void Click();

    void DoAwake() override;
    void OnFrame() override;
    // Fades out, then calls the callback. If the box or its screen does not show, drops the callback.
    void Hide() override;
    void OnAnimateHideDone() override;

  private:
    void Start();
    engine::Routine Shuffle();
    void End();
    std::shared_ptr<ServerCard> GetNextCard();
    GUICard* ShowNextCard(bool tilted);
    void Fly(GUICard& card);
    void CardAnimated(GUICard& card);
    void CountTo(int32_t deckSize);
    void PutAway();

    Callback _callback{};
    int32_t _deckSize = 0, _deckSizeReq = 0;
    RecordList<ServerCard> _cards{}, _cardQueue{};
    int32_t _currentDeckSize = 0;
    int32_t _count = 0;  // cards that have begun to fly
    bool _running = false, _skipping = false, _done = false;
    engine::RoutineHandle _shuffle{};
};
