#pragma once
#include "gui/screens/GUIScreen.h"

class GUIButton;
class ServerGame;
class UIFader;
namespace engine {
class Label;
}

// The battle pauses while this menu shows. It names the battle and the time that is left, and the player can
// resign.
class PanelInGamePauseMenu : public GUIScreen {
  public:
    static engine::Ref<PanelInGamePauseMenu> Instance;

    // ---- set in the layout ----
    engine::Ref<UIFader> Contents{};
    engine::Ref<GUIScreen> MenuOptions{};  // the screen for the options
    engine::Ref<engine::Label> TextAreaName{}, TextLevelName{};
    engine::Ref<engine::Object> ContainerChallenge{}, ChallengeSkull{};
    engine::Ref<engine::Label> TextChallenge{};
    engine::Ref<engine::Object> ContainerWar{};  // shown in a raid
    engine::Ref<engine::Label> TextWarOpponent{};
    engine::Ref<GUIButton> ButtonWarOpponent{};
    engine::Ref<engine::Label> TimeLabel{};    // to hide it, hide its parent
    engine::Ref<engine::Object> GlowResign{};  // shown while the server is asked to end the battle
    engine::Ref<GUIButton> ButtonResign{};
    float FadeInTime = 0.25F, FadeDelay = 0.1F;  // seconds

    void ClickOptions();
    void ClickResign();
    void ClickWarOpponent();

    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void OnHide(bool wasVisible) override;
    void OnTimerEachSecond() override;

  private:
    void ShowBattle(const ServerGame& battle);
    void ResignConfirm();
    void ResignFailed();

    // False once the menu has closed by itself because the battle's time was over; true again when it shows.
    bool _canAutoHide = true;
};
