#include "battle/scene/level/GameMapObjectTag.h"

#include "engine/authored/Registry.h"

AUTHORED(GameMapObjectTag, Component, Label);
