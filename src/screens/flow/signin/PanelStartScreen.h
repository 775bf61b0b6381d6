#pragma once
#include "gui/screens/GUIScreen.h"
#include "net/session/ServerStatus.h"

// Goes on with the player that this device knows, or to the login.
class PanelStartScreen : public GUIScreen {
  public:
    void OnStart() override;
    void OnShow(bool wasVisible) override;

  private:
    void InitialShow();
    void StatusUpdatedHandler(ServerStatus status);
};
