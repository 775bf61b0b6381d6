#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <string>

class UIFader;

// Asks the player to rate the game when the server wants it. Once he has agreed or refused, the question
// never comes again on this device.
class ModalRatePromptBox : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<ModalRatePromptBox> Instance;

    std::string StorePage{};  // this game's page in its store; without one the box never opens

    bool Show();  // returns whether the box has opened
    void ClickRate();
    void ClickNo();
    void ClickLater();
    void ClickScreen() { Hide(); }

    void OnSubmit() override {}
    void OnBack() override { Hide(); }
    void DoAwake() override;
    void OnHide() override;

  private:
    enum class Choice { Rate = 1, No = 2 };
    void Decide(Choice choice);
    static void SendRateChoice(Choice choice);

    engine::Ref<UIFader> _fader{};
    bool _rateDisabled = false;
};
