#pragma once
#include "battle/actions/cards/PostActionTrigger.h"
#include "foundation/records/JSONSerializable.h"

#include <set>

// Cards in play are worn out or fresh again, sleep or wake, gain and lose markers and turns.
class PostActionUpdateCards : public PostActionTrigger {
  public:
    enum class CardStatType { Exhausted, Inactive, Markers, ExpireCount };

    CardStatType CardStat = CardStatType::Exhausted;

    // What comes before this on the screen shows already that markers will change.
    void AnnounceMarkers();

  protected:
    void OnPerform(bool turnReplay) override;

  private:
    void Update(ServerCard& card, int32_t value) const;
    engine::Routine ShowActivation(RecordList<ServerCard> cards, Callback done);

    std::set<int32_t> _announced{};  // cards
};
