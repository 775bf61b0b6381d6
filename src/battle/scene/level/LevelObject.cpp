#include "battle/scene/level/LevelObject.h"

#include "engine/authored/Registry.h"

AUTHORED(LevelObject, Component, Name, WorldObject);
