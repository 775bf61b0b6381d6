#pragma once
#include "gui/screens/GUIScreen.h"

namespace engine {
class Label;
}

// The root of all screens: sends the player to the sign-in, or to the menu when he is connected already. From
// whatever he looks at in the middle of a battle he comes back to it.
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
