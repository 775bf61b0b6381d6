/*
 * Moves a hidden element into a box over the screens, registers the box as modal with the root and
 * switches it on.
 */
#include "gui/boxes/ModalCustom.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "gui/screens/GUIElementHidden.h"
#include "gui/screens/GUIRoot.h"

AUTHORED(ModalCustom, GUIElement, Content, ClickOutside);

engine::Ref<ModalCustom> ModalCustom::Instance;

void ModalCustom::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

// Showing the same element again does not switch it off first, and an element that no longer lies
// below Content is left alone.
void ModalCustom::Show(GUIElementHidden& element, bool clickOutsideToExit) {
    // Hides the element that was shown before: it would lie below the new one.
    if (_hiddenElement && !(_hiddenElement == &element) && _hiddenElement->Host().IsBelow(*Content))
        _hiddenElement->Host().SetActive(false);
    _hiddenElement = element;
    ClickOutsideToExit = clickOutsideToExit;
    GUIRoot::Instance->RegisterModalScreen(*this);
    element.ShowInElement(*Content);
    Host().SetActive(true);
}

void ModalCustom::ClickOutside() {
    if (ClickOutsideToExit) Hide();
}

// Closes whatever ClickOutsideToExit says, since that only concerns taps outside.
bool ModalCustom::LeaveWithGuest() {
    Hide();
    return true;
}

void ModalCustom::OnBack() {
    engine::LogInfo("MODAL CUSTOM BACK");
    Hide();
}
