/*
 * Keeps the ad panel hidden from waking until Show, which empties its label, switches it on and
 * registers it with GUIRoot as a modal screen.
 */
#include "screens/flow/boxes/ModalAdPanel.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "gui/screens/GUIRoot.h"

AUTHORED(ModalAdPanel, GUIElement, Label);

engine::Ref<ModalAdPanel> ModalAdPanel::Instance;

void ModalAdPanel::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

void ModalAdPanel::Show() {
    Label->SetText("");
    Host().SetActive(true);
    GUIRoot::Instance->RegisterModalScreen(*this);
}
