/*
 * Builds the board of a flooded arena: a sand floor in the middle, rows of seats that step up
 * under water around it, a broken wall behind them and four gates that can open. MakeArena sets
 * light, fog and sounds, lets AddRows and AddWall fill one Ground, adds the ring wall and loose
 * props itself, and ends with Finish. Paint, Under and Top hold the rules these steps share. Cages
 * is a separate model because its gates move.
 */
#include "figures/places/Board.h"
#include "figures/places/Motion.h"
#include "figures/places/Props.h"
#include "figures/places/Stream.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace {
// Tiles are 2 units wide, so these counts are also half the floor's size in units: it reaches from
// -11 to 11 in x and from -9 to 9 in z.
constexpr int SizeX = 11, SizeY = 9;
// The rows of seats rise towards the walls; all of them are under water.
constexpr float Row = 2.0f, Level = -0.55f;
constexpr int Rows = 7;
const Colour Sand = Hex(0xF8CE84), Damp = Hex(0xEEC078), Stone = Hex(0xD4CCB8), Pool = Hex(0x62B4BC),
             Deep = Hex(0x3A7E94), Weed = Hex(0x6AA070), Red = Hex(0xB8504A);

Colour Paint(float x, float z) {
    // `ring` is 0 in the centre and 1 in the middle of each edge, so the rake marks are ellipses
    // that fit the floor; sin(ring * 24) makes four of them on the way.
    float ring = glm::length(vec2(x / SizeX, z / SizeY)),
          wave = std::sin(x * 0.6f + std::sin(z * 0.7f)) * std::cos(z * 0.5f + 1);
    Colour sand = Mix(Sand, Damp, 0.4f + 0.35f * wave);
    // Marks of a rake, in rings.
    return Mix(sand, Hex(0xFCDC9C), 0.35f * glm::smoothstep(0.2f, 0.9f, std::sin(ring * 24)));
}

// The colour of a surface that lies `depth` units under water.
Colour Under(Colour dry, float depth) {
    // The blend towards Deep stops at 0.8, reached at a depth of about 3.1, so a deep surface
    // keeps some of its own colour. The first row at 2.68 gets 0.70, the last at 0.64 only 0.17.
    return Mix(dry * Mix(Colour(1), Pool, 0.55f), Deep, glm::clamp(depth * 0.26f, 0.0f, 0.8f));
}

// Row 0 is the lowest at -3.23 and row 6 the highest at -1.19. More Rows would push the first ones
// deeper, and the land in MakeArena, at -3.4, has to stay below them.
float Top(int row) { return Level - 0.30f - 0.34f * float(Rows - row); }

// The ghost of a spectator, who still sits in the flooded rows.
Shape Spectator(unsigned seed, float depth) {
    // The whole figure takes the tint of its seat's depth. Its head is centred at 0.74, which
    // clears the water only in the last row, where the depth is 0.64; one row lower it is 0.98.
    const Colour pale = Under(Mix(Hex(0xC8E8E4), Hex(0xE8D8E8), Chance(seed, 1)), depth);
    Shape body = Shape::Loft({{{0, 0, 0}, 0.34f, 0.26f, pale * 0.8f, 0.4f},
                              {{0, 0.42f, 0}, 0.27f, 0.19f, pale, 0.4f},
                              {{0, 0.58f, 0}, 0.08f, 0.08f, pale}},
                             6, 25);
    return body.Add(Shape::Ball({0, 0.74f, 0}, {0.16f, 0.19f, 0.17f}, pale * 1.12f, 6, 4, 25));
}

void AddRows(Ground& ground) {
    for (int row = 0; row < Rows; ++row) {
        // `half` is the middle line of the row, 13.3 by 11.3 for row 0. With a step 2 wide, that
        // row begins 1.3 outside the floor, just past the strip of high land that ends at 1.2.
        const float out = 2.3f + Row * float(row), y = Top(row), depth = Level - y;
        const vec2 half(SizeX + out, SizeY + out);
        Colour seat = Under(row % 2 ? Stone : Stone * 0.92f, depth);
        // A step on each of the four sides; the steps overlap in the corners.
        for (float side : {-1.0f, 1.0f}) {
            int pieces = 5;
            for (int i = 0; i < pieces; ++i) {
                float at = ((float(i) + 0.5f) / float(pieces) * 2 - 1);
                float light = 0.94f + 0.10f * Chance(unsigned(row), unsigned(i) + (side > 0 ? 9u : 0u));
                ground.Put(Shape::Box({0, y - 0.5f, 0}, {2 * (half.x + Row / 2) / float(pieces), 1.0f, Row},
                                      seat * light, 0.03f),
                           at * (half.x + Row / 2), side * half.y);
                ground.Put(Shape::Box({0, y - 0.5f, 0}, {Row, 1.0f, 2 * (half.y + Row / 2) / float(pieces)},
                                      seat * light, 0.03f),
                           side * half.x, at * (half.y + Row / 2));
            }
        }
        for (unsigned i = 0; i < 34; ++i) {
            // With 34 places and a stride of 40 no two rows share a key, so each has its own
            // pattern of gaps and figures.
            unsigned key = unsigned(row) * 40 + i;
            if (Chance(7, key) < 0.45f) continue;
            float along = Chance(8, key) * 2 - 1, side = i % 2 ? 1.0f : -1.0f;
            bool isEnd = i % 4 > 1;
            vec2 at = isEnd ? vec2(side * half.x, along * half.y) : vec2(along * half.x, side * half.y);
            ground.Put(Spectator(key, depth).Moved({0, y, 0}), at.x, at.y,
                       isEnd ? (side > 0 ? -90.0f : 90.0f) : (side > 0 ? 180.0f : 0.0f));
        }
    }
}

// The wall above the last row, with what is left of its arches.
void AddWall(Ground& ground) {
    const vec2 half(SizeX + 2.3f + Row * Rows, SizeY + 2.3f + Row * Rows);
    int number = 0;
    auto arch = [&](float x, float z, float turn) {
        ++number;
        float tall = 2.4f + 2.6f * Chance(3, unsigned(number));
        // The box reaches from -2.4 up to `tall`, so the foot of the pillar is under water
        // whatever its height.
        Shape piece = Shape::Box({-1.6f, tall / 2 - 1.2f, 0}, {1.0f, tall + 2.4f, 1.2f}, Stone * 1.02f, 0.05f)
                          .Add(Shape::Box({0, -0.5f, 0}, {4.2f, 1.6f, 0.9f}, Stone * 0.92f, 0));
        if (tall > 3.4f)
            piece.Add(Shape::Box({0.3f, tall - 0.25f, 0}, {4.2f, 0.6f, 1.25f}, Stone * 1.1f, 0.05f))
                .Add(Shape::Box({1.0f, tall + 0.5f, 0}, {0.8f, 1.1f, 0.8f}, Stone, 0.05f));
        if (number % 4 == 0)
            piece
                .Add(Shape::Bar({{-1.6f, tall, 0}, {-1.6f, tall + 2.8f, 0}}, {0.08f, 0.05f}, palette::Brass,
                                5))
                .Add(Shape::Plate({{0, 0}, {1.9f, -0.3f}, {1.5f, -0.6f}, {1.9f, -0.9f}, {0, -1.1f}}, 0.05f, 0,
                                  Red, Red)
                         .Moved({-1.55f, tall + 2.7f, 0}));
        ground.Put(piece, x, z, turn);
    };
    for (float side : {-1.0f, 1.0f}) {
        for (int i = 0; i < 12; ++i)
            arch(((float(i) + 0.5f) / 6 - 1) * half.x, side * half.y, side > 0 ? 180.0f : 0.0f);
        for (int i = 0; i < 10; ++i)
            arch(side * half.x, ((float(i) + 0.5f) / 5 - 1) * half.y, side > 0 ? -90.0f : 90.0f);
    }
}

// Four gates in the ring wall, which the clip "open" raises.
BoardPart Cages() {
    BoardPart part;
    part.IsOption = true;
    Model& model = part.Solid;
    model.Name = "cages";
    const vec2 places[] = {{-6, SizeY + 1.2f}, {6, SizeY + 1.2f}, {-6, -SizeY - 1.2f}, {6, -SizeY - 1.2f}};
    const Colour iron = Hex(0x5C6672);
    // The frames are placed in board coordinates and stay put. The gate is built around its own
    // origin, so one shape serves four parts that move separately.
    Shape frames, gate;
    for (int i = 0; i < 6; ++i)
        gate.Add(Shape::Bar({{-1.0f + 0.4f * float(i), -0.1f, 0}, {-1.0f + 0.4f * float(i), 1.75f, 0}},
                            {0.055f, 0.055f}, iron, 5));
    for (float y : {0.35f, 1.3f}) gate.Add(Shape::Box({0, y, 0}, {2.2f, 0.10f, 0.10f}, iron * 1.2f, 0));
    for (const vec2& at : places) {
        for (float x : {-1.35f, 1.35f})
            frames.Add(Shape::Box({at.x + x, 0.95f, at.y}, {0.5f, 2.1f, 0.6f}, Stone, 0.04f));
        frames.Add(Shape::Box({at.x, 2.1f, at.y}, {3.3f, 0.36f, 0.66f}, Stone * 1.1f, 0.04f));
        frames.Add(
            Shape::Box({at.x, 1.0f, at.y + (at.y > 0 ? 0.5f : -0.5f)}, {2.4f, 2.0f, 0.1f}, Hex(0x2E2A34), 0));
    }
    model.Add("Frames", -1, {0, 0, 0}, frames);
    int gates[4];
    for (int i = 0; i < 4; ++i)
        gates[i] = model.Add("Gate" + std::to_string(i), -1, {places[i].x, 0, places[i].y}, gate);
    model.Clips.push_back(Motion(model, "idle", 1, true, [](float, Pose&) {}));
    model.Clips.push_back(Motion(model, "open", 1.6f, false, [=](float t, Pose& pose) {
        for (int i = 0; i < 4; ++i) {
            // Each gate sticks and shakes before it opens.
            float own = glm::clamp(t * 1.3f - 0.08f * float(i), 0.0f, 1.0f);
            // The lift is added to the resting height. While `own` is below 0.35 the gate only
            // trembles, by up to 0.035; then it rises 1.62 until 0.9. Gate i lags by 0.08 * i, and
            // at t = 1 the fourth gets 1.3 - 0.24 = 1.06, clamped to 1, so it opens fully too.
            pose[size_t(gates[i])].At.y += 1.62f * glm::smoothstep(0.35f, 0.9f, own) +
                                           0.10f * std::sin(own * 60) * (own < 0.35f ? own : 0);
        }
    }));
    return part;
}
}  // namespace

Board MakeArena() {
    Board board = Outdoors("arena", SizeX, SizeY);
    board.Ambient = {0.70f, 0.76f, 0.78f};
    board.Fog = Hex(0xA8D0CE);
    board.FogNear = 42;
    board.FogFar = 84;
    board.Ambience = "music/ambience_water";
    board.Calls = {"applause"};
    board.Light.Dark = Hex(0x46687C);
    board.Light.Reach = 1.1f;
    board.Light.Strength = 0.72f;
    board.Light.SunShade = 0.3f;

    Ground ground(SizeX, SizeY);
    AddRows(ground);
    AddWall(ground);
    auto height = [&](float x, float z) {
        // Up to 1.2 the land carries the ring wall, then it drops below the lowest seats. From 17
        // outwards, behind the arches, it lies 0.1 under the water and climbs into hills only
        // after 26; the sine varies their height from 1.2 to 6.
        float away = ground.Away(x, z);
        return away < 1.2f ? -0.1f
               : away < 17
                   ? -3.4f
                   : Level - 0.1f +
                         glm::smoothstep(26.0f, 50.0f, away) * 6 * (0.6f + 0.4f * std::sin(x * 0.15f));
    };
    auto paint = [&](float x, float z) {
        float away = ground.Away(x, z);
        return away < 1.2f ? Damp
                           : Mix(Mix(Pool, Deep, 0.5f + 0.3f * std::sin(x * 0.4f + z * 0.3f)), Weed,
                                 glm::smoothstep(24.0f, 34.0f, away));
    };
    // The ring wall around the floor, with a few gaps.
    for (int i = 0; i < 46; ++i) {
        float side = i % 2 ? 1.0f : -1.0f;
        // Each `at` serves two opposite blocks. 0 to 12 run along x from -12 to 12, 13 to 21 along
        // z from -8 to 8; 22 would give 10, beyond SizeY, and is skipped.
        int at = i / 2;
        bool isEnd = at >= 13;
        float along = isEnd ? -SizeY + 1.0f + 2.0f * float(at - 13) : -SizeX - 1.0f + 2.0f * float(at);
        if ((isEnd && along > SizeY) || Chance(41, unsigned(i)) < 0.12f) continue;
        float tall = 0.55f + 0.35f * Chance(42, unsigned(i));
        Colour stone = Stone * (0.94f + 0.12f * Chance(43, unsigned(i)));
        Shape block = Shape::Box({0, tall / 2 - 0.7f, 0}, {1.96f, tall + 1.4f, 0.8f}, stone, 0.05f);
        if (i % 5 == 0)
            block.Add(
                Shape::Plate({{-0.55f, 0.25f}, {0.55f, 0.25f}, {0.55f, -0.75f}, {0, -1.0f}, {-0.55f, -0.75f}},
                             0.06f, 0, Red, palette::Brass)
                    .Moved({0, tall - 0.2f, 0.44f}));
        ground.Put(block, isEnd ? side * (SizeX + 0.75f) : along, isEnd ? along : side * (SizeY + 0.75f),
                   isEnd ? (side > 0 ? -90.0f : 90.0f) : (side > 0 ? 180.0f : 0.0f));
    }
    for (unsigned i = 0; i < 26; ++i) {
        // 26 steps of 0.2417 make 6.28, one full circle, so the props are spread evenly around the
        // floor.
        float turn = float(i) * 0.2417f + 0.1f, away = 3.0f + 9 * Chance(51, i),
              x = std::sin(turn) * (SizeX + away), z = std::cos(turn) * (SizeY + away);
        if (i % 3)
            ground.Put(props::Reeds(0.75f, i)
                           .Tinted([](vec3, Colour c) { return Mix(c, Weed, 0.5f); })
                           .Moved({0, Level - 0.5f, 0}),
                       x, z);
        else
            ground.Put(props::Column(2.0f, true, Stone, i).Moved({0, Level - 1.3f, 0}), x, z);
    }
    for (float side : {-1.0f, 1.0f})
        ground.Put(props::Statue(Stone).Scaled(vec3(1.3f)).Moved({0, -1.6f, 0}), side * 3.4f, SizeY + 3.9f,
                   180);

    // The stalls that sold refreshments float on the water.
    for (int i = 0; i < 6; ++i) {
        float side = i % 2 ? 1.0f : -1.0f, x = -7.5f + 3.0f * float(i);
        Shape stall = props::Stall(i % 3 ? Red : Hex(0x3F78A0)).Scaled(vec3(0.95f)).Moved({0, 0.12f, 0});
        stall.Add(Shape::Box({0, 0.02f, 0}, {2.7f, 0.22f, 2.1f}, Hex(0xA8784E), 0.02f));
        if (i % 3 == 2) stall = props::Barrel(0.9f).Turned(80, {0, 0, 1}).Moved({0.3f, 0.2f, 0});
        // The height rule returns the water level instead of the land below it. The six share one
        // option name, so a battle leaves them out together.
        ground.PutOption(
            "stalls", [](float, float) { return Level; }, stall, x, side * (SizeY + 3.0f),
            side > 0 ? 180.0f : 0.0f);
    }
    board.Moving.push_back(Cages());
    board.Moving.push_back(Drift({-SizeX - 14, -SizeY - 14}, {SizeX + 14, SizeY + 14}, {SizeX + 2, SizeY + 2},
                                 Level - 0.05f, 0.25f));
    board.Edges = ground.Edges(Paint);
    // This comes last, since Finish gathers what Put and PutOption have collected; props added
    // after it would not reach the board.
    ground.Finish(board.Solid, ground.Land(height, paint, 5), ground.Tiles(Paint, 0.040f, 0.60f, 17));
    return board;
}
