#pragma once
#include "gui/screens/GUIScreen.h"

namespace engine {
class Label;
}

// The root of all screens. Opens the sign-in, or the menu if the player is connected already. During a
// battle, the back button of a screen whose parent is this root leads to the battle, unless the screen has a
// BackTo.
class MainGUI : public GUIScreen {
  public:
    static engine::Ref<MainGUI> Instance;
    engine::Ref<engine::Label> ServerMessage{};
    float DelayInitial = 0.1F;  // real seconds
    engine::Ref<GUIScreen> ScreenLoginService{}, ScreenLoggedIn{};

    void ClickNew();
    void ClickExisting() {}
    void ClickQuit();

    GUIScreen* CurrentDefaultChildScreen() override;
    void OnAwake() override;
    void OnStart() override;

  private:
    engine::Routine ShowFirst();
};
