/*
 * Makes the board of a tower gallery above a night sea, with a great lamp behind the tiles.
 * MakeTower sets the light and fog, then fills one Ground: the lamp, the tower with its parapet,
 * the loose things, the rocks and the ships are put in first, and Finish joins them with land and
 * tiles into the board's solid model. The corner lights stay apart as a moving part, since they
 * exist in five states. The sizes, the lamp's place and the sea level are shared constants, so a
 * change to one moves many pieces.
 */
#include "figures/places/Board.h"
#include "figures/places/Motion.h"
#include "figures/places/Props.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace {
// Counted in tiles of 2 units, so each number is also half the floor's extent, and x runs from -12
// to 12. Tile (5, 8) spans x from -2 to 0, which gives the lamp its x of -1.
constexpr int SizeX = 12, SizeY = 9;
// The lamp stands behind the tile (5, 8).
constexpr float LampX = -1, LampZ = SizeY + 4.9f;
constexpr float Sea = -9;
const Colour Cream = Hex(0xF2E6CC), Rose = Hex(0xF2CEB0), Stone = Hex(0xA8A4B4), Soot = Hex(0x4A4450),
             Brass = palette::Brass;

// The floor has white and red rings, like the tower itself.
Colour Paint(float x, float z) {
    // The larger of the two shares makes the rings follow the rectangle of the floor: it is 0 in
    // the middle and 1 at every edge, whatever the sizes. The factor 14.5 gives a little over two
    // waves from middle to edge.
    float ring = std::sin(std::max(std::abs(x) / SizeX, std::abs(z) / SizeY) * 14.5f);
    Colour floor = Mix(Cream, Rose, glm::smoothstep(-0.25f, 0.25f, ring));
    // Soot on the floor before the lamp.
    float soot = std::exp(-glm::length(vec2((x - LampX) * 0.7f, z - LampZ + 2)) * 0.30f);
    // Soot is strongest 2 units before the lamp, beyond the tiles, and covers at most 0.55. At
    // (-1, 9), on the edge of the floor, the distance is 2.9, soot is about 0.42 and its share in
    // the mix about 0.23.
    return Mix(floor, Hex(0xC8B4AA), 0.55f * soot);
}

// The lamp, with openings that look like eyes and a mouth.
Shape Lamp() {
    // The lamp is built around the origin with its face towards negative z. It stands at positive
    // z, so the face looks over the board without a turn.
    Shape lamp = Shape::Loft({{{0, 0, 0}, 2.5f, 2.5f, Stone * 0.8f},
                              {{0, 0.5f, 0}, 2.35f, 2.35f, Stone},
                              {{0, 0.7f, 0}, 2.0f, 2.0f, Stone * 1.1f}},
                             12, 20);
    // The half step puts the ribs at 18, 54 and so on up to 342 degrees. None stands at 180, where
    // it would cross the middle of the face.
    for (int i = 0; i < 10; ++i) {
        float turn = 36 * (float(i) + 0.5f);
        lamp.Add(Shape::Bar({{0, 0.6f, 1.75f}, {0, 1.8f, 1.95f}, {0, 3.2f, 1.70f}, {0, 3.9f, 1.0f}},
                            {0.13f, 0.11f, 0.11f, 0.10f}, Brass * 0.85f, 5, 20)
                     .Turned(turn, {0, 1, 0}));
    }
    for (float y : {1.25f, 2.45f})
        lamp.Add(Shape::Loft({{{0, y, 0}, 1.96f, 1.96f, Brass * 0.7f},
                              {{0, y + 0.08f, 0}, 2.06f, 2.06f, Brass},
                              {{0, y + 0.16f, 0}, 1.96f, 1.96f, Brass * 1.1f}},
                             12, 20));
    lamp.Add(Shape::Loft({{{0, 3.75f, 0}, 1.55f, 1.55f, Brass * 0.7f},
                          {{0, 4.0f, 0}, 1.40f, 1.40f, Brass},
                          {{0, 4.6f, 0}, 0.55f, 0.55f, Brass * 1.1f},
                          {{0, 5.1f, 0}, 0, 0, Brass * 1.3f}},
                         12, 0));
    // The ball of fire reaches from 0.25 to 3.75. Its tint goes from pale yellow at 0.6 to orange
    // at 3.6, with an even mix at 2.1.
    lamp.Add(Shape::Ball({0, 2.0f, 0}, {1.55f, 1.75f, 1.55f}, Hex(0xFFB048), 10, 7, 0)
                 .Tinted([](vec3 p, Colour) {
                     return Mix(Hex(0xFFF2B8), Hex(0xF08030), glm::clamp((p.y - 0.6f) / 3.0f, 0.0f, 1.0f));
                 })
                 .Faceted(0.06f, 4)
                 .Glowing());
    // One eye shape serves for both: the one at positive x is mirrored before it is moved, so that
    // they slant in opposite ways.
    for (float x : {-0.62f, 0.62f})
        lamp.Add(Shape::Plate({{-0.34f, 0}, {0, 0.30f}, {0.34f, 0.16f}, {0.10f, -0.12f}}, 0.05f, 0,
                              Hex(0x5A2418), Hex(0x5A2418))
                     .Scaled({x > 0 ? -1.0f : 1.0f, 1, 1})
                     .Moved({x, 2.55f, -1.52f}));
    // The mouth lies at z = -1.60, just outside the ball's radius of 1.55; further in, the fire
    // would cover it.
    return lamp.Add(Shape::Plate({{-0.8f, 0.12f},
                                  {-0.4f, -0.06f},
                                  {0, 0.04f},
                                  {0.4f, -0.06f},
                                  {0.8f, 0.12f},
                                  {0.45f, -0.34f},
                                  {0, -0.42f},
                                  {-0.45f, -0.34f}},
                                 0.05f, 0, Hex(0x5A2418), Hex(0x5A2418))
                        .Moved({0, 1.72f, -1.60f}));
}

// Four lights around the gallery. A battle says how many have gone out.
BoardPart Lights() {
    // Builds the whole model for a given number of lights gone out. They go out in the order of
    // the corners, and the names keep the corner's number: with two gone, Beacon2 and Beacon3 are
    // left.
    auto lit = [](const std::string& name, int gone) {
        Model lights;
        lights.Name = name;
        const vec2 corners[] = {{-SizeX - 1.3f, SizeY + 1.3f},
                                {SizeX + 1.3f, SizeY + 1.3f},
                                {SizeX + 1.3f, -SizeY - 1.3f},
                                {-SizeX - 1.3f, -SizeY - 1.3f}};
        Shape baskets;
        for (int i = 0; i < 4; ++i) {
            vec3 at(corners[i].x, 0, corners[i].y);
            // The third ring steps inwards at the height of the second and the last drops to 1.78,
            // which makes a rim around a sunken bed. The bed glows orange or is sooty, depending
            // on whether this light has gone out.
            baskets.Add(Shape::Loft({{{0, 1.55f, 0}, 0.24f, 0.24f, Soot},
                                     {{0, 1.85f, 0}, 0.52f, 0.52f, Soot * 1.3f},
                                     {{0, 1.85f, 0}, 0.42f, 0.42f, i < gone ? Soot * 0.7f : Hex(0xE8602A)},
                                     {{0, 1.78f, 0}, 0, 0, i < gone ? Soot * 0.6f : Hex(0xFFB040)}},
                                    8, 0)
                            .Moved(at));
            if (i < gone) continue;
            int fire = lights.Add("Beacon" + std::to_string(i), -1, at + vec3(0, 1.80f, 0));
            lights.Parts[size_t(fire)].Rest.Size = vec3(1.15f);
        }
        lights.Add("Baskets", -1, {0, 0, 0}, baskets);
        if (gone > 0) lights.Add("Night", -1, {0, 0.06f, 0});
        return lights;
    };
    BoardPart part;
    part.Solid = lit("lights", 0);
    // The entry at index 0 has one light gone, and the one at index 3 has all four gone. The state
    // with none gone is in Solid.
    for (int gone = 1; gone <= 4; ++gone) part.Later.push_back(lit("lights_" + std::to_string(gone), gone));
    return part;
}

// The gallery, and the tower under it down to the sea.
void AddTower(Ground& ground) {
    const float wide = SizeX + 3.1f, deep = SizeY + 3.1f;
    // Two rings only 0.1 apart, at -4.4 and -4.5, make the red stop sharply instead of fading. The
    // foot goes 1 below the sea, deeper than the waves dip, so its end stays hidden.
    Shape tower = Shape::Loft({{{0, -0.14f, 0}, wide, deep, Hex(0xD8CCBC), 1},
                               {{0, -0.7f, 0}, wide + 0.25f, deep + 0.25f, Hex(0xE8DCCC), 1},
                               {{0, -1.3f, 0}, wide - 0.6f, deep - 0.6f, Hex(0xC8B8B0), 1},
                               {{0, -4.4f, 0}, wide - 0.2f, deep - 0.2f, Hex(0xB85A50), 1},
                               {{0, -4.5f, 0}, wide - 0.2f, deep - 0.2f, Hex(0xE0D4C8), 1},
                               {{0, Sea - 1, 0}, wide + 0.4f, deep + 0.4f, Hex(0xA8A0A8), 1}},
                              24, 20);
    ground.Put(tower, 0, 0);
    ground.Put(Shape::Loft({{{0, -0.02f, 0}, 4.3f, 4.3f, Hex(0xD8CCBC)},
                            {{0, -0.9f, 0}, 4.5f, 4.5f, Hex(0xE8DCCC)},
                            {{0, Sea - 1, 0}, 4.9f, 4.9f, Hex(0x9A94A4)}},
                           16, 20),
               LampX, LampZ);
    // Flagstones around the tiles, and a parapet that is just high enough to lean on.
    for (int i = -1; i <= SizeX; ++i)
        for (int j = -1; j <= SizeY; ++j) {
            // The loops run one tile past the floor on every side, and only that outer ring gets
            // flagstones.
            if (i >= 0 && i < SizeX && j >= 0 && j < SizeY) continue;
            vec2 low(2.0f * float(i) - SizeX, 2.0f * float(j) - SizeY);
            // Adding 99 keeps the key positive: i = -1 and j = -1 give 67. As j has 11 values,
            // fewer than 31, no two flagstones share a key.
            Colour flag = Stone * (0.70f + 0.10f * Chance(3, unsigned(i * 31 + j + 99)));
            ground.Put(Ground::Slab(
                           low, low + 2.0f, -0.06f, 2, 0.015f, [=](float, float) { return flag; }, 0.9f),
                       0, 0);
        }
    // Sets blocks from one end to the other, both included, and spreads the remainder between
    // them. A long wall of 29 units gives a count of 22, so 23 blocks stand about 1.32 apart. A
    // wall must be at least 1.30 long, or the count is zero and the division fails.
    auto wall = [&](vec2 from, vec2 to) {
        int count = int(glm::length(to - from) / 1.30f);
        for (int i = 0; i <= count; ++i) {
            vec2 at = glm::mix(from, to, float(i) / float(count));
            // Leaves the parapet open where the lamp stands. On the back wall, 2.4 before the
            // lamp's middle, this drops the blocks from about x = -4.4 to 2.4.
            if (glm::distance(at, vec2(LampX, LampZ)) < 4.2f) continue;
            float tall = i % 2 ? 0.55f : 0.95f;
            ground.Put(Shape::Box({0, tall / 2 - 0.1f, 0}, {1.30f, tall, 0.55f},
                                  Hex(0xD4C8C0) * (0.92f + 0.12f * Chance(5, unsigned(i))), 0.04f),
                       at.x, at.y, from.x == to.x ? 90.0f : 0.0f);
        }
    };
    const float x = SizeX + 2.5f, z = SizeY + 2.5f;
    wall({-x, -z}, {x, -z});
    wall({-x, z}, {x, z});
    wall({-x, -z}, {-x, z});
    wall({x, -z}, {x, z});
    // These posts carry the baskets from Lights, so both must use the same offset of 1.3 from the
    // floor. A post ends at 1.6, just inside the basket that begins at 1.55.
    for (float side : {-1.0f, 1.0f})
        for (float end : {-1.0f, 1.0f})
            ground.Put(
                Shape::Bar({{0, 0, 0}, {0, 0.2f, 0}, {0, 1.6f, 0}}, {0.34f, 0.13f, 0.10f}, Soot * 1.2f, 7, 0),
                side * (SizeX + 1.3f), end * (SizeY + 1.3f));
}

// Coal for the lamp, and other things on the gallery.
void AddCoal(Ground& ground) {
    for (unsigned i = 0; i < 6; ++i) {
        // Odd numbers go to the right and even ones to the left, each pair 1.1 further out. The
        // first pair lands at -5.9 and 3.9, clear of the lamp's round base with its radius of 4.3.
        float x = LampX + (i % 2 ? 1.0f : -1.0f) * (4.9f + 1.1f * float(i / 2));
        ground.Put(i < 4 ? props::Boulders(0.55f, 4, i, Hex(0x3E3A46), Hex(0x565060)) : props::Sacks(i), x,
                   SizeY + 1.25f, float(i) * 50, 0.95f);
    }
    ground.Put(
        Shape::Box({0, 0.10f, 0}, {1.9f, 0.2f, 1.7f}, Soot, 0.02f)
            .Add(Shape::Box({0, 0.22f, 0}, {1.5f, 0.06f, 1.3f}, Hex(0x1E1C26), 0))
            .Add(Shape::Box({0, 0.74f, -0.8f}, {1.6f, 1.3f, 0.08f}, Hex(0x8E5E3E), 0).Turned(-14, {1, 0, 0})),
        6.0f, -SizeY - 1.3f);
    ground.Put(props::Barrel(0.85f), -6.2f, -SizeY - 1.2f);
    ground.Put(props::Barrel(0.85f), -7.1f, -SizeY - 1.3f, 30);
    ground.Put(props::Crate(0.8f, Hex(0x9A6A44)), -SizeX - 1.2f, 3.1f, 12);
    ground.Put(props::Books(1.0f, 0.45f, 3).Turned(90, {0, 1, 0}), -SizeX - 1.3f, -3.2f);
    ground.Put(props::Urn(0.9f, Hex(0x8A5A4A)), SizeX + 1.2f, -3.6f);
    ground.Put(props::Urn(0.8f, Hex(0x4E7A80)), SizeX + 1.3f, -2.7f);
    // A telescope.
    ground.Put(Shape::Bar({{0, 1.1f, 0.55f}, {0, 1.35f, -0.7f}}, {0.14f, 0.09f}, Brass, 7, 30)
                   .Add(Shape::Bar({{0, 0, 0}, {0, 1.2f, 0}}, {0.09f, 0.05f}, Soot, 5)),
               SizeX + 1.4f, 3.0f, -90);
}
}  // namespace

Board MakeTower() {
    Board board = Outdoors("tower", SizeX, SizeY);
    board.Ambient = {0.68f, 0.69f, 0.82f};
    board.AmbientIntensity = 0.64f;
    board.Fog = Hex(0x34466A);
    board.FogNear = 44;
    board.FogFar = 88;
    board.Ambience = "music/ambience_wind";
    board.HasStorms = true;
    board.Light.Dark = Hex(0x3A3A60);
    board.Light.Reach = 1.3f;
    board.Light.Strength = 0.8f;
    board.Light.SunShade = 0.3f;
    board.Light.Tone = {0.94f, 0.92f, 0.96f};
    board.Light.Lamps.push_back({{LampX, 2.6f, SizeY + 2.0f}, Colour(0.75f, 0.42f, 0.12f), 11});

    Ground ground(SizeX, SizeY);
    // Cliffs around the foot, then the sea.
    auto height = [&](float x, float z) {
        // Negative products are cut to 0, so cliffs rise only in patches with open water between
        // them.
        float away = ground.Away(x, z), cliff = std::max(std::sin(x * 0.21f + 1) * std::cos(z * 0.24f), 0.0f);
        return Sea + 2.6f * cliff * (1 - glm::smoothstep(9.0f, 16.0f, away)) +
               0.12f * std::sin(x * 0.6f + z * 0.4f);
    };
    auto paint = [&](float x, float z) {
        float up = height(x, z) - Sea,
              wave = std::sin(x * 0.33f + std::sin(z * 0.4f) * 2) * std::cos(z * 0.37f);
        Colour sea = Mix(Hex(0x3E5E8C), Hex(0x6A8EB4), 0.5f + 0.5f * wave);
        // The reflection of the moon on the water.
        sea = Mix(sea, Hex(0xC8D8EC),
                  0.6f * std::exp(-std::pow((x - z * 0.7f) / 5.0f, 2.0f)) *
                      glm::smoothstep(0.0f, 0.6f, wave + 0.4f));
        // Rock colour starts 0.25 above the sea. The swell rises only 0.12, so open water never
        // takes it.
        return Mix(sea, Hex(0x6E6E84), glm::smoothstep(0.25f, 0.8f, up));
    };
    ground.Put(Lamp(), LampX, LampZ);
    AddTower(ground);
    AddCoal(ground);
    for (unsigned i = 0; i < 26; ++i) {
        // 26 steps of 0.2417 radians make one full circle. The rocks lie 6.5 to 18.5 beyond the
        // floor's half sizes.
        float turn = float(i) * 0.2417f, away = 6.5f + 12 * Chance(11, i),
              x = std::sin(turn) * (SizeX + away), z = std::cos(turn) * (SizeY + away);
        ground.PutOn(height, props::Rock(1.2f + 1.6f * Chance(12, i), i, Hex(0x74748C), Hex(0x8A94A8)), x, z);
    }
    // Ships on the sea.
    const vec2 ships[] = {{-21, 19}, {17, 24}, {27, -8}, {-28, -10}, {8, -25}};
    for (const vec2& at : ships) {
        // Only the hull is scaled; mast, lantern and sail are added afterwards and keep the sizes
        // written here.
        Shape ship = props::Rowboat().Scaled(vec3(1.9f));
        ship.Add(Shape::Bar({{0, 0.4f, 0}, {0, 4.2f, 0}}, {0.08f, 0.05f}, Hex(0x6A4A38), 5))
            .Add(Shape::Ball({0, 4.3f, 0}, vec3(0.22f), Hex(0xFFD890), 6, 4, 0).Glowing());
        ship.Add(
            Shape::Plate({{0.1f, 1.3f}, {1.9f, 1.5f}, {0.1f, 4.0f}}, 0.05f, 0, Hex(0xD8D4E0), Hex(0xD8D4E0))
                .Turned(90, {0, 1, 0}));
        ground.Put(ship.Moved({0, Sea, 0}), at.x, at.y, at.x * 9);
    }
    board.Moving.push_back(Lights());
    board.Edges = ground.Edges(Paint);
    // Finish comes after all the Put calls. The tiles use the same Paint as the board's edges, so
    // the colours meet.
    ground.Finish(board.Solid, ground.Land(height, paint, 5), ground.Tiles(Paint, 0.042f, 0.58f, 11));
    return board;
}
