/*
 * Adds a turn about z each frame: at Speed 90, a frame of 0.02 seconds turns the object by 1.8
 * degrees.
 */
#include "gui/elements/Rotate.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"

AUTHORED(Rotate, GUIElement, Speed);

void Rotate::OnFrame() {
    engine::Transform& place = Host().Transform();
    const float degrees = Speed * engine::Clock::UnscaledDelta();
    place.SetLocalRotation(place.LocalRotation() * engine::FromAngles({0, 0, degrees}));
}
