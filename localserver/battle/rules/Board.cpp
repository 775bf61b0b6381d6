#include "battle/rules/Board.h"

#include <algorithm>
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
}

const Zone* Board::ZoneAt(Tile tile) const {
    const auto found =
        std::ranges::find_if(_zones, [tile](const auto& zone) { return zone.second.Covers(tile); });
    return found == _zones.end() ? nullptr : &found->second;
}

void Board::Lay(const Zone&) {}

void Board::Lift(Tile corner) {
    std::erase_if(_zones, [corner](const auto& zone) { return zone.second.At == corner; });
}

std::map<Tile, Path> Board::Paths(Tile, int, int, const Tiles&) const { return {}; }

bool Board::Sees(Tile, Tile, const Tiles&, int) const { return true; }
