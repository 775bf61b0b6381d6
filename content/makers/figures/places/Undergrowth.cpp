/*
 * Builds the small growth and wooden things of a wood: a far tree, fern, mushrooms, a log and a
 * notice board. Each function stands alone and returns a Shape around the origin for the caller to
 * place. Those that take a seed use it to vary turns, sizes or surface. Parts are mostly shaped at
 * the origin first and moved afterwards, so the order of the chained calls matters.
 */
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace props {

Shape FarTree(float height, unsigned seed, Colour leaves) {
    const float h = height;
    Shape tree = Shape::Bar({{0, -0.1f, 0}, {0, 0.5f * h, 0}}, {0.06f * h, 0.035f * h}, Hex(0x6E5040), 4, 0);
    for (int i = 0; i < 2; ++i) {
        // The lower crown is the larger one. It reaches down to about 0.32 of the height, so it
        // hides the trunk's end at 0.5.
        float size = h * (i ? 0.21f : 0.29f), y = h * (i ? 0.80f : 0.56f),
              turn = Chance(seed, unsigned(i)) * 6;
        vec3 at(std::sin(turn) * 0.07f * h, y, std::cos(turn) * 0.07f * h);
        tree.Add(Shape::Ball({0, 0, 0}, {size, size * 0.82f, size}, leaves, 6, 4, 0)
                     .Rough(size * 0.13f, seed + unsigned(i))
                     .Turned(turn * 57, {0, 1, 0})
                     .Moved(at)
                     .Tinted([=](vec3 p, Colour c) {
                         // Shades from cool below to warm above. This relies on the tint coming
                         // after Moved, when p.y is measured in the tree: the crown's middle gives
                         // 0.5 and its top about 0.91.
                         return c * Mix(Colour(0.66f, 0.74f, 0.82f), Colour(1.16f, 1.12f, 0.92f),
                                        glm::clamp((p.y - y) / (2 * size) + 0.5f, 0.0f, 1.0f));
                     })
                     .Faceted(0.08f, seed + 5));
    }
    return tree;
}

Shape Fern(float size, unsigned seed, Colour tint) {
    Shape fern;
    for (int i = 0; i < 6; ++i) {
        // Six steps of 1.05 radians go once around. The random turn uses key 1 for all fronds and
        // so rotates the whole fern; the lengths use keys 2 to 7 and differ by frond.
        float turn = float(i) * 1.05f + Chance(seed, 1) * 6,
              far = size * (0.8f + 0.35f * Chance(seed, unsigned(i) + 2));
        vec3 out(std::sin(turn), 0, std::cos(turn)), side(out.z, 0, -out.x);
        // A frond widens from the root to an arch at 0.42 of the size, then narrows to a tip that
        // hangs at 0.20.
        std::vector<std::vector<vec3>> rows = {
            {side * 0.03f * size, side * -0.03f * size},
            {out * 0.45f * far + side * 0.15f * size + vec3(0, 0.42f * size, 0),
             out * 0.45f * far - side * 0.15f * size + vec3(0, 0.42f * size, 0)},
            {out * far + vec3(0, 0.20f * size, 0) + side * 0.02f,
             out * far + vec3(0, 0.20f * size, 0) - side * 0.02f}};
        fern.Add(Shape::Cloth(
            rows, 0.01f, [=](float, float down) { return tint * (0.78f + 0.38f * down); }, 0));
    }
    return fern;
}

Shape Mushrooms(float size, unsigned seed, Colour cap) {
    Shape group;
    for (int i = 0; i < 4; ++i) {
        float tall = size * (0.45f + 0.5f * Chance(seed, unsigned(i))), turn = float(i) * 2.2f + float(seed),
              away = i ? 0.42f * size : 0;
        vec3 at(std::sin(turn) * away, 0, std::cos(turn) * away);
        // The cap's lower edge at 0.68 lies just under the stem's top at 0.70, so the two join
        // without a gap. Its width grows with the mushroom's height, but the stem's does not.
        group.Add(Shape::Loft({{at - vec3(0, 0.03f, 0), 0.09f * size, 0.09f * size, Hex(0xE8DCC0)},
                               {at + vec3(0, tall * 0.7f, 0), 0.07f * size, 0.07f * size, Hex(0xF6ECD4)},
                               {at + vec3(0, tall * 0.68f, 0), tall * 0.42f, tall * 0.42f, cap * 0.9f},
                               {at + vec3(0, tall * 0.86f, 0), tall * 0.30f, tall * 0.30f, cap},
                               {at + vec3(0, tall, 0), 0, 0, cap * 1.2f}},
                              6, 0));
    }
    return group;
}

Shape Log(float length, unsigned seed) {
    const Colour bark = Hex(0x86644A), moss = Hex(0x94B058);
    // The log is shaped upright, centred, laid along x and lifted, and only then tinted, so that
    // moss gathers on the side that ends up on top. It starts at a height of 0.42 and is full at
    // 0.58. Rings 0.01 apart at the ends keep the cut wood separate from the bark.
    Shape log =
        Shape::Loft({{{0, 0, 0}, 0.30f, 0.30f, Hex(0xD8B07C)},
                     {{0, 0.01f, 0}, 0.36f, 0.36f, bark},
                     {{0, length * 0.5f, 0}, 0.34f, 0.34f, bark * 1.05f},
                     {{0, length, 0}, 0.28f, 0.28f, bark},
                     {{0, length + 0.01f, 0}, 0.24f, 0.24f, Hex(0xD8B07C)}},
                    7, 0)
            .Rough(0.02f, seed)
            .Moved({0, -length / 2, 0})
            .Turned(90, {0, 0, 1})
            .Moved({0, 0.28f, 0})
            .Tinted([=](vec3 p, Colour c) { return Mix(c, moss, glm::smoothstep(0.42f, 0.58f, p.y)); });
    // Added after the tint, so this stub of a branch stays free of moss.
    return log.Add(
        Shape::Bar({{0.2f * length, 0.45f, 0}, {0.26f * length, 0.85f, 0.16f}}, {0.09f, 0.05f}, bark, 5, 0));
}

Shape Notice() {
    Shape notice = Shape::Box({0, 1.18f, 0}, {1.45f, 0.95f, 0.09f}, Hex(0xA87848), 0.012f);
    for (float x : {-0.58f, 0.58f})
        notice.Add(
            Shape::Bar({{x, -0.05f, -0.06f}, {x, 1.75f, -0.06f}}, {0.07f, 0.06f}, Hex(0x6E4E38), 5, 0));
    notice.Add(Shape::Box({0, 1.74f, 0.02f}, {1.7f, 0.08f, 0.42f}, Hex(0x8A5A3E), 0));
    notice.Add(Shape::Box({0, 1.20f, 0.06f}, {0.74f, 0.72f, 0.02f}, palette::Parchment, 0));
    // Every second line of writing is 0.10 shorter and shifted by 0.03, which leaves the right
    // edge ragged. The lines are centred at 0.075, in front of the paper's face at 0.07.
    for (int i = 0; i < 4; ++i)
        notice.Add(Shape::Box({-0.03f * float(i % 2), 1.42f - 0.13f * float(i), 0.075f},
                              {0.52f - 0.10f * float(i % 2), 0.03f, 0.01f}, Hex(0x6A5444), 0));
    return notice.Add(Shape::Ball({0.22f, 0.92f, 0.08f}, {0.07f, 0.07f, 0.02f}, palette::Rose, 6, 3, 0));
}

}  // namespace props
