/*
 * Builds the shared clips of a two-legged figure by offsetting the poses held in Moves and by
 * moving them along sine waves. Teach runs the makers in turn and appends their clips to the
 * model; it works out the fall once, so that StandUp can begin from the very pose in which the
 * death clip ends. Idle, Stroll and Run are loops, so their waves complete whole turns within the
 * clip, while the other clips follow their keys once. The stances and scaling fields must be set
 * before Teach is called, since the clips are made from them there.
 */
#include "figures/rig/Moves.h"

#include <cmath>

using glm::vec3;

// Follows one foot through a cycle that starts as it lands. It stands from 0 to 0.34 while moving
// from 0.44 ahead to 0.50 behind, then lifts and swings forward. Forward is keyed in steps and
// scaled at the end; Up and Heel are not.
Footfall Footfall::At(float share, float step) {
    static const Keys<Footfall> keys = [] {
        // The last key repeats the first, and looping gives both the slope across the seam. For
        // Forward, -0.125 before and -2.67 after make -0.24, so the foot is already moving back as
        // it lands.
        Keys<Footfall> k(true);
        k.At(0.00f, {0.44f, 0.00f, -16})
            .At(0.09f, {0.20f, 0, 0})
            .At(0.20f, {-0.10f, 0, 4})
            .At(0.34f, {-0.50f, 0.01f, 48});
        k.At(0.48f, {-0.56f, 0.26f, 84})
            .At(0.66f, {-0.04f, 0.30f, 46})
            .At(0.84f, {0.46f, 0.15f, -6})
            .At(1.00f, {0.44f, 0, -16});
        return k;
    }();
    // Whole cycles are dropped, so a foot half a cycle ahead may ask beyond 1: 1.2 reads the keys
    // at 0.2.
    Footfall fall = keys.Sample(share - std::floor(share));
    fall.Forward *= step;
    return fall;
}

void Moves::Teach(Model& model, const Body& body, const BodyPose& peak, const BodyPose& low,
                  bool fallsBack) const {
    model.Clips.push_back(Idle(body));
    model.Clips.push_back(Run(body));
    model.Clips.push_back(Hit(body));
    // This choice also settles how the figure gets up, because StandUp reads the last pose of the
    // fall.
    const Keys<BodyPose> fall = fallsBack ? FallBack(body) : FallForward(body);
    model.Clips.push_back(body.Make("death_1", fall));
    model.Clips.push_back(StandUp(body, fall));
    model.Clips.push_back(Stroll(body));
    model.Clips.push_back(Cheer(body, peak));
    model.Clips.push_back(Grieve(body, low));
}

// The clip is one turn of t, and the waves differ from it by fixed shifts, so its end meets its
// start. The shifts make parts follow one another: the head answers the chest 0.08 of a turn
// later, or 0.19 s. A Breath of 0 leaves Ready unmoved.
Clip Moves::Idle(const Body& body) const {
    return body.Make("idle", 2.4f, true, [this](float time) {
        float t = time / 2.4f, b = Breath;
        BodyPose p = Ready;
        p.Hips += vec3(0.012f * Wave(t), -0.012f + 0.012f * Wave(t + 0.25f), 0) * b;
        p.HipsTurn.y += 1.5f * Wave(t + 0.1f) * b;
        p.Waist.x += 1.6f * Wave(t + 0.05f) * b;
        p.Chest.x -= 2.4f * Wave(t) * b;
        p.Chest.z += 1.0f * Wave(t + 0.4f) * b;
        p.Head.x += 1.8f * Wave(t - 0.08f) * b;
        p.Head.y += 2.0f * Wave(t + 0.3f) * b;
        for (BodyPose::Hand* hand : {&p.Right, &p.Left}) {
            hand->Reach.y += 0.018f * Wave(t - 0.10f) * b;
            hand->Reach.z += 0.010f * Wave(t + 0.15f) * b;
            hand->Aim += vec3(0.02f, 0.05f, -0.03f) * Wave(t - 0.15f) * b;
        }
        return p;
    });
}

Clip Moves::Stroll(const Body& body) const {
    BodyPose rest = Casual, left = Casual, right = Casual, sigh = Casual;
    left.Hips += vec3(-0.035f, -0.005f, 0);
    left.HipsTurn += vec3(0, -4, -3);
    left.Waist.z += 3;
    left.Head += vec3(2, -32, 3);
    left.Chest.y -= 8;
    right.Hips += vec3(0.03f, 0, 0);
    right.HipsTurn += vec3(0, 3, 3);
    right.Waist.z -= 3;
    right.Head += vec3(-3, 26, -3);
    right.Chest.y += 7;
    sigh.Hips.y -= 0.012f;
    sigh.Chest.x -= 5;
    sigh.Head.x += 9;
    for (BodyPose::Hand* hand : {&sigh.Right, &sigh.Left}) hand->Reach.y += 0.02f;
    Keys<BodyPose> keys(true);
    // Two equal neighbours hold a pose still, as from 0.9 to 1.7 s. At the sigh the head is
    // turning the same way before and after, at 40 and 32.5 degrees a second, so it passes through
    // at about 36 without stopping.
    keys.At(0, rest)
        .At(0.9f, left)
        .At(1.7f, left)
        .At(2.5f, sigh)
        .At(3.3f, right)
        .At(4.1f, right)
        .At(4.8f, rest);
    return body.Make("idle_boring", 4.8f, true, [&](float time) {
        BodyPose p = keys.Sample(time);
        // Half the clip's length, so that two whole breaths fit into the loop.
        float t = time / 2.4f;
        p.Chest.x -= 1.6f * Wave(t) * Breath;
        p.Right.Reach.y += 0.008f * Wave(t - 0.1f);
        p.Left.Reach.y += 0.008f * Wave(t - 0.1f);
        return p;
    });
}

Clip Moves::Run(const Body& body) const {
    Clip clip = body.Make("run", Pace, true, [this](float time) {
        float t = time / Pace;
        BodyPose p = Carry;
        // The feet are half a cycle apart. Each stands for 0.34 of the cycle, which leaves 0.16
        // after each stand with both in the air.
        Footfall right = Footfall::At(t, Step), left = Footfall::At(t + 0.5f, Step);
        p.RightFoot.At = vec3(-0.035f, right.Up, right.Forward);
        p.RightFoot.Heel = right.Heel;
        p.LeftFoot.At = vec3(-0.035f, left.Up, left.Forward);
        p.LeftFoot.Heel = left.Heel;
        p.RightFoot.Out = p.LeftFoot.Out = 3;
        // The hips are lowest just after a foot lands, and highest in flight.
        p.Hips.y += -0.035f - 0.045f * Bounce * Wave(2 * t + 0.02f);
        // At the crest of this wave the turns of hips, waist, chest and head are -9, 8, 9 and -7.
        // They add up to 1 degree, so the head keeps looking ahead while the trunk twists.
        p.HipsTurn.y += -9 * Wave(t + 0.25f);
        p.HipsTurn.z += 3.5f * Wave(t + 0.08f);
        p.Waist.y += 8 * Wave(t + 0.25f);
        p.Chest.y += 9 * Wave(t + 0.25f);
        p.Chest.x += 2.5f * Wave(2 * t + 0.2f);
        p.Head.y += -7 * Wave(t + 0.25f);
        p.Head.x += -2.5f * Wave(2 * t + 0.1f);
        // At t = 0 the right foot lands ahead and the wave is at its crest, so the right hand goes
        // back and the left one forward. The absolute value below lifts both hands at either end
        // of the swing.
        float swing = Swing * Wave(t + 0.25f);
        p.Right.Reach += vec3(0.02f * swing, 0.05f * std::abs(swing), -0.20f * swing);
        p.Left.Reach += vec3(-0.02f * swing, 0.05f * std::abs(swing), 0.20f * swing);
        return p;
    });
    // While a foot stands, the ground passes below it: 0.94 of a step in 0.34 of the cycle.
    float leg = (body.Measures().Thigh + body.Measures().Shin) / 0.88f;
    // This is a speed: ground covered over the seconds a foot stands. With the default Step and
    // Pace and a leg scale of 1 it is 0.8084 / 0.1904, about 4.25. The 0.94 and 0.34 come from the
    // keys in Footfall::At and must change with them, or the feet will slide.
    clip.Stride = 0.94f * Step * leg / (0.34f * Pace);
    return clip;
}

Clip Moves::Hit(const Body& body) const {
    BodyPose struck = Ready, back = Ready;
    struck.Hips += vec3(0, -0.05f, -0.13f);
    struck.HipsTurn += vec3(-9, 9, 3);
    struck.Waist += vec3(14, 4, 4);
    struck.Chest += vec3(12, 14, 5);
    struck.Head += vec3(16, 16, 9);
    struck.Right.Reach += vec3(0.10f, 0.08f, 0.02f);
    struck.Left.Reach += vec3(0.12f, 0.12f, 0.04f);
    back.Hips += vec3(0, -0.015f, 0.035f);
    back.Chest += vec3(-4, -5, 0);
    back.Head += vec3(-5, -4, 0);
    Keys<BodyPose> keys;
    keys.At(0, Ready).At(0.08f, struck);
    // The key at 0.08 holds its own copy, so this changes just the next one: the head starts to
    // come back while the body is still struck.
    struck.Head.x -= 8;
    keys.At(0.16f, struck).At(0.34f, back).At(0.54f, Ready);
    return body.Make("hit", keys);
}

Keys<BodyPose> Moves::FallBack(const Body& body) const {
    // The offset that would bring the hips down to the ground, in the leg-scaled units of Hips. If
    // Thigh and Shin add up to 0.88 the divisor is 1, so a hip height of 0.95 gives -0.95, and
    // land at down + 0.15 lies at -0.80.
    float down = -body.HipHeight() / ((body.Measures().Thigh + body.Measures().Shin) / 0.88f);
    BodyPose struck = Ready, buckle = Ready, fall, land, rest;
    struck.Hips += vec3(0, 0.01f, -0.10f);
    struck.HipsTurn += vec3(-14, 6, 0);
    struck.Chest += vec3(-16, 8, 6);
    struck.Head += vec3(-18, 10, 0);
    struck.Right.Reach += vec3(0.16f, 0.22f, 0.02f);
    struck.Left.Reach += vec3(0.20f, 0.26f, 0.04f);

    buckle.Hips = vec3(0.02f, -0.26f, -0.20f);
    buckle.HipsTurn = vec3(-16, 10, 4);
    buckle.Waist = vec3(10, 0, 0);
    buckle.Chest = vec3(14, 4, 4);
    buckle.Head = vec3(20, 8, 8);
    buckle.Right.Reach = vec3(0.26f, -0.30f, 0.20f);
    buckle.Left.Reach = vec3(0.28f, -0.24f, 0.24f);
    buckle.RightFoot = {vec3(0.06f, 0, 0.02f), 18, 0, 16};
    buckle.LeftFoot = {vec3(0.06f, 0, 0.18f), 10, 0, 12};

    fall.Hips = vec3(0.02f, down + 0.30f, -0.42f);
    fall.HipsTurn = vec3(-58, 8, 6);
    fall.Waist = vec3(12, 0, 0);
    fall.Chest = vec3(6, 2, 0);
    fall.Head = vec3(22, 0, 6);
    fall.Right.Reach = vec3(0.40f, 0.02f, 0.22f);
    fall.Left.Reach = vec3(0.42f, 0.08f, 0.26f);
    fall.RightFoot = {vec3(0.08f, 0.06f, 0.16f), 16, -18, 20};
    fall.LeftFoot = {vec3(0.08f, 0.12f, 0.30f), 10, -24, 14};

    land.Hips = vec3(0.02f, down + 0.15f, -0.36f);
    land.HipsTurn = vec3(-88, 8, 4);
    land.Waist = vec3(-2, 0, 0);
    land.Chest = vec3(-3, 4, 0);
    land.Head = vec3(-6, -20, 0);
    land.Right.Reach = vec3(0.48f, 0.04f, -0.04f);
    land.Left.Reach = vec3(0.46f, -0.16f, -0.03f);
    land.Right.Elbow = land.Left.Elbow = 70;
    land.RightFoot = {vec3(0.16f, 0.02f, 0.42f), 22, -64, 26};
    land.LeftFoot = {vec3(0.06f, 0.00f, 0.22f), 12, -6, 10};
    // Unlike struck and buckle, fall did not start from Ready, so it has to be given the grip of
    // the stance. The arms of land are turned anew just below.
    for (BodyPose* p : {&fall, &land}) {
        p->Right.Aim = Ready.Right.Aim;
        p->Left.Aim = Ready.Left.Aim;
        p->Right.Knuckles = Ready.Right.Knuckles;
        p->Left.Knuckles = Ready.Left.Knuckles;
    }
    // The arm lies on the ground with what it holds.
    land.Right.Aim = vec3(0.72f, 0.68f, 0.04f);
    land.Right.Knuckles = vec3(0.66f, -0.70f, 0);
    land.Left.Aim = vec3(0.10f, 0.05f, 1.0f);
    land.Left.Knuckles = vec3(0.95f, -0.30f, 0);
    // Copied after the arms are laid down, so that rest and bounce begin with them in place.
    rest = land;
    BodyPose bounce = land;
    bounce.Hips.y += 0.045f;
    bounce.HipsTurn.x += 5;
    bounce.Head.x += 14;
    bounce.LeftFoot.At.y += 0.05f;
    bounce.RightFoot.At.y += 0.07f;
    bounce.Right.Reach.z += 0.08f;
    bounce.Left.Reach.z += 0.10f;
    rest.Head = vec3(-10, -34, 0);
    rest.LeftFoot.Knee = 26;
    rest.LeftFoot.At.z += 0.08f;
    Keys<BodyPose> keys;
    keys.At(0, Ready)
        .At(0.13f, struck)
        .At(0.42f, buckle)
        .At(0.66f, fall)
        .At(0.82f, land)
        .At(0.93f, bounce)
        .At(1.06f, land);
    // Two equal keys keep the body still for the last 0.3 s.
    keys.At(1.5f, rest).At(1.8f, rest);
    return keys;
}

// The hips sink in stages above the ground: 0.52 on the knees, 0.36 tipping over, 0.15 lying.
// Their pitch goes from 6 back to -6, then on to 87. The later poses are copied from knees
// directly or in turn, so a value changed there reaches each of them that does not set its own.
Keys<BodyPose> Moves::FallForward(const Body& body) const {
    float down = -body.HipHeight() / ((body.Measures().Thigh + body.Measures().Shin) / 0.88f);
    BodyPose struck = Ready, knees, sway, fall, land, rest;
    struck.Hips += vec3(0, -0.06f, -0.06f);
    struck.HipsTurn += vec3(4, 6, 0);
    struck.Waist += vec3(16, 0, 0);
    struck.Chest += vec3(18, 6, 0);
    struck.Head += vec3(18, 0, 0);
    struck.Right.Reach += vec3(0.05f, -0.05f, 0.08f);
    struck.Left.Reach = vec3(-0.10f, -0.30f, 0.24f);

    knees = Ready;
    knees.Hips = vec3(0, down + 0.52f, 0.04f);
    knees.HipsTurn = vec3(6, 4, 2);
    knees.Waist = vec3(8, 0, 0);
    knees.Chest = vec3(14, 2, 3);
    knees.Head = vec3(26, 4, 8);
    knees.Right.Reach = vec3(0.16f, -0.50f, 0.10f);
    knees.Left.Reach = vec3(0.14f, -0.50f, 0.12f);
    knees.RightFoot = {vec3(0.04f, 0.03f, -0.44f), 6, 78, 12};
    knees.LeftFoot = {vec3(0.04f, 0.03f, -0.40f), 6, 78, 12};
    sway = knees;
    sway.HipsTurn = vec3(-6, 4, -3);
    sway.Chest = vec3(2, 0, -3);
    sway.Head = vec3(-12, -6, -8);

    fall = knees;
    fall.Hips = vec3(0, down + 0.36f, 0.20f);
    fall.HipsTurn = vec3(52, 4, 0);
    fall.Waist = vec3(4, 0, 0);
    fall.Chest = vec3(2, 0, 0);
    fall.Head = vec3(-8, 6, 0);
    fall.Right.Reach = vec3(0.28f, -0.20f, 0.30f);
    fall.Left.Reach = vec3(0.26f, -0.10f, 0.30f);

    land = fall;
    land.Hips = vec3(0, down + 0.15f, 0.10f);
    land.HipsTurn = vec3(87, 6, 0);
    land.Waist = vec3(-2, 0, 0);
    land.Chest = vec3(0, 0, 0);
    land.Head = vec3(-18, 40, 0);
    land.Right.Reach = vec3(0.34f, 0.32f, 0.02f);
    land.Left.Reach = vec3(0.40f, -0.26f, 0.04f);
    land.Right.Elbow = land.Left.Elbow = 80;
    land.Right.Aim = vec3(0.25f, 0.96f, 0.02f);
    land.Right.Knuckles = vec3(0.96f, -0.25f, 0);
    land.Left.Aim = vec3(0.6f, 0.78f, 0.02f);
    land.Left.Knuckles = vec3(0.78f, -0.6f, 0);
    land.RightFoot = {vec3(0.10f, 0.02f, -0.74f), 14, 74, 10};
    land.LeftFoot = {vec3(0.05f, 0.02f, -0.66f), 10, 70, 24};
    rest = land;
    rest.Head = vec3(-8, 52, 4);
    BodyPose bounce = land;
    bounce.Hips.y += 0.035f;
    bounce.Chest.x = -6;
    bounce.RightFoot.At.y += 0.10f;
    bounce.LeftFoot.At.y += 0.07f;
    Keys<BodyPose> keys;
    keys.At(0, Ready)
        .At(0.12f, struck)
        .At(0.46f, knees)
        .At(0.74f, sway)
        .At(1.06f, fall)
        .At(1.22f, land)
        .At(1.32f, bounce);
    keys.At(1.44f, land).At(1.8f, rest).At(2.0f, rest);
    return keys;
}

// Stands up from the ground, over one knee.
Clip Moves::StandUp(const Body& body, const Keys<BodyPose>& fall) const {
    const float down = -body.HipHeight() / ((body.Measures().Thigh + body.Measures().Shin) / 0.88f);
    const BodyPose lying = fall.Sample(fall.Length());
    // The sign of the pitch tells the two falls apart: FallBack ends at -88 and FallForward at 87.
    // Another fall has to keep to this rule to get the right way up.
    const bool isOnBack = lying.HipsTurn.x < 0;
    BodyPose prop = lying, kneel = Ready, rise = Ready;
    // From the back, the trunk rises from -88 to -30 with the hips 0.18 above the ground; from the
    // face, it is pushed up from 87 to 54 with the hips at 0.30. Feet and grip stay as they were
    // when lying.
    prop.Hips = vec3(0, down + (isOnBack ? 0.18f : 0.30f), isOnBack ? -0.30f : 0.06f);
    prop.HipsTurn = vec3(isOnBack ? -30 : 54, 4, 0);
    prop.Waist = vec3(isOnBack ? 14 : 0, 0, 0);
    prop.Chest = vec3(isOnBack ? 14 : -6, 0, 0);
    prop.Head = vec3(isOnBack ? 12 : -24, 0, 0);
    prop.Right.Reach = vec3(0.24f, -0.42f, isOnBack ? -0.16f : 0.22f);
    prop.Left.Reach = vec3(0.24f, -0.42f, isOnBack ? -0.10f : 0.26f);

    kneel.Hips = vec3(0, down + 0.48f, 0.02f);
    kneel.HipsTurn = vec3(20, 4, 0);
    kneel.Waist = vec3(10, 0, 0);
    kneel.Chest = vec3(14, 0, 0);
    kneel.Head = vec3(10, 0, 0);
    kneel.LeftFoot = {vec3(0.06f, 0, 0.26f), 8, 0, 10};
    kneel.RightFoot = {vec3(0.04f, 0.02f, -0.36f), 8, 74, 8};
    kneel.Left.Reach = vec3(0.06f, -0.42f, 0.24f);
    rise.Hips.y -= 0.10f;
    rise.Waist.x += 8;
    rise.Chest.x += 8;
    rise.Head.x -= 6;
    Keys<BodyPose> keys;
    keys.At(0, lying).At(0.15f, lying).At(0.50f, prop).At(0.90f, kneel).At(1.05f, kneel).At(1.35f, rise);
    // At returns the same keys, so the closing pose is in place before Make gets them.
    return body.Make("stand_up", keys.At(1.6f, Ready));
}

// Crouches, springs to high, settles on peak and then pumps twice. Both high and pump are offsets
// from peak, so they suit whatever pose a figure passes in. The clip starts in Ready but ends in
// Casual, as the fight is over.
Clip Moves::Cheer(const Body& body, const BodyPose& peak) const {
    BodyPose low = Ready, high = peak, pump = peak;
    low.Hips.y -= 0.12f;
    low.Waist.x += 10;
    low.Chest.x += 10;
    low.Head.x += 10;
    low.Right.Reach += vec3(0, -0.08f, -0.04f);
    low.Left.Reach += vec3(0, -0.08f, -0.04f);
    high.Hips.y += 0.05f;
    high.RightFoot.Heel += 26;
    high.LeftFoot.Heel += 22;
    pump.Hips.y -= 0.035f;
    pump.Right.Reach += vec3(0.02f, -0.10f, 0);
    pump.Left.Reach += vec3(0.02f, -0.05f, 0);
    pump.Head.x += 4;
    Keys<BodyPose> keys;
    keys.At(0, Ready)
        .At(0.22f, low)
        .At(0.44f, high)
        .At(0.58f, peak)
        .At(0.82f, pump)
        .At(1.02f, high)
        .At(1.16f, peak);
    keys.At(1.40f, pump).At(1.60f, high).At(1.74f, peak).At(2.2f, peak).At(2.6f, Casual);
    return body.Make("win", keys);
}

Clip Moves::Grieve(const Body& body, const BodyPose& low) const {
    BodyPose disbelief = Casual, sob = low;
    disbelief.Hips.y += 0.01f;
    disbelief.Chest.x -= 8;
    disbelief.Head += vec3(-16, 6, 4);
    disbelief.Right.Reach += vec3(0.06f, 0.10f, 0.04f);
    disbelief.Left.Reach += vec3(0.06f, 0.12f, 0.04f);
    sob.Head += vec3(5, -14, 0);
    sob.Chest.x += 3;
    Keys<BodyPose> keys;
    keys.At(0, Ready).At(0.35f, disbelief).At(1.0f, low).At(1.5f, sob);
    // The head goes from 14 degrees on one side of low to 14 on the other. The key at 1.5 s keeps
    // the earlier copy, so the two keys together make one shake.
    sob.Head.y += 28;
    keys.At(2.0f, sob).At(2.5f, low).At(3.0f, low);
    return body.Make("lose", keys);
}
