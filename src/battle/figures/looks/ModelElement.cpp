/*
 * Carries only an authored tag and does nothing by itself.
 */
#include "battle/figures/looks/ModelElement.h"

#include "engine/authored/Registry.h"

AUTHORED(ModelElement, Component, Tag);
