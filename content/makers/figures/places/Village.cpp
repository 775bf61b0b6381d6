/*
 * Builds a village board at dusk: a paved square of 12 by 10 tiles with market goods, houses,
 * lamps and trees around it. MakeVillage sets light and fog, lays the paving, places the props on
 * one Ground and at the end hands the finished land to the board. Height and the paint lambda are
 * plain functions of position, so props, land and options follow the same surface. Where a house
 * or lamp post is placed, a matching light goes into the board's lamps.
 */
#include "figures/places/Board.h"
#include "figures/places/Props.h"

#include <cmath>

using glm::vec2;

namespace {
// Counts of tiles, and also half the board's extent in units, since a tile is 2 across: x runs
// from -12 to 12 and z from -10 to 10.
constexpr int SizeX = 12, SizeY = 10;
const Colour Paving = Hex(0xF2EAD4), Cold = Hex(0xD8DECC), Warm = Hex(0xF4DDB4), Lawn = Hex(0x7E9862),
             Path = Hex(0xB09A80);

float Height(const Ground& ground, float x, float z) {
    // Up to 9 away the ground stays level at -0.05, so stalls and lamp posts share one height.
    // From there it rolls, and between 24 and 50 it climbs by a further 5.
    float away = ground.Away(x, z);
    return -0.05f + glm::smoothstep(9.0f, 26.0f, away) * (1.0f + Wave(x, z, 0.15f)) +
           glm::smoothstep(24.0f, 50.0f, away) * 5;
}

void Put(Ground& ground, const Shape& prop, float x, float z, float turn = 0, float size = 1) {
    ground.PutOn([&](float px, float pz) { return Height(ground, px, pz); }, prop, x, z, turn, size);
}

// Paving in whole slabs and halves. Only the border of a tile is dark, so that stones are not taken for
// tiles.
Shape Slabs() {
    Shape tiles;
    for (int y = 0; y < SizeY; ++y)
        for (int x = 0; x < SizeX; ++x) {
            // A row has fewer than 37 tiles, so every tile gets its own key. Times 4 leaves room
            // for the piece number without running into the next tile.
            unsigned key = unsigned(y * 37 + x);
            vec2 low(2.0f * x - SizeX, 2.0f * y - SizeY);
            float light = (x + y) % 2 ? 1.03f : 0.97f;
            auto stone = [&](vec2 from, vec2 to, unsigned piece, int cells) {
                float own = light * (0.94f + 0.11f * Chance(5, key * 4 + piece));
                Colour hue = Mix(Mix(Paving, Cold, Chance(6, key * 4 + piece) * 0.6f), Warm,
                                 Chance(7, key * 4 + piece) * 0.3f) *
                             own;
                // The offset takes key without the piece, so both halves of a tile sit at one
                // level while their hues are drawn apart.
                tiles.Add(Ground::Slab(
                    low + from, low + to, -0.02f * Chance(9, key), cells, 0.022f,
                    [&](float, float) { return hue; }, 1.2f));
            };
            // The joint around the tile is deeper than those within.
            constexpr float rim = 0.05f;
            // Stones run from 0.05 to 1.95 in a tile of 2, which leaves 0.1 between neighbouring
            // tiles; halves meet at 1 with no rim.
            vec2 a(rim), b(2 - rim);
            int pattern = int(Chance(4, key) * 3);
            if (pattern == 0) {
                stone(a, b, 0, 4);
            } else if (pattern == 1) {
                stone(a, {1, b.y}, 0, 2);
                stone({1, a.y}, b, 1, 2);
            } else {
                stone(a, {b.x, 1}, 0, 2);
                stone({a.x, 1}, b, 1, 2);
            }
        }
    return tiles;
}

// One house: its middle, its turn in degrees and its measures. A turn of 0 looks to +z and 90 to
// +x, so the row near z 20 needs 180.
struct Site {
    float X, Z, Turn, Width, Depth, Walls;
};
// Houses look at the square.
const Site Sites[] = {{-11.5f, 19.5f, 180, 5.0f, 6.0f, 2.6f}, {-3.8f, 20.6f, 180, 4.6f, 5.2f, 3.0f},
                      {4.6f, 19.6f, 180, 5.2f, 5.6f, 2.5f},   {12.6f, 20.4f, 190, 4.8f, 6.0f, 2.9f},
                      {-11.5f, -19.8f, 0, 5.0f, 6.0f, 2.7f},  {-3.6f, -20.4f, 0, 4.8f, 5.2f, 2.5f},
                      {4.8f, -19.8f, 0, 5.0f, 5.8f, 3.0f},    {12.8f, -20.2f, -10, 5.0f, 5.6f, 2.6f},
                      {-21.8f, 7.6f, 90, 5.0f, 6.0f, 2.8f},   {-22.2f, -7.0f, 90, 5.0f, 5.6f, 2.5f},
                      {21.8f, 7.4f, -90, 5.2f, 6.0f, 2.6f},   {22.4f, -7.2f, -90, 4.8f, 5.6f, 2.9f}};

void AddMarket(Ground& ground) {
    Put(ground, props::Stall(Hex(0xB8483E)), -4.2f, SizeY + 3.9f, 180);
    Put(ground, props::Stall(Hex(0x3F78A0)), 4.4f, SizeY + 4.0f, 180);
    Put(ground, props::Stall(Hex(0x5E8A4A)), -4.0f, -SizeY - 4.0f, 0);
    Put(ground, props::Well(), -SizeX - 4.2f, 0.0f, 90);
    Put(ground, props::Cart(), SizeX + 4.3f, 0.4f, 12);
    Put(ground, props::Statue(Hex(0x9A96A8)), 4.6f, -SizeY - 3.8f, 0, 0.95f);
    // i % 4 deals the goods to the four sides in turn and i % 3 picks the kind. As 3 and 4 share
    // no factor, every side is offered every kind.
    for (unsigned i = 0; i < 20; ++i) {
        float side = i % 2 ? 1.0f : -1.0f, x = side * (SizeX + 2.6f + 1.2f * Chance(61, i)),
              z = (Chance(62, i) * 2 - 1) * SizeY;
        if (i % 4 > 1) {
            x = (Chance(63, i) * 2 - 1) * SizeX;
            z = side * (SizeY + 2.4f + 0.5f * Chance(64, i));
        }
        // Keeps the middle of each side open, where the streets painted in MakeVillage reach the
        // square.
        if (std::abs(z) < 2.4f || std::abs(x) < 1.8f) continue;
        if (i % 3 == 0)
            Put(ground, props::Barrel(0.95f), x, z, i * 40.0f);
        else if (i % 3 == 1)
            Put(ground, props::Crate(0.8f, Hex(0x9A6A44)), x, z, i * 23.0f);
        else
            Put(ground, props::Sack(0.95f, i), x, z, i * 70.0f);
    }
}

void AddTrees(Ground& ground) {
    unsigned planted = 0;
    // Spots are drawn and often rejected, so the loop needs both limits: 52 trees, and 700 tries
    // however many fail.
    for (unsigned i = 0; i < 700 && planted < 52; ++i) {
        float x = (Chance(71, i) * 2 - 1) * 44, z = (Chance(72, i) * 2 - 1) * 42, away = ground.Away(x, z);
        bool free = away > 5.5f && std::abs(x) > 3 && std::abs(z) > 3;
        for (const Site& s : Sites) free &= glm::distance(vec2(x, z), vec2(s.X, s.Z)) > 5.2f;
        // Trees thicken outwards. At 11 away a spot passes if its draw is at most 0.7, and from
        // 17.6 the limit is 1.
        if (!free || Chance(73, i) > 0.2f + away / 22) continue;
        ++planted;
        if (i % 3)
            Put(ground,
                props::Tree(std::min(2.6f + 2.0f * Chance(74, i), away * 0.9f), i,
                            i % 2 ? Hex(0x76864E) : Hex(0xB8784A)),
                x, z);
        else
            Put(ground, props::Pine(std::min(3.5f + 2.0f * Chance(74, i), away * 0.95f), i, Hex(0x4E6E62)), x,
                z);
    }
}
}  // namespace

Board MakeVillage() {
    Board board = Outdoors("village", SizeX, SizeY);
    board.Ambient = {0.61f, 0.65f, 0.90f};
    board.AmbientIntensity = 0.66f;
    board.Fog = Hex(0x4A4470);
    board.FogNear = 42;
    board.FogFar = 86;
    board.Ambience = "music/ambience_dusk";
    board.Light.Dark = Hex(0x3A3462);
    board.Light.Reach = 1.4f;
    board.Light.Strength = 0.85f;
    board.Light.SunShade = 0.35f;
    // The bluish light of dusk.
    board.Light.Tone = {0.74f, 0.80f, 0.91f};

    Ground ground(SizeX, SizeY);
    // Both lambdas hold ground by reference, so they must not outlive this function.
    auto height = [&](float x, float z) { return Height(ground, x, z); };
    auto paint = [&](float x, float z) {
        // street measures to the nearer of two wavering lines along the axes, so the streets
        // cross. Up to 1.7 it is path and from 2.7 lawn, with a wave to fray the edge. Close to
        // the square a paving tint covers both.
        float away = ground.Away(x, z), street = std::min(std::abs(x + 0.6f * std::sin(z * 0.2f)),
                                                          std::abs(z + 0.6f * std::sin(x * 0.2f)));
        Colour lawn = Mix(Lawn, Hex(0x54664E), 0.5f + 0.5f * Wave(x, z, 0.25f));
        Colour open = Mix(Path, lawn, glm::smoothstep(1.7f, 2.7f, street + 0.3f * Wave(x, z, 1.1f)));
        return Mix(Mix(Paving, Cold, 0.4f) * 0.74f, open,
                   glm::smoothstep(1.8f, 3.2f, away + 0.3f * Wave(x, z, 0.9f)));
    };

    const Shape tiles = Slabs();
    for (unsigned i = 0; i < 36; ++i) {
        // Doubling a rounded number lands on even coordinates, where tiles meet. A draw of 0.7
        // gives 2.4, rounded to 2, so x is 4, give or take 0.06.
        float x = std::round((Chance(51, i) * 2 - 1) * SizeX / 2) * 2 + 0.12f * (Chance(53, i) - 0.5f),
              z = std::round((Chance(52, i) * 2 - 1) * SizeY / 2) * 2 + 0.12f * (Chance(54, i) - 0.5f);
        ground.Grow(props::Grass(0.16f, i, Hex(0x6E8858)).Moved({x, -0.02f, z}));
    }

    const Colour roofs[] = {Hex(0x9A4A4A), Hex(0x5E5A86), Hex(0x8A5A4A)};
    unsigned number = 0;
    for (const Site& s : Sites) {
        Put(ground, props::House(s.Width, s.Depth, s.Walls, roofs[number % 3], number), s.X, s.Z, s.Turn);
        // Windows throw their light on the ground.
        float turn = glm::radians(s.Turn);
        // The light stands 0.8 before the front wall: for the first house, turned 180 with a depth
        // of 6, z is 19.5 - 3.8 = 15.7. Its height is absolute and does not pass through Height,
        // which fits as long as the ground here is nearly level.
        board.Light.Lamps.push_back(
            {{s.X + std::sin(turn) * (s.Depth / 2 + 0.8f), 1.6f, s.Z + std::cos(turn) * (s.Depth / 2 + 0.8f)},
             Colour(1.1f, 0.68f, 0.26f),
             5.0f});
        ++number;
    }
    auto post = [&](float x, float z, float turn) {
        Put(ground, props::LampPost(), x, z, turn);
        float r = glm::radians(turn);
        // LampPost hangs its lantern 0.42 out, so the light has to use the same distance.
        board.Light.Lamps.push_back(
            {{x + std::sin(r) * 0.42f, 2.25f, z + std::cos(r) * 0.42f}, Colour(1.45f, 0.88f, 0.30f), 8.0f});
    };
    for (float x : {-8.0f, 0.0f, 8.0f}) {
        post(x, SizeY + 1.9f, 180);
        post(x, -SizeY - 1.9f, 0);
    }
    for (float z : {-5.0f, 5.0f}) {
        post(-SizeX - 1.9f, z, 90);
        post(SizeX + 1.9f, z, -90);
    }
    AddMarket(ground);
    AddTrees(ground);
    // x + z is at least -30.4, so adding 60 keeps the seed positive before the cast. The four
    // fences get 29, 56, 63 and 90.
    for (float x : {-17.0f, 17.0f})
        for (float z : {-SizeY - 3.4f, SizeY + 3.4f})
            Put(ground, props::Fence(5.0f, unsigned(x + z + 60)), x, z, x * z > 0 ? 20.0f : -20.0f);
    // Options: lanterns on lines between the posts for feasts, barricades for sieges, and an auction.
    const auto option = ground.OptionsOn(height);
    for (float side : {1.0f, -1.0f}) {
        // The posts stand at x -8, 0 and 8 on this same line, so lengths of 8 centred at -4 and 4
        // span the gaps.
        for (float x : {-4.0f, 4.0f})
            option("feast", props::Garland(8, unsigned(x + 9)), x, side * (SizeY + 1.9f));
        option("siege", props::Barricade(3), side * (SizeX + 2.2f), 0, 90 * side);
        option("siege", props::Barricade(8), 0, side * (SizeY + 2.6f), side > 0 ? 0 : 180);
    }
    option("auction", props::Auction(), 0, SizeY + 4.6f, 180);
    board.Edges = ground.Edges(paint);
    ground.Finish(board.Solid, ground.Land(height, paint, 13), tiles);
    return board;
}
