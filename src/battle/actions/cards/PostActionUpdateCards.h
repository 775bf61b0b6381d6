#pragma once
#include "battle/actions/cards/PostActionTrigger.h"
#include "foundation/records/JSONSerializable.h"

#include <set>

// Updates cards in play: whether they are exhausted or inactive, their markers, or the turns they have left.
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
