/*
 * Builds an ogre on the shared body rig: first measures, then shapes hung on named bones, then
 * poses that become clips. The order matters. The measures have to be set before the body is made
 * from them, and the limbs read them back to get their lengths. The resting poses are filled in
 * before the shared clips and the club blow, because both start from copies of those poses and
 * change only some fields. The club is a part of the right hand, so it follows the arm's pose.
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
const Colour Hide = Hex(0x8C7C9C), HideDark = Hex(0x5C4F70), Belly = Hex(0xC2AEB4), Fur = Hex(0x5E4434),
             Bone = Hex(0xEADFC2), Paint = Hex(0xB8423A);

// The club lies along z, with the grip around 0 and the thickest wood at 1.10, so an arm's Aim
// gives the direction in which it points.
Shape Club() {
    Colour wood = Hex(0x6E4A30);
    Shape club = Shape::Bar({{0, 0, -0.30f},
                             {0.01f, 0, 0.0f},
                             {0, 0, 0.35f},
                             {-0.01f, 0, 0.75f},
                             {0, 0, 1.10f},
                             {0, 0, 1.20f}},
                            {0.045f, 0.050f, 0.070f, 0.125f, 0.150f, 0.09f}, wood, 7, 20)
                     .Rough(0.012f, 3)
                     .Faceted(0.12f, 5);
    // Iron bands, each a little wider than the wood beneath. At 0.98 the wood has a radius of
    // about 0.141, between 0.125 at 0.75 and 0.150 at 1.10, and the band has 0.160.
    for (float z : {0.52f, 0.98f})
        club.Add(Shape::Bar({{0, 0, z}, {0, 0, z + 0.06f}},
                            {z > 0.7f ? 0.160f : 0.112f, z > 0.7f ? 0.164f : 0.120f}, Hex(0x6C7680), 7, 20));
    for (int i = 0; i < 7; ++i) {
        // 2.4 radians is about 137 degrees, so neighbouring spikes point to different sides as
        // they climb from 0.64 to 1.03. Each starts 0.10 from the axis, inside the wood, so that
        // no gap shows at its foot.
        float turn = i * 2.4f, z = 0.64f + 0.065f * i;
        vec3 out(std::cos(turn), std::sin(turn), 0);
        club.Add(Shape::Cone(out * 0.10f + vec3(0, 0, z), out * 0.25f + vec3(0, 0, z + 0.03f), 0.034f, Bone,
                             4, 0));
    }
    // Shifts the axis to y -0.08; RangeOrigin in MakeOgre uses the same offset to stay on it.
    return club.Moved({0, -0.08f, 0});
}

Shape OgreHead() {
    Shape head = Shape::Loft(
        {
            {{0, -0.020f, 0.080f}, 0.110f, 0.080f, HideDark, 0.4f},
            {{0, 0.020f, 0.070f}, 0.158f, 0.125f, Hide, 0.4f},
            {{0, 0.090f, 0.045f}, 0.165f, 0.140f, Hide * 1.05f, 0.25f},
            {{0, 0.160f, 0.020f}, 0.140f, 0.135f, Hide, 0.1f},
            {{0, 0.220f, 0.005f}, 0.128f, 0.130f, Hide * 1.05f, 0},
            {{0, 0.275f, -0.010f}, 0.085f, 0.090f, Hide, 0},
            {{0, 0.292f, -0.012f}, 0, 0, Hide, 0},
        },
        11, 40);
    // A copy of the bare head, taken before anything is added. The eyes, mouth and paint are stuck
    // to the surface of this copy, so the brow and nose can't push them outwards.
    Shape skull = head;
    head.Add(Shape::Bar({{0, -0.14f, -0.06f}, {0, 0.06f, 0}}, {0.15f, 0.125f}, HideDark, 7));
    head.Add(Shape::Bar({{0, 0.165f, 0.135f}, {0, 0.115f, 0.185f}}, {0.030f, 0.046f}, Hide * 1.12f, 5, 40));
    // One heavy brow over deep small eyes.
    head.Add(Shape::Bar({{-0.128f, 0.196f, 0.080f},
                         {-0.070f, 0.186f, 0.142f},
                         {0, 0.172f, 0.160f},
                         {0.070f, 0.186f, 0.142f},
                         {0.128f, 0.196f, 0.080f}},
                        {0.016f, 0.030f, 0.028f, 0.030f, 0.016f}, HideDark, 5, 30));
    Shape eye = Disc(0.066f, 0.048f, 0.010f, HideDark * 0.55f, 6);
    // The iris and the pupil each lie a little further forward, at 0.004 and 0.009, so that the
    // layer beneath doesn't cover them.
    eye.Add(Disc(0.048f, 0.032f, 0.012f, Hex(0xFFE08A), 6).Moved({0, 0, 0.004f}).Glowing());
    eye.Add(Disc(0.016f, 0.026f, 0.012f, palette::Ink, 4).Moved({-0.003f, 0, 0.009f}));
    head.AddMirrored(Stuck(skull, 0.058f, 0.146f, eye, 0.002f));
    // The mouth, and a thick lower lip.
    head.Add(Stuck(skull, 0, 0.058f, Shape::Box({0, 0, 0}, {0.21f, 0.026f, 0.02f}, Hex(0x3A1E1E), 0)));
    head.Add(Shape::Bar({{-0.118f, 0.030f, 0.130f},
                         {-0.055f, 0.026f, 0.186f},
                         {0.055f, 0.026f, 0.186f},
                         {0.118f, 0.030f, 0.130f}},
                        {0.018f, 0.026f, 0.026f, 0.018f}, Hide * 1.06f, 5, 40));
    // Tusks stand up from the lower jaw.
    head.AddMirrored(
        Shape::Bar({{0.086f, 0.028f, 0.180f}, {0.108f, 0.085f, 0.205f}, {0.100f, 0.142f, 0.200f}},
                   {0.026f, 0.022f, 0.003f}, Bone, 5, 30));
    head.AddMirrored(Shape::Loft({{{0.125f, 0.100f, -0.01f}, 0.02f, 0.03f, HideDark},
                                  {{0.170f, 0.140f, -0.025f}, 0.018f, 0.042f, Hide},
                                  {{0.205f, 0.200f, -0.04f}, 0.003f, 0.006f, Hide}},
                                 5, 20));
    // A knot of hair, held by a bone.
    head.Add(Shape::Bar({{0, 0.265f, -0.02f}, {0, 0.345f, -0.05f}, {0, 0.39f, -0.13f}, {0, 0.34f, -0.23f}},
                        {0.050f, 0.042f, 0.052f, 0.008f}, Hex(0x2E2422), 6, 20));
    head.Add(Shape::Bar({{-0.11f, 0.325f, -0.045f}, {0.11f, 0.335f, -0.045f}}, {0.018f, 0.018f}, Bone, 5));
    // War paint below one eye.
    head.Add(Stuck(skull, 0.058f, 0.108f,
                   Shape::Plate({{-0.016f, -0.03f}, {0.012f, -0.035f}, {0.018f, 0.03f}, {-0.012f, 0.03f}},
                                0.006f, 0, Paint, Paint)));
    return head;
}

void DressTrunk(Body& body) {
    body.Dress("Hips", Shape::Loft({{{0, -0.16f, 0}, 0.22f, 0.19f, Fur * 0.7f, 0.2f},
                                    {{0, -0.04f, 0}, 0.33f, 0.29f, Fur, 0.2f},
                                    {{0, 0.12f, 0.02f}, 0.34f, 0.31f, Fur, 0.1f}},
                                   10));
    body.Dress("Hips", Shape::Loft({{{0, 0.0f, 0.01f}, 0.345f, 0.305f, Fur * 0.6f},
                                    {{0, 0.04f, 0.015f}, 0.372f, 0.335f, palette::Leather},
                                    {{0, 0.11f, 0.02f}, 0.368f, 0.335f, palette::Leather * 1.15f},
                                    {{0, 0.14f, 0.02f}, 0.34f, 0.31f, Fur}},
                                   10, 20));
    // A skull for a buckle.
    Shape skull = Shape::Ball({0, 0.02f, 0}, {0.075f, 0.070f, 0.055f}, Bone, 7, 5, 30);
    skull.Add(Shape::Box({0, -0.05f, 0.012f}, {0.075f, 0.05f, 0.06f}, Bone * 0.92f, 0.01f));
    skull.AddMirrored(Disc(0.036f, 0.036f, 0.02f, palette::Ink, 5).Moved({0.030f, 0.012f, 0.046f}));
    // The belt's front is at about 0.015 + 0.335 = 0.35, so the buckle's centre lies on its
    // surface and the front half stands out.
    body.Dress("Hips", skull.Moved({0, 0.075f, 0.355f}));
    // The pale belly colour is kept only in front of z = -0.02; behind that the tint turns it to
    // Hide, to match the back.
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0.02f}, 0.34f, 0.32f, Belly, 0.1f},
                                     {{0, 0.12f, 0.06f}, 0.37f, 0.36f, Belly * 1.08f, 0.1f},
                                     {{0, 0.26f, 0.04f}, 0.35f, 0.31f, Belly, 0.1f},
                                     {{0, 0.36f, 0.0f}, 0.32f, 0.26f, Hide, 0.1f}},
                                    11, 50)
                            .Tinted([](vec3 p, Colour was) { return p.z > -0.02f ? was : Hide; }));
    body.Dress("Waist", Disc(0.045f, 0.035f, 0.02f, HideDark, 5).Moved({0, 0.09f, 0.412f}));
    Shape chest = Shape::Loft({{{0, -0.08f, 0.02f}, 0.33f, 0.28f, Hide, 0.1f},
                               {{0, 0.10f, 0.03f}, 0.41f, 0.31f, Hide * 1.05f, 0.2f},
                               {{0, 0.28f, 0.0f}, 0.43f, 0.29f, Hide * 1.08f, 0.2f},
                               {{0, 0.44f, -0.01f}, 0.30f, 0.23f, Hide, 0.1f},
                               {{0, 0.52f, 0.05f}, 0.15f, 0.15f, HideDark, 0}},
                              11, 45);
    chest.Add(Strap(chest, {0.36f, 0.0f}, {-0.27f, 0.40f}, 0.042f, palette::DarkLeather));
    body.Dress("Chest", chest);
}

// Arms and legs; a pelt lies over the left shoulder, spiked iron over the right one.
void DressLimbs(Body& body) {
    // The limbs take their lengths from the same measures as the joints, so that they still reach
    // when a measure changes.
    const Build& build = body.Measures();
    Shape pelt = Shape::Ball({0, 0.0f, 0}, {0.255f, 0.175f, 0.265f}, Fur * 1.25f, 9, 6, 12)
                     .Rough(0.028f, 11)
                     .Faceted(0.16f, 3);
    for (int i = 0; i < 9; ++i) {
        // 0.698 radians is 40 degrees, so nine tufts go once round. They slope from radius 0.17
        // out to 0.32 while dropping from 0.02 to -0.13, and the odd-numbered ones are lighter.
        float turn = i * 0.698f;
        vec3 out(std::cos(turn), 0, std::sin(turn));
        pelt.Add(Shape::Cone(out * 0.17f + vec3(0, 0.02f, 0), out * 0.32f + vec3(0, -0.13f, 0), 0.075f,
                             Fur * (1.0f + 0.2f * (i % 2)), 4, 0));
    }
    body.Dress("UpperArmLeft", pelt.Moved({-0.02f, 0.06f, 0}));
    Shape iron = Shape::Ball({0, 0, 0}, {0.215f, 0.16f, 0.215f}, Hex(0x6C7680), 8, 5, 20);
    // i - 1 gives -1, 0 and 1: the spikes stand 0.12 apart at the foot and 0.16 apart at the tip,
    // so they fan out.
    for (int i = 0; i < 3; ++i)
        iron.Add(
            Shape::Cone({0.06f, 0.11f, (i - 1) * 0.12f}, {0.17f, 0.29f, (i - 1) * 0.16f}, 0.05f, Bone, 5, 0));
    body.Dress("UpperArmRight", iron.Moved({0.02f, 0.07f, 0}));
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.165f, 0.115f, Hide, Hide, 7));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.120f, 0.115f, Hide, Hide * 1.05f, 7));
    // Limbs hang along -y from their joint, so this cuff covers the forearm from 0.14 to 0.37
    // below the elbow. Its middle is wider than the limb's 0.120, which keeps the skin inside.
    body.DressBoth("ForeArm", Shape::Loft({{{0, -0.37f, 0}, 0.115f, 0.115f, palette::DarkLeather},
                                           {{0, -0.35f, 0}, 0.130f, 0.130f, palette::Leather},
                                           {{0, -0.16f, 0}, 0.142f, 0.142f, palette::Leather * 1.15f},
                                           {{0, -0.14f, 0}, 0.12f, 0.12f, palette::DarkLeather}},
                                          7, 20));
    body.DressBoth("Hand", Fist(Hide * 0.95f, 2.1f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.185f, 0.135f, HideDark, Hide * 0.9f, 7));
    body.DressBoth("Shin", Limb(build.Shin, 0.135f, 0.110f, Hide * 0.95f, HideDark, 7));
    body.DressBoth("Shin", Shape::Loft({{{0, -0.34f, 0}, 0.130f, 0.130f, Fur},
                                        {{0, -0.24f, 0}, 0.158f, 0.158f, Fur * 1.3f},
                                        {{0, -0.14f, 0}, 0.125f, 0.125f, Fur * 1.1f}},
                                       7, 15)
                               .Rough(0.012f, 2));
    // The sole is 0.12 below the joint, the same as build.Ankle in MakeOgre; change both together
    // or the foot sinks or floats.
    Shape foot = Shape::Loft({{{0, 0.06f, 0}, 0.10f, 0.10f, HideDark},
                              {{0, -0.04f, 0.03f}, 0.115f, 0.14f, Hide * 0.9f},
                              {{0, -0.09f, 0.09f}, 0.145f, 0.205f, Hide * 0.9f, 0.5f},
                              {{0, -0.12f, 0.09f}, 0.145f, 0.205f, HideDark, 0.5f}},
                             8, 40);
    for (float x : {-0.085f, 0.0f, 0.085f})
        foot.Add(Shape::Ball({x, -0.085f, 0.285f}, {0.042f, 0.034f, 0.046f}, Bone * 0.9f, 5, 3, 20));
    body.DressBoth("Foot", foot);
    // Six flaps, 60 degrees apart, with 0 at the front. Their middles are 0.30 to 0.33 apart and
    // each is 0.40 wide at the top, so they overlap and leave no gap.
    for (float facing : {0.0f, 60.0f, -60.0f, 120.0f, -120.0f, 180.0f}) {
        float turn = glm::radians(facing);
        Shape flap = Shape::Cloth(
            {{{0.20f, 0.02f, 0}, {0, 0.02f, 0.03f}, {-0.20f, 0.02f, 0}},
             {{0.23f, -0.18f, 0}, {0, -0.20f, 0.04f}, {-0.23f, -0.18f, 0}},
             {{0.16f, -0.34f, 0}, {0.03f, -0.27f, 0.03f}, {-0.13f, -0.36f, 0}}},
            0.03f, [](float across, float down) { return Fur * (1.35f - 0.5f * down + 0.15f * across); });
        // The whole degrees go into the name, as in Kilt60 and Kilt-60, so two flaps can't share a
        // facing.
        body.Skirt("Kilt" + std::to_string(int(facing)), facing,
                   {0.335f * std::sin(turn), 0.03f, 0.30f * std::cos(turn)}, flap, 10, 0.17f);
    }
}

void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.10f, 0};
    // The turns about y cancel: 14 - 4 - 4 - 6 = 0, so the hips are twisted but the face looks
    // straight ahead. About x the head takes back most of the lean: 8 + 6 + 10 - 20 = 4.
    ready.HipsTurn = {8, 14, 0};
    ready.Waist = {6, -4, 0};
    ready.Chest = {10, -4, 0};
    ready.Head = {-20, -6, 0};
    // x counts outwards for both feet and z forwards: the left foot leads and the right one
    // trails.
    ready.LeftFoot = {{0.10f, 0, 0.16f}, 14, 0, 12};
    ready.RightFoot = {{0.12f, 0, -0.16f}, 30, 0, 10};
    ready.Right.Reach = {0.18f, -0.40f, 0.16f};
    // Aim is where the club points, and Knuckles is a second direction that settles how the hand
    // is rolled. They are kept nearly at right angles: 0.04 - 0.135 + 0.114 = 0.019.
    ready.Right.Aim = {0.40f, 0.90f, 0.12f};
    ready.Right.Knuckles = {0.1f, -0.15f, 0.95f};
    ready.Right.Elbow = 60;
    ready.Left.Reach = {0.22f, -0.46f, 0.20f};
    ready.Left.Slack = 1;
    ready.Left.Elbow = 70;
    moves.Breath = 1.4f;

    BodyPose& casual = moves.Casual;
    // Copies the finished ready pose, so whatever isn't set below, such as the elbows, follows any
    // change made above.
    casual = ready;
    casual.Hips = {0.01f, -0.03f, 0};
    casual.HipsTurn = {2, 0, 0};
    casual.Waist = {2, 0, 0};
    casual.Chest = {8, 0, 0};
    casual.Head = {-10, 0, 0};
    casual.LeftFoot = {{0.07f, 0, 0.04f}, 20, 0, 10};
    casual.RightFoot = {{0.07f, 0, 0}, 20, 0, 10};
    casual.Right.Reach = {0.10f, -0.22f, 0.24f};  // the club leans back over the shoulder
    casual.Right.Aim = {0.30f, 0.75f, -0.65f};
    casual.Right.Knuckles = {0.1f, 0.65f, 0.75f};
    casual.Left.Reach = {-0.16f, -0.36f, 0.30f};  // scratches the belly
    casual.Left.Slack = 0.7f;

    BodyPose& carry = moves.Carry;
    // Unlike casual, this pose isn't copied from ready: fields not set here keep what Moves gives
    // them.
    carry.Hips = {0, -0.04f, 0};
    carry.HipsTurn = {16, 0, 0};
    carry.Waist = {8, 0, 0};
    carry.Chest = {10, 0, 0};
    carry.Head = {-28, 0, 0};
    carry.Right.Reach = {0.20f, -0.38f, 0.10f};
    carry.Right.Aim = {0.25f, 0.65f, 0.7f};
    carry.Right.Knuckles = {0.2f, -0.7f, 0.65f};
    carry.Left.Reach = {0.20f, -0.42f, 0.16f};
    carry.Left.Slack = 1;
    moves.Pace = 0.84f;
    moves.Step = 0.80f;
    moves.Swing = 0.9f;
    moves.Bounce = 1.3f;
}

void Teach(Model& model, const Body& body, const Moves& moves) {
    const BodyPose& casual = moves.Casual;
    BodyPose peak = casual;  // raises the club and a fist
    peak.Hips = {0, -0.02f, 0};
    peak.HipsTurn = {-6, 0, 0};
    peak.Chest = {-6, 0, 0};
    peak.Head = {-24, 0, 0};
    peak.Right.Reach = {0.24f, 0.38f, 0.10f};
    peak.Right.Aim = {0.1f, 1, 0};
    peak.Right.Knuckles = {0, 0, 1};
    peak.Left.Reach = {0.34f, 0.30f, 0.12f};
    peak.Left.Slack = 1;

    BodyPose low = casual;  // sits down
    // The legs measure 0.42 + 0.38 + 0.12 = 0.92, so a drop of 0.56 leaves the hips about 0.36
    // above the ground. The feet go 0.52 forward to make room for the knees.
    low.Hips = {0, -0.56f, -0.14f};
    low.HipsTurn = {2, 0, 0};
    low.Waist = {14, 0, 0};
    low.Chest = {16, 0, 0};
    low.Head = {12, 0, 0};
    low.RightFoot = {{0.16f, 0, 0.52f}, 20, -12, 20};
    low.LeftFoot = {{0.16f, 0, 0.52f}, 20, -12, 20};
    low.Right.Reach = {0.14f, -0.46f, 0.26f};
    low.Right.Aim = {0.3f, -0.2f, 0.95f};
    low.Right.Knuckles = {0, -0.95f, -0.2f};
    low.Left.Reach = {-0.10f, -0.02f, 0.34f};
    moves.Teach(model, body, peak, low, true);
}

// Heaves the club high over the head with the weight on the heels, then lets it fall.
Clip Smash(const Body& body, const BodyPose& ready) {
    BodyPose heave = ready, hold, smash, shake, lift;
    heave.Hips = {0, -0.02f, -0.14f};
    heave.HipsTurn = {-12, 16, 0};
    heave.Waist = {-10, 4, 0};
    heave.Chest = {-12, 10, 0};
    heave.Head = {4, -26, 0};
    heave.Right.Reach = {0.06f, 0.44f, -0.04f};
    heave.Right.Aim = {0.15f, 0.45f, -0.9f};
    heave.Right.Knuckles = {0, 0.9f, 0.45f};
    heave.Right.Elbow = 80;
    heave.Left.Reach = {0.10f, 0.34f, 0.24f};
    heave.LeftFoot = {{0.10f, 0.0f, 0.20f}, 14, -14, 12};
    hold = heave;
    // Creeps on by 0.02 and 3 degrees for 0.16 seconds, so that the pause at the top doesn't look
    // frozen.
    hold.Hips.z -= 0.02f;
    hold.Chest.x -= 3;
    smash = ready;
    smash.Hips = {0, -0.30f, 0.16f};
    smash.HipsTurn = {26, -4, 0};
    smash.Waist = {16, -4, 0};
    smash.Chest = {16, -6, 0};
    smash.Head = {-40, 8, 0};
    smash.Right.Reach = {-0.14f, -0.12f, 0.52f};
    smash.Right.Aim = {-0.02f, 0.30f, 1};
    smash.Right.Knuckles = {0, -1, 0.3f};
    smash.Right.Elbow = 60;
    smash.Left.Reach = {0.28f, -0.30f, -0.10f};
    smash.LeftFoot = {{0.12f, 0, 0.34f}, 14, 0, 14};
    smash.RightFoot = {{0.14f, 0, -0.20f}, 30, 26, 10};
    // A jolt after the blow: the hips sink 0.05 further, then lift raises them by 0.06 and keeps
    // the arm as it was.
    shake = smash;
    shake.Hips.y -= 0.05f;
    shake.Right.Reach = {-0.16f, -0.22f, 0.48f};
    shake.Right.Aim = {0, 0.0f, 1};
    lift = shake;
    lift.Hips.y += 0.06f;
    Keys<BodyPose> attack;
    // The rise takes 0.34 seconds and the fall only 0.22. The low pose is then held from 0.88 to
    // 1.10, before a slow 0.45 seconds back to ready.
    attack.At(0, ready)
        .At(0.34f, heave)
        .At(0.50f, hold)
        .At(0.72f, smash)
        .At(0.80f, shake)
        .At(0.88f, lift)
        .At(1.10f, lift)
        .At(1.55f, ready);
    Clip strike = body.Make("attack_03", attack);
    // Comes 0.02 seconds before the smash key, when the club is almost down. Move it along with
    // that key.
    strike.Strike = 0.70f;
    return strike;
}
}  // namespace

Figure MakeOgre() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "ogre";
    Build build;
    build.Thigh = 0.42f;
    build.Shin = 0.38f;
    build.Ankle = 0.12f;
    build.HipWidth = 0.22f;
    build.Waist = 0.28f;
    build.Shoulders = 0.47f;
    build.ShoulderRise = 0.36f;
    build.Neck = 0.42f;
    build.Hunch = 0.19f;
    build.UpperArm = 0.46f;
    build.ForeArm = 0.44f;
    build.Head = 1.20f;
    Body body(model, build);

    DressTrunk(body);
    DressLimbs(body);
    body.Dress("Head", OgreHead());

    int weapon = model.Add("Weapon", body.Part("HandRight"), {0, -0.04f, 0}, Club());
    // A child of the club, on its axis at the thick end, so it follows the swing.
    model.Add("RangeOrigin", weapon, {0, -0.08f, 1.1f});

    Moves moves;
    Stand(moves);
    Teach(model, body, moves);
    model.Clips.push_back(Smash(body, moves.Ready));

    figure.Shades = {Colour(1), Hex(0xFFDCA6), Hex(0xBCE2C4), Hex(0xCCEEB8), Hex(0xF6C2B4)};
    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-1.3f, 1.75f, 3.4f},
                   .At = {0.02f, 1.60f, 0.25f},
                   .View = 18,
                   .Behind = Portrait::Scene::Embers,
                   .Near = palette::Ember,
                   .Far = Hex(0x30201C)};
    // Seen from further back and with a larger View than Face, 4.6 and 30 against 3.4 and 18, so
    // that more of the body fits in.
    figure.Bust = {.Clip = "win",
                   .Time = 0.58f,
                   .From = {-1.0f, 1.5f, 4.6f},
                   .At = {0.0f, 1.85f, 0.0f},
                   .View = 30,
                   .Behind = Portrait::Scene::Embers,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}
