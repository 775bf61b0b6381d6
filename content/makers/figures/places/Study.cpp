/*
 * Builds the furniture and props of a study from boxes, lofts, bars and cones. Each function
 * returns one Shape around the origin with the ground at y = 0, and leaves placing it to the
 * caller. Books is the shared piece: Bookshelf stands rows of it on its boards and Desk lays one
 * on its side. Where a seed is taken, it goes to Chance to vary sizes and colours, and the colours
 * above the functions tie the pieces together.
 */
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace props {
namespace {
const Colour Oak = Hex(0x8E5E3E), DarkOak = Hex(0x5E4030), Brass = palette::Brass, Ink = Hex(0x28385C),
             Iron = Hex(0x5C6672), Paper = palette::Parchment;
const Colour Leather[] = {Hex(0xA8483E), Hex(0x3E7A84), Hex(0xC8963C),
                          Hex(0x6A5A94), Hex(0x6E8E4A), Hex(0xD8C8A4)};
}  // namespace

Shape Books(float length, float tall, unsigned seed) {
    Shape row;
    unsigned i = 0;
    // Widths run from 0.12 to 0.23, and the last book is cut to what is left of the length.
    // Stopping 0.06 before the end avoids a sliver; a length of 0.06 or less gives an empty shape.
    for (float x = 0; x < length - 0.06f; ++i) {
        float wide = std::min(0.12f + 0.11f * Chance(seed, i), length - x),
              high = tall * (0.72f + 0.26f * Chance(seed + 1, i));
        // About one book in eight is left out, but x still moves on by its width, so a gap shows.
        // The factor 5.99 keeps the index at 5 or below, within the six leathers.
        if (Chance(seed + 2, i) > 0.12f)
            row.Add(Shape::Box({x + wide / 2 - length / 2, high / 2, 0}, {wide * 0.94f, high, 0.34f},
                               Leather[size_t(Chance(seed + 3, i) * 5.99f)], 0));
        x += wide;
    }
    return row;
}

Shape Bookshelf(unsigned seed) {
    // Books on both sides, since players may see the shelf from either.
    Shape shelf = Shape::Box({0, 1.22f, 0}, {3.4f, 2.4f, 0.08f}, DarkOak, 0);
    for (float x : {-1.72f, 0.0f, 1.72f}) shelf.Add(Shape::Box({x, 1.22f, 0}, {0.12f, 2.44f, 0.84f}, Oak, 0));
    for (int i = 0; i < 4; ++i)
        shelf.Add(Shape::Box({0, 0.10f + 0.76f * float(i), 0}, {3.4f, 0.09f, 0.80f}, Oak * 1.06f, 0));
    shelf.Add(Shape::Box({0, 2.50f, 0}, {3.7f, 0.14f, 0.96f}, Oak * 1.12f, 0.02f));
    // Twelve rows take the seeds from seed to seed + 11. A board's top lies at 0.145 + 0.76 * row,
    // so books placed at 0.15 stand just on it. Each bay is 1.60 wide between the uprights, which
    // leaves room for 1.52 of books; change these numbers together.
    for (int row = 0; row < 3; ++row)
        for (float x : {-0.86f, 0.86f})
            for (float z : {-0.20f, 0.20f})
                shelf.Add(Books(1.52f, 0.60f, seed + unsigned(row * 4 + (x > 0) * 2 + (z > 0)))
                              .Moved({x, 0.15f + 0.76f * float(row), z}));
    return shelf;
}

Shape Desk(unsigned seed) {
    Shape desk = Shape::Box({0, 0.88f, 0}, {3.0f, 0.10f, 1.15f}, Oak * 1.1f, 0.02f);
    for (float x : {-1.15f, 1.15f}) desk.Add(Shape::Box({x, 0.42f, 0}, {0.62f, 0.84f, 0.95f}, Oak, 0.012f));
    desk.Add(Shape::Box({0, 0.55f, -0.42f}, {1.7f, 0.58f, 0.08f}, DarkOak, 0));
    for (float x : {-1.15f, 1.15f})
        for (float y : {0.26f, 0.60f})
            desk.Add(Shape::Box({x, y, 0.485f}, {0.46f, 0.26f, 0.03f}, Oak * 1.2f, 0))
                .Add(Shape::Ball({x, y, 0.52f}, vec3(0.04f), Brass, 4, 3, 0));
    // A sloped sheet, half copied.
    desk.Add(Shape::Box({0, 0, 0}, {1.05f, 0.05f, 0.78f}, DarkOak, 0)
                 .Add(Shape::Box({0, 0.035f, 0}, {0.84f, 0.02f, 0.62f}, Paper, 0))
                 .Turned(14, {1, 0, 0})
                 .Moved({-0.1f, 1.03f, 0}));
    // The lines of writing are tilted by the same 14 degrees and raised by the same 1.03 as the
    // sheet, or they would sink into it. Before the tilt the paper's top is at 0.045 and the ink
    // begins at 0.0495.
    for (int i = 0; i < 4; ++i)
        desk.Add(Shape::Box({0, 0.052f, -0.20f + 0.11f * float(i)},
                            {0.62f - 0.08f * float(i), 0.005f, 0.025f}, Ink, 0)
                     .Turned(14, {1, 0, 0})
                     .Moved({-0.15f, 1.03f, 0}));
    desk.Add(Shape::Loft({{{0.78f, 0.93f, 0.2f}, 0.11f, 0.11f, Ink},
                          {{0.78f, 1.06f, 0.2f}, 0.10f, 0.10f, Ink * 1.4f},
                          {{0.78f, 1.10f, 0.2f}, 0.05f, 0.05f, Brass}},
                         7, 0));
    desk.Add(Shape::Cone({0.80f, 1.05f, 0.2f}, {1.02f, 1.62f, 0.05f}, 0.055f, Hex(0xF6F0E0), 4, 0));
    // The turn makes the row a pile. It is 0.5 long and centred, so at 1.18 its lowest side meets
    // the desk top at 0.93.
    return desk.Add(Books(0.5f, 0.34f, seed).Turned(90, {0, 0, 1}).Moved({-1.12f, 1.18f, -0.1f}));
}

Shape InkBarrel() {
    Shape barrel = Barrel(1.2f).Moved({0.08f, 0, 0});
    barrel.Add(
        Shape::Loft({{{0.08f, 1.16f, 0}, 0.32f, 0.32f, Ink}, {{0.08f, 1.18f, 0}, 0, 0, Ink * 1.5f}}, 9, 0));
    // Spilled ink, and a quill.
    barrel.Add(Shape::Box({0.08f, 0.82f, 0.46f}, {0.20f, 0.62f, 0.04f}, Ink, 0))
        .Add(Shape::Loft(
            {{{0.2f, 0.005f, 0.55f}, 0.42f, 0.30f, Ink}, {{0.2f, 0.03f, 0.55f}, 0, 0, Ink * 1.3f}}, 9, 0));
    barrel.Add(Shape::Cone({-0.05f, 1.1f, 0.05f}, {-0.42f, 2.0f, -0.12f}, 0.10f, Hex(0xF6F0E0), 4, 0));
    return barrel.Add(Barrel(0.62f).Turned(40, {0, 1, 0}).Moved({-0.62f, 0, 0.28f}));
}

Shape PillarLamp(Colour stone) {
    Shape pillar = Shape::Box({0, 0.14f, 0}, {1.12f, 0.30f, 1.12f}, stone * 0.9f, 0.05f);
    pillar.Add(Shape::Loft({{{0, 0.28f, 0}, 0.40f, 0.40f, stone},
                            {{0, 1.75f, 0}, 0.32f, 0.32f, stone * 1.05f},
                            {{0, 1.95f, 0}, 0.52f, 0.52f, stone * 1.12f, 0.6f},
                            {{0, 2.10f, 0}, 0.52f, 0.52f, stone * 1.15f, 0.6f}},
                           8, 20));
    // The four rods lean inwards and end at 2.85, a little above the lower edge of the cap at
    // 2.84, so that no gap shows.
    for (float x : {-0.34f, 0.34f})
        for (float z : {-0.34f, 0.34f})
            pillar.Add(
                Shape::Bar({{x, 2.1f, z}, {x * 0.9f, 2.85f, z * 0.9f}}, {0.035f, 0.03f}, Brass * 0.8f, 4));
    pillar.Add(Shape::Loft({{{0, 2.84f, 0}, 0.46f, 0.46f, Brass * 0.8f, 0.8f},
                            {{0, 3.05f, 0}, 0.10f, 0.10f, Brass, 0.4f},
                            {{0, 3.2f, 0}, 0, 0, Brass * 1.2f}},
                           8, 0));
    return pillar.Add(Flame(0.66f, 5).Moved({0, 2.12f, 0}));
}

Shape Salt(unsigned seed) {
    Shape block;
    const Colour white = Hex(0xF4F0F0), blue = Hex(0xB8CCDC);
    // Crystal 0 is the tall one in the middle. The other five stand 0.46 away, and their steps of
    // 1.25 radians add up to nearly a full circle.
    for (int i = 0; i < 6; ++i) {
        float turn = float(i) * 1.25f, away = i ? 0.46f : 0,
              tall = i ? 0.55f + 0.5f * Chance(seed, unsigned(i)) : 1.55f, wide = i ? 0.24f : 0.42f;
        vec3 foot(std::sin(turn) * away, -0.05f, std::cos(turn) * away);
        // Each upper ring moves outwards in proportion to the foot, so the outer crystals lean
        // away by up to 0.161 and the middle one stays upright. The turn by 31 degrees comes after
        // this and goes around the origin, so it also shifts where an outer crystal stands.
        block.Add(Shape::Loft({{foot, wide, wide, blue, 1},
                               {foot + vec3(foot.x * 0.3f, tall * 0.8f, foot.z * 0.3f), wide * 0.86f,
                                wide * 0.86f, white, 1},
                               {foot + vec3(foot.x * 0.35f, tall, foot.z * 0.35f), wide * 0.4f, wide * 0.4f,
                                Colour(1), 1}},
                              4, 0)
                      .Turned(float(i) * 31, {0, 1, 0})
                      .Faceted(0.05f, seed));
    }
    return block;
}

Shape Cage() {
    Shape cage = Shape::Box({0, 0.08f, 0}, {1.66f, 0.16f, 1.66f}, DarkOak, 0.02f);
    // One side is built at positive z and turned in quarters around the origin, which carries the
    // single post at (0.76, 0.76) to all four corners.
    for (float turn : {0.0f, 90.0f, 180.0f, 270.0f}) {
        cage.Add(
            Shape::Box({0.76f, 0.9f, 0.76f}, {0.14f, 1.6f, 0.14f}, Iron * 0.8f, 0).Turned(turn, {0, 1, 0}));
        cage.Add(Shape::Box({0, 1.72f, 0.74f}, {1.66f, 0.14f, 0.18f}, DarkOak * 1.3f, 0.02f)
                     .Turned(turn, {0, 1, 0}));
        // The bars stand at -0.46, -0.15, 0.16 and 0.47. Both ends reach 0.01 into the wood, from
        // 0.15 below the floor's top at 0.16 to 1.66 above the beam's underside at 1.65.
        for (int i = 0; i < 4; ++i)
            cage.Add(Shape::Bar({{-0.46f + 0.31f * float(i), 0.15f, 0.76f},
                                 {-0.46f + 0.31f * float(i), 1.66f, 0.76f}},
                                {0.042f, 0.042f}, Iron, 5)
                         .Turned(turn, {0, 1, 0}));
    }
    // Bars on top, since the camera looks down on the cage.
    for (int i = 0; i < 4; ++i)
        cage.Add(
            Shape::Bar({{-0.46f + 0.31f * float(i), 1.72f, -0.7f}, {-0.46f + 0.31f * float(i), 1.72f, 0.7f}},
                       {0.042f, 0.042f}, Iron * 1.3f, 5));
    cage.Add(Shape::Box({0, 1.74f, 0}, {1.5f, 0.05f, 0.12f}, Iron * 1.1f, 0));
    // Weed that has grown in the cage.
    for (int i = 0; i < 3; ++i)
        cage.Add(Grass(0.3f, unsigned(i), Hex(0x5E9A6A))
                     .Moved({-0.4f + 0.4f * float(i), 0.16f, 0.3f - 0.3f * float(i % 2)}));
    return cage;
}

}  // namespace props
