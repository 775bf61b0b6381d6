#pragma once
#include "engine/core/Routine.h"
#include "screens/battle/rewards/RewardScreen.h"

#include <vector>

class GUIButton;
class GUICard;

// Treasure chests: they open together, and over each of them lies a card that the player turns over.
class PanelChest : public RewardScreen {
  public:
    using Part = engine::Ref<engine::Object>;

    // ---- set in the layout ----
    std::vector<Part> ChestAnchors{};  // one for each chest
    Part ChestTransform{};             // how each chest stands at its place
    engine::Ref<GUIButton> ContinueButton{};
    Part ShineEffect{};  // a 3D effect behind each chest
    float ChestModelScale = 1;
    float DelayChestOpen = 1, DelayShowCard = 1, DelayCardCounter = 0.4F, DelayButtonContinue = 1;  // seconds

    void Click();
    void ClickDone();
    void Hide() override;

  protected:
    bool ShouldShow() override { return RewardJSON["rws"]["chests"].Size() > 0; }
    void DoShow() override;

  private:
    engine::Routine ShowChests();
    void PlaceChest(const engine::Json& chest, engine::Object& place);
    void PlaceCard(const engine::Json& reward, engine::Object& place);
    void ShowButtonContinue();

    std::vector<engine::Ref<engine::Object>> _chests{};
    std::vector<engine::Ref<GUICard>> _rewardCards{};
    size_t _revealed = 0;
};
