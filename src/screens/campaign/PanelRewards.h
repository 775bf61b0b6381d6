#pragma once
#include "gui/screens/GUIScreen.h"

namespace engine {
class Label;
}

// The rewards that the player has not claimed yet: one at a time, the newest first.
class PanelRewards : public GUIScreen {
  public:
    static engine::Ref<PanelRewards> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Object> RewardTemplate{}, RewardListContainer{};
    engine::Ref<engine::Label> RewardsInfoLabel{};
    engine::Ref<engine::Object> ButtonClaim{};  // shown while a reward waits

    void ClaimNext();  // claims the next card of the shown reward, like a tap on it
    void ShowFirstReward();

    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void OnNews() override;
};
