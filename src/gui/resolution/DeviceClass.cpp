/*
 * Holds one setting for the whole program, empty until Use fills it.
 */
#include "gui/resolution/DeviceClass.h"

namespace {

std::optional<DeviceClass> current;

}  // namespace

std::optional<DeviceClass> DeviceClass::Current() { return current; }
void DeviceClass::Use(std::optional<DeviceClass> device) { current = device; }
