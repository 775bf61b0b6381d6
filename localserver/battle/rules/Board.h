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
    std::string Record{};  // "x,y|model|w,h|sight|turned|degrees"

    bool Covers(Tile tile) const;
};

// Ground that does something to units that end their turn there.
struct Zone {
    Tile At{};
    int Width = 1, Height = 1;
    char Colour = 'r';      // 'r' 3 life less, 'f' the same in flames, 'g' 4 more, 'b' armor, 'y' a goal
    int Until = -1;         // the turn in which it goes; -1 stays
    bool IsOfCard = false;  // levels change only what is theirs

    bool Burns() const { return Colour == 'r' || Colour == 'f'; }
    bool Covers(Tile tile) const;
    bool operator==(const Zone&) const = default;
};

struct Path {
    int Cost = 0;  // 10 for a straight step, 15 for a diagonal one
    std::string Steps{};
};

// The ground of a battle. It knows nobody who stands there: the caller says which tiles are taken.
class Board {
  public:
    Board() = default;
    // The box of its tiles "b", obstacles "os" and map objects "obs", as levels and clients write them.
    explicit Board(const Json& authored);
    Json Save() const;  // in the same form; zones with the turn in which they go

    bool Holds(Tile tile) const;
    Tile First() const { return _first; }
    Tile Last() const { return _last; }
    const Obstacle* ObstacleAt(Tile tile) const;
    const std::vector<Obstacle>& Obstacles() const { return _obstacles; }
    void Break(Tile tile);

    // By a name.
    const std::map<std::string, Zone>& Zones() const { return _zones; }
    bool HasGround(Tile tile, char colour) const;
    // What a card lays lies on top. What a level lays replaces its own in the same place.
    void Lay(const Zone& zone);
    void Lift(Tile corner, int width, int height);  // what a level has laid there
    void LiftOver(int turn);                        // those that go in this turn

    // Whether a unit of this size can stand with its own tile here. Only that one has to be on the board.
    bool HasRoom(Tile at, int size, const Tiles& taken) const;
    // Every tile that a unit of this size can reach for the cost, without the one where it stands. Corners
    // may be cut.
    std::map<Tile, Path> Paths(Tile from, int size, int cost, const Tiles& taken) const;
    // Of each tile that somebody of this size can reach from the nearest of these, as if nobody stood
    // anywhere.
    std::map<Tile, int> CostsFrom(const std::vector<Tile>& tiles, int size) const;
    // Whether an arrow flies, over at most so many tiles that block it. Both ends never block.
    bool Sees(Tile from, Tile to, const Tiles& taken, int ignored = 0) const;

  private:
    static constexpr int Unreached = 1 << 20;  // more than any way costs
    struct Reached {
        int Cost = Unreached;
        int Way = NoWay;  // of the last step
    };

    void FindCovered();
    std::size_t IndexOf(Tile tile) const;
    std::vector<Reached> Search(std::vector<Tile> open, int size, int cost, const Tiles& taken) const;

    Tile _first{}, _last{};
    std::vector<Obstacle> _obstacles{};
    Tiles _covered{}, _opaque{};  // by all obstacles, and by those that block sight
    std::map<std::string, Zone> _zones{};
};
