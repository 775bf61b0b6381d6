/*
 * Builds the river board: tiles on a sandy bank, a wide river at higher z and a far bank behind
 * it. One function gives the signed distance to the waterline, and the height of the land, its
 * colours and the choice of trees all read it, so they move together when a shore changes.
 * MakeRiver sets light and fog, puts scenery on the ground, adds the ferry and the inn as named
 * options, and finishes with the land and the tiles.
 */
#include "figures/places/Board.h"
#include "figures/places/Props.h"
#include "figures/places/Stream.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace {
// Half the extent of the board in units: it covers x from -12 to 12 and z from -9 to 9. The mean
// shores below lie at z = 11.2 and z = 36.
constexpr int SizeX = 12, SizeY = 9;
constexpr float Level = -0.55f, Shore = SizeY + 2.2f, FarShore = SizeY + 27;
const Colour Sand = Hex(0xE4CE9E), Shingle = Hex(0xCCCCB4), Wet = Hex(0xB0A07C), Grass = Hex(0xA0BC60),
             Stone = Hex(0xAEB4B4);

// How far a place lies from the water; below 0 in the water.
float Inland(float x, float z) {
    // At x = 0 the near shore is at about 11.54 and the far one at 36, so z = 20 gives max(-8.46,
    // -16) = -8.46 and z = 0 gives 11.54. The sines move the shores by at most 1.0 and 1.6, so
    // they can't meet. The distance is taken along z, not by the shortest way.
    float near = Shore + 0.6f * std::sin(x * 0.31f) + 0.4f * std::sin(x * 0.83f + 1),
          far = FarShore + 1.6f * std::sin(x * 0.13f);
    return std::max(near - z, z - far);
}

Colour Paint(float x, float z) {
    // Zero on the tiles, so grass would need a Wave above 1.2 / 0.7 = 1.71 to show there.
    vec2 out = glm::max(glm::abs(vec2(x, z)) - vec2(SizeX, SizeY), vec2(0));
    Colour beach = Mix(Sand, Shingle, 0.5f + 0.5f * Wave(x, z, 0.42f));
    Colour ground = Mix(beach, Grass,
                        glm::smoothstep(1.2f, 4.2f, glm::length(out) + 0.7f * Wave(x, z, 0.8f)) *
                            glm::smoothstep(1.5f, 4.0f, Inland(x, z)));
    // Mixed in last, so that wet sand covers beach and grass alike: fully wet from 0.2 out in the
    // water, dry from 1.5 inland.
    return Mix(Wet, ground, glm::smoothstep(-0.2f, 1.5f, Inland(x, z)));
}

// The inn by the river.
Shape Inn() {
    const Colour plank = Hex(0xB8946C), post = Hex(0x70543E);
    props::Style look;
    look.Width = 11;
    look.Depth = 5.2f;
    look.Walls = 2.5f;
    look.Wall = Hex(0xD8C4A4);
    look.Roof = Hex(0x7A9A8C);
    look.Shutters = Hex(0xA84E48);
    look.Window = Hex(0xFFD070);
    look.Lit = true;
    // The door of a Longhouse faces z. The half turn points it at the tiles, which lie at lower z
    // than the inn.
    Shape inn = props::Longhouse(look, 4).Turned(180, {0, 1, 0}).Moved({0, 0.1f, 4.5f});
    // Planks 0.97 apart and 0.94 deep leave gaps of 0.03. Their top is at 0.08, which is where the
    // barrels stand.
    for (int i = 0; i < 8; ++i)
        inn.Add(Shape::Box({0, 0, 0.45f + 0.97f * float(i)}, {13.4f, 0.16f, 0.94f},
                           plank * (0.94f + 0.12f * Chance(3, unsigned(i))), 0));
    // The piles end at -1.7, below the deepest river bed at -1.55.
    for (float x = -6; x < 7; x += 3)
        for (float z : {0.6f, 4.0f, 7.6f})
            inn.Add(Shape::Bar({{x, -1.7f, z}, {x, 0, z}}, {0.17f, 0.15f}, post, 6, 0));
    // The sign shows a bowl.
    inn.Add(Shape::Bar({{4.6f, 0, 0.8f}, {4.6f, 2.0f, 0.8f}}, {0.08f, 0.07f}, post, 5))
        .Add(Shape::Box({4.6f, 1.62f, 0.72f}, {0.95f, 0.72f, 0.08f}, Hex(0xF0DCB4), 0.02f))
        .Add(Shape::Loft({{{4.6f, 1.42f, 0.66f}, 0.12f, 0.03f, palette::Rose},
                          {{4.6f, 1.66f, 0.66f}, 0.30f, 0.04f, palette::Rose}},
                         8, 0));
    for (float x : {-4.6f, -2.2f}) inn.Add(props::Barrel(0.85f).Moved({x, 0.08f, 1.0f}));
    // The squash brings the line down from 2.6 and 2.05 to about 1.72 and 1.35, to suit the low
    // house.
    return inn.Add(props::Garland(9, 2).Scaled({1, 0.66f, 1}).Moved({-0.2f, 0.05f, 0.7f}));
}
}  // namespace

Board MakeRiver() {
    Board board = Outdoors("river", SizeX, SizeY);
    board.Ambient = {0.66f, 0.72f, 0.82f};
    board.Fog = Hex(0xC4D4D4);
    board.FogNear = 34;
    board.FogFar = 78;
    board.Ambience = "music/ambience_water";
    board.Light.Dark = Hex(0x4E6482);
    board.Light.Reach = 1.2f;
    board.Light.Strength = 0.74f;
    board.Light.SunShade = 0.32f;

    Ground ground(SizeX, SizeY);
    // Hills start 5 from the tiles and rise again past 22, but flatten out towards the shore. The
    // last term digs the bed, down to -0.05 - 1.5 = -1.55. The land passes the water level of
    // -0.55 where Inland is about -0.44, so the visible edge of the water lies a little beyond 0.
    auto height = [&](float x, float z) {
        float away = ground.Away(x, z), inland = Inland(x, z);
        return -0.05f +
               (glm::smoothstep(5.0f, 20.0f, away) * (0.9f + 1.0f * Wave(x, z, 0.14f)) +
                glm::smoothstep(22.0f, 50.0f, away) * 5) *
                   glm::smoothstep(1.0f, 8.0f, inland) -
               1.5f * (1 - glm::smoothstep(-2.4f, 0.8f, inland));
    };
    auto put = [&](const Shape& prop, float x, float z, float turn = 0, float size = 1) {
        ground.PutOn(height, prop, x, z, turn, size);
    };
    // The sheet runs from z = 9.9 to 38.5. The shores stay within 10.2 and 37.6, so its edges are
    // hidden under the banks.
    ground.Put(Water({-64, SizeY + 0.9f}, {64, FarShore + 2.5f}, Level, 3.6f, 4), 0, 0);

    // Heaps of luggage that travellers left behind.
    const float heaps[][2] = {
        {-SizeX - 2.4f, -3.5f}, {SizeX + 2.6f, 1.5f}, {-5.2f, -SizeY - 2.3f}, {8.5f, -SizeY - 2.6f}};
    unsigned number = 0;
    for (const auto& heap : heaps) {
        // Counts from 1 and serves as seed and as turn, so the heaps differ and stand at 60, 120,
        // 180 and 240 degrees.
        ++number;
        put(props::Luggage(number), heap[0], heap[1], float(number) * 60, 1.1f);
    }
    put(props::Nets(3), -SizeX - 2.5f, 4.6f, 80);
    put(props::Nets(5), SizeX + 2.7f, -4.6f, 96);
    put(props::Rowboat(), SizeX + 2.6f, 6.4f, 200, 1.15f);
    // Tipped by 160 degrees, this boat lies nearly upside down; the lift makes up for what the
    // turn puts below 0.
    put(props::Rowboat().Turned(160, {0, 0, 1}).Moved({0, 0.55f, 0}), -SizeX - 3.4f, 0.8f, 14, 1.15f);
    put(props::Signpost(), 1.4f, -SizeY - 1.9f, 200);
    put(props::LampPost(), -1.8f, -SizeY - 2.2f, 0);
    put(props::Longhouse({.Width = 6.6f,
                          .Wall = Hex(0xC8C0AC),
                          .Roof = Hex(0x8A9A74),
                          .Shutters = Hex(0x5E7E8A),
                          .Thatch = true},
                         3),
        -SizeX - 8.4f, -5.5f, 62);
    put(props::Longhouse({.Width = 5.8f, .Wall = Hex(0xD4B894), .Roof = Hex(0x9A6456)}, 6), 5.6f,
        -SizeY - 8.5f, 8);
    for (unsigned i = 0; i < 46; ++i) {
        float x = (Chance(61, i) * 2 - 1) * 32,
              z = Shore + 0.5f * std::sin(x * 0.31f) - 0.5f + 1.2f * Chance(62, i);
        // Keeps the middle free for the inn, whose deck reaches 6.7 to either side, and for the
        // jetty.
        if (std::abs(x) < 7.2f || ground.Away(x, z) < 1.1f) continue;
        if (i % 4)
            put(props::Reeds(0.72f + 0.3f * Chance(63, i), i), x, z);
        else
            put(props::Rock(0.45f, i, Stone, Stone * 1.08f), x, z);
    }
    ground.Scatter(
        96,
        [&](float x, float z, float away) {
            // These are the places of the two longhouses above; change both together.
            for (const vec2& house : {vec2(-SizeX - 8.4f, -5.5f), vec2(5.6f, -SizeY - 8.5f)})
                if (glm::distance(vec2(x, z), house) < 5) return false;
            for (const auto& heap : heaps)
                if (glm::distance(vec2(x, z), vec2(heap[0], heap[1])) < 2) return false;
            return away > 3.4f && Inland(x, z) > 1.6f && std::abs(x) > 2.2f;
        },
        [&](unsigned i, float x, float z, float away) {
            // The cap keeps trees near the tiles low: at 4 away the limit is 3.6. Beyond 5.33 it
            // no longer matters, as 2.8 + 2.0 is then the smaller.
            float tall = std::min(2.8f + 2.0f * Chance(24, i), away * 0.9f);
            // Willows grow on the near bank only. On the far one a place must lie past 34.4 + 1.6
            // = 36, which the limit of 35 rules out.
            if (z > 0 && Inland(x, z) < 7 && z < FarShore - 1 && away > 4.5f)
                put(props::Willow(tall * 1.1f, i), x, z);
            else if (away > 11)
                put(props::FarTree(tall * 1.3f, i, i % 3 ? Hex(0x7E9E6A) : Hex(0x9EAA62)), x, z);
            else
                put(props::Tree(tall, i, i % 2 ? Hex(0x92B060) : Hex(0x7A9E64)), x, z);
        });
    ground.AtCorners(70, 0.3f, [&](unsigned i, float x, float z) {
        ground.Grow((i % 3 ? props::Rock(0.07f + 0.07f * Chance(35, i), i, Stone, Stone * 1.1f)
                           : props::Grass(0.2f, i, Grass))
                        .Moved({x, 0, z}));
    });

    // Options stand at height 0, level with the tiles and not on the river bed, so the raft needs
    // its own move down to the water. Pieces with the same name form one option.
    const auto option = ground.OptionsOn(0.0f);
    option("ferry", props::Jetty(6.2f), -1, SizeY + 0.1f);
    option("ferry", props::Bell().Scaled(vec3(0.62f)), -2.8f, SizeY + 1.3f);
    option("ferry", props::LampPost().Scaled(vec3(0.85f)), 1.0f, SizeY + 2.3f, 200);
    option("ferry", props::Raft().Moved({0, Level, 0}), 4.6f, FarShore - 12, 24);
    // The rope's z values are already those of the board, so it is placed at z = 0. It starts in
    // line with the jetty's posts, at -1 - 1.12, and hangs lowest at z = 24, where the raft lies.
    option("ferry",
           Shape::Bar({{0, 0.6f, SizeY + 5.8f}, {0, -0.3f, SizeY + 15}, {0, 0.9f, FarShore + 1}},
                      {0.03f, 0.03f, 0.03f}, Hex(0xD8BC88), 3),
           -2.1f, 0);
    option("inn", Inn(), 0, SizeY + 0.7f);
    // This area spans z from 13 to 31, within the water, which covers at least 12.2 to 34.4.
    board.Moving.push_back(Drift({-26, SizeY + 4}, {26, SizeY + 22}, {7, SizeY + 9}, Level, 0.5f));
    board.Edges = ground.Edges(Paint);
    ground.Finish(board.Solid, ground.Land(height, Paint, 5), ground.Tiles(Paint, 0.040f, 0.62f, 9));
    return board;
}
