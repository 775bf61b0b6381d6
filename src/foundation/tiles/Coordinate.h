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
    int32_t RangeSqr = 0;  // squared distance to `rangeFrom`; == ignores it

    Coordinate() = default;
    Coordinate(int32_t x, int32_t y) : X(x), Y(y) {}
    Coordinate(int32_t x, int32_t y, const Coordinate& rangeFrom);
    explicit Coordinate(std::string_view text);  // "3,-1"; fails without two numbers

    int32_t sqrMagnitude() const { return X * X + Y * Y; }
    glm::vec3 ToVector2() const { return {X, Y, 0}; }
    glm::vec3 ToVector3(float height) const { return {X, height, Y}; }
    std::string ToString() const;

    bool IsAdjacent(const Coordinate& pos) const;  // a neighbour, or the cell itself
    bool IsAdjacent(const std::vector<Coordinate>& list) const;
    bool IsNearby(const Coordinate& pos) const;  // two cells away at most
    // The tile after a step in each of these directions, see Coordinates::Directions.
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

// Decides which cells block a line of sight or fire.
struct LineOfFireChecker {
    virtual ~LineOfFireChecker() = default;
    virtual bool IsBlocked(const Coordinate& cell, bool isStart, bool isEnd) = 0;
};

namespace Coordinates {

// Offsets to the neighbours, row by row from the top left; number 4 is the cell itself.
extern const std::vector<Coordinate> Directions;

using PlotFunction = std::function<bool(const Coordinate& cell, const Coordinate& start,
                                        const Coordinate& end, const Coordinate* ignore)>;

// The cells of a footprint. GetCoordsRangeSorted sorts them by their distance to the origin.
std::vector<Coordinate> GetCoords(const Coordinate& target, const Coordinate& targetSize);
std::vector<Coordinate> GetCoordsRangeSorted(const Coordinate& origin, const Coordinate& target,
                                             const Coordinate& targetSize);

// Asks the checker about every cell that the line between two cell centres crosses. Returns false if more
// than `blockIgnore` cells are blocked.
bool Line(const Coordinate& start, const Coordinate& end, LineOfFireChecker& checker, int32_t blockIgnore = 0,
          const Coordinate* posIgnore = nullptr);
// Calls `plot` for one cell in each column of the line, or in each row if it is steep. Returns false if
// `plot` does.
bool Line2(const Coordinate& start, const Coordinate& end, const PlotFunction& plot);

template <class T>
void Swap(T& a, T& b) {
    std::swap(a, b);
}

}  // namespace Coordinates
