#pragma once
#include "engine/core/Ref.h"
#include "engine/data/OrderedMap.h"
#include "foundation/tiles/Coordinate.h"

class GameObstacle;
class GameUnit;

// What covers each tile. The board owns both maps and empties them in place: tiles, paths and lines of sight
// look into the very same ones.
using UnitMap = engine::OrderedMap<Coordinate, engine::Ref<GameUnit>>;
using ObstacleMap = engine::OrderedMap<Coordinate, engine::Ref<GameObstacle>>;
