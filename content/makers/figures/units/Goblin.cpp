/*
 * Builds the goblin figure: a jointed model dressed with coloured shapes, a cleaver and a shield,
 * its poses and clips, and two portraits. MakeGoblin fixes the body measures first, because the
 * limbs are cut to them, and then hangs shapes on named body parts. Stand fills a Moves object
 * with the basic poses. Teach and Hack start from copies of those poses, so they have to run after
 * it. Shapes are made around the origin of the part that carries them, with y up and z to the
 * front for the head and trunk.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Bones.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec2;
using glm::vec3;
using namespace tailor;

namespace {
const Colour Hide = Hex(0x8FA845), HideDark = Hex(0x5E7434), Rag = Hex(0x8A4A36), Bone = Hex(0xE8DDBE),
             Rust = Hex(0x9A6A50);

// The outline is drawn upright in x and y, with the handle reaching below zero, so that the origin
// lies near the grip.
Shape Cleaver() {
    Shape blade = Shape::Plate({{-0.03f, 0.10f},
                                {0.09f, 0.12f},
                                {0.13f, 0.22f},
                                {0.10f, 0.27f},
                                {0.15f, 0.36f},
                                {0.13f, 0.50f},
                                {0.02f, 0.56f},
                                {-0.05f, 0.48f},
                                {-0.04f, 0.30f}},
                               0.032f, 0.018f, Hex(0x7F8790), Hex(0xC9D2D8));
    blade.Add(Shape::Bar({{0, -0.11f, 0}, {0.005f, 0.14f, 0}}, {0.024f, 0.026f}, palette::DarkLeather, 5));
    blade.Add(Shape::Box({0, 0.02f, 0}, {0.056f, 0.03f, 0.056f}, Bone, 0));
    // The two turns lay the upright blade along z: its tip at y = 0.56 ends at z = 0.56.
    // RangeOrigin in MakeGoblin sits at z = 0.4 on the strength of this, so change them together.
    return blade.Turned(90, {0, 1, 0}).Turned(90, {1, 0, 0}).Moved({0, -0.04f, 0});
}

// A small round shield: planks on a rusty disc, with a spike in the middle.
Shape Buckler() {
    Shape shield = Disc(0.44f, 0.44f, 0.045f, Rust, 9);
    // The planks lie 0.115 apart and are 0.105 wide, which leaves a gap of 0.01 that shows the
    // disc. The outer two are 0.29 high and the middle one 0.36, to follow the round rim, and
    // their brightness runs 0.9, 1, 1.1.
    for (int i = -1; i <= 1; ++i)
        shield.Add(Shape::Box({i * 0.115f, 0, 0.022f}, {0.105f, 0.36f - std::abs(i) * 0.07f, 0.03f},
                              palette::Wood * (1 + 0.1f * i), 0));
    shield.Add(Shape::Box({0, 0.04f, 0.04f}, {0.37f, 0.05f, 0.02f}, Hex(0x6C7680), 0));
    shield.Add(Shape::Cone({0, 0, 0.03f}, {0, 0, 0.15f}, 0.055f, Hex(0x9AA4AE), 5, 0));
    // The shield is built facing z. This turn brings its face and spike to -y of the hand, and the
    // move then lifts it clear of the fist on that side.
    return shield.Turned(90, {1, 0, 0}).Moved({0, -0.08f, 0});
}

Shape GoblinHead() {
    // The rings run from the jaw up to the crown. The last has radii of zero, which closes the top
    // in a point.
    Shape head = Shape::Loft(
        {
            {{0, 0.005f, 0.070f}, 0.060f, 0.060f, HideDark, 0.2f},
            {{0, 0.035f, 0.060f}, 0.125f, 0.118f, Hide * 0.92f, 0.2f},
            {{0, 0.095f, 0.045f}, 0.158f, 0.140f, Hide, 0.1f},
            {{0, 0.165f, 0.035f}, 0.165f, 0.142f, Hide * 1.06f, 0},
            {{0, 0.235f, 0.015f}, 0.150f, 0.142f, Hide * 1.06f, 0},
            {{0, 0.295f, -0.010f}, 0.090f, 0.095f, Hide, 0},
            {{0, 0.312f, -0.020f}, 0, 0, Hide, 0},
        },
        11, 40);
    // Keep this copy before anything else joins the head. Eyes, brows, mouth and teeth are placed
    // against the bare skull, so the nose and ears cannot disturb where they land.
    Shape skull = head;
    head.Add(Shape::Bar({{0, -0.07f, -0.03f}, {0, 0.08f, 0.01f}}, {0.070f, 0.075f}, HideDark, 6));
    // A long hooked nose.
    head.Add(Shape::Bar({{0, 0.185f, 0.150f}, {0, 0.150f, 0.235f}, {0, 0.105f, 0.275f}, {0, 0.070f, 0.265f}},
                        {0.026f, 0.036f, 0.030f, 0.008f}, Hide * 1.1f, 5, 40));
    // Large ears with a torn edge.
    Shape ear = Shape::Plate({{0, -0.04f},
                              {0.10f, -0.05f},
                              {0.16f, -0.01f},
                              {0.20f, -0.03f},
                              {0.36f, 0.07f},
                              {0.20f, 0.075f},
                              {0.02f, 0.06f}},
                             0.030f, 0.012f, Mix(Hide, Rag, 0.35f), Hide);
    // The ear is shaped and placed for the side of positive x; AddMirrored supplies the other one.
    // The same holds for the eye and brow below.
    head.AddMirrored(ear.Turned(28, {0, 1, 0}).Turned(10, {0, 0, 1}).Moved({0.145f, 0.175f, -0.005f}));
    // Yellow eyes below heavy brows.
    Shape eye = Disc(0.066f, 0.052f, 0.012f, Hex(0xFFD84A), 7).Glowing();
    // The pupil sits 0.006 towards the nose, and a little in front of the yellow disc so that it
    // is not hidden in it. Mirrored, the two eyes squint inwards.
    eye.Add(Disc(0.016f, 0.040f, 0.012f, palette::Ink, 4).Moved({-0.006f, 0, 0.007f}));
    // The end near the nose is lower than the outer end, which makes the scowl. Swapping the ends
    // would make him look worried.
    Shape brow = Shape::Plate({{-0.052f, -0.024f}, {0.050f, 0.010f}, {0.054f, 0.036f}, {-0.050f, 0.012f}},
                              0.05f, 0.008f, HideDark, Hide);
    head.AddMirrored(Stuck(skull, 0.070f, 0.185f, eye).Add(Stuck(skull, 0.070f, 0.214f, brow, 0.012f)));
    // A wide grin with uneven teeth.
    head.Add(Stuck(skull, 0, 0.072f,
                   Shape::Plate({{-0.100f, 0.022f},
                                 {-0.05f, -0.012f},
                                 {0.05f, -0.012f},
                                 {0.100f, 0.022f},
                                 {0.05f, 0.012f},
                                 {-0.05f, 0.012f}},
                                0.020f, 0, Hex(0x3A1E1E), Hex(0x3A1E1E))));
    for (float x : {-0.066f, -0.020f, 0.034f, 0.072f}) {
        // The outer teeth, at -0.066 and 0.072, stand up from the lower lip and are 0.05 long. The
        // inner two, at -0.020 and 0.034, hang down and are 0.032 long.
        bool up = x < -0.03f || x > 0.05f;
        head.Add(Stuck(skull, x, 0.070f,
                       Shape::Cone({0, up ? -0.016f : 0.016f, 0.010f}, {0, up ? 0.034f : -0.016f, 0.016f},
                                   0.013f, Bone, 4, 0)));
    }
    return head;
}

// A cap of leather with a horn at one side.
Shape Cap() {
    // The cap shares the coordinates of the head and has to stay outside the skull: at height
    // 0.235 it is 0.168 wide to the side where the skull has 0.150. Widen both together, or the
    // skin will show through.
    Shape cap = Shape::Loft({{{0, 0.225f, 0.010f}, 0.164f, 0.158f, Rag * 0.6f},
                             {{0, 0.235f, 0.010f}, 0.168f, 0.162f, Rag * 0.9f},
                             {{0, 0.300f, -0.015f}, 0.120f, 0.122f, Rag},
                             {{0, 0.345f, -0.03f}, 0.04f, 0.04f, Rag * 1.1f}},
                            8, 20);
    return cap.Add(Shape::Bar({{0.10f, 0.275f, 0.0f}, {0.175f, 0.335f, 0.0f}, {0.19f, 0.42f, 0.02f}},
                              {0.036f, 0.026f, 0.003f}, Bone, 5, 30));
}

// Dresses hips, waist and chest. Several shapes go on the same part, and they overlap on purpose
// so that no gap opens when the joints bend.
void DressTrunk(Body& body) {
    body.Dress("Hips", Shape::Loft({{{0, -0.08f, 0}, 0.11f, 0.10f, Rag * 0.6f, 0.2f},
                                    {{0, 0.00f, 0}, 0.150f, 0.130f, Rag * 0.8f, 0.2f},
                                    {{0, 0.07f, 0}, 0.145f, 0.135f, Hide, 0.2f}},
                                   8));
    body.Dress("Hips", Band({0, 0.045f, 0.005f}, 0.162f, 0.150f, 0.05f, palette::DarkLeather, 8));
    body.Dress("Hips",
               Shape::Ball({0.13f, -0.01f, 0.08f}, {0.045f, 0.055f, 0.045f}, palette::Leather, 6, 4, 20));
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.140f, 0.130f, Hide, 0.1f},
                                     {{0, 0.06f, 0.02f}, 0.155f, 0.155f, Hide * 1.12f, 0.1f},
                                     {{0, 0.14f, 0.01f}, 0.150f, 0.135f, Hide, 0.1f}},
                                    9, 50));
    body.Dress("Chest", Shape::Loft({{{0, -0.06f, 0.01f}, 0.140f, 0.130f, Rag * 0.8f, 0.2f},
                                     {{0, 0.08f, 0.0f}, 0.175f, 0.135f, Rag, 0.2f},
                                     {{0, 0.17f, -0.01f}, 0.155f, 0.120f, Rag * 1.05f, 0.2f},
                                     {{0, 0.23f, 0.03f}, 0.08f, 0.08f, HideDark, 0}},
                                    9, 34));
    // Fur and bones round the neck.
    for (int i = 0; i < 7; ++i) {
        // Angles run from -1.5 to 1.5 radians with 0 at the front, so the nape stays bare. For i =
        // 3 the bone starts at (0, 0.165, 0.14), inside the fur added below, and its tip at height
        // 0.08 hangs out under the lowest fur ring at 0.13.
        float turn = -1.5f + 0.5f * i;
        vec3 at(std::sin(turn) * 0.155f, 0.165f, std::cos(turn) * 0.120f + 0.02f);
        body.Dress("Chest",
                   Shape::Cone(at, at + vec3(std::sin(turn) * 0.03f, -0.085f, std::cos(turn) * 0.03f), 0.022f,
                               Bone, 4, 0));
    }
    body.Dress("Chest", Shape::Loft({{{0, 0.13f, 0.0f}, 0.185f, 0.150f, palette::DarkLeather * 0.8f},
                                     {{0, 0.17f, 0.01f}, 0.190f, 0.155f, palette::Leather},
                                     {{0, 0.225f, 0.02f}, 0.115f, 0.110f, palette::DarkLeather}},
                                    9, 15)
                            .Rough(0.012f, 7));
}

// Limb lengths come from the measures of the body, so they follow a change in MakeGoblin. The band
// on the forearm, the foot and the rag flaps use fixed numbers and must be adjusted by hand.
void DressLimbs(Body& body) {
    const Build& build = body.Measures();
    // The shoulder plate and its spike go on the right arm alone, the one that swings the cleaver.
    body.Dress("UpperArmRight", Shape::Ball({0.01f, 0.01f, 0}, {0.098f, 0.080f, 0.098f}, Rust, 7, 4, 20));
    body.Dress("UpperArmRight", Shape::Cone({0.03f, 0.06f, 0}, {0.10f, 0.20f, 0}, 0.035f, Bone, 5, 0));
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.054f, 0.044f, Hide, Hide, 6));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.046f, 0.052f, Hide, Hide * 0.95f, 6));
    body.DressBoth("ForeArm", Band({0, -0.16f, 0}, 0.062f, 0.062f, 0.09f, palette::Leather, 6, 0));
    body.DressBoth("Hand", Fist(HideDark * 1.1f, 1.1f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.078f, 0.054f, Rag * 0.75f, Rag * 0.6f, 6));
    body.DressBoth("Shin", Limb(build.Shin, 0.052f, 0.042f, Hide, HideDark, 6));
    // The lowest ring lies 0.07 below the ankle, equal to build.Ankle in MakeGoblin. If the two
    // differ, the foot sinks into the ground or floats.
    Shape foot = Shape::Loft({{{0, 0.04f, 0}, 0.040f, 0.042f, Hide},
                              {{0, -0.02f, 0.01f}, 0.046f, 0.058f, Hide},
                              {{0, -0.045f, 0.07f}, 0.066f, 0.125f, Hide, 0.4f, 8},
                              {{0, -0.07f, 0.07f}, 0.064f, 0.125f, HideDark, 0.4f}},
                             7, 40);
    // The claws spread towards their tips: one rooted at x = 0.04 ends at 0.052. The tips stay at
    // -0.065, just above the sole.
    for (float x : {-0.04f, 0.0f, 0.04f})
        foot.Add(Shape::Cone({x, -0.05f, 0.17f}, {x * 1.3f, -0.065f, 0.235f}, 0.020f, Bone, 4, 0));
    body.DressBoth("Foot", foot);
    // One flap serves front and back. Its hem is uneven, at -0.23, -0.17 and -0.26, so that it
    // looks torn, and the colour darkens on the way down.
    for (float facing : {0.0f, 180.0f}) {
        Shape flap =
            Shape::Cloth({{{0.10f, 0.01f, 0}, {0, 0.01f, 0.01f}, {-0.10f, 0.01f, 0}},
                          {{0.115f, -0.12f, 0}, {0, -0.14f, 0.015f}, {-0.115f, -0.12f, 0}},
                          {{0.07f, -0.23f, 0}, {0.01f, -0.17f, 0.01f}, {-0.08f, -0.26f, 0}}},
                         0.018f, [](float, float down) { return Mix(Rag * 1.05f, Rag * 0.6f, down); });
        body.Skirt(facing == 0 ? "RagFront" : "RagBack", facing, {0, 0.02f, facing == 0 ? 0.135f : -0.125f},
                   flap, 10, 0.08f);
    }
}

void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    // The goblin bends his knees only a little. If he stood lower, he would look as if he lay on the ground:
    // players see him from above.
    ready.Hips = {0, -0.12f, 0};
    // The sideways turns cancel out: 18 at the hips, then -4, -6 and -8 up to the head make 0. He
    // stands with one side forward but still looks straight at the foe.
    ready.HipsTurn = {8, 18, 0};
    ready.Waist = {4, -4, 0};
    ready.Chest = {0, -6, 0};
    ready.Head = {-20, -8, 6};
    // For both feet and both hands, x counts outwards from the body, so equal values give a
    // mirrored stance.
    ready.LeftFoot = {{0.16f, 0, 0.22f}, 14, 0, 22};
    ready.RightFoot = {{0.20f, 0, -0.20f}, 34, 14, 20};
    ready.Right.Reach = {0.34f, -0.20f, 0.10f};
    ready.Right.Aim = {0.15f, 0.92f, -0.30f};
    ready.Right.Knuckles = {0, 0.3f, 0.92f};
    ready.Right.Elbow = 80;
    ready.Left.Reach = {0.14f, -0.24f, 0.42f};
    ready.Left.Aim = {0.2f, 0.80f, -0.55f};
    ready.Left.Knuckles = {0.25f, 0.55f, 0.80f};
    ready.Left.Elbow = 60;
    moves.Breath = 2.2f;

    BodyPose& casual = moves.Casual;
    // The copy has to come after ready is complete. Waist, chest, both elbows and the aim of the
    // left hand are not set again below and keep their values from there.
    casual = ready;
    casual.Hips = {0.02f, -0.10f, 0};
    casual.HipsTurn = {8, 4, 0};
    casual.Head = {-16, 0, -8};
    casual.LeftFoot = {{0.14f, 0, 0.06f}, 24, 0, 18};
    casual.RightFoot = {{0.14f, 0, -0.03f}, 28, 0, 18};
    casual.Right.Reach = {0.24f, -0.52f, 0.12f};
    casual.Right.Aim = {0.2f, -0.35f, 0.9f};
    casual.Right.Knuckles = {0, -0.9f, -0.35f};
    casual.Left.Reach = {0.28f, -0.50f, 0.10f};
    casual.Left.Knuckles = {0.9f, -0.2f, 0.4f};

    // Unlike casual, this pose does not start from ready: whatever is not set here keeps the value
    // that Moves gave it.
    BodyPose& carry = moves.Carry;
    carry.Hips = {0, -0.10f, 0};
    carry.HipsTurn = {30, 0, 0};
    carry.Waist = {8, 0, 0};
    // The head bends back by 40 against the 30 of the hips and 8 of the waist, so he looks ahead
    // while he runs stooped.
    carry.Head = {-40, 0, 0};
    carry.Right.Reach = {0.34f, 0.12f, 0.10f};
    carry.Right.Aim = {0.1f, 0.9f, -0.4f};
    carry.Right.Knuckles = {0, 0.4f, 0.9f};
    carry.Right.Elbow = 75;
    carry.Left.Reach = {0.20f, -0.28f, 0.34f};
    carry.Left.Aim = {0.2f, 0.80f, -0.5f};
    carry.Left.Knuckles = {0.5f, 0.5f, 0.8f};
    moves.Swing = 0.5f;
    moves.Pace = 0.40f;
    moves.Step = 1.1f;
    moves.Bounce = 2.0f;
}

void Teach(Model& model, const Body& body, const Moves& moves) {
    const BodyPose& ready = moves.Ready;
    const BodyPose& casual = moves.Casual;
    BodyPose peak = ready;  // dances on the spot
    peak.Hips = {0, 0.02f, 0};
    peak.HipsTurn = {-4, 0, 0};
    peak.Waist = {-4, 0, 0};
    peak.Chest = {-8, 0, 6};
    peak.Head = {-14, 0, -12};
    peak.Right.Reach = {0.20f, 0.50f, 0.08f};
    peak.Right.Aim = {0.3f, 0.95f, 0};
    peak.Left.Reach = {0.30f, 0.44f, 0.08f};
    peak.Left.Aim = {0.3f, 0.95f, 0};
    peak.RightFoot = {{0.16f, 0.26f, 0.12f}, 30, 20, 40};
    peak.LeftFoot = {{0.02f, 0, 0}, 14, 0, 14};

    BodyPose low = casual;  // cowers over the shield
    low.Hips = {0, -0.44f, -0.12f};
    low.HipsTurn = {26, 0, 0};
    low.Waist = {20, 0, 0};
    low.Chest = {16, 0, 0};
    low.Head = {-6, 0, 0};
    // Negative x brings the hand across the middle of the body, which puts the shield in front of
    // him.
    low.Left.Reach = {-0.10f, 0.06f, 0.44f};
    low.Left.Aim = {0, 1, -0.2f};
    low.Left.Knuckles = {0, 0.2f, 1};
    low.Right.Reach = {-0.05f, -0.10f, 0.30f};
    low.Right.Aim = {-0.6f, -0.5f, 0.3f};
    low.RightFoot = {{0.10f, 0, 0.06f}, 24, 0, 30};
    low.LeftFoot = {{0.10f, 0, 0.06f}, 24, 0, 30};
    moves.Teach(model, body, peak, low, true);
}

// Crouches, leaps at the foe, and hacks as he lands.
Clip Hack(const Body& body, const BodyPose& ready) {
    BodyPose crouch = ready, hold, leap, chop, stuck;
    crouch.Hips = {0, -0.44f, -0.22f};
    crouch.HipsTurn = {36, 26, 0};
    crouch.Head = {-52, -20, 0};
    crouch.Right.Reach = {0.34f, 0.14f, -0.24f};
    crouch.Right.Aim = {0.2f, 0.4f, -0.9f};
    crouch.Right.Knuckles = {0.1f, 0.9f, 0.4f};
    hold = crouch;
    // A slightly deeper crouch, from -0.44 to -0.47, keeps him sinking before the leap instead of
    // freezing. The hips stand 0.55 above the ground at rest, so there is little room to go lower.
    hold.Hips.y -= 0.03f;
    // Copied from the crouch, so the cleaver stays drawn back in the air and comes forward only in
    // the chop.
    leap = crouch;
    leap.Hips = {0, 0.34f, 0.18f};
    leap.HipsTurn = {-6, 16, 0};
    leap.Chest = {-12, 12, 0};
    leap.Head = {-14, -20, 0};
    leap.Right.Reach = {0.22f, 0.50f, -0.06f};
    leap.RightFoot = {{0.14f, 0.30f, -0.14f}, 20, 40, 20};
    leap.LeftFoot = {{0.14f, 0.36f, 0.22f}, 14, 20, 24};
    // Starts again from ready, which drops the bends of the crouch. The hips land at z = 0.46, and
    // the feet at 0.34 and 0.56 stand on either side of them.
    chop = ready;
    chop.Hips = {0, -0.16f, 0.46f};
    chop.HipsTurn = {34, -10, 0};
    chop.Chest = {14, -12, 0};
    chop.Head = {-46, 14, 0};
    chop.Right.Reach = {0.04f, -0.02f, 0.54f};
    chop.Right.Aim = {-0.05f, 0.1f, 1};
    chop.Right.Knuckles = {0, -1, 0.1f};
    chop.Left.Reach = {0.40f, -0.10f, -0.10f};
    chop.RightFoot = {{0.18f, 0, 0.34f}, 24, 0, 20};
    chop.LeftFoot = {{0.18f, 0, 0.56f}, 14, 0, 20};
    stuck = chop;
    stuck.Hips.y = -0.40f;
    stuck.Right.Reach = {-0.02f, -0.24f, 0.46f};
    // Times rise from key to key. The pose stuck is entered twice, at 0.64 and 0.80, to hold the
    // blade still between them.
    Keys<BodyPose> attack;
    attack.At(0, ready)
        .At(0.20f, crouch)
        .At(0.29f, hold)
        .At(0.42f, leap)
        .At(0.54f, chop)
        .At(0.64f, stuck)
        .At(0.80f, stuck);
    // The way back is a small jump with both feet off the ground, since they would otherwise slide
    // backwards. Ending on ready matches the first key, so the clip closes without a jerk.
    BodyPose hop = ready;
    hop.Hips = {0, 0.05f, 0.18f};
    hop.RightFoot.At = {0.18f, 0.14f, 0.06f};
    hop.LeftFoot.At = {0.16f, 0.16f, 0.34f};
    attack.At(0.98f, hop).At(1.16f, ready);
    Clip strike = body.Make("attack_03", attack);
    // The moment of the blow, equal to the time of the chop key above. Move both together, or the
    // hit will not match the picture.
    strike.Strike = 0.54f;
    return strike;
}
}  // namespace

Figure MakeGoblin() {
    Figure figure;
    // A reference into the figure, so what is added to the model below is part of the result.
    Model& model = figure.Solid;
    model.Name = "goblin";
    // Thigh, shin and ankle add up to 0.55, the height of the hips. Set the measures before Body
    // is made from them.
    Build build;
    build.Thigh = 0.25f;
    build.Shin = 0.23f;
    build.Ankle = 0.07f;
    build.HipWidth = 0.10f;
    build.Waist = 0.10f;
    build.Shoulders = 0.185f;
    build.ShoulderRise = 0.16f;
    build.Neck = 0.20f;
    build.Hunch = 0.10f;
    build.UpperArm = 0.23f;
    build.ForeArm = 0.23f;
    build.Head = 1.22f;
    Body body(model, build);

    DressTrunk(body);
    DressLimbs(body);
    body.Dress("Head", GoblinHead());
    body.Dress("Head", Cap());

    // The cleaver is a part of its own under the right hand, which lets RangeOrigin hang from it
    // and follow the swing. The shield needs no such point and is simply dressed onto the left
    // hand.
    int weapon = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Cleaver());
    model.Add("RangeOrigin", weapon, {0, -0.05f, 0.4f});
    body.Dress("HandLeft", Buckler());

    Moves moves;
    Stand(moves);
    Teach(model, body, moves);
    model.Clips.push_back(Hack(body, moves.Ready));

    // The first shade is plain white, which leaves the colours as they are; the others are pale,
    // so the hide still reads as green.
    figure.Shades = {Colour(1), Hex(0xFFE6B0), Hex(0xD4ECFF), Hex(0xCCEEB8), Hex(0xF6C2B4)};

    // The default portrait looks at a height of 1.62, far above this short figure, so both
    // portraits set their own view. Named fields must keep the order in which Portrait declares
    // them.
    figure.Face = {.Clip = "idle",
                   .Time = 0.6f,
                   .From = {-0.75f, 1.05f, 2.5f},
                   .At = {0.02f, 0.86f, 0.16f},
                   .View = 18,
                   .Behind = Portrait::Scene::Forest,
                   .Near = Hex(0xC8B04A),
                   .Far = Hex(0x2A3020)};
    figure.Bust = {.Clip = "win",
                   .Time = 0.58f,
                   .From = {-0.6f, 0.9f, 3.0f},
                   .At = {0.0f, 0.98f, 0.0f},
                   .View = 26,
                   .Behind = Portrait::Scene::Forest,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}
