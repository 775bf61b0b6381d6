/*
 * Flips the active state of the component's own object at each call.
 */
#include "devtools/panel/Enabler.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"

AUTHORED(Enabler, Component, DoClick);

void Enabler::DoClick() { Host().SetActive(!Host().IsActive()); }
