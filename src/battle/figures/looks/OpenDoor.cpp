/*
 * Has neither fields nor behaviour: its presence is the mark.
 */
#include "battle/figures/looks/OpenDoor.h"

#include "engine/authored/Registry.h"

AUTHORED(OpenDoor, Component);
