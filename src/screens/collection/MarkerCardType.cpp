/*
 * Registers the marker so that a layout can set its card type.
 */
#include "screens/collection/MarkerCardType.h"

#include "engine/authored/Registry.h"

AUTHORED(MarkerCardType, Component, CardType);
