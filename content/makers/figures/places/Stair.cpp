/*
 * Builds the board of a giant stair: a landing with tiles, steps down on one side and up on the
 * other, on a ridge above the sea. The lower steps and the ridge belong to the fixed board. The
 * upper steps, the sea and the clouds are in a separate part with four views, in which the sea
 * sinks from one to the next, so the same landing seems to lie higher. In the last view the top of
 * the stair takes the place of the upper steps.
 */
#include "figures/places/Board.h"
#include "figures/places/Motion.h"
#include "figures/places/Props.h"
#include "figures/places/Stream.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace {
constexpr int SizeX = 12, SizeY = 10;
// Side is half the width of the stair, 16.2, so the steps reach 4.2 past the tiles on both sides.
constexpr float Tread = 2.2f, Rise = 0.85f, Side = SizeX + 4.2f;
const Colour Salt = Hex(0xECD8CA), Blue = Hex(0xC0D4DE), Shade = Hex(0xB4BCD0), Rope = Hex(0xD8BC88),
             Rock = Hex(0xB0A8BC);

Colour Paint(float x, float z) {
    Colour floor = Mix(Salt, Blue, 0.5f + 0.5f * Wave(x, z, 0.36f));
    return Mix(floor, Hex(0xF2D4BC), 0.5f * glm::smoothstep(0.4f, 0.9f, Wave(x + 4, z, 0.24f)));
}

// Steps that are too high for people. Of those that lead up, the first seven have tally marks.
Shape Steps(int count, float way) {
    Shape steps;
    for (int i = 0; i < count; ++i) {
        // The first step up has its top at 0.85 and its middle at z = 11.1; the first step down
        // has -0.85 and -11.1. A way other than 1 or -1 would also change the rise.
        float top = way * Rise * float(i + 1), z = SizeY + Tread * (float(i) + 0.5f);
        for (int k = 0; k < 6; ++k) {
            // The 200 gives the upper steps other shades than the lower ones. Six keys per step
            // keep the blocks apart.
            unsigned key = unsigned(i * 6 + k) + (way > 0 ? 200u : 0u);
            float wide = 2 * Side / 6, x = -Side + wide * (float(k) + 0.5f);
            // A block is 1.8 high but the rise is only 0.85, so neighbouring steps overlap and no
            // gap opens between them. The width is cut by half a percent to leave a thin seam.
            steps.Add(Shape::Box({x, top - 0.9f, way > 0 ? z : -z}, {wide * 0.995f, 1.8f, Tread},
                                 Mix(Salt, Blue, 0.7f * Chance(3, key)) * (0.97f + 0.05f * Chance(4, key)),
                                 0.04f));
        }
        if (way > 0)
            for (int k = 0; k <= 4 && i < 7; ++k)
                steps.Add(Shape::Box(
                    {-5.4f + 3.1f * float(i % 4) + 0.16f * float(k), top - 0.42f, z - Tread / 2 - 0.01f},
                    {0.05f, 0.42f, 0.05f}, Shade * 0.75f, 0));
    }
    return steps;
}

Shape Cloud(float size, unsigned seed) {
    Shape cloud;
    for (int i = 0; i < 4; ++i)
        cloud.Add(
            Shape::Ball({(float(i) - 1.5f) * 0.75f * size, 0.15f * size * Chance(seed, unsigned(i)),
                         0.4f * size * (Chance(seed + 1, unsigned(i)) - 0.5f)},
                        vec3(0.62f, 0.34f, 0.52f) * size * (0.8f + 0.5f * Chance(seed + 2, unsigned(i))),
                        Hex(0xFAF6F6), 7, 4, 0));
    // Darker below and white above: fully shaded at -0.2 * size, fully white at 0.2 * size. These
    // heights count from the middle of the cloud, so the tint must come before Clouds moves it.
    return cloud.Tinted([=](vec3 p, Colour c) {
        return Mix(Hex(0xC8D2E4), c, glm::clamp(p.y / (0.4f * size) + 0.5f, 0.0f, 1.0f));
    });
}

Shape Clouds(float height, int count, unsigned seed) {
    Shape clouds;
    for (unsigned i = 0; int(i) < count; ++i) {
        float side = i % 2 ? 1.0f : -1.0f;
        // Clouds alternate between the two sides, with their middles 5 to 27 beyond the edge of
        // the stair and up to 34 along it either way.
        clouds.Add(Cloud(3.5f + 3.5f * Chance(seed, i), seed + i)
                       .Moved({side * (Side + 5 + 22 * Chance(seed + 1, i)), height + 2 * Chance(seed + 2, i),
                               (Chance(seed + 3, i) * 2 - 1) * 34}));
    }
    return clouds;
}

// Salt pans by the sea.
Shape Shore() {
    Shape shore;
    for (unsigned i = 0; i < 12; ++i) {
        // Pans go in pairs, one on each side, as i / 2 drops the remainder: z runs from -14 to 13
        // in steps of 5.4.
        float side = i % 2 ? 1.0f : -1.0f, x = side * (Side + 3.0f + 3.4f * float(i % 3)),
              z = -14.0f + 5.4f * float(i / 2);
        // The sea in this view is at -2.5, so the pan, from -2.25 to -1.75, stands clear of it.
        // Its filling rises 0.04 above the rim.
        shore.Add(Shape::Box({x, -2.0f, z}, {3.0f, 0.5f, 4.6f}, Hex(0xC8B498), 0.04f))
            .Add(Shape::Box({x, -1.78f, z}, {2.6f, 0.14f, 4.2f}, i % 4 ? Hex(0xA8D8DC) : Hex(0xF4F0EE), 0));
        // These are the pans with the white filling; the heap stands about on its surface.
        if (i % 4 == 0) shore.Add(props::Salt(i).Scaled(vec3(0.8f)).Moved({x, -1.7f, z}));
    }
    for (float side : {-1.0f, 1.0f})
        shore.Add(props::Rowboat()
                      .Scaled(vec3(1.2f))
                      .Turned(side * 60, {0, 1, 0})
                      .Moved({side * (Side + 13.5f), -2.6f, 2 + side * 6}));
    return shore;
}

// The top of the stair, with a pile of blankets.
Shape Summit() {
    // The slab's top is at -0.05, level with the feet of the columns below, and it starts where
    // the tiles end, at z = 10.
    Shape top = Shape::Box({0, -0.55f, SizeY + 4.5f}, {2 * Side, 1.0f, 9}, Salt, 0.06f);
    top.Add(Shape::Box({0, 0.12f, SizeY + 3.4f}, {9, 0.5f, 3.4f}, Hex(0xF4EAE4), 0.06f));
    const Colour wool[] = {Hex(0xB8564A), Hex(0xE8C070), Hex(0x5E8AA0)};
    // Layers 0.23 thick, 0.24 apart, lie on the base, whose top is at 0.37. Every second one is a
    // little narrower, so the edges show.
    for (int i = 0; i < 5; ++i)
        top.Add(Shape::Box({-0.6f, 0.50f + 0.24f * float(i), SizeY + 3.5f},
                           {4.6f - 0.1f * float(i % 2), 0.23f, 2.3f}, wool[i % 3] * 1.05f, 0.06f));
    top.Add(Shape::Ball({3.1f, 0.75f, SizeY + 3.5f}, {1.1f, 0.45f, 0.85f}, Hex(0xF4ECD8), 8, 5, 30));
    // The comparison is exact, as x holds the very same constant; it picks one broken column.
    // Adding 20 keeps the seeds positive.
    for (float x : {-11.0f, -7.2f, 7.2f, 11.0f})
        top.Add(
            props::Column(3.4f, x == 7.2f, Hex(0xE4DCE0), unsigned(x + 20)).Moved({x, -0.05f, SizeY + 3.8f}));
    return top;
}

// The surroundings as they are seen from each landing of the stair.
BoardPart Height() {
    auto landing = [](const std::string& name, const Shape& around) {
        Model view;
        view.Name = name;
        view.Add("View", -1, {0, 0, 0}, around);
        return view;
    };
    // Shared by the first three views. Each takes a copy with Shape(up), so that its own sea and
    // clouds don't end up in the others.
    const Shape up = Steps(12, 1);
    const vec2 low(-66, -62), high(66, 62);
    BoardPart part;
    // Water stands at -2.5 here, then at -11, -19 and -19, and the clouds grow from none to 5, 16
    // and 24. The shore with its pans shows only in this first view, where the sea is near.
    part.Solid = landing("height", Shape(up).Add(Water(low, high, -2.5f, 6, 3)).Add(Shore()));
    part.Later.push_back(
        landing("height_1", Shape(up).Add(Water(low, high, -11, 7, 5)).Add(Clouds(-5, 5, 3))));
    part.Later.push_back(
        landing("height_2", Shape(up).Add(Water(low, high, -19, 8, 7)).Add(Clouds(-5, 16, 21))));
    part.Later.push_back(
        landing("height_3", Summit().Add(Water(low, high, -19, 8, 7)).Add(Clouds(-3.5f, 24, 41))));
    return part;
}
}  // namespace

Board MakeStair() {
    Board board = Outdoors("stair", SizeX, SizeY);
    board.Ambient = {0.70f, 0.73f, 0.82f};
    board.Fog = Hex(0xC4DAEA);
    board.FogNear = 44;
    board.FogFar = 92;
    board.Ambience = "music/ambience_wind";
    board.Light.Dark = Hex(0x6A7098);
    board.Light.Reach = 1.1f;
    board.Light.Strength = 0.7f;
    board.Light.SunShade = 0.3f;

    Ground ground(SizeX, SizeY);
    // The stair is cut into a ridge that falls into the sea on both sides.
    auto height = [&](float x, float z) {
        // The land follows the lower steps at their slope, 0.85 down for 2.2 along. More than 1
        // past the tiles it drops by another 1.6 to lie inside the blocks: at the middle of the
        // first step it is at about -2.08, between the block's top at -0.85 and its bottom at
        // -2.65.
        float aside = std::abs(x) - SizeX, along = std::abs(z) - SizeY,
              low = -Rise / Tread * std::max(-z - SizeY, 0.0f) - (along > 1 ? 1.6f : 0.0f);
        // The sides fall by 26 between about 3.6 and 8.5 from the tiles. That takes them below
        // -19, the lowest sea, so the ridge still meets the water in the last views. The sine
        // makes the edge of the cliff wander.
        return std::max(-0.05f + low - 26 * glm::smoothstep(3.6f, 8.5f, aside + 0.8f * std::sin(z * 0.5f)) +
                            1.4f * Wave(x, z, 0.5f) * glm::smoothstep(4.0f, 7.0f, aside),
                        -30.0f);
    };
    auto paint = [&](float x, float z) {
        // For the land only; the tiles take Paint. Salt turns to bare rock as the sides fall away.
        return Mix(Mix(Salt, Blue, 0.5f + 0.4f * Wave(x, z, 0.4f)), Rock,
                   glm::smoothstep(3.0f, 7.5f, std::abs(x) - SizeX));
    };
    // Only the lower steps are put into the ground, as they stay the same in all four views.
    ground.Put(Steps(11, -1), 0, 0);
    auto put = [&](const Shape& prop, float x, float z, float turn = 0, float size = 1) {
        ground.PutOn(height, prop, x, z, turn, size);
    };
    for (float side : {-1.0f, 1.0f}) {
        // Fills the corners of the landing beside the lower steps.
        ground.Put(Shape::Box({0, -0.45f, 0}, {4.2f, 0.9f, 4.2f}, Mix(Salt, Blue, 0.4f), 0.04f),
                   side * (SizeX + 2.1f), 2.1f - SizeY, 0);
        // A rope on posts beside the tiles.
        for (int i = 0; i < 6; ++i) {
            float z = -9.0f + 3.6f * float(i), x = side * (SizeX + 3.0f);
            put(Shape::Bar({{0, -0.1f, 0}, {0, 1.15f, 0}, {0, 1.25f, 0}}, {0.17f, 0.13f, 0.02f}, Shade, 6, 0),
                x, z);
            // Five ropes join six posts. The rope's length of 3.6 must equal the spacing of the
            // posts, and its ends at 0.98 lie below their tops at 1.25.
            if (i < 5)
                put(Shape::Bar({{0, 0.98f, 0}, {0, 0.66f, 1.8f}, {0, 0.98f, 3.6f}}, {0.045f, 0.045f, 0.045f},
                               Rope, 4, 30),
                    x, z);
        }
        for (unsigned i = 0; i < 5; ++i)
            put(props::Salt(i + (side > 0 ? 9 : 2)), side * (SizeX + 1.5f),
                -7.8f + 4 * float(i) + 0.8f * Chance(5, i), float(i) * 40, 0.55f + 0.35f * Chance(6, i));
        // Multiplying z by side as well puts the sacks and carts of the two sides diagonally
        // opposite, not face to face.
        put(props::Sacks(4), side * (SizeX + 1.6f), side * 1.6f, 60, 0.85f);
        put(props::Cart(), side * (SizeX + 1.5f), side * -5.6f, 4, 0.8f);
    }
    put(props::Milestone().Scaled(vec3(1.2f)), -SizeX - 1.6f, 8.6f, 120);
    put(props::Signpost(), SizeX + 1.7f, 8.4f, 210);
    ground.AtCorners(16, 0.25f, [&](unsigned i, float x, float z) {
        ground.Grow(props::Salt(i).Scaled(vec3(0.10f + 0.08f * Chance(35, i))).Moved({x, 0, z}));
    });
    board.Moving.push_back(Height());
    board.Edges = ground.Edges(paint);
    ground.Finish(board.Solid, ground.Land(height, paint, 5), ground.Tiles(Paint, 0.040f, 0.60f, 19));
    return board;
}
