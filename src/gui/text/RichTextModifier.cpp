/*
 * Registers a component whose Refresh does nothing until a subclass overrides it.
 */
#include "gui/text/RichTextModifier.h"

#include "engine/authored/Registry.h"

AUTHORED(RichTextModifier, Component, Refresh);
