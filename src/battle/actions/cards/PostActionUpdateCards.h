#pragma once
#include "battle/actions/cards/PostActionTrigger.h"
#include "foundation/records/JSONSerializable.h"

#include <set>

// Cards in play are exhausted or refreshed, become active or inactive, gain and lose markers and turns.
class PostActionUpdateCards : public PostActionTrigger {
  public:
    enum class CardStatType { Exhausted, Inactive, Markers, ExpireCount };

    CardStatType CardStat = CardStatType::Exhausted;

    // Sets the cards' new markers early, for effects that show before this post-action.
    void AnnounceMarkers();

  protected:
    void OnPerform(bool turnReplay) override;

  private:
    void Update(ServerCard& card, int32_t value) const;
    engine::Routine ShowActivation(RecordList<ServerCard> cards, Callback done);

    std::set<int32_t> _announced{};  // ids of the cards whose new markers are set already
};
