#pragma once
#include "gui/screens/GUIScreen.h"
#include "net/session/ServerStatus.h"

// Signs in with the login that the device has saved, or opens the login screen.
class PanelStartScreen : public GUIScreen {
  public:
    void OnStart() override;
    void OnShow(bool wasVisible) override;

  private:
    void InitialShow();
    void StatusUpdatedHandler(ServerStatus status);
};
