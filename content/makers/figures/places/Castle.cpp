/*
 * Builds the castle board: a chequered floor, a ring of walls and turrets around it, and three
 * named sets of scenery, "hall", "cellar" and "gate". Small builders make single pieces in local
 * coordinates, with the side that should face the floor towards positive z, and Around repeats
 * them along the four sides. MakeCastle sets light and fog, places the pieces through one Ground,
 * and finally has that Ground fill the board's Solid with land and tiles.
 */
#include "figures/places/Board.h"
#include "figures/places/Props.h"

#include <cmath>
#include <functional>

using glm::vec2;
using glm::vec3;

namespace {
constexpr int SizeX = 12, SizeY = 9;
const Colour Marble = Hex(0xE6D8BE), Pale = Hex(0xC2CCDA), Stone = Hex(0xE0D6CC), Dark = Hex(0xA49CA8),
             Slate = Hex(0x6478AC), Cloth = Hex(0x7A4A94), Gold = palette::Brass, Oak = Hex(0x8E5E3E);

Colour Paint(float x, float z) {
    // Tiles are 2 units wide, and the result is 0 or 1 in turn. Adding 40, an even number, keeps
    // the sum positive a little way off the board, where fmod would otherwise give -1.
    float tile = std::fmod(std::floor((x + SizeX) / 2) + std::floor((z + SizeY) / 2) + 40, 2.0f);
    return Mix(Marble, Pale, tile * 0.75f) * (1 + 0.02f * std::sin(x * 0.7f + z * 0.4f));
}

// Calls `put` for places along the four sides of the board, with the turn that faces the tiles.
void Around(float out, float step, const std::function<void(int number, float x, float z, float turn)>& put) {
    // The count is rounded down and the places are then spread evenly, so the real spacing is
    // never less than the step. With out 6.2 and step 4.2 the long side of 36.4 gets 8 places,
    // 4.55 apart. The number runs on from side to side, so a pattern based on it does not start
    // again at a corner.
    const vec2 half(SizeX + out, SizeY + out);
    int number = 0;
    for (float side : {1.0f, -1.0f}) {
        int count = int(2 * half.x / step);
        for (int i = 0; i < count; ++i)
            put(number++, ((float(i) + 0.5f) / float(count) * 2 - 1) * half.x, side * half.y,
                side > 0 ? 180.0f : 0.0f);
        count = int(2 * half.y / step);
        for (int i = 0; i < count; ++i)
            put(number++, side * half.x, ((float(i) + 0.5f) / float(count) * 2 - 1) * half.y,
                side > 0 ? -90.0f : 90.0f);
    }
}

Shape Turret(float radius, float tall) {
    // The tower starts at y -0.5 so that its foot is sunk into the ground. The roof needs a radius
    // above about 0.62, as its second ring, at 1.3 radii, must lie higher than its first, at 0.8.
    Shape tower = Shape::Loft({{{0, -0.5f, 0}, radius * 1.15f, radius * 1.15f, Dark},
                               {{0, 0.8f, 0}, radius, radius, Stone * 0.95f},
                               {{0, tall, 0}, radius * 0.94f, radius * 0.94f, Stone * 1.08f},
                               {{0, tall + 0.3f, 0}, radius * 1.18f, radius * 1.18f, Stone * 1.14f},
                               {{0, tall + 0.8f, 0}, radius * 1.18f, radius * 1.18f, Stone * 1.16f}},
                              10, 20);
    tower.Add(Shape::Loft({{{0, tall + 0.8f, 0}, radius * 1.3f, radius * 1.3f, Slate * 0.8f},
                           {{0, tall + radius * 1.3f, 0}, radius * 0.62f, radius * 0.62f, Slate},
                           {{0, tall + radius * 2.3f, 0}, 0, 0, Slate * 1.3f}},
                          10, 0));
    for (float turn = 0; turn < 360; turn += 90)
        tower.Add(Shape::Box({0, tall * 0.72f, radius * 0.93f}, {0.36f, 0.9f, 0.16f}, Hex(0x3A3E5A), 0)
                      .Turned(turn, {0, 1, 0}));
    // The pole starts 0.1 radii below the tip of the roof, which hides its lower end.
    return tower
        .Add(Shape::Bar({{0, tall + radius * 2.2f, 0}, {0, tall + radius * 2.2f + 1.3f, 0}}, {0.05f, 0.04f},
                        Gold, 4))
        .Add(Shape::Plate({{0, 0}, {1.2f, -0.25f}, {0, -0.6f}}, 0.04f, 0, Cloth, Cloth)
                 .Moved({0.04f, tall + radius * 2.2f + 1.3f, 0}));
}

Shape Banner(float tall) {
    // The cloth hangs down from the given height, and its lower end scales with it: a banner of
    // 3.2 has its point at about 0.77.
    Shape banner = Shape::Bar({{-0.62f, tall, 0}, {0.62f, tall, 0}}, {0.05f, 0.05f}, Gold, 5);
    banner.Add(Shape::Plate({{-0.52f, tall - 0.05f},
                             {0.52f, tall - 0.05f},
                             {0.52f, tall * 0.38f},
                             {0, tall * 0.24f},
                             {-0.52f, tall * 0.38f}},
                            0.05f, 0.03f, Cloth, Gold));
    // A quill on the banner.
    return banner.Add(
        Shape::Plate({{-0.05f, -0.5f}, {0.02f, -0.5f}, {0.24f, 0.3f}, {0.10f, 0.5f}, {-0.12f, 0.2f}}, 0.03f,
                     0, Hex(0xF6EED8), Hex(0xF6EED8))
            .Moved({0, tall * 0.70f, 0.03f}));
}

// One bay of the hall: a window, shelves or a banner.
Shape Bay(int number) {
    Shape bay = Shape::Box({0, 1.75f, -0.2f}, {3.05f, 3.5f, 0.3f}, Hex(0xE6DCCC), 0);
    // Each bay has a pillar on its left only, so a row of bays gets one pillar at each joint and
    // not two.
    bay.Add(Shape::Box({-1.5f, 1.8f, 0}, {0.36f, 3.6f, 0.44f}, Stone * 1.1f, 0.03f))
        .Add(Shape::Box({0, 3.55f, 0}, {3.1f, 0.2f, 0.5f}, Gold * 0.95f, 0));
    bay.Add(Shape::Box({0, 0.28f, 0}, {2.7f, 0.56f, 0.22f}, Oak, 0));
    if (number % 3 == 0)
        return bay
            .Add(Shape::Plate({{-0.62f, 0.95f}, {0.62f, 0.95f}, {0.62f, 2.5f}, {0, 3.2f}, {-0.62f, 2.5f}},
                              0.16f, 0, Hex(0xCFE6F2), Stone)
                     .Glowing())
            .Add(Shape::Box({0, 2.0f, 0.03f}, {0.07f, 2.2f, 0.16f}, Dark, 0))
            .Add(Shape::Box({0, 1.75f, 0.03f}, {1.3f, 0.07f, 0.16f}, Dark, 0));
    if (number % 3 == 1) return bay.Add(Banner(3.2f).Moved({0, 0, 0.1f}));
    // The seeds are the bay's number plus 5, 12 or 19. As bays with shelves have numbers that
    // leave 2 when divided by 3, no two shelves in the hall get the same seed.
    for (float y : {0.62f, 1.42f, 2.22f})
        bay.Add(Shape::Box({0, y, 0.12f}, {2.5f, 0.07f, 0.44f}, Oak, 0))
            .Add(props::Books(2.3f, 0.68f, unsigned(number) + unsigned(y * 9)).Moved({0, y + 0.04f, 0.12f}));
    return bay;
}

// A pile of rejected maps, tied up with string.
Shape Copies(unsigned seed) {
    Shape pile;
    float y = 0;
    for (int i = 0; i < 5; ++i) {
        // Seed, seed + 1 and seed + 2 drive thickness, shade and turn. Seeds of two piles should
        // therefore lie at least 3 apart, or they share some of these values.
        float thick = 0.16f + 0.14f * Chance(seed, unsigned(i));
        pile.Add(Shape::Box({0, y + thick / 2, 0}, {0.95f, thick, 0.70f},
                            Hex(0xEADDBE) * (0.84f + 0.2f * Chance(seed + 1, unsigned(i))), 0)
                     .Turned(40 * Chance(seed + 2, unsigned(i)), {0, 1, 0}));
        y += thick;
    }
    // The string is a thin box through the whole pile. It stands out 0.015 above and below, and is
    // longer than the 0.70 depth of the maps.
    return pile.Add(Shape::Box({0, y / 2, 0}, {0.06f, y + 0.03f, 0.84f}, Hex(0xA8483E), 0));
}

Shape Vault(int number) {
    const Colour rough = Hex(0xA8A0A0);
    Shape bay;
    // Odd rows are shifted by 0.3 against even ones, so the joints between the stones do not line
    // up.
    for (int row = 0; row < 4; ++row)
        for (int i = 0; i < 3; ++i)
            bay.Add(
                Shape::Box({-1.0f + float(i) + (row % 2 ? 0.2f : -0.1f), 0.37f + 0.74f * float(row), -0.2f},
                           {0.98f, 0.72f, 0.4f},
                           rough * (0.86f + 0.24f * Chance(unsigned(number), unsigned(row * 3 + i))), 0));
    bay.Add(Shape::Box({-1.5f, 1.6f, 0.1f}, {0.6f, 3.2f, 0.7f}, rough * 1.12f, 0.04f));
    // The remainder by 4 picks what stands before the wall: 0 a barrel on its side, 2 candles, and
    // odd numbers two piles of maps.
    if (number % 4 == 0) return bay.Add(props::Barrel(1.15f).Turned(90, {1, 0, 0}).Moved({0, 0.55f, 0.25f}));
    if (number % 4 == 2)
        return bay.Add(props::Candles(unsigned(number)).Scaled(vec3(1.6f)).Moved({0.1f, 0, 0.9f}));
    return bay.Add(Copies(unsigned(number)).Moved({-0.3f, 0, 0.8f}))
        .Add(Copies(unsigned(number) + 7).Scaled(vec3(0.8f)).Moved({0.75f, 0, 0.7f}));
}

void AddWalls(Ground& ground) {
    constexpr float out = 6.2f;
    // The pieces are 4.6 wide and stand at most 4.55 apart, so they overlap and leave no gap. The
    // banner hangs at 0.62, just before the wall's face at 0.55.
    Around(out, 4.2f, [&](int number, float x, float z, float turn) {
        Shape wall = Shape::Box({0, 2.4f, 0}, {4.6f, 5.4f, 1.1f},
                                Stone * (0.97f + 0.06f * Chance(2, unsigned(number))), 0);
        for (float at : {-1.6f, 0.0f, 1.6f})
            wall.Add(Shape::Box({at, 5.45f, 0.25f}, {0.9f, 0.75f, 0.5f}, Stone * 1.12f, 0));
        if (number % 2) wall.Add(Banner(4.4f).Moved({0, 0.2f, 0.62f}));
        ground.Put(wall, x, z, turn);
    });
    // The turrets stand where the lines of the walls meet, and cover the corners.
    for (float side : {-1.0f, 1.0f})
        for (float end : {-1.0f, 1.0f})
            ground.Put(Turret(2.3f, 4.0f), side * (SizeX + out), end * (SizeY + out));
    // The towers of the keep rise behind the wall.
    ground.Put(Turret(3.6f, 10), -6, SizeY + 19);
    ground.Put(Turret(2.6f, 12), 3.5f, SizeY + 22);
    ground.Put(Turret(3.0f, 9), SizeX + 20, 4);
    ground.Put(Turret(2.8f, 9), -SizeX - 19, -5);
}
}  // namespace

Board MakeCastle() {
    Board board = Outdoors("castle", SizeX, SizeY);
    board.Ambient = {0.70f, 0.70f, 0.80f};
    board.Fog = Hex(0xC4C4DC);
    board.FogNear = 44;
    board.FogFar = 88;
    board.Ambience = "music/ambience_hall";
    board.Light.Dark = Hex(0x585478);
    board.Light.Reach = 1.2f;
    board.Light.Strength = 0.74f;
    board.Light.SunShade = 0.3f;

    Ground ground(SizeX, SizeY);
    auto height = [&](float x, float z) {
        // The land is level at -0.06 up to 8.5 away, which carries the walls at 6.2. It then drops
        // to -0.96 by 12, and from 26 outwards it rises into hills.
        float away = ground.Away(x, z);
        return -0.06f - 0.9f * glm::smoothstep(8.5f, 12.0f, away) +
               glm::smoothstep(26.0f, 52.0f, away) * 6 * (0.7f + 0.3f * std::sin(x * 0.2f + z * 0.1f));
    };
    auto paint = [&](float x, float z) {
        float away = ground.Away(x, z), wave = std::sin(x * 0.4f + std::sin(z * 0.5f)) * std::cos(z * 0.33f);
        Colour yard = Mix(Hex(0xC0B4A8), Hex(0xAAA29E), 0.5f + 0.5f * wave);
        // Lawns behind the walls of the hall, and a path from the middle of each side.
        Colour lawn = Mix(Hex(0x98B47C), Hex(0x7E9E6C), 0.5f + 0.5f * wave);
        // This is 0 within 2.4 of either axis, which keeps a strip 4.8 wide free of lawn on each
        // side. At x 0, z 14 the yard shows, at x 6, z 14 the lawn. From 7 to 9 away the lawn
        // takes over the strips too.
        float path = std::min(std::abs(x), std::abs(z)) > 2.4f ? 1.0f : 0.0f;
        return Mix(yard, lawn,
                   std::max(path * glm::smoothstep(2.4f, 3.2f, away), glm::smoothstep(7.0f, 9.0f, away)));
    };
    AddWalls(ground);
    // A gilded kerb around the floor.
    Around(0.32f, 2.0f, [&](int number, float x, float z, float turn) {
        ground.Put(
            Shape::Box({0, 0.0f, 0}, {2.04f, 0.16f, 0.46f}, number % 2 ? Gold * 0.90f : Gold * 0.80f, 0.02f),
            x, z, turn);
    });
    // Pieces placed by this call belong to a named set, while those given to ground.Put have no
    // name.
    const auto option = ground.OptionsOn(-0.05f);
    Around(2.5f, 3.1f, [&](int number, float x, float z, float turn) {
        // Both sets use the same places and numbers, so a bay of the hall and one of the cellar
        // stand on the same spot.
        option("hall", Bay(number), x, z, turn);
        option("cellar", Vault(number), x, z, turn);
    });
    // Floorboards run along the walls of the hall.
    Around(1.45f, 2.2f, [&](int number, float x, float z, float turn) {
        // The boards reach from 0.55 to 2.35 beyond the floor, starting at the outer edge of the
        // kerb. They are wider than their spacing, so they overlap sideways.
        option("hall",
               Shape::Box({0, 0.02f, 0}, {2.5f, 0.08f, 1.8f}, Oak * (0.98f + 0.08f * float(number % 2)), 0),
               x, z, turn);
    });
    // Adding 9 makes the seed positive before the conversion, as a negative float has no defined
    // unsigned value: -7.5 becomes 1.
    for (float side : {-1.0f, 1.0f})
        for (float x : {-7.5f, 0.0f, 7.5f})
            option("hall", props::Candles(unsigned(x + 9)).Scaled(vec3(1.7f)), x, side * (SizeY + 1.2f));

    // The yard: a gate with two statues, and rows of trees and bushes.
    Shape gate = Turret(1.4f, 3.2f).Moved({0, 0, -3.4f}).Add(Turret(1.4f, 3.2f).Moved({0, 0, 3.4f}));
    gate.Add(Shape::Box({0, 3.7f, 0}, {1.9f, 1.5f, 4.4f}, Stone * 1.05f, 0.04f));
    for (int i = 0; i < 7; ++i)
        gate.Add(Shape::Box({0, 2.1f, -1.56f + 0.52f * float(i)}, {0.12f, 4.2f, 0.12f}, Hex(0x4E5464), 0));
    for (int i = 0; i < 4; ++i)
        gate.Add(Shape::Box({0, 0.6f + 0.95f * float(i), 0}, {0.12f, 0.12f, 3.6f}, Hex(0x4E5464), 0));
    option("gate", gate, SizeX + 5.9f, 0);
    for (float z : {-2.1f, 2.1f})
        option("gate", props::Statue(Stone * 1.05f).Scaled(vec3(0.9f)), SizeX + 2.4f, z, -90);
    for (float side : {-1.0f, 1.0f})
        for (unsigned i = 0; i < 5; ++i) {
            // Places run from -10 to 10 in steps of 5. Trees take -5 and 5 and stand further back
            // than the bushes.
            float x = -10 + 5 * float(i);
            if (i % 2)
                option("gate",
                       props::Tree(2.5f, i, Hex(0x7AA860))
                           .Add(Shape::Box({0, 0.14f, 0}, {1.3f, 0.4f, 1.3f}, Stone, 0.04f)),
                       x, side * (SizeY + 3.4f));
            else
                option("gate",
                       props::Bush(0.55f, i, Hex(0x6E9E5A))
                           .Moved({0, 0.1f, 0})
                           .Add(Shape::Box({0, 0.12f, 0}, {1.5f, 0.3f, 0.9f}, Stone, 0.04f)),
                       x, side * (SizeY + 2.2f));
        }
    for (float side : {-1.0f, 1.0f})
        for (unsigned i = 0; i < 4; ++i) {
            // Plants stand at 3.6, 5.3, 7.0 and 8.7 to both sides, which leaves the middle free
            // for the path and the gate.
            float z = side * (3.6f + 1.7f * float(i));
            option("gate",
                   i % 2 ? props::Flowers(0.5f, i, Hex(0xE88A9A)).Scaled(vec3(1.5f))
                         : props::Bush(0.5f, i, Hex(0x6E9E5A)),
                   -SizeX - 3.8f, z);
            if (i < 3)
                option("gate", props::Flowers(0.5f, i + 7, Hex(0xF4E4A0)).Scaled(vec3(1.5f)), SizeX + 3.9f,
                       z + side);
        }
    option("gate", props::Desk(3), SizeX + 2.2f, 5.6f, -90);
    option("gate", props::Notice(), -SizeX - 2.0f, 3.0f, 90);
    option("gate", props::Luggage(3), -SizeX - 2.2f, -3.6f, 30);
    board.Edges = ground.Edges(paint);
    // This comes after all pieces are placed. Paint colours the tiles and the local paint the
    // land; the latter refers to ground, so it must not be kept after this function returns.
    ground.Finish(board.Solid, ground.Land(height, paint, 5), ground.Tiles(Paint, 0.040f, 0.60f, 15));
    return board;
}
