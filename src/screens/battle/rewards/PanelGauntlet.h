#pragma once
#include "engine/core/Routine.h"
#include "engine/sound/Sound.h"
#include "foundation/records/JSONSerializable.h"
#include "screens/battle/rewards/RewardScreen.h"

#include <memory>

class ServerCard;
namespace engine {
class Label;
}

// The result against waves of enemies: the last wave, the score, the rewards and the rank.
class PanelGauntlet : public RewardScreen {
  public:
    using LabelPart = engine::Ref<engine::Label>;

    // ---- set in the layout ----
    LabelPart LabelWave{}, LabelScore{}, LabelScoreBest{}, LabelRank{};
    LabelPart LabelNoRewards{};  // to hide it, hide its parent
    engine::Ref<engine::Object> RewardCardsContainer{};
    std::shared_ptr<engine::Sound> IntroMusic{};
    float RewardCardWidth = 230, RewardCardSpacing = 24;
    float DelayCounterWave = 0.5F, DelayCounterScore = 1.6F, DelayRewards = 1.6F, DelayCounterRank = 1,
          DelayComplete = 1.5F;  // seconds

    void Hide() override;

  protected:
    bool ShouldShow() override { return RewardJSON["plg"]["WV"].IsPresent(); }
    void DoShow() override;

  private:
    engine::Routine ShowSummary(engine::Json result);
    void ShowRewards(const engine::Json& result);
    void PlaceCards(const RecordList<ServerCard>& cards);

    engine::RoutineHandle _summary{};
};
