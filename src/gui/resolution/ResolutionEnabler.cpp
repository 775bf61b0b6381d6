/*
 * Destroys the host if the flag chosen for this device is false; without a configuration the
 * object stays.
 */
#include "gui/resolution/ResolutionEnabler.h"

#include "engine/authored/Registry.h"
#include "foundation/look/GameConfig.h"

AUTHORED(ResolutionEnabler, ResolutionBase, Small, Normal, Big);

void ResolutionEnabler::ReScale() {
    const GameConfig* device = GameConfig::Instance.Get();
    if (device && !device->Choose(Small, Normal, Big)) engine::Destroy(Host());
}
