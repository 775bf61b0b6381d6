#include "battle/opponent/Approach.h"

#include "battle/opponent/Prey.h"
#include "battle/rules/Battle.h"

#include <algorithm>
#include <compare>
#include <limits>

namespace {

// The disadvantages of a place. The archers count first, but only if no way leads to an enemy.
struct Flaws {
    int Archers = 0;  // enemies who could shoot at the unit there; 0 if a way leads to an enemy
    int Way = 0;      // the cost of the way to the nearest enemy, or without a way the distance
    auto operator<=>(const Flaws&) const = default;
};

constexpr int NoWayThere = std::numeric_limits<int>::max();

// The places where a unit of this size would overlap an enemy.
std::vector<Tile> PlacesOf(const std::vector<const Unit*>& enemies, int size) {
    std::vector<Tile> places;
    for (const Unit* enemy : enemies)
        for (int x = 1 - size; x < enemy->Size; ++x)
            for (int y = 1 - size; y < enemy->Size; ++y) places.push_back({enemy->At.X + x, enemy->At.Y + y});
    return places;
}

bool IsSeenBy(const Battle& battle, const Unit& archer, Tile corner, int size) {
    const int range = battle.StatsOf(archer).Range;
    if (range == 0 || !archer.IsNear(corner, size, range)) return false;
    for (int x = 0; x < size; ++x)
        for (int y = 0; y < size; ++y)
            if (battle.Now().Ground.Sees(archer.At, {corner.X + x, corner.Y + y}, {})) return true;
    return false;
}

Flaws FlawsOfCover(const Battle& battle, const std::vector<const Unit*>& enemies, Tile corner, int size) {
    Flaws flaws{.Way = NoWayThere};
    for (const Unit* enemy : enemies) {
        flaws.Archers += IsSeenBy(battle, *enemy, corner, size);
        flaws.Way = std::min(flaws.Way, enemy->StepsTo(corner, size));
    }
    return flaws;
}

}  // namespace

std::optional<Order> Approach(const Battle& battle, const Unit& by) {
    if (by.MovesLeft < 2) return {};
    const std::vector<const Unit*> enemies = Prey(battle, by).Enemies;
    const std::map<Tile, int> ways = battle.Now().Ground.CostsFrom(PlacesOf(enemies, by.Size), by.Size);
    const bool hasWay = ways.contains(by.At);
    const auto flawsOf = [&](Tile tile) {
        if (!hasWay) return FlawsOfCover(battle, enemies, tile, by.Size);
        const auto way = ways.find(tile);
        return Flaws{.Way = way == ways.end() ? NoWayThere : way->second};
    };
    const int walk = 10 * battle.StatsOf(by).Move;
    Flaws least = flawsOf(by.At);
    std::optional<Order> best;
    for (const auto& [tile, path] : battle.PathsOf(by)) {
        if (path.Cost > walk) continue;
        const Flaws flaws = flawsOf(tile);
        if (flaws >= least) continue;
        least = flaws;
        best = Order{.Does = Order::Kind::Move, .Unit = by.ID, .At = tile, .Steps = path.Steps};
    }
    return best;
}
