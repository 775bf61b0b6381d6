#pragma once

// A box that lies over the screens. It calls GUIRoot::RegisterModalScreen when it shows, and leaves the stack
// through GUIElement::Hide. Back goes to the topmost one.
struct IGUIModalScreen {
    virtual ~IGUIModalScreen() = default;
    virtual void OnSubmit() = 0;
    virtual void OnBack() = 0;
    virtual bool HearsBack() const { return true; }  // else the back button is hidden
    // Its guest goes: a box that is there for guests hides with him, and says so.
    virtual bool LeaveWithGuest() { return false; }
};
