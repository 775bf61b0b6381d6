/*
 * Builds a board that looks like an old map: vellum ground, ink lines and houses and trees of
 * paper. Stroke turns a row of points into a flat band, Ring and the drawing code feed it, and
 * Draw lays the result on the land. MakeMoor draws the map first, then adds the village, loose
 * props, trees and smudges to a Ground and finishes it into the board. The pond is added as an
 * option, and the corners are a moving part with a series of later models, so both stay separate
 * from the fixed scenery.
 */
#include "figures/places/Board.h"
#include "figures/places/Motion.h"
#include "figures/places/Props.h"

#include <algorithm>
#include <cmath>

using glm::vec2;
using glm::vec3;

namespace {
// Half sizes again: x runs from -12 to 12 and z from -9 to 9.
constexpr int SizeX = 12, SizeY = 9;
const Colour Vellum = Hex(0xF0E2C2), Worn = Hex(0xE2D0AA), Ink = Hex(0x4E4450), Faded = Hex(0xA89C94),
             Paper = Hex(0xFAF2E0), Blank = Hex(0xFBF6EA);

// The ground is a sheet of vellum with remains of colour.
Colour Paint(float x, float z) {
    Colour skin = Mix(Vellum, Worn, 0.45f + 0.45f * Wave(x, z, 0.30f));
    // Both tints are sampled at a shifted place, so green and blue patches do not follow the same
    // pattern. Their shares end at 0.55 and 0.45, so the vellum still shows through.
    skin = Mix(skin, Hex(0xC8D09A), 0.55f * glm::smoothstep(0.45f, 0.9f, Wave(x + 5, z, 0.17f)));
    return Mix(skin, Hex(0xB4CCCC), 0.45f * glm::smoothstep(0.55f, 0.95f, Wave(x - 9, z + 4, 0.15f)));
}

// A line of ink that lies on the ground.
Shape Stroke(const std::vector<vec2>& way, float width, Colour tint) {
    Shape line;
    // Each pair of neighbouring points gets its own strip of four corners. Writing i + 1 on the
    // left keeps an empty way from wrapping around, and fewer than two points give an empty shape.
    // Two equal neighbours would have no direction and must not occur.
    for (size_t i = 0; i + 1 < way.size(); ++i) {
        vec2 along = way[i + 1] - way[i], side = glm::normalize(vec2(along.y, -along.x)) * width * 0.5f;
        // Faces refer to points of the whole line, so each strip counts on from those before it:
        // 0, 4, 8 and so on.
        int start = int(line.Points.size());
        for (const vec2& p : {way[i] - side, way[i + 1] - side, way[i + 1] + side, way[i] + side}) {
            line.Points.emplace_back(p.x, 0, p.y);
            line.Tints.push_back(tint);
        }
        line.Faces.push_back({start, start + 1, start + 2});
        line.Faces.push_back({start, start + 2, start + 3});
        vec3 a = line.Points[size_t(start)], b = line.Points[size_t(start) + 1],
             c = line.Points[size_t(start) + 2];
        if (glm::cross(b - a, c - a).y < 0)
            for (size_t f = line.Faces.size() - 2; f < line.Faces.size(); ++f)
                std::swap(line.Faces[f].B, line.Faces[f].C);
    }
    return line;
}

Shape Ring(vec2 at, vec2 radii, float from, float to, float width, Colour tint) {
    std::vector<vec2> way;
    for (int i = 0; i <= 22; ++i) {
        float turn = glm::mix(from, to, float(i) / 22) * 6.2832f;
        way.push_back(at +
                      radii * vec2(std::sin(turn), std::cos(turn)) * (1 + 0.07f * std::sin(turn * 3 + at.x)));
    }
    return Stroke(way, width, tint);
}

// Flattens the part of a shape beyond a line, as if it had been scraped off the map.
Shape Scraped(const Shape& whole, vec3 towards, float from) {
    return whole.Bent([=](vec3 p) {
        // How far the point lies beyond the line, with a wavy edge. Taking that distance back puts
        // the point on the line, so towards must have length 1. With towards (-1, 0, 0), from 0.9
        // and a sine of 0, a point at x = -2 has over = 1.1 and ends at -0.9.
        float over = glm::dot(p, towards) - from - 0.22f * std::sin(p.y * 5 + p.z * 2);
        return over > 0 ? p - towards * over : p;
    });
}

// A flat tree, cut out of paper and set up.
Shape PaperTree(float height, unsigned seed) {
    // The outline is made for a tree of height 1 and scaled afterwards. It goes up the right side
    // of the trunk, around the crown and down the left side. The crown covers 5.5 of the 6.28
    // radians and leaves the gap at the bottom for the trunk.
    std::vector<vec2> crown = {{-0.05f, 0}, {0.05f, 0}, {0.045f, 0.30f}};
    for (int i = 0; i <= 12; ++i) {
        float turn = 2.75f - 5.5f * float(i) / 12,
              r = 0.27f + 0.045f * float(i % 2) + 0.03f * Chance(seed, unsigned(i));
        crown.emplace_back(std::sin(turn) * r, 0.62f + std::cos(turn) * r * 1.15f);
    }
    crown.emplace_back(-0.045f, 0.30f);
    for (vec2& p : crown) p *= height;
    Shape tree = Shape::Plate(crown, 0.07f, 0.05f, Paper, Ink);
    for (int i = 0; i < 4; ++i) {
        float y = (0.48f + 0.10f * float(i)) * height,
              x = (Chance(seed + 1, unsigned(i)) - 0.5f) * 0.2f * height;
        // The strokes are drawn on both faces of the plate. The plate's thickness does not grow
        // with the tree, so neither does this distance.
        for (float z : {-0.045f, 0.045f})
            tree.Add(Shape::Box({x, y, z}, {0.16f * height, 0.022f * height, 0.02f}, Faded, 0));
    }
    return tree.Add(Shape::Box({0, 0.05f, 0}, {0.34f, 0.1f, 0.5f}, Worn, 0));
}

// The corners of the map, in the order in which they disappear during the battle.
BoardPart Corners() {
    // Each row holds the low and the high corner of one area. The order of the rows decides which
    // one goes first.
    const vec2 places[][2] = {{{-15.5f, 3}, {-4, 12.5f}},
                              {{2, -12.5f}, {15.5f, -3}},
                              {{-15.5f, -12.5f}, {-4, -3}},
                              {{2, 3}, {15.5f, 12.5f}}};
    // Builds the state in which the first gone areas are torn away and the others still have their
    // weight. With gone = 2, areas 0 and 1 are blank and 2 and 3 carry weights.
    auto left = [&](const std::string& name, int gone) {
        Model corners;
        corners.Name = name;
        Shape all;
        for (int i = 0; i < 4; ++i) {
            vec2 low = places[i][0], high = places[i][1], middle = (low + high) * 0.5f;
            if (i >= gone) {
                // A weight keeps the sheet from rolling up.
                vec2 at(middle.x < 0 ? -SizeX - 1.7f : SizeX + 1.7f,
                        middle.y < 0 ? -SizeY - 1.7f : SizeY + 1.7f);
                all.Add(Shape::Loft({{{0, 0, 0}, 0.55f, 0.55f, palette::Brass * 0.7f},
                                     {{0, 0.5f, 0}, 0.50f, 0.50f, palette::Brass},
                                     {{0, 0.62f, 0}, 0.18f, 0.18f, palette::Brass * 1.1f},
                                     {{0, 0.85f, 0}, 0.24f, 0.24f, palette::Brass * 1.2f}},
                                    10, 20)
                            .Moved({at.x, 0, at.y}));
                continue;
            }
            std::vector<vec2> torn;
            for (int k = 0; k < 36; ++k) {
                vec2 from[] = {low, {high.x, low.y}, high, {low.x, high.y}};
                // Each side gets nine points: k = 20 lies on side 2, two ninths of the way along.
                // The remainder by 4 leads the last side back to the first corner.
                vec2 at = glm::mix(from[k / 9], from[(k / 9 + 1) % 4], float(k % 9) / 9);
                // The corners move less than the points between them. The seeds depend on k alone,
                // so an area keeps the same torn edge in each later model.
                torn.push_back(at + (k % 9 ? 0.42f : 0.15f) *
                                        (vec2(Chance(4, unsigned(k)), Chance(5, unsigned(k))) - 0.5f));
            }
            std::vector<vec2> rim;
            for (const vec2& p : torn) rim.push_back(middle + (p - middle) * 1.022f);
            // Stroke draws open lines, so the first point is repeated to close the rim.
            rim.push_back(rim.front());
            all.Add(Shape::Plate(torn, 0.03f, 0, Blank, Blank)
                        .Turned(90, {1, 0, 0})

                        .Moved({0, 0.02f, 0}));
            all.Add(Stroke(rim, 0.10f, Hex(0x9A8468)).Moved({0, 0.032f, 0}));
        }
        corners.Add("Corners", -1, {0, 0, 0}, all);
        return corners;
    };
    BoardPart part;
    part.Solid = left("corners", 0);
    // Later[0] has one area torn and Later[3] all four, so the index is one less than the number
    // in the name.
    for (int gone = 1; gone <= 4; ++gone) part.Later.push_back(left("corners_" + std::to_string(gone), gone));
    return part;
}

// The pond, which still reflects the houses.
Shape Pond() {
    Shape pond;
    // These twelve tiles cover x from -4 to 4 and z from -1 to 5. Their middle, (0, 2), is the
    // centre of the pond used below.
    for (int y = 4; y < 7; ++y)
        for (int x = 4; x < 8; ++x) {
            vec2 low(2.0f * float(x) - SizeX, 2.0f * float(y) - SizeY);
            float light = (x + y) % 2 ? 1.03f : 0.97f;
            pond.Add(Ground::Slab(
                low, low + 2.0f, 0.012f, 6, 0.042f,
                [=](float px, float pz) {
                    // This is about 1 on the shore, an ellipse of 3.8 by 2.8 that just fits on the
                    // twelve tiles. From there the water fades into the normal Paint, so the slabs
                    // blend with the board.
                    float off = glm::length(vec2(px / 3.8f, (pz - 2) / 2.8f)) + 0.05f * std::sin(px * 2 + pz);
                    Colour water = Mix(Hex(0xA8E0E0), Hex(0x7CC4D4), glm::smoothstep(0.2f, 0.9f, off));
                    return Mix(water, Paint(px, pz), glm::smoothstep(0.92f, 1.02f, off)) * light;
                },
                0.6f));
        }
    const float houses[][3] = {{-2.2f, 2.9f, 0.8f}, {-0.2f, 3.3f, 1.0f}, {1.9f, 2.7f, 0.85f}};
    for (const auto& h : houses) {
        // The outline hangs downwards, with its roof at -1.35. Laid flat, its y becomes z and the
        // roof points towards -z, like a mirror image.
        Shape house = Shape::Plate({{-0.55f, 0}, {0.55f, 0}, {0.55f, -0.75f}, {0, -1.35f}, {-0.55f, -0.75f}},
                                   0.006f, 0, Hex(0x88B4C4), Hex(0x88B4C4));
        house.Add(Shape::Box({0.1f, -0.45f, 0}, {0.24f, 0.28f, 0.02f},
                             h[0] > 1 ? Hex(0xFFE08A) : Hex(0x6A98AC), 0));
        // Scaling comes after the turn, so the 1 in the middle keeps the thickness while the house
        // changes its size on the water.
        pond.Add(house.Turned(90, {1, 0, 0}).Scaled({h[2], 1, h[2]}).Moved({h[0], 0.034f, h[1]}));
    }
    return pond;
}

// A pair of dividers as tall as a house.
Shape Dividers() {
    Shape tool = Shape::Ball({0, 3.3f, 0}, vec3(0.26f), palette::Brass, 8, 5, 30);
    tool.Add(Shape::Bar({{0, 3.5f, 0}, {0, 3.95f, 0}}, {0.09f, 0.12f}, palette::Brass * 1.1f, 6));
    // Both legs come from one description mirrored by x. The bar and the point share the joint at
    // 1.3, and the tips stand on the ground.
    for (float x : {-1.0f, 1.0f})
        tool.Add(
                Shape::Bar({{0.1f * x, 3.2f, 0}, {0.62f * x, 1.3f, 0}}, {0.13f, 0.11f}, palette::Brass, 5, 0))
            .Add(Shape::Cone({0.62f * x, 1.3f, 0}, {0.98f * x, 0, 0}, 0.09f, Hex(0x8C9AAA), 5, 0));
    return tool;
}

float Height(const Ground& ground, float x, float z) {
    float away = ground.Away(x, z);
    return -0.05f + glm::smoothstep(9.0f, 24.0f, away) * (0.5f + 0.5f * Wave(x, z, 0.12f)) +
           glm::smoothstep(24.0f, 52.0f, away) * 7;
}

void Put(Ground& ground, const Shape& prop, float x, float z, float turn = 0, float size = 1) {
    ground.PutOn([&](float px, float pz) { return Height(ground, px, pz); }, prop, x, z, turn, size);
}

// Lays a line on the land by replacing the y of its points, so a height given earlier is lost. The
// 0.05 lifts it clear of the ground and, near the board, to exactly 0. Only the points follow the
// land; between them a strip stays straight, so long lines need many points.
void Draw(Ground& ground, const Shape& line) {
    ground.Put(line.Bent([&](vec3 p) { return vec3(p.x, Height(ground, p.x, p.z) + 0.05f, p.z); }), 0, 0);
}

// Draws the map on the ground: hills as rings, roads as dashes, and a brook.
void DrawMap(Ground& ground) {
    // Each row holds x, z, the radius and the share of the turn at which the ring ends. All rings
    // are squashed to 0.62 in z, and only the outermost is faded.
    const float hills[][4] = {{-17.5f, 6, 3.2f, 0.86f}, {18, -7, 3.4f, 0.7f},    {-6, 15.5f, 3.6f, 0.9f},
                              {9, -14.5f, 3.2f, 0.62f}, {17.5f, 12, 3.4f, 0.8f}, {-18, -10.5f, 3.0f, 0.75f}};
    for (const auto& h : hills)
        for (float share : {1.0f, 0.70f, 0.42f})
            Draw(ground, Ring({h[0], h[1]}, vec2(h[2], h[2] * 0.62f) * share, 0.05f, h[3], 0.07f,
                              share > 0.9f ? Faded : Ink));
    for (float side : {-1.0f, 1.0f}) {
        std::vector<vec2> bank;
        for (int i = 0; i <= 26; ++i)
            bank.emplace_back(side * (SizeX + 1.8f + 0.9f * float(i)),
                              0.9f * std::sin(float(i) * 0.4f) + side);
        Draw(ground, Stroke(bank, 0.08f, Hex(0x6A98AC)));
        for (vec2& p : bank) p.y += 0.75f;
        // The second bank is cut from 27 points to 17 or 22, so it breaks off before the first one
        // does.
        bank.resize(side > 0 ? 17 : 22);
        Draw(ground, Stroke(bank, 0.08f, Hex(0x6A98AC)));
        for (int i = 0; i < 15; ++i) {
            float x = -13.0f + 1.85f * float(i);
            // A dash of 0.95 every 1.85 leaves a gap of 0.90. The added 0.4 is close to 0.95 *
            // 0.4, so the end of a dash lies almost on the same curve as its start.
            Draw(ground, Stroke({{x, side * (SizeY + 2.1f + 0.3f * std::sin(x * 0.4f))},
                                 {x + 0.95f, side * (SizeY + 2.1f + 0.3f * std::sin(x * 0.4f + 0.4f))}},
                                0.11f, i % 5 == 3 ? Faded : Ink));
        }
    }
    // A compass rose without a north.
    for (int i = 0; i < 8; ++i) {
        // Eight points, 45 degrees apart, with long and short ones taking turns. The 0.3 twists
        // the whole rose away from the axes.
        float turn = float(i) * 0.7854f + 0.3f, far = i % 2 ? 0.9f : 1.9f;
        vec2 tip = vec2(std::sin(turn), std::cos(turn)) * far,
             a = vec2(std::sin(turn + 0.5f), std::cos(turn + 0.5f)) * 0.42f,
             b = vec2(std::sin(turn - 0.5f), std::cos(turn - 0.5f)) * 0.42f;
        const vec2 middle(11.2f, SizeY + 4.4f);
        Draw(ground, Stroke({middle + a, middle + tip, middle + b}, 0.07f, Ink));
    }
    Draw(ground, Ring({11.2f, SizeY + 4.4f}, {1.35f, 1.35f}, 0, 1, 0.06f, Ink));
}
}  // namespace

Board MakeMoor() {
    Board board = Outdoors("moor", SizeX, SizeY);
    board.Ambient = {0.74f, 0.73f, 0.74f};
    board.Fog = Hex(0xEFE6D2);
    board.FogNear = 42;
    board.FogFar = 80;
    board.Ambience = "music/ambience_wind";
    board.HasStorms = true;
    board.Light.Dark = Hex(0x8A7C84);
    board.Light.Reach = 0.9f;
    board.Light.Strength = 0.6f;
    board.Light.SunShade = 0.22f;

    Ground ground(SizeX, SizeY);
    auto height = [&](float x, float z) { return Height(ground, x, z); };

    DrawMap(ground);
    // A village of paper and ink, partly unfinished.
    props::Style drawn;
    drawn.Wall = Paper;
    drawn.Wood = Ink;
    drawn.Roof = Hex(0xE8DCC4);
    drawn.Shutters = Faded;
    drawn.Window = Ink;
    struct Site {
        // Left is where the scraping starts, measured from the middle of the house towards the
        // scraped side. A negative value takes more than half of it.
        float X, Z, Turn, Width, Left;
    };
    const Site sites[] = {{-9.5f, SizeY + 6.6f, 180, 6, 0.9f},   {1.4f, SizeY + 6.4f, 180, 6.6f, -0.4f},
                          {SizeX + 7, 4, -90, 6, 0.4f},          {-SizeX - 7, -2.5f, 90, 6.4f, 1.4f},
                          {-8.0f, -SizeY - 6.8f, 0, 6.4f, 0.2f}, {4.4f, -SizeY - 7.4f, 0, 5.6f, 1.6f}};
    unsigned number = 0;
    for (const Site& s : sites) {
        drawn.Width = s.Width;
        drawn.Roof = number % 3 == 1 ? Hex(0xD8B0A0) : Hex(0xE8DCC4);
        // The house is scraped along its own x axis before Put turns it. Odd numbers lose the +x
        // side, even ones the -x side. House 1 is 6.6 wide with Left at -0.4, so about 2.9 of its
        // width remains.
        Put(ground, Scraped(props::Longhouse(drawn, number), {number % 2 ? 1.0f : -1.0f, 0, 0}, s.Left), s.X,
            s.Z, s.Turn);
        ++number;
        float r = glm::radians(s.Turn);
        vec2 half(s.Width / 2, 2.3f);
        std::vector<vec2> plan;
        // The first corner comes again at the end to close the line. The plan shows the whole
        // width, including the scraped part. At 90 degrees and half sizes 3 and 2.3, the corner
        // (1, 1) lands at X + 2.3, Z - 3.
        for (const vec2& c : {vec2(-1, -1), vec2(1, -1), vec2(1, 1), vec2(-1, 1), vec2(-1, -1)})
            plan.emplace_back(s.X + c.x * half.x * std::cos(r) + c.y * half.y * std::sin(r),
                              s.Z - c.x * half.x * std::sin(r) + c.y * half.y * std::cos(r));
        Draw(ground, Stroke(plan, 0.08f, Faded));
    }
    Put(ground, Dividers(), SizeX + 3.6f, -3.4f, 60);
    Put(ground, props::InkBarrel(), -SizeX - 2.2f, 4.4f, 40);
    Put(ground, props::Signpost().Tinted([](vec3, Colour c) { return Mix(c, Paper, 0.7f); }), 5.4f,
        SizeY + 2.9f, 160);
    Put(ground,
        Shape::Loft({{{0, 0, -1.6f}, 0.34f, 0.34f, Worn}, {{0, 0, 1.6f}, 0.34f, 0.34f, Paper}}, 8, 20)
            .Turned(90, {1, 0, 0})
            .Moved({0, 0.34f, 0}),
        -4.2f, -SizeY - 2.9f, 70);
    ground.Scatter(
        88,
        [&](float x, float z, float away) {
            bool isCompass = std::abs(x - 11.2f) < 3.5f && z > SizeY && z < SizeY + 7;
            // The limit on z keeps trees off the brook, which runs near z = 0 on both sides.
            // Houses get a free circle of 5, and the compass a box around its centre at 11.2.
            return away > 3.2f && std::abs(z) > 2.6f && !isCompass &&
                   std::none_of(std::begin(sites), std::end(sites),
                                [&](const Site& s) { return glm::distance(vec2(x, z), vec2(s.X, s.Z)) < 5; });
        },
        [&](unsigned i, float x, float z, float away) {
            Put(ground, PaperTree(std::min(2.4f + 1.8f * Chance(24, i), away * 0.85f), i), x, z,
                360 * Chance(25, i));
        });
    // Between the tiles there are only smudges of ink.
    ground.AtCorners(30, 0, [&](unsigned i, float x, float z) {
        vec2 at(x + 0.3f * Chance(36, i) + 0.2f, z + 0.5f * Chance(37, i) - 0.2f);
        ground.Grow(
            Stroke({at, at + vec2(0.5f, 0.12f), at + vec2(0.8f, -0.05f)}, 0.05f, Mix(Faded, Worn, 0.35f))
                .Moved({0, 0.012f, 0}));
    });
    // The pond lies on the flat board, not on the land, so it gets a constant height of 0 instead
    // of Height.
    ground.PutOption(
        "pond", [](float, float) { return 0.0f; }, Pond(), 0, 0);
    board.Moving.push_back(Corners());
    board.Edges = ground.Edges(Paint);
    // As the last step, land and tiles are made with the same Paint as the edges, so the vellum
    // runs on across the rim of the board.
    ground.Finish(board.Solid, ground.Land(height, Paint, 5), ground.Tiles(Paint, 0.040f, 0.52f, 13));
    return board;
}
