#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <string>

class UIFader;

// Asks the player to rate the game, when the server wants to know and he has not asked to be left alone.
class ModalRatePromptBox : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<ModalRatePromptBox> Instance;

    std::string StorePage{};  // of this game, in the store that sells it; without one nobody is asked

    bool Show();  // whether it did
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
