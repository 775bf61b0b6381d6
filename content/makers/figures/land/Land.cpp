/*
 * Turns small tables of ellipses, peaks, sites and roads into a coloured triangle mesh of a
 * country and its sea. Coast is the root: it gives a signed distance to the shore, and the
 * heights, the paint and the size of the faces all follow from it. Piece walks the cells of one
 * block, where TileAt chooses a face, Outline finds its corners and Place shifts them, then Height
 * and Paint are asked at each shifted point. Positions and heights depend only on the grid
 * coordinates and fixed seeds, so neighbouring pieces meet along their common edge without sharing
 * data.
 */
#include "figures/land/Land.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

using glm::vec2;
using glm::vec3;

namespace land {
namespace {
// An ellipse with its middle and its half axes. Land and water use the same type; Coast decides
// which of them adds and which takes away.
struct Island {
    vec2 At{0}, Half{5};
};
// The first 7 islands run into each other and form the mainland.
const Island Islands[] = {{{-8, -1}, {13.5f, 10.5f}}, {{3, -2}, {15, 12}},       {{14, 0}, {12.5f, 10.5f}},
                          {{-1, 11}, {12, 9}},        {{22, 8}, {9, 9.5f}},      {{27, 21}, {13, 9}},
                          {{3, 22}, {9, 8}},          {{-38, -21}, {5, 3.4f}},   {{-45, -30}, {7, 4.5f}},
                          {{-24, -29}, {6.5f, 3.6f}}, {{-36, 9}, {4.6f, 6.4f}},  {{-50, -3}, {6, 5}},
                          {{-29, 25}, {8, 6}},        {{-48, 31}, {8, 7}},       {{-14, 39}, {10, 6}},
                          {{8, 43}, {6.5f, 4.2f}},    {{-4, -27}, {4.2f, 2.8f}}, {{17, -26}, {7.5f, 4.6f}},
                          {{35, -31}, {6, 4}},        {{41, -13}, {6.5f, 6}},    {{51, 5}, {7, 6.5f}},
                          {{52, -28}, {7, 6}},        {{33, 43}, {11, 6}},       {{54, 32}, {8, 9}},
                          {{-60, 14}, {5, 6}},        {{0, -41}, {8, 4}}};
// Water that reaches into the land: bays, a harbour, the sunken arena, and ponds.
const Island Waters[] = {
    {{12.8f, 10.5f}, {2.5f, 5}},    {{13.5f, 17}, {4, 5}},           {{14.6f, 24}, {2.6f, 5}},
    {{-19.8f, 1.2f}, {2.6f, 1.9f}}, {{11.3f, -12.4f}, {4.2f, 2.9f}}, {{17.8f, -0.9f}, {1.1f, 0.7f}},
    {{14, -4.9f}, {1.2f, 0.8f}},    {{18.6f, -4.4f}, {0.9f, 1.1f}},  {{-15.6f, -12.2f}, {3, 2.2f}}};
const vec2 River[] = {{-0.6f, 8.2f},  {-4.2f, 6.9f}, {-7.4f, 7.9f}, {-11.2f, 7.6f},
                      {-14.2f, 5.4f}, {-17, 4.6f},   {-22, 4.4f}};

const vec2 Sites[] = {{-15, -7.5f}, {-8.5f, -4}, {-10, 4},  {-2.5f, -9}, {-16.5f, 1}, {-2.5f, 1.5f},
                      {4, -4.5f},   {2.5f, 8},   {9.5f, 3}, {10.5f, -9}, {16, -3},    {16.5f, 7.5f}};
// Pairs of indices into Sites, so a change to the order of Sites also moves the roads.
const int Roads[][2] = {{0, 1}, {1, 2}, {1, 3}, {2, 4},  {2, 5},  {5, 6},
                        {5, 7}, {7, 8}, {6, 9}, {8, 10}, {10, 11}};

// The clamp keeps the nearest point between the two ends. The ends must differ, or the division is
// 0 by 0.
float ToLine(vec2 at, vec2 from, vec2 to) {
    const vec2 way = to - from;
    return glm::distance(at,
                         from + way * glm::clamp(glm::dot(at - from, way) / glm::dot(way, way), 0.0f, 1.0f));
}

// Above 0 inside the ellipse, 0 on its edge, and the smaller half axis at the middle. It is no
// true distance along the longer axis: with halves 5 and 3.4, a point 1 unit beyond the long end
// gives (1 - 1.2) * 3.4 = -0.68.
float Inside(vec2 at, const Island& island) {
    return (1 - glm::length((at - island.At) / island.Half)) * std::min(island.Half.x, island.Half.y);
}
}  // namespace

const std::vector<Peak>& Peaks() {
    static const std::vector<Peak> peaks = {{{3.2f, 12.6f}, 3.6f, 4.4f, true},
                                            {{0, 14.4f}, 3.2f, 3.2f, true},
                                            {{6, 15.6f}, 3.4f, 3.4f, true},
                                            {{-4.6f, 13}, 3, 2.4f},
                                            {{-2.6f, 18}, 4, 3.8f},
                                            {{3, 20}, 4.6f, 4.6f},
                                            {{8, 22}, 3.4f, 2.8f},
                                            {{22.6f, 12.6f}, 3.6f, 3},
                                            {{26.4f, 15}, 4.4f, 4.4f},
                                            {{21.4f, 18.4f}, 4, 3.6f},
                                            {{30, 20}, 4.8f, 5},
                                            {{25, 23.6f}, 4.2f, 4},
                                            {{34.4f, 24}, 3.6f, 3},
                                            {{25.4f, 5}, 3, 2},
                                            {{27.4f, 9.4f}, 3, 2.6f},
                                            {{-50, -3}, 4.2f, 3.4f},
                                            {{-29.6f, 26}, 4.6f, 3.8f},
                                            {{-49, 32}, 5.4f, 5},
                                            {{-16, 39.6f}, 4.6f, 3.8f},
                                            {{-10.4f, 38.6f}, 3.4f, 2.6f},
                                            {{41.4f, -12.6f}, 4.8f, 4.4f},
                                            {{52, 5.6f}, 5, 4.4f},
                                            {{52.6f, -27.4f}, 4.8f, 4},
                                            {{31, 43.4f}, 4.6f, 4},
                                            {{37.4f, 42.6f}, 4, 3.2f},
                                            {{54, 30}, 5.4f, 4.6f},
                                            {{-46, -30}, 3.2f, 2},
                                            {{-36, 10.4f}, 3, 2}};
    return peaks;
}

float Noise(vec2 at, unsigned seed) {
    // Smoothstep flattens the blend at the borders of a cell, so that no crease shows where two
    // cells meet.
    const vec2 cell = glm::floor(at), part = glm::smoothstep(vec2(0), vec2(1), at - cell);
    auto corner = [&](int x, int z) {
        // The 512 keeps the cell numbers positive for the coordinates in use, and the factor 1543
        // gives each row of corners its own range of keys. Neighbouring cells ask for the same
        // corner with the same key, which makes the noise continuous.
        return Chance(seed, unsigned(int(cell.x) + x + 512) * 1543u + unsigned(int(cell.y) + z + 512));
    };
    return glm::mix(glm::mix(corner(0, 0), corner(1, 0), part.x),
                    glm::mix(corner(0, 1), corner(1, 1), part.x), part.y);
}

float ToSite(vec2 at) {
    float nearest = 99;
    for (const vec2& site : Sites) nearest = std::min(nearest, glm::distance(at, site));
    return nearest;
}

float ToRoad(vec2 at) {
    float nearest = 99;
    for (const auto& [from, to] : Roads) nearest = std::min(nearest, ToLine(at, Sites[from], Sites[to]));
    return nearest;
}

float Coast(vec2 at) {
    // Shifts the point before measuring, which makes smooth ellipses ragged. The two waves move it
    // by at most 1.3 + 0.45 = 1.75 units along each axis.
    const vec2 warped = at + 2.6f * vec2(Noise(at * 0.28f, 1) - 0.5f, Noise(at * 0.28f, 2) - 0.5f) +
                        0.9f * vec2(Noise(at * 0.9f, 3) - 0.5f, Noise(at * 0.9f, 4) - 0.5f);
    float inside = -99, mainland = 0;
    for (size_t i = 0; i < std::size(Islands); ++i) {
        const float own = Inside(warped, Islands[i]);
        if (i < 7) mainland += std::exp(own * 1.1f);
        inside = std::max(inside, own);
    }
    // A soft maximum that melts the mainland's ellipses together. Where two of them both give 0,
    // the sum is at least 2 and the result at least ln 2 / 1.1 = 0.63, so the notch between them
    // fills with land. The other islands take the plain maximum and stay apart.
    inside = std::max(inside, std::log(mainland) / 1.1f);
    // Water is taken away after all land is joined, or an island could fill it again. It gets only
    // 0.4 of the shift, so bays and ponds stay closer to their places in the table.
    for (const Island& water : Waters) inside = std::min(inside, -Inside(at + (warped - at) * 0.4f, water));
    float river = 99;
    for (size_t i = 0; i + 1 < std::size(River); ++i)
        river =
            std::min(river, ToLine(at + 0.5f * vec2(0, Noise(at * 0.8f, 6) - 0.5f), River[i], River[i + 1]));
    // The river is 0.38 wide on each side of its line. Taking the minimum lets it cut through land
    // but never raise the sea.
    return std::min(inside, river - 0.38f);
}

float Height(vec2 at) {
    const float coast = Coast(at);
    // The sea lies between -0.08 and 0, which keeps it above the surface of Depths at -0.09. At
    // the shore both branches give 0, so land and water meet without a step.
    if (coast <= 0) return 0.08f * std::max(coast, -1.0f);
    // The ground is level at areas and roads. Peaks are never flattened.
    const float free = glm::smoothstep(0.7f, 3.4f, std::min(ToSite(at) - 1.0f, ToRoad(at)));
    // Both terms start at 0 on the shore. Hills also fade out near sites and roads through the
    // factor above.
    float height = 0.06f * std::min(coast, 1.0f) +
                   free * 0.75f * Noise(at * 0.34f, 11) * glm::smoothstep(0.2f, 3.0f, coast);
    for (const Peak& peak : Peaks()) {
        const vec2 out = at - peak.At;
        const float away = glm::length(out) / peak.Radius;
        // Beyond the radius the base of the power below would be negative and the result not a
        // number.
        if (away >= 1) continue;
        // Five ridges run around each peak. The peak's own x shifts them, so that peaks do not all
        // look alike.
        const float turn = std::atan2(out.x, out.y),
                    ridges = 0.5f + 0.5f * std::sin(turn * 5 + peak.At.x * 3);
        // Halfway out, the exponent makes the slope 0.5^1.25 = 0.42 at one extreme and 0.5^1.7 =
        // 0.31 at the other, which forms ribs and gullies.
        const float slope = std::pow(1 - away, 1.25f + 0.45f * ridges);
        // The greatest height wins, so overlapping peaks join in a saddle instead of piling up.
        // The last factor brings a peak down to 0 at the shore.
        height = std::max(height, peak.Height * slope * (0.92f + 0.16f * Noise(at * 1.6f, 12)) *
                                      glm::smoothstep(0.0f, 1.2f, coast));
    }
    return height;
}

float Wood(vec2 at) {
    auto near = [&](vec2 middle, float reach) {
        // A soft spot: 1 in the middle, 0.37 at the reach and 0.02 at twice the reach.
        return std::exp(-std::pow(glm::distance(at, middle) / reach, 2.0f));
    };
    float wood = glm::smoothstep(0.52f, 0.78f, Noise(at * 0.22f, 21)) * 0.75f + 0.05f;
    wood = std::max({wood, 1.1f * near({-10.4f, 4.6f}, 3.9f), 0.8f * near({-5.4f, 10.4f}, 3),
                     0.5f * near({4, -11.4f}, 3)});
    // Few trees stand at the fields, the moor and the graves.
    const float open = std::max(
        {near({-6.8f, -6}, 3.6f), near({3.6f, -4.6f}, 3.2f), near({16.4f, -3}, 4), near({-2.6f, 2}, 2.6f)});
    // Groves may exceed 1 before this, so the clamp is needed to keep the promised range.
    return glm::clamp(wood * (1 - open), 0.0f, 1.0f);
}

Colour Paint(vec2 at) {
    const float coast = Coast(at), grain = Noise(at * 1.3f, 31);
    if (coast <= 0) {
        // The colour nears that of deep water but never quite gets there: 5 units from the shore,
        // deep is 1 - e^-2.1 = 0.88.
        const float deep = 1 - std::exp(coast * 0.42f);
        const Colour water = Mix(Hex(0x6CC4BE), Hex(0x2A6C92), deep) * (0.97f + 0.06f * grain);
        // A thin band of foam about 0.55 from the shore, broken up by the grain.
        const float foam = std::exp(-std::pow((coast + 0.55f) / 0.16f, 2.0f)) * (0.5f + 0.5f * grain);
        return Mix(water, Hex(0xE4F4EC), 0.55f * foam);
    }
    const float height = Height(at);
    auto near = [&](vec2 middle, float reach) {
        return std::exp(-std::pow(glm::distance(at, middle) / reach, 2.0f));
    };
    // Each layer covers those before it, so the order matters: grass, woods, sites and roads
    // first, then rock and snow by height, then salt, and the beach last of all. The grain shifts
    // most thresholds a little to roughen the borders.
    Colour ground = Mix(Hex(0x9DB267), Hex(0x7B9C58), Noise(at * 0.3f, 32));
    ground = Mix(ground, Hex(0xB4B66C), 0.55f * glm::smoothstep(0.6f, 0.9f, Noise(at * 0.5f + 7.0f, 33)));
    ground = Mix(ground, Hex(0x55794C), 0.75f * glm::smoothstep(0.15f, 0.8f, Wood(at)));
    ground = Mix(ground, Hex(0x9A8A62), 0.85f * near({16.2f, -3}, 4));
    ground = Mix(ground, Hex(0x84907A), 0.8f * near({-2.6f, 2.2f}, 2.4f));
    ground = Mix(ground, Hex(0xC8AE7C),
                 0.8f * (1 - glm::smoothstep(0.12f, 0.5f, ToRoad(at) + 0.2f * (grain - 0.5f))));
    ground = Mix(ground, Hex(0xC2A878),
                 0.5f * (1 - glm::smoothstep(0.9f, 2.0f, ToSite(at) + 0.5f * (grain - 0.5f))));
    ground = Mix(ground, Hex(0x8E8C9E), glm::smoothstep(0.75f, 1.3f, height + 0.4f * (grain - 0.5f)));
    ground = Mix(ground, Hex(0x77748C), glm::smoothstep(1.4f, 2.2f, height));
    ground = Mix(ground, Hex(0xF4F7FA), glm::smoothstep(2.1f, 2.6f, height + 0.7f * (grain - 0.5f)));
    for (const Peak& peak : Peaks())
        if (peak.Salt && glm::distance(at, peak.At) < peak.Radius)
            ground = Mix(ground, Hex(0xF0EEF2), glm::smoothstep(0.5f, 1.1f, height + 0.5f * (grain - 0.5f)));
    return Mix(Hex(0xEFDCA8), ground, glm::smoothstep(0.25f, 0.85f, coast + 0.35f * (grain - 0.5f)));
}

namespace {
// Steps must stay a multiple of Largest. Faces begin at multiples of their size, so none then
// reaches across the edge between two pieces.
constexpr int Steps = 48, Largest = 8;
constexpr float Step = Cell / Steps;

vec2 OnGrid(float x, float z) { return vec2(Left, Near) + Step * vec2(x, z); }

// Moves the points of the grid at random, so that it does not show, and those near the shore onto the shore.
vec2 Place(int x, int z) {
    // The shift must depend on nothing but x and z, as both pieces at an edge compute the point
    // for themselves.
    const unsigned key = unsigned(x) * 4099u + unsigned(z);
    const vec2 grid = OnGrid(float(x), float(z));
    // A point moves by less than half a step to each side, so this shift alone cannot make
    // neighbours change places. Near the shore it is smaller still.
    const float loose = Step * (std::abs(Coast(grid)) < 1.4f ? 0.5f : 0.95f);
    const vec2 at = grid + loose * vec2(Chance(41, key) - 0.5f, Chance(42, key) - 0.5f) +
                    1.4f * vec2(Noise(grid * 0.18f, 44) - 0.5f, Noise(grid * 0.18f, 45) - 0.5f);
    const float coast = Coast(at), small = 0.05f;
    if (std::abs(coast) > Step * 0.55f) return at;
    // Measures the slope of Coast by two small steps, then moves the point against it to where
    // Coast should be 0. With a coast of 0.1 and a slope of 0.8 along x, the point moves back by
    // 0.1 / 0.8 = 0.125.
    const vec2 slope = vec2(Coast(at + vec2(small, 0)) - coast, Coast(at + vec2(0, small)) - coast) / small;
    const float steep = glm::dot(slope, slope);
    // On a nearly flat slope the quotient would throw the point far away, so it stays where it is.
    return steep > 0.05f ? at - slope * (coast / steep) : at;
}

// Shores that the player sees only from afar need no small faces.
bool IsFar(vec2 at) { return std::abs(at.x) > 30 || at.y < -20 || at.y > 24; }

// A face of the grid: small at the shore, large in the open sea.
struct Tile {
    int X = 0, Z = 0, Size = Largest;
    bool HasCorner(int x, int z) const { return (x == X || x == X + Size) && (z == Z || z == Z + Size); }
};
Tile TileAt(int x, int z) {
    // Tries sizes 8, 4 and 2. The test looks only at the middle of the tile, so each cell of a
    // tile gets the same answer and the tiles never overlap. The coordinates must not be negative,
    // as the division rounds towards 0.
    for (int size = Largest; size > 1; size /= 2) {
        const Tile tile{x / size * size, z / size * size, size};
        const float half = float(size) / 2;
        const vec2 middle = OnGrid(float(tile.X) + half, float(tile.Z) + half);
        const float coast = Coast(middle);
        // Size 8 needs a coast below -0.354 * 8 - 1.6 = -4.4 and size 4 one below -3.0, so both
        // occur only at sea. Size 2 may also be land, away from the shore or far from the middle.
        if (size == 2 ? std::abs(coast) > 0.9f || IsFar(middle) : coast < -Step * float(size) - 1.6f)
            return tile;
    }
    return {x, z, 1};
}

// The corners of a face. Where it meets smaller faces, it includes their corners, so that no gap opens.
std::vector<glm::ivec2> Outline(const Tile& tile) {
    std::vector<glm::ivec2> outline;
    // The walk goes round the tile in the order that makes its triangles look up. For each side,
    // the second table gives the cell just across the border.
    const glm::ivec2 ways[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}},
                     beside[] = {{-1, 0}, {0, 0}, {0, -1}, {-1, -1}};
    glm::ivec2 at(tile.X, tile.Z);
    for (int side = 0; side < 4; ++side)
        for (int i = 0; i < tile.Size; ++i, at += ways[side]) {
            // At the lower edges of the grid the neighbour would be at -1. The clamp leads back to
            // the tile itself, which adds no corner there.
            const glm::ivec2 other = glm::max(at + beside[side], 0);
            if (i == 0 || TileAt(other.x, other.y).HasCorner(at.x, at.y)) outline.push_back(at);
        }
    return outline;
}
}  // namespace

Shape Piece(int column, int row) {
    Shape piece;
    std::map<std::pair<int, int>, int> points;
    const auto point = [&](int x, int z) {
        // The index is read before the point is added, so it is that of the new point. Points and
        // Tints must grow together, as one index serves both.
        const auto [known, isNew] = points.try_emplace({x, z}, int(piece.Points.size()));
        if (isNew) {
            const vec2 at = Place(x, z);
            piece.Points.emplace_back(at.x, Height(at), at.y);
            piece.Tints.push_back(Paint(at));
        }
        return known->second;
    };
    for (int z = row * Steps; z < (row + 1) * Steps; ++z)
        for (int x = column * Steps; x < (column + 1) * Steps; ++x) {
            const Tile tile = TileAt(x, z);
            if (tile.X != x || tile.Z != z) continue;  // a tile of several cells is made at its first one
            std::vector<int> corners;
            for (const glm::ivec2& at : Outline(tile)) corners.push_back(point(at.x, at.y));
            const size_t count = corners.size();
            if (count > 4) {  // a fan around the middle
                // Only tiles of size 2 or more can have extra corners, so the halves are whole
                // numbers and the middle is a grid point of its own.
                const int middle = point(x + tile.Size / 2, z + tile.Size / 2);
                for (size_t i = 0; i < count; ++i)
                    piece.Faces.push_back({middle, corners[i], corners[(i + 1) % count], 40});
            } else {
                // Cuts the square along one of its two diagonals at random: corners 0 1 2 and 2 3
                // 0, or 1 2 3 and 3 0 1. One fixed diagonal would show as a pattern.
                const size_t first = Chance(43, unsigned(x * 997 + z)) < 0.5f ? 0 : 1;
                for (size_t i = first; i < first + 3; i += 2)
                    piece.Faces.push_back({corners[i], corners[(i + 1) % 4], corners[(i + 2) % 4], 40});
            }
        }
    return piece.Faceted(0.045f, unsigned(column * 16 + row + 1));
}

Shape Depths() {
    constexpr int half = 10;
    constexpr float size = 12;  // small enough for fog, which is computed at corners
    Shape sea;
    for (int z = -half; z <= half; ++z)
        for (int x = -half; x <= half; ++x) {
            sea.Points.emplace_back(float(x) * size, -0.09f, float(z) * size);
            sea.Tints.push_back(Hex(0x2E7094));
            // The last row and column give points only. The faces of the squares before them use
            // those points.
            if (x == half || z == half) continue;
            // A row has 21 points, so the point one row farther is 21 indices on. The first square
            // uses 0, 21, 22 and 1.
            const int a = (z + half) * (2 * half + 1) + x + half, c = a + 2 * half + 1;
            sea.Faces.push_back({a, c, c + 1, 40});
            sea.Faces.push_back({a, c + 1, a + 1, 40});
        }
    return sea;
}
}  // namespace land
