#pragma once
#include "engine/ui/Glance.h"

// A box that lies over the screens. It calls GUIRoot::RegisterModalScreen when it shows, and leaves the stack
// through GUIElement::Hide. Back goes to the topmost one.
struct IGUIModalScreen : engine::MeansSomething {
    virtual void OnSubmit() = 0;
    virtual void OnBack() = 0;
    virtual bool HearsBack() const { return true; }  // else the back button is hidden
    // Its guest goes: a box that is there for guests hides with him, and says so.
    virtual bool LeaveWithGuest() { return false; }

    // The same box may come with the next question.
    size_t TimesShown = 0;
    size_t Meaning(glm::vec2) const override { return TimesShown; }
};
