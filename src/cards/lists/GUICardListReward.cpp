/*
 * Registers an empty component that adds no behaviour of its own.
 */
#include "cards/lists/GUICardListReward.h"

#include "engine/authored/Registry.h"

AUTHORED(GUICardListReward, Component);
