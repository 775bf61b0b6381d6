/*
 * Makes props for the waterside: a tree with hanging branches, a jetty, a raft, a rack of nets and
 * a heap of luggage. Each function joins bars, boxes, balls and the like into one Shape around the
 * origin and returns it, and the caller places and turns it. They share nothing but three colours.
 * Where there is a seed, it picks the details that vary from one piece to the next.
 */
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace props {
namespace {
const Colour Plank = Hex(0xB8946C), Post = Hex(0x70543E), Rope = Hex(0xD8BC88);
}

Shape Willow(float height, unsigned seed) {
    const float h = height;
    const Colour leaves = Hex(0xA8BE62);
    Shape tree = Shape::Bar({{0, -0.1f, 0}, {0.03f * h, 0.25f * h, 0}, {-0.02f * h, 0.62f * h, 0.02f * h}},
                            {0.10f * h, 0.07f * h, 0.05f * h}, Hex(0x7E6650), 6, 0);
    // The crown is moved up before it is tinted, because the tint reads final heights: it spans
    // 0.56 h to 0.96 h, which maps to a brightness from 0.72 to 1.22.
    Shape crown = Shape::Ball({0, 0, 0}, {0.34f * h, 0.20f * h, 0.34f * h}, leaves, 9, 4, 0)
                      .Rough(0.03f * h, seed)
                      .Moved({0, 0.76f * h, 0});
    tree.Add(
        crown.Tinted([=](vec3 p, Colour c) { return c * (0.72f + 0.5f * (p.y - 0.56f * h) / (0.4f * h)); })
            .Faceted(0.08f, seed));
    // Branches that hang down to the water.
    for (int i = 0; i < 15; ++i) {
        // Fifteen steps of 0.4189 make a full turn of 6.28, and the reach alternates between 0.30
        // h and 0.37 h. With h = 3 the first branch starts 0.77 out at a height of 2.34 and ends
        // 1.01 out, between 0.42 and 1.08 above the ground.
        float turn = float(i) * 0.4189f, away = (0.30f + 0.07f * float(i % 2)) * h,
              low = (0.14f + 0.22f * Chance(seed, unsigned(i))) * h;
        vec3 out(std::sin(turn), 0, std::cos(turn)), side(out.z, 0, -out.x);
        tree.Add(Shape::Cone(out * away * 0.86f + vec3(0, 0.78f * h, 0), out * away * 1.12f + vec3(0, low, 0),
                             0.085f * h, leaves, 3, 0)
                     .Tinted([=](vec3 p, Colour c) { return c * (0.68f + 0.45f * p.y / h); }));
    }
    return tree;
}

Shape Jetty(float length) {
    Shape jetty;
    // Rounds down, so the planks stay within the length: 6.2 / 0.42 gives 14, and the last one
    // ends at about 5.86. A length below 0.42 gives no planks.
    const int planks = int(length / 0.42f);
    for (int i = 0; i < planks; ++i)
        jetty.Add(Shape::Box({0.03f * float(i % 3), 0.05f, 0.2f + 0.42f * float(i)}, {2.2f, 0.09f, 0.39f},
                             Plank * (0.92f + 0.16f * Chance(4, unsigned(i))), 0));
    for (float z = 0.8f; z < length; z += 2.1f)
        for (float x : {-1.12f, 1.12f}) {
            // The third point, with a radius of 0.02, closes the post with a blunt tip.
            jetty.Add(
                Shape::Bar({{x, -1.4f, z}, {x, 0.62f, z}, {x, 0.70f, z}}, {0.13f, 0.11f, 0.02f}, Post, 6, 0));
            jetty.Add(Shape::Box({x, 0.38f, z}, {0.28f, 0.10f, 0.28f}, Rope, 0));
        }
    return jetty;
}

Shape Raft() {
    Shape raft;
    // Logs 0.4 apart with a radius of 0.20 just touch. They reach down to -0.14, so the raft dips
    // into the water when its origin is set at the water level.
    for (int i = 0; i < 7; ++i)
        raft.Add(Shape::Bar({{-2.1f, 0.06f, -1.2f + 0.4f * float(i)}, {2.1f, 0.06f, -1.2f + 0.4f * float(i)}},
                            {0.20f, 0.20f}, Plank * (0.9f + 0.12f * float(i % 2)), 6, 25));
    for (float x : {-1.5f, 1.5f}) raft.Add(Shape::Box({x, 0.27f, 0}, {0.22f, 0.08f, 2.8f}, Post, 0));
    // A bench, a pole and a lantern.
    return raft.Add(Shape::Box({0.4f, 0.56f, 0}, {0.42f, 0.08f, 1.6f}, Plank, 0))
        .Add(Shape::Box({0.4f, 0.38f, 0}, {0.10f, 0.34f, 1.3f}, Post, 0))
        .Add(Shape::Bar({{-1.7f, 0.2f, 0.9f}, {-1.7f, 2.3f, 0.9f}}, {0.06f, 0.05f}, Post, 5))
        .Add(Shape::Ball({-1.7f, 2.05f, 0.70f}, {0.16f, 0.20f, 0.16f}, Hex(0xFFE0A0), 6, 4, 0).Glowing());
}

Shape Nets(unsigned seed) {
    Shape rack;
    // The two legs of a pair cross at a height of about 1.45, and the pole at 1.52 lies in the
    // fork above.
    for (float x : {-1.5f, 0.0f, 1.5f})
        for (float z : {-0.45f, 0.45f})
            rack.Add(Shape::Bar({{x, 0, z}, {x, 1.62f, -z * 0.12f}}, {0.055f, 0.045f}, Post, 4, 0));
    rack.Add(Shape::Bar({{-1.7f, 1.52f, 0}, {1.7f, 1.52f, 0}}, {0.045f, 0.045f}, Plank, 4));
    // A net of cords, with red floats.
    for (int i = 0; i < 12; ++i) {
        // Cords start 0.264 apart and end at uneven heights between 0.35 and 0.60, so the lower
        // edge of the net is ragged.
        float x = -1.45f + 0.264f * float(i), low = 0.35f + 0.25f * Chance(seed, unsigned(i));
        rack.Add(Shape::Bar({{x, 1.52f, 0.05f}, {x + 0.1f, low, 0.20f}}, {0.018f, 0.018f}, Rope * 0.9f, 3));
    }
    for (float y : {0.65f, 0.95f, 1.25f})
        rack.Add(Shape::Bar({{-1.42f, y, 0.15f}, {0, y - 0.08f, 0.16f}, {1.50f, y, 0.15f}},
                            {0.017f, 0.017f, 0.017f}, Rope * 0.9f, 3));
    for (int i = 0; i < 4; ++i)
        rack.Add(Shape::Ball({-1.1f + 0.7f * float(i), 0.48f, 0.2f}, vec3(0.09f), Hex(0xD8603E), 5, 3, 0));
    return rack;
}

Shape Luggage(unsigned seed) {
    Shape heap;
    const Colour hides[] = {Hex(0x9A5E3C), Hex(0x5E7E8A), Hex(0xB8884C), Hex(0x8A4A52)};
    for (int i = 0; i < 4; ++i) {
        float wide = 0.72f + 0.25f * Chance(seed, unsigned(i)),
              tall = 0.40f + 0.16f * Chance(seed + 1, unsigned(i));
        // Adding the seed shifts the colours, but four boxes in a row still get four different
        // ones. The box stands on 0, so it can be stacked by its base.
        Shape box = Shape::Box({0, tall / 2, 0}, {wide, tall, 0.50f}, hides[(unsigned(i) + seed) % 4], 0.03f);
        for (float x : {-0.24f, 0.24f})
            box.Add(Shape::Box({x, tall / 2, 0}, {0.07f, tall + 0.03f, 0.53f}, Hex(0xE0C08A), 0));
        box.Add(Shape::Box({0, tall + 0.05f, 0}, {0.22f, 0.05f, 0.06f}, Post, 0));
        // Turned before it is moved, so a box spins in place and doesn't swing around the heap.
        // Three boxes form a ring, about a third of a turn apart, and the fourth lies on them at
        // 0.5. The hat sits at 1.06, the top of the tallest fourth box: 0.5 + 0.56.
        heap.Add(box.Turned(float(i) * 47 + float(seed) * 20, {0, 1, 0})
                     .Moved(i == 3 ? vec3(0, 0.5f, 0)
                                   : vec3(0.62f * std::sin(float(i) * 2.1f), 0,
                                          0.55f * std::cos(float(i) * 2.1f))));
    }
    // A hat on top.
    return heap.Add(Shape::Loft({{{0, 1.06f, 0}, 0.30f, 0.30f, Hex(0x4A4E5A)},
                                 {{0, 1.10f, 0}, 0.17f, 0.17f, Hex(0x545A68)},
                                 {{0, 1.32f, 0}, 0.15f, 0.15f, Hex(0x5E6676)}},
                                8, 0));
}

}  // namespace props
