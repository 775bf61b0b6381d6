#include "battle/scene/level/LevelTemplateModifier.h"

#include "engine/authored/Registry.h"

AUTHORED(LevelTemplateModifier, Component, Index, Description);
