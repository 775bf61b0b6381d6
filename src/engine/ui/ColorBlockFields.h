#pragma once
#include "engine/authored/Registry.h"
#include "engine/ui/Control.h"

// For source files whose authored components have a colour block.
AUTHORED_RECORD(engine::ColorBlock, Normal, Highlighted, Pressed, Disabled, Multiplier, FadeTime);
