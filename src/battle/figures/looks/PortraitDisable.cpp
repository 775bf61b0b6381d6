/*
 * Holds an authored list of objects, without behaviour of its own.
 */
#include "battle/figures/looks/PortraitDisable.h"

#include "engine/authored/Registry.h"

AUTHORED(PortraitDisable, Component, DisableObjects);
