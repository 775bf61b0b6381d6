/*
 * Waits 0.1 seconds after its object was first drawn, then turns off the LayoutGroup on that
 * object; an object without one stays as it is.
 */
#include "cards/widget/GUICardLayoutDisabler.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Layout.h"

AUTHORED(GUICardLayoutDisabler, Component, DisableLayout);

void GUICardLayoutDisabler::OnFirstDrawn() {
    engine::LogInfo("BECAME VISIBLE!");
    CallLater(0.1, &GUICardLayoutDisabler::DisableLayout);
}
void GUICardLayoutDisabler::DisableLayout() {
    if (auto* layout = Host().Get<engine::LayoutGroup>()) layout->SetOn(false);
}
