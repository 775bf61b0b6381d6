/*
 * Turns the chest figure into a monster: a mouth is added to the chest's parts, and new clips
 * replace the ones it came with. One small struct of lid, tongue and body values describes a pose,
 * and the function stored in the puppet turns it into placements of the parts. Clips either
 * compute that struct from the time or list keyed values of it. Assemble has to run first, because
 * the clips are made with the puppet it returns.
 */
#include "figures/rig/Bones.h"
#include "figures/rig/Puppet.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <algorithm>
#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
const Colour Gum = Hex(0x8C1E3A), Tooth = Hex(0xFFF2D4), Tongue = Hex(0xD83A62);
constexpr float FullTurn = 6.2831853f;
// Half the width and depth of the chest's floor, used to find its lowest corner when it tilts.
// They have to fit the model from MakeChest, or a tilted chest would sink or hover.
constexpr float HalfWide = 0.64f, HalfDeep = 0.42f;

// One pose of the whole monster. The defaults are its ready pose, half open with the tongue out,
// so a clip sets only what differs. Negative Lean tips it backwards.
struct Bite {
    float Lid = 46;  // degrees that the lid is open
    float Ahead = 0, Up = 0;
    float Lean = 0, Turn = 0, Roll = 0;  // degrees
    float Tongue = 1;                    // 0: swallowed
    float Lick = 0;                      // degrees to the side
};

Bite Shut() {
    Bite shut;
    shut.Lid = 0;
    shut.Tongue = 0;
    return shut;
}

// A row of teeth along a rim. They stand inside it, so that the closed chest hides them.
Shape Teeth(float up, float front, float longest) {
    Shape teeth;
    for (int i = 0; i < 8; ++i) {
        // Centres the eight teeth on x = 0, from -0.497 to 0.497. Teeth 1, 4 and 7 get the full
        // length and the others 0.68 of it; a negative length makes them hang down.
        const float x = (float(i) - 3.5f) * 0.142f, tall = longest * (i % 3 == 1 ? 1.0f : 0.68f);
        teeth.Add(Shape::Cone({x, up, front}, {x, up + tall, front - 0.02f}, 0.055f, Tooth, 5, 20));
    }
    for (float z : {-0.14f, -0.32f, -0.50f})
        teeth.AddMirrored(Shape::Cone({0.51f, up, front + z}, {0.49f, up + longest * 0.6f, front + z}, 0.050f,
                                      Tooth, 5, 20));
    return teeth;
}

Puppet<Bite> Assemble(Model& model) {
    // The chest must already have parts with these names, since the results are used directly as
    // indexes.
    const int root = model.Find("Anchor"), box = model.Find("Box"), lid = model.Find("Lid");
    model.Parts[size_t(box)].Solid.Add(Teeth(0.49f, 0.285f, 0.20f));
    // Refers into model.Parts, so its last use comes before the model.Add calls below, which may
    // move the parts.
    Shape& roof = model.Parts[size_t(lid)].Solid;
    roof.Add(Teeth(0.04f, 0.665f, -0.23f));
    // The roof of its mouth, and eyes that shine from there.
    roof.Add(Shape::Loft(
        {{{0, 0.015f, 0.40f}, 0.52f, 0.31f, Gum, 0.7f}, {{0, 0.06f, 0.40f}, 0.50f, 0.29f, Gum * 0.7f, 0.7f}},
        8, 20));
    for (float x : {0.24f, -0.24f}) {
        roof.Add(
            Shape::Ball({x, 0.015f, 0.42f}, {0.105f, 0.085f, 0.105f}, Hex(0xFFD24A), 8, 5, 50).Glowing());
        roof.Add(Shape::Ball({x, -0.055f, 0.445f}, {0.028f, 0.028f, 0.060f}, palette::Ink, 6, 4, 50));
    }
    // A child of the box, so that the tongue stays put while the lid swings.
    const int tongue =
        model.Add("Tongue", box, {0.04f, 0.625f, 0.06f},
                  Shape::Cloth(
                      {{{0.15f, 0, 0}, {0, -0.02f, 0}, {-0.15f, 0, 0}},
                       {{0.17f, 0.03f, 0.22f}, {0, 0.0f, 0.22f}, {-0.17f, 0.03f, 0.22f}},
                       {{0.17f, 0.02f, 0.40f}, {0, -0.01f, 0.41f}, {-0.17f, 0.02f, 0.40f}}},
                      0.06f, [](float, float down) { return Tongue * (0.8f + 0.2f * down); }, 50));
    // Starts at z 0.39, just short of the tongue's last row at 0.40, so that the joint leaves no
    // gap.
    const int tip = model.Add("TongueEnd", tongue, {0, 0.01f, 0.39f},
                              Shape::Cloth(
                                  {{{0.17f, 0.01f, 0}, {0, -0.01f, 0.01f}, {-0.17f, 0.01f, 0}},
                                   {{0.16f, -0.20f, 0.07f}, {0, -0.20f, 0.10f}, {-0.16f, -0.20f, 0.07f}},
                                   {{0.09f, -0.38f, 0.11f}, {0, -0.42f, 0.15f}, {-0.09f, -0.38f, 0.11f}}},
                                  0.06f, [](float, float) { return Tongue; }, 50));
    model.Add("RangeOrigin", lid, {0, 0, 0.80f});

    // Captures the part indexes by value, because the puppet outlives this function.
    return Puppet<Bite>(model, [=](const Bite& b, Pose& pose) {
        Placement& all = pose[size_t(root)];
        all.Turn = Turns({b.Lean, b.Turn, b.Roll});
        // Raises a tilted chest, so that no edge of its floor sinks into the ground.
        float lowest = 0;
        // The lowest point of a flat floor is at a corner. With Lean at -90 two corners end 0.42
        // below the ground, so the chest is raised by 0.42; untilted, lowest stays 0.
        for (float x : {-HalfWide, HalfWide})
            for (float z : {-HalfDeep, HalfDeep}) lowest = std::min(lowest, (all.Turn * vec3(x, 0, z)).y);
        all.At = {0, b.Up - lowest, b.Ahead};
        pose[size_t(lid)].Turn = Turns({-b.Lid, 0, 0});
        pose[size_t(tongue)].Turn = Turns({0, b.Lick, 0});
        // The tongue shrinks along z, its length, but keeps at least 0.05 so that its scale
        // doesn't reach zero. Its end hangs down and so shrinks along y.
        pose[size_t(tongue)].Size = {0.6f + 0.4f * b.Tongue, 1, std::max(b.Tongue, 0.05f)};
        pose[size_t(tip)].Size.y = std::max(b.Tongue, 0.05f);
        pose[size_t(tip)].Turn = Turns({0, 0, b.Lick * 0.5f});
    });
}

void TeachIdleAndRun(Model& model, const Puppet<Bite>& puppet) {
    model.Clips.push_back(puppet.Make("idle", 2.2f, true, [&](float time) {
        const float t = time / 2.2f;
        Bite b;
        b.Lid += 7 * Wave(t * 2);
        b.Lean = 1.5f * Wave(t * 2 + 0.2f);
        b.Roll = 1.5f * Wave(t);
        b.Lick = 16 * Wave(t);
        b.Tongue = 0.92f + 0.08f * Wave(t * 2);
        return b;
    }));
    constexpr float hop = 0.50f, stride = 2.8f, grounded = 0.36f;
    Clip run = puppet.Make("run", hop, true, [&](float time) {
        // While it is down, the chest slides back by far = 2.8 * 0.5 * 0.36 = 0.504 in 0.18
        // seconds. That is 2.8 a second, the value given to run.Stride, so it seems to stand still
        // as the figure moves on.
        const float t = time / hop, far = stride * hop * grounded;
        const bool isDown = t < grounded;
        const float g = isDown ? t / grounded : (t - grounded) / (1 - grounded);
        Bite b;
        // In the air it eases from -far / 2 back to far / 2, so both halves meet at take-off and
        // at landing. Lean does the same between -8 and 8 degrees.
        b.Ahead = far * (isDown ? 0.5f - g : g * g * (3 - 2 * g) - 0.5f);
        b.Up = isDown ? 0 : 0.34f * std::sin(g * FullTurn / 2);
        b.Lean = isDown ? -8 + 16 * g : 8 - 16 * g;
        b.Lid = 30 + 26 * Wave(t + 0.55f);
        b.Tongue = 0.8f;
        return b;
    });
    run.Stride = stride;
    model.Clips.push_back(run);
}

void TeachPain(Model& model, const Puppet<Bite>& puppet) {
    const Bite ready;
    Bite struck, slam;
    struck.Lean = -15;
    struck.Ahead = -0.10f;
    struck.Lid = 78;
    struck.Lick = 24;
    slam.Lid = 12;
    slam.Tongue = 0.5f;
    Keys<Bite> hit;
    model.Clips.push_back(puppet.Make(
        "hit", hit.At(0, ready).At(0.10f, struck).At(0.20f, struck).At(0.34f, slam).At(0.54f, ready)));

    // Falls on its back with the lid open.
    Bite gape = struck, fall, over;
    gape.Lean = 14;
    gape.Lid = 96;
    fall.Lean = -60;
    fall.Lid = 70;
    over.Lean = -90;
    over.Lid = 92;
    over.Tongue = 0.7f;
    over.Lick = -30;
    Bite bounce = over;
    bounce.Lean = -84;
    bounce.Lid = 80;
    Keys<Bite> death;
    death.At(0, ready)
        .At(0.12f, struck)
        .At(0.40f, gape)
        .At(0.66f, fall)
        .At(0.82f, over)
        .At(0.92f, bounce)
        .At(1.04f, over)
        .At(1.6f, over);
    model.Clips.push_back(puppet.Make("death_1", death));
}

// Outside of fights it looks like a chest, and lifts its lid a little now and then.
Clip Lurk(const Puppet<Bite>& puppet) {
    const Bite shut = Shut();
    Bite peep = shut, shuffle = shut;
    peep.Lid = 13;
    shuffle.Turn = 5;
    shuffle.Roll = 2;
    // Starts and ends shut, so the loop has no jump. The lid takes 0.3 seconds to rise and 0.1 to
    // drop.
    Keys<Bite> boring(true);
    boring.At(0, shut)
        .At(2.2f, shut)
        .At(2.5f, peep)
        .At(3.1f, peep)
        .At(3.2f, shut)
        .At(3.6f, shuffle)
        .At(3.8f, shut)
        .At(4.6f, shut);
    return puppet.Make("idle_boring", boring, true);
}

void TeachMoods(Model& model, const Puppet<Bite>& puppet) {
    const Bite ready, shut = Shut();
    Bite wide, snap;
    wide.Lid = 88;
    // Of the two poses only this one is off the ground, so alternating it with snap gives three
    // hops, each landing with the mouth nearly shut.
    wide.Up = 0.30f;
    wide.Lean = -12;
    snap.Lid = 4;
    snap.Tongue = 0.3f;
    Keys<Bite> win;
    win.At(0, ready)
        .At(0.18f, snap)
        .At(0.40f, wide)
        .At(0.62f, snap)
        .At(0.84f, wide)
        .At(1.06f, snap)
        .At(1.28f, wide)
        .At(1.5f, snap)
        .At(2.0f, ready);
    model.Clips.push_back(puppet.Make("win", win));
    Bite droop;
    droop.Lid = 18;
    droop.Lean = 7;
    droop.Lick = -20;
    Bite sigh = droop;
    sigh.Lid = 25;
    Keys<Bite> lose;
    // Ends as a closed chest and holds that for the last 0.3 seconds.
    model.Clips.push_back(puppet.Make(
        "lose",
        lose.At(0, ready).At(0.6f, droop).At(1.1f, sigh).At(1.6f, droop).At(2.2f, shut).At(2.5f, shut)));
}

// The attack: opens wide, pauses, and snaps shut.
Clip Snap(const Puppet<Bite>& puppet) {
    const Bite ready;
    Bite open, hold, leap, chew;
    open.Lid = 96;
    open.Lean = -20;
    open.Ahead = -0.22f;
    open.Tongue = 0.5f;
    hold = open;
    hold.Lid = 100;
    leap.Lid = 22;
    leap.Lean = 26;
    leap.Ahead = 0.62f;
    leap.Up = 0.10f;
    leap.Tongue = 0.2f;
    chew = leap;
    chew.Up = 0;
    chew.Lid = 6;
    chew.Lean = 12;
    chew.Tongue = 0;
    Bite again = chew;
    again.Lid = 24;
    Keys<Bite> attack;
    Clip strike = puppet.Make("attack_03", attack.At(0, ready)
                                               .At(0.22f, open)
                                               .At(0.36f, hold)
                                               .At(0.54f, leap)
                                               .At(0.62f, chew)
                                               .At(0.72f, again)
                                               .At(0.82f, chew)
                                               .At(1.14f, ready));
    // The moment of the leap key, when the jaws have closed from 100 to 22 degrees. Move it along
    // with that key.
    strike.Strike = 0.54f;
    return strike;
}
}  // namespace

// A monster that looks like a chest when it is shut.
Figure MakeMimic() {
    Figure figure = MakeChest();
    Model& model = figure.Solid;
    model.Name = "mimic";
    // Drops the clips that came with the chest, so that only the ones added below remain.
    model.Clips.clear();
    const Puppet<Bite> puppet = Assemble(model);
    TeachIdleAndRun(model, puppet);
    TeachPain(model, puppet);
    model.Clips.push_back(Lurk(puppet));
    TeachMoods(model, puppet);
    model.Clips.push_back(Snap(puppet));

    figure.Face = {.Clip = "idle",
                   .Time = 0.5f,
                   .From = {-1.2f, 1.25f, 3.6f},
                   .At = {0, 0.62f, 0.1f},
                   .View = 26,
                   .Behind = Portrait::Scene::Embers,
                   .Near = Hex(0xE8705A),
                   .Far = Hex(0x2C1418)};
    figure.Bust = figure.Face;
    figure.Bust.View = 30;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}
