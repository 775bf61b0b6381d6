/*
 * Builds the board of a water mill: a yard with a ford, the mill behind it, and fields and hills
 * around. One line, Race, ties it together: Paint, Height, the water surfaces and the planting all
 * measure their distance from it, so the stream, its bed and its banks stay in step. MakeMill
 * gathers fixed things in a Ground, first the mill and the water, then the banks, the yard, trees
 * and small growth, and finishes it into the board. The wheel is kept apart as a moving part with
 * its own clip.
 */
#include "figures/places/Board.h"
#include "figures/places/Motion.h"
#include "figures/places/Props.h"
#include "figures/places/Stream.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace {
// These are half sizes: the yard runs from -12 to 12 in x and from -8 to 8 in z.
constexpr int SizeX = 12, SizeY = 8;
// The wheel stands over the point {2.7, 12.2} of Race. If either is moved, the other must follow,
// or the wheel leaves the water.
constexpr float WheelX = 2.7f, WheelZ = SizeY + 4.2f;
const Colour Flour = Hex(0xE6D8BC), Chaff = Hex(0xDCC48C), Meadow = Hex(0xBCC46C), Wheat = Hex(0xE2C474),
             Stone = Hex(0xB4AEA2);

// The mill's stream: it comes from the hills, passes the wheel and crosses the yard.
const Stream Race{{{62, 23},
                   {40, 18},
                   {26, 15},
                   {14, 12.7f},
                   {8, 12.2f},
                   {2.7f, 12.2f},
                   {1.0f, 11.6f},
                   {0.2f, 10.2f},
                   {0, 8},
                   {0, 0},
                   {0, -8},
                   {-0.6f, -11},
                   {-3, -15},
                   {-6, -22},
                   {-5, -36},
                   {-9, -60}}};

Colour Paint(float x, float z) {
    // How far the place lies beyond the yard on each axis: (14, 5) gives (2, 0), and a place
    // inside or on the edge gives exactly (0, 0), which the test for the ford relies on.
    vec2 out = glm::max(glm::abs(vec2(x, z)) - vec2(SizeX, SizeY), vec2(0));
    Colour yard = Mix(Flour, Chaff, 0.35f + 0.35f * Wave(x, z, 0.36f));
    Colour field = Mix(Meadow, Wheat, glm::smoothstep(-0.2f, 0.5f, Wave(x, z, 0.10f)));
    Colour ground = Mix(yard, field, glm::smoothstep(1.0f, 3.6f, glm::length(out) + 0.5f * Wave(x, z, 0.9f)));
    // Where the stream crosses the yard it is shallow.
    float race = Race.Away(x, z);
    Colour ford = Mix(Hex(0xB4E0DE), Hex(0xD4ECDC), 0.5f + 0.5f * Wave(x, z, 1.3f));
    Colour dry = Mix(Hex(0xCDBB96), ground, glm::smoothstep(2.0f, 3.0f, race));
    // The ford is painted only inside the yard. Outside it the bank colour runs on under the
    // water, since the stream has its own surface there.
    return race < 2 && out == vec2(0) ? ford : dry;
}

// The wheel of the mill.
BoardPart Wheel() {
    constexpr int spokes = 12;
    constexpr float radius = 2.15f;
    const Colour wood = Hex(0xA87448), wet = Hex(0x6E5A44);
    BoardPart part;
    Model& model = part.Solid;
    model.Name = "wheel";
    part.Sound = "sounds/wheel";
    Shape wheel = Shape::Bar({{0, 0, -0.75f}, {0, 0, 1.4f}}, {0.17f, 0.17f}, wet, 8, 30);
    for (int i = 0; i < spokes; ++i) {
        // Each piece is built upright, as if at twelve o'clock, and then turned into its place
        // around the axle.
        float turn = 360.0f * float(i) / spokes;
        Shape piece;
        for (float z : {-0.42f, 0.42f}) {
            piece.Add(Shape::Box({0, radius * 0.46f, z}, {0.10f, radius * 0.92f, 0.08f}, wood, 0));
            // The rim is made of twelve straight boards, each 1.075 long. At their outer edge,
            // 1.99 from the axle, a board needs about 1.07 to meet its neighbours, so the rim
            // closes. Fewer spokes would need longer boards.
            piece.Add(Shape::Box({0, radius * 0.88f, z}, {radius * 0.50f, 0.20f, 0.10f}, wood * 0.88f, 0));
        }
        // The paddle is 0.94 wide and so reaches across both rims, which lie at -0.42 and 0.42.
        piece.Add(Shape::Box({0, radius * 0.96f, 0}, {0.07f, 0.46f, 0.94f},
                             wet * (0.95f + 0.1f * float(i % 2)), 0));
        wheel.Add(piece.Turned(turn, {0, 0, 1}));
    }
    const int turning = model.Add("Wheel", -1, {0, 0, 0}, wheel);
    // The clip turns by one spoke only: then the wheel looks the same again.
    model.Clips.push_back(Motion(model, "idle", 1.4f, true, [=](float t, Pose& pose) {
        // At t = 1 the wheel has turned by 30 degrees. The minus sign moves its lowest point
        // towards -x, the way the stream flows beneath it.
        pose[size_t(turning)].Turn = glm::angleAxis(-t * 6.2831853f / spokes, vec3(0, 0, 1));
    }));
    return part;
}

// A brass horn for listening.
Shape Horn(float size) {
    // The rings climb along the outside to 1.32 and then go back down with smaller radii to a
    // point at 0.9. This folds the surface inwards and makes the mouth hollow.
    return Shape::Loft({{{0, 0, 0}, 0.06f, 0.06f, palette::Brass * 0.7f},
                        {{0, 0.7f, 0}, 0.11f, 0.11f, palette::Brass * 0.9f},
                        {{0, 1.1f, 0}, 0.24f, 0.24f, palette::Brass},
                        {{0, 1.32f, 0}, 0.46f, 0.46f, palette::Brass * 1.25f},
                        {{0, 1.30f, 0}, 0.38f, 0.38f, palette::Brass * 0.6f},
                        {{0, 0.9f, 0}, 0, 0, Hex(0x3A2A20)}},
                       9, 25)
        .Scaled(vec3(size));
}

void AddMill(Ground& ground) {
    const float front = SizeY + 5.4f;
    // The house is 5.4 deep and its centre lies 2.7 behind front, so the wall towards the yard
    // stands exactly at front. Things fixed to that wall take their z from front as well.
    ground.Put(props::Longhouse({.Width = 14.0f,
                                 .Depth = 5.4f,
                                 .Walls = 3.1f,
                                 .Wall = Hex(0xEADCC2),
                                 .Wood = Hex(0x7E5A42),
                                 .Roof = Hex(0x7C94A8),
                                 .Shutters = Hex(0xC8803C)},
                                5),
               -3.4f, front + 2.7f, 180);
    // The loft with its hoist, and the horns on the roof.
    ground.Put(
        Shape::Box({0, 0, 0}, {2.0f, 1.5f, 1.6f}, Hex(0xEADCC2), 0)
            .Add(Shape::Box({0, -0.05f, -0.78f}, {0.9f, 1.0f, 0.1f}, Hex(0x4A3A34), 0))
            .Add(Shape::Box({0, 0.82f, -0.25f}, {2.4f, 0.14f, 2.3f}, Hex(0x6E869A), 0))
            .Add(Shape::Bar({{0, 0.60f, -0.6f}, {0, 0.60f, -1.7f}}, {0.06f, 0.05f}, Hex(0x7E5A42), 4))
            .Add(Shape::Bar({{0, 0.58f, -1.6f}, {0, -1.5f, -1.6f}}, {0.016f, 0.016f}, Hex(0xD8BC88), 3))
            .Add(props::Sack(0.8f, 3).Moved({0, -2.1f, -1.6f}))
            .Moved({-6.8f, 4.3f, front + 1.5f}),
        0, 0);
    // Each row holds x, y and the turn in degrees. A horn is tilted first and turned afterwards,
    // so a turn near 180 points its mouth at the yard.
    const float ears[][3] = {{-3.6f, 4.2f, 150}, {-1.6f, 4.5f, 185}, {0.6f, 3.9f, 215}};
    for (const auto& ear : ears)
        ground.Put(Horn(1.15f).Turned(52, {1, 0, 0}).Turned(ear[2], {0, 1, 0}).Moved({0, ear[1], 0}), ear[0],
                   front + 1.3f);
    // The pier carries the far end of the axle, which ends 1.4 behind the wheel's centre, inside
    // this block.
    ground.Put(Shape::Box({0, 0.9f, 0}, {0.5f, 2.0f, 0.4f}, Stone, 0.04f), WheelX, WheelZ + 1.3f);
}

// Height of the land around the yard. Hills begin 8 away from the yard, but the factor with race
// holds them down near the stream, so it runs through a valley. The last term cuts the bed, down
// to -0.60 in the middle. Close to the yard the bed is cut only where x is within 2.6 of 0, where
// the stream enters and leaves; elsewhere the rim stays whole.
float Height(const Ground& ground, float x, float z) {
    float away = ground.Away(x, z), race = Race.Away(x, z);
    return -0.05f +
           (glm::smoothstep(8.0f, 22.0f, away) * (0.8f + 1.0f * Wave(x, z, 0.12f)) +
            glm::smoothstep(24.0f, 50.0f, away) * 5) *
               glm::smoothstep(2.0f, 8.0f, race) -
           0.55f * (1 - glm::smoothstep(1.4f, 2.1f, race)) *
               (std::abs(x) < 2.6f ? 1 : glm::smoothstep(2.8f, 3.4f, away));
}

// Sets a prop on the land by handing PutOn this board's Height. Things that bring their own y,
// such as the parts of the mill, go through ground.Put instead.
void Put(Ground& ground, const Shape& prop, float x, float z, float turn = 0, float size = 1) {
    ground.PutOn([&](float px, float pz) { return Height(ground, px, pz); }, prop, x, z, turn, size);
}

// What surrounds the yard: two houses, a field of wheat, a well, a stall and all kinds of small things.
void AddYard(Ground& ground) {
    Put(ground, props::Cart(), -9.9f, SizeY + 2.6f, 78);
    Put(ground, props::Millstone(), -5.0f, -SizeY - 2.4f, 30, 0.95f);
    // Four sacks stand in the first row and three in the second, by whole-number division: i = 5
    // is in column 1 of row 1.
    for (unsigned i = 0; i < 7; ++i)
        Put(ground, props::Sack(1.0f, i), -6.9f + 0.72f * float(i % 4), SizeY + 2.9f + 0.6f * float(i / 4),
            float(i) * 50);
    Put(ground,
        props::Longhouse({.Width = 6.4f,
                          .Wall = Hex(0xC89A6C),
                          .Roof = Hex(0xD8B464),
                          .Shutters = Hex(0x8A5A3E),
                          .Thatch = true,
                          .Chimney = false},
                         3),
        -SizeX - 5.2f, 1.5f, 90);
    Put(ground, props::Longhouse({.Width = 5.6f, .Roof = Hex(0xC4744C)}, 9), SizeX + 5.4f, -2.8f, -90);
    for (float z : {-6.4f, -4.6f}) Put(ground, props::Haystack(0.85f), -SizeX - 2.6f, z, z * 30);
    for (unsigned i = 0; i < 4; ++i)
        Put(ground, props::Barrel(0.9f), SizeX + 2.2f, 2.0f + float(i) * 0.95f, float(i) * 33);
    Put(ground, props::Well(), 6.2f, -SizeY - 3.2f, 10, 0.9f);
    Put(ground, props::Stall(Hex(0xC8803C)), -7.4f, -SizeY - 3.0f, 0);
    Put(ground, props::Signpost(), 3.4f, -SizeY - 1.7f, 200);
    // A field of wheat.
    for (float side : {1.0f, -1.0f})
        for (unsigned row = 0; row < 5; ++row)
            for (unsigned i = 0; i < 17; ++i)
                Put(ground, props::Grass(0.85f, row * 20 + i, Wheat),
                    side * (4.5f + 0.85f * float(i)) + (side > 0 ? 3.0f : -2.5f) + 0.2f * Chance(row, i),
                    -SizeY - 6.0f - 0.9f * float(row));
}
}  // namespace

Board MakeMill() {
    Board board = Outdoors("mill", SizeX, SizeY);
    board.Ambient = {0.74f, 0.70f, 0.68f};
    board.Fog = Hex(0xE4D8B8);
    board.FogNear = 44;
    board.FogFar = 96;
    board.Ambience = "music/ambience_water";
    board.Light.Dark = Hex(0x6A5A78);
    board.Light.Reach = 1.1f;
    board.Light.Strength = 0.74f;
    board.Light.SunShade = 0.38f;

    Ground ground(SizeX, SizeY);
    auto height = [&](float x, float z) { return Height(ground, x, z); };
    AddMill(ground);
    // The stream has one surface before the yard and one after it: the ford is painted on the tiles.
    Stream upper = Race, lower = Race;
    // These counts belong to the points of Race: the upper part keeps points 0 to 8 and ends at
    // {0, 8}, the lower one starts with point 10, {0, -8}. A point added to Race shifts them. Race
    // itself stays whole for the distance tests.
    upper.Way.resize(9);
    lower.Way.erase(lower.Way.begin(), lower.Way.begin() + 10);
    ground.Put(upper.Surface(-0.16f), 0, 0);
    ground.Put(lower.Surface(-0.16f), 0, 0);
    for (float side : {1.0f, -1.0f}) {
        // A stone sill whose top is level with 0 lies across the stream at each edge of the yard
        // and covers the place where the water surface ends.
        ground.Put(Shape::Box({0, -0.20f, 0}, {7.8f, 0.40f, 0.62f}, Hex(0xCFC9BA), 0.04f), 0,
                   side * (SizeY + 0.32f));
        // The 9 keeps the seed positive before it becomes unsigned. The four rocks get the seeds
        // 5, 7, 10 and 12, so none repeats.
        for (float x : {-2.4f, 2.4f})
            ground.Put(props::Rock(0.42f, unsigned(x + 9 + side), Stone, Stone * 1.1f), x,
                       side * (SizeY + 0.75f));
    }
    for (unsigned i = 0; i < 70; ++i) {
        const Stream& part = i % 2 ? upper : lower;
        // Odd numbers go to the upper part, even ones to the lower, and i / 2 walks through the
        // segments again and again. With 9 points there are 8 segments, so i = 21 lands on 10 % 8
        // = 2, between points 2 and 3. Two neighbouring points must never be equal, or side has no
        // direction.
        vec2 a = part.Way[i / 2 % (part.Way.size() - 1)], b = part.Way[i / 2 % (part.Way.size() - 1) + 1],
             at = glm::mix(a, b, Chance(61, i)),
             side = glm::normalize(vec2(b.y - a.y, a.x - b.x)) * (i % 4 < 2 ? 2.2f : -2.2f);
        at += side;
        // A step of 2.2 away from one segment can end near another one at a bend, so the distance
        // to the whole stream is tested again. The last condition keeps plants out of the mill.
        if (ground.Away(at.x, at.y) < 1.1f || glm::length(at) > 44 || Race.Away(at.x, at.y) < 2 ||
            (at.y > 12.6f && at.x < 7.5f))
            continue;
        Put(ground, i % 3 ? props::Grass(0.5f, i, Hex(0x9CB458)) : props::Reeds(0.6f, i), at.x, at.y);
    }
    AddYard(ground);
    const Colour greens[] = {Hex(0x9CB850), Hex(0x7CA850), Hex(0xC8B04C), Hex(0xE0984A)};
    ground.Scatter(
        104,
        [&](float x, float z, float away) {
            // These areas repeat the places used in AddMill and AddYard with some room to spare:
            // the mill is 7 to each side of -3.4 and gets 9. If a building moves, its area must
            // move too.
            bool isMill = std::abs(x + 3.4f) < 9 && z > 0 && z < SizeY + 11, isWheat = z < 0 && away < 13,
                 isHouse = std::abs(std::abs(x) - SizeX - 5.3f) < 4 && std::abs(z) < 7;
            return away > 3.4f && Race.Away(x, z) > 3.4f && !isMill && !isWheat && !isHouse;
        },
        [&](unsigned i, float x, float z, float away) {
            // Trees near the yard are kept low: 3.5 away, none is taller than 3.15.
            float tall = std::min(2.6f + 2.2f * Chance(24, i), away * 0.9f);
            Colour leaves = greens[Chance(25, i) > 0.85f ? 3 : i % 3];
            Put(ground, away > 12 ? props::FarTree(tall * 1.2f, i, leaves) : props::Tree(tall, i, leaves), x,
                z);
        });
    ground.AtCorners(60, 0.2f, [&](unsigned i, float x, float z) {
        ground.Grow((Race.Away(x, z) < 2.4f ? props::Rock(0.13f, i, Hex(0xC8C4B8), Hex(0xDCE4DC))
                                            : props::Grass(0.18f, i, Chaff))
                        .Moved({x, 0, z}));
    });
    board.Moving.push_back(Wheel());
    // The paddles reach about 2.29 from the axle, so their lowest point is near -0.54: below the
    // water at -0.16 and just above the bed at -0.60.
    board.Moving.back().At = {WheelX, 1.75f, WheelZ};
    board.Edges = ground.Edges(Paint);
    // Land, tiles and edges share the same Paint, so the colours run on across the rim of the
    // yard. Everything has to be in ground before this call.
    ground.Finish(board.Solid, ground.Land(height, Paint, 5), ground.Tiles(Paint, 0.040f, 0.62f, 5));
    return board;
}
