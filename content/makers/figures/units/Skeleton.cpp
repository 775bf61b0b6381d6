/*
 * Builds the skeleton figure: its parts, poses, clips and portraits. MakeSkeleton fixes the
 * measures first, because the Body made from them hands them back to Dress, which cuts the bones
 * to those lengths and hangs shapes on named parts. The sword is then added as a child of the
 * right hand. Stand has to run before the peak and low poses are copied and before Hack, since
 * these start from the poses it fills in. Parts and clips reach the returned Figure through the
 * reference to its model.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
const Colour Bone = Hex(0xFBF6E8), OldBone = Hex(0xD2C4A8), Cloth = Hex(0xE0522E), Dark = Hex(0x2C2230),
             Bronze = Hex(0xB8843C), Eyes = Hex(0xFFB040);

// A bone with two knobs at each end.
Shape LongBone(float length, float size) {
    // The bone hangs from the origin down to -length, so turning a part about its origin swings
    // the bone from its upper joint. Each point has its own thickness: a size of 0.034 gives
    // 0.0425, 0.0289, 0.0272 and 0.0391.
    Shape bone = Shape::Bar({{0, 0, 0}, {0, -length * 0.3f, 0}, {0, -length * 0.7f, 0}, {0, -length, 0}},
                            {size * 1.25f, size * 0.85f, size * 0.80f, size * 1.15f}, Bone, 5, 40);
    for (float y : {0.0f, -length})
        bone.AddMirrored(Shape::Ball({size * 0.75f, y, 0}, vec3(size * 1.1f), Bone, 5, 3, 50));
    return bone;
}

Shape NotchedSword() {
    Shape blade = Shape::Plate({{-0.045f, 0.06f},
                                {0.045f, 0.06f},
                                {0.046f, 0.26f},
                                {0.022f, 0.30f},
                                {0.046f, 0.34f},
                                {0.044f, 0.62f},
                                {0.0f, 0.78f},
                                {-0.044f, 0.60f},
                                {-0.020f, 0.52f},
                                {-0.045f, 0.46f}},
                               0.028f, 0.016f, Bronze, Hex(0xC4B8AC));
    blade.Add(Shape::Box({0, 0.055f, 0}, {0.22f, 0.036f, 0.045f}, Hex(0x6E6870), 0.008f));
    blade.Add(Shape::Bar({{0, -0.12f, 0}, {0, 0.05f, 0}}, {0.022f, 0.022f}, Dark * 1.4f, 5));
    // The sword is drawn upright and then laid down: the two turns bring its y onto z, with the
    // tip 0.78 ahead. The shift comes last, so that it lowers the whole sword by 0.04; before the
    // turns it would slide it along the blade.
    return blade.Turned(90, {0, 1, 0}).Turned(90, {1, 0, 0}).Moved({0, -0.04f, 0});
}

// What is left of a round shield: a bite is missing.
Shape BrokenShield() {
    std::vector<glm::vec2> rim;
    for (int i = 0; i < 11; ++i) {
        // The corners stand 32.7 degrees apart and end at 327.3, so the first one is not repeated.
        // Corners 2 and 3, at 65.5 and 98.2 degrees, are pulled in from 0.27 to 0.13 and 0.20,
        // which makes the bite.
        float turn = 6.2831853f * float(i) / 11, out = i == 2 ? 0.13f : i == 3 ? 0.20f : 0.27f;
        rim.emplace_back(std::cos(turn) * out, std::sin(turn) * out);
    }
    Shape shield = Shape::Plate(rim, 0.045f, 0.030f, Cloth, Hex(0x8A8490));
    shield.Add(Shape::Ball({0, 0, 0.02f}, {0.075f, 0.075f, 0.055f}, Hex(0x9A94A0), 7, 4, 20));
    return shield.Turned(90, {1, 0, 0}).Moved({0, -0.09f, 0});
}

Shape Skull() {
    Shape skull = Shape::Loft({{{0, 0.115f, 0.050f}, 0.078f, 0.080f, OldBone, 0.2f},
                               {{0, 0.150f, 0.034f}, 0.098f, 0.108f, Bone, 0.2f},
                               {{0, 0.200f, 0.010f}, 0.138f, 0.142f, Bone, 0.1f},
                               {{0, 0.290f, -0.004f}, 0.156f, 0.166f, Bone, 0},
                               {{0, 0.370f, -0.014f}, 0.126f, 0.140f, Bone, 0},
                               {{0, 0.415f, -0.020f}, 0.055f, 0.065f, Bone, 0}},
                              11, 40);
    // The bare skull is kept apart from the growing head. Stuck is given the skull each time, so a
    // socket or brow that is already in place does not affect where the next feature goes.
    Shape head = skull;
    const Colour hole = Dark * 0.5f;
    Shape socket = Disc(0.088f, 0.080f, 0.014f, hole, 7);
    // Glowing is called on the small disc alone, before it joins the socket, so that the dark hole
    // around it does not glow too.
    socket.Add(Disc(0.034f, 0.034f, 0.012f, Eyes, 6).Moved({0, -0.004f, 0.008f}).Glowing());
    head.AddMirrored(Stuck(skull, 0.064f, 0.238f, socket));
    // A frowning brow over each eye.
    head.AddMirrored(
        Stuck(skull, 0.064f, 0.284f,
              Shape::Plate({{-0.052f, -0.016f}, {0.050f, 0.004f}, {0.048f, 0.022f}, {-0.048f, 0.008f}},
                           0.034f, 0.006f, Bone, OldBone),
              0.004f));
    head.Add(Stuck(skull, 0, 0.182f,
                   Shape::Plate({{-0.022f, -0.016f}, {0, -0.006f}, {0.022f, -0.016f}, {0, 0.030f}}, 0.014f, 0,
                                hole, hole)));
    for (float x : {-0.050f, -0.017f, 0.017f, 0.050f})
        head.Add(Stuck(skull, x, 0.124f, Shape::Box({0, 0, 0}, {0.008f, 0.038f, 0.014f}, hole, 0)));
    // The jaw hangs from both cheeks.
    head.Add(Shape::Bar({{0.112f, 0.165f, 0.0f},
                         {0.092f, 0.060f, 0.050f},
                         {0.040f, 0.034f, 0.116f},
                         {-0.040f, 0.034f, 0.116f},
                         {-0.092f, 0.060f, 0.050f},
                         {-0.112f, 0.165f, 0.0f}},
                        {0.018f, 0.026f, 0.030f, 0.030f, 0.026f, 0.018f}, OldBone, 5, 40));
    // The skull's lowest ring lies 0.115 above the head's origin. The neck reaches from 0.12 below
    // the origin up to 0.16, so it ends 0.045 inside the skull and leaves no gap.
    head.Add(Shape::Bar({{0, -0.12f, -0.03f}, {0, 0.16f, -0.01f}}, {0.034f, 0.036f}, OldBone, 5));
    return head;
}

Shape Helmet() {
    // The helmet uses the same coordinates as the skull. At height 0.290 its lowest ring is only
    // 0.004 wider than the bone, so a larger skull needs a larger helmet. The rings at 0.335 and
    // 0.337 nearly touch, which makes the rim a step and not a slope.
    Shape helmet = Shape::Loft({{{0, 0.290f, -0.010f}, 0.160f, 0.170f, Bronze * 0.6f},
                                {{0, 0.296f, -0.010f}, 0.178f, 0.190f, Hex(0x8A8490)},
                                {{0, 0.335f, -0.010f}, 0.176f, 0.188f, Hex(0x8A8490)},
                                {{0, 0.337f, -0.010f}, 0.166f, 0.178f, Bronze},
                                {{0, 0.420f, -0.018f}, 0.122f, 0.134f, Bronze * 1.2f},
                                {{0, 0.475f, -0.022f}, 0.03f, 0.03f, Bronze * 1.3f}},
                               10, 25);
    helmet.Add(Shape::Cone({0, 0.46f, -0.02f}, {0, 0.60f, -0.03f}, 0.034f, Hex(0x8A8490), 5, 0));
    helmet.Add(Shape::Box({0, 0.262f, 0.182f}, {0.034f, 0.115f, 0.020f}, Hex(0x8A8490), 0.005f));
    return helmet;
}

void Dress(Body& body) {
    const Build& build = body.Measures();
    // A pelvis, a spine, and ribs that one can look through.
    body.Dress("Hips", Shape::Loft({{{0, -0.075f, 0.01f}, 0.070f, 0.062f, OldBone, 0.2f},
                                    {{0, -0.01f, 0}, 0.142f, 0.086f, Bone, 0.2f},
                                    {{0, 0.055f, -0.01f}, 0.155f, 0.080f, Bone, 0.1f},
                                    {{0, 0.060f, -0.01f}, 0.10f, 0.05f, OldBone, 0}},
                                   8, 30));
    body.Dress("Hips", Band({0, 0.03f, 0}, 0.172f, 0.110f, 0.046f, palette::DarkLeather, 8));
    // Each vertebra is 0.044 tall and the step is 0.058, so 0.014 stays open between them: 0.010
    // to 0.054, then 0.068 to 0.112.
    for (int i = 0; i < 3; ++i)
        body.Dress("Waist", Shape::Loft({{{0, 0.010f + 0.058f * i, -0.018f}, 0.034f, 0.034f, OldBone},
                                         {{0, 0.032f + 0.058f * i, -0.018f}, 0.046f, 0.046f, Bone},
                                         {{0, 0.054f + 0.058f * i, -0.018f}, 0.034f, 0.034f, OldBone}},
                                        6, 10));
    body.Dress("Chest", Shape::Bar({{0, -0.05f, -0.03f}, {0, 0.12f, -0.075f}, {0, 0.32f, -0.02f}},
                                   {0.034f, 0.034f, 0.032f}, OldBone, 5, 30));
    body.Dress("Chest", Shape::Bar({{0, 0.03f, 0.118f}, {0, 0.14f, 0.135f}, {0, 0.245f, 0.085f}},
                                   {0.018f, 0.026f, 0.032f}, Bone, 5, 30));
    for (int i = 0; i < 4; ++i) {
        float y = 0.010f + 0.060f * i, wide = i == 0 ? 0.142f : i == 3 ? 0.150f : 0.170f;
        // Half a rib runs from the backbone round the side to the breastbone, and its mirror image
        // closes the hoop. Both ends stop 0.010 from the middle, inside the thickness of those two
        // bones, so the seam is hidden.
        body.Dress("Chest",
                   Shape().AddMirrored(Shape::Bar({{0.010f, y + 0.035f, -0.075f},
                                                   {wide * 0.8f, y + 0.025f, -0.060f},
                                                   {wide, y + 0.005f, 0.020f},
                                                   {wide * 0.70f, y - 0.005f, 0.100f},
                                                   {0.010f, y + 0.020f, 0.128f}},
                                                  {0.016f, 0.019f, 0.020f, 0.019f, 0.014f}, Bone, 4, 40)));
    }
    // The outer end lies at build.Shoulders, so the collarbones still reach the arms when that
    // width changes.
    body.Dress("Chest", Shape().AddMirrored(Shape::Bar(
                            {{0.01f, 0.262f, 0.085f}, {0.13f, 0.285f, 0.040f}, {build.Shoulders, 0.262f, 0}},
                            {0.022f, 0.022f, 0.030f}, Bone, 5, 30)));
    // A scarf of torn cloth.
    body.Dress("Chest", Shape::Loft({{{0, 0.225f, 0}, 0.150f, 0.130f, Cloth * 0.5f},
                                     {{0, 0.245f, 0}, 0.178f, 0.160f, Cloth},
                                     {{0, 0.315f, 0}, 0.130f, 0.125f, Cloth * 1.15f},
                                     {{0, 0.335f, 0}, 0.085f, 0.080f, Cloth * 0.6f}},
                                    9, 18)
                            .Rough(0.010f, 5));

    body.DressBoth("UpperArm", LongBone(build.UpperArm, 0.034f));
    body.DressBoth("ForeArm", LongBone(build.ForeArm, 0.028f));
    body.DressBoth("ForeArm", Band({0, -0.19f, 0}, 0.054f, 0.054f, 0.09f, Bronze, 6, 0));
    body.DressBoth("Hand", Fist(Bone, 0.92f));
    body.DressBoth("Thigh", LongBone(build.Thigh, 0.042f));
    body.DressBoth("Shin", LongBone(build.Shin, 0.036f));
    // The lowest ring sits at -build.Ankle, which puts the sole one ankle height below the foot's
    // origin. Its centre is 0.065 ahead, so the toes reach farther out than the heel.
    body.DressBoth("Foot", Shape::Loft({{{0, 0.03f, 0}, 0.036f, 0.040f, OldBone},
                                        {{0, -0.045f, 0.03f}, 0.046f, 0.090f, Bone, 0.4f, 12},
                                        {{0, -build.Ankle, 0.065f}, 0.066f, 0.145f, Bone, 0.5f}},
                                       7, 30));
    body.Dress("UpperArmRight", Shape::Ball({0.01f, 0.02f, 0}, {0.112f, 0.085f, 0.112f}, Bronze, 7, 4, 20));
    body.Dress("UpperArmRight",
               Shape::Cone({0.03f, 0.08f, 0}, {0.08f, 0.21f, 0}, 0.034f, Hex(0x8A8490), 5, 0));
    // Front and back share one cut of cloth. Comparing with == is exact here, because facing takes
    // just the two listed values. The last row ends at -0.44, -0.33 and -0.50, which gives the
    // torn edge.
    for (float facing : {0.0f, 180.0f}) {
        Shape rag = Shape::Cloth({{{0.115f, 0.02f, 0}, {0, 0.02f, 0.012f}, {-0.115f, 0.02f, 0}},
                                  {{0.135f, -0.24f, 0}, {0, -0.26f, 0.016f}, {-0.135f, -0.24f, 0}},
                                  {{0.09f, -0.44f, 0}, {0.02f, -0.33f, 0.01f}, {-0.10f, -0.50f, 0}}},
                                 0.020f, [](float, float down) { return Mix(Cloth, Cloth * 0.55f, down); });
        body.Skirt(facing == 0 ? "RagFront" : "RagBack", facing, {0, 0.03f, facing == 0 ? 0.105f : -0.105f},
                   rag, 8, 0.08f);
    }
    body.Dress("Head", Skull());
    body.Dress("Head", Helmet());
    body.Dress("HandLeft", BrokenShield());
}

// The skeleton stands with bent knees, and its head to one side.
void Stand(Moves& moves) {
    // The y turns of hips, waist, chest and head cancel out: 20 - 4 - 8 - 8 = 0. The body is
    // twisted, yet the face looks ahead. Whoever changes one of them has to make up for it in
    // another.
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.10f, 0};
    ready.HipsTurn = {8, 20, 4};
    ready.Waist = {8, -4, -4};
    ready.Chest = {10, -8, 2};
    ready.Head = {-18, -8, 10};
    ready.LeftFoot = {{0.12f, 0, 0.20f}, 4, 0, 10};
    ready.RightFoot = {{0.12f, 0, -0.18f}, 34, 0, 10};
    ready.Right.Reach = {0.30f, -0.24f, 0.10f};
    ready.Right.Aim = {0.20f, 0.85f, 0.30f};
    ready.Right.Knuckles = {0, -0.3f, 0.95f};
    ready.Right.Elbow = 75;
    ready.Left.Reach = {0.10f, -0.24f, 0.38f};
    ready.Left.Aim = {0.1f, 0.95f, -0.2f};
    ready.Left.Knuckles = {0.25f, 0.2f, 0.95f};
    ready.Left.Elbow = 60;
    moves.Breath = 1.5f;

    BodyPose& casual = moves.Casual;
    // The copy needs a finished ready pose. What is not set again below, such as the waist, the
    // chest and both elbows, stays as in ready, so a change there shows in both stances.
    casual = ready;
    casual.Hips = {0.02f, -0.03f, 0};
    casual.HipsTurn = {4, 4, -4};
    casual.Head = {6, 0, 18};
    casual.LeftFoot = {{0.08f, 0, 0.05f}, 12, 0, 6};
    casual.RightFoot = {{0.08f, 0, -0.03f}, 20, 0, 6};
    casual.Right.Reach = {0.20f, -0.54f, 0.10f};
    casual.Right.Aim = {0.1f, -0.5f, 0.85f};
    casual.Right.Knuckles = {0, -0.85f, -0.5f};
    casual.Left.Reach = {0.22f, -0.50f, 0.08f};
    casual.Left.Knuckles = {0.9f, -0.2f, 0.3f};

    // Unlike casual, this pose is not a copy of ready. Only the arms are taken over, to hold sword
    // and shield as in the fight; the chest and the feet keep what Moves gave them.
    BodyPose& carry = moves.Carry;
    carry.Hips = {0, -0.05f, 0};
    carry.HipsTurn = {16, 0, 0};
    carry.Waist = {6, 0, 0};
    carry.Head = {-20, 0, 8};
    carry.Right = ready.Right;
    carry.Left = ready.Left;
    moves.Swing = 0.4f;
    moves.Pace = 0.60f;
    moves.Bounce = 1.4f;
}

// The attack: swings the arm over the head and lets it fall.
Clip Hack(const Body& body, const BodyPose& ready) {
    // rear and hack both start from ready, so that nothing set for the backswing leaks into the
    // blow. hold and hang are small changes to the pose before them: hold moves the hips back by
    // another 0.02, so the figure does not freeze with its sword up.
    BodyPose rear = ready, hold, hack, hang;
    rear.Hips = {0, -0.04f, -0.12f};
    rear.HipsTurn = {-10, 30, 0};
    rear.Chest = {-14, 14, 0};
    rear.Head = {4, -44, 14};
    rear.Right.Reach = {0.18f, 0.46f, -0.10f};
    rear.Right.Aim = {0.1f, 0.25f, -0.95f};
    rear.Right.Knuckles = {0, 0.95f, 0.25f};
    hold = rear;
    hold.Hips.z -= 0.02f;
    hack = ready;
    hack.Hips = {0, -0.20f, 0.26f};
    hack.HipsTurn = {26, -12, 0};
    hack.Waist = {12, 0, 0};
    hack.Chest = {10, -14, 0};
    hack.Head = {-36, 22, 6};
    // The front foot steps from 0.20 to 0.46, the same 0.26 by which the hips go forward, so the
    // body keeps its place over that foot.
    hack.LeftFoot = {{0.10f, 0, 0.46f}, 4, 0, 10};
    hack.RightFoot = {{0.12f, 0, -0.16f}, 30, 36, 10};
    hack.Right.Reach = {0.02f, -0.02f, 0.55f};
    hack.Right.Aim = {0, 0.10f, 1};
    hack.Right.Knuckles = {0, -1, 0.1f};
    hack.Left.Reach = {0.36f, -0.20f, 0.10f};
    hang = hack;
    hang.Hips.y -= 0.05f;
    hang.Right.Reach = {0.0f, -0.28f, 0.46f};
    hang.Right.Aim = {0, -0.35f, 0.95f};
    hang.Head.z = -12;
    Keys<BodyPose> keys;
    // The clip starts and ends in ready, so it joins the stance on both sides. hang appears twice
    // to keep the low pose from 0.64 to 0.84 before the slower way back.
    keys.At(0, ready)
        .At(0.26f, rear)
        .At(0.38f, hold)
        .At(0.54f, hack)
        .At(0.64f, hang)
        .At(0.84f, hang)
        .At(1.22f, ready);
    Clip clip = body.Make("attack_03", keys);
    // This is the time of the hack key. If one moves, the other has to follow, or the hit no
    // longer falls together with the sword.
    clip.Strike = 0.54f;
    return clip;
}
}  // namespace

Figure MakeSkeleton() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "skeleton";
    Build build;
    build.Shoulders = 0.235f;
    build.HipWidth = 0.105f;
    build.Hunch = 0.05f;
    build.Head = 1.16f;
    Body body(model, build);
    Dress(body);
    int weapon = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, NotchedSword());
    // As a child of the weapon, this point follows the sword through its swing. At 0.55 along z it
    // lies on the blade, short of the tip at 0.78.
    model.Add("RangeOrigin", weapon, {0, -0.05f, 0.55f});

    Moves moves;
    Stand(moves);
    BodyPose peak = moves.Ready;  // raises sword and shield
    peak.Hips = {0, -0.02f, 0};
    peak.Chest = {-10, 0, 0};
    peak.Head = {-22, 0, -14};
    peak.Right.Reach = {0.26f, 0.44f, 0.08f};
    peak.Right.Aim = {0.3f, 0.95f, 0};
    peak.Left.Reach = {0.30f, 0.38f, 0.12f};
    BodyPose low = moves.Casual;
    low.Hips = {0, -0.10f, 0};
    low.Waist = {18, 0, 0};
    low.Chest = {20, 0, 0};
    low.Head = {30, 0, 22};
    moves.Teach(model, body, peak, low, true);
    model.Clips.push_back(Hack(body, moves.Ready));

    figure.Shades = {Colour(1), Hex(0xFFEAC4), Hex(0xD8E6FF), Hex(0xCCEEB8), Hex(0xF6C2B4)};

    // From and At share one height, so the view is level, about 18 degrees off the front: 0.8
    // sideways over a depth of 2.4. The language wants these named fields in the order of their
    // declaration.
    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-0.8f, 1.60f, 2.5f},
                   .At = {0.0f, 1.60f, 0.10f},
                   .View = 18,
                   .Behind = Portrait::Scene::Arches,
                   .Near = palette::Rose,
                   .Far = Hex(0x221C2C)};
    figure.Bust = {.Clip = "win",
                   .Time = 0.58f,
                   .From = {-0.6f, 1.5f, 3.4f},
                   .At = {0.02f, 1.54f, 0.0f},
                   .View = 28,
                   .Behind = Portrait::Scene::Arches,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}
