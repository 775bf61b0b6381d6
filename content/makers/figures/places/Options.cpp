/*
 * Builds larger scenes, from a tent to an auction stage, by starting with a main shape and adding
 * details around it. The logs of the fire and the blocks of the ruin are made at their distance
 * along z and then turned about the y axis into a circle. Props such as Flame, Rock, Sack and
 * Candles are made at the origin and then moved into the scene. The ground is at height 0.
 */
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace props {

Shape Tent(Colour cloth) {
    Shape tent;
    // The second pass mirrors the first in x. The cloth goes down in three rows, and the middle of
    // a row lies lower or further in than its ends, so the cloth sags between the poles.
    for (float side : {1.0f, -1.0f})
        tent.Add(Shape::Cloth(
            {{{side * 0.06f, 1.72f, 1.2f}, {side * 0.05f, 1.62f, 0}, {side * 0.06f, 1.72f, -1.2f}},
             {{side * 0.62f, 0.86f, 1.2f}, {side * 0.50f, 0.80f, 0}, {side * 0.62f, 0.86f, -1.2f}},
             {{side * 1.15f, 0, 1.3f}, {side * 1.10f, 0, 0}, {side * 1.15f, 0, -1.3f}}},
            0.04f, [=](float, float down) { return cloth * (1.1f - 0.28f * down); }, 0));
    tent.Add(Shape::Plate({{-0.62f, 0.86f}, {0, 1.70f}, {0.62f, 0.86f}, {1.1f, 0}, {-1.1f, 0}}, 0.03f, 0,
                          cloth * 0.8f, cloth * 0.8f)
                 .Moved({0, 0, -1.15f}));
    for (float z : {1.2f, -1.2f})
        tent.Add(Shape::Bar({{0, 0, z}, {0, 1.95f, z}}, {0.05f, 0.04f}, Hex(0x6E4A34), 5));
    // A rope starts at 1.8 * 0.35 = 0.63, just outside the cloth's middle row at 0.62 and at the
    // same height of 0.86.
    for (float x : {1.8f, -1.8f})
        for (float z : {1.2f, -1.2f})
            tent.Add(
                Shape::Bar({{x * 0.35f, 0.86f, z}, {x, 0, z * 1.1f}}, {0.014f, 0.014f}, Hex(0xD8C8A4), 3));
    return tent.Add(Shape::Box({0, 0.06f, 0.2f}, {0.7f, 0.10f, 1.7f}, Hex(0x8A4A3E), 0));
}

Shape Campfire() {
    Shape fire = Flame(0.75f, 4).Moved({0, 0.1f, 0});
    for (int i = 0; i < 5; ++i)
        fire.Add(Shape::Bar({{0, 0.08f, 0.48f}, {0, 0.28f, -0.10f}}, {0.08f, 0.06f}, Hex(0x4A342A), 5, 0)
                     .Turned(float(i) * 72, {0, 1, 0}));
    // Nine stones at steps of 0.698 radians, or 40 degrees, close the circle. The index is the
    // seed, so the stones differ, and moss in the stone's own colour does not show.
    for (unsigned i = 0; i < 9; ++i)
        fire.Add(Rock(0.13f, i, Hex(0x8A8A90), Hex(0x8A8A90))
                     .Moved({std::sin(float(i) * 0.698f) * 0.68f, 0, std::cos(float(i) * 0.698f) * 0.68f}));
    for (float turn : {40.0f, 160.0f})
        fire.Add(
            Shape::Bar({{-0.55f, 0.16f, 1.35f}, {0.55f, 0.16f, 1.35f}}, {0.17f, 0.16f}, Hex(0x7A5640), 6, 0)
                .Turned(turn, {0, 1, 0}));
    return fire;
}

Shape Garland(float length, unsigned seed) {
    Shape garland;
    const Colour lights[] = {Hex(0xFFD070), Hex(0xFF9A6A), Hex(0xFFE9A0), Hex(0xF08AA0)};
    // One lantern for each full unit of length: 3.5 gives three. Below 1 the loop does not run, so
    // nothing is divided by zero and the garland is empty.
    int lanterns = int(length);
    auto line = [&](float share) {
        // A parabola: the ends, at share 0 and 1, hang at 2.6, and the middle at 2.6 - 0.55 =
        // 2.05.
        return vec3((share - 0.5f) * length, 2.6f - 0.55f * (1 - std::pow(share * 2 - 1, 2.0f)), 0);
    };
    for (int i = 0; i < lanterns; ++i) {
        garland.Add(Shape::Bar({line(float(i) / float(lanterns)), line(float(i + 1) / float(lanterns))},
                               {0.014f, 0.014f}, palette::Ink, 3));
        vec3 at = line((float(i) + 0.5f) / float(lanterns)) - vec3(0, 0.16f, 0);
        garland.Add(
            Shape::Ball(at, {0.13f, 0.15f, 0.13f}, lights[(unsigned(i) + seed) % 4], 6, 4, 0).Glowing());
    }
    return garland;
}

Shape Barricade(unsigned seed) {
    Shape wall;
    Colour wood = Hex(0x8A5A3E);
    for (int i = 0; i < 6; ++i) {
        float x = -1.5f + 0.6f * float(i), lean = 0.3f * (Chance(seed, unsigned(i)) - 0.5f);
        // The last radius is almost 0 and sharpens the stake, whose tip points towards negative z.
        // The sacks and the crate stand on the other side.
        wall.Add(Shape::Bar({{x, 0, 0.35f}, {x + lean, 0.95f, -0.45f}, {x + lean * 1.2f, 1.18f, -0.66f}},
                            {0.085f, 0.075f, 0.004f}, wood * (0.9f + 0.2f * Chance(seed, unsigned(i) + 9)), 5,
                            0));
    }
    for (float y : {0.30f, 0.66f})
        wall.Add(Shape::Bar({{-1.8f, y, 0.10f - y * 0.4f}, {1.8f, y + 0.05f, 0.10f - y * 0.4f}},
                            {0.065f, 0.065f}, wood * 0.8f, 5, 0));
    return wall.Add(Sack(0.9f, seed).Moved({-0.9f, 0, 0.75f}))
        .Add(Sack(0.9f, seed + 3).Moved({-0.2f, 0, 0.80f}))
        .Add(Crate(0.7f, wood).Turned(15, {0, 1, 0}).Moved({0.8f, 0, 0.85f}));
}

Shape Ruin(Colour stone, unsigned seed) {
    Shape ruin;
    // Courses of a round tower that has fallen on one side.
    for (int row = 0; row < 7; ++row)
        for (int i = 0; i < 12; ++i) {
            // Odd rows are shifted by half a block, 15 degrees, so the joints do not line up. The
            // wall is highest at 0 degrees, where standing is 6.6, and lowest at 180, where it is
            // 0.2.
            float turn = (float(i) + 0.5f * float(row % 2)) * 30,
                  standing = 3.4f + 3.2f * std::cos(glm::radians(turn));
            // The draw makes the edge ragged. At 90 degrees standing is 3.4, so rows 0 to 3 stay,
            // and row 4 stays only with a draw above 0.6.
            if (float(row) > standing + Chance(seed, unsigned(row * 12 + i))) continue;
            ruin.Add(Shape::Box({0, 0.2f + 0.38f * float(row), 1.7f}, {0.92f, 0.375f, 0.42f},
                                stone * (0.82f + 0.26f * Chance(seed + 1, unsigned(row * 12 + i))), 0)
                         .Turned(turn, {0, 1, 0}));
        }
    return ruin.Add(Boulders(0.9f, 5, seed, stone, stone).Moved({0, 0, -2.5f}))
        .Add(Bush(0.6f, seed, Hex(0x6E9A4A)).Moved({1.2f, 0, -1.6f}));
}

Shape Hoard(unsigned seed) {
    Colour gold = palette::Brass;
    Shape heap = Shape::Loft({{{0, 0, 0}, 0.50f, 0.46f, gold * 0.75f},
                              {{0, 0.14f, 0}, 0.36f, 0.33f, gold},
                              {{0, 0.27f, 0}, 0, 0, gold * 1.2f}},
                             9, 0)
                     .Rough(0.02f, seed)
                     .Faceted(0.25f, seed);
    heap.Add(Urn(0.55f, seed % 4 ? Hex(0x8A5A4A) : Hex(0x4E7A80))
                 .Turned(70, {0, 0, 1})
                 .Moved({0.42f, 0.16f, 0.10f}));
    Shape gem = Shape::Loft({{{0, 0, 0}, 0, 0, palette::Rose},
                             {{0, 0.07f, 0}, 0.06f, 0.06f, palette::Rose * 1.2f},
                             {{0, 0.10f, 0}, 0.035f, 0.035f, Colour(1, 0.8f, 0.85f)}},
                            6, 0)
                    .Glowing();
    // The heap is about 0.21 high at this place, so the gem's lower point at 0.20 is just covered.
    return heap.Add(gem.Moved({-0.12f, 0.20f, 0.12f}));
}

Shape Names(Colour stone, unsigned seed) {
    Shape wall;
    // Slabs 1.68 wide in steps of 1.7 leave thin joints. Their height grows both ways from 1.25,
    // so the foot is at -0.05 or lower.
    for (int i = 0; i < 5; ++i)
        wall.Add(Shape::Box({-3.4f + 1.7f * float(i), 1.25f, 0},
                            {1.68f, 2.6f + 0.3f * Chance(seed, unsigned(i)), 0.5f},
                            stone * (0.95f + 0.1f * Chance(seed + 1, unsigned(i))), 0.05f));
    // Names that prisoners have scratched into the wall.
    for (unsigned row = 0; row < 6; ++row)
        for (float x = -3.9f; x < 3.6f;) {
            // The second term stays below 38, since x is less than 3.6, and so never reaches the
            // 40 of the next row. Each name thus has its own draws.
            unsigned key = row * 40 + unsigned((x + 4) * 5);
            float wide = 0.25f + 0.55f * Chance(seed + 2, key);
            wall.Add(Shape::Box({x + wide / 2, 2.2f - 0.32f * float(row), 0.26f},
                                {wide, 0.07f + 0.05f * Chance(seed + 3, key), 0.03f}, Hex(0xF4F0E0), 0));
            // This step must stay positive, or the row would never end.
            x += wide + 0.22f;
        }
    for (int i = 0; i < 5; ++i)
        wall.Add(Shape::Bar({{-2.6f + 1.3f * float(i), 0.05f, 0.7f}, {-2.2f + 1.3f * float(i), 0.05f, 0.8f}},
                            {0.022f, 0.03f}, Hex(0xC8D0D8), 4))
            .Add(Shape::Ball({-2.12f + 1.3f * float(i), 0.06f, 0.82f}, {0.11f, 0.04f, 0.08f}, Hex(0xD8E0E8),
                             6, 3, 0));
    return wall.Add(Candles(seed).Scaled(vec3(1.4f)).Moved({-4.2f, 0, 0.9f}))
        .Add(Candles(seed + 1).Scaled(vec3(1.4f)).Moved({4.2f, 0, 0.9f}));
}

Shape Auction() {
    const Colour wood = Hex(0xA8744C), paper = palette::Parchment;
    Shape stage = Shape::Box({0, 0.22f, 0}, {5.0f, 0.44f, 2.4f}, wood, 0.03f);
    for (float x : {-2.3f, 2.3f})
        stage.Add(Shape::Bar({{x, 0.4f, -1.0f}, {x, 2.7f, -1.0f}}, {0.07f, 0.06f}, wood * 0.7f, 5));
    for (int i = 0; i < 8; ++i)
        stage.Add(Shape::Box({-2.0f + 0.575f * float(i), 2.45f, -1.0f},
                             {0.56f, 0.5f + 0.12f * float(i % 2), 0.05f},
                             i % 2 ? Hex(0xEFE2C8) : Hex(0xB8483E), 0));
    // The lot on sale: a large map, rolled up and tied with string.
    Shape roll = Shape::Loft({{{0, -1.5f, 0}, 0.42f, 0.42f, paper * 0.9f},
                              {{0, 1.5f, 0}, 0.42f, 0.42f, paper},
                              {{0, 1.5f, 0}, 0.12f, 0.12f, paper * 0.6f}},
                             10, 20);
    // The bands have a radius of 0.45 over the roll's 0.42, so they show. They are added before
    // the turn, which lays them down together with the roll.
    for (float y : {-0.8f, 0.8f})
        roll.Add(Shape::Loft({{{0, y - 0.05f, 0}, 0.45f, 0.45f, Hex(0xA8483E)},
                              {{0, y + 0.05f, 0}, 0.45f, 0.45f, Hex(0xA8483E)}},
                             10, 20));
    stage.Add(roll.Turned(90, {0, 0, 1}).Moved({-0.7f, 0.95f, 0}));
    // These blocks reach up to 0.62 and the roll down to 0.53, so the roll lies a little way into
    // its supports.
    for (float x : {-1.6f, 0.2f}) stage.Add(Shape::Box({x, 0.52f, 0}, {0.16f, 0.2f, 0.9f}, wood * 0.7f, 0));
    // The desk ends at 1.475, and the thick crosspiece, with a radius of 0.08 at height 1.55,
    // rests on it.
    stage.Add(Shape::Box({1.7f, 0.95f, 0.3f}, {0.8f, 1.05f, 0.5f}, wood * 0.85f, 0.02f))
        .Add(Shape::Bar({{1.5f, 1.55f, 0.3f}, {1.9f, 1.55f, 0.3f}}, {0.03f, 0.03f}, Hex(0xD8BC88), 4))
        .Add(Shape::Bar({{1.9f, 1.55f, 0.18f}, {1.9f, 1.55f, 0.42f}}, {0.08f, 0.08f}, wood * 0.7f, 6));
    for (float x : {-1.9f, -0.65f, 0.65f, 1.9f})
        stage.Add(Chair(Hex(0xB07C4C)).Turned(180, {0, 1, 0}).Moved({x, 0, 2.4f}));
    return stage;
}

}  // namespace props
