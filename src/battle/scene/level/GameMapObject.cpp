#include "battle/scene/level/GameMapObject.h"

#include "battle/board/BattleBoard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/data/Json.h"

AUTHORED(GameMapObject, Component);

void GameMapObject::Init(const engine::Json& data, bool) {
    Host().Transform().SetPosition(BattleBoard::Instance().TilePosition({data[0].Int(), data[1].Int()}));
}

void GameMapObject::Remove() { engine::Destroy(Host()); }
