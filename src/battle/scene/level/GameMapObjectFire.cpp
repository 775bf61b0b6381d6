#include "battle/scene/level/GameMapObjectFire.h"

#include "battle/scene/LevelManager.h"
#include "battle/scene/level/GameMapObjectTag.h"
#include "engine/authored/Registry.h"
#include "engine/data/Random.h"

#include <algorithm>
#include <glm/geometric.hpp>

AUTHORED(GameMapObjectFire, GameMapObject, FlameSpreadTemplate, InitialSpreadDelay,
         SpreadDistanceDelayModifier);

namespace {

// The nearest points always burn. Of the others, a farther point is less likely to burn.
constexpr int AlwaysBurn = 4, BurnAmong = 6;

struct FlamePoint {
    float Distance = 0;
    engine::Ref<engine::Object> Place{};
};

std::vector<FlamePoint> PointsAround(glm::vec3 fire) {
    std::vector<FlamePoint> points;
    if (!LevelManager::Instance) return points;
    for (const auto* tag : LevelManager::Instance->Host().GetAllBelow<GameMapObjectTag>(engine::Parts::All))
        if (tag->Label == "fire")
            points.push_back({glm::distance(fire, tag->Host().Transform().Position()), tag->Host()});
    std::stable_sort(points.begin(), points.end(),
                     [](const FlamePoint& a, const FlamePoint& b) { return a.Distance < b.Distance; });
    return points;
}

}  // namespace

void GameMapObjectFire::Init(const engine::Json& data, bool instant) {
    GameMapObject::Init(data, instant);
    if (instant) InitialSpreadDelay = SpreadDistanceDelayModifier = 0;
}

void GameMapObjectFire::OnStarted() { engine::StartRoutineFor(*this, Spread()); }

engine::Routine GameMapObjectFire::Spread() {
    const std::vector<FlamePoint> points = PointsAround(Host().Transform().Position());
    if (InitialSpreadDelay > 0) co_await engine::Seconds(InitialSpreadDelay);
    float previous = 0;
    for (int n = 0; n < static_cast<int>(points.size()); ++n) {
        const FlamePoint& point = points[static_cast<size_t>(n)];
        const float wait = (point.Distance - previous) * SpreadDistanceDelayModifier;
        previous = point.Distance;
        if (wait > 0) co_await engine::Seconds(wait);
        const bool burns = n < AlwaysBurn || engine::Random::Int(0, n + 2) < BurnAmong;
        if (!burns || !point.Place || !FlameSpreadTemplate) continue;
        engine::Object& flame = engine::Copy(*FlameSpreadTemplate, &Host());
        flame.Transform().SetPosition(point.Place->Transform().Position());
    }
}
