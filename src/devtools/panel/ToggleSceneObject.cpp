/*
 * Looks the object up by name once, then flips its active state at each call.
 */
#include "devtools/panel/ToggleSceneObject.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"

AUTHORED(ToggleSceneObject, Component, GoName, Toggle);

void ToggleSceneObject::Toggle() {
    if (!_go) _go = engine::Object::FindActive(GoName);
    // Nothing is kept, so the next call searches again.
    if (!_go) return;
    // Logs the state before the flip.
    engine::LogInfo("TOGGLE: " + _go->Name() + " - " + (_go->IsActive() ? "True" : "False"));
    _go->SetActive(!_go->IsActive());
}
