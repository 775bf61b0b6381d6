#pragma once
#include "gui/screens/GUIScreen.h"

class GUIOptionsScreen;
namespace engine {
class Label;
}

// The options of the main menu: a frame for the one options widget.
class PanelMainOptions : public GUIScreen {
  public:
    static engine::Ref<PanelMainOptions> Instance;

    engine::Ref<GUIOptionsScreen> OptionsScreen{};
    engine::Ref<engine::Label> LabelAccountID{};
    engine::Ref<engine::Label> LabelEmail{};  // lets the player notice an address that he mistyped at sign-up

    void Reload();
    void LogOut();

    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void OnHide(bool wasVisible) override;
};
