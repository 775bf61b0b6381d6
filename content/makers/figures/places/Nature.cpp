/*
 * Builds natural scenery and fire as coloured meshes out of balls, bars, lofts and cones. Several
 * builders step an angle around the middle and add one piece for each step, while sizes, turns and
 * tints vary through Chance, called with a seed and an index. Another index or a shifted seed
 * keeps one draw apart from the next. Boulders is put together from rocks, and leaves and blades
 * get their light from Lit. The ground is at height 0, and stems and trunks begin a little below
 * it.
 */
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace props {
namespace {
// Colours a shape by height: `from` up to the height `low`, `to` above `high`, and a blend between them.
Shape Lit(const Shape& shape, float low, float high, Colour from, Colour to) {
    // The shape's former colour is dropped, so tints set before this are lost. With low 1 and high
    // 3, a point at height 1.5 is a quarter of the way to the second colour. The two heights must
    // differ, since their distance divides.
    return shape.Tinted(
        [=](vec3 p, Colour) { return Mix(from, to, glm::clamp((p.y - low) / (high - low), 0.0f, 1.0f)); });
}
}  // namespace

Shape Rock(float size, unsigned seed, Colour tint, Colour moss) {
    auto chance = [&](unsigned i) { return Chance(seed, i); };
    vec3 radii = size * vec3(0.8f + 0.4f * chance(1), 0.62f + 0.3f * chance(2), 0.8f + 0.4f * chance(3));
    // The centre is raised by less than half the height radius, so the bottom of the ball hangs
    // below the ground until Bent pulls it up to -0.05. With a radius of 0.77 it would otherwise
    // reach down to about -0.42.
    Shape rock = Shape::Ball({0, 0, 0}, radii, tint, 7, 5, 0)
                     .Rough(size * 0.17f, seed)
                     .Turned(chance(4) * 360, {0.1f, 1, 0.1f});
    // The rock is flat at the ground, and has moss where its surface is level.
    rock = rock.Moved({0, radii.y * 0.45f, 0})
               .Bent([](vec3 p) { return vec3(p.x, std::max(p.y, -0.05f), p.z); })
               .Faceted(0.13f, seed + 9);
    // Moss comes after the shaping, because it depends on the final slope of each face. Tints
    // belong to points, so a point shared by several faces takes moss once for each of them.
    for (const Shape::Face& f : std::vector<Shape::Face>(rock.Faces)) {
        vec3 a = rock.Points[size_t(f.A)], b = rock.Points[size_t(f.B)], c = rock.Points[size_t(f.C)];
        vec3 n = glm::cross(b - a, c - a);
        // A face without area has no direction, and normalising its zero normal would put invalid
        // numbers into the colours.
        if (glm::length(n) < 1e-9f) continue;
        // Slopes steeper than about 44 degrees stay bare. Halfway, at a normal height of 0.835,
        // the share is 0.5 and moss makes up 0.425 of the colour.
        float share = glm::smoothstep(0.72f, 0.95f, glm::normalize(n).y);
        for (int i : {f.A, f.B, f.C}) rock.Tints[size_t(i)] = Mix(rock.Tints[size_t(i)], moss, share * 0.85f);
    }
    return rock;
}

Shape Boulders(float reach, int count, unsigned seed, Colour tint, Colour moss) {
    Shape all;
    for (int i = 0; i < count; ++i) {
        // A step of 2.4 radians is about 137 degrees, so the rocks do not fall into line after a
        // few steps. The draw with index 40 is the same for all of them and turns the whole group.
        float turn = i * 2.4f + Chance(seed, 40) * 6,
              away = i == 0 ? 0.1f : 0.62f + 0.3f * Chance(seed, unsigned(i));
        float size = reach * (i == 0 ? 0.62f : 0.22f + 0.20f * Chance(seed + 3, unsigned(i)));
        all.Add(
            Rock(size, seed + unsigned(i) * 7, tint * (0.92f + 0.14f * Chance(seed, unsigned(i) + 20)), moss)
                .Moved({std::sin(turn) * away * reach, 0, std::cos(turn) * away * reach}));
    }
    return all;
}

// The trunk reaches only 0.58 of the height, and the crown covers its end. The lean moves both, so
// the leaves stay on top of the trunk.
Shape Tree(float height, unsigned seed, Colour leaves) {
    float h = height;
    vec3 lean((Chance(seed, 1) - 0.5f) * 0.16f * h, 0, (Chance(seed, 2) - 0.5f) * 0.16f * h);
    Colour bark = Hex(0x7A5640);
    Shape tree = Shape::Bar({{0, -0.05f, 0},
                             vec3(0, 0.09f * h, 0),
                             lean * 0.4f + vec3(0, 0.30f * h, 0),
                             lean + vec3(0, 0.58f * h, 0)},
                            {0.105f * h, 0.058f * h, 0.044f * h, 0.028f * h}, bark, 6, 25);
    for (int i = 0; i < 3; ++i) {
        float turn = i * 2.1f + Chance(seed, 5) * 6;
        tree.Add(
            Shape::Bar({{0, 0.02f * h, 0}, {std::sin(turn) * 0.13f * h, -0.02f, std::cos(turn) * 0.13f * h}},
                       {0.035f * h, 0.012f * h}, bark * 0.9f, 4));
    }
    int puffs = 5;
    // Four puffs form a ring at quarter turns, and the one with index 4 sits above them. Changing
    // the number of puffs means changing that test too.
    for (int i = 0; i < puffs; ++i) {
        float turn = i * 1.5708f + Chance(seed, 7) * 6;
        vec3 at = lean + (i == 4 ? vec3(0, 0.82f * h, 0)
                                 : vec3(std::sin(turn) * 0.17f * h,
                                        (0.60f + 0.08f * Chance(seed, unsigned(i) + 9)) * h,
                                        std::cos(turn) * 0.17f * h));
        float size = h * (i == 4 ? 0.19f : 0.185f + 0.05f * Chance(seed, unsigned(i) + 20));
        Shape puff = Shape::Ball({0, 0, 0}, {size, size * 0.86f, size}, leaves, 6, 4, 0)
                         .Rough(size * 0.13f, seed + unsigned(i))
                         .Turned(Chance(seed, unsigned(i)) * 300, {0, 1, 0})
                         .Moved(at);
        // The light runs over the height of this puff alone, so each puff has a dark underside
        // even high in the crown. The puff must already be in place, since Lit compares absolute
        // heights.
        tree.Add(Lit(puff, at.y - size, at.y + size, leaves * Colour(0.66f, 0.74f, 0.82f),
                     leaves * Colour(1.16f, 1.12f, 0.92f))
                     .Faceted(0.08f, seed + 60 + unsigned(i)));
    }
    return tree;
}

// Four overlapping tiers hide the end of the trunk at 0.45 of the height. The last tier starts at
// 0.64 and is 0.36 tall, so its tip is exactly at the given height.
Shape Pine(float height, unsigned seed, Colour needles) {
    float h = height;
    Shape tree =
        Shape::Bar({{0, -0.05f, 0}, {0, 0.45f * h, 0}}, {0.050f * h, 0.028f * h}, Hex(0x6A4A38), 5, 25);
    int tiers = 4;
    for (int i = 0; i < tiers; ++i) {
        float t = i / float(tiers - 1), low = h * glm::mix(0.16f, 0.64f, t),
              wide = h * glm::mix(0.245f, 0.115f, t), tall = h * glm::mix(0.36f, 0.36f, t);
        Colour dark = needles * Colour(0.62f, 0.70f, 0.80f), light = needles * Colour(1.15f, 1.12f, 0.95f);
        Shape tier =
            Shape::Loft({{{0, low + 0.03f * h, 0}, wide * 0.45f, wide * 0.45f, dark * 0.6f},
                         {{0, low, 0}, wide, wide, light},
                         {{0, low + tall * 0.48f, 0}, wide * 0.42f, wide * 0.42f, Mix(dark, needles, 0.7f)},
                         {{0, low + tall, 0}, 0, 0, dark}},
                        8, 0);
        // Every second tip hangs lower.
        tier = tier.Bent([=](vec3 p) {
            // The rim is at distance 1 and the other rings are at 0.45 or less, so only the rim
            // passes 0.8 and moves.
            float away = std::sqrt(p.x * p.x + p.z * p.z) / wide;
            // The eight rim points are 45 degrees apart, and four times that is half a wave, so
            // the sign flips from tip to tip. The bend comes before Turned, which would shift the
            // tips along the wave and could flatten it.
            return p - vec3(0, away > 0.8f ? 0.035f * h * std::sin(std::atan2(p.x, p.z) * 4 + 0.8f) : 0, 0);
        });
        tree.Add(tier.Turned(Chance(seed, unsigned(i)) * 90, {0, 1, 0})
                     .Rough(0.008f * h, seed)
                     .Faceted(0.07f, seed + unsigned(i)));
    }
    return tree;
}

Shape DeadTree(float height, unsigned seed) {
    float h = height;
    Colour bark = Hex(0x5C4E4E);
    Shape tree = Shape::Bar({{0, -0.05f, 0},
                             {0.02f * h, 0.25f * h, 0},
                             {-0.03f * h, 0.55f * h, 0.02f * h},
                             {0.05f * h, 0.80f * h, 0},
                             {0.02f * h, h, 0.04f * h}},
                            {0.085f * h, 0.055f * h, 0.042f * h, 0.026f * h, 0.004f * h}, bark, 6, 0);
    for (int i = 0; i < 5; ++i) {
        // Higher branches are shorter: the first leaves at 0.36 of the height with a reach of
        // 0.34, the fifth at 0.80 with a reach of 0.18.
        float turn = i * 2.2f + Chance(seed, 3) * 6, y = (0.36f + 0.11f * i) * h,
              reach = h * (0.34f - 0.04f * i);
        vec3 out(std::sin(turn), 0, std::cos(turn));
        vec3 knee = vec3(0, y, 0) + out * reach * 0.55f + vec3(0, 0.10f * h, 0);
        tree.Add(Shape::Bar({{0, y, 0}, knee, knee + out * reach * 0.35f + vec3(0, 0.13f * h, 0)},
                            {0.030f * h, 0.019f * h, 0.003f * h}, bark * (0.95f + 0.05f * i), 4, 0));
        tree.Add(Shape::Bar({knee, knee + vec3(out.z, 0.6f, -out.x) * reach * 0.34f},
                            {0.013f * h, 0.002f * h}, bark, 4, 0));
    }
    return tree;
}

Shape Bush(float size, unsigned seed, Colour leaves) {
    Shape bush;
    for (int i = 0; i < 3; ++i) {
        float turn = i * 2.1f + Chance(seed, 2) * 6, r = size * (0.50f + 0.16f * Chance(seed, unsigned(i)));
        // The puff extends 0.8 r up and down from 0.55 r, so it sinks 0.25 r into the ground, and
        // its top at 1.35 r comes close to the end of the blend.
        vec3 at(std::sin(turn) * size * 0.36f, r * 0.55f, std::cos(turn) * size * 0.36f);
        Shape puff = Shape::Ball({0, 0, 0}, {r, r * 0.8f, r}, leaves, 6, 4, 0)
                         .Rough(r * 0.14f, seed + unsigned(i))
                         .Moved(at);
        bush.Add(
            Lit(puff, 0, r * 1.4f, leaves * Colour(0.62f, 0.70f, 0.80f), leaves * Colour(1.15f, 1.12f, 0.92f))
                .Faceted(0.08f, seed));
    }
    return bush;
}

Shape Grass(float size, unsigned seed, Colour tint) {
    Shape tuft;
    for (int i = 0; i < 4; ++i) {
        float turn = i * 1.7f + Chance(seed, 1) * 6, away = 0.35f * size;
        vec3 foot(std::sin(turn) * away * 0.5f, -0.03f, std::cos(turn) * away * 0.5f);
        Shape blade = Shape::Cone(
            foot,
            foot + vec3(std::sin(turn) * away, size * (0.8f + 0.5f * Chance(seed, unsigned(i) + 3)),
                        std::cos(turn) * away),
            size * 0.13f, tint, 3, 0);
        tuft.Add(Lit(blade, 0, size, tint * 0.85f, tint * Colour(1.25f, 1.2f, 0.95f)));
    }
    return tuft;
}

Shape Flowers(float size, unsigned seed, Colour petals) {
    Shape patch;
    for (int i = 0; i < 4; ++i) {
        // Three neighbouring seeds with one index give x, height and z their own draws. Stem and
        // petals have a fixed thickness, so size changes only the spread and the height.
        vec3 at((Chance(seed, unsigned(i)) - 0.5f) * size * 2,
                size * (0.45f + 0.3f * Chance(seed + 1, unsigned(i))),
                (Chance(seed + 2, unsigned(i)) - 0.5f) * size * 2);
        patch.Add(Shape::Bar({{at.x, -0.02f, at.z}, at}, {0.010f, 0.008f}, Hex(0x4E7A3A), 3));
        patch.Add(Shape::Loft({{at - vec3(0, 0.02f, 0), 0.015f, 0.015f, petals * 0.8f},
                               {at + vec3(0, 0.02f, 0), 0.058f, 0.058f, petals},
                               {at + vec3(0, 0.035f, 0), 0, 0, Hex(0xFFE08A)}},
                              5, 0));
    }
    return patch;
}

Shape Stump(unsigned seed) {
    Colour bark = Hex(0x7A5640);
    Shape stump = Shape::Loft({{{0, -0.05f, 0}, 0.52f, 0.50f, bark * 0.8f},
                               {{0, 0.10f, 0}, 0.36f, 0.36f, bark},
                               {{0, 0.52f, 0}, 0.32f, 0.33f, bark * 1.1f},
                               {{0, 0.56f, 0}, 0.30f, 0.31f, Hex(0xC99A64)},
                               {{0, 0.565f, 0}, 0, 0, Hex(0xE2BE86)}},
                              9, 0)
                      .Rough(0.02f, seed)
                      .Faceted(0.08f, seed);
    for (int i = 0; i < 4; ++i) {
        float turn = i * 1.6f + 0.4f;
        stump.Add(Shape::Bar({{std::sin(turn) * 0.25f, 0.10f, std::cos(turn) * 0.25f},
                              {std::sin(turn) * 0.68f, -0.04f, std::cos(turn) * 0.68f}},
                             {0.10f, 0.03f}, bark * 0.92f, 5, 0));
    }
    stump.Add(
        Shape::Bar({{0.06f, 0.55f, 0.02f}, {0.30f, 1.12f, -0.10f}}, {0.028f, 0.024f}, Hex(0x9A6A40), 5));
    // The head is turned at the origin and then moved to the handle. Its tilt of 22 degrees
    // follows the handle, which goes 0.24 sideways over a rise of 0.57.
    stump.Add(Shape::Plate({{-0.04f, 0.09f},
                            {0.04f, 0.09f},
                            {0.15f, 0.16f},
                            {0.17f, -0.10f},
                            {0.04f, -0.05f},
                            {-0.04f, -0.05f}},
                           0.05f, 0.018f, Hex(0x7F8B98), Hex(0xD6E0E8))
                  .Turned(180, {0, 1, 0})
                  .Turned(-22, {0, 0, 1})
                  .Moved({0.05f, 0.62f, 0.02f}));
    return stump;
}

Shape Flame(float size, unsigned seed) {
    Shape flame;
    const Colour core = Hex(0xFFF0B0), middle = Hex(0xFFB040), rim = Hex(0xE8602A);
    for (int i = 0; i < 5; ++i) {
        float turn = i * 1.2566f + Chance(seed, 2) * 6, away = i == 0 ? 0 : 0.20f * size,
              tall = size * (i == 0 ? 1.0f : 0.52f + 0.24f * Chance(seed, unsigned(i) + 5)),
              wide = size * (i == 0 ? 0.24f : 0.14f);
        vec3 at(std::sin(turn) * away, 0, std::cos(turn) * away),
            bend(std::sin(turn * 2) * 0.07f * size, 0, std::cos(turn * 3) * 0.07f * size);
        // The bend is added at 0.6 of the height and taken back beyond the middle at the tip, so
        // each tongue is curved like an S.
        flame.Add(Shape::Loft({{at, wide * 0.55f, wide * 0.55f, core},
                               {at + vec3(0, tall * 0.25f, 0), wide, wide, Mix(core, middle, 0.5f)},
                               {at + bend + vec3(0, tall * 0.6f, 0), wide * 0.62f, wide * 0.62f, middle},
                               {at - bend * 0.6f + vec3(0, tall, 0), 0, 0, rim}},
                              6, 0)
                      .Glowing());
    }
    return flame;
}

}  // namespace props
