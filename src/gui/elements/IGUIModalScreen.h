#pragma once
#include "engine/ui/Glance.h"

// A box that lies over the screens. It calls WidgetRoot::RegisterModalScreen when it shows. GUIElement::Hide
// takes it off the stack of open boxes; a box that closes in another way calls DeregisterModalScreen. The
// back button goes to the topmost box.
struct IGUIModalScreen : engine::MeansSomething {
    virtual void OnSubmit() = 0;
    virtual void OnBack() = 0;
    virtual bool HearsBack() const { return true; }  // false: the back button is hidden
    // Called when a widget that the box contains is hidden. A box that only serves such widgets hides, too,
    // and returns true.
    virtual bool LeaveWithGuest() { return false; }

    // Grows with each show, so that taps meant for the last question don't answer a new one.
    size_t TimesShown = 0;
    size_t Meaning(glm::vec2) const override { return TimesShown; }
};
