/*
 * Registers the obstacle's authored fields; the component has no behaviour here.
 */
#include "battle/scene/level/LevelTemplateObstacle.h"

#include "engine/authored/Registry.h"

AUTHORED(LevelTemplateObstacle, Component, PosX, PosY, SizeX, SizeY, BlockLOS);
