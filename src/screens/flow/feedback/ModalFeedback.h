#pragma once
#include "engine/core/Clock.h"
#include "gui/boxes/FadingBox.h"

#include <string>
#include <vector>

namespace engine {
class Animator;
class Label;
class TextInput;
}  // namespace engine
class GUIButton;

// Shows answers to common questions, and sends feedback to the makers, with the place in the game where the
// player is. What was typed stays until it has been sent.
class ModalFeedback : public FadingBox {
  public:
    using Part = engine::Ref<engine::Object>;
    static engine::Ref<ModalFeedback> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> LabelTitle{}, LabelText{};
    engine::Ref<engine::TextInput> InputTitle{}, InputText{};
    engine::Ref<GUIButton> ButtonOK{};
    Part PanelInitial{}, PanelSelectPriority{}, PanelEnterText{};  // the pages; one is open
    std::vector<engine::Ref<engine::Label>> Questions{};           // the labels of the buttons for questions
    Part GlobalFeedbackButton{};                                   // a button that lies over every screen
    // to start the tooltip's animation, activate its object
    engine::Ref<engine::Animator> GlobalFeedbackButtonTooltip{};
    bool ShowFeedbackButtonEverywhere = false;

    int Priority() const { return _priority; }

    void Show();
    void ClickQuestion(int id);
    void ClickContact();
    void ClickPriority(int priority);
    void ClickOK();
    void ClickCancel();
    void OnBack() override { ClickCancel(); }

    void DoAwake() override;
    void OnHide() override { HideAtOnce(); }
    void OnPaused(bool paused) override;

  private:
    void ShowPage(const Part& page, const std::string& title, const std::string& text);
    void SetSending(bool sending);
    void Sent();
    void ShowTooltip();

    int _priority = 0;
    engine::Clock::Ticks _lastTooltip = engine::Clock::MinDate;
};
