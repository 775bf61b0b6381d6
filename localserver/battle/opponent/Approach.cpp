#include "battle/opponent/Approach.h"

#include <limits>

Approach::Approach(const Battle& battle) : _battle(battle) {
    std::vector<Tile> enemies;
    for (const Unit& unit : battle.Now().Units)
        if (unit.Stands() && !unit.IsChest && unit.Owner == Other(battle.Now().Active()))
            enemies.push_back(unit.At);
    _costs = battle.Now().Ground.CostsFrom(enemies);
}

int Approach::CostFrom(Tile tile) const {
    const auto cost = _costs.find(tile);
    return cost == _costs.end() ? std::numeric_limits<int>::max() : cost->second;
}

std::optional<Order> Approach::Of(const Unit& unit) const {
    if (unit.MovesLeft < 2) return {};
    const int walk = 10 * _battle.StatsOf(unit).Move;
    int least = CostFrom(unit.At);
    std::optional<Order> nearest;
    for (const auto& [tile, path] : _battle.PathsOf(unit)) {
        if (path.Cost > walk || CostFrom(tile) >= least) continue;
        least = CostFrom(tile);
        nearest = Order{.Does = Order::Kind::Move, .Unit = unit.ID, .At = tile, .Steps = path.Steps};
    }
    return nearest;
}
