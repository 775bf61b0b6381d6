#pragma once
#include "battle/board/BattlePanel.h"
#include "gui/screens/GUIScreen.h"

#include <memory>
#include <string>
#include <utility>

class InGameMessage;
class ServerGame;
class UIFader;
namespace engine {
class Label;
}

// The screen around a battle. The board tells it what to show through BattlePanel, and it hands the player's
// taps on; no rule lies here.
//
// Its source files: PanelInGame (the screen), PanelInGameTaps (waits for a tap), PanelInGameLook (what the
// board switches), PanelInGameEnd (after the last turn).
class PanelInGame : public GUIScreen, public BattlePanel {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using Fader = engine::Ref<UIFader>;
    using ToastPart = engine::Ref<InGameMessage>;
    static engine::Ref<PanelInGame> Instance;

    // ---- set in the layout ----
    Part ModalScreen{};  // catches taps while somebody waits for one
    LabelPart LabelClickToContinue{};
    Fader InterfacePanel{}, GameModeInterfacePanel{};
    Fader LoadingFader{};  // the player's actions are on their way
    Part TutorialIngameContainer{}, DreamOverlay{}, ButtonSkip{};
    ToastPart Message{}, CardMessage{}, WaveMessage{}, BloodMessage{}, RulesMessage{}, GlowMessage{};
    Part LoadMessageRewardsPanel{}, LoadMessageRewardsBusy{}, LoadMessageRewardsRetryButton{};
    LabelPart LoadMessageRewardsLabel{};
    Part ModalPanelContinueButtons{};
    Part ModalInterfacesContainer{};  // shop, shuffle and the like, one below the other

    // ---- the screen ----
    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void OnHide(bool wasVisible) override;
    void OnFrame() override;
    void OnDestroyed() override { BattlePanel::Forget(*this); }
    std::optional<::Music> GetMusic() const override { return GUIScreen::GetMusic(); }
    std::optional<::Music> GetMusic() override { return std::as_const(*this).GetMusic(); }
    void GoBack() override { GUIScreen::ClickBack(); }

    // ---- taps ----
    int32_t ModalEnable(Callback tapped, float seconds) override;
    void ModalDisable(int32_t wait = 0) override;
    void ModalClick();
    void ShowClickToContinue(bool show, const std::string& text = {}) override;

    // ---- the look ----
    void ShowInterfaces(const Interfaces& shown) override;
    void ShowSkip(bool show) override;
    void ShowLoadingFader(bool show) override;
    void ShowToast(const Toast& toast) override;
    void HideToast(ToastKind kind) override;
    engine::Object* PopupPlace() override;

    // ---- the end ----
    void ShowLoadRewards(const std::string& text) override;
    void ShowLoadRewardsRetry(const std::string& text, Callback retry) override;
    void HideLoadRewards();
    void ClickLoadRewardsMessageRetry();
    void ShowContinuePanel(Callback goOn, Callback modifyDeck) override;
    void ClickContinuePanelContinue();
    void ClickContinuePanelModify();

  private:
    InGameMessage* ToastOf(ToastKind kind) const;
    void LeaveContinuePanel(Callback PanelInGame::*answer);

    std::shared_ptr<ServerGame> _game{};  // from the first show to the hide
    Callback _modalClickHandler{};
    bool _modalEnabled = false;
    float _modalTimer = 0;  // real seconds; 0: only a tap goes on
    int32_t _modalWait = 0;
    Callback _loadMessageRetryCallback{};
    Callback _callbackContinueContinue{}, _callbackContinueModify{};
};
