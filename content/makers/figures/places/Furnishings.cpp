/*
 * Builds furniture, a boat and other set pieces for the boards, each returned as one Shape put
 * together from coloured boxes, bars, balls and lofts. The functions keep no state between calls,
 * share a small palette, and take their variation from Chance where they have a seed. A piece
 * stands around the origin with the ground at y = 0, so that a caller can scale it, turn it and
 * then move it into place. Some ends reach a little below zero to sink into the ground. Where
 * parts are turned and moved here, the turn comes first, since it pivots about the origin.
 */
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace props {
namespace {
const Colour Oak = Hex(0xB07C4C), DarkOak = Hex(0x6A4832), Linen = Hex(0xF0E4CC), Clay = Hex(0xC07A50),
             Rope = Hex(0xD8BC88), Iron = Hex(0x5C6672), Bronze = Hex(0xD8A048);

// The rings run up the outside, step inward from 0.14 to 0.112 to leave a rim, and close at radius
// 0 in the middle of the soup. The bowl is therefore filled, not hollow.
Shape Bowl(vec3 at, Colour clay, Colour soup) {
    return Shape::Loft({{at, 0.07f, 0.07f, clay * 0.7f},
                        {at + vec3(0, 0.09f, 0), 0.14f, 0.14f, clay},
                        {at + vec3(0, 0.092f, 0), 0.112f, 0.112f, soup},
                        {at + vec3(0, 0.10f, 0), 0, 0, soup * 1.1f}},
                       6, 0);
}
}  // namespace

// The length runs along x and has to be more than 0.7, since the beam between the two trestles is
// `length - 0.7` long. For 3.6 the trestles stand at x = -1.45 and 1.45 with a beam of 2.9.
Shape Table(float length, unsigned seed) {
    Shape table;
    for (int i = 0; i < 3; ++i)
        table.Add(Shape::Box({0, 0.80f, -0.34f + 0.34f * float(i)}, {length, 0.08f, 0.32f},
                             Oak * (0.94f + 0.14f * Chance(seed, unsigned(i))), 0.012f));
    for (float x : {-length / 2 + 0.35f, length / 2 - 0.35f}) {
        // The legs spread toward the floor, from z = 0.17 at the top to 0.408 at the foot. Their
        // tops at 0.78 end inside the boards, which fill 0.76 to 0.84, so no gap shows.
        for (float z : {-0.34f, 0.34f})
            table.Add(Shape::Bar({{x, 0, z * 1.2f}, {x, 0.78f, z * 0.5f}}, {0.055f, 0.055f}, DarkOak, 4, 0));
        table.Add(Shape::Box({x, 0.40f, 0}, {0.08f, 0.09f, 0.62f}, DarkOak, 0));
    }
    table.Add(Shape::Box({0, 0.40f, 0}, {length - 0.7f, 0.07f, 0.09f}, DarkOak * 1.1f, 0));
    // A cloth that hangs over both ends of the table, with bowls, bread and a jug.
    table.Add(Shape::Box({0, 0.85f, 0}, {length + 0.04f, 0.02f, 0.40f}, Linen, 0));
    // The hanging ends sit at the edges of the cloth and reach from its middle height, 0.85, down
    // to 0.59.
    for (float x : {-length / 2 - 0.02f, length / 2 + 0.02f})
        table.Add(Shape::Box({x, 0.72f, 0}, {0.025f, 0.26f, 0.40f}, Linen * 0.92f, 0));
    // One pair of bowls for each full 0.8 of length, and at least one pair on a short table. A
    // length of 3.6 gives 4.5, cut to 4, with pairs centred at x = -1.35, -0.45, 0.45 and 1.35
    // before the small random shift.
    int places = std::max(int(length / 0.8f), 1);
    for (int i = 0; i < places; ++i) {
        float x = length * ((float(i) + 0.5f) / float(places) - 0.5f);
        // At z = 0.33 the bowls stand on bare wood, beside the cloth that ends at 0.20, so their
        // base is just above the boards' top of 0.84.
        for (float z : {-0.33f, 0.33f})
            table.Add(Bowl({x + 0.1f * (Chance(seed + 3, unsigned(i)) - 0.5f), 0.845f, z},
                           i % 2 ? Clay : Hex(0x5E8AA8), Hex(0xE8A040)));
        if (i % 2 == 0)
            table.Add(Shape::Ball({x + 0.24f, 0.92f, 0.02f}, {0.17f, 0.10f, 0.11f}, Hex(0xD89A54), 6, 3, 20));
    }
    return table.Add(Shape::Loft({{{-0.12f, 0.86f, 0}, 0.09f, 0.09f, Clay * 0.8f},
                                  {{-0.12f, 1.02f, 0}, 0.13f, 0.13f, Clay},
                                  {{-0.12f, 1.16f, 0}, 0.06f, 0.06f, Clay * 1.1f},
                                  {{-0.12f, 1.22f, 0}, 0.09f, 0.09f, Clay * 1.2f}},
                                 7, 0));
}

// The back is at -z, so an unturned chair faces +z; callers rely on this to turn it toward a
// table.
Shape Chair(Colour wood) {
    Shape chair = Shape::Box({0, 0.50f, 0.02f}, {0.58f, 0.08f, 0.56f}, wood * 1.06f, 0.02f);
    for (float x : {-0.24f, 0.24f}) {
        chair.Add(
            Shape::Bar({{x * 1.08f, 0, 0.25f}, {x, 0.48f, 0.23f}}, {0.042f, 0.040f}, wood * 0.85f, 4, 0));
        // The rear legs run on past the seat and lean back to become the posts of the backrest.
        chair.Add(Shape::Bar({{x * 1.08f, 0, -0.28f}, {x, 0.50f, -0.24f}, {x, 1.18f, -0.36f}},
                             {0.042f, 0.042f, 0.036f}, wood * 0.9f, 4, 0));
    }
    // The slats follow the lean of the posts: each is 0.19 higher and 0.032 farther back than the
    // last. The posts go back 0.12 over a rise of 0.68, which is about 0.034 for the same step.
    // The top slat is the broad one.
    for (int i = 0; i < 3; ++i)
        chair.Add(Shape::Box({0, 0.72f + 0.19f * float(i), -0.285f - 0.032f * float(i)},
                             {0.50f, i == 2 ? 0.15f : 0.08f, 0.045f}, wood * (1.0f + 0.07f * float(i)),
                             0.012f));
    return chair.Add(Shape::Box({0, 0.24f, 0.24f}, {0.46f, 0.045f, 0.04f}, wood * 0.8f, 0));
}

Shape BarnDoor() {
    Shape door;
    const Colour red = Hex(0xB4513C);
    // The two leaves of a barn door, set up as a wall and propped up from behind.
    for (float x : {-0.92f, 0.92f}) {
        // Planks 0.33 wide at steps of 0.34 leave thin dark gaps. The 20 keeps the seed positive,
        // as a negative float must not be converted to unsigned: the leaves get 11 and 28.
        for (int i = 0; i < 5; ++i)
            door.Add(Shape::Box({x - 0.68f + 0.34f * float(i), 1.10f, 0}, {0.33f, 2.10f, 0.10f},
                                red * (0.90f + 0.18f * Chance(unsigned(x * 9 + 20), unsigned(i))), 0));
        for (float y : {0.26f, 1.94f})
            door.Add(Shape::Box({x, y, 0}, {1.74f, 0.20f, 0.20f}, Linen * 0.94f, 0.012f));
        // The brace is turned while it is still centred on the origin and only then moved to its
        // leaf. At 45 degrees a length of 2.12 spans about 1.5 in height, from 0.35 to 1.85, which
        // fits between the rails. The sign of the angle mirrors the two leaves.
        door.Add(Shape::Box({0, 0, 0}, {2.12f, 0.17f, 0.17f}, Linen * 0.90f, 0)
                     .Turned(x > 0 ? 45.0f : -45.0f, {0, 0, 1})
                     .Moved({x, 1.10f, 0}));
        door.Add(Shape::Bar({{x, 1.5f, 0.05f}, {x, 0, 0.75f}}, {0.06f, 0.07f}, DarkOak, 4, 0));
    }
    return door;
}

// An open frame, so that the bell and the units behind it are seen from above.
Shape Bell() {
    Shape bell;
    for (float x : {-0.70f, 0.70f}) {
        bell.Add(Shape::Box({x, 1.02f, 0}, {0.13f, 2.04f, 0.13f}, DarkOak * 1.25f, 0.015f));
        bell.Add(Shape::Ball({x, 2.16f, 0}, vec3(0.10f), Bronze * 1.1f, 8, 5, 30));
        bell.Add(Shape::Box({x, 0.06f, 0}, {0.16f, 0.12f, 1.10f}, DarkOak, 0.015f));
        for (float z : {-0.46f, 0.46f})
            bell.Add(Shape::Bar({{x, 0.08f, z}, {x, 0.85f, 0}}, {0.05f, 0.045f}, DarkOak * 1.1f, 4, 0));
    }
    bell.Add(Shape::Box({0, 1.94f, 0}, {1.62f, 0.13f, 0.13f}, DarkOak * 1.35f, 0.015f));
    // The profile goes from the wide mouth at 0.84 up to a thin iron neck at 1.90, which ends
    // inside the crossbeam, so the bell hangs from it. Brighter rings mark the raised bands.
    bell.Add(Shape::Loft({{{0, 0.84f, 0}, 0.50f, 0.50f, Bronze * 0.75f},
                          {{0, 0.91f, 0}, 0.49f, 0.49f, Bronze * 1.3f},
                          {{0, 1.05f, 0}, 0.39f, 0.39f, Bronze},
                          {{0, 1.28f, 0}, 0.32f, 0.32f, Bronze * 1.05f},
                          {{0, 1.33f, 0}, 0.33f, 0.33f, Bronze * 1.35f},
                          {{0, 1.38f, 0}, 0.30f, 0.30f, Bronze * 1.1f},
                          {{0, 1.60f, 0}, 0.23f, 0.23f, Bronze * 1.15f},
                          {{0, 1.71f, 0}, 0.11f, 0.11f, Bronze * 1.35f},
                          {{0, 1.90f, 0}, 0.05f, 0.05f, Iron}},
                         14, 35));
    // The clapper reaches down to 0.70, below the mouth, so that it can be seen; the rope starts
    // in it and ends in the tassel.
    bell.Add(Shape::Ball({0, 0.80f, 0}, vec3(0.10f), Iron, 8, 5, 30));
    return bell
        .Add(Shape::Bar({{0.05f, 0.78f, 0}, {0.10f, 0.50f, 0.03f}, {0.08f, 0.12f, 0.02f}},
                        {0.022f, 0.022f, 0.030f}, Rope, 4))
        .Add(Shape::Ball({0.08f, 0.12f, 0.02f}, {0.06f, 0.10f, 0.06f}, Hex(0xC8503A), 6, 4, 0));
}

Shape Reeds(float size, unsigned seed) {
    Shape reeds;
    for (unsigned i = 0; i < 17; ++i) {
        // Steps of 2.4 radians, close to the golden angle, with a distance that grows as the
        // square root of the index spread the stems evenly without visible rows. The first stands
        // in the middle, and the last is 0.52 sizes out.
        float turn = float(i) * 2.4f, away = 0.13f * std::sqrt(float(i)) * size,
              tall = size * (1.05f + 0.75f * Chance(seed, i));
        // The feet start slightly below ground, and the tips are 1.35 times as far out, so the
        // clump opens upward.
        vec3 foot(std::sin(turn) * away, -0.03f, std::cos(turn) * away),
            tip = foot * 1.35f + vec3(0, tall, 0);
        Colour green = Mix(Hex(0x7E9A48), Hex(0xC2B65C), Chance(seed + 1, i));
        // One stem in three is a stalk with a brown head, the others are blades. The length of the
        // head does not scale with `size`, so small reeds have relatively large heads.
        if (i % 3 == 0) {
            reeds.Add(Shape::Bar({foot, tip}, {0.020f * size, 0.014f * size}, green, 3));
            reeds.Add(
                Shape::Bar({tip, tip + vec3(0, 0.06f, 0), tip + vec3(0, 0.26f, 0), tip + vec3(0, 0.32f, 0)},
                           {0.02f, 0.058f, 0.054f, 0.015f}, Hex(0x7E4E32), 5, 30));
        } else {
            // A blade bends farther outward than a stalk and drops a little at the tip. Its shade
            // goes from 0.72 at the ground to about 1.22 at the top.
            reeds.Add(Shape::Cone(foot, tip + vec3(std::sin(turn), -0.2f, std::cos(turn)) * 0.22f,
                                  0.062f * size, green, 3, 0)
                          .Tinted([=](vec3 p, Colour c) { return c * (0.72f + 0.5f * p.y / tall); }));
        }
    }
    return reeds;
}

Shape Rowboat() {
    Shape boat;
    // Strakes from bow to stern, each a little wider than the one below.
    const float wide[] = {0.30f, 0.50f, 0.60f}, high[] = {0.10f, 0.30f, 0.52f};
    const Colour paint[] = {Hex(0x8A5E40), Hex(0xE4D8BC), Hex(0x3F7C94)};
    // How wide the hull is at z, as a share of its full width. Over z from -1.55 to 1.55 the
    // sine's angle goes from 0.406 to 2.9, which stays below pi. Beyond that the sine could turn
    // negative, and its power of 0.6 would not be a number. The hull is fullest near z = -0.1.
    auto fullness = [](float z) {
        return std::pow(std::sin(2.9f * (0.14f + 0.86f * (z + 1.55f) / 3.1f)), 0.6f);
    };
    for (float side : {1.0f, -1.0f})
        for (int row = 0; row < 3; ++row) {
            std::vector<std::vector<vec3>> rows(2);
            for (int i = 0; i <= 7; ++i) {
                float t = float(i) / 7, z = -1.55f + 3.1f * t, full = fullness(z),
                      lift = 0.18f * std::pow(std::abs(2 * t - 1), 2.0f);
                // A strake starts at the width and height where the one below it ends; the lowest
                // starts on the centre line, where both sides meet.
                float low = row ? wide[row - 1] : 0.0f, under = row ? high[row - 1] : 0.0f;
                // The lower edge takes only 0.8 of the lift, so toward the ends a strake overlaps
                // the one below, by up to 0.036.
                rows[0].push_back({side * low * full, under + lift * 0.8f, z});
                rows[1].push_back({side * wide[row] * full, high[row] + lift, z});
            }
            boat.Add(Shape::Cloth(
                rows, 0.05f, [=](float, float) { return paint[row]; }, 20));
        }
    // The keel, which shows on a boat that lies upside down.
    boat.Add(Shape::Bar({{0, 0.12f, -1.5f}, {0, -0.02f, -0.6f}, {0, -0.02f, 0.6f}, {0, 0.12f, 1.5f}},
                        {0.05f, 0.05f, 0.05f, 0.05f}, paint[0] * 0.85f, 4));
    boat.Add(Shape::Box({0, 0.36f, -1.50f}, {0.52f, 0.50f, 0.07f}, paint[2] * 0.9f, 0));
    // The benches use the same fullness as the hull, so they get shorter toward the ends along
    // with it. Half of 1.06 is 0.53, between the 0.50 and 0.60 of the top strake.
    for (float z : {-0.95f, -0.05f, 0.75f})
        boat.Add(Shape::Box({0, 0.42f, z}, {1.06f * fullness(z), 0.05f, 0.24f}, Oak, 0));
    for (float side : {1.0f, -1.0f})
        boat.Add(Shape::Bar({{side * 0.10f, 0.50f, -1.2f}, {side * 0.30f, 0.56f, 0.95f}}, {0.026f, 0.026f},
                            Oak * 1.1f, 4))
            .Add(Shape::Box({side * 0.32f, 0.57f, 1.15f}, {0.16f, 0.03f, 0.46f}, Linen, 0));
    return boat;
}

Shape Sacks(unsigned seed) {
    // Three sacks stand on the ground, and the fourth is tipped by 82 degrees to lie on top of
    // them. Its tilt has to come before its turn about y, or it would fall in another direction.
    Shape heap = Sack(1.05f, seed).Moved({-0.38f, 0, 0.26f});
    heap.Add(Sack(1.0f, seed + 1).Turned(70, {0, 1, 0}).Moved({0.40f, 0, 0.30f}))
        .Add(Sack(1.08f, seed + 2).Turned(30, {0, 1, 0}).Moved({0.02f, 0, -0.42f}))
        .Add(Sack(0.9f, seed + 3).Turned(82, {0, 0, 1}).Turned(35, {0, 1, 0}).Moved({0.42f, 0.80f, -0.05f}));
    // One sack has burst.
    return heap.Add(Shape::Loft(
        {{{0.62f, -0.02f, 0.68f}, 0.28f, 0.24f, Linen * 0.88f}, {{0.62f, 0.12f, 0.66f}, 0, 0, Linen}}, 8, 0));
}

Shape Millstone() {
    const Colour stone = Hex(0xB4B0A6);
    // The outline goes up the rim, inward over the top and down into the eye, which closes at 0.7
    // of the thickness. The eye is a dark pit, not a hole through the stone.
    auto wheel = [&](float radius, float thick) {
        Shape disc = Shape::Loft({{{0, 0, 0}, radius * 0.96f, radius * 0.96f, stone * 0.8f},
                                  {{0, thick * 0.12f, 0}, radius, radius, stone * 0.95f},
                                  {{0, thick * 0.88f, 0}, radius, radius, stone},
                                  {{0, thick, 0}, radius * 0.95f, radius * 0.95f, stone * 1.12f},
                                  {{0, thick, 0}, 0.16f, 0.16f, stone * 1.05f},
                                  {{0, thick * 0.7f, 0}, 0, 0, stone * 0.35f}},
                                 16, 20);
        // The grooves are dark strips that stand out 0.008 from the face. They reach from 0.23 to
        // 0.89 of the radius: for 0.84 that is 0.19 to 0.75, clear of both the eye at 0.16 and the
        // edge.
        for (int i = 0; i < 8; ++i)
            disc.Add(Shape::Box({0, thick + 0.002f, radius * 0.56f}, {0.05f, 0.012f, radius * 0.66f},
                                stone * 0.62f, 0)
                         .Turned(float(i) * 45, {0, 1, 0}));
        return disc;
    };
    return wheel(0.84f, 0.30f)
        .Add(wheel(0.72f, 0.26f).Turned(-64, {0, 0, 1}).Moved({0.34f, 0.86f, 0.05f}))
        .Add(Shape::Box({-0.28f, 0.36f, 0.32f}, {0.44f, 0.14f, 0.12f}, Oak, 0).Turned(20, {0, 1, 0}));
}

Shape Root(unsigned seed) {
    Shape root;
    const Colour bark = Hex(0x86664C), moss = Hex(0x9AB05A);
    // Each root rises in an arc and goes back into the ground.
    for (int i = 0; i < 4; ++i) {
        float z = -0.55f + 0.37f * float(i), tall = 0.55f + 0.60f * Chance(seed, unsigned(i)),
              lean = 0.5f * (Chance(seed + 1, unsigned(i)) - 0.5f),
              thick = 0.13f + 0.09f * Chance(seed + 2, unsigned(i));
        // Both ends lie below ground, so the cut ends of the bar stay hidden. `lean` changes sign
        // along the way, which makes the root wind.
        root.Add(Shape::Bar({{-1.75f, -0.10f, z},
                             {-1.15f, tall * 0.62f, z + lean},
                             {-0.30f, tall, z - lean * 0.5f},
                             {0.55f, tall * 0.72f, z + lean * 0.4f},
                             {1.15f, tall * 0.34f, z - lean},
                             {1.78f, -0.08f, z * 0.6f}},
                            {thick * 1.25f, thick * 1.1f, thick, thick * 0.95f, thick * 0.7f, 0.04f}, bark, 6,
                            25)
                     .Tinted([=](vec3 p, Colour c) {
                         // Moss covers the upper side only. With `tall` 0.8 and `thick` 0.15 it
                         // starts at a height of 0.64 and is full at 0.95, the top of the arc.
                         return Mix(c * 0.85f, moss, glm::smoothstep(tall * 0.8f, tall + thick, p.y));
                     }));
    }
    return root.Add(Grass(0.35f, seed, moss).Moved({0.9f, 0, 0.6f}))
        .Add(Rock(0.24f, seed, Hex(0xA4A6A0), moss).Moved({-0.8f, 0, 0.65f}));
}

Shape Mast() {
    Shape mast = Shape::Loft({{{0, 0, 0}, 0.34f, 0.34f, DarkOak},
                              {{0, 0.22f, 0}, 0.30f, 0.30f, Oak * 0.9f},
                              {{0, 0.26f, 0}, 0.17f, 0.17f, Oak},
                              {{0, 3.9f, 0}, 0.11f, 0.11f, Oak * 1.15f},
                              {{0, 4.0f, 0}, 0.03f, 0.03f, Bronze}},
                             8, 25);
    // The sail is furled.
    mast.Add(Shape::Bar({{-1.25f, 3.05f, 0.16f}, {1.25f, 3.05f, 0.16f}}, {0.055f, 0.055f}, DarkOak, 5));
    // Five rolls of cloth, 0.58 long at steps of 0.48, overlap into one furled sail. The ropes sit
    // halfway between neighbours, so the first roll adds none and there are four.
    for (int i = 0; i < 5; ++i) {
        float x = -0.96f + 0.48f * float(i);
        mast.Add(Shape::Ball({x, 2.90f, 0.18f}, {0.29f, 0.17f, 0.17f}, Linen * (0.96f + 0.03f * float(i % 2)),
                             7, 5, 25));
        if (i) mast.Add(Shape::Box({x - 0.24f, 2.92f, 0.18f}, {0.04f, 0.34f, 0.32f}, Rope, 0));
    }
    for (float y : {0.75f, 0.84f, 0.93f})
        mast.Add(Shape::Loft(
            {{{0, y, 0}, 0.19f, 0.19f, Rope * 0.8f}, {{0, y + 0.07f, 0}, 0.19f, 0.19f, Rope}}, 8, 0));
    return mast;
}

}  // namespace props
