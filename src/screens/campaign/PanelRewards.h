#pragma once
#include "gui/screens/GUIScreen.h"

namespace engine {
class Label;
}

// What the player has been given and not taken yet: one reward at a time, the newest first.
class PanelRewards : public GUIScreen {
  public:
    static engine::Ref<PanelRewards> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Object> RewardTemplate{}, RewardListContainer{};
    engine::Ref<engine::Label> RewardsInfoLabel{};
    engine::Ref<engine::Object> ButtonClaim{};  // below the words, while there is something to take

    void ClaimNext();  // as if the player had tapped its card
    void ShowFirstReward();

    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void OnNews() override;
};
