/*
 * Registers GUIImage as a kind of Image, with Alpha as its authored field.
 */
#include "gui/follow/GUIImage.h"

#include "engine/authored/Registry.h"

AUTHORED(GUIImage, Image, Alpha);
