/*
 * Builds a jointed arm of water and the clips that move it. Its parts form a chain, and a single
 * function turns the few numbers of a Reach into a pose of that chain. The clips never touch the
 * parts themselves: they supply a Reach for a given time, either by blending keys or from a
 * repeating formula. MakeArm keeps the order this needs: first the parts, then the idle clip, then
 * the clips that begin at the idle clip's first pose.
 */
#include "figures/rig/Bones.h"
#include "figures/rig/Puppet.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <array>
#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
const Colour Water = Hex(0x125C84), Deep = Hex(0x0C2E50), Shine = Hex(0x46B4CC), Foam = Hex(0xE4F6F4),
             Weed = Hex(0x2E7A3C);
constexpr float FullTurn = 6.2831853f;
constexpr int Links = 8, Fingers = 5;
constexpr float Link = 0.235f;

// Bend, Wrist and Side are totals that get shared out over several joints, so a clip states the
// angle wanted at the end of the chain. Wave is a swing in degrees. Phase counts whole turns, so 0
// and 1 give the same ripple and a clip can loop between them.
struct Reach {
    float Up = 0;     // units by which the arm is raised; below 0 it sinks into the water
    float Bend = 0;   // degrees forward, over all of its length
    float Wrist = 0;  // further degrees at its end only
    float Side = 0, Turn = 0;
    float Grip = 20;  // degrees that each finger bends
    float Wave = 0, Phase = 0;
};

// A link of water that flows into the next one.
Shape Stretch(int link) {
    // The width falls from 0.255 at the foot to 0.150 above the eighth link. The upper width of
    // one link equals the lower width of the next, which keeps the outline even across a joint.
    auto wide = [](float at) { return glm::mix(0.255f, 0.150f, at / Links); };
    const float low = wide(float(link)), high = wide(float(link + 1));
    // The colour fades over the first three links: link 1 runs from one third to two thirds of the
    // way. Without the limit of 1, link 4 would ask for a mix beyond Water.
    const Colour from = Mix(Deep, Water, std::min(float(link) / 3, 1.0f)),
                 to = Mix(Deep, Water, std::min(float(link + 1) / 3, 1.0f));
    // The piece starts 0.06 below its own joint and ends 0.05 above the next one, so neighbours
    // overlap by 0.11. That overlap covers the seam when the arm bends.
    Shape piece = Shape::Loft({{{0, -0.06f, 0}, low * 0.90f, low * 0.90f, from},
                               {{0, Link * 0.25f, 0}, low * 1.02f, low * 1.02f, from},
                               {{0, Link * 0.75f, 0}, high * 1.06f, high * 1.06f, to},
                               {{0, Link + 0.05f, 0}, high * 0.92f, high * 0.92f, to}},
                              9, 60);
    // A vein of light winds up around it.
    const float turn = float(link) * 0.9f;
    auto rim = [&](float more, float radius) {
        return vec3(std::sin(turn + more) * radius, 0, std::cos(turn + more) * radius);
    };
    // The vein ends 0.9 radians further round, at the height of the next joint and on its radius.
    // The next link starts at just that point, so the bars join into one spiral. The last angle
    // here and the factor in turn must stay equal.
    return piece.Add(Shape::Bar({rim(0, low), rim(0.45f, (low + high) / 2 * 1.04f) + vec3(0, Link / 2, 0),
                                 rim(0.9f, high) + vec3(0, Link, 0)},
                                {0.030f, 0.034f, 0.030f}, Shine, 4, 50));
}

Shape Palm() {
    Shape palm = Shape::Loft({{{0, -0.05f, 0}, 0.105f, 0.095f, Water},
                              {{0, 0.07f, 0}, 0.150f, 0.100f, Water, 0.3f},
                              {{0, 0.23f, 0}, 0.205f, 0.095f, Water * 1.15f, 0.4f},
                              {{0, 0.29f, 0}, 0.175f, 0.070f, Water * 1.2f, 0.4f}},
                             9, 50);
    // Weed around the wrist.
    palm.Add(Band({0, 0.0f, 0}, 0.150f, 0.140f, 0.060f, Weed, 9, 0));
    for (int i = 0; i < 7; ++i) {
        const float turn = FullTurn * float(i) / 7;
        const vec3 out(std::sin(turn) * 0.140f, 0.0f, std::cos(turn) * 0.130f);
        palm.Add(Shape::Cone(out, out * 1.55f + vec3(0, -0.17f - 0.06f * float(i % 2), 0), 0.036f,
                             Weed * (i % 2 ? 1.25f : 0.9f), 4, 0));
    }
    return palm;
}

Shape Finger(bool isTip, bool hasRing) {
    // The lower piece is 0.16 tall, and Assemble sets the joint of the tip at that same height.
    // Its end radius of 0.046 nearly meets the 0.045 at which the tip begins. Change these numbers
    // together.
    const float from = isTip ? 0.045f : 0.054f, to = isTip ? 0.012f : 0.046f, tall = isTip ? 0.19f : 0.16f;
    Shape finger =
        Shape::Bar({{0, -0.02f, 0}, {0, tall * 0.6f, 0}, {0, tall, 0}}, {from, (from + to) / 2 + 0.006f, to},
                   isTip ? Mix(Water, Shine, 0.5f) : Water * 1.15f, 6, 60);
    // A ring on one finger.
    if (hasRing) finger.Add(Band({0, 0.07f, 0}, 0.064f, 0.064f, 0.036f, palette::Brass, 7, 0));
    return finger;
}

Shape Pool() {
    Shape pool = Shape::Loft({{{0, 0.0f, 0}, 0.66f, 0.66f, Deep},
                              {{0, 0.030f, 0}, 0.62f, 0.62f, Deep},
                              {{0, 0.045f, 0}, 0.40f, 0.40f, Water}},
                             14, 40);
    for (int i = 0; i < 13; ++i) {
        const float turn = FullTurn * float(i) / 13, size = 0.075f + 0.05f * Chance(7, unsigned(i));
        pool.Add(Shape::Ball({std::sin(turn) * 0.60f, 0.02f, std::cos(turn) * 0.60f},
                             {size * 1.3f, size * 0.7f, size * 1.3f}, Foam, 6, 4, 40));
    }
    for (int i = 0; i < 7; ++i) {
        const float turn = FullTurn * float(i) / 7 + 0.3f;
        pool.Add(Shape::Ball({std::sin(turn) * 0.27f, 0.05f, std::cos(turn) * 0.27f},
                             {0.075f, 0.045f, 0.075f}, Mix(Foam, Shine, 0.4f), 6, 4, 40));
    }
    return pool;
}

Puppet<Reach> Assemble(Model& model) {
    const int pool = model.Add("Pool", -1, {0, 0, 0}, Pool());
    int links[Links], fingers[Fingers], tips[Fingers];
    // The first link has no parent, just like the pool, so the arm can rise and sink while the
    // pool stays in place. Each later link hangs on the one before it, which has to be added first
    // to give its index.
    for (int i = 0; i < Links; ++i)
        links[i] = model.Add("Link" + std::to_string(i), i ? links[i - 1] : -1, {0, i ? Link : -0.05f, 0},
                             Stretch(i));
    const int hand = model.Add("Palm", links[Links - 1], {0, Link, 0}, Palm());
    model.Parts[size_t(hand)].Rest.Size = vec3(1.5f);
    for (int i = 0; i < Fingers; ++i) {
        const bool isThumb = i == 0;
        // The product puts the four fingers on a low arc: fingers 1 and 4 sit at 0.251, fingers 2
        // and 3 at 0.275. Sideways they go from 0.150 to -0.150 in steps of 0.1.
        const vec3 at =
            isThumb ? vec3(0.145f, 0.08f, 0.02f)
                    : vec3(0.150f - 0.100f * float(i - 1), 0.275f - 0.012f * float((i - 2) * (i - 3)), 0);
        // The knuckle holds the fixed spread, from -13.5 to 13.5 degrees over the four fingers. It
        // is a part of its own because the pose function overwrites the turn of the finger, which
        // would wipe out a spread stored there.
        const int side = model.Add("Knuckle" + std::to_string(i), hand, at);
        model.Parts[size_t(side)].Rest.Turn =
            Turns({0, isThumb ? -40.0f : 0.0f, isThumb ? -52.0f : 9.0f * (float(i) - 2.5f)});
        fingers[i] = model.Add("Finger" + std::to_string(i), side, {0, 0, 0}, Finger(false, i == 3));
        tips[i] = model.Add("Tip" + std::to_string(i), fingers[i], {0, 0.16f, 0}, Finger(true, false));
    }
    model.Add("RangeOrigin", hand, {0, 0.30f, 0.06f});
    model.Add("RangeTarget", links[4], {0, 0, 0});
    model.Add("Speech", -1, {0, 2.75f, 0});

    // The indices are captured by copy, since the arrays are gone once Assemble returns.
    return Puppet<Reach>(model, [=](const Reach& r, Pose& pose) {
        pose[size_t(links[0])].At.y += r.Up;
        for (int i = 0; i < Links; ++i) {
            // The phase lags by up to 0.7 of a turn at the last link, so the ripple travels from
            // the water towards the hand instead of swinging the arm as one piece.
            const float far = float(i) / (Links - 1),
                        wave = r.Wave * std::sin((r.Phase - far * 0.7f) * FullTurn);
            // Angles add up along the chain, hence the divisions. Links 5, 6 and 7 and the palm
            // take a quarter of Wrist each: 96 degrees becomes four bends of 24. Turn goes to the
            // first link alone, as that carries all the others round.
            pose[size_t(links[i])].Turn = Turns({r.Bend / Links + (i >= 5 ? r.Wrist / 4 : 0) + wave,
                                                 i ? 0 : r.Turn, r.Side / Links + wave * 0.5f});
        }
        pose[size_t(hand)].Turn = Turns({r.Wrist / 4, 0, 0});
        for (int i = 0; i < Fingers; ++i) {
            const float bend = r.Grip + r.Wave * 1.5f * std::sin((r.Phase + 0.13f * float(i)) * FullTurn);
            pose[size_t(fingers[i])].Turn = Turns({bend, 0, 0});
            pose[size_t(tips[i])].Turn = Turns({bend * 1.2f, 0, 0});
        }
        // The pool shrinks when the arm is below the water.
        const float open = glm::smoothstep(-2.5f, -1.7f, r.Up);
        // At an Up of -1.7 or more the pool has its full size, and at -2.5 or less it has shrunk
        // to 0.75. Its height stays as it is.
        pose[size_t(pool)].Size = {0.75f + 0.25f * open, 1, 0.75f + 0.25f * open};
    });
}

// The time is used as a share of the length, and the sines and the phase run through one whole
// turn, so the last pose meets the first. Turn and Side are added to the given pose, which is
// therefore the centre of the sway.
Clip Waver(const Puppet<Reach>& puppet, const Reach& from, const char* name, float length, float strength) {
    return puppet.Make(name, length, true, [=](float time) {
        const float t = time / length;
        Reach r = from;
        r.Wave = strength;
        r.Phase = t;
        r.Turn += 7 * std::sin(t * FullTurn);
        r.Side += 14 * std::sin(t * FullTurn + 1);
        return r;
    });
}

void TeachPain(Model& model, const Puppet<Reach>& puppet, const Reach& ready) {
    Reach struck = ready, flinch = ready;
    struck.Bend = -88;
    struck.Wrist = 20;
    struck.Grip = -14;
    struck.Side = 40;
    flinch.Bend = -10;
    flinch.Grip = 60;
    Keys<Reach> hit;
    // Two equal keys, at 0.12 and 0.24, hold the blow for a moment before the arm recoils.
    model.Clips.push_back(puppet.Make(
        "hit", hit.At(0, ready).At(0.12f, struck).At(0.24f, struck).At(0.42f, flinch).At(0.66f, ready)));

    // The dying arm clutches at the air and sinks back to where it came from.
    Reach clutch = struck, drown = ready, gone = ready;
    clutch.Bend = -10;
    clutch.Wrist = -30;
    clutch.Side = 0;
    clutch.Grip = -10;
    drown.Up = -1.1f;
    drown.Bend = 0;
    drown.Wrist = 0;
    drown.Grip = 30;
    // The sunken pose keeps the straight arm of the one before and changes only depth and grip.
    // Its Up of -2.9 lies below the -2.5 at which the pool is smallest, and the clip ends there
    // without going back to ready.
    gone = drown;
    gone.Up = -2.9f;
    gone.Grip = 80;
    Keys<Reach> death;
    death.At(0, ready)
        .At(0.14f, struck)
        .At(0.48f, clutch)
        .At(0.95f, drown)
        .At(1.2f, drown)
        .At(1.7f, gone)
        .At(2.0f, gone);
    model.Clips.push_back(puppet.Make("death_1", death));
}

// The arm beckons.
Clip Beckon(const Puppet<Reach>& puppet, const Reach& ready) {
    Reach call = ready, curl;
    call.Bend = 10;
    call.Wrist = -10;
    call.Grip = 4;
    curl = call;
    curl.Grip = 66;
    curl.Wrist = 16;
    Keys<Reach> boring(true);
    // The hand curls twice, with Grip going from 4 to 66, and then rests in the ready pose from
    // 3.2 to 4.0 so that the loop has a pause.
    boring.At(0, ready)
        .At(0.8f, call)
        .At(1.15f, curl)
        .At(1.5f, call)
        .At(1.85f, curl)
        .At(2.2f, call)
        .At(3.2f, ready)
        .At(4.0f, ready);
    return puppet.Make("idle_boring", boring, true);
}

void TeachMoods(Model& model, const Puppet<Reach>& puppet, const Reach& ready) {
    Reach left = ready, right;
    left.Bend = 0;
    left.Wrist = 0;
    left.Grip = 0;
    left.Side = 70;
    right = left;
    right.Side = -70;
    Keys<Reach> win;
    win.At(0, ready)
        .At(0.36f, left)
        .At(0.72f, right)
        .At(1.08f, left)
        .At(1.44f, right)
        .At(1.8f, left)
        .At(2.4f, ready);
    model.Clips.push_back(puppet.Make("win", win));
    Reach limp = ready, limper;
    // Bend and Wrist together turn the hand by 170 degrees, so it hangs almost upside down. The
    // clip stays in this pose at its end.
    limp.Bend = 60;
    limp.Wrist = 110;
    limp.Grip = 34;
    limp.Up = -0.55f;
    limper = limp;
    limper.Side = -10;
    Keys<Reach> lose;
    model.Clips.push_back(
        puppet.Make("lose", lose.At(0, ready).At(0.9f, limp).At(1.5f, limper).At(2.1f, limp).At(2.6f, limp)));
}

// The attack: leans back, waits, and slaps down flat.
Clip Slap(const Puppet<Reach>& puppet, const Reach& ready) {
    Reach rise = ready, hold, slap, drag;
    rise.Bend = -74;
    rise.Wrist = -10;
    rise.Side = 0;
    rise.Grip = 2;
    // The ripple dies away during the swing, so the arm moves stiffly. It comes back with the last
    // key, which is ready again.
    rise.Wave = 0;
    hold = rise;
    hold.Bend = -78;
    slap = rise;
    slap.Bend = 96;
    slap.Wrist = 0;
    slap.Grip = 8;
    drag = slap;
    drag.Bend = 108;
    drag.Wrist = 30;
    drag.Grip = 60;
    Keys<Reach> attack;
    Clip strike = puppet.Make("attack_03", attack.At(0, ready)
                                               .At(0.28f, rise)
                                               .At(0.42f, hold)
                                               .At(0.62f, slap)
                                               .At(0.76f, drag)
                                               .At(0.94f, drag)
                                               .At(1.4f, ready));
    // This is the time of the slap key, when the arm lies flat. Move both together.
    strike.Strike = 0.62f;
    return strike;
}
}  // namespace

// An arm of water with a hand, which reaches out of the river.
Figure MakeArm() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "arm";
    const Puppet<Reach> puppet = Assemble(model);
    Reach ready;
    ready.Bend = -34;
    ready.Wrist = 96;
    ready.Grip = 24;
    model.Clips.push_back(Waver(puppet, ready, "idle", 2.6f, 3.5f));
    // The other clips start from the first pose of the idle clip.
    ready.Side = 14 * std::sin(1.0f);
    // Side and Wave now match the idle clip at time 0, where the sway gives 14 * sin(1), about
    // 11.8 degrees. This has to come after that clip is made, or its sway would be centred on the
    // wrong angle.
    ready.Wave = 3.5f;
    // While the arm swims, only its hand is out of the water.
    Reach swim = ready;
    swim.Up = -1.30f;
    swim.Bend = 24;
    swim.Wrist = 40;
    swim.Grip = 8;
    Clip run = Waver(puppet, swim, "run", 0.8f, 5);
    run.Stride = 3.2f;
    model.Clips.push_back(run);

    TeachPain(model, puppet, ready);
    model.Clips.push_back(Beckon(puppet, ready));
    TeachMoods(model, puppet, ready);
    model.Clips.push_back(Slap(puppet, ready));

    // At 0.9 the beckoning hand has just begun to curl, as the open pose is at 0.8 and the closed
    // one at 1.15.
    figure.Face = {.Clip = "idle_boring",
                   .Time = 0.9f,
                   .From = {-1.2f, 2.20f, 4.6f},
                   .At = {0, 1.88f, 0},
                   .View = 24,
                   .Behind = Portrait::Scene::Moon,
                   .Near = Hex(0x7FD0E0),
                   .Far = Hex(0x0C2236)};
    figure.Bust = figure.Face;
    figure.Bust.View = 31;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}
