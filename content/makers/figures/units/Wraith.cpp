/*
 * Builds a hooded, legless wraith with a scythe, and a sexton made from it. A body rig is created
 * from adjusted measures, dressed part by part, and given strips of cloth that hang from the hips
 * in place of legs. The poses are written into one shared set of moves, which has to be filled
 * before the clips are made from it. The sexton takes the finished wraith with its clips and
 * replaces the weapon, the cloth colours and the portrait backdrops, so changes to the wraith
 * reach both figures.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Bones.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
// Most of the cloth takes its tints from Shroud and Deep, the two colours MakeSexton hands to Dye
// for replacement.
const Colour Shroud = Hex(0x3E5560), Deep = Hex(0x1C2732), Ghost = Hex(0x7FF0D0), Pale = Hex(0xCFE8DC),
             Iron = Hex(0x56646E);

Shape Scythe() {
    // The haft runs along z with the grip near z = 0, so the hand holds it below the middle and
    // the blade end points to +z.
    Shape scythe = Shape::Bar({{0, 0, -0.80f}, {0.02f, 0, -0.2f}, {-0.01f, 0, 0.4f}, {0, 0, 0.95f}},
                              {0.018f, 0.024f, 0.024f, 0.030f}, Hex(0x4A3C40), 5, 30);
    scythe.Add(Shape::Bar({{0, 0, 0.84f}, {0, 0, 0.96f}}, {0.042f, 0.046f}, Iron, 6));
    // The blade reaches out on the side of the knuckles.
    Shape blade = Shape::Plate({{0.02f, 0.98f},
                                {0.02f, 0.86f},
                                {0.22f, 0.90f},
                                {0.46f, 0.80f},
                                {0.66f, 0.60f},
                                {0.78f, 0.34f},
                                {0.72f, 0.66f},
                                {0.54f, 0.90f},
                                {0.28f, 1.02f}},
                               0.032f, 0.020f, Hex(0x6F8088), Ghost);
    // The blade is drawn flat, with y along the haft, and takes two turns to get into place. Its
    // point at (0.78, 0.34) goes to (0.78, 0, 0.34) and then to (0, -0.78, 0.34), so it reaches
    // out along -y. The last move shifts the whole scythe into the palm, which lies below the
    // wrist.
    return scythe.Add(blade.Turned(90, {1, 0, 0}).Turned(-90, {0, 0, 1})).Moved({0, -0.05f, 0});
}

Shape Spade() {
    Shape spade = Shape::Bar({{0, 0, -0.75f}, {0.015f, 0, 0}, {0, 0, 0.62f}}, {0.024f, 0.026f, 0.030f},
                             Hex(0x8A5E40), 5, 30);
    spade.Add(Shape::Bar({{-0.11f, 0, -0.76f}, {0.11f, 0, -0.76f}}, {0.026f, 0.026f}, Hex(0x8A5E40), 5, 30));
    Shape blade = Shape::Plate({{-0.15f, 0.58f},
                                {0.15f, 0.58f},
                                {0.165f, 0.80f},
                                {0.10f, 0.98f},
                                {0, 1.04f},
                                {-0.10f, 0.98f},
                                {-0.165f, 0.80f}},
                               0.036f, 0.022f, Iron * 1.3f, Pale);
    // One turn is enough here, because the spade's blade lies flat across x in line with the haft.
    // The shift into the palm is the same as the scythe's, so either tool fits the same grip.
    return spade.Add(blade.Turned(90, {1, 0, 0})).Moved({0, -0.05f, 0});
}

Shape Claw() {
    Shape hand = Shape::Loft({{{0, 0.03f, 0}, 0.026f, 0.028f, Pale * 0.8f},
                              {{0, -0.02f, 0}, 0.036f, 0.046f, Pale, 0.4f},
                              {{0, -0.07f, 0}, 0.036f, 0.050f, Pale, 0.5f}},
                             6, 30);
    // The fingers fan out along z, then bend towards -x, and their end radius of 0.003 makes them
    // pointed.
    for (float z : {-0.034f, 0.0f, 0.034f})
        hand.Add(Shape::Bar({{0, -0.06f, z}, {-0.03f, -0.125f, z * 1.2f}, {-0.075f, -0.125f, z * 1.1f}},
                            {0.015f, 0.014f, 0.003f}, Pale, 4, 20));
    return hand;
}

void DressTrunk(Body& body) {
    body.Dress("Hips", Shape::Loft({{{0, -0.22f, -0.02f}, 0.18f, 0.15f, Deep, 0},
                                    {{0, -0.05f, 0}, 0.185f, 0.155f, Shroud * 0.8f, 0},
                                    {{0, 0.08f, 0}, 0.150f, 0.125f, Shroud, 0}},
                                   9));
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.140f, 0.115f, Shroud, 0},
                                     {{0, 0.10f, -0.01f}, 0.125f, 0.100f, Shroud, 0},
                                     {{0, 0.20f, -0.01f}, 0.150f, 0.115f, Shroud, 0}},
                                    9));
    body.Dress("Chest", Shape::Loft({{{0, -0.07f, -0.01f}, 0.145f, 0.110f, Shroud, 0.1f},
                                     {{0, 0.10f, -0.01f}, 0.200f, 0.140f, Shroud * 1.1f, 0.2f},
                                     {{0, 0.21f, -0.01f}, 0.215f, 0.140f, Shroud * 1.15f, 0.2f},
                                     {{0, 0.30f, 0}, 0.130f, 0.110f, Shroud, 0.1f}},
                                    9, 34));
    // Light burns where a heart was; ribs stand before it.
    body.Dress("Chest", Disc(0.10f, 0.15f, 0.03f, Ghost, 6).Moved({0, 0.10f, 0.130f}).Glowing());
    // The ribs sit at heights 0.035, 0.097 and 0.159. Their middles stand at z = 0.158, in front
    // of the light at 0.130, so they cross it as dark bars, while their ends bend back to 0.110 to
    // meet the chest.
    for (int i = 0; i < 3; ++i) {
        float y = 0.035f + 0.062f * i;
        body.Dress("Chest", Shape::Bar({{-0.10f, y + 0.02f, 0.110f},
                                        {-0.045f, y, 0.158f},
                                        {0.045f, y, 0.158f},
                                        {0.10f, y + 0.02f, 0.110f}},
                                       {0.008f, 0.013f, 0.013f, 0.008f}, Pale, 4, 20));
    }
    // A ragged cape hides where the ribs end.
    for (int i = 0; i < 9; ++i) {
        // The half step leaves the front without a strip on the middle line. Strips 0 and 8, at 20
        // degrees to either side, have z near 0.099 and are skipped, so seven of the nine remain
        // and the ribs and the light stay uncovered. Odd strips are longer and brighter than even
        // ones, which makes the hem ragged.
        float turn = 6.2831853f * (i + 0.5f) / 9;
        vec3 out(std::sin(turn) * 0.150f, 0, std::cos(turn) * 0.105f);
        if (out.z < 0.07f)
            body.Dress("Chest", Shape::Cone(out + vec3(0, 0.02f, -0.01f),
                                            out * 1.25f + vec3(0, -0.20f - 0.05f * (i % 2), 0), 0.075f,
                                            Shroud * (0.85f + 0.12f * (i % 2)), 4, 0));
    }
}

// Torn shoulders and sleeves, with bones and claws below them.
void DressLimbs(Body& body) {
    const Build& build = body.Measures();
    Shape shoulder = Shape::Ball({0.01f, 0.02f, 0}, {0.125f, 0.090f, 0.130f}, Shroud * 1.15f, 8, 5, 25);
    for (int i = 0; i < 5; ++i) {
        // The five rags spread from -1.3 to 1.3 radians around +x, the outer side of the shoulder.
        // Their roots at 0.08 are inside the ball and their tips at 0.165 stand outside it.
        float turn = -1.3f + 0.65f * i;
        vec3 out(std::cos(turn), 0, std::sin(turn));
        shoulder.Add(Shape::Cone(out * 0.08f, out * 0.165f + vec3(0, -0.15f - 0.03f * (i % 2), 0), 0.048f,
                                 Shroud * 0.9f, 4, 0));
    }
    body.DressBoth("UpperArm", shoulder);
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.058f, 0.044f, Shroud, Shroud * 0.9f, 6));
    // The rings start inside the sleeve at -0.12, go down to the wide hem at -0.23 and come back
    // up on the outside. This fold gives the cuff a dark inner wall, so it looks hollow around the
    // thin bone. Putting the rings in order of height would close it.
    Shape sleeve = Shape::Loft({{{0, -0.12f, 0}, 0.05f, 0.05f, Deep * 0.6f},
                                {{0, -0.23f, -0.05f}, 0.095f, 0.150f, Shroud * 0.8f, 0, 28},
                                {{0, -0.08f, -0.01f}, 0.070f, 0.085f, Shroud},
                                {{0, 0.02f, 0}, 0.052f, 0.052f, Shroud}},
                               8, 25);
    body.DressBoth("ForeArm", sleeve);
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.020f, 0.024f, Pale * 0.9f, Pale, 5));
    body.DressBoth("Hand", Claw());
}

void DressHead(Body& body) {
    Shape head = Hood(Shroud, 1.0f, 0.12f, 1.12f);
    // In the hood are only a mask and two lights.
    head.Add(Shape::Ball({0, 0.20f, -0.01f}, {0.145f, 0.19f, 0.130f}, Deep * 0.45f, 9, 6, 40));
    // The mask is kept in a variable of its own because the eyes, nose and mouth below are placed
    // against its surface by x and y. Changing its rings therefore moves those pieces as well.
    Shape mask = Shape::Loft({{{0, 0.045f, 0.085f}, 0.022f, 0.020f, Pale * 0.8f, 0.2f},
                              {{0, 0.10f, 0.075f}, 0.062f, 0.055f, Pale * 0.95f, 0.1f},
                              {{0, 0.175f, 0.065f}, 0.088f, 0.075f, Pale, 0},
                              {{0, 0.25f, 0.058f}, 0.094f, 0.080f, Pale, 0},
                              {{0, 0.315f, 0.045f}, 0.060f, 0.060f, Pale * 0.9f, 0}},
                             9, 35);
    head.Add(mask);
    Shape socket = Shape::Plate(
        {{-0.032f, -0.012f}, {-0.012f, -0.030f}, {0.026f, -0.016f}, {0.034f, 0.020f}, {-0.020f, 0.006f}},
        0.012f, 0, Deep * 0.4f, Deep * 0.4f);
    // The light is pushed 0.008 forward so that it shows in front of the dark socket, and it is
    // made glowing before it is added, so the socket stays unlit.
    socket.Add(Disc(0.026f, 0.018f, 0.010f, Ghost, 5).Moved({0, -0.006f, 0.008f}).Glowing());
    head.AddMirrored(Stuck(mask, 0.040f, 0.205f, socket));
    head.Add(Stuck(mask, 0, 0.150f,
                   Shape::Plate({{-0.012f, -0.014f}, {0.012f, -0.014f}, {0, 0.022f}}, 0.010f, 0, Deep * 0.4f,
                                Deep * 0.4f)));
    // Three thin upright slots, one on the middle line and one to either side, suggest a mouth of
    // teeth.
    for (float x : {-0.024f, 0.0f, 0.024f})
        head.Add(Stuck(mask, x, 0.100f, Shape::Box({0, 0, 0}, {0.007f, 0.034f, 0.010f}, Deep * 0.5f, 0)));
    body.Dress("Head", head);
}

// Instead of legs, the wraith has long tatters that trail in the air.
void HangTatters(Model& model, Body& body) {
    // One settings object serves every strip and is changed as the loop goes, so what a line sets
    // stays in force until another line sets it again.
    Sway::Hanging tatter;
    tatter.Stiffness = 26;
    tatter.Damping = 5.5f;
    tatter.Weight = 0.45f;
    tatter.Flutter = 5;
    for (int i = 0; i < 7; ++i) {
        // The remainder makes the lower lengths uneven without chance: for i = 0 to 3 it gives 0,
        // 3, 2 and 1, so long2 is 0.30, 0.40, 0.367 and 0.333, and then the pattern repeats. The
        // strips are about twice as wide as the space between their joints, so they overlap and
        // hide the gap where legs would be.
        float turn = 6.2831853f * i / 7, wide = 0.150f, long1 = 0.34f,
              long2 = 0.30f + 0.10f * (i * 3 % 4) / 3;
        // Each strip starts 0.31 later in phase than the one before, so the skirt ripples and does
        // not swing as one piece.
        tatter.Phase = 0.31f * i;
        tatter.Pitch = {-34, 46};
        tatter.Roll = {-16, 16};
        Colour top = Shroud * (i % 2 ? 0.95f : 0.80f), mid = Mix(Shroud, Deep, 0.6f);
        Shape upper =
            Shape::Cloth({{{wide * 0.86f, 0.04f, 0}, {0, 0.04f, 0.012f}, {-wide * 0.86f, 0.04f, 0}},
                          {{wide * 1.08f, -long1, 0}, {0, -long1, 0.014f}, {-wide * 1.08f, -long1, 0}}},
                         0.016f, [=](float, float down) { return Mix(top, mid, down); });
        // The top edge starts 0.02 above the joint, is nearly as wide as the strip above and has
        // the same mid colour, which hides the seam. The square of down holds the glow back:
        // halfway it is mixed in by 0.19, at the tip by 0.75. Uneven corners in the last two rows
        // give the torn end.
        Shape lower = Shape::Cloth(
            {{{wide * 1.06f, 0.02f, 0}, {0, 0.02f, 0.014f}, {-wide * 1.06f, 0.02f, 0}},
             {{wide * 0.7f, -long2 * 0.6f, 0}, {0, -long2 * 0.55f, 0.01f}, {-wide * 0.9f, -long2 * 0.5f, 0}},
             {{wide * 0.15f, -long2 * 1.2f, 0}, {0, -long2, 0}, {-wide * 0.35f, -long2 * 0.9f, 0}}},
            0.014f, [=](float, float down) { return Mix(mid, Ghost * 0.75f, down * down * 0.75f); });
        std::string name = "Tatter" + std::to_string(i);
        // A parent part turns the piece outwards, so that the piece's own joint only has to lean.
        int holder = model.Add(name + "Side", body.Part("Hips"),
                               {0.155f * std::sin(turn), -0.14f, 0.125f * std::cos(turn)});
        // The angle is measured from +z towards +x, the same way the holder's position was found,
        // so the piece's own z points away from the body. Strip 0 faces forward and strip 1 is
        // turned by about 51 degrees.
        model.Parts[size_t(holder)].Rest.Turn = Turns({0, glm::degrees(turn), 0});
        // Parents come first: the holder, then the upper piece, then the end that hangs from it.
        // The names must stay unique, since the pieces find each other by name.
        body.Hang(name, name + "Side", {0, 0, 0}, upper, tatter, -17);
        tatter.Phase += 0.2f;
        tatter.Flutter = 9;
        body.Hang(name + "End", name, {0, -long1, 0}, lower, tatter, 6);
        // Phase and Pitch are set again at the top of the loop but Flutter is not, so without this
        // line the upper pieces after the first would flutter at 9 like the ends.
        tatter.Flutter = 5;
    }
}

// The wraith has no feet, so its stance does not place them.
void Stand(Moves& moves) {
    // Both poses are references into moves, so the assignments below fill it directly.
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, 0.16f, 0};
    ready.HipsTurn = {6, 16, 0};
    ready.Waist = {8, -4, 0};
    ready.Chest = {12, -6, 0};
    ready.Head = {-18, -6, 0};
    ready.Right.Reach = {0.20f, -0.26f, 0.26f};
    ready.Right.Aim = {0.15f, 0.92f, -0.25f};
    ready.Right.Knuckles = {-0.35f, 0.2f, 0.9f};
    ready.Right.Elbow = 60;
    ready.Left.Reach = {0.14f, -0.18f, 0.42f};
    ready.Left.Slack = 0.75f;
    ready.Left.Elbow = 70;
    moves.Breath = 3.2f;
    BodyPose& casual = moves.Casual;
    // The copy has to come after ready is complete. The casual pose keeps its right arm, so the
    // scythe is held the same way in both.
    casual = ready;
    casual.Hips = {0, 0.10f, 0};
    casual.HipsTurn = {2, 0, 0};
    casual.Head = {2, 0, 0};
    casual.Left.Reach = {0.10f, -0.50f, 0.12f};
    casual.Left.Slack = 1;
}

// One turn of the sine covers the clip, so the end meets the start; the length 0.9 is written
// twice and must stay equal. The body rises and falls twice for each sway to the side. The hips
// lean 34 forward and the head takes the same 34 back, which keeps the face towards the way ahead.
Clip Glide(const Body& body, const BodyPose& ready) {
    Clip run = body.Make("run", 0.9f, true, [&](float time) {
        float t = time / 0.9f * 6.2831853f;
        BodyPose p = ready;
        p.Hips = {0.03f * std::sin(t), 0.12f + 0.04f * std::sin(t * 2), 0};
        p.HipsTurn = {34, 5 * std::sin(t), 4 * std::sin(t)};
        p.Waist = {4, 0, 0};
        p.Chest = {2, 0, 0};
        p.Head = {-34, 0, 0};
        p.Right.Reach = {0.30f, -0.30f, -0.10f};
        p.Right.Aim = {0.35f, 0.25f, -0.9f};
        p.Right.Knuckles = {0.3f, -0.9f, -0.2f};
        p.Left.Reach = {0.10f, -0.10f + 0.03f * std::sin(t), 0.52f};
        return p;
    });
    // With no foot on the ground there is no step to work the speed out from, so it is set
    // directly.
    run.Stride = 4.2f;
    return run;
}

// The shroud falls in on itself and stays on the ground.
Keys<BodyPose> Collapse(const BodyPose& ready) {
    // The body is struck, rises to 0.40 and hangs there from 0.46 to 0.60 before it drops to -0.50
    // and then -0.88. The hips keep turning the same way, 30, 50 and 60 degrees, so it screws
    // itself into the ground. The last pose differs from the heap only in the tilt of the head.
    BodyPose struck = ready, rear, sink, heap, still;
    struck.Hips = {0, 0.18f, -0.12f};
    struck.Chest = {-14, 0, 0};
    struck.Head = {-20, 10, 0};
    struck.Left.Reach = {0.44f, 0.10f, 0.16f};
    rear = struck;
    rear.Hips = {0, 0.40f, -0.08f};
    rear.HipsTurn = {-12, 30, 0};
    rear.Chest = {-20, 0, 0};
    rear.Head = {-30, 0, 0};
    rear.Right.Reach = {0.40f, 0.30f, 0.10f};
    rear.Left.Reach = {0.44f, 0.34f, 0.10f};
    sink = ready;
    sink.Hips = {0, -0.50f, 0};
    sink.HipsTurn = {14, 50, 0};
    sink.Waist = {26, 0, 0};
    sink.Chest = {30, 0, 0};
    sink.Head = {24, 0, 10};
    sink.Right.Reach = {0.36f, -0.24f, 0.30f};
    heap = sink;
    heap.Hips = {0, -0.88f, 0.02f};
    heap.HipsTurn = {34, 60, 0};
    heap.Waist = {30, 0, 0};
    heap.Chest = {22, 0, 0};
    heap.Head = {8, 30, 0};
    heap.Right.Reach = {0.36f, 0.36f, 0.12f};
    heap.Right.Aim = {0.75f, 0.65f, 0.10f};
    heap.Right.Knuckles = {-0.6f, 0.75f, 0.1f};
    heap.Left.Reach = {0.50f, 0.20f, 0.16f};
    heap.Left.Slack = 1;
    still = heap;
    still.Head.z = 16;
    Keys<BodyPose> death;
    death.At(0, ready)
        .At(0.12f, struck)
        .At(0.46f, rear)
        .At(0.60f, rear)
        .At(0.92f, sink)
        .At(1.16f, heap)
        .At(1.5f, still)
        .At(1.8f, still);
    return death;
}

// The poses peak and low are made here for the cheer and the grief; the other shared clips draw on
// what Stand stored in moves, so Stand has to run first.
void Teach(Model& model, const Body& body, const Moves& moves) {
    const BodyPose& ready = moves.Ready;
    const BodyPose& casual = moves.Casual;
    BodyPose peak = ready;
    peak.Hips = {0, 0.32f, 0};
    peak.HipsTurn = {-8, 0, 0};
    peak.Chest = {-10, 0, 0};
    peak.Head = {-14, 0, 0};
    peak.Right.Reach = {0.34f, 0.34f, 0.08f};
    peak.Right.Aim = {0.4f, 0.9f, 0};
    peak.Left.Reach = {0.42f, 0.32f, 0.08f};
    peak.Left.Slack = 1;
    BodyPose low = casual;
    low.Hips = {0, -0.12f, 0};
    low.Waist = {18, 0, 0};
    low.Chest = {22, 0, 0};
    low.Head = {24, 0, 0};

    model.Clips.push_back(moves.Idle(body));
    model.Clips.push_back(Glide(body, ready));
    model.Clips.push_back(moves.Hit(body));
    model.Clips.push_back(body.Make("death_1", Collapse(ready)));
    model.Clips.push_back(moves.Stroll(body));
    model.Clips.push_back(moves.Cheer(body, peak));
    model.Clips.push_back(moves.Grieve(body, low));
}

// The attack: swings the scythe far back, pauses, and mows.
Clip Reap(const Body& body, const BodyPose& ready) {
    // The head turns against the body so the face stays on the target. In the wind-up hips, waist
    // and chest add up to 80 degrees and the head takes back 64; at the cut they add up to -52 and
    // the head turns 42.
    BodyPose wind = ready, hold, reap, after;
    wind.Hips = {0.02f, 0.30f, -0.14f};
    wind.HipsTurn = {-4, 46, 0};
    wind.Waist = {0, 14, 0};
    wind.Chest = {0, 20, 0};
    wind.Head = {-6, -64, 0};
    wind.Right.Reach = {0.44f, 0.10f, -0.16f};
    wind.Right.Aim = {0.72f, 0.62f, -0.25f};
    wind.Right.Knuckles = {0.2f, 0.1f, 1};
    wind.Left.Reach = {-0.04f, -0.06f, 0.50f};
    hold = wind;
    hold.Chest.y += 4;
    reap = ready;
    reap.Hips = {0, 0.04f, 0.28f};
    reap.HipsTurn = {20, -20, 0};
    reap.Waist = {8, -14, 0};
    reap.Chest = {6, -18, 0};
    reap.Head = {-26, 42, 0};
    reap.Right.Reach = {0.04f, -0.10f, 0.60f};
    reap.Right.Aim = {0.35f, 0.10f, 0.95f};
    reap.Right.Knuckles = {-1, -0.05f, 0.35f};
    reap.Left.Reach = {0.40f, -0.10f, -0.10f};
    // The follow-through carries on from the cut: the right hand has gone from 0.44 through 0.04
    // to -0.26 across the body. The pose is keyed twice, at 0.74 and 0.92, to let the weight of
    // the swing be felt before the return.
    after = reap;
    after.HipsTurn.y = -52;
    after.Chest.y = -30;
    after.Head.y = 70;
    after.Right.Reach = {-0.26f, -0.16f, 0.46f};
    after.Right.Aim = {-0.45f, 0.0f, 0.9f};
    after.Right.Knuckles = {-0.9f, 0, -0.45f};
    Keys<BodyPose> attack;
    attack.At(0, ready)
        .At(0.30f, wind)
        .At(0.42f, hold)
        .At(0.60f, reap)
        .At(0.74f, after)
        .At(0.92f, after)
        .At(1.35f, ready);
    Clip strike = body.Make("attack_03", attack);
    // Equal to the time of the reap key, when the blade passes the front; retime both together.
    strike.Strike = 0.60f;
    return strike;
}
}  // namespace

Figure MakeWraith() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "wraith";
    // The measures must be set before the body is made from them, because DressLimbs later reads
    // limb lengths back from the body.
    Build build;
    build.Shoulders = 0.25f;
    build.UpperArm = 0.34f;
    build.ForeArm = 0.34f;
    build.Hunch = 0.07f;
    build.Stand = 0.99f;
    build.Head = 1.18f;
    Body body(model, build);

    DressTrunk(body);
    DressLimbs(body);
    DressHead(body);
    HangTatters(model, body);
    // The weapon is a part of its own under the right hand, and its name is what MakeSexton looks
    // up. The range point hangs from it near the far end, so it follows the swing.
    int weapon = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Scythe());
    model.Add("RangeOrigin", weapon, {0, -0.1f, 0.9f});

    Moves moves;
    Stand(moves);
    Teach(model, body, moves);
    model.Clips.push_back(Reap(body, moves.Ready));

    figure.Shades = {Colour(1), Hex(0xA4CCFF), Hex(0xF0B0F4), Hex(0xCCEEB8), Hex(0xF6C2B4)};
    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-0.9f, 1.70f, 2.6f},
                   .At = {0.04f, 1.72f, 0.18f},
                   .View = 18,
                   .Behind = Portrait::Scene::Moon,
                   .Near = Hex(0x6FD8C0),
                   .Far = Hex(0x10202A)};
    figure.Bust = {.Clip = "idle",
                   .Time = 0,
                   .From = {-0.3f, 1.45f, 3.8f},
                   .At = {0.12f, 1.58f, 0.05f},
                   .View = 29,
                   .Behind = Portrait::Scene::Moon,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}

// The sexton: the wraith with a spade.
Figure MakeSexton() {
    // The whole wraith is built first, so the sexton gets the same rig, tatters and clips,
    // including the attack made for the scythe.
    Figure figure = MakeWraith();
    figure.Shades.clear();
    Model& model = figure.Solid;
    model.Name = "sexton";
    const Colour loam = Hex(0xB4643C);
    // Replacing only the solid keeps the part's place in the model, so the range point attached to
    // it stays attached. The lookup result is used as an index unchecked, so the part must keep
    // the name MakeWraith gave it.
    model.Parts[size_t(model.Find("Weapon"))].Solid = Spade();
    Dye(model, Shroud, loam, Deep, Hex(0x4A2A22));
    // The cameras and the moments shown stay those of the wraith; the bust also keeps its two
    // colours.
    figure.Face.Behind = figure.Bust.Behind = Portrait::Scene::Arches;
    figure.Face.Near = Hex(0xFFC24A);
    figure.Face.Far = Hex(0x2A1C18);
    return figure;
}
