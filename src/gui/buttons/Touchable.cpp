/*
 * Registers Touchable as a kind of TouchArea, to which it adds nothing.
 */
#include "gui/buttons/Touchable.h"

#include "engine/authored/Registry.h"

AUTHORED(Touchable, TouchArea);
