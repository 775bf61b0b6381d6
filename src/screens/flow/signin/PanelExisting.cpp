/*
 * Empties both fields on each show, so no typed password stays there.
 */
#include "screens/flow/signin/PanelExisting.h"

#include "engine/authored/Registry.h"
#include "engine/ui/TextInput.h"

AUTHORED(PanelExisting, GUIScreen, Email, Password, ClickLogin);

void PanelExisting::OnShow(bool) {
    Email->SetText("");
    Password->SetText("");
}
