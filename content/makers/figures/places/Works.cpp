/*
 * Makes props for the places from simple solids: each function builds one Shape from boxes, bars,
 * lofts and plates and returns it, with no shared state beyond constant colours. Props stand at
 * about y 0 round the origin, and those with a front show it to +z, so a caller can turn them by
 * an angle. Larger props reuse smaller ones, as the cart carries sacks and a crate. The order of
 * calls matters within a prop: roughening, faceting, bending and scaling change what has been
 * added so far and spare what is added afterwards.
 */
#include "figures/places/Props.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace props {
namespace {
const Colour Wood = Hex(0x9A6A44), DarkWood = Hex(0x5E4234), Iron = Hex(0x5C6672), Plaster = Hex(0xDCC8A4);

// A box whose shade depends on seed, so that boards side by side do not merge. The factor runs
// from 0.88 to 1.12 for draws from 0 to 1.
Shape Plank(vec3 at, vec3 size, Colour tint, unsigned seed) {
    return Shape::Box(at, size, tint * (0.88f + 0.24f * Chance(seed, 3)), 0);
}
}  // namespace

Shape Barrel(float size) {
    // The order of the rings is the path of the surface. It climbs the outside, steps inwards at
    // the same height of 1.0 to form the rim, then drops to a lid 0.05 lower that closes at radius
    // 0. A new ring has to go in its place along this path.
    Shape barrel = Shape::Loft({{{0, 0, 0}, 0.30f, 0.30f, Wood * 0.7f},
                                {{0, 0.22f, 0}, 0.37f, 0.37f, Wood * 0.95f},
                                {{0, 0.50f, 0}, 0.40f, 0.40f, Wood},
                                {{0, 0.78f, 0}, 0.37f, 0.37f, Wood * 1.08f},
                                {{0, 1.0f, 0}, 0.31f, 0.31f, Wood * 1.1f},
                                {{0, 1.0f, 0}, 0.27f, 0.27f, DarkWood},
                                {{0, 0.95f, 0}, 0.265f, 0.265f, Wood * 0.9f},
                                {{0, 0.951f, 0}, 0, 0, Wood * 0.95f}},
                               9, 0)
                       .Faceted(0.09f, 4);
    // Hoops are added after the faceting, so only the wood gets it. Each swells to 0.398, which
    // clears the staves, as these are at most about 0.375 wide at both heights.
    for (float y : {0.18f, 0.74f})
        barrel.Add(Shape::Loft({{{0, y, 0}, 0.372f, 0.372f, Iron * 0.8f},
                                {{0, y + 0.01f, 0}, 0.392f, 0.392f, Iron},
                                {{0, y + 0.08f, 0}, 0.398f, 0.398f, Iron * 1.2f},
                                {{0, y + 0.09f, 0}, 0.375f, 0.375f, Iron}},
                               9, 0));
    return barrel.Scaled(vec3(size));
}

Shape Crate(float size, Colour wood) {
    // All measures follow size, so nothing is scaled at the end. The core is 0.92 of size, which
    // lets the beams stand out from it on every side.
    float h = size / 2, beam = size * 0.13f;
    Shape crate = Shape::Box({0, h, 0}, vec3(size * 0.92f), wood * 0.72f, 0);
    // The four rounds make all twelve edges. For the uprights x and z choose a corner; for the
    // level beams z picks top or bottom and x the side. Level beams are shorter by two beam widths
    // to fit between the uprights: 0.592 for a size of 0.8.
    for (float x : {-1.0f, 1.0f})
        for (float z : {-1.0f, 1.0f}) {
            crate.Add(
                Shape::Box({x * (h - beam / 2), h, z * (h - beam / 2)}, {beam, size, beam}, wood, 0.012f));
            crate.Add(Shape::Box({0, z > 0 ? size - beam / 2 : beam / 2, x * (h - beam / 2)},
                                 {size - 2 * beam, beam, beam}, wood * 1.05f, 0));
            crate.Add(Shape::Box({x * (h - beam / 2), z > 0 ? size - beam / 2 : beam / 2, 0},
                                 {beam, beam, size - 2 * beam}, wood * 1.05f, 0));
        }
    // Each brace is leaned while centred on the axis, then lifted, then turned to its face; lifted
    // first, it would swing away from the middle. Its front stays 0.2 of a beam behind that of the
    // frame.
    for (float turn : {0.0f, 90.0f, 180.0f, 270.0f})
        crate.Add(
            Shape::Box({0, 0, h - beam * 0.45f}, {size * 1.08f, beam * 0.9f, beam * 0.5f}, wood * 0.94f, 0)
                .Turned(42, {0, 0, 1})
                .Moved({0, h, 0})
                .Turned(turn, {0, 1, 0}));
    return crate;
}

Shape Sack(float size, unsigned seed) {
    Colour cloth = Hex(0xC8AA7A);
    // The neck narrows to 0.10 at the dark tie and opens again above it, which makes the gathered
    // mouth. Rough comes before Scaled, so the dents keep their proportion to the sack.
    return Shape::Loft({{{0, 0, 0}, 0.30f, 0.26f, cloth * 0.75f},
                        {{0, 0.16f, 0}, 0.37f, 0.32f, cloth * 0.92f},
                        {{0, 0.40f, 0}, 0.31f, 0.27f, cloth},
                        {{0, 0.58f, 0}, 0.10f, 0.09f, cloth * 0.9f},
                        {{0, 0.60f, 0}, 0.10f, 0.09f, DarkWood},
                        {{0, 0.64f, 0}, 0.10f, 0.09f, DarkWood},
                        {{0, 0.74f, 0}, 0.18f, 0.15f, cloth * 1.1f}},
                       7, 20)
        .Rough(0.02f, seed)
        .Scaled(vec3(size));
}

Shape Fence(float length, unsigned seed) {
    Shape fence;
    // posts counts the gaps, so there is one more stake than that. A length of 5 gives 3 gaps,
    // with stakes at -2.5, -0.83, 0.83 and 2.5. At least one gap is kept, since a length below 1.5
    // would otherwise lead to a division by zero.
    int posts = std::max(int(length / 1.5f), 1);
    for (int i = 0; i <= posts; ++i) {
        float x = -length / 2 + length * i / posts, tall = 0.86f + 0.12f * Chance(seed, unsigned(i));
        fence.Add(Shape::Bar({{x, -0.05f, 0}, {x + 0.03f * Chance(seed, 9), tall, 0}, {x, tall + 0.09f, 0}},
                             {0.075f, 0.065f, 0.005f}, Wood * 0.82f, 5, 0));
    }
    for (int i = 0; i < posts; ++i)
        for (float y : {0.36f, 0.68f}) {
            // Rails run 0.08 past both stakes to overlap their neighbours, and dip tilts each
            // about its middle. y * 10 turns the two heights into 3 and 6, so the upper and lower
            // rail have draws of their own.
            float a = -length / 2 + length * i / posts, b = a + length / posts,
                  dip = 0.07f * (Chance(seed + unsigned(i), unsigned(y * 10)) - 0.5f);
            fence.Add(Shape::Bar({{a - 0.08f, y + dip, 0.055f}, {b + 0.08f, y - dip, 0.055f}},
                                 {0.042f, 0.042f}, Wood * (0.95f + 0.15f * Chance(seed, unsigned(i))), 4, 0));
        }
    return fence;
}

Shape Cart() {
    Shape cart;
    // Boards of 0.25 at steps of 0.26 leave a seam of 0.01 between them.
    for (int i = 0; i < 4; ++i)
        cart.Add(Plank({-0.39f + 0.26f * i, 0.70f, 0}, {0.25f, 0.07f, 2.1f}, Wood, unsigned(i)));
    for (float x : {-0.54f, 0.54f})
        for (int i = 0; i < 2; ++i)
            cart.Add(Plank({x, 0.86f + 0.19f * i, 0}, {0.06f, 0.17f, 2.1f}, Wood * 1.06f, unsigned(i) + 5));
    for (float z : {-1.0f, 1.0f}) cart.Add(Plank({0, 0.90f, z}, {1.08f, 0.30f, 0.06f}, Wood, 8));
    for (float x : {-0.54f, 0.54f})
        for (float z : {-0.98f, 0.0f, 0.98f})
            cart.Add(Shape::Box({x * 1.07f, 0.92f, z}, {0.06f, 0.56f, 0.09f}, DarkWood, 0));
    cart.Add(Shape::Box({0, 0.50f, 0}, {1.50f, 0.10f, 0.10f}, DarkWood, 0));
    for (float x : {-0.74f, 0.74f}) {
        for (int i = 0; i < 10; ++i) {
            // Ten straight bars, each over 0.62832 or a tenth of a turn, close the rim round the
            // axle at 0.50.
            float a = i * 0.62832f, b = a + 0.62832f;
            cart.Add(Shape::Bar({{x, 0.50f + 0.46f * std::sin(a), 0.46f * std::cos(a)},
                                 {x, 0.50f + 0.46f * std::sin(b), 0.46f * std::cos(b)}},
                                {0.055f, 0.055f}, DarkWood * 1.15f, 4, 30));
            // Every second corner of the rim gets a spoke, five in all.
            if (i % 2 == 0)
                cart.Add(Shape::Bar({{x, 0.50f, 0}, {x, 0.50f + 0.44f * std::sin(a), 0.44f * std::cos(a)}},
                                    {0.035f, 0.028f}, Wood, 4));
        }
        cart.Add(Shape::Bar({{x - 0.09f, 0.50f, 0}, {x + 0.09f, 0.50f, 0}}, {0.10f, 0.10f}, Iron, 6, 30));
    }
    for (float x : {-0.40f, 0.40f})
        cart.Add(Shape::Bar({{x, 0.66f, 0.9f}, {x * 0.85f, 0.30f, 2.0f}}, {0.045f, 0.035f}, DarkWood, 4));
    // The top of the bed is at 0.735 and the load is set slightly lower, so that no gap shows
    // beneath it. The crate is turned about its own axis before it is moved.
    cart.Add(Sack(0.85f, 2).Moved({-0.20f, 0.72f, -0.5f}))
        .Add(Sack(0.8f, 5).Moved({0.22f, 0.72f, -0.35f}))
        .Add(Crate(0.50f, Wood).Turned(14, {0, 1, 0}).Moved({0.05f, 0.73f, 0.45f}));
    return cart;
}

Shape Haystack(float size) {
    Colour hay = Hex(0xD9B45A);
    // After 0.72 and 1.10 a second ring follows only 0.02 higher but well inside and darker, so
    // the stack steps back in layers with a shadow at each step.
    Shape stack = Shape::Loft({{{0, -0.03f, 0}, 0.88f, 0.88f, hay * 0.66f},
                               {{0, 0.30f, 0}, 0.98f, 0.98f, hay * 0.86f},
                               {{0, 0.72f, 0}, 0.90f, 0.90f, hay},
                               {{0, 0.74f, 0}, 0.80f, 0.80f, hay * 0.72f},
                               {{0, 1.10f, 0}, 0.52f, 0.52f, hay * 1.05f},
                               {{0, 1.12f, 0}, 0.43f, 0.43f, hay * 0.78f},
                               {{0, 1.50f, 0}, 0, 0, hay * 1.16f}},
                              10, 0)
                      .Rough(0.035f, 4)
                      .Faceted(0.12f, 2);
    // Loose straw, and a fork.
    for (int i = 0; i < 10; ++i) {
        // Steps of 0.63 are about a tenth of a turn, so ten straws ring the stack. Each runs
        // outwards by a factor of 1.17 and down to 0.6 of its height: one that starts at 0.40 ends
        // at 0.24.
        float turn = float(i) * 0.63f;
        vec3 at(std::sin(turn) * 0.93f, 0.40f + 0.12f * float(i % 3), std::cos(turn) * 0.93f);
        stack.Add(Shape::Cone(at, at * vec3(1.17f, 0.60f, 1.17f), 0.05f, hay * 1.1f, 3, 0));
    }
    stack.Add(Shape::Bar({{0.30f, 0.95f, 0.35f}, {0.62f, 1.95f, 0.72f}}, {0.030f, 0.026f}, Wood, 5));
    return stack.Scaled(vec3(size));
}

Shape Signpost() {
    Shape post = Shape::Bar({{0, -0.05f, 0}, {0.03f, 1.9f, 0}}, {0.085f, 0.07f}, DarkWood * 1.1f, 5, 0);
    // The outline starts behind the post at x -0.18 and ends in a point at 0.80, so a turn about y
    // swings the arrow round the post. It reaches 0.13 up and down, so boards at 1.62, 1.30 and
    // 1.0 clear each other at any angle.
    auto board = [](float turn, float y, Colour tint) {
        return Shape::Plate({{-0.18f, -0.13f}, {0.62f, -0.13f}, {0.80f, 0}, {0.62f, 0.13f}, {-0.18f, 0.13f}},
                            0.07f, 0.014f, tint, tint * 1.15f)
            .Turned(turn, {0, 1, 0})
            .Moved({0, y, 0});
    };
    return post.Add(board(-24, 1.62f, Wood))
        .Add(board(150, 1.30f, Wood * 0.9f))
        .Add(board(70, 1.0f, Wood * 1.08f));
}

Shape Milestone() {
    Colour stone = Hex(0xA8A496);
    Shape mark = Shape::Loft({{{0, -0.05f, 0}, 0.30f, 0.24f, stone * 0.8f, 0.8f},
                              {{0, 0.62f, 0}, 0.25f, 0.20f, stone, 0.8f},
                              {{0, 0.82f, 0}, 0.16f, 0.16f, stone * 1.1f, 0.5f},
                              {{0, 0.88f, 0}, 0, 0, stone * 1.15f}},
                             8, 20)
                     .Rough(0.012f, 5);
    // Added after Rough, so the mark keeps straight edges. Its front at 0.23 stands about 0.02 out
    // of the stone, whose radius is near 0.21 at this height.
    return mark.Add(Shape::Box({0, 0.45f, 0.215f}, {0.06f, 0.24f, 0.03f}, stone * 0.55f, 0));
}

Shape Well() {
    Colour stone = Hex(0x9A9AA0);
    Shape well;
    for (int row = 0; row < 3; ++row)
        for (int i = 0; i < 10; ++i) {
            // Ten stones of 36 degrees fill a ring, and each row is shifted by half a stone, so
            // joints do not line up between neighbouring rows. At a radius of 0.78 a closed ring
            // needs stones of 2 * 0.78 * tan(18 degrees) = 0.507, so a width of 0.50 nearly closes
            // it.
            float turn = (i + row * 0.5f) * 36;
            well.Add(Shape::Box({0, 0.14f + 0.25f * row, 0.78f}, {0.50f, 0.245f, 0.24f},
                                stone * (0.85f + 0.28f * Chance(unsigned(row) + 2, unsigned(i))),
                                row == 2 ? 0.03f : 0)
                         .Turned(turn, {0, 1, 0}));
        }
    // The water stands at 0.38. Its radius of 0.72 reaches into the stones, whose inner faces lie
    // at 0.66, so no gap shows at the edge.
    well.Add(Shape::Loft(
        {{{0, 0.05f, 0}, 0.72f, 0.72f, Hex(0x24405A)}, {{0, 0.38f, 0}, 0.72f, 0.72f, Hex(0x3E7090)}}, 10, 0));
    for (float x : {-0.86f, 0.86f}) well.Add(Shape::Box({x, 1.15f, 0}, {0.13f, 2.0f, 0.13f}, DarkWood, 0));
    well.Add(Shape::Bar({{-0.90f, 1.62f, 0}, {0.90f, 1.62f, 0}}, {0.075f, 0.075f}, Wood, 6));
    // The rope ends at 0.95, just below the bucket's edge at 0.96, so the two join.
    well.Add(Shape::Bar({{0.1f, 1.62f, 0}, {0.1f, 0.95f, 0}}, {0.016f, 0.016f}, Hex(0xC8AA7A), 3))
        .Add(Shape::Loft(
            {{{0.1f, 0.72f, 0}, 0.12f, 0.12f, Wood * 0.8f}, {{0.1f, 0.96f, 0}, 0.16f, 0.16f, Wood}}, 7, 0));
    // Three boards on each side step down by 0.18 and out by 0.28. With a width of 0.36 each
    // covers 0.08 of the next. Moving the points slants a board: its inner edge rises by about
    // 0.09 and its outer edge falls by about 0.11.
    for (float side : {1.0f, -1.0f})
        for (int i = 0; i < 3; ++i)
            well.Add(Shape::Box({0, 2.42f - 0.18f * i, side * (0.16f + 0.28f * i)}, {2.2f, 0.07f, 0.36f},
                                Hex(0x8A4A3E) * (1.1f - 0.08f * i), 0)
                         .Bent([=](vec3 p) {
                             return p + vec3(0,
                                             -std::abs(p.z - side * (0.16f + 0.28f * i)) * 0 -
                                                 (p.z * side - 0.28f * i) * 0.55f + 0.08f,
                                             0);
                         }));
    return well;
}

Shape Stall(Colour cloth) {
    Shape stall;
    // The posts are 1.884 tall at the back and 2.316 in front. The middle moves by half of what
    // the height gains, 0.18 against 0.36, so every foot stays at 0.
    for (float x : {-1.0f, 1.0f})
        for (float z : {-0.6f, 0.6f})
            stall.Add(Shape::Box({x, 1.05f + z * 0.18f, z}, {0.09f, 2.1f + z * 0.36f, 0.09f}, DarkWood, 0));
    stall.Add(Shape::Box({0, 0.78f, 0.30f}, {2.0f, 0.08f, 0.75f}, Wood, 0))
        .Add(Shape::Box({0, 0.40f, 0.60f}, {2.0f, 0.70f, 0.06f}, Wood * 0.8f, 0));
    // Striped cloth, with a scalloped front.
    for (int i = 0; i < 6; ++i) {
        // Stripes 0.4 wide on centres 0.4 apart meet without a gap from -1.2 to 1.2. The last row
        // of points narrows to 0.24, which parts the stripes along the hanging edge.
        float x = -1.0f + 0.4f * i;
        Colour tint = i % 2 ? Hex(0xEFE2C8) : cloth;
        stall.Add(Shape::Cloth(
            {{{x + 0.20f, 1.98f, -0.78f}, {x - 0.20f, 1.98f, -0.78f}},
             {{x + 0.20f, 2.30f, 0.10f}, {x - 0.20f, 2.30f, 0.10f}},
             {{x + 0.20f, 2.12f, 0.92f}, {x - 0.20f, 2.12f, 0.92f}},
             {{x + 0.12f, 1.86f, 0.95f}, {x - 0.12f, 1.86f, 0.95f}}},
            0.03f, [=](float, float) { return tint; }, 0));
    }
    const Colour goods[] = {Hex(0xC8503A), Hex(0xE0A83A), Hex(0x7FA84A)};
    for (int i = 0; i < 3; ++i) {
        stall.Add(Shape::Box({-0.62f + 0.62f * i, 0.88f, 0.30f}, {0.50f, 0.13f, 0.50f}, Wood * 0.85f, 0));
        // k % 3 gives the place in a row, and k > 2 starts a second row 0.16 nearer the front, so
        // five balls lie as three and two.
        for (int k = 0; k < 5; ++k)
            stall.Add(
                Shape::Ball({-0.62f + 0.62f * i + (k % 3 - 1) * 0.14f, 0.97f, 0.22f + (k > 2 ? 0.16f : 0)},
                            vec3(0.085f), goods[i] * (0.9f + 0.05f * k), 5, 3, 20));
    }
    return stall;
}

Shape LampPost() {
    Shape post =
        Shape::Bar({{0, 0, 0}, {0, 0.22f, 0}, {0, 2.55f, 0}}, {0.14f, 0.065f, 0.05f}, Hex(0x3A3E4A), 6, 0);
    post.Add(Shape::Bar({{0, 2.45f, 0}, {0, 2.66f, 0.20f}, {0, 2.62f, 0.42f}}, {0.035f, 0.035f, 0.025f},
                        Hex(0x3A3E4A), 4));
    // Glowing is called on this loft before it is added, so the glass alone shines. The village
    // sets its light 0.42 out and 2.25 high, within this glass from 2.18 to 2.46; a change here
    // has to be made there too.
    post.Add(Shape::Loft({{{0, 2.18f, 0.42f}, 0.09f, 0.09f, Hex(0xFFD070), 1},
                          {{0, 2.46f, 0.42f}, 0.12f, 0.12f, Hex(0xFFF0C0), 1}},
                         4, 0)
                 .Glowing());
    post.Add(Shape::Loft({{{0, 2.46f, 0.42f}, 0.19f, 0.19f, Hex(0x3A3E4A), 1},
                          {{0, 2.62f, 0.42f}, 0.03f, 0.03f, Hex(0x4A5060), 1}},
                         4, 0))
        .Add(Shape::Box({0, 2.15f, 0.42f}, {0.22f, 0.05f, 0.22f}, Hex(0x3A3E4A), 0));
    return post;
}

// The house is centred on the origin, with its door at +z. seed varies only the shades of the
// shingles.
Shape House(float width, float depth, float walls, Colour roof, unsigned seed) {
    // The gable follows the width, so every roof has the same pitch of about 49 degrees. At a
    // width of 5, w is 2.5 and gable 2.875.
    float w = width / 2, d = depth / 2, gable = w * 1.15f, over = 0.45f;
    Shape house = Shape::Box({0, 0.25f, 0}, {width + 0.14f, 0.6f, depth + 0.14f}, Hex(0x8A8690), 0.05f);
    house.Add(Shape::Box({0, walls / 2, 0}, {width, walls, depth}, Plaster, 0));
    // The triangle under the roof has the whole depth as its thickness. It is drawn from 0 and
    // then lifted onto the walls.
    house.Add(Shape::Plate({{-w, 0}, {w, 0}, {0, gable}}, depth, 0, Plaster * 0.96f, Plaster * 0.96f)
                  .Moved({0, walls, 0}));
    // Timber on every side.
    auto beam = [&](vec3 a, vec3 b) { house.Add(Shape::Bar({a, b}, {0.095f, 0.095f}, DarkWood, 4, 0)); };
    // Beams run in the planes of the walls, so they stand out only by half their thickness. The
    // two values of z give front and back the same frame.
    for (float z : {-d, d}) {
        for (float x : {-w, -w * 0.36f, w * 0.36f, w}) beam({x, 0.5f, z}, {x, walls, z});
        beam({-w, walls, z}, {w, walls, z});
        beam({-w, walls * 0.55f, z}, {w, walls * 0.55f, z});
        beam({0, walls, z}, {0, walls + gable * 0.9f, z});
        beam({-w * 0.5f, walls, z}, {-w * 0.02f, walls + gable * 0.55f, z});
        beam({w * 0.5f, walls, z}, {w * 0.02f, walls + gable * 0.55f, z});
    }
    for (float x : {-w, w}) {
        for (float z : {-d * 0.33f, d * 0.33f}) beam({x, 0.5f, z}, {x, walls, z});
        beam({x, walls, -d}, {x, walls, d});
        beam({x, 0.55f, -d}, {x, walls * 0.95f, -d * 0.36f});
    }
    // Rows of shingles on both slopes.
    constexpr int rows = 5;
    // reach is the length of a slope plus the overhang: for a width of 5 it is 3.81 + 0.45 = 4.26,
    // so each of five rows takes 0.85.
    float slope = std::atan2(gable, w), reach = std::sqrt(gable * gable + w * w) + over;
    for (float side : {1.0f, -1.0f})
        for (int i = 0; i < rows; ++i) {
            // A row is made as if the slope were level, with x leading down it, and the order of
            // steps matters: tip it by 5 degrees at the origin, move it down from the ridge, turn
            // it by the slope, then lift it to the ridge. Each row is 1.18 times its share, so
            // rows overlap. The other slope is a mirror image and needs no angles of its own.
            float down = reach * (i + 0.5f) / rows;
            Shape row = Shape::Box({0, 0.055f, 0}, {reach / rows * 1.18f, 0.09f, depth + 0.7f},
                                   roof * (1.12f - 0.06f * i + 0.10f * (Chance(seed, unsigned(i)) - 0.5f)), 0)
                            .Turned(-5, {0, 0, 1})
                            .Moved({down, 0.05f, 0})
                            .Turned(-glm::degrees(slope), {0, 0, 1})
                            .Moved({0, walls + gable, 0});
            house.Add(side > 0 ? row : row.Mirrored());
        }
    house.Add(Shape::Box({0, walls + gable + 0.10f, 0}, {0.30f, 0.16f, depth + 0.8f}, roof * 0.8f, 0));
    house
        .Add(Shape::Box({w * 0.45f, walls + gable * 0.95f, -d * 0.45f}, {0.55f, 1.5f, 0.55f}, Hex(0x8A8690),
                        0))
        .Add(Shape::Box({w * 0.45f, walls + gable * 0.95f + 0.78f, -d * 0.45f}, {0.68f, 0.14f, 0.68f},
                        Hex(0x6E6A76), 0));
    // Light behind the windows.
    auto window = [&](vec3 at, float turn, float size) {
        // The fronts are staggered so that no two surfaces coincide: frame at 0.06, glass at 0.08,
        // bars at 0.10. A window is made facing +z, turned, and only then moved to its wall.
        Shape frame = Shape::Box({0, 0, 0}, {size + 0.18f, size * 1.2f + 0.18f, 0.12f}, DarkWood, 0);
        Shape glass = Shape::Box({0, 0, 0.03f}, {size, size * 1.2f, 0.10f}, Hex(0xFFC860), 0).Glowing();
        frame.Add(glass)
            .Add(Shape::Box({0, 0, 0.06f}, {0.05f, size * 1.2f, 0.08f}, DarkWood, 0))
            .Add(Shape::Box({0, 0, 0.06f}, {size, 0.05f, 0.08f}, DarkWood, 0));
        house.Add(frame.Turned(turn, {0, 1, 0}).Moved(at));
    };
    for (float z : {-d, d}) {
        // The glass sits off centre towards the front of its frame, so windows at the back need
        // the half turn to show it outside.
        float turn = z > 0 ? 0.0f : 180.0f;
        window({-w * 0.68f, walls * 0.76f, z}, turn, 0.5f);
        window({w * 0.68f, walls * 0.76f, z}, turn, 0.5f);
        window({0, walls + gable * 0.36f, z}, turn, 0.4f);
    }
    for (float x : {-w, w}) window({x, walls * 0.74f, 0}, x > 0 ? 90.0f : -90.0f, 0.55f);
    // The door's front at d + 0.10 lies 0.03 before that of its frame, so the larger frame shows
    // only as a border.
    Shape door = Shape::Box({0, 0.85f, d + 0.03f}, {0.85f, 1.6f, 0.14f}, Hex(0x7A4A34), 0);
    door.Add(Shape::Box({0, 0.85f, d}, {1.08f, 1.82f, 0.14f}, DarkWood, 0))
        .Add(Shape::Box({0, 0.07f, d + 0.30f}, {1.2f, 0.16f, 0.5f}, Hex(0x8A8690), 0))
        .Add(Shape::Ball({0.28f, 0.85f, d + 0.13f}, vec3(0.05f), palette::Brass, 5, 3, 0));
    return house.Add(door);
}

Shape Column(float height, bool broken, Colour stone, unsigned seed) {
    Shape column = Shape::Box({0, 0.14f, 0}, {1.05f, 0.30f, 1.05f}, stone * 0.9f, 0.05f);
    column.Add(Shape::Loft({{{0, 0.28f, 0}, 0.45f, 0.45f, stone},
                            {{0, 0.42f, 0}, 0.45f, 0.45f, stone * 1.08f},
                            {{0, 0.50f, 0}, 0.36f, 0.36f, stone}},
                           8, 20));
    // A whole shaft stops 0.5 short to leave room for the capital: for a height of 3 it ends at
    // 2.5 and the top slab at 2.99. top has to be above 0.8, or the ring at 0.6 of it would drop
    // below the first one at 0.48.
    float top = broken ? height : height - 0.5f;
    Shape shaft = Shape::Loft({{{0, 0.48f, 0}, 0.35f, 0.35f, stone * 0.88f},
                               {{0, top * 0.6f, 0}, 0.325f, 0.325f, stone},
                               {{0, top, 0}, 0.30f, 0.30f, stone * 1.1f},
                               {{0, top + 0.005f, 0}, 0, 0, stone * 1.16f}},
                              8, 0);
    // Only points within 0.1 of the top move, which are the rim and the middle of the break. At a
    // radius of 0.30 the slant along x lifts one side by 0.27 and sinks the other by as much. p.x
    // * 50 + 90 stays between 75 and 105, so the cast gets no negative number.
    if (broken)
        shaft = shaft.Bent([=](vec3 p) {
            return p.y > top - 0.1f
                       ? p + vec3(0, 0.9f * p.x + 0.5f * p.z + 0.08f * Chance(seed, unsigned(p.x * 50 + 90)),
                                  0)
                       : p;
        });
    column.Add(shaft);
    if (!broken) {
        column.Add(Shape::Loft({{{0, top - 0.02f, 0}, 0.31f, 0.31f, stone},
                                {{0, top + 0.24f, 0}, 0.50f, 0.50f, stone * 1.08f, 0.7f}},
                               8, 20));
        column.Add(Shape::Box({0, top + 0.36f, 0}, {1.08f, 0.26f, 1.08f}, stone * 1.1f, 0.05f));
    }
    // Roughening and facets come last, so base, shaft and capital all get them.
    return column.Rough(0.008f, seed).Faceted(0.05f, seed);
}

Shape Tomb(Colour stone) {
    Shape tomb = Shape::Box({0, 0.10f, 0}, {1.35f, 0.20f, 2.5f}, stone * 0.8f, 0.04f);
    tomb.Add(Shape::Box({0, 0.48f, 0}, {1.08f, 0.62f, 2.2f}, stone * 0.92f, 0.03f));
    // Turning by 90 * x makes each panel face outwards on its own side. It stands 0.03 out of the
    // chest, whose side is at 0.54.
    for (float x : {-1.0f, 1.0f})
        for (float z : {-0.7f, 0.0f, 0.7f})
            tomb.Add(
                Shape::Plate({{-0.20f, -0.20f}, {0.20f, -0.20f}, {0.20f, 0.08f}, {0, 0.20f}, {-0.20f, 0.08f}},
                             0.05f, 0.015f, stone * 0.62f, stone * 0.9f)
                    .Turned(90 * x, {0, 1, 0})
                    .Moved({x * 0.545f, 0.48f, z}));
    tomb.Add(Shape::Box({0, 0.87f, 0}, {1.28f, 0.17f, 2.42f}, stone * 1.06f, 0.05f));
    // A knight lies on the lid with a sword on the breast.
    Shape knight = Shape::Loft(
        {{{0, 1.02f, -0.85f}, 0.13f, 0.15f, stone * 1.1f}, {{0, 1.10f, -0.85f}, 0.10f, 0.12f, stone * 1.2f}},
        7, 30);
    // The figure is made of low rings with the long radius along z and the head to -z, so it lies
    // down. Body and legs start at 0.94, below the lid's top at 0.955, so that they rest in the
    // stone without a gap.
    knight.Add(Shape::Loft({{{0, 0.94f, -0.15f}, 0.27f, 0.52f, stone * 1.05f, 0.4f},
                            {{0, 1.07f, -0.15f}, 0.20f, 0.44f, stone * 1.2f, 0.4f}},
                           8, 30));
    knight.Add(Shape::Loft({{{0, 0.94f, 0.65f}, 0.19f, 0.42f, stone, 0.5f},
                            {{0, 1.04f, 0.65f}, 0.14f, 0.38f, stone * 1.12f, 0.5f}},
                           8, 30));
    knight.Add(Shape::Box({0, 1.10f, 0.15f}, {0.07f, 0.05f, 1.25f}, stone * 1.3f, 0))
        .Add(Shape::Box({0, 1.10f, -0.32f}, {0.34f, 0.05f, 0.07f}, stone * 1.3f, 0));
    return tomb.Add(knight);
}

Shape Gravestone(Colour stone, unsigned seed) {
    // The outline starts at -0.1, so the foot stays in the ground when the stone leans.
    std::vector<vec2> outline = {{-0.42f, -0.1f}, {0.42f, -0.1f},  {0.40f, 0.85f}, {0.28f, 1.08f},
                                 {0, 1.20f},      {-0.28f, 1.08f}, {-0.40f, 0.85f}};
    Shape grave = Shape::Plate(outline, 0.24f, 0.04f, stone, stone * 1.15f);
    grave.Add(Shape::Box({0, 0.66f, 0.115f}, {0.07f, 0.52f, 0.05f}, stone * 0.62f, 0))
        .Add(Shape::Box({0, 0.74f, 0.115f}, {0.32f, 0.07f, 0.05f}, stone * 0.62f, 0));
    // The stone is roughened and leaned by up to 7 degrees either way before the mound and the
    // footing are added, so that these stay level. Both calls give back a changed shape, hence the
    // assignment.
    grave = grave.Rough(0.012f, seed).Turned((Chance(seed, 1) - 0.5f) * 14, {1, 0, 0.6f});
    return grave
        .Add(Shape::Loft({{{0, -0.03f, 0.70f}, 0.50f, 0.85f, Hex(0x5A4C48), 0.5f},
                          {{0, 0.14f, 0.70f}, 0.32f, 0.65f, Hex(0x6E5C54), 0.5f},
                          {{0, 0.17f, 0.70f}, 0, 0, Hex(0x74625A)}},
                         8, 0)
                 .Rough(0.02f, seed))
        .Add(Shape::Box({0, 0.04f, 0}, {1.05f, 0.16f, 0.42f}, stone * 0.85f, 0.03f));
}

Shape Brazier() {
    Shape brazier;
    // One leg is drawn in the plane where x is 0 and repeated at thirds of a turn.
    for (int i = 0; i < 3; ++i)
        brazier.Add(Shape::Bar({{0, 0.62f, 0.14f}, {0, 0.34f, 0.10f}, {0, 0, 0.38f}},
                               {0.035f, 0.035f, 0.045f}, Iron * 0.75f, 4, 0)
                        .Turned(i * 120.0f, {0, 1, 0}));
    // The rings go up the outside to the rim at 0.88, inwards over it and down to the embers at
    // 0.80, which rise to 0.84 in the middle. The flame starts at 0.80 as well, so the rim hides
    // its foot.
    brazier.Add(Shape::Loft({{{0, 0.55f, 0}, 0.16f, 0.16f, Iron * 0.6f},
                             {{0, 0.74f, 0}, 0.36f, 0.36f, Iron * 0.8f},
                             {{0, 0.88f, 0}, 0.42f, 0.42f, Iron},
                             {{0, 0.88f, 0}, 0.36f, 0.36f, Iron * 0.6f},
                             {{0, 0.80f, 0}, 0.34f, 0.34f, Hex(0xE8602A)},
                             {{0, 0.84f, 0}, 0, 0, Hex(0xFFB040)}},
                            8, 0));
    return brazier.Add(Flame(0.75f, 3).Moved({0, 0.80f, 0}));
}

Shape Candles(unsigned seed) {
    Shape group;
    for (int i = 0; i < 4; ++i) {
        // Steps of 1.9 put the candles at 0, 1.9, 3.8 and 5.7 on a circle, so the last comes close
        // to the first and the group looks uneven. tall runs from 0.14 to 0.36.
        float turn = i * 1.9f, tall = 0.14f + 0.22f * Chance(seed, unsigned(i));
        vec3 at(std::sin(turn) * 0.16f, 0, std::cos(turn) * 0.16f);
        group.Add(Shape::Loft({{at, 0.085f, 0.085f, Hex(0xD8C8A4)},
                               {at + vec3(0, 0.03f, 0), 0.055f, 0.055f, Hex(0xE8DCBE)},
                               {at + vec3(0, tall, 0), 0.050f, 0.050f, Hex(0xFFF0C8)}},
                              6, 0));
        // The flame follows tall and starts 0.01 above the wax. It is a loft of its own, so that
        // Glowing does not reach the candle.
        group.Add(Shape::Loft({{at + vec3(0, tall + 0.01f, 0), 0.012f, 0.012f, Hex(0xFFF0B0)},
                               {at + vec3(0, tall + 0.06f, 0), 0.026f, 0.026f, Hex(0xFFD070)},
                               {at + vec3(0, tall + 0.15f, 0), 0, 0, Hex(0xFFA040)}},
                              5, 0)
                      .Glowing());
    }
    return group;
}

Shape Bones(unsigned seed) {
    Colour bone = Hex(0xD8CDB0);
    Shape heap = Shape::Ball({0, 0.13f, 0}, {0.13f, 0.13f, 0.15f}, bone, 7, 5, 30);
    heap.Add(Shape::Box({0, 0.05f, 0.10f}, {0.13f, 0.08f, 0.10f}, bone * 0.92f, 0));
    for (float x : {-0.05f, 0.05f})
        heap.Add(Shape::Ball({x, 0.14f, 0.125f}, {0.032f, 0.036f, 0.03f}, palette::Ink, 5, 3, 0));
    for (int i = 0; i < 5; ++i) {
        // seed turns the whole ring of bones. The direction of a bone uses 2.3 times the angle of
        // its place, so the bones point different ways and do not follow the ring.
        float turn = i * 1.3f + Chance(seed, 4) * 6;
        vec3 at(std::sin(turn) * 0.34f, 0.035f, std::cos(turn) * 0.34f),
            along(std::cos(turn * 2.3f) * 0.17f, 0.01f, std::sin(turn * 2.3f) * 0.17f);
        // The radius falls from 0.034 at each end to 0.018 at 0.7 of the half length, which gives
        // the bone its knobs.
        heap.Add(Shape::Bar({at - along, at - along * 0.7f, at + along * 0.7f, at + along},
                            {0.034f, 0.018f, 0.018f, 0.034f}, bone * (0.88f + 0.04f * i), 4, 30));
    }
    return heap;
}

Shape Urn(float size, Colour tint) {
    // The rings pass the lip at 0.74, step inwards at the same height and go down to a dark middle
    // at 0.68, so that the urn looks open.
    return Shape::Loft({{{0, 0, 0}, 0.16f, 0.16f, tint * 0.7f},
                        {{0, 0.06f, 0}, 0.14f, 0.14f, tint * 0.8f},
                        {{0, 0.34f, 0}, 0.30f, 0.30f, tint},
                        {{0, 0.42f, 0}, 0.30f, 0.30f, palette::Brass},
                        {{0, 0.48f, 0}, 0.28f, 0.28f, palette::Brass},
                        {{0, 0.66f, 0}, 0.12f, 0.12f, tint * 1.1f},
                        {{0, 0.74f, 0}, 0.17f, 0.17f, tint * 1.15f},
                        {{0, 0.74f, 0}, 0.12f, 0.12f, tint * 0.5f},
                        {{0, 0.68f, 0}, 0, 0, tint * 0.3f}},
                       8, 0)
        .Scaled(vec3(size));
}

Shape Statue(Colour stone) {
    Shape statue = Shape::Box({0, 0.22f, 0}, {1.30f, 0.46f, 1.30f}, stone * 0.85f, 0.05f);
    statue.Add(Shape::Box({0, 0.54f, 0}, {1.02f, 0.22f, 1.02f}, stone * 0.95f, 0.04f));
    // A hooded watcher leans on a sword.
    statue.Add(Shape::Loft({{{0, 0.62f, 0}, 0.40f, 0.34f, stone * 0.85f, 0.2f},
                            {{0, 1.25f, 0}, 0.28f, 0.24f, stone * 0.95f, 0.2f},
                            {{0, 1.72f, 0}, 0.34f, 0.22f, stone, 0.3f},
                            {{0, 1.95f, 0}, 0.16f, 0.15f, stone, 0}},
                           9, 25));
    statue.Add(Shape::Loft({{{0, 1.88f, 0}, 0.16f, 0.17f, stone},
                            {{0, 2.08f, 0}, 0.18f, 0.20f, stone * 1.08f},
                            {{0, 2.28f, -0.02f}, 0.11f, 0.14f, stone * 1.15f},
                            {{0, 2.40f, -0.06f}, 0, 0, stone * 1.2f}},
                           8, 25));
    // The dark ball is the face in the shadow of the hood. Its front at 0.21 comes just past the
    // hood's radius of 0.20, so it shows.
    statue.Add(Shape::Ball({0, 2.06f, 0.11f}, {0.11f, 0.14f, 0.10f}, stone * 0.45f, 7, 5, 30));
    // Only the arm at +x is given, and the mirror makes the other. The hands end 0.04 from the
    // middle, near the guard of the sword.
    statue.AddMirrored(Shape::Bar({{0.32f, 1.70f, 0}, {0.36f, 1.38f, 0.16f}, {0.04f, 1.30f, 0.36f}},
                                  {0.12f, 0.10f, 0.075f}, stone * 1.02f, 6, 30));
    // The blade runs from 0.61 to 1.35, so its tip enters the upper step, whose top is at 0.65.
    statue.Add(Shape::Box({0, 0.98f, 0.38f}, {0.12f, 0.74f, 0.05f}, stone * 1.2f, 0))
        .Add(Shape::Box({0, 1.36f, 0.38f}, {0.42f, 0.08f, 0.08f}, stone * 1.15f, 0))
        .Add(Shape::Box({0, 1.46f, 0.38f}, {0.07f, 0.20f, 0.07f}, stone * 1.1f, 0));
    return statue.Rough(0.006f, 3).Faceted(0.05f, 6);
}

}  // namespace props
