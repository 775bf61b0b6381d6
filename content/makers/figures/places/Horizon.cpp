/*
 * Builds a castle out of simple solids for the far background. Tower and Wall work around their
 * own origin and only then move the result into place. Castle merges those results with the gate
 * and the main building into one Shape, which becomes the single part of a Model. AllOnHorizon
 * hands out the builder itself, so a castle is made only when a caller runs it.
 */
#include "figures/places/Horizon.h"

#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace {
const Colour Stone = Hex(0xC8BCA8), Roof = Hex(0x4A6A9A), Window = Hex(0xFFD890), Flag = Hex(0xC8404A);

// A round tower with a pointed roof, a ring of battlements below it and lit windows.
Shape Tower(vec3 at, float radius, float height, unsigned seed) {
    Shape tower = Shape::Loft({{{0, -0.6f, 0}, radius * 1.15f, radius * 1.15f, Stone * 0.7f},
                               {{0, height * 0.3f, 0}, radius, radius, Stone * 0.92f},
                               {{0, height, 0}, radius * 0.94f, radius * 0.94f, Stone},
                               {{0, height + 0.04f, 0}, radius * 1.2f, radius * 1.2f, Stone * 0.85f},
                               {{0, height + 0.30f, 0}, radius * 1.2f, radius * 1.2f, Stone * 1.08f}},
                              10, 30)
                      .Faceted(0.05f, seed);
    const float peak = radius * 3.0f;
    tower.Add(Shape::Cone({0, height + 0.28f, 0}, {0, height + 0.28f + peak, 0}, radius * 1.3f, Roof, 10, 30)
                  .Faceted(0.06f, seed + 1));
    // This is the tip of the cone, so the pole starts 0.1 inside the roof. With radius 0.62 and
    // height 2.6 the peak is 1.86 and the tip lies at 4.74.
    const float top = height + 0.28f + peak;
    tower.Add(Shape::Bar({{0, top - 0.1f, 0}, {0, top + 0.5f, 0}}, {0.02f, 0.02f}, Stone * 0.5f, 4));
    tower.Add(
        Shape::Plate({{0, 0}, {0.42f, 0.10f}, {0, 0.24f}}, 0.02f, 0, Flag, Flag).Moved({0, top + 0.24f, 0}));
    for (unsigned i = 0; i < 5; ++i) {
        // A Chance of 0.5 gives turn 0, which faces +z, the side of the gate. The windows climb
        // from 0.35 to 0.83 of the height.
        const float turn = (Chance(seed, i) - 0.5f) * 1.8f, y = height * (0.35f + 0.12f * float(i));
        tower.Add(
            Shape::Box({std::sin(turn) * radius, y, std::cos(turn) * radius}, {0.09f, 0.2f, 0.09f}, Window, 0)
                .Glowing());
    }
    return tower.Moved(at);
}

// A wall with battlements between two places on the ground.
Shape Wall(vec3 from, vec3 to, float height) {
    // The angle is measured from +z because the box below has its length along z. The gate wall
    // runs along x only, so it gets 90 degrees.
    const float length = glm::distance(from, to),
                turn = glm::degrees(std::atan2(to.x - from.x, to.z - from.z));
    Shape wall = Shape::Box({0, height / 2 - 0.3f, 0}, {0.5f, height + 0.6f, length}, Stone * 0.9f, 0);
    // Blocks of 0.22 every 0.42 leave gaps of 0.20. A wall 1.6 long gets four, at -0.65, -0.23,
    // 0.19 and 0.61.
    for (float z = -length / 2 + 0.15f; z < length / 2; z += 0.42f)
        wall.Add(Shape::Box({0, height + 0.11f, z}, {0.52f, 0.22f, 0.22f}, Stone, 0));
    return wall.Turned(turn, {0, 1, 0}).Moved((from + to) / 2.0f);
}

Model Castle() {
    Shape castle = Wall({-4.2f, 0, 1.2f}, {-0.9f, 0, 2.4f}, 1.5f);
    castle.Add(Wall({0.9f, 0, 2.4f}, {4.0f, 0, 1.0f}, 1.5f))
        .Add(Wall({-0.8f, 0, 2.4f}, {0.8f, 0, 2.4f}, 1.9f));
    const std::vector<glm::vec2> arch{{-0.45f, 0}, {0.45f, 0},      {0.45f, 0.8f}, {0.32f, 1.15f},
                                      {0, 1.35f},  {-0.32f, 1.15f}, {-0.45f, 0.8f}};
    castle.Add(Shape::Plate(arch, 0.1f, 0.04f, Stone * 0.22f, Stone * 1.1f).Moved({0, 0, 2.68f}));
    castle.Add(Shape::Box({0.2f, 2.2f, -0.4f}, {3.4f, 4.8f, 2.2f}, Stone * 0.95f, 0.05f));
    // The roof starts at 4.55, just inside the box that ends at 4.6, and narrows to a ridge 0.05
    // deep on each side.
    castle.Add(Shape::Loft(
        {{{0.2f, 4.55f, -0.4f}, 1.9f, 1.3f, Roof, 1}, {{0.2f, 6.2f, -0.4f}, 1.4f, 0.05f, Roof, 1}}, 8, 0));
    castle.Add(Tower({-4.4f, 0, 1.1f}, 0.62f, 2.6f, 1)).Add(Tower({4.2f, 0, 0.9f}, 0.66f, 2.9f, 2));
    castle.Add(Tower({-1.0f, 0, 2.4f}, 0.46f, 2.3f, 3)).Add(Tower({1.0f, 0, 2.4f}, 0.46f, 2.3f, 4));
    castle.Add(Tower({-2.2f, 0, -0.2f}, 0.8f, 5.0f, 5)).Add(Tower({2.5f, 0, -0.8f}, 0.7f, 6.0f, 6));
    castle.Add(Tower({0.4f, 0, -1.2f}, 0.95f, 7.6f, 7));
    Model model;
    model.Name = "castle";
    model.Add("Castle", -1, {0, 0, 0}, castle);
    return model;
}
}  // namespace

std::vector<std::function<Model()>> AllOnHorizon() { return {Castle}; }
