/*
 * Keeps the ground of a battle as a rectangle of tiles with obstacles and coloured zones, and
 * answers where a unit fits, what ways cost and what can be seen. The constructor reads the board
 * from JSON, and Save writes it back under the same keys. Room and sight are tested against two
 * sets of tiles that FindCovered derives from the obstacles, so it must run after each change to
 * them. Paths and CostsFrom both read their results from the table that Search fills.
 */
#include "battle/rules/Board.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

namespace {

// The far edges are outside: a corner at X 2 with width 3 covers X 2, 3 and 4.
bool IsWithin(Tile tile, Tile corner, int width, int height) {
    return tile.X >= corner.X && tile.X < corner.X + width && tile.Y >= corner.Y &&
           tile.Y < corner.Y + height;
}

// Fields are separated by "|", and missing ones stay empty. The whole record is kept as well, so
// Save can write it back unchanged, including the model, which isn't used here.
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
    // A zone is a list of corner, size, colour, last turn and whether a card laid it. The added
    // "r" makes sure there is a first letter, so an empty colour becomes 'r'. A missing last turn
    // becomes -1, without end.
    for (const auto& [name, zone] : authored["obs"]["zone"].AsMembers())
        _zones[name] = {{int(zone.At(0).Int()), int(zone.At(1).Int())},
                        int(zone.At(2).Int()),
                        int(zone.At(3).Int()),
                        (zone.At(4).Text() + "r")[0],
                        int(zone.At(5).Int(-1)),
                        zone.At(6).Int() == 1};
    FindCovered();
}

Json Board::Save() const {
    Json obstacles = Json::List(), zones = Json::Object();
    for (const Obstacle& obstacle : _obstacles) obstacles.Add(obstacle.Record);
    for (const auto& [name, zone] : _zones)
        zones[name] = Json::List({zone.At.X, zone.At.Y, zone.Width, zone.Height, std::string(1, zone.Colour),
                                  zone.Until, int(zone.IsOfCard)});
    return {{"b", Json::List({_first.X, _first.Y, _last.X, _last.Y})},
            {"os", obstacles},
            {"obs", {{"zone", zones}}}};
}

bool Board::Holds(Tile tile) const {
    return tile.X >= _first.X && tile.X <= _last.X && tile.Y >= _first.Y && tile.Y <= _last.Y;
}

// The pointer leads into the list of obstacles and must not be used after Break.
const Obstacle* Board::ObstacleAt(Tile tile) const {
    const auto found =
        std::ranges::find_if(_obstacles, [tile](const Obstacle& obstacle) { return obstacle.Covers(tile); });
    return found == _obstacles.end() ? nullptr : &*found;
}

// An obstacle goes as a whole, even if only one of its tiles is hit.
void Board::Break(Tile tile) {
    std::erase_if(_obstacles, [tile](const Obstacle& obstacle) { return obstacle.Covers(tile); });
    FindCovered();
}

bool Board::HasGround(Tile tile, char colour) const {
    return std::ranges::any_of(
        _zones, [&](const auto& zone) { return zone.second.Colour == colour && zone.second.Covers(tile); });
}

void Board::Lay(const Zone& zone) {
    if (!zone.IsOfCard) Lift(zone.At, zone.Width, zone.Height);
    // The name is made of place and size, with a "z" in front for cards. A second card zone of the
    // same place and size gets a "+" at the end, so it doesn't overwrite the first.
    std::string name = Text(zone.At) + "_" + std::to_string(zone.Width) + "x" + std::to_string(zone.Height);
    // Each zone gets a name of its own, by which clients change or remove it.
    for (name = zone.IsOfCard ? "z" + name : name; _zones.contains(name);) name += "+";
    _zones[name] = zone;
}

void Board::Lift(Tile corner, int width, int height) {
    std::erase_if(_zones, [&](const auto& entry) {
        const Zone& zone = entry.second;
        return !zone.IsOfCard && zone.At == corner && zone.Width == width && zone.Height == height;
    });
}

// A zone until turn 9 is gone when this runs for turn 9; negative values never run out.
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

// The unit covers a square from this tile towards higher X and Y, and each tile of it must be
// free.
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
    const std::vector<Reached> reached = Search({from}, size, cost, taken);
    std::map<Tile, Path> paths;
    for (int y = _first.Y; y <= _last.Y; ++y)
        for (int x = _first.X; x <= _last.X; ++x) {
            const int there = reached[IndexOf({x, y})].Cost;
            if (there == Unreached || Tile{x, y} == from) continue;
            Path& path = paths[{x, y}];
            path.Cost = there;
            // Follows the table back from the goal to the start. Opposite directions add up to 8,
            // so way 2 is undone by 6. The digits are collected last step first and therefore
            // reversed afterwards.
            for (Tile tile{x, y}; tile != from;) {
                const int way = reached[IndexOf(tile)].Way;
                path.Steps += char('0' + way);
                tile = Next(tile, 8 - way);
            }
            std::ranges::reverse(path.Steps);
        }
    return paths;
}

std::map<Tile, int> Board::CostsFrom(const std::vector<Tile>& tiles, int size) const {
    // All given tiles start with cost 0, so each result is the cost from the closest of them. The
    // limit lies just below Unreached, and no unit stands in the way.
    const std::vector<Reached> reached = Search(tiles, size, Unreached - 1, {});
    std::map<Tile, int> costs;
    for (int x = _first.X; x <= _last.X; ++x)
        for (int y = _first.Y; y <= _last.Y; ++y)
            if (const int cost = reached[IndexOf({x, y})].Cost; cost != Unreached)
                costs.emplace_hint(costs.end(), Tile{x, y}, cost);
    return costs;
}

// Counts row by row: on a board from (0,0) to (9,9), tile (3,2) has index 23. The tile must be on
// the board.
std::size_t Board::IndexOf(Tile tile) const {
    return std::size_t((tile.Y - _first.Y) * (_last.X - _first.X + 1) + tile.X - _first.X);
}

// A tile is searched again whenever a cheaper way to it is found.
std::vector<Board::Reached> Board::Search(std::vector<Tile> open, int size, int cost,
                                          const Tiles& taken) const {
    // A board without tiles gives an empty table; the next line then drops all starting tiles, so
    // nothing is looked up in it.
    std::vector<Reached> reached(Holds(_first) ? IndexOf(_last) + 1 : 0);
    std::erase_if(open, [this](Tile tile) { return !Holds(tile); });
    for (const Tile tile : open) reached[IndexOf(tile)].Cost = 0;
    // The list grows during the loop, so it is read by index and the tile is copied.
    for (std::size_t i = 0; i < open.size(); ++i) {
        const Tile tile = open[i];
        const int here = reached[IndexOf(tile)].Cost;
        for (int way = 0; way < 9; ++way) {
            const Tile next = Next(tile, way);
            const int there = here + CostOf(way);
            if (there > cost || !Holds(next)) continue;
            Reached& known = reached[IndexOf(next)];
            // Standing still never makes a way cheaper and is dropped here. The cost is compared
            // first because HasRoom has to look at each tile of the unit.
            if (known.Cost <= there || !HasRoom(next, size, taken)) continue;
            known = {there, way};
            open.push_back(next);
        }
    }
    return reached;
}

// Follows the line from tile to tile, with "ahead" telling which axis is due next. From (0,0) to
// (2,1) it passes (1,0) and (1,1). On an exact diagonal both axes move at once, so the tiles
// beside the corner don't block.
bool Board::Sees(Tile from, Tile to, const Tiles& taken, int ignored) const {
    const int across = std::abs(to.X - from.X), along = std::abs(to.Y - from.Y);
    const int right = to.X > from.X ? 1 : -1, up = to.Y > from.Y ? 1 : -1;
    int ahead = across - along;
    for (Tile tile = from; tile != to;) {
        // Both are true where the line crosses a corner.
        const bool isAcross = ahead >= 0, isAlong = ahead <= 0;
        if (isAcross) tile.X += right;
        if (isAlong) tile.Y += up;
        ahead += (isAlong ? 2 * across : 0) - (isAcross ? 2 * along : 0);
        // Neither end of the line is tested. With "ignored" at 1, the first blocking tile is let
        // through and the second ends the sight.
        if (tile != to && (taken.Has(tile) || _opaque.Has(tile)) && --ignored < 0) return false;
    }
    return true;
}
