#pragma once
#include <cstdint>
#include <functional>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <vector>

// A tile of a battle board. X runs along the world's x-axis, Y along its z-axis.
struct Coordinate {
    int32_t X = 0, Y = 0;
    int32_t RangeSqr = 0;  // squared distance to the cell it was made for; no part of equality

    Coordinate() = default;
    Coordinate(int32_t x, int32_t y) : X(x), Y(y) {}
    Coordinate(int32_t x, int32_t y, const Coordinate& rangeFrom);
    explicit Coordinate(std::string_view text);  // "3,-1"; anything else fails

    int32_t sqrMagnitude() const { return X * X + Y * Y; }
    glm::vec3 ToVector2() const { return {X, Y, 0}; }
    glm::vec3 ToVector3(float height) const { return {X, height, Y}; }
    std::string ToString() const;

    bool IsAdjacent(const Coordinate& pos) const;  // a neighbour, or the cell itself
    bool IsAdjacent(const std::vector<Coordinate>& list) const;
    bool IsNearby(const Coordinate& pos) const;  // two cells away at most
    // Moved by each direction in turn, see Coordinates::Directions.
    Coordinate AddMoves(const std::vector<int32_t>& directions) const;

    friend bool operator==(const Coordinate& a, const Coordinate& b) { return a.X == b.X && a.Y == b.Y; }
    friend Coordinate operator+(const Coordinate& a, const Coordinate& b) { return {a.X + b.X, a.Y + b.Y}; }
    friend Coordinate operator-(const Coordinate& a, const Coordinate& b) { return {a.X - b.X, a.Y - b.Y}; }
    friend Coordinate operator+(const Coordinate& a, int32_t m) { return {a.X + m, a.Y + m}; }
    friend Coordinate operator-(const Coordinate& a, int32_t m) { return {a.X - m, a.Y - m}; }

    int32_t GetHashCode() const;
    static bool IsCoordinate(std::string_view text);
};
template <>
struct std::hash<Coordinate> {
    size_t operator()(const Coordinate& c) const { return static_cast<uint32_t>(c.GetHashCode()); }
};

// Asked about every cell of a line of sight or fire.
struct LineOfFireChecker {
    virtual ~LineOfFireChecker() = default;
    virtual bool IsBlocked(const Coordinate& cell, bool isStart, bool isEnd) = 0;
};

namespace Coordinates {

// Offsets to the neighbours, row by row from the top left; number 4 is the cell itself.
extern const std::vector<Coordinate> Directions;

using PlotFunction = std::function<bool(const Coordinate& cell, const Coordinate& start,
                                        const Coordinate& end, const Coordinate* ignore)>;

// The cells of a footprint; the second sorted by their distance to an origin.
std::vector<Coordinate> GetCoords(const Coordinate& target, const Coordinate& targetSize);
std::vector<Coordinate> GetCoordsRangeSorted(const Coordinate& origin, const Coordinate& target,
                                             const Coordinate& targetSize);

// Every cell that the line between two cell centres touches. True when it gets through; `blockIgnore` blocked
// cells are passed.
bool Line(const Coordinate& start, const Coordinate& end, LineOfFireChecker& checker, int32_t blockIgnore = 0,
          const Coordinate* posIgnore = nullptr);
// The cells that a drawn line has, one a column or row. False when `plot` stops it.
bool Line2(const Coordinate& start, const Coordinate& end, const PlotFunction& plot);

template <class T>
void Swap(T& a, T& b) {
    std::swap(a, b);
}

}  // namespace Coordinates
