/*
 * Holds authored values for a portrait, without behaviour of its own.
 */
#include "battle/figures/looks/PortraitCamPos.h"

#include "engine/authored/Registry.h"

AUTHORED(PortraitCamPos, Component, Tag, GrayscaleRamp, AnimationPosition);
