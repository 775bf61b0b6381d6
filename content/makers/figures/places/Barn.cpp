/*
 * Builds the barn as one board part with three looks: a standing model with clips, and two later
 * stages, burning and burnt. Standing joins walls and roof slopes from Planks, Front, Side and
 * Slope as separate parts, so that the clip "collapse" can tip each of them while flames grow.
 * Burnt heaps up what remains and is called twice with different numbers of flames.
 */
#include "figures/places/Barn.h"

#include "figures/places/Motion.h"
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace {
constexpr float Half = 4.1f, Depth = 2.3f, Walls = 2.1f, Rise = 2.2f;
const Colour Red = Hex(0xC05A42), Cream = Hex(0xF2E4C8), Straw = Hex(0xD8B464), Char = Hex(0x3A3434);

Shape Planks(float width, float high, Colour tint, unsigned seed) {
    Shape wall;
    // The count is rounded down and the planks are then widened to fill the wall: a width of 2.9
    // gives 4 planks, 0.725 apart. A width under 0.62 gives an empty shape.
    int count = int(width / 0.62f);
    for (int i = 0; i < count; ++i)
        wall.Add(Shape::Box({width * ((float(i) + 0.5f) / float(count) - 0.5f), high / 2, 0},
                            {width / float(count) * 0.985f, high, 0.14f},
                            tint * (0.92f + 0.15f * Chance(seed, unsigned(i))), 0));
    return wall;
}

// The front wall. It has no door: the barn's door stands on the green as an obstacle.
Shape Front() {
    // The halves reach from 1.2 to 4.1 on each side and leave a gap of 2.4, which the dark board
    // below closes from inside, 0.3 behind the planks.
    Shape front = Planks(2.9f, Walls, Red, 3)
                      .Moved({-2.65f, 0, 0})
                      .Add(Planks(2.9f, Walls, Red, 5).Moved({2.65f, 0, 0}));
    front.Add(Shape::Box({0, 1.0f, 0.3f}, {2.4f, 2.0f, 0.1f}, Hex(0x4A3A34), 0));
    for (float x : {-1.25f, 1.25f})
        front.Add(Shape::Box({x, Walls / 2, -0.06f}, {0.18f, Walls, 0.2f}, Cream, 0));
    front.Add(Shape::Box({0, Walls - 0.30f, -0.06f}, {2.7f, 0.2f, 0.2f}, Cream, 0));
    for (float x : {-2.65f, 2.65f})
        for (float turn : {-36.0f, 36.0f})
            front.Add(Shape::Box({0, 0, -0.09f}, {2.6f, 0.13f, 0.06f}, Cream, 0)
                          .Turned(turn, {0, 0, 1})
                          .Moved({x, Walls / 2, 0}));
    return front;
}

Shape Side() {
    Shape side = Planks(2 * Depth, Walls, Red, 8);
    return side
        .Add(Shape::Plate({{-Depth, 0}, {Depth, 0}, {0, Rise}}, 0.14f, 0, Red * 0.97f, Red)
                 .Moved({0, Walls, 0}))
        .Add(Shape::Box({0, Walls + 0.75f, 0}, {0.8f, 0.8f, 0.26f}, Cream, 0))
        .Add(Shape::Box({0, Walls + 0.75f, 0}, {0.6f, 0.6f, 0.30f}, Hex(0x4A3A34), 0));
}

// One slope of the roof, hung from the ridge.
Shape Slope(Colour tint) {
    Shape roof;
    const float reach = std::sqrt(Depth * Depth + Rise * Rise) + 0.35f;
    for (int i = 0; i < 5; ++i)
        roof.Add(Shape::Box({0, 0.05f, reach * (float(i) + 0.5f) / 5},
                            {2 * Half + 0.7f, 0.16f, reach / 5 * 1.16f}, tint * (1.08f - 0.05f * float(i)),
                            0));
    // The boards start at the origin and are turned down around it, by about 44 degrees. So the
    // ridge is the origin of the part, and a turn in the clip hinges the slope there.
    return roof.Turned(glm::degrees(std::atan2(Rise, Depth)), {1, 0, 0});
}

Model Standing() {
    Model barn;
    barn.Name = "barn";
    Shape frame = Shape::Box({0, 0.02f, 0}, {2 * Half + 0.3f, 0.16f, 2 * Depth + 0.3f}, Hex(0x9A948C), 0);
    frame.Add(props::Haystack(0.8f).Moved({-2.4f, 0, 0.2f}))
        .Add(props::Haystack(0.7f).Moved({2.2f, 0, 0.5f}));
    barn.Add("Frame", -1, {0, 0, 0}, frame);
    // The walls have their origin at the foot, so that a turn in the clip tips them over instead
    // of spinning them around their middle.
    const int front = barn.Add("Front", -1, {0, 0.05f, -Depth}, Front()),
              back = barn.Add("Back", -1, {0, 0.05f, Depth}, Planks(2 * Half, Walls, Red, 6)),
              left = barn.Add("Left", -1, {-Half, 0.05f, 0}, Side().Turned(90, {0, 1, 0})),
              right = barn.Add("Right", -1, {Half, 0.05f, 0}, Side().Turned(90, {0, 1, 0})),
              near = barn.Add("RoofFront", -1, {0, Walls + Rise, 0}, Slope(Straw).Turned(180, {0, 1, 0})),
              far = barn.Add("RoofBack", -1, {0, Walls + Rise, 0}, Slope(Straw * 0.94f));
    int flames[7];
    for (int i = 0; i < 7; ++i)
        flames[i] =
            barn.Add("Flame" + std::to_string(i), -1, {-3.3f + 1.1f * float(i), 0.9f, i % 2 ? -1.2f : 0.6f},
                     props::Flame(2.6f + 0.5f * float(i % 3), unsigned(i)));
    auto burn = [=](float share, float beat, Pose& pose) {
        for (int i = 0; i < 7; ++i) {
            // Flame i starts at 0.05 * i and is full 0.35 later, the last one at 0.65. The floor
            // of 0.001 below keeps a size from reaching zero.
            float grown = glm::smoothstep(0.05f * float(i), 0.35f + 0.05f * float(i), share);
            pose[size_t(flames[i])].Size =
                vec3(1, 1 + 0.15f * std::sin(beat + float(i) * 1.7f), 1) * std::max(grown, 0.001f);
        }
    };
    // Idle has to pose the flames as well: they belong to the standing model, and a share of 0
    // shrinks them to a thousandth.
    barn.Clips.push_back(Motion(barn, "idle", 1, true, [=](float, Pose& pose) { burn(0, 0, pose); }));
    barn.Clips.push_back(Motion(barn, "collapse", 2, false, [=](float t, Pose& pose) {
        burn(t * 1.3f, t * 40, pose);
        // The walls wait for the fire: at t = 0.35 the first three flames are full. The power
        // makes the fall start slowly: half way, at 0.65, only a third of it is done.
        float fall = std::pow(glm::smoothstep(0.35f, 0.95f, t), 1.6f);
        auto turn = [&](int part, float degrees, vec3 axis) {
            pose[size_t(part)].Turn = glm::angleAxis(glm::radians(degrees * fall), axis);
        };
        turn(near, 24, {1, 0, 0});
        turn(far, -20, {1, 0, 0});
        for (int part : {near, far}) pose[size_t(part)].At.y -= 2.9f * fall;
        // The signs make the four walls fall inwards, while the roof slopes above flatten and the
        // ridge sinks from 4.3 to 1.4.
        turn(front, 74, {1, 0, 0});
        turn(back, -70, {1, 0, 0});
        turn(left, -62, {0, 0, 1});
        turn(right, 55, {0, 0, 1});
    }));
    return barn;
}

Model Burnt(const std::string& name, int flames) {
    Model ruin;
    ruin.Name = name;
    Shape heap = Shape::Loft({{{0, -0.05f, 0}, Half + 0.3f, Depth + 0.3f, Char * 1.3f, 0.8f},
                              {{0, 0.22f, 0}, Half - 0.5f, Depth - 0.4f, Hex(0x7A726C), 0.7f},
                              {{0, 0.42f, 0}, 0, 0, Hex(0x968E86)}},
                             14, 0)
                     .Rough(0.10f, 4)
                     .Faceted(0.16f, 3);
    for (unsigned i = 0; i < 12; ++i) {
        float x = -Half + 2 * Half * float(i % 6) / 5, z = i < 6 ? -Depth : Depth,
              tall = 0.5f + 1.5f * Chance(7, i);
        heap.Add(Shape::Bar({{x, 0, z}, {x + 0.12f, tall, z}, {x + 0.2f, tall + 0.16f, z}},
                            {0.12f, 0.10f, 0.01f}, Char * (0.9f + 0.4f * Chance(8, i)), 4, 0));
    }
    // What is left of the walls.
    for (unsigned i = 0; i < 22; ++i) {
        // The factor abs(x) / Half leaves the remains low in the middle, at 0.35, and lets them
        // reach 1.3 at the corners.
        float x = -Half + 2 * Half * float(i % 11) / 10,
              tall = 0.35f + 0.95f * Chance(16, i) * std::abs(x) / Half;
        heap.Add(Shape::Box({x, tall / 2, i < 11 ? -Depth : Depth}, {0.70f, tall, 0.14f},
                            Char * (1.0f + 0.5f * Chance(17, i)), 0));
    }
    for (unsigned i = 0; i < 9; ++i) {
        float turn = 360 * Chance(9, i);
        heap.Add(Shape::Box({0, 0, 0}, {2.4f + 1.6f * Chance(10, i), 0.15f, 0.17f},
                            Char * (0.9f + 0.5f * Chance(11, i)), 0)
                     .Turned(8 + 14 * Chance(12, i), {0, 0, 1})
                     .Turned(turn, {0, 1, 0})
                     .Moved({(Chance(13, i) * 2 - 1) * 2.6f, 0.45f + 0.25f * Chance(14, i),
                             (Chance(15, i) * 2 - 1) * 1.1f}));
    }
    ruin.Add("Ashes", -1, {0, 0, 0}, heap);
    for (int i = 0; i < flames; ++i) {
        // Unlike in Standing, a flame is given no shape here, only a name, a place and a size.
        // With `flames` at 0 the loop adds none.
        int fire = ruin.Add("Flame" + std::to_string(i), -1,
                            {-3.4f + 0.97f * float(i), 0.25f, i % 2 ? -1.2f : 0.9f});
        ruin.Parts[size_t(fire)].Rest.Size = vec3(1.7f + 0.5f * float(i % 3));
    }
    return ruin;
}
}  // namespace

BoardPart Barn() {
    BoardPart barn;
    barn.Solid = Standing();
    // A battle picks a stage by its number, so the order counts. Both calls use the same seeds, so
    // the ruin keeps its form when the fire is out.
    barn.Later.push_back(Burnt("barn_burning", 8));
    barn.Later.push_back(Burnt("barn_burnt", 0));
    return barn;
}
