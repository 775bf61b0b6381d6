/*
 * Builds a hooded rogue with two daggers as a clothed and animated model. MakeRogue sets the
 * proportions, lets the helpers dress named body parts, and adds the weapons to the hands. Coat
 * tails and a scarf in three links are attached as parts of their own, so they can move apart from
 * the body. Stand then fills the shared poses, which Teach and Slash copy and alter to make the
 * clips, so it has to run before them. The resulting clips and portrait settings go back to the
 * caller inside the figure.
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
const Colour Purple = Hex(0x5C4482), Night = Hex(0x332B4A), Scarf = Hex(0xC8506A), Hide = Hex(0x4A3A44),
             Steel = Hex(0x9FB0C0);

Shape Dagger() {
    // The outline is lopsided, with its tip at x = -0.030 instead of the middle, so the blade has
    // a distinct edge and back. That is why the left hand needs a mirrored copy.
    Shape blade = Shape::Plate({{-0.035f, 0.06f},
                                {0.035f, 0.06f},
                                {0.052f, 0.24f},
                                {0.030f, 0.42f},
                                {-0.030f, 0.56f},
                                {-0.030f, 0.36f},
                                {-0.040f, 0.20f}},
                               0.024f, 0.016f, Hex(0x8C9CB0), Hex(0xEEF4FA));
    blade.Add(Shape::Box({0, 0.055f, 0}, {0.13f, 0.030f, 0.045f}, palette::Brass, 0.01f));
    blade.Add(Shape::Bar({{0, -0.10f, 0}, {0, 0.05f, 0}}, {0.020f, 0.022f}, Scarf * 0.7f, 5));
    blade.Add(Shape::Ball({0, -0.115f, 0}, vec3(0.028f), palette::Brass, 5, 3, 0));
    // The order of the turns matters. The dagger is drawn along y; the first turn swings its width
    // out of x, and the second lays its length along z, which leaves the flat of the blade
    // upright. Swapped, they would leave the dagger pointing sideways along x.
    return blade.Turned(90, {0, 1, 0}).Turned(90, {1, 0, 0}).Moved({0, -0.05f, 0});
}

void DressTrunk(Body& body) {
    body.Dress("Hips", Shape::Loft({{{0, -0.12f, 0}, 0.135f, 0.115f, Night, 0.2f},
                                    {{0, -0.02f, 0}, 0.172f, 0.138f, Night, 0.2f},
                                    {{0, 0.08f, 0}, 0.150f, 0.122f, Purple, 0.2f}},
                                   9));
    body.Dress("Hips", Band({0, 0.060f, 0}, 0.172f, 0.142f, 0.06f, Hide, 9));
    // The second belt is larger than the first, 0.190 against 0.172, and tilted by 9 degrees, so
    // it hangs loosely across it instead of cutting into it.
    body.Dress("Hips", Band({0, 0.005f, 0}, 0.190f, 0.156f, 0.038f, Hide * 0.8f, 9).Turned(9, {0, 0, 1}));
    body.Dress("Hips", Shape::Box({0, 0.060f, 0.146f}, {0.07f, 0.06f, 0.03f}, palette::Brass, 0.012f));
    body.Dress("Hips", Shape::Box({0.175f, -0.03f, 0.04f}, {0.06f, 0.10f, 0.09f}, Hide * 1.2f, 0.018f));
    // Two glowing vials hang on the side opposite the pouch. The one at x = -0.165 sits at z =
    // 0.04 and the one at -0.135 at z = 0.10, so the pair follows the curve of the hip towards the
    // front.
    for (float x : {-0.165f, -0.135f})
        body.Dress("Hips", Shape::Ball({x, -0.045f, x < -0.15f ? 0.04f : 0.10f}, {0.030f, 0.042f, 0.030f},
                                       Hex(0x6FB04A), 5, 4, 0)
                               .Glowing());
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.140f, 0.115f, Purple, 0.2f},
                                     {{0, 0.10f, 0}, 0.138f, 0.114f, Purple, 0.2f},
                                     {{0, 0.20f, 0}, 0.158f, 0.126f, Purple, 0.2f}},
                                    9));
    // The chest, belts, buckle and blades are gathered into one shape and dressed in a single call
    // at the end.
    Shape chest = Shape::Loft({{{0, -0.07f, 0}, 0.150f, 0.122f, Purple, 0.2f},
                               {{0, 0.09f, 0.012f}, 0.196f, 0.158f, Purple * 1.08f, 0.3f},
                               {{0, 0.19f, 0.004f}, 0.200f, 0.150f, Purple * 1.1f, 0.3f},
                               {{0, 0.27f, -0.008f}, 0.150f, 0.115f, Purple, 0.1f},
                               {{0, 0.32f, 0}, 0.075f, 0.08f, Night, 0}},
                              9, 34);
    // Crossed belts with throwing blades.
    for (float side : {1.0f, -1.0f})
        chest.Add(Shape::Bar({{-side * 0.150f, -0.06f, 0.085f},
                              {0, 0.08f, 0.182f},
                              {side * 0.120f, 0.20f, 0.140f},
                              {side * 0.14f, 0.27f, 0.0f}},
                             {0.019f, 0.020f, 0.019f, 0.016f}, Hide * 0.85f, 4, 20));
    // Both belts pass through x = 0, y = 0.08, z = 0.182 whatever the sign of side. The buckle
    // sits at that point but 0.016 further out, and so covers the crossing.
    chest.Add(Disc(0.06f, 0.06f, 0.03f, palette::Brass, 6).Moved({0, 0.08f, 0.198f}));
    // The blades climb the belt that rises towards positive x. The second, for example, is at x
    // 0.069, y 0.141, z 0.180, while the belt there is at about y 0.149 and z 0.158, so the blade
    // lies just in front of the strap.
    for (int i = 0; i < 3; ++i)
        chest.Add(Shape::Plate(
                      {{-0.012f, 0.03f}, {0.012f, 0.03f}, {0.014f, -0.03f}, {0, -0.06f}, {-0.014f, -0.03f}},
                      0.016f, 0.005f, Steel, Colour(1))
                      .Turned(38, {0, 0, 1})
                      .Moved({0.035f + 0.034f * i, 0.105f + 0.036f * i, 0.196f - 0.016f * i}));
    body.Dress("Chest", chest);
}

void DressLimbs(Body& body) {
    const Build& build = body.Measures();
    Shape pad = Shape::Loft({{{0.01f, -0.09f, 0}, 0.096f, 0.100f, Hide * 0.8f},
                             {{0.01f, -0.07f, 0}, 0.104f, 0.108f, Hide * 1.3f},
                             {{0, 0.03f, 0}, 0.092f, 0.098f, Hide * 1.15f},
                             {{-0.02f, 0.09f, 0}, 0.04f, 0.05f, Hide * 1.2f}},
                            7, 20);
    body.DressBoth("UpperArm", pad);
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.066f, 0.052f, Night * 1.2f, Night * 1.2f, 6));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.052f, 0.042f, Night * 1.2f, Night * 1.2f, 6));
    // The arm hangs towards negative y, so the first row, at -0.26, is the end near the wrist. The
    // narrower first and last rows draw the rims of the guard in towards the sleeve.
    body.DressBoth("ForeArm", Shape::Loft({{{0, -0.26f, 0}, 0.050f, 0.050f, Hide * 0.8f},
                                           {{0, -0.24f, 0}, 0.056f, 0.056f, Hide * 1.2f},
                                           {{0, -0.07f, 0}, 0.070f, 0.072f, Hide * 1.35f},
                                           {{0, -0.05f, 0}, 0.058f, 0.060f, Hide}},
                                          6, 20));
    body.DressBoth("Hand", Fist(Hide, 0.95f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.100f, 0.068f, Night * 1.25f, Night * 1.1f, 7));
    body.DressBoth("Thigh", Band({0.002f, -0.20f, 0}, 0.100f, 0.100f, 0.035f, Hide, 7, 0));
    body.DressBoth("Shin", Shin(build.Shin, Hide * 1.15f, Hide * 1.35f, 1.05f));
    body.DressBoth("Foot", Boot(Hide * 1.1f, palette::Ink * 1.5f, build.Ankle, 0.98f));
    // Two tails hang in front and two behind. At 40 degrees a tail is 0.30 long and fixed at about
    // x 0.10, z 0.10; at 140 it is 0.46 long with z at about -0.10. The sign of the angle picks
    // the side, and also mirrors the slanted lower edge.
    for (float facing : {40.0f, -40.0f, 140.0f, -140.0f}) {
        float deep = std::abs(facing) > 90 ? 0.46f : 0.30f, turn = glm::radians(facing);
        Shape tail =
            Shape::Cloth({{{0.085f, 0.02f, 0}, {-0.085f, 0.02f, 0}},
                          {{0.105f, -deep * 0.6f, 0.01f}, {-0.105f, -deep * 0.6f, 0.01f}},
                          {{facing > 0 ? 0.02f : 0.10f, -deep, 0}, {facing > 0 ? -0.10f : -0.02f, -deep, 0}}},
                         0.02f, [](float, float down) { return Mix(Purple * 1.05f, Night, down); });
        // The angle goes into the name, as in Tail40 and Tail-140, which gives the four parts
        // different names. Two tails with equal whole-number angles would clash.
        body.Skirt("Tail" + std::to_string(int(facing)), facing,
                   {0.155f * std::sin(turn), 0.03f, 0.128f * std::cos(turn)}, tail, 14, 0.10f);
    }
}

void DressHead(Body& body) {
    Face face;
    face.Skin = Hex(0xC98E68);
    face.Eyes = Hex(0xC88A2A);
    face.Brows = Hex(0x2A1E22);
    face.Brow = 16;
    // The ears are left off because the hood encloses the sides of the head.
    face.Ears = false;
    Shape head = Head(face);
    head.Add(Hood(Purple, 1.02f, 0.10f, 1.06f));
    // A scarf over mouth and nose.
    head.Add(Shape::Loft({{{0, -0.01f, 0.03f}, 0.090f, 0.085f, Scarf * 0.7f},
                          {{0, 0.05f, 0.034f}, 0.122f, 0.122f, Scarf * 0.9f},
                          {{0, 0.12f, 0.030f}, 0.146f, 0.150f, Scarf},
                          {{0, 0.170f, 0.030f}, 0.148f, 0.166f, Scarf * 1.12f, 0, 6},
                          {{0, 0.180f, 0.020f}, 0.135f, 0.145f, Scarf, 0, 6}},
                         11, 24));
    // The face, hood and mouth scarf go on as one shape, so they turn with the head. The flying
    // ends are separate and are fixed to the chest in WindScarf.
    body.Dress("Head", head);
}

// The scarf is wound round the neck and flies behind.
void WindScarf(Body& body) {
    body.Dress("Chest", Shape::Loft({{{0, 0.225f, -0.005f}, 0.150f, 0.135f, Scarf * 0.65f},
                                     {{0, 0.265f, 0}, 0.176f, 0.166f, Scarf, 0, 5},
                                     {{0, 0.325f, 0.004f}, 0.150f, 0.148f, Scarf * 1.12f, 0, 6},
                                     {{0, 0.355f, 0}, 0.10f, 0.10f, Scarf * 0.7f}},
                                    9, 18));
    Sway::Hanging fly;
    // A positive pitch swings a hanging piece backwards. The range from 4 to 105 therefore keeps
    // the first ribbon behind the back and lets it fly up a little past the horizontal.
    fly.Pitch = {4, 105};
    fly.Roll = {-35, 35};
    fly.Stiffness = 34;
    fly.Damping = 6;
    fly.Weight = 1.3f;
    // Makes one link of the scarf, hanging down from its own origin. The middle row is 0.01 wider
    // on each side than the mean of the two ends: with 0.060 and 0.075 it comes to 0.0775. One
    // lower corner hangs 0.05 deeper, which slants the end.
    auto ribbon = [](float top, float low, float length, float light) {
        return Shape::Cloth({{{-top, 0.02f, 0}, {top, 0.02f, 0}},
                             {{-(top + low) / 2 - 0.01f, -length / 2, -0.02f},
                              {(top + low) / 2 + 0.01f, -length / 2, -0.02f}},
                             {{-low, -length, 0}, {low, -length - 0.05f, 0}}},
                            0.02f, [=](float, float) { return Scarf * light; });
    };
    body.Hang("Scarf", "Chest", {0.05f, 0.27f, -0.145f}, ribbon(0.060f, 0.075f, 0.30f, 1.05f), fly, 18);
    // The range changes after the first link has been hung, so just the next two get it. They bend
    // relative to the link above, and may therefore go a little either way. The other settings
    // stay as they were.
    fly.Pitch = {-25, 40};
    // Each link names the one before it as its parent, so they have to be hung in this order. This
    // one starts 0.295 down a link 0.30 long, and the next 0.255 down a link of 0.26, so an
    // overlap of 0.005 hides the joints.
    body.Hang("ScarfMid", "Scarf", {0, -0.295f, 0}, ribbon(0.073f, 0.085f, 0.26f, 0.98f), fly);
    body.Hang("ScarfEnd", "ScarfMid", {0, -0.255f, 0}, ribbon(0.083f, 0.065f, 0.20f, 0.9f), fly);
}

void Stand(Moves& moves) {
    // The hips turn by 26 and the waist, chest and head turn back by 6, 8 and 12, so the face ends
    // up looking straight ahead. The forward lean is likewise taken up by the head: 14 + 10 + 6 -
    // 26 leaves 4 degrees.
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.16f, 0};
    ready.HipsTurn = {14, 26, 0};
    ready.Waist = {10, -6, 0};
    ready.Chest = {6, -8, 0};
    ready.Head = {-26, -12, 0};
    ready.LeftFoot = {{0.09f, 0, 0.26f}, 4, 0, 14};
    ready.RightFoot = {{0.14f, 0, -0.24f}, 36, 16, 10};
    ready.Right.Reach = {0.24f, -0.30f, 0.14f};
    ready.Right.Aim = {-0.15f, 0.40f, 0.90f};
    ready.Right.Knuckles = {0.0f, -0.9f, 0.4f};
    ready.Right.Elbow = 70;
    ready.Left.Reach = {0.08f, -0.20f, 0.40f};
    ready.Left.Aim = {-0.75f, 0.30f, 0.60f};  // the left blade is held across the body
    ready.Left.Knuckles = {0.5f, -0.3f, 0.8f};
    ready.Left.Elbow = 60;
    moves.Breath = 1.3f;

    // The yaws cancel here too: 12 at the hips, then -6 at the chest and -6 at the head. The
    // sideways tilt of the hips is met by an opposite one at the waist, so the weight rests on one
    // leg without the whole body leaning over.
    BodyPose& casual = moves.Casual;
    casual.Hips = {0.03f, -0.02f, 0};
    casual.HipsTurn = {0, 12, 4};
    casual.Waist = {2, 0, -4};
    casual.Chest = {2, -6, -2};
    casual.Head = {-4, -6, 4};
    casual.RightFoot = {{0.02f, 0, 0}, 10, 0, 4};
    casual.LeftFoot = {{0.09f, 0, 0.12f}, 24, 0, 10};
    casual.Right.Reach = {0.06f, -0.24f, 0.34f};
    casual.Right.Aim = {-0.2f, 0.95f, 0.1f};
    casual.Right.Knuckles = {-0.3f, 0.1f, 0.95f};
    casual.Right.Elbow = 50;
    casual.Left.Reach = {0.07f, -0.36f, 0.04f};
    casual.Left.Aim = {-0.3f, -0.5f, -0.8f};
    casual.Left.Knuckles = {-0.85f, -0.4f, 0.3f};
    casual.Left.Elbow = 78;

    BodyPose& carry = moves.Carry;
    carry.Hips = {0, -0.10f, 0};
    carry.HipsTurn = {26, 0, 0};
    carry.Waist = {10, 0, 0};
    carry.Head = {-30, 0, 0};
    carry.Right.Reach = {0.24f, -0.26f, -0.26f};
    carry.Right.Aim = {0.3f, 0.1f, -0.95f};
    carry.Right.Knuckles = {0.5f, -0.8f, 0};
    carry.Right.Elbow = 40;
    // Arm values are measured outward from either side, so a plain copy gives a mirrored pose with
    // both blades trailing behind. It has to follow the last change to the right arm.
    carry.Left = carry.Right;
    moves.Swing = 0.25f;
    moves.Pace = 0.48f;
    moves.Step = 0.95f;
}

void Teach(Model& model, const Body& body, const Moves& moves) {
    const BodyPose& casual = moves.Casual;
    // Both poses start from casual, so fields not set here, such as the elbows, keep the casual
    // values. The right hand goes up to y = 0.38 while the left stays low, which gives a one-armed
    // salute.
    BodyPose peak = casual;
    peak.Hips = {0, -0.02f, 0};
    peak.HipsTurn = {-4, -14, 0};
    peak.Chest = {-6, -10, 3};
    peak.Head = {-6, 12, -5};
    peak.Right.Reach = {0.26f, 0.38f, 0.10f};
    peak.Right.Aim = {-0.6f, 0.8f, 0};
    peak.Right.Knuckles = {0.3f, 0.2f, 0.9f};
    peak.Left.Reach = {0.12f, -0.24f, 0.30f};
    peak.Left.Aim = {-0.85f, 0.4f, 0.3f};
    peak.RightFoot = {{0.10f, 0, -0.05f}, 20, 0, 8};
    peak.LeftFoot = {{0.12f, 0, 0.12f}, 14, 0, 8};

    BodyPose low = casual;
    low.Hips = {0, -0.36f, -0.10f};
    // The bends add up along the spine, 20 + 18 + 18 + 18, to 74 degrees, which folds the body
    // over. The hips move back by 0.10 as they sink, to balance it.
    low.HipsTurn = {20, 0, 0};
    low.Waist = {18, 0, 0};
    low.Chest = {18, 0, 0};
    low.Head = {18, 0, 0};
    low.RightFoot = {{0.10f, 0, 0.10f}, 24, 10, 24};
    low.LeftFoot = {{0.10f, 0, 0.14f}, 24, 10, 24};
    low.Right.Reach = {0.06f, -0.40f, 0.34f};
    low.Right.Aim = {-0.5f, -0.6f, 0.5f};
    low.Right.Knuckles = {0, -0.5f, -0.8f};
    // Copying the whole arm also gives the left side the right elbow's 50 in place of its casual
    // 78, so the two arms match.
    low.Left = low.Right;
    moves.Teach(model, body, peak, low, false);
}

// Coils, leaps in with one blade and follows with the other.
Clip Slash(const Body& body, const BodyPose& ready) {
    BodyPose coil = ready, hold, first, second, back;
    coil.Hips = {0, -0.27f, -0.16f};
    coil.HipsTurn = {20, 50, 0};
    coil.Waist = {10, 8, 0};
    coil.Chest = {6, 16, 0};
    coil.Head = {-30, -62, 0};
    coil.Right.Reach = {0.30f, -0.10f, -0.26f};
    coil.Right.Aim = {0.5f, 0.3f, -0.8f};
    coil.Right.Knuckles = {0.6f, -0.2f, 0.6f};
    coil.Left.Reach = {-0.04f, -0.14f, 0.42f};
    // The hold sinks 0.02 further back than the coil, so the body keeps creeping until the leap.
    hold = coil;
    hold.Hips.z -= 0.02f;
    first = ready;
    // The hips fly from z = -0.18 in the hold to 0.34, a leap of 0.52. The feet change places on
    // the way: the right goes from -0.24 to 0.56 and the left from 0.26 to -0.16.
    first.Hips = {0, -0.24f, 0.34f};
    first.HipsTurn = {20, -30, 0};
    first.Waist = {8, -14, 0};
    first.Chest = {6, -18, 0};
    first.Head = {-28, 54, 0};
    first.RightFoot = {{0.10f, 0, 0.56f}, 4, 0, 8};
    first.LeftFoot = {{0.12f, 0, -0.16f}, 40, 50, 8};
    first.Right.Reach = {0.02f, -0.02f, 0.55f};
    first.Right.Aim = {-0.30f, 0.05f, 1};
    first.Right.Knuckles = {-0.9f, -0.4f, -0.2f};
    first.Right.Elbow = 60;
    first.Left.Reach = {0.30f, 0.05f, -0.20f};
    first.Left.Aim = {0.5f, 0.4f, -0.7f};
    first.Left.Knuckles = {0.6f, -0.2f, 0.6f};
    // The second cut keeps the hips' position and the feet of the first and changes the twist. Up
    // to the chest the yaw goes from -62 to 20, and the head turns the other way, so the gaze
    // shifts by just 2 degrees, from -8 to -10.
    second = first;
    second.HipsTurn.y = 16;
    second.Chest.y = 18;
    second.Head.y = -30;
    second.Right.Reach = {-0.16f, -0.24f, 0.34f};
    second.Right.Aim = {-0.8f, -0.3f, 0.4f};
    second.Left.Reach = {0.0f, -0.04f, 0.54f};
    second.Left.Aim = {-0.3f, 0, 1};
    second.Left.Knuckles = {-0.9f, -0.4f, -0.2f};
    back = ready;
    back.Hips = {0, -0.06f, 0.06f};
    // The right foot is 0.12 off the ground here, because it is on its way from z = 0.56 back to
    // -0.24. Without the lift it would slide along the floor.
    back.RightFoot = {{0.12f, 0.12f, 0.10f}, 20, 20, 8};
    Keys<BodyPose> attack;
    // The clip starts and ends in ready. Giving second two keys, at 0.64 and 0.74, holds the end
    // of the cut for a moment before the step back.
    attack.At(0, ready)
        .At(0.20f, coil)
        .At(0.30f, hold)
        .At(0.46f, first)
        .At(0.64f, second)
        .At(0.74f, second)
        .At(0.94f, back)
        .At(1.12f, ready);
    Clip slash = body.Make("attack_03", attack);
    // The strike is marked at the key of the first cut, not the second at 0.64. Move the two
    // together if the timing changes.
    slash.Strike = 0.46f;
    return slash;
}
}  // namespace

Figure MakeRogue() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "rogue";
    // The build must be complete before Body takes it, since the dressing helpers read limb
    // lengths back from the body.
    Build build;
    build.Shoulders = 0.235f;
    build.HipWidth = 0.118f;
    Body body(model, build);

    DressTrunk(body);
    DressLimbs(body);
    DressHead(body);
    WindScarf(body);
    int dagger = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Dagger());
    // Each hand gets a dagger as a separate part. The range origin is a child of the right one
    // alone, at z = 0.4 along a blade that reaches 0.56.
    model.Add("WeaponLeft", body.Part("HandLeft"), {0, 0, 0}, Dagger().Mirrored());
    model.Add("RangeOrigin", dagger, {0, -0.05f, 0.4f});

    Moves moves;
    // Stand fills the poses that the next two calls read, so it comes first.
    Stand(moves);
    Teach(model, body, moves);
    model.Clips.push_back(Slash(body, moves.Ready));

    figure.Rival = Hex(0xFF8C5C);
    figure.Face = {.Clip = "idle_boring",
                   .Time = 0,
                   .From = {-0.8f, 1.66f, 2.4f},
                   .At = {0.04f, 1.60f, 0.04f},
                   .View = 17,
                   .Behind = Portrait::Scene::Moon,
                   .Near = palette::Violet,
                   .Far = Hex(0x1E1A34)};
    // The bust looks from further away than the face, z = 3.2 against 2.4, and with a wider view,
    // 26 against 17, so it takes in more of the figure.
    figure.Bust = {.Clip = "win",
                   .Time = 0.6f,
                   .From = {-0.7f, 1.5f, 3.2f},
                   .At = {0.02f, 1.52f, 0.0f},
                   .View = 26,
                   .Behind = Portrait::Scene::Moon,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}
