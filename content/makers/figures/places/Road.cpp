/*
 * Builds the road board: a meadow with an earth road along x, a brook, wheat, woods and a toll
 * gate, and a camp and a ruin as options. One curve for the road and one for the brook steer the
 * colours, the height of the land and the rules for where things may stand. The helpers add their
 * scenery to one shared Ground, and the places they avoid must match what other helpers and
 * MakeRoad put there. MakeRoad calls them in turn, then adds the options and the gate and finishes
 * the ground.
 */
#include "figures/places/Board.h"
#include "figures/places/Motion.h"
#include "figures/places/Props.h"

#include <cmath>

namespace {
// Both the count of tiles and half the extent in units, as a tile is 2 wide. They must stay even,
// because AddSmallThings expects the corners of tiles at even coordinates.
constexpr int SizeX = 12, SizeY = 10;
const Colour Meadow = Hex(0x98B25A), DeepMeadow = Hex(0x74984E), Dry = Hex(0xC6BC6A), Earth = Hex(0xFACC84),
             Rut = Hex(0xE2AE6C), Stone = Hex(0xA9A79C);

// The z of the middle of the road at x. Callers measure their distance from it along z, which is
// close to the true distance because the slope of the curve stays below 0.28.
float RoadAt(float x) { return 1.1f * std::sin(x * 0.13f + 0.4f) + 0.35f * std::sin(x * 0.37f); }

// A brook runs north of the road.
float BrookAt(float x) { return 20.5f + 1.6f * std::sin(x * 0.14f + 2) + 0.5f * std::sin(x * 0.4f); }

Colour Paint(float x, float z) {
    float off = std::abs(z - RoadAt(x));
    Colour grass = Mix(Mix(DeepMeadow, Meadow, 0.55f + 0.45f * Wave(x, z, 0.23f)), Dry,
                       0.30f * std::max(Wave(x, z, 0.11f), 0.0f));
    // Two ruts in the earth, one on each side of the middle of the road.
    float rut = std::exp(-std::pow((off - 0.95f) / 0.32f, 2.0f));
    // The rut is 1 at 0.95 from the middle and below 0.001 at the middle itself, so the strip
    // between the wheels keeps the plain earth colour.
    Colour road = Mix(Earth, Rut, rut);
    // 0 on the road, 1 on the land. The Wave shifts the place of the fade and so makes the verge
    // ragged.
    float edge = glm::smoothstep(2.15f, 2.95f, off + 0.35f * Wave(x, z, 1.3f));
    // Bare bank within about 2.2 of the middle of the brook, full grass from about 3.6.
    Colour bank = Mix(Hex(0xC8B284), grass,
                      glm::smoothstep(2.2f, 3.6f, std::abs(z - BrookAt(x)) + 0.4f * Wave(x, z, 0.8f)));
    return Mix(road, bank, edge);
}
// The toll gate, whose bar goes up.
BoardPart Gate() {
    const Colour red = Hex(0xC0503C), white = Hex(0xF4EAD4), wood = Hex(0x8A5A3E);
    BoardPart part;
    part.IsOption = true;
    Model& model = part.Solid;
    model.Name = "gate";
    // The posts stand 2.5 to either side of the origin, which MakeRoad sets on the middle of the
    // road.
    Shape post = Shape::Box({0, 0.75f, 2.5f}, {0.42f, 1.6f, 0.42f}, wood, 0.03f);
    post.Add(Shape::Box({0, 0.70f, -2.5f}, {0.30f, 1.5f, 0.30f}, wood, 0.03f))
        .Add(Shape::Box({0, 1.42f, -2.5f}, {0.44f, 0.10f, 0.5f}, wood * 0.8f, 0));
    // The guard's hut.
    Shape hut = Shape::Box({0, 1.0f, -0.5f}, {1.3f, 2.0f, 0.12f}, wood, 0);
    // Strips 0.4 high, stacked from 0 to 2.0 where the roof begins, red at the bottom.
    for (int i = 0; i < 5; ++i)
        for (float x : {-0.62f, 0.62f})
            hut.Add(Shape::Box({x, 0.2f + 0.4f * float(i), 0}, {0.12f, 0.40f, 1.1f}, i % 2 ? white : red, 0));
    hut.Add(Shape::Loft(
        {{{0, 2.0f, 0}, 0.95f, 0.85f, red * 0.8f, 1}, {{0, 2.55f, 0}, 0.06f, 0.06f, red * 1.1f, 1}}, 4, 0));
    post.Add(hut.Turned(90, {0, 1, 0}).Moved({-0.3f, 0, 3.9f}))
        .Add(props::Notice().Scaled(glm::vec3(0.8f)).Turned(90, {0, 1, 0}).Moved({0.3f, 0, -3.9f}));
    // Posts and bar are separate pieces, because the clip must turn the bar alone.
    model.Add("Posts", -1, {0, 0, 0}, post);
    // Built with its pivot at the origin: nine pieces of 0.60 reach 5.4 towards -z, with a weight
    // on the other side. From the pivot at z = 2.5 the tip comes to -2.9, past the post at -2.5.
    Shape arm;
    for (int i = 0; i < 9; ++i)
        arm.Add(Shape::Bar({{0, 0, -0.60f * float(i)}, {0, 0, -0.60f * float(i + 1)}}, {0.09f, 0.09f},
                           i % 2 ? white : red, 6));
    arm.Add(Shape::Box({0, 0, 0.55f}, {0.42f, 0.42f, 0.7f}, Hex(0x6A6E78), 0.04f));
    // The number that Add returns is the bar's index in the pose, which the clip below uses.
    const int bar = model.Add("Bar", -1, {0.02f, 1.35f, 2.5f}, arm);
    model.Clips.push_back(Motion(model, "idle", 1, true, [](float, Pose&) {}));
    // The bar rises from t = 0.1 to 0.7 and then shakes. The shake shrinks with 1 - t: at 0.7 it
    // is at most 0.04 * 0.3 * 3 = 0.036, about 2.6 degrees, and at 1 it is gone, so the bar ends
    // at 72 degrees. A positive turn about x lifts the end at -z, where the arm points.
    model.Clips.push_back(Motion(model, "up", 1.8f, false, [=](float t, Pose& pose) {
        float up = glm::smoothstep(0.1f, 0.7f, t) +
                   0.04f * std::sin(t * 24) * glm::smoothstep(0.65f, 0.7f, t) * (1 - t) * 3;
        pose[size_t(bar)].Turn = glm::angleAxis(glm::radians(72 * up), glm::vec3(1, 0, 0));
    }));
    return part;
}

// Near the tiles the land is flat at -0.05, just under them. Hills need room from the tiles, from
// the road (flat within 2.5 of its middle, full at 7) and from the brook; the factors multiply, so
// one that is 0 removes the hills. The last term digs the brook's bed, down to -0.95. Past 26 the
// land climbs by up to 4 more, except along the road and the brook.
float Height(const Ground& ground, float x, float z) {
    float away = ground.Away(x, z), off = std::abs(z - RoadAt(x));
    float hills = (0.5f + 0.5f * Wave(x, z, 0.12f)) * 2.3f + 0.4f * Wave(x, z, 0.31f);
    float bank = glm::smoothstep(2.5f, 7.0f, off);
    float brook = glm::smoothstep(1.2f, 4.5f, std::abs(z - BrookAt(x)));
    return -0.05f +
           (glm::smoothstep(2.0f, 16.0f, away) * hills * bank +
            glm::smoothstep(26.0f, 50.0f, away) * 4 * bank) *
               brook -
           0.9f * (1 - brook);
}

// Stands a prop on the land by handing Height to PutOn, so that callers give only x and z.
void Put(Ground& ground, const Shape& prop, float x, float z, float turn = 0, float size = 1) {
    ground.PutOn([&](float px, float pz) { return Height(ground, px, pz); }, prop, x, z, turn, size);
}

Shape Tiles() {
    Shape tiles;
    for (int y = 0; y < SizeY; ++y)
        for (int x = 0; x < SizeX; ++x) {
            // The lower corner of the tile: column 0 covers x from -12 to -10, column 11 from 10
            // to 12.
            float left = 2.0f * x - SizeX, low = 2.0f * y - SizeY;
            // A chessboard of lighter and darker tiles with a slight shift by chance, from 0.95 *
            // 0.985 = 0.936 to 1.05 * 1.015 = 1.066. The factors 31 here and 17 below are larger
            // than the counts added to them, so no two tiles share a key.
            float light = ((x + y) % 2 ? 1.05f : 0.95f) * (0.985f + 0.03f * Chance(3, unsigned(y * 31 + x)));
            tiles.Add(Ground::Slab(
                {left, low}, {left + 2, low + 2}, -0.012f * Chance(8, unsigned(x * 17 + y)), 3, 0.042f,
                [&](float px, float pz) { return Paint(px, pz) * (light * Ground::Pillow(px, pz)); }, 0.56f));
        }
    return tiles;
}

// Pebbles, flowers and grass: on the land around the tiles, and at corners of tiles, never in their middle.
void AddSmallThings(Ground& ground) {
    for (unsigned i = 0; i < 150; ++i) {
        float x = (Chance(11, i) * 2 - 1) * (SizeX + 9), z = (Chance(12, i) * 2 - 1) * (SizeY + 9),
              off = std::abs(z - RoadAt(x));
        bool inside = ground.Away(x, z) < 0.2f;
        if (inside) {
            // Moves the thing to the nearest corner of a tile.
            x = std::round(x / 2) * 2 + (Chance(13, i) - 0.5f) * 0.7f;
            // For example, z = 3.4 gives round(1.7) * 2 = 4, then moves by up to 0.35 either way.
            z = std::round(z / 2) * 2 + (Chance(14, i) - 0.5f) * 0.7f;
            // The place has moved, so the distance is taken again; it decides below between a
            // stone for the road and a plant for the meadow.
            off = std::abs(z - RoadAt(x));
        }
        // Height gives -0.05 under the tiles, which would sink things there, so they stand at 0
        // instead.
        float y = inside ? 0 : Height(ground, x, z);
        Shape thing;
        if (off < 2.3f)
            thing = props::Rock(0.07f + 0.07f * Chance(15, i), i, Stone, Stone * 1.05f);
        else if (i % 5 == 0)
            thing = props::Flowers(0.22f, i, i % 2 ? Hex(0xF2E6CF) : Hex(0xE88A5A));
        else
            thing = props::Grass(0.20f + 0.12f * Chance(16, i), i, Paint(x, z) * 0.98f);
        ground.Grow(thing.Moved({x, y, z}));
    }
}

// The water: a light middle, foam where it meets the bank.
Shape Brook() {
    std::vector<std::vector<glm::vec3>> water;
    // The step of 2.5 is exact in a float, so x reaches 60 exactly and the last row is made.
    for (float x = -60; x <= 60; x += 2.5f) {
        float z = BrookAt(x);
        water.push_back({{x, -0.42f, z - 2.6f},
                         {x, -0.40f, z - 1.3f},
                         {x, -0.40f, z},
                         {x, -0.40f, z + 1.3f},
                         {x, -0.42f, z + 2.6f}});
    }
    // The exact comparisons need points at 0, 0.5 and 1 across, which rows of five evenly counted
    // points give. With an even number of points none would fall on 0.5 and the light middle would
    // be lost.
    Shape brook = Shape::Cloth(
                      water, 0.02f,
                      [](float across, float) {
                          return across == 0.5f               ? Hex(0x7CC4D8)
                                 : across == 0 || across == 1 ? Hex(0xD8F0F0)
                                                              : Hex(0x4E9CC0);
                      },
                      0)
                      .Faceted(0.05f, 3);
    return brook;
}

// Wheat stands in rows south of the road.
void AddFields(Ground& ground) {
    for (unsigned row = 0; row < 9; ++row)
        for (unsigned i = 0; i < 20; ++i) {
            // The wheat covers x from 2.2 to about 17.2 and z from -14.3 to -21.1. AddWoods and
            // AddUndergrowth keep trees and bushes out of it by their own limits, so change them
            // together.
            float x = 2.2f + 0.78f * float(i) + 0.2f * Chance(row, i), z = -SizeY - 4.3f - 0.85f * float(row);
            Put(ground, props::Grass(0.85f, row * 20 + i, Hex(0xDDB04E)), x, z);
        }
    for (float x : {2.4f, 7.4f, 12.4f}) Put(ground, props::Fence(5.0f, unsigned(x)), x + 2.0f, -SizeY - 3.5f);
    // Grass and stones along the brook.
    for (unsigned i = 0; i < 60; ++i) {
        // Even i goes to the side nearer the tiles, odd i to the far side. Stones come when i % 4
        // is 0, so they all lie on the nearer side.
        float x = (Chance(81, i) * 2 - 1) * 30,
              z = BrookAt(x) + (i % 2 ? 2.5f : -2.5f) + 0.5f * Chance(82, i);
        ground.Put(i % 4 ? props::Grass(0.55f, i, Hex(0x86A050)) : props::Rock(0.35f, i, Stone, Stone * 1.1f),
                   x, z);
    }
}

// Whether a place is kept free for the camp and the ruin, which are options.
bool IsTaken(float x, float z) {
    // The camp gets x from -12.7 to -0.3 and the ruin from 1.8 to 12.2, up to z = 18.5. An option
    // that moves in MakeRoad must stay inside, or trees may stand in it.
    return z > SizeY && z < SizeY + 8.5f && (std::abs(x + 6.5f) < 6.2f || std::abs(x - 7.0f) < 5.2f);
}

// Woods thicken with the distance; nothing tall stands near the tiles.
void AddWoods(Ground& ground) {
    const Colour greens[] = {Hex(0x7FAE4A), Hex(0x5E9A4C), Hex(0xA8B04E), Hex(0xD08F4A)};
    unsigned planted = 0;
    // Stops at 112 plants. The limit on tries ends the loop even when few places pass.
    for (unsigned i = 0; i < 1500 && planted < 112; ++i) {
        float x = (Chance(21, i) * 2 - 1) * 44, z = (Chance(22, i) * 2 - 1) * 42, away = ground.Away(x, z),
              off = std::abs(z - RoadAt(x));
        bool wheat = x > 0 && x < 18 && z < -SizeY - 2 && z > -SizeY - 12;
        // The chance to pass grows with the distance: about 0.46 at 2.6 from the tiles, certain
        // from 15.6 on. The last test leaves glades where a broad Wave is low.
        if (IsTaken(x, z) || away < 2.6f || off < 4.2f || wheat || std::abs(z - BrookAt(x)) < 4 ||
            Chance(23, i) > 0.35f + away / 24 || Wave(x, z, 0.16f) < -0.35f)
            continue;
        // Caps the height by the distance, so at 4 away it is at most 3.8; pines then grow by
        // another quarter.
        float tall = std::min(2.2f + 2.6f * Chance(24, i), away * 0.95f);
        ++planted;
        if (away < 3.4f)
            Put(ground, props::Bush(0.6f + 0.3f * Chance(25, i), i, greens[i % 2]), x, z);
        else if (Wave(x, z, 0.09f) > 0.1f)
            Put(ground, props::Pine(tall * 1.25f, i, Hex(0x4E8458)), x, z);
        else
            Put(ground, props::Tree(tall, i, greens[Chance(26, i) > 0.88f ? 3 : i % 3]), x, z);
    }
}

// Low things close to the tiles.
void AddUndergrowth(Ground& ground) {
    const Colour greens[] = {Hex(0x7FAE4A), Hex(0x5E9A4C), Hex(0xA8B04E), Hex(0xD08F4A)};
    for (unsigned i = 0; i < 70; ++i) {
        // The places form an oval ring, which cuts across the corners of the tiles: an eighth of a
        // turn at the smallest reach gives about 9.5 and 8.1. The test for Away below drops those.
        float turn = Chance(91, i) * 6.2832f, x = std::sin(turn) * (SizeX + 1.4f + 4 * Chance(92, i)),
              z = std::cos(turn) * (SizeY + 1.4f + 4 * Chance(93, i));
        if (IsTaken(x, z) || ground.Away(x, z) < 1.2f || std::abs(z - RoadAt(x)) < 3.4f ||
            (x > 1 && z < -SizeY - 2.8f))
            continue;
        if (i % 4 == 0)
            Put(ground, props::Bush(0.42f + 0.3f * Chance(94, i), i, greens[i % 3]), x, z);
        else if (i % 4 == 1)
            Put(ground, props::Flowers(0.30f, i, i % 3 ? Hex(0xF6E8C0) : Hex(0xD8689A)), x, z, 0, 1.3f);
        else
            Put(ground, props::Grass(0.45f, i, Mix(Meadow, Dry, Chance(95, i))), x, z);
    }
    for (unsigned i = 0; i < 9; ++i) {
        // The nine angles go from 0.3 to 5.9, less than a full turn of 6.28, so the heaps don't
        // overlap in angle.
        float turn = i * 0.7f + 0.3f, x = std::sin(turn) * (SizeX + 3.4f),
              z = std::cos(turn) * (SizeY + 3.0f);
        if (!IsTaken(x, z) && std::abs(z - RoadAt(x)) > 4 && ground.Away(x, z) > 1.5f)
            Put(ground, props::Boulders(0.9f, 3, i, Stone, Mix(Stone, Meadow, 0.6f)), x, z);
    }
}
}  // namespace

Board MakeRoad() {
    Board board = Outdoors("road", SizeX, SizeY);
    board.Ambient = {0.62f, 0.68f, 0.80f};
    board.Fog = Hex(0xB9D3DC);
    board.FogNear = 44;
    board.FogFar = 96;
    board.Ambience = "music/ambience_day";
    board.Light.Dark = Hex(0x4E5A80);
    board.Light.Reach = 1.1f;
    board.Light.Strength = 0.75f;
    board.Light.SunShade = 0.42f;

    Ground ground(SizeX, SizeY);
    auto height = [&](float x, float z) { return Height(ground, x, z); };
    const Shape tiles = Tiles();
    AddSmallThings(ground);
    ground.Put(Brook(), 0, 0);
    AddFields(ground);
    AddWoods(ground);
    AddUndergrowth(ground);
    // Fences keep the fields from the road; a cart has stopped.
    for (float x : {-20.5f, -16.0f, 16.5f, 21.0f}) {
        // Adding 50 or 80 keeps the number positive, since turning a negative float into an
        // unsigned is undefined. It also gives the eight fences different seeds.
        Put(ground, props::Fence(4.4f, unsigned(x + 50)), x, RoadAt(x) + 3.7f, -4);
        Put(ground, props::Fence(4.4f, unsigned(x + 80)), x, RoadAt(x) - 3.7f, -4);
    }
    Put(ground, props::Signpost(), -14.2f, RoadAt(-14.2f) + 2.9f, 20);
    Put(ground, props::Milestone(), 14.0f, RoadAt(14) - 2.8f, 10);
    Put(ground, props::Cart(), 18.2f, RoadAt(18) + 0.5f, 82);
    for (float x : {-7.4f, -3.8f})
        Put(ground, props::Haystack(0.85f), x, -SizeY - 4.4f - std::abs(x) * 0.2f, x * 30);
    // Options get the height function here, so tents and ruin stand on the uneven land.
    const auto option = ground.OptionsOn(height);
    option("camp", props::Tent(Hex(0xC8A878)), -8.5f, SizeY + 4.4f, 160);
    option("camp", props::Tent(Hex(0xA8584A)), -4.4f, SizeY + 5.0f, 195);
    option("camp", props::Campfire(), -6.4f, SizeY + 2.4f);
    option("camp", props::Crate(0.7f, Hex(0x9A6A44)), -2.3f, SizeY + 3.4f, 20);
    option("camp", props::Barrel(0.9f), -10.9f, SizeY + 3.0f);
    option("ruin", props::Ruin(Stone, 4), 8.0f, SizeY + 5.0f, 200);
    option("ruin", props::Column(1.6f, true, Stone, 4), 4.2f, SizeY + 3.4f);
    board.Moving.push_back(Gate());
    // The gate stands 1.5 beyond the tiles at the left. Its z comes from the curve, about -0.74,
    // so the posts straddle the road even if the curve changes.
    board.Moving.back().At = {-SizeX - 1.5f, -0.05f, RoadAt(-SizeX - 1.5f)};
    board.Edges = ground.Edges(Paint);
    ground.Finish(board.Solid, ground.Land(height, Paint, 5), tiles);
    return board;
}
