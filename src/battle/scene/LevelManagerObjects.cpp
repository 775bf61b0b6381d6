#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/GameMapObjectZone.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/tiles/PathFinding.h"
#include "content/AssetBundleManager.h"
#include "foundation/sound/MusicManager.h"

#include <algorithm>

// Obstacles, and other things that the server puts on the board.

GameObstacle* LevelManager::GetObstacle(const Coordinate& pos) const { return _obstacles.Get(pos).Get(); }

bool LevelManager::RemoveObstacle(const Coordinate& pos) {
    engine::LogInfo("REMOVE OBST " + pos.ToString());
    GameObstacle* obstacle = GetObstacle(pos);
    if (!obstacle) return false;
    for (const Coordinate& tile : obstacle->Positions) {
        if (GetObstacle(tile) != obstacle) continue;  // another obstacle has taken this tile
        engine::LogInfo("REMOVE OBST at " + tile.ToString());
        _obstacles.Remove(tile);
    }
    engine::Destroy(obstacle->Host());
    if (!PathFinding) return true;
    PathFinding::Obstacles left;
    for (const auto& [tile, other] : _obstacles)
        if (std::find(left.begin(), left.end(), other) == left.end()) left.push_back(other);
    PathFinding->ReCompute(left);
    return true;
}

void LevelManager::RefreshObjects(const engine::Json& objects, bool instant) {
    for (const auto& [type, marks] : objects.Members())
        for (const auto& [mark, value] : marks.Members())
            RefreshObject(std::string(type), std::string(type) + "_" + std::string(mark), value, instant);
}

bool LevelManager::Burns(const Coordinate& tile) const {
    if (!_objectContainer) return false;
    return std::ranges::any_of(_objectContainer->Children(), [&](const engine::Object* object) {
        const auto* zone = object->Get<GameMapObjectZone>();
        return zone && zone->Burns(tile);
    });
}

void LevelManager::RefreshObject(const std::string& type, const std::string& name, const engine::Json& data,
                                 bool instant) {
    if (!_objectContainer) return;
    const auto objects = _objectContainer->Children();
    const auto found = std::find_if(objects.begin(), objects.end(),
                                    [&](const engine::Object* object) { return object->Name() == name; });
    auto* known = found == objects.end() ? nullptr : (*found)->Get<GameMapObject>();
    if (data.View() == "d") {
        if (known) known->Remove();
        return;
    }
    if (data.Size() < 2) {
        engine::LogWarning("OBJECT DAMAGED: " + name);
        return;
    }
    if (known) {
        known->Refresh(data);
        return;
    }
    const auto* model = AssetBundleManager::GetMapObject<GameMapObject>(type);
    if (!model) {
        engine::LogInfo("OBJECT MODEL NOT FOUND: " + type);
        return;
    }
    engine::Object& object = engine::Copy(model->Host(), _objectContainer.Get());
    object.SetName(name);
    object.Get<GameMapObject>()->Init(data, instant);
    if (MusicManager::Instance) MusicManager::Instance->AddToAmbienceGroup(object);
}
