/*
 * Passes one on or off state to each listed object, skipping empty entries.
 */
#include "gui/elements/MimickActive.h"

#include "engine/authored/Registry.h"

AUTHORED(MimickActive, Component, Objects);

void MimickActive::SwitchAll(bool active) {
    for (const auto& object : Objects)
        if (object) object->SetActive(active);
}
