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

    void LogOut();  // to the sign-in, which still knows who he is

    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void OnHide(bool wasVisible) override;
};
