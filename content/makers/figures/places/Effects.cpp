/*
 * Builds the models of fires and flying missiles in code, as parts with shapes and an "idle" clip
 * that moves them. MapObjects and Missiles hand out functions instead of finished models, so
 * nothing is built until a caller runs one. A clip finds its part in the pose by the index that
 * Model::Add returned, so a part has to be added before the clip that turns it.
 */
#include "figures/places/Effects.h"

#include "figures/places/Motion.h"
#include "figures/places/Props.h"

#include <cmath>

using glm::vec3;

namespace {
// One full turn in radians. A clip that multiplies it by `moment` and a whole number has the same
// pose at moment 0 and at moment 1.
constexpr float Round = 6.2831853f;

// Flames that rise and fall, each at its own pace; with `logs` they burn over logs and embers.
Model Fire(const std::string& name, bool logs, float size) {
    Model model;
    model.Name = name;
    int root = model.Add("Fire", -1, {0, 0, 0});
    if (logs) {
        Shape wood;
        // Five logs at steps of 72 degrees and nine stones at steps of 0.698 radians, or 40
        // degrees, both close a full ring. A change to either count needs a new step.
        for (int i = 0; i < 5; ++i)
            wood.Add(
                Shape::Bar({{0, 0.10f, 0.50f}, {0, 0.30f, -0.12f}}, {0.085f, 0.065f}, Hex(0x4A342A), 6, 0)
                    .Turned(i * 72.0f, {0, 1, 0}));
        for (int i = 0; i < 9; ++i)
            wood.Add(props::Rock(0.14f, unsigned(i), Hex(0x8A8A90), Hex(0x8A8A90))
                         .Moved({std::sin(i * 0.698f) * 0.72f, 0, std::cos(i * 0.698f) * 0.72f}));
        wood.Add(Shape::Ball({0, 0.05f, 0}, {0.42f, 0.10f, 0.42f}, Hex(0xFF8A30), 8, 4, 0)
                     .Faceted(0.25f, 2)
                     .Glowing());
        model.Add("Logs", root, {0, 0, 0}, wood);
    }
    int tongues[5];
    for (int i = 0; i < 5; ++i) {
        // Tongue 0 stands in the middle and the other four a quarter turn apart around it. At size
        // 1 the middle one is 1.25 tall, the odd ones 0.88 and the even ones 0.70.
        float away = i == 0 ? 0 : 0.24f * size, tall = size * (i == 0 ? 1.25f : 0.70f + 0.18f * (i % 2)),
              wide = size * (i == 0 ? 0.30f : 0.19f);
        Shape tongue = Shape::Loft({{{0, 0, 0}, wide * 0.6f, wide * 0.6f, Hex(0xFFF0B0)},
                                    {{0, tall * 0.22f, 0}, wide, wide, Hex(0xFFD060)},
                                    {{wide * 0.3f, tall * 0.58f, 0}, wide * 0.6f, wide * 0.6f, Hex(0xFFA038)},
                                    {{-wide * 0.2f, tall, 0}, 0, 0, Hex(0xE0582A)}},
                                   6, 0)
                           .Glowing();
        tongues[i] = model.Add("Tongue" + std::to_string(i), root,
                               {std::sin(i * 1.57f) * away, 0.06f, std::cos(i * 1.57f) * away}, tongue);
    }
    model.Add("Light", root, {0, 0.9f * size, 0});
    model.Clips.push_back(Motion(model, "idle", 1.2f, true, [=](float moment, Pose& pose) {
        const float t = moment * Round;
        for (int i = 0; i < 5; ++i) {
            Placement& p = pose[size_t(tongues[i])];
            // Tongues differ in pace and phase, but the factors of `t` here and below stay whole,
            // so the flicker ends where it began.
            float beat = std::sin(t * (2 + i % 3) + i * 1.7f);
            // A tongue gets thinner as it rises: a beat of 1 gives width 0.90 and height 1.22,
            // give or take the 0.08 of the faster wave.
            p.Size = {1 - 0.10f * beat, 1 + 0.22f * beat + 0.08f * std::sin(t * 5 + i), 1 - 0.10f * beat};
            p.Turn = glm::angleAxis(0.16f * std::sin(t * (1 + i % 2) + i), vec3(0, 0, 1)) *
                     glm::angleAxis(0.5f * std::sin(t + i), vec3(0, 1, 0));
        }
    }));
    return model;
}

Model Missile(const std::string& name, const Shape& body, float turns) {
    Model model;
    model.Name = name;
    int part = model.Add("Missile", -1, {0, 0, 0}, body);
    // `turns` should be whole, or the pose jumps between the end and the start; a negative value
    // spins the other way.
    model.Clips.push_back(Motion(model, "idle", 0.6f, true, [=](float moment, Pose& pose) {
        pose[size_t(part)].Turn = glm::angleAxis(moment * Round * turns, vec3(0, 0, 1));
    }));
    return model;
}

Shape Comet(Colour core, Colour rim, float size) {
    Shape comet = Shape::Ball({0, 0, 0}, vec3(size), core, 8, 6, 0);
    for (int i = 0; i < 6; ++i) {
        float turn = i * 1.0472f;
        vec3 out(std::cos(turn) * size * 0.62f, std::sin(turn) * size * 0.62f, 0);
        // Each streak starts inside the head, swells at 0.8 sizes behind it and tapers to nothing
        // at 2.6 or 3.6 sizes, in turn.
        comet.Add(Shape::Bar({out + vec3(0, 0, size * 0.4f), out * 1.1f - vec3(0, 0, size * 0.8f),
                              out * 0.5f - vec3(0, 0, size * (2.6f + i % 2))},
                             {size * 0.2f, size * 0.42f, 0}, rim, 5, 0)
                      .Tinted([=](vec3 p, Colour) {
                          // Core colour from z = 0 forward, pure rim colour from 2.4 sizes back:
                          // for size 0.22 that is z = -0.528.
                          return Mix(core, rim, glm::clamp(-p.z / (size * 2.4f), 0.0f, 1.0f));
                      }));
    }
    return comet.Glowing();
}
}  // namespace

std::vector<std::function<Model()>> MapObjects() {
    return {[] { return Fire("fire", true, 1.0f); }, [] { return Fire("flame", false, 0.8f); }};
}

std::vector<std::function<Model()>> Missiles() {
    return {
        [] {
            Shape arrow = Shape::Bar({{0, 0, -0.45f}, {0, 0, 0.36f}}, {0.014f, 0.014f}, Hex(0xE3D3B4), 4);
            arrow.Add(Shape::Cone({0, 0, 0.34f}, {0, 0, 0.50f}, 0.040f, Hex(0xD0DCE8), 4, 0));
            for (float turn : {0.0f, 90.0f})
                arrow.Add(Shape::Box({0, 0, -0.36f}, {0.13f, 0.008f, 0.17f}, palette::Ember, 0)
                              .Turned(turn, {0, 0, 1}));
            return Missile("arrow", arrow, 1);
        },
        [] {
            Shape blade =
                Shape::Plate({{-0.04f, -0.06f}, {0.04f, -0.06f}, {0.05f, 0.12f}, {0, 0.34f}, {-0.05f, 0.12f}},
                             0.026f, 0.016f, Hex(0x8C9CB0), Hex(0xEEF4FA));
            blade.Add(Shape::Box({0, -0.15f, 0}, {0.045f, 0.18f, 0.035f}, palette::Rose * 0.7f, 0));
            // The blade is drawn upright along y; a quarter turn about x points its tip along +z,
            // the way missiles fly.
            Model model = Missile("dagger", blade.Turned(90, {1, 0, 0}), 0);
            // The spin about z is replaced by a tumble end over end, under the same clip name. The
            // only part has index 0.
            model.Clips.clear();
            model.Clips.push_back(Motion(model, "idle", 0.35f, true, [](float moment, Pose& pose) {
                pose[0].Turn = glm::angleAxis(moment * Round, vec3(1, 0, 0));
            }));
            return model;
        },
        [] { return Missile("stone", props::Rock(0.15f, 4, Hex(0xB8C0CC), Hex(0x8C94A0)), 1); },
        [] { return Missile("fireball", Comet(Hex(0xFFF0B0), Hex(0xE8602A), 0.22f), 1); },
        [] { return Missile("frostbolt", Comet(Hex(0xE8FCFF), Hex(0x4A90C8), 0.17f), 1); },
        [] { return Missile("sunbolt", Comet(Hex(0xFFFBE0), Hex(0xD9A441), 0.19f), 1); },
        [] { return Missile("shadowbolt", Comet(Hex(0xD8C0FF), Hex(0x6A3FA0), 0.19f), -1); },
    };
}
