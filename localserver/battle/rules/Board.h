#pragma once
#include "base/Json.h"
#include "battle/rules/Tiles.h"

#include <map>
#include <string>
#include <vector>

struct Obstacle {
    Tile At{};
    int Width = 1, Height = 1;
    bool BlocksSight = false;
    // "x,y|model|w,h|sight|turned|degrees". Sight: 1 if it blocks the view. Turned: 1 if the whole model is
    // turned by 90 degrees. Degrees: by which the model's movable part is turned.
    std::string Record{};

    bool Covers(Tile tile) const;
};

// A part of the ground that changes the units on it: its armor counts at once, damage and healing come at the
// end of their turn.
struct Zone {
    Tile At{};
    int Width = 1, Height = 1;
    char Colour = 'r';      // 'r' 3 life less, 'f' the same in flames, 'g' 4 more, 'b' armor, 'y' a goal
    int Until = -1;         // the turn in which the zone goes; -1 for never
    bool IsOfCard = false;  // laid by a card; levels change only their own zones

    bool Burns() const { return Colour == 'r' || Colour == 'f'; }
    bool Covers(Tile tile) const;
    bool operator==(const Zone&) const = default;
};

struct Path {
    int Cost = 0;         // 10 for a straight step, 15 for a diagonal one
    std::string Steps{};  // a digit for the direction of each step
};

// The ground of a battle, without the units: callers pass the tiles that are `taken` by them.
class Board {
  public:
    Board() = default;
    // Reads the first and last tile "b", the obstacles "os" and the map objects "obs", in the form of levels
    // and clients.
    explicit Board(const Json& authored);
    Json Save() const;  // in the same form, with the turn in which zones go

    bool Holds(Tile tile) const;
    Tile First() const { return _first; }
    Tile Last() const { return _last; }
    const Obstacle* ObstacleAt(Tile tile) const;
    const std::vector<Obstacle>& Obstacles() const { return _obstacles; }
    void Break(Tile tile);

    // Zones by their names, by which clients change or remove them.
    const std::map<std::string, Zone>& Zones() const { return _zones; }
    bool HasGround(Tile tile, char colour) const;
    // A card's zone is added to those that are there. A level's zone replaces the level's zone with the same
    // place and size.
    void Lay(const Zone& zone);
    void Lift(Tile corner, int width, int height);  // removes a level's zone with this place and size
    void LiftOver(int turn);                        // removes the zones that go in this turn

    // Whether a unit of this size has room with its first tile at `at`. Only that tile has to be on the
    // board.
    bool HasRoom(Tile at, int size, const Tiles& taken) const;
    // The ways to all tiles that a unit of this size can reach for this cost, without its own tile. Diagonal
    // steps may pass between two obstacles.
    std::map<Tile, Path> Paths(Tile from, int size, int cost, const Tiles& taken) const;
    // For each tile that a unit of this size can reach from one of `tiles`: what the cheapest way costs.
    // Other units are ignored.
    std::map<Tile, int> CostsFrom(const std::vector<Tile>& tiles, int size) const;
    // Whether there is a line of sight, which may cross at most `ignored` blocked tiles. The tiles at both
    // ends never block.
    bool Sees(Tile from, Tile to, const Tiles& taken, int ignored = 0) const;

  private:
    static constexpr int Unreached = 1 << 20;  // more than any way costs
    struct Reached {
        int Cost = Unreached;
        int Way = NoWay;  // the direction of the last step
    };

    void FindCovered();
    std::size_t IndexOf(Tile tile) const;
    std::vector<Reached> Search(std::vector<Tile> open, int size, int cost, const Tiles& taken) const;

    Tile _first{}, _last{};
    std::vector<Obstacle> _obstacles{};
    Tiles _covered{}, _opaque{};  // the tiles of all obstacles, and of those that block sight
    std::map<std::string, Zone> _zones{};
};
