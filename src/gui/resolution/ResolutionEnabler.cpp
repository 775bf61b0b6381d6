#include "gui/resolution/ResolutionEnabler.h"

#include "engine/authored/Registry.h"
#include "gui/resolution/DeviceClass.h"

AUTHORED(ResolutionEnabler, ResolutionBase, Small, Normal, Big);

void ResolutionEnabler::ReScale() {
    const auto device = DeviceClass::Current();
    if (device && !device->Choose(Small, Normal, Big)) engine::Destroy(Host());
}
