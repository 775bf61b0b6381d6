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

    virtual void OnShow() {}            // the widget is in its place and switched on
    virtual void OnHideFromScreen() {}  // the screen around it has hidden

    void DoAwake() override;
    void Hide() override;  // with the box that holds it, if one does
};
