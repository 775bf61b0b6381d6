/*
 * Declares a modal box that holds one hidden element at a time and closes on back or, if
 * permitted, on a tap outside.
 */
#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

class GUIElementHidden;

// Shows a hidden widget as a box over all screens.
class ModalCustom : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<ModalCustom> Instance;
    engine::Ref<engine::Object> Content{};
    bool ClickOutsideToExit = false;

    void Show(GUIElementHidden& element, bool clickOutsideToExit);
    void ClickOutside();
    // Does nothing, so submitting can't close the box.
    void OnSubmit() override {}
    void OnBack() override;
    bool LeaveWithGuest() override;
    void DoAwake() override;

  private:
    engine::Ref<GUIElementHidden> _hiddenElement{};
};
