/*
 * Builds the "green" board: a village lawn with a pond, a garden, houses, hedges, trees and tables
 * around the tiles. Paint, Pond and Height are plain functions of position, and land, tiles and
 * props all ask them, so colours and heights agree wherever pieces meet. MakeGreen gathers props
 * and options in a Ground, then Finish moves them into the board's model. Whatever is to be seen
 * has to be placed before that call.
 */
#include "figures/places/Barn.h"
#include "figures/places/Board.h"
#include "figures/places/Props.h"

#include <algorithm>
#include <cmath>

namespace {
// Counted in tiles of 2 units, which makes them also the half widths in units: the tiles cover x
// from -12 to 12 and z from -9 to 9.
constexpr int SizeX = 12, SizeY = 9;
const Colour Lawn = Hex(0xC4D07C), Clover = Hex(0xA8C468), Sand = Hex(0xE4CC9C), Stone = Hex(0xB8B4A8);
constexpr float PondX = -SizeX - 7.5f, PondZ = 3.0f;

// Distance from the middle of the pond, scaled so that 1 lies on an ellipse with half axes 4.2 and
// 3.2. Values below 1 are inside it.
float Pond(float x, float z) { return glm::length(glm::vec2((x - PondX) / 4.2f, (z - PondZ) / 3.2f)); }

// The lawn is worn along the paths.
Colour Paint(float x, float z) {
    // Distance to the nearer of two winding paths. The second one exists only where z < -2;
    // elsewhere the added 9 lifts it far above the 2.0 at which sand has faded into grass.
    float path = std::min(std::abs(z - 0.05f * x - 1.1f * std::sin(x * 0.16f)),
                          std::abs(x - 0.9f * std::sin(z * 0.22f)) + (z < -2 ? 0.0f : 9.0f));
    Colour grass = Mix(Clover, Lawn, 0.5f + 0.5f * Wave(x, z, 0.21f));
    Colour ground = Mix(Sand, grass, glm::smoothstep(0.9f, 2.0f, path + 0.35f * Wave(x, z, 1.1f)));
    return Mix(Hex(0xC8B88A), ground, glm::smoothstep(0.95f, 1.35f, Pond(x, z)));
}

void AddPond(Ground& ground) {
    // The rings differ by only 0.02 in height, so this is a nearly flat sheet that gets lighter
    // toward the middle. It is placed at height 0, so these heights are final. By Height the bank
    // meets the water at about 0.96 of the ellipse, while the sheet reaches 0.976, which tucks its
    // rim into the ground.
    Shape pond = Shape::Loft({{{0, -0.34f, 0}, 4.1f, 3.1f, Hex(0x3E8298)},
                              {{0, -0.33f, 0}, 3.5f, 2.6f, Hex(0x62AEC0)},
                              {{0.4f, -0.325f, 0.3f}, 2.0f, 1.3f, Hex(0x8ED0D8)},
                              {{0.5f, -0.32f, 0.4f}, 0, 0, Hex(0xB0E2E4)}},
                             18, 0)
                     .Faceted(0.03f, 4);
    ground.Put(pond, PondX, PondZ);
    for (unsigned i = 0; i < 15; ++i) {
        float turn = float(i) * 0.42f, x = PondX + std::sin(turn) * 4.2f, z = PondZ + std::cos(turn) * 3.3f;
        if (i % 3)
            ground.Put(props::Rock(0.26f + 0.16f * Chance(4, i), i, Stone, Clover), x, z);
        else
            ground.Put(props::Reeds(0.75f, i), x, z);
    }
    // Ducks on the pond.
    for (unsigned i = 0; i < 4; ++i) {
        Shape duck =
            Shape::Ball({0, 0, 0}, {0.16f, 0.12f, 0.25f}, i ? Hex(0xF6EEDC) : Hex(0x9A7A54), 7, 4, 25);
        duck.Add(Shape::Ball({0, 0.22f, 0.19f}, {0.085f, 0.09f, 0.10f}, i ? Hex(0xFAF4E6) : Hex(0x3E7A54), 6,
                             4, 25))
            .Add(Shape::Cone({0, 0.20f, 0.27f}, {0, 0.18f, 0.38f}, 0.04f, Hex(0xE8963C), 4, 0));
        // The body's underside comes to -0.36, just below the water at about -0.33, so the duck
        // floats. The first duck has its own colours.
        ground.Put(duck.Moved({0, -0.24f, 0}), PondX - 1.4f + 0.8f * float(i),
                   PondZ - 0.9f + 0.7f * float(i % 3), float(i) * 50);
    }
}

// A garden: beds between two low fences.
void AddGarden(Ground& ground, float x, float z) {
    for (int row = 0; row < 4; ++row) {
        ground.Put(Shape::Box({0, 0.04f, 0}, {4.6f, 0.14f, 0.62f}, Hex(0x9A7650), 0), x,
                   z + 1.0f * float(row));
        for (int i = 0; i < 6; ++i) {
            // Rows have 6 plants, so a factor of 9 keeps the keys distinct.
            unsigned key = unsigned(row * 9 + i);
            ground.Put(row % 2 ? Shape::Ball({0, 0.14f, 0}, {0.24f, 0.2f, 0.24f}, Hex(0x86B45A), 6, 3, 0)
                                     .Faceted(0.2f, key)
                               : props::Flowers(0.24f, key, row ? Hex(0xE8705A) : Hex(0xF4D060)),
                       x - 1.9f + 0.76f * float(i), z + 1.0f * float(row), 0, 1.1f);
        }
    }
    for (float side : {-1.0f, 1.0f}) ground.Put(props::Fence(4.4f, 7), x + side * 2.8f, z + 1.5f, 90);
}

// The ground lies at -0.05, a little below the tiles, and stays flat up to 12 units from the
// board. Then come hills of 0.1 to 2.3, and from 26 units on a rise of 5 more. The pond's bed is
// cut 0.75 deep and reaches its full depth inside 0.75 of the ellipse.
float Height(const Ground& ground, float x, float z) {
    float away = ground.Away(x, z);
    return -0.05f + glm::smoothstep(12.0f, 28.0f, away) * (1.2f + 1.1f * Wave(x, z, 0.13f)) +
           glm::smoothstep(26.0f, 50.0f, away) * 5 - 0.75f * (1 - glm::smoothstep(0.75f, 1.12f, Pond(x, z)));
}

// Places a prop on the land's surface, unlike Ground::Put, which uses height 0. Beyond the flat
// part a prop needs this one, or it would sink into a hill.
void Put(Ground& ground, const Shape& prop, float x, float z, float turn = 0, float size = 1) {
    ground.PutOn([&](float px, float pz) { return Height(ground, px, pz); }, prop, x, z, turn, size);
}

// The last one is a pink for trees in blossom; the others are picked with `i % 3`, which never
// reaches it.
const Colour Greens[] = {Hex(0x8ABA54), Hex(0x6CA650), Hex(0xB4BE58), Hex(0xE8A0A8)};

void AddHedges(Ground& ground) {
    for (unsigned i = 0; i < 44; ++i) {
        // 44 steps of 0.1428 make one full turn. `reach` stretches each direction to a rectangle
        // 2.9 outside the board: straight along z it is 11.9, straight along x 14.9. The 0.01
        // prevents a division by zero on the axes.
        float turn = float(i) * 0.1428f, x = std::sin(turn), z = std::cos(turn),
              reach = std::min((SizeX + 2.9f) / std::max(std::abs(x), 0.01f),
                               (SizeY + 2.9f) / std::max(std::abs(z), 0.01f));
        x = x * reach + 0.8f * (Chance(41, i) - 0.5f);
        z = z * reach + 0.8f * (Chance(42, i) - 0.5f);
        // Leaves gaps for the pond, the barn and the path, and drops about three in ten of the
        // rest so that the hedge looks loose.
        if (Pond(x, z) < 1.3f || (std::abs(x) < 5.4f && z > 0) || std::abs(z - 0.05f * x) < 1.8f ||
            Chance(43, i) < 0.3f)
            continue;
        if (i % 3)
            Put(ground, props::Bush(0.34f + 0.2f * Chance(44, i), i, Greens[i % 3]), x, z);
        else
            Put(ground, props::Flowers(0.30f, i, i % 2 ? Hex(0xE87A6A) : Hex(0xF6D868)), x, z, 0, 1.5f);
    }
}

// Fences, a well, a signpost, a cart, haystacks and barrels.
void AddThings(Ground& ground) {
    for (float side : {-1.0f, 1.0f})
        Put(ground, props::Fence(3.6f, unsigned(side + 5)), side * 14.8f, SizeY + 2.6f, side * 12);
    Put(ground, props::Well(), -2.6f, -SizeY - 3.6f, 0, 0.95f);
    Put(ground, props::Signpost(), SizeX + 2.2f, 0.4f, 60);
    Put(ground, props::Cart(), 1.8f, -SizeY - 3.8f, 70);
    for (float x : {-6.1f, 6.3f}) Put(ground, props::Haystack(0.8f), x, SizeY + 2.4f);
    for (unsigned i = 0; i < 5; ++i)
        Put(ground, props::Barrel(0.8f + 0.1f * float(i % 2)), SizeX + 2.6f, 2.2f + 0.95f * float(i),
            float(i) * 40);
}
}  // namespace

Board MakeGreen() {
    Board board = Outdoors("green", SizeX, SizeY);
    board.Ambient = {0.66f, 0.70f, 0.78f};
    board.Fog = Hex(0xC8DEE2);
    board.FogNear = 44;
    board.FogFar = 98;
    board.Ambience = "music/ambience_day";
    board.Calls = {"bell"};
    board.Light.Dark = Hex(0x5A6488);
    board.Light.Reach = 1.1f;
    board.Light.Strength = 0.72f;
    board.Light.SunShade = 0.38f;

    Ground ground(SizeX, SizeY);
    auto height = [&](float x, float z) { return Height(ground, x, z); };
    AddPond(ground);
    AddGarden(ground, SizeX + 5.5f, -7.5f);

    // The turns bring the +z side of the nearer houses toward the board: 0 in the south, 180 in
    // the north, 90 in the west and -90 in the east. Scatter below reads the same list to keep
    // plants 5 units away from the houses.
    struct Site {
        float X, Z, Turn;
        props::Style Look;
    };
    const Colour tiles = Hex(0xC87850), slate = Hex(0x7E92A4), thatch = Hex(0xD8B464);
    const Site sites[] = {
        {-9.6f, SizeY + 5.4f, 180, {.Width = 6.2f, .Roof = slate, .Shutters = Hex(0x5E9A84)}},
        {9.8f, SizeY + 5.6f, 180, {.Width = 6.6f, .Roof = tiles}},
        {SizeX + 5.4f,
         4.4f,
         -90,
         {.Width = 6.4f, .Wall = Hex(0xE8D0B0), .Roof = thatch, .Shutters = Hex(0xB8564A), .Thatch = true}},
        {-SizeX - 5.4f, -5.0f, 90, {.Width = 6.0f, .Roof = tiles * 0.95f, .Shutters = Hex(0x6E8A4E)}},
        {-7.6f, -SizeY - 5.6f, 0, {.Width = 6.4f, .Roof = slate, .Shutters = Hex(0xC88A3C)}},
        {7.4f, -SizeY - 5.8f, 0, {.Width = 7.0f, .Wall = Hex(0xF4E8D0), .Roof = thatch, .Thatch = true}},
        {-21, SizeY + 14, 150, {.Roof = tiles}},
        {20, SizeY + 15, 205, {.Roof = slate}}};
    unsigned number = 0;
    for (const Site& s : sites) Put(ground, props::Longhouse(s.Look, number++), s.X, s.Z, s.Turn);

    AddThings(ground);
    ground.Scatter(
        52,
        [&](float x, float z, float away) {
            bool isYard = std::abs(x) < 6.2f && z > 0 && z < SizeY + 9,
                 isGarden = std::abs(x - SizeX - 5.5f) < 4 && z < -3 && z > -11;
            return away > 2.8f && Pond(x, z) > 1.35f && std::abs(z - 0.05f * x) > 2.2f && !isYard &&
                   !isGarden && std::none_of(std::begin(sites), std::end(sites), [&](const Site& s) {
                       return glm::distance(glm::vec2(x, z), glm::vec2(s.X, s.Z)) < 5;
                   });
        },
        [&](unsigned i, float x, float z, float away) {
            if (away < 3.8f)
                Put(ground,
                    i % 2 ? props::Bush(0.55f, i, Greens[i % 3]) : props::Flowers(0.34f, i, Hex(0xF4EAD0)), x,
                    z, 0, 1.2f);
            else
                Put(ground,
                    props::Tree(std::min(2.4f + 2.2f * Chance(24, i), away * 0.9f), i,
                                Greens[Chance(25, i) > 0.85f ? 3 : i % 3]),
                    x, z);
        });
    ground.AtCorners(55, 0.25f, [&](unsigned i, float x, float z) {
        ground.Grow((i % 3 ? props::Grass(0.2f, i, Paint(x, z))
                           : props::Flowers(0.2f, i, i % 2 ? Hex(0xFFFFFF) : Hex(0xF0B0B8)))
                        .Moved({x, 0, z}));
    });

    AddHedges(ground);
    // Tables and chairs along the whole green.
    const auto option = ground.OptionsOn(height);
    const float rows[][2] = {{-9, SizeY + 1.5f},
                             {9, SizeY + 1.5f},
                             {-7.5f, -SizeY - 1.5f},
                             {-1.5f, -SizeY - 1.5f},
                             {4.5f, -SizeY - 1.5f}};
    for (const auto& row : rows) {
        option("tables", props::Table(3.6f, unsigned(row[0] + 20)), row[0], row[1]);
        // The chairs stand on the +z side of the table and are turned by 180 to face it. In the
        // southern rows they get z = -9.55, still off the tiles, which end at -9.
        for (float end : {-0.8f, 0.8f})
            option("chairs", props::Chair(Hex(0xB88654) * (0.92f + 0.1f * end)), row[0] + end, row[1] + 0.95f,
                   180);
    }
    for (float side : {1.0f, -1.0f})
        option("tables", props::Table(3.2f, 5), side * (SizeX + 1.5f), side * 3.5f, 90);
    board.Moving.push_back(Barn());
    board.Moving.back().At = {0, -0.05f, SizeY + 3.6f};
    board.Edges = ground.Edges(Paint);
    // Finish empties the ground's props and options, so it comes last.
    ground.Finish(board.Solid, ground.Land(height, Paint, 5), ground.Tiles(Paint, 0.038f, 0.62f, 3));
    return board;
}
