/*
 * Puts a lamp into the draw list, unless it has no range or intensity or its layer is hidden from
 * the camera.
 */
#include "engine/scene/Light.h"

#include "engine/authored/Registry.h"

namespace engine {

void Light::Draw(DrawList& list) {
    if (!IsAlive() || Range <= 0 || Intensity <= 0 || !list.Camera.Shows(Host().Layer())) return;
    list.Add(LightDraw{Host().Transform().Position(), Color, Intensity, Range});
}

AUTHORED(Light, Component, Color, Intensity, Range);

}  // namespace engine
