#pragma once
#include "gui/elements/GUIElement.h"

class GUIScreen;

// A widget that waits hidden until a screen or another widget takes it in: options, event panels.
class GUIElementHidden : public GUIElement {
  public:
    void ShowInScreen(GUIScreen& screen);
    void ShowInElement(engine::Object& host);
    // Shows the screen, with the widget in it if there is one.
    static void Visit(const engine::Ref<engine::Object>& widget, GUIScreen& host);

    virtual void OnShow() {}            // called when the widget is in its place and switched on
    virtual void OnHideFromScreen() {}  // called when the screen around the widget has hidden

    void DoAwake() override;
    // Hides the box around the widget if there is one and its LeaveWithGuest returns true, else the widget.
    void Hide() override;
};
