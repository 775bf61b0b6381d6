#include "battle/rules/Board.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

namespace {

bool IsWithin(Tile tile, Tile corner, int width, int height) {
    return tile.X >= corner.X && tile.X < corner.X + width && tile.Y >= corner.Y &&
           tile.Y < corner.Y + height;
}

Obstacle ReadObstacle(const std::string& record) {
    std::istringstream fields(record);
    std::string at, model, size, sight;
    std::getline(fields, at, '|');
    std::getline(fields, model, '|');
    std::getline(fields, size, '|');
    std::getline(fields, sight, '|');
    const Tile extent = ReadTile(size);
    return {ReadTile(at), extent.X, extent.Y, sight == "1", record};
}

}  // namespace

bool Obstacle::Covers(Tile tile) const { return IsWithin(tile, At, Width, Height); }
bool Zone::Covers(Tile tile) const { return IsWithin(tile, At, Width, Height); }

Board::Board(const Json& authored)
    : _first{int(authored["b"].At(0).Int()), int(authored["b"].At(1).Int())},
      _last{int(authored["b"].At(2).Int()), int(authored["b"].At(3).Int())} {
    for (const Json& record : authored["os"].AsItems()) _obstacles.push_back(ReadObstacle(record.Text()));
    for (const auto& [name, zone] : authored["obs"]["zone"].AsMembers())
        _zones[name] = {{int(zone.At(0).Int()), int(zone.At(1).Int())},
                        int(zone.At(2).Int()),
                        int(zone.At(3).Int()),
                        (zone.At(4).Text() + "r")[0],
                        int(zone.At(5).Int(-1))};
    FindCovered();
}

Json Board::Save() const {
    Json obstacles = Json::List(), zones = Json::Object();
    for (const Obstacle& obstacle : _obstacles) obstacles.Add(obstacle.Record);
    for (const auto& [name, zone] : _zones)
        zones[name] = Json::List(
            {zone.At.X, zone.At.Y, zone.Width, zone.Height, std::string(1, zone.Colour), zone.Until});
    return {{"b", Json::List({_first.X, _first.Y, _last.X, _last.Y})},
            {"os", obstacles},
            {"obs", {{"zone", zones}}}};
}

bool Board::Holds(Tile tile) const {
    return tile.X >= _first.X && tile.X <= _last.X && tile.Y >= _first.Y && tile.Y <= _last.Y;
}

const Obstacle* Board::ObstacleAt(Tile tile) const {
    const auto found =
        std::ranges::find_if(_obstacles, [tile](const Obstacle& obstacle) { return obstacle.Covers(tile); });
    return found == _obstacles.end() ? nullptr : &*found;
}

void Board::Break(Tile tile) {
    std::erase_if(_obstacles, [tile](const Obstacle& obstacle) { return obstacle.Covers(tile); });
    FindCovered();
}

const Zone* Board::ZoneAt(Tile tile) const {
    const auto found =
        std::ranges::find_if(_zones, [tile](const auto& zone) { return zone.second.Covers(tile); });
    return found == _zones.end() ? nullptr : &found->second;
}

void Board::Lay(const Zone& zone) {
    const std::string name =
        Text(zone.At) + "_" + std::to_string(zone.Width) + "x" + std::to_string(zone.Height);
    std::erase_if(_zones, [&](const auto& old) {
        return old.second.At == zone.At && old.second.Width == zone.Width && old.second.Height == zone.Height;
    });
    _zones[name] = zone;
}

void Board::Lift(Tile corner) {
    std::erase_if(_zones, [corner](const auto& zone) { return zone.second.At == corner; });
}

void Board::LiftOver(int turn) {
    std::erase_if(_zones,
                  [turn](const auto& zone) { return zone.second.Until >= 0 && zone.second.Until <= turn; });
}

void Board::FindCovered() {
    _covered = _opaque = {};
    for (const Obstacle& obstacle : _obstacles) {
        _covered.Add(obstacle.At, obstacle.Width, obstacle.Height);
        if (obstacle.BlocksSight) _opaque.Add(obstacle.At, obstacle.Width, obstacle.Height);
    }
}

bool Board::HasRoom(Tile at, int size, const Tiles& taken) const {
    if (!Holds(at)) return false;
    for (int x = 0; x < size; ++x)
        for (int y = 0; y < size; ++y) {
            const Tile tile{at.X + x, at.Y + y};
            if (_covered.Has(tile) || taken.Has(tile)) return false;
        }
    return true;
}

std::map<Tile, Path> Board::Paths(Tile from, int size, int cost, const Tiles& taken) const {
    constexpr int Unit = 5;  // all costs are multiples of it
    std::map<Tile, Path> found{{from, {}}};
    std::vector<std::vector<Tile>> byCost(std::size_t(std::max(cost, 0) / Unit + 1));
    byCost[0] = {from};
    for (int now = 0; now <= cost; now += Unit)
        for (const Tile tile : byCost[std::size_t(now / Unit)]) {
            const Path path = found.at(tile);
            if (path.Cost < now) continue;
            for (int way = 0; way < 9; ++way) {
                const Tile next = Next(tile, way);
                const int there = now + CostOf(way);
                if (way == NoWay || there > cost || !HasRoom(next, size, taken)) continue;
                const auto [known, isNew] = found.try_emplace(next);
                if (!isNew && known->second.Cost <= there) continue;
                known->second = {there, path.Steps + char('0' + way)};
                byCost[std::size_t(there / Unit)].push_back(next);
            }
        }
    found.erase(from);
    return found;
}

bool Board::Sees(Tile from, Tile to, const Tiles& taken, int ignored) const {
    const int across = std::abs(to.X - from.X), along = std::abs(to.Y - from.Y);
    const int right = to.X > from.X ? 1 : -1, up = to.Y > from.Y ? 1 : -1;
    int ahead = across - along;
    for (Tile tile = from; tile != to;) {
        const bool isAcross = ahead >= 0, isAlong = ahead <= 0;  // both where the line runs through a corner
        if (isAcross) tile.X += right;
        if (isAlong) tile.Y += up;
        ahead += (isAlong ? 2 * across : 0) - (isAcross ? 2 * along : 0);
        if (tile != to && (taken.Has(tile) || _opaque.Has(tile)) && --ignored < 0) return false;
    }
    return true;
}
