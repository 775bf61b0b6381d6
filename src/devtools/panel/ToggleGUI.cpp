/*
 * Flips GUI's active state when G goes down while left Control is already held.
 */
#include "devtools/panel/ToggleGUI.h"

#include "engine/authored/Registry.h"
#include "engine/input/Input.h"

AUTHORED(ToggleGUI, Component, GUI);

void ToggleGUI::OnFrame() {
    using engine::Key;
    if (engine::Input::WentDown(Key::G) && engine::Input::IsHeld(Key::LeftControl))
        GUI->SetActive(!GUI->IsActive());
}
