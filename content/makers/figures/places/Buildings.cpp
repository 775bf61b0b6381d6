/*
 * Builds one timbered house as a single Shape, centred on the origin, with its front towards
 * positive z and the ground near y 0. Sizes, colours and options come from the Style, while the
 * seed only varies the tint of the roof rows. The number of bays is worked out once from the width
 * and shared by the long walls, posts, windows and door, which keeps them lined up when the width
 * changes.
 */
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace props {

Shape Longhouse(const Style& style, unsigned seed) {
    const float w = style.Width / 2, d = style.Depth / 2, high = style.Walls, rise = d * 0.98f, over = 0.42f;
    // The walls are lighter than asked for, to make up for the shade of the roof.
    const Colour wood = style.Wood, wall = style.Wall * 1.24f;
    // The footing spans y -0.05 to 0.37. Panels start at 0.3 and posts at 0.35, inside it, so no
    // gap shows at the foot of the walls.
    Shape house =
        Shape::Box({0, 0.16f, 0}, {style.Width + 0.24f, 0.42f, style.Depth + 0.24f}, Hex(0xA09C94), 0.04f);
    house.Add(Shape::Box({0, high / 2, 0}, {style.Width, high, style.Depth}, wall, 0));
    house.Add(Shape::Plate({{-d, 0}, {d, 0}, {0, rise}}, style.Width, 0, wall * 0.97f, wall * 0.97f)
                  .Turned(90, {0, 1, 0})
                  .Moved({0, high, 0}));
    auto beam = [&](vec3 a, vec3 b) { house.Add(Shape::Bar({a, b}, {0.10f, 0.10f}, wood, 4, 0)); };
    // A width of 9 gives 5 bays. A width of 3 would give only one, so the minimum of two applies.
    int bays = std::max(int(style.Width / 1.8f), 2);
    // The walls are made of panels, so that the dark of the corners does not spread over them.
    auto panels = [&](float length, float away, int count, float turn) {
        // Length 8 in 4 panels makes half 1 and puts the centres at -3, -1, 1 and 3. The move
        // comes before the turn, so the turn swings the whole row round to another wall.
        float half = length / float(count) / 2;
        for (int i = 0; i < count; ++i)
            house.Add(Shape::Plate({{-half, 0.3f}, {half, 0.3f}, {half, high}, {-half, high}}, 0.12f, 0.26f,
                                   wall, wall * 0.9f)
                          .Moved({half * float(2 * i + 1) - length / 2, 0, away})
                          .Turned(turn, {0, 1, 0}));
    };
    for (float turn : {0.0f, 180.0f}) panels(style.Width, d, bays, turn);
    for (float turn : {90.0f, 270.0f}) panels(style.Depth, w, 2, turn);
    for (float z : {-d, d}) {
        for (int i = 0; i <= bays; ++i) {
            float x = -w + style.Width * float(i) / float(bays);
            beam({x, 0.35f, z}, {x, high, z});
        }
        beam({-w, high, z}, {w, high, z});
    }
    for (float x : {-w, w}) {
        beam({x, high, -d}, {x, high, d});
        beam({x, 0.35f, 0}, {x, high + rise * 0.9f, 0});
        for (float z : {-d, d}) beam({x, high * 0.45f, z}, {x, high, z * 0.5f});
    }
    // Rows of the roof, each over the one below it.
    constexpr int rows = 5;
    // The length of the slope from ridge to wall, plus the eaves. Row 0 lies at the ridge, and
    // later rows run down and grow darker. The tint depends on the row but not on the side, so
    // both halves match.
    const float slope = std::atan2(rise, d), reach = std::sqrt(rise * rise + d * d) + over;
    for (float side : {1.0f, -1.0f})
        for (int i = 0; i < rows; ++i)
            house.Add(
                Shape::Box(
                    {0, 0.06f, 0}, {style.Width + 0.9f, style.Thatch ? 0.20f : 0.10f, reach / rows * 1.16f},
                    style.Roof * (1.12f - 0.055f * float(i) + 0.09f * (Chance(seed, unsigned(i)) - 0.5f)), 0)
                    .Turned(6, {1, 0, 0})
                    .Moved({0, 0.05f, reach * (float(i) + 0.5f) / rows})
                    .Turned(glm::degrees(slope), {1, 0, 0})
                    .Turned(side > 0 ? 0.0f : 180.0f, {0, 1, 0})
                    .Moved({0, high + rise, 0}));
    house.Add(
        Shape::Box({0, high + rise + 0.10f, 0}, {style.Width + 1.0f, 0.18f, 0.36f}, style.Roof * 0.82f, 0));
    if (style.Chimney)
        house
            .Add(Shape::Box({w * 0.55f, high + rise * 0.9f, -d * 0.3f}, {0.6f, 1.5f, 0.6f}, Hex(0xA89C94), 0))
            .Add(Shape::Box({w * 0.55f, high + rise * 0.9f + 0.78f, -d * 0.3f}, {0.74f, 0.14f, 0.74f},
                            Hex(0x857C78), 0));
    // Shutters at both sides of each window; a door to the front.
    auto window = [&](vec3 at, float turn) {
        // The fronts of shutters, frame and glass lie at 0.07, 0.10 and 0.12, so each narrower box
        // shows before the wider one behind it.
        Shape frame = Shape::Box({0, 0, 0}, {1.28f, 0.72f, 0.14f}, style.Shutters, 0);
        Shape glass = Shape::Box({0, 0, 0.06f}, {0.46f, 0.60f, 0.12f}, style.Window, 0);
        frame.Add(Shape::Box({0, 0, 0.03f}, {0.64f, 0.78f, 0.14f}, wood, 0))
            .Add(style.Lit ? glass.Glowing() : glass);
        house.Add(frame.Turned(turn, {0, 1, 0}).Moved(at));
    };
    for (int i = 0; i < bays; ++i) {
        float x = -w + style.Width * (float(i) + 0.5f) / float(bays);
        if (i != bays / 2) window({x, high * 0.60f, d}, 0);
        if (i % 2 == 0) window({x, high * 0.60f, -d}, 180);
    }
    for (float x : {-w, w})
        for (float z : {-d * 0.5f, d * 0.5f}) window({x, high * 0.60f, z}, x > 0 ? 90.0f : -90.0f);
    // Uses the same bays / 2 that the front windows skip. With 5 bays the door takes bay 2, in the
    // middle; with 4 bays and a width of 8 it stands at x 1.
    float door = -w + style.Width * (float(bays / 2) + 0.5f) / float(bays);
    return house.Add(Shape::Box({door, 0.86f, d}, {1.06f, 1.74f, 0.16f}, wood, 0))
        .Add(Shape::Box({door, 0.84f, d + 0.04f}, {0.84f, 1.56f, 0.14f}, style.Shutters * 0.9f, 0))
        .Add(Shape::Ball({door + 0.28f, 0.85f, d + 0.13f}, vec3(0.05f), palette::Brass, 5, 3, 0))
        .Add(Shape::Box({door, 0.06f, d + 0.34f}, {1.2f, 0.14f, 0.52f}, Hex(0xB4AEA4), 0));
}

}  // namespace props
