/*
 * Holds what the boards have in common: lists of a board's options and moves, and the Ground that
 * makes tiles, surrounding land and scenery. A board maker puts props and options into a Ground,
 * where they collect by quarter or by name, and Finish then turns them into parts of one model.
 * Tiles are 2 units wide, so a half width in units is also the number of tiles on that side.
 * Random choices come from Chance with a seed and an index, and heights and colours come from
 * functions that the caller passes in.
 */
#include "figures/places/Board.h"

#include <algorithm>
#include <cmath>

using glm::vec2;
using glm::vec3;

std::vector<std::string> Board::Options() const {
    std::vector<std::string> options;
    // Finish marks the parts that may be left out by clearing Casts, and this loop recognises them
    // by that. "Growth" is marked too but is no option. A part that stops casting for another
    // reason would show up in this list.
    for (const Model::Part& part : Solid.Parts)
        if (!part.Casts && part.Name != "Growth") options.push_back(part.Name);
    for (const BoardPart& part : Moving)
        if (part.IsOption) options.push_back(part.Solid.Name);
    if (HasStorms) options.emplace_back("storm");
    return options;
}

// The board's own calls come first. A moving part adds its bare name if it has something in
// `Later`, and one entry per clip, such as "Gate:open" for a part "Gate" with a clip "open".
std::vector<std::string> Board::Moves() const {
    std::vector<std::string> moves = Calls;
    for (const BoardPart& part : Moving) {
        if (!part.Later.empty()) moves.push_back(part.Solid.Name);
        for (const Clip& clip : part.Solid.Clips) moves.push_back(part.Solid.Name + ":" + clip.Name);
    }
    return moves;
}

Board Outdoors(const std::string& name, int sizeX, int sizeY) {
    Board board;
    board.SizeX = sizeX;
    board.SizeY = sizeY;
    board.Solid.Name = name;
    board.Light.Sun = glm::normalize(vec3(0.45f, 0.78f, -0.43f));
    return board;
}

// A smooth pattern between -1 and 1 that depends on nothing but the position, so separate meshes
// get equal values at equal points. The inner sine bends the waves to hide their regularity. A
// larger scale makes them finer: at 0.21 the cosine repeats after about 33 units in z.
float Wave(float x, float z, float scale) {
    return std::sin(x * scale + std::sin(z * scale * 0.7f) * 1.3f) * std::cos(z * scale * 0.9f + 1);
}

// Pointers to the makers, so that listing the boards does not build them.
std::vector<Board (*)()> AllBoards() {
    return {MakeRoad, MakeCrypt, MakeVillage, MakeGreen,  MakeWood,  MakeMill, MakeRiver,
            MakeBoat, MakeTower, MakeMoor,    MakeCastle, MakeArena, MakeStair};
}

// A grid of `cells` by `cells` squares, drawn in by `joint` on each side, with a sloping edge
// around it. `cells` must be at least 1, as it is a divisor, and `joint` less than half the width.
// Three cells give 16 points and 18 triangles, and the edge adds 16 points and 8 triangles. Points
// and Tints have to grow together, since a tint belongs to the point with the same index.
Shape Ground::Slab(vec2 from, vec2 to, float top, int cells, float joint, const Paint& paint, float depth) {
    Shape slab;
    int side = cells + 1;
    vec2 low = from + joint, high = to - joint;
    for (int row = 0; row < side; ++row)
        for (int column = 0; column < side; ++column) {
            vec2 at = low + (high - low) * vec2(float(column) / cells, float(row) / cells);
            slab.Points.emplace_back(at.x, top, at.y);
            slab.Tints.push_back(paint(at.x, at.y));
        }
    for (int row = 0; row < cells; ++row)
        for (int column = 0; column < cells; ++column) {
            int a = row * side + column;
            // The diagonals alternate like a chessboard, so they do not run in one direction
            // across the slab. Both cases keep the corner order that makes the faces look up.
            bool turned = (row + column) % 2;
            if (turned) {
                slab.Faces.push_back({a, a + side, a + 1});
                slab.Faces.push_back({a + 1, a + side, a + side + 1});
            } else {
                slab.Faces.push_back({a, a + side, a + side + 1});
                slab.Faces.push_back({a, a + side + 1, a + 1});
            }
        }
    // The edge: almost as light as the slab at the top, dark in the joint.
    vec3 corners[] = {{from.x, 0, from.y}, {to.x, 0, from.y}, {to.x, 0, to.y}, {from.x, 0, to.y}};
    vec3 inner[] = {{low.x, 0, low.y}, {high.x, 0, low.y}, {high.x, 0, high.y}, {low.x, 0, high.y}};
    for (int i = 0; i < 4; ++i) {
        // The edge gets points of its own, because it needs darker tints than the surface at the
        // same places. It drops by 1.5 joints: 0.057 for a joint of 0.038.
        int next = (i + 1) % 4, start = int(slab.Points.size());
        Colour a = paint(inner[i].x, inner[i].z), b = paint(inner[next].x, inner[next].z);
        slab.Points.insert(slab.Points.end(), {inner[i] + vec3(0, top, 0), inner[next] + vec3(0, top, 0),
                                               corners[next] + vec3(0, top - joint * 1.5f, 0),
                                               corners[i] + vec3(0, top - joint * 1.5f, 0)});
        slab.Tints.insert(slab.Tints.end(), {a * 0.92f, b * 0.92f, b * depth, a * depth});
        slab.Faces.push_back({start, start + 1, start + 2});
        slab.Faces.push_back({start, start + 2, start + 3});
    }
    return slab;
}

Shape Ground::Tiles(const Paint& paint, float joint, float depth, unsigned seed) const {
    Shape tiles;
    for (int y = 0; y < int(_halfZ); ++y)
        for (int x = 0; x < int(_halfX); ++x) {
            // Twelve tiles with a half width of 12 start at x = -12, -10 and so on up to 10.
            vec2 low(2.0f * float(x) - _halfX, 2.0f * float(y) - _halfZ);
            unsigned key = unsigned(y * 31 + x);
            // Light and dark tiles alternate, with a small random change to each. The colour
            // itself is asked at the point's place on the board, so a path runs on from tile to
            // tile.
            float light = ((x + y) % 2 ? 1.04f : 0.96f) * (0.985f + 0.03f * Chance(seed, key));
            tiles.Add(Slab(
                low, low + 2.0f, -0.012f * Chance(seed + 1, key), 3, joint,
                [&](float px, float pz) { return paint(px, pz) * (light * Pillow(px, pz)); }, depth));
        }
    return tiles;
}

Model Ground::Edges(const Paint& paint) const {
    Model edges;
    edges.Name = "Edges";
    edges.Still = true;
    // The coordinates from `low` to `high`, 1 unit apart. At the board's rim there is one more, 0.15 farther
    // out, to cover the joint.
    const auto steps = [](float low, float high, float half) {
        std::vector<float> list;
        if (low <= -half) list.push_back(low - 0.15f);
        // The extra 0.5 makes sure that rounding does not lose the last coordinate.
        for (float at = low; at < high + 0.5f; ++at) list.push_back(at);
        if (high >= half) list.push_back(high + 0.15f);
        return list;
    };
    const auto add = [&](const std::string& name, vec2 low, vec2 high) {
        std::vector<std::vector<vec3>> rows;
        for (float z : steps(low.y, high.y, _halfZ)) {
            rows.emplace_back();
            // Away is 0 on the rim itself, so only the extra points outside drop to -0.06 and the
            // strip bends down over the edge.
            for (float x : steps(low.x, high.x, _halfX))
                rows.back().emplace_back(x, Away(x, z) > 0 ? -0.06f : 0.02f, z);
        }
        // The plain white is a start value; Tinted replaces it with the paint at each point's
        // position.
        edges.Add(name, -1, {0, 0, 0}, Shape::Cloth(rows, 0.01f, [](float, float) {
                                           return Colour(1);
                                       }).Tinted([&](vec3 at, Colour) { return paint(at.x, at.z); }));
    };
    for (int side : {0, 1})
        for (int i : {0, 1}) {
            // Takes the two outermost rows and columns on each side: with 9 rows these are 0, 1, 8
            // and 7. With fewer than four, both sides would pick the same one and its name would
            // appear twice.
            const int row = side ? int(_halfZ) - 1 - i : i, column = side ? int(_halfX) - 1 - i : i;
            const float z = 2.0f * float(row) - _halfZ, x = 2.0f * float(column) - _halfX;
            add("Row" + std::to_string(row), {-_halfX, z}, {_halfX, z + 2});
            add("Column" + std::to_string(column), {x, -_halfZ}, {x + 2, _halfZ});
        }
    return edges;
}

float Ground::Pillow(float x, float z) {
    vec2 from = glm::abs(glm::fract(vec2(x, z) / 2.0f) - 0.5f) * 2.0f;
    return 1.035f - 0.085f * std::max(from.x, from.y) * std::max(from.x, from.y);
}

// Distance to the board's rectangle, and 0 on it. With half widths 12 and 9, the point (15, 13) is
// 3 and 4 outside, so the result is 5.
float Ground::Away(float x, float z) const {
    vec2 out(std::max(std::abs(x) - _halfX, 0.0f), std::max(std::abs(z) - _halfZ, 0.0f));
    return glm::length(out);
}

Shape Ground::Land(const std::function<float(float, float)>& height, const Paint& paint,
                   unsigned seed) const {
    auto lines = [](float half) {
        std::vector<float> list;
        for (float at = -half; at < half + 0.1f; at += 2) list.push_back(at);
        float step = 2;
        // Outside the board the lines move apart by 16 percent each time, so the land reaches far
        // with few points. The loop stops after the first line beyond 52; this takes 12 lines, the
        // last about 62 out. Adding at both ends keeps the list in ascending order, which the
        // faces and the step below need.
        for (float away = half; away < half + 52;) {
            away += step;
            step *= 1.16f;
            list.push_back(away);
            list.insert(list.begin(), -away);
        }
        return list;
    };
    std::vector<float> xs = lines(_halfX), zs = lines(_halfZ);
    Shape land;
    int columns = int(xs.size());
    for (size_t row = 0; row < zs.size(); ++row)
        for (size_t column = 0; column < xs.size(); ++column) {
            float x = xs[column], z = zs[row];
            // Points on the rim keep their places, so that the land still meets the tiles.
            if (Away(x, z) > 0.5f) {
                // Moves the points at random, so that the grid does not show.
                unsigned key = unsigned(row * 997 + column);
                float step = column + 1 < xs.size() && column > 0 ? (xs[column + 1] - xs[column - 1]) / 2 : 2;
                x += (Chance(seed, key) - 0.5f) * step * 0.7f;
                z += (Chance(seed + 1, key) - 0.5f) * step * 0.7f;
            }
            // The height is taken after the shift, so the land matches props placed with the same
            // function. The rim stays at -0.05 whatever the function returns.
            land.Points.emplace_back(x, Away(x, z) > 0.01f ? height(x, z) : -0.05f, z);
            land.Tints.push_back(paint(x, z));
        }
    for (size_t row = 0; row + 1 < zs.size(); ++row)
        for (size_t column = 0; column + 1 < xs.size(); ++column) {
            float x = (xs[column] + xs[column + 1]) / 2, z = (zs[row] + zs[row + 1]) / 2;
            // Squares under the tiles get no faces. Their points remain in the list, so the index
            // arithmetic below holds for the whole grid.
            if (std::abs(x) < _halfX && std::abs(z) < _halfZ) continue;
            int a = int(row) * columns + int(column), b = a + 1, c = a + columns, d = c + 1;
            // A random diagonal per square breaks up the pattern; both cases face up.
            if (Chance(seed + 5, unsigned(a)) < 0.5f) {
                land.Faces.push_back({a, c, d});
                land.Faces.push_back({a, d, b});
            } else {
                land.Faces.push_back({a, c, b});
                land.Faces.push_back({b, c, d});
            }
        }
    return land.Faceted(0.045f, seed);
}

void Ground::Put(const Shape& prop, float x, float z, float turn, float size) {
    PutOn([](float, float) { return 0.0f; }, prop, x, z, turn, size);
}

void Ground::PutOn(const std::function<float(float, float)>& height, const Shape& prop, float x, float z,
                   float turn, float size) {
    // Picks one of four parts by the signs of x and z: x = -3 and z = 5 give 2, which Finish names
    // "SceneryC". Zero counts as the negative side.
    int quarter = (x > 0) + 2 * (z > 0);
    // Size and turn apply around the prop's own origin, so they come before the move. The height
    // is read at that one point only, so a wide prop on a slope does not follow the ground.
    _props[quarter].Add(prop.Scaled(vec3(size)).Turned(turn, {0, 1, 0}).Moved({x, height(x, z), z}));
}

void Ground::PutOption(const std::string& option, const std::function<float(float, float)>& height,
                       const Shape& prop, float x, float z, float turn, float size) {
    // Props with the same option name add up to one part and are shown or left out together. The
    // name "Growth" is taken: Finish overwrites it.
    _options[option].Add(prop.Scaled(vec3(size)).Turned(turn, {0, 1, 0}).Moved({x, height(x, z), z}));
}

// Tries random places until `count` plants stand or 4000 tries are used up, so a strict `isFree`
// may leave fewer. `plant` gets the number of the try, which is unique but has gaps.
void Ground::Scatter(int count, const std::function<bool(float, float, float)>& isFree,
                     const std::function<void(unsigned, float, float, float)>& plant) const {
    constexpr unsigned tries = 4000;
    for (unsigned i = 0; i < tries && count > 0; ++i) {
        float x = (Chance(21, i) * 2 - 1) * 44, z = (Chance(22, i) * 2 - 1) * 42, away = Away(x, z);
        // Plants get denser farther out: about a quarter of the places pass at the board, and from
        // 18 units away chance rejects none.
        if (Chance(23, i) > 0.25f + away / 24 || !isFree(x, z, away)) continue;
        --count;
        plant(i, x, z, away);
    }
}

void Ground::AtCorners(int count, float off, const std::function<void(unsigned, float, float)>& grow) const {
    for (unsigned i = 0; int(i) < count; ++i) {
        // Picks corners between tiles, never on the rim: a half width of 12 gives 1 to 11, so x
        // from -10 to 10 before the shift by up to `off`. The same corner can come up more than
        // once.
        vec2 corner(std::floor(Chance(31, i) * (_halfX - 1)) + 1,
                    std::floor(Chance(32, i) * (_halfZ - 1)) + 1),
            at = 2.0f * corner - vec2(_halfX, _halfZ) +
                 off * (2.0f * vec2(Chance(33, i), Chance(34, i)) - 1.0f);
        grow(i, at.x, at.y);
    }
}

// Call it once and last: it moves the collected props, growth and options out of this object.
// `tiles` must not be empty, because the colour of the earth comes from its first tint, read
// before the tiles are moved.
void Ground::Finish(Model& model, Shape land, Shape tiles) {
    // Below the joints lies earth.
    Colour earth = tiles.Tints.front() * 0.45f;
    vec2 wide(_halfX + 0.02f, _halfZ + 0.02f);
    // The earth has to lie below the lowest joint. A tile sinks by up to 0.012 and its edge by 1.5
    // joints, so with a joint of 0.038 the lowest point is -0.069. A joint wider than about 0.048
    // would cut through the earth.
    _growth.Add(Slab(-wide, wide, -0.085f, 1, 0.01f, [=](float, float) { return earth; }));
    model.Still = true;
    model.Add("Land", -1, {0, 0, 0}, std::move(land));
    model.Add("Tiles", -1, {0, 0, 0}, std::move(tiles));
    const char* const names[] = {"SceneryA", "SceneryB", "SceneryC", "SceneryD"};
    for (int i = 0; i < 4; ++i) model.Add(names[i], -1, {0, 0, 0}, std::move(_props[i]));
    // Options may be left out, so they cast no painted shadows on other parts.
    _options["Growth"] = std::move(_growth);
    for (auto& [name, shape] : _options) {
        int part = model.Add(name, -1, {0, 0, 0}, std::move(shape));
        model.Parts[size_t(part)].Casts = false;
    }
    // The points where flames spread to: beside the tiles, since players must be able to tell whether a tile
    // burns. And the four sides from which units come.
    for (int i = 0; i < 12; ++i) {
        // Steps of 30 degrees, begun at about 15, never point straight along an axis, so neither
        // division below is by zero. With half widths 12 and 9 the first point is about (2.66,
        // 10), 1 unit outside the rim.
        const float turn = 0.5236f * float(i) + 0.26f;
        const vec2 way(std::sin(turn), std::cos(turn));
        const vec2 at = way * std::min((_halfX + 1) / std::abs(way.x), (_halfZ + 1) / std::abs(way.y));
        model.Add("Fire" + std::to_string(i), -1, {at.x, 0, at.y});
    }
    // North is +z and east is +x. These points carry no shape and lie one tile's width beyond the
    // rim.
    model.Add("North", -1, {0, 0, _halfZ + 2});
    model.Add("South", -1, {0, 0, -_halfZ - 2});
    model.Add("East", -1, {_halfX + 2, 0, 0});
    model.Add("West", -1, {-_halfX - 2, 0, 0});
}
