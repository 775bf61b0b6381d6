#include "battle/scene/level/GameObstacle.h"

#include "engine/authored/Registry.h"
#include "engine/data/Json.h"
#include "engine/data/JsonWriter.h"

AUTHORED(GameObstacle, Component, Name, Size, RotateObject);

bool GameObstacle::Init(const engine::Json&) { return false; }

void GameObstacle::AdjustPosition() {}

void GameObstacle::ToJSON(engine::JsonWriter& into) const {
    into.BeginObject().Member("filename", Host().Name()).EndObject();
}
