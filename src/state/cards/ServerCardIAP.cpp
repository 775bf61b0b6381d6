/*
 * Registers ServerCardIAP as a component with the engine's registry.
 */
#include "state/cards/ServerCardIAP.h"

#include "engine/authored/Registry.h"

AUTHORED(ServerCardIAP, Component);
