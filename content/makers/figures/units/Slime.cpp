/*
 * Builds the slime and animates it through a handful of numbers instead of a jointed body.
 * Assemble makes the parts and returns a Puppet whose function turns one Blob into a pose of those
 * parts, so it has to run first. The Teach functions, Gossip and Bite then describe Blobs, either
 * as a function of time or as keys, and have the puppet make clips from them. Shape and motion
 * meet only in that one function: a new Blob field does nothing until it is read there.
 */
#include "figures/rig/Bones.h"
#include "figures/rig/Puppet.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
const Colour Gel = Hex(0x11764E), Deep = Hex(0x0A4238), Light = Hex(0x38C07C), Lip = Hex(0xD8406C),
             Gum = Hex(0x4A1028), Tooth = Hex(0xFFF4DC);
constexpr float FullTurn = 6.2831853f;

// One moment of the slime. The defaults are its rest pose, which the keyed clips call ready, so a
// pose needs to set just what differs from rest.
struct Blob {
    float Tall = 1;  // height; the width shrinks as it grows
    float Up = 0, Ahead = 0;
    float Lean = 0, Turn = 0, Roll = 0;  // degrees
    float Nod = 0;                       // degrees that the upper half nods
    // One is not a limit: the bite goes to 1.35, which stretches the mouth beyond its modelled
    // height.
    float Mouth = 0.35f;                 // 0 shut, 1 wide open
    float Chatter = 0.35f;               // how far the small mouths are open
    float Ears = 0;                      // degrees that the ears hang
};

// The mouth faces z; poses open it by scaling its height.
Shape Mouth(float width, int teeth) {
    const float w = width / 2;
    Shape mouth = Disc(width, width * 0.9f, 0.05f, Gum, 10);
    constexpr int sides = 10;
    for (int i = 0; i < sides; ++i) {
        // Gives corner number at on the lip. The last bar asks for corner 10, a full turn and so
        // the same place as corner 0, which closes the ring.
        auto rim = [&](int at) {
            const float turn = FullTurn * float(at) / sides;
            return vec3(std::cos(turn) * w, std::sin(turn) * w * 0.9f, 0.02f);
        };
        mouth.Add(Shape::Bar({rim(i), rim(i + 1)}, {width * 0.10f, width * 0.10f}, Lip, 4, 60));
    }
    for (int i = 0; i < teeth; ++i) {
        // Centres the row of teeth on x = 0. With 5 teeth and a width of 0.46 the step is 0.066,
        // so they stand at -0.132, -0.066, 0, 0.066 and 0.132. With no teeth the loop does not
        // run, and nothing is divided by zero.
        const float x = (float(i) - float(teeth - 1) / 2) * width * 0.72f / float(teeth);
        mouth.Add(Shape::Cone({x, w * 0.78f, 0.045f}, {x, w * 0.34f, 0.060f}, width * 0.065f, Tooth, 4, 0));
    }
    return mouth;
}

Shape Ear() {
    // A large ear, like a funnel.
    Shape ear = Shape::Cloth({{{0.02f, 0.07f, 0.02f}, {0.02f, 0, 0.06f}, {0.02f, -0.07f, 0.02f}},
                              {{0.20f, 0.22f, 0.02f}, {0.22f, 0.04f, -0.05f}, {0.18f, -0.13f, 0.02f}},
                              {{0.40f, 0.30f, 0.05f}, {0.44f, 0.10f, 0.0f}, {0.32f, -0.10f, 0.05f}}},
                             0.045f, [](float, float down) { return Mix(Gel * 1.25f, Light, down); });
    return ear.Add(
        Shape::Plate({{0.13f, 0.10f}, {0.35f, 0.21f}, {0.36f, 0.08f}, {0.28f, -0.04f}, {0.14f, -0.03f}},
                     0.02f, 0.006f, Lip * 0.85f, Lip * 0.6f)
            .Moved({0, 0, 0.030f}));
}

Shape Drops() {
    Shape drops;
    for (int i = 0; i < 9; ++i) {
        // The drops stand 40 degrees apart, starting at 16. The remainder i * 5 % 3 runs 0, 2, 1
        // and repeats, so the distances go 0.60, 0.80, 0.70 and the ring looks uneven without any
        // chance in it.
        const float turn = FullTurn * (float(i) + 0.4f) / 9, far = 0.60f + 0.10f * float(i * 5 % 3);
        drops.Add(Shape::Ball({std::sin(turn) * far, 0.03f, std::cos(turn) * far}, {0.14f, 0.06f, 0.14f},
                              Mix(Gel, Deep, 0.5f), 7, 4, 40));
    }
    return drops;
}

// Eyes that look to the side.
void AddEyes(Shape& head) {
    for (float x : {0.165f, -0.165f}) {
        const float size = x > 0 ? 0.115f : 0.095f;
        Shape eye = Shape::Ball({x, 0.385f, 0.345f}, vec3(size), Hex(0xFFF8E4), 9, 6, 60);
        // Both pupils move by +0.028 in x. This is not mirrored, and so both eyes look to the same
        // side.
        eye.Add(Disc(size * 0.9f, size * 1.05f, 0.02f, palette::Ink, 7)
                    .Turned(16, {0, 1, 0})
                    .Moved({x + 0.028f, 0.39f, 0.345f + size * 0.97f}));
        // The lid is drawn for an eye of radius 1 and starts just above its middle, slightly wider
        // than the ball. It has to be scaled first, then tilted, then moved; any turn after the
        // move would swing it round the head.
        eye.Add(Shape::Loft({{{0, 0.10f, 0}, 1.12f, 1.14f, Gel},
                             {{0, 0.55f, 0}, 0.98f, 0.98f, Mix(Gel, Light, 0.6f)},
                             {{0, 0.95f, 0}, 0.50f, 0.50f, Light},
                             {{0, 1.10f, 0}, 0, 0, Light}},
                            9, 60)
                    .Scaled(vec3(size))
                    .Turned(x > 0 ? -14.0f : 14.0f, {0, 0, 1})
                    .Moved({x, 0.385f, 0.345f}));
        head.Add(eye);
    }
}

Puppet<Blob> Assemble(Model& model) {
    Shape heap = Shape::Loft({{{0, 0, 0}, 0.66f, 0.62f, Deep},
                              {{0, 0.05f, 0}, 0.70f, 0.66f, Deep},
                              {{0, 0.16f, 0}, 0.60f, 0.57f, Mix(Deep, Gel, 0.6f)},
                              {{0, 0.42f, 0}, 0.535f, 0.505f, Gel},
                              {{0, 0.70f, 0}, 0.485f, 0.455f, Gel * 1.15f},
                              {{0, 0.90f, 0}, 0.36f, 0.34f, Gel * 1.2f}},
                             14, 60);
    const int body = model.Add("Body", -1, {0, 0, 0}, heap.Add(Drops()));
    // The head starts at height 0.52, well inside the heap, which goes up to 0.90. This overlap
    // keeps the seam closed when the head nods.
    const int top = model.Add("Head", body, {0, 0.62f, 0},
                              Shape::Loft({{{0, -0.10f, 0}, 0.44f, 0.42f, Gel},
                                           {{0, 0.12f, 0}, 0.475f, 0.445f, Gel * 1.15f},
                                           {{0, 0.34f, 0}, 0.440f, 0.410f, Mix(Gel, Light, 0.35f)},
                                           {{0, 0.54f, -0.01f}, 0.315f, 0.295f, Mix(Gel, Light, 0.7f)},
                                           {{0, 0.66f, -0.03f}, 0.150f, 0.140f, Light},
                                           {{0.03f, 0.78f, -0.09f}, 0.050f, 0.050f, Light},
                                           {{0.05f, 0.84f, -0.17f}, 0, 0, Light}},
                                          14, 60));
    AddEyes(model.Parts[size_t(top)].Solid);
    const int mouth = model.Add("Mouth", top, {0, 0.10f, 0.435f}, Mouth(0.46f, 5));
    // The tongue hangs on the head and not on the mouth, or the squeezing of a closing mouth would
    // flatten it too.
    const int tongue = model.Add(
        "Tongue", top, {0, 0.02f, 0.42f},
        Shape::Bar({{0, 0, -0.02f}, {0.01f, -0.03f, 0.12f}, {0.02f, -0.12f, 0.20f}, {0.02f, -0.20f, 0.20f}},
                   {0.075f, 0.080f, 0.070f, 0.030f}, Lip * 1.15f, 6, 50));
    int whispers[3], ears[2];
    const float facings[] = {68, -62, 176};
    for (int i = 0; i < 3; ++i) {
        const float turn = glm::radians(facings[i]);
        // An empty holder carries the place and the turn, and the mouth is its child, so the pose
        // can scale the mouth without touching either. The radii 0.520 and 0.490 lie 0.015 inside
        // the heap at this height.
        const int side = model.Add("Side" + std::to_string(i), body,
                                   {std::sin(turn) * 0.520f, 0.42f, std::cos(turn) * 0.490f});
        model.Parts[size_t(side)].Rest.Turn = Turns({0, facings[i], 0});
        whispers[i] = model.Add("Whisper" + std::to_string(i), side, {0, 0, 0}, Mouth(0.25f, 3));
    }
    for (int i = 0; i < 2; ++i)
        ears[i] = model.Add(i ? "EarLeft" : "EarRight", top, {i ? -0.37f : 0.37f, 0.36f, 0.02f},
                            i ? Ear().Mirrored() : Ear());
    model.Add("RangeOrigin", top, {0, 0.10f, 0.50f});
    model.Add("RangeTarget", body, {0, 0.6f, 0});
    // Has no parent, so it stays at 1.75 while the body squashes and hops.
    model.Add("Speech", -1, {0, 1.75f, 0});

    // The indices and both arrays are captured by value, because the function is used after
    // Assemble has returned and its locals are gone.
    return Puppet<Blob>(model, [=](const Blob& b, Pose& pose) {
        Placement& all = pose[size_t(body)];
        // A low slime spreads: a Tall of 0.42 gives a width of 1.30. Below about 0.37 the cap of
        // 1.35 takes over, or the puddle at 0.10 would be 2.0 wide. Tall has to stay above zero,
        // since a negative one has no such power.
        const float wide = std::min(std::pow(b.Tall, -0.30f), 1.35f);
        all.At = {0, b.Up, b.Ahead};
        all.Size = {wide, b.Tall, wide};
        all.Turn = Turns({b.Lean, b.Turn, b.Roll});
        pose[size_t(top)].Turn = Turns({b.Nod, 0, -b.Roll * 0.5f});
        // The 0.12 keeps a shut mouth visible as a thin line. The tongue below stops growing at
        // Mouth 1, even when the bite opens wider.
        pose[size_t(mouth)].Size.y = 0.12f + 0.88f * b.Mouth;
        pose[size_t(tongue)].Size = vec3(0.35f + 0.65f * std::min(b.Mouth, 1.0f));
        // Chatter sets both the opening and the phase of the sine. While it changes, the small
        // mouths flutter, 2.1 radians apart; while it stands still, so do they. The height stays
        // between 0.15 at Chatter 0 and 1.15 at most.
        for (int i = 0; i < 3; ++i)
            pose[size_t(whispers[i])].Size.y =
                0.15f + b.Chatter * (1.1f + 0.9f * std::sin(b.Chatter * 23 + float(i) * 2.1f)) * 0.5f;
        for (int i = 0; i < 2; ++i) pose[size_t(ears[i])].Turn = Turns({0, 0, (i ? 1.0f : -1.0f) * b.Ears});
    });
}

void TeachIdleAndRun(Model& model, const Puppet<Blob>& puppet) {
    const Blob ready;
    model.Clips.push_back(puppet.Make("idle", 2.4f, true, [&](float time) {
        // The waves below run at whole multiples of t, so that the end of the loop meets its
        // start.
        const float t = time / 2.4f;
        Blob b;
        b.Tall = 1 + 0.045f * Wave(t * 2);
        b.Roll = 2.5f * Wave(t);
        b.Nod = 3 * Wave(t + 0.2f);
        b.Mouth = 0.35f + 0.25f * Wave(t * 3);
        b.Chatter = 0.35f + 0.30f * Wave(t * 2 + 0.1f);
        b.Ears = 6 * Wave(t * 2 + 0.3f);
        return b;
    }));
    // The client moves the figure at a constant speed. While the slime is on the ground, the clip moves its
    // body back just as fast, so that it stands still. In the air the clip moves the body forward again.
    constexpr float hop = 0.62f, stride = 2.9f, grounded = 0.42f;
    Clip run = puppet.Make("run", hop, true, [&](float time) {
        // far is the way the client moves the figure during ground contact: 2.9 * 0.62 * 0.42 =
        // 0.755. On the ground Ahead falls from 0.378 to -0.378 in 0.26, which is again a speed of
        // 2.9 and cancels the client's.
        const float t = time / hop, far = stride * hop * grounded;
        Blob b;
        if (t < grounded) {
            const float g = t / grounded;
            b.Ahead = far * (0.5f - g);
            b.Tall = 1 - 0.36f * std::sin(g * FullTurn / 2);
            b.Lean = -6 + 20 * g;
        } else {
            const float g = (t - grounded) / (1 - grounded);
            // Eases from -0.5 to 0.5 of far, and so begins where the ground part ended and lands
            // where it starts. Lean joins in the same way, at 14 on take-off and -6 on landing.
            b.Ahead = far * (g * g * (3 - 2 * g) - 0.5f);
            b.Up = 0.46f * std::sin(g * FullTurn / 2);
            b.Tall = 1 + 0.20f * std::sin(g * FullTurn / 2);
            b.Lean = 14 - 20 * g;
        }
        b.Mouth = 0.5f + 0.4f * Wave(t);
        b.Ears = -30 * Wave(t + 0.15f);
        return b;
    });
    // Has to be the same stride that far was worked out from, or the slime slides over the ground.
    run.Stride = stride;
    model.Clips.push_back(run);
}

void TeachPain(Model& model, const Puppet<Blob>& puppet) {
    const Blob ready;
    Blob struck, back;
    struck.Tall = 0.74f;
    struck.Ahead = -0.14f;
    struck.Lean = -16;
    struck.Nod = -18;
    struck.Mouth = 1;
    struck.Ears = 40;
    back.Tall = 1.12f;
    back.Lean = 5;
    Keys<Blob> hit;
    model.Clips.push_back(puppet.Make(
        "hit", hit.At(0, ready).At(0.10f, struck).At(0.28f, back).At(0.42f, ready).At(0.5f, ready)));

    // Gasps, and melts.
    Blob gasp = struck, melt, flat;
    gasp.Tall = 1.30f;
    gasp.Ears = -20;
    melt.Tall = 0.42f;
    melt.Nod = 10;
    melt.Mouth = 0.7f;
    melt.Ears = 60;
    flat.Tall = 0.10f;
    flat.Mouth = 0.1f;
    flat.Chatter = 0;
    flat.Ears = 20;
    // Both 0.10 and 0.14 lie under the width cap, so the puddle wobbles in height alone and its
    // edge stays still.
    Blob ripple = flat;
    ripple.Tall = 0.14f;
    Keys<Blob> death;
    // The last key is flat and not ready, so the slime stays down. It is given twice to hold the
    // puddle from 1.4 to 1.7.
    death.At(0, ready)
        .At(0.12f, struck)
        .At(0.42f, gasp)
        .At(0.80f, melt)
        .At(1.08f, flat)
        .At(1.22f, ripple)
        .At(1.4f, flat)
        .At(1.7f, flat);
    model.Clips.push_back(puppet.Make("death_1", death));
}

// Whispers to the left, ducks in silence, then whispers to the right.
Clip Gossip(const Puppet<Blob>& puppet) {
    const Blob ready;
    Blob left, right, hush;
    left.Turn = -38;
    left.Lean = 8;
    left.Tall = 0.95f;
    left.Mouth = 0.8f;
    right = left;
    right.Turn = 42;
    hush.Tall = 0.88f;
    hush.Mouth = 0.05f;
    hush.Ears = -26;
    // Going back and forth between Mouth 0.8 and 0.2, with a nod of 8, makes the whisper. These
    // copies have to come after left and right are complete.
    Blob leftOn = left, rightOn = right;
    leftOn.Mouth = rightOn.Mouth = 0.2f;
    leftOn.Nod = rightOn.Nod = 8;
    Keys<Blob> boring(true);
    boring.At(0, ready)
        .At(0.6f, left)
        .At(0.8f, leftOn)
        .At(1.0f, left)
        .At(1.2f, leftOn)
        .At(1.7f, hush)
        .At(2.4f, hush)
        .At(2.9f, right)
        .At(3.1f, rightOn)
        .At(3.3f, right)
        .At(3.5f, rightOn)
        .At(4.2f, ready);
    return puppet.Make("idle_boring", boring, true);
}

void TeachMoods(Model& model, const Puppet<Blob>& puppet) {
    const Blob ready;
    Blob crouch, leap;
    crouch.Tall = 0.62f;
    crouch.Mouth = 0.2f;
    leap.Up = 0.55f;
    leap.Tall = 1.25f;
    leap.Mouth = 1;
    leap.Chatter = 1;
    leap.Ears = -36;
    Keys<Blob> win;
    win.At(0, ready)
        .At(0.22f, crouch)
        .At(0.46f, leap)
        .At(0.70f, crouch)
        .At(0.94f, leap)
        .At(1.18f, crouch)
        .At(1.42f, leap)
        .At(1.66f, crouch)
        .At(2.0f, ready);
    model.Clips.push_back(puppet.Make("win", win));
    Blob sag, sob;
    sag.Tall = 0.55f;
    sag.Nod = 20;
    sag.Mouth = 0.15f;
    sag.Chatter = 0.05f;
    sag.Ears = 66;
    sob = sag;
    sob.Tall = 0.60f;
    Keys<Blob> lose;
    // Ends in sag, so the slime stays slumped instead of rising to its rest pose.
    model.Clips.push_back(puppet.Make(
        "lose", lose.At(0, ready).At(0.8f, sag).At(1.2f, sob).At(1.6f, sag).At(2.0f, sob).At(2.5f, sag)));
}

// The attack: draws breath, and bites.
Clip Bite(const Puppet<Blob>& puppet) {
    const Blob ready;
    Blob draw, hold, bite, gulp;
    draw.Tall = 0.72f;
    draw.Ahead = -0.24f;
    draw.Lean = -18;
    draw.Mouth = 0.05f;
    draw.Ears = -30;
    hold = draw;
    hold.Tall = 0.70f;
    bite.Tall = 1.22f;
    bite.Ahead = 0.36f;
    bite.Lean = 44;
    bite.Nod = -14;
    bite.Mouth = 1.35f;
    bite.Chatter = 1;
    bite.Ears = 50;
    // Copies the bite, so the slime is still 0.36 ahead when its mouth snaps shut, and swallows
    // there before it draws back.
    gulp = bite;
    gulp.Lean = 36;
    gulp.Tall = 1.05f;
    gulp.Mouth = 0;
    Keys<Blob> attack;
    Clip strike = puppet.Make("attack_03", attack.At(0, ready)
                                               .At(0.22f, draw)
                                               .At(0.36f, hold)
                                               .At(0.54f, bite)
                                               .At(0.64f, gulp)
                                               .At(0.78f, gulp)
                                               .At(1.1f, ready));
    // The time of the bite key; the two have to change together.
    strike.Strike = 0.54f;
    return strike;
}
}  // namespace

// A heap of slime with large ears and several mouths.
Figure MakeSlime() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "slime";
    const Puppet<Blob> puppet = Assemble(model);
    TeachIdleAndRun(model, puppet);
    TeachPain(model, puppet);
    model.Clips.push_back(Gossip(puppet));
    TeachMoods(model, puppet);
    model.Clips.push_back(Bite(puppet));

    figure.Shades = {Colour(1), Hex(0xFFF0B8), Hex(0xC8E8FF), Hex(0xCCEEB8), Hex(0xF6C2B4)};
    figure.Face = {.Clip = "idle",
                   .Time = 0.2f,
                   .From = {-0.9f, 1.35f, 3.2f},
                   .At = {0, 0.86f, 0},
                   .View = 24,
                   .Behind = Portrait::Scene::Crystals,
                   .Near = Hex(0x7FE0A8),
                   .Far = Hex(0x0E2A28)};
    figure.Bust = figure.Face;
    figure.Bust.View = 30;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}
