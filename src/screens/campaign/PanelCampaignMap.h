#pragma once
#include "gui/screens/GUIScreen.h"

#include <string>

namespace engine {
class Label;
}

// The screen in front of the map. When the player comes here, it first reveals the areas that are new, and
// then opens at most one box.
class PanelCampaignMap : public GUIScreen {
  public:
    static engine::Ref<PanelCampaignMap> Instance;

    // ---- set in the scene ----
    engine::Ref<engine::Label> StoryGoalLabel{};  // hidden with its parent
    // Screens that hints lead to. A hint without its screen is not shown.
    engine::Ref<GUIScreen> QuestsScreen{}, GoldShop{};
    engine::Event<> CraftPotions{};  // raised when the player agrees to craft potions

    void Show() override { Show(std::string()); }
    // `fromScreen`: "main" from the menu, "win" after a victory, else empty. It decides which boxes may open.
    void Show(const std::string& fromScreen);
    void ClickStoryGoal();      // moves the map to the area of the story's goal
    void OnShowModalMessage();  // reveals new areas or opens a box, unless a box is open

    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void OnSceneHide() override;
    void OnTimerEachSecond() override;

    void DoClick() override;
    void DoHoldDown() override;
    void StopHoldDown() override;

  private:
    void RefreshStoryGoal();
    void ShowModalMessage();
    bool ShowOffer();
    bool ShowQuestReminder();
    bool ShowPotionHint();
    bool ShowGoldHint();

    bool _interactable = true;  // false while areas are revealed
    std::string _fromScreen{};
    int32_t _goalArea = -1;
};
