/*
 * Builds a bent witch with a lantern staff, and a second figure made by altering the finished
 * first one. MakeWitch shapes a Body, dresses it, puts the staff in the right hand, and then has
 * Stand fill the poses that Teach and Curse work from. MakeTallow calls MakeWitch, sets candles on
 * the hat and dyes the colours, so changes to the witch's shape, poses or clips reach both
 * figures. Two things tie them closely: the colour constants, which the dyeing replaces, and Bent,
 * which shapes the brim and also sets the height of the candles.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
// MakeTallow names Lime, Silk, DeepSilk and Felt as the colours to replace, so clothes that should
// change with her need to be built from these constants.
const Colour Silk = Hex(0xD0408C), DeepSilk = Hex(0x8C2C6C), Lime = Hex(0xB8E04A), Felt = Hex(0x5E3058),
             Skin = Hex(0xD8B48C), Grey = Hex(0xE0DCE4), Wood = Hex(0x6E4A38);

// A crooked branch with a lantern that burns green.
Shape Crook() {
    // The staff lies along z, with its foot at -0.85 and its crook curling over towards -y,
    // because the hand's Aim later points that axis upwards.
    Shape crook = Shape::Bar({{0.01f, 0, -0.85f},
                              {-0.02f, 0, -0.30f},
                              {0.02f, 0, 0.25f},
                              {-0.01f, 0, 0.70f},
                              {0, -0.07f, 0.92f},
                              {0, -0.20f, 0.96f},
                              {0, -0.27f, 0.86f}},
                             {0.020f, 0.028f, 0.026f, 0.034f, 0.034f, 0.028f, 0.014f}, Wood, 5, 25);
    crook.Add(Shape::Cone({0.01f, 0.02f, 0.44f}, {0.10f, 0.06f, 0.56f}, 0.022f, Wood, 4, 0));
    // Modelled upright along y. Glowing is applied before the felt cap and base are added, so the
    // light is on the glass and not on them.
    Shape lantern = Shape::Loft({{{0, -0.10f, 0}, 0.030f, 0.030f, Lime * 0.7f},
                                 {{0, -0.05f, 0}, 0.066f, 0.066f, Lime},
                                 {{0, 0.04f, 0}, 0.060f, 0.060f, Colour(0.94f, 1, 0.72f)},
                                 {{0, 0.09f, 0}, 0.020f, 0.020f, Lime}},
                                6, 0)
                        .Glowing();
    lantern.Add(
        Shape::Loft({{{0, 0.055f, 0}, 0.076f, 0.076f, Felt}, {{0, 0.13f, 0}, 0.012f, 0.012f, Felt}}, 6, 0));
    lantern.Add(Shape::Loft(
        {{{0, -0.125f, 0}, 0.034f, 0.034f, Felt}, {{0, -0.085f, 0}, 0.058f, 0.058f, Felt}}, 6, 0));
    // The lantern hangs down while the staff stands upright.
    return crook.Add(lantern.Turned(90, {1, 0, 0}).Moved({0, -0.27f, 0.72f})).Moved({0, -0.05f, 0});
}

// How far the brim of the hat is bent up or down.
float Bent(vec3 p) {
    // Gives a height to add, not an angle. Within 0.19 of the axis it is zero, so the hat stays
    // level where it sits on the head, and from there it grows outwards. At x 0, z 0.35 it is 0.16
    // * (0.26 * 0.84 + 0.25), about 0.075; at z -0.35 it is only about 0.011, so the front turns
    // up more than the back. The result doesn't depend on p.y, so a caller may pass a point at any
    // height.
    float away = std::max(std::sqrt(p.x * p.x + p.z * p.z) - 0.19f, 0.0f);
    return away * (0.26f * std::sin(p.x * 9 + 1) + (p.z > 0 ? 0.25f : -0.15f));
}

// A crumpled hat.
Shape Hat() {
    // The rings climb the crown and then tip over sideways. Their last number tilts them along
    // with the curl, up to -86 where the path runs almost level, so the tube doesn't pinch. The
    // limit of 0.315 in the lambda lies between the brim's top at 0.306 and the foot of the crown
    // at 0.325, so the brim alone is bent.
    Shape hat = Shape::Loft({{{0, 0.282f, -0.01f}, 0.150f, 0.160f, Felt * 0.6f},
                             {{0, 0.276f, -0.01f}, 0.380f, 0.360f, Felt * 0.7f},
                             {{0, 0.296f, -0.01f}, 0.386f, 0.366f, Lime},
                             {{0, 0.306f, -0.01f}, 0.372f, 0.352f, Felt},
                             {{0, 0.325f, -0.01f}, 0.182f, 0.190f, Felt},
                             {{0.01f, 0.450f, -0.02f}, 0.146f, 0.152f, Felt * 1.2f},
                             {{0.03f, 0.565f, -0.03f}, 0.096f, 0.100f, Felt * 1.1f, 0, 0, -14},
                             {{0.10f, 0.655f, -0.05f}, 0.074f, 0.078f, Felt * 1.3f, 0, 0, -48},
                             {{0.22f, 0.665f, -0.07f}, 0.046f, 0.050f, Felt * 1.2f, 0, 0, -86},
                             {{0.34f, 0.600f, -0.08f}, 0, 0, Felt * 1.3f}},
                            11, 34)
                    .Bent([](vec3 p) { return p.y > 0.315f ? p : p + vec3(0, Bent(p), 0); });
    hat.Add(Band({0, 0.350f, -0.012f}, 0.186f, 0.194f, 0.058f, Lime, 11, 0));
    return hat;
}

Shape WitchHead() {
    Face face;
    face.Skin = Skin;
    face.Eyes = Hex(0x6CB030);
    face.Brows = Grey * 0.7f;
    face.Lips = DeepSilk;
    face.Brow = 20;
    face.Jaw = 0.84f;
    face.Nose = 0.9f;
    face.Ears = false;
    Shape head = Head(face);
    // A long nose with a wart, and a long chin.
    head.Add(Shape::Bar({{0, 0.225f, 0.130f}, {0, 0.188f, 0.205f}, {0, 0.146f, 0.245f}, {0, 0.112f, 0.250f}},
                        {0.016f, 0.021f, 0.018f, 0.004f}, Skin * 1.04f, 5, 35));
    head.Add(Shape::Ball({0.016f, 0.182f, 0.218f}, vec3(0.011f), Silk, 4, 3, 0));
    head.Add(Shape::Bar({{0, 0.070f, 0.090f}, {0, 0.050f, 0.150f}, {0, 0.062f, 0.180f}},
                        {0.044f, 0.026f, 0.006f}, Skin, 5, 50));
    head.Add(Hat());
    // Hair that hangs down on either side.
    head.Add(Shape::Loft({{{0, -0.02f, -0.085f}, 0.100f, 0.060f, Grey * 0.7f},
                          {{0, 0.14f, -0.060f}, 0.150f, 0.110f, Grey * 0.85f},
                          {{0, 0.30f, -0.025f}, 0.150f, 0.142f, Grey}},
                         9, 20)
                 .Bent([](vec3 p) { return vec3(p.x, p.y, std::min(p.z, 0.01f)); }));
    head.AddMirrored(Shape::Bar({{0.105f, 0.300f, 0.105f},
                                 {0.142f, 0.180f, 0.075f},
                                 {0.150f, 0.030f, 0.080f},
                                 {0.128f, -0.110f, 0.110f}},
                                {0.030f, 0.042f, 0.036f, 0.006f}, Grey, 5, 20));
    return head;
}

void Dress(Body& body) {
    const Build& build = body.Measures();
    body.Dress("Hips", Shape::Loft({{{0, -0.12f, 0}, 0.14f, 0.12f, DeepSilk, 0.1f},
                                    {{0, -0.02f, 0}, 0.185f, 0.155f, DeepSilk, 0.1f},
                                    {{0, 0.08f, 0}, 0.165f, 0.140f, Silk, 0.1f}},
                                   9));
    body.Dress("Hips", Band({0, 0.055f, 0}, 0.204f, 0.172f, 0.065f, Felt, 9));
    // Flasks at the belt.
    for (float x : {-0.09f, 0.02f}) {
        // The flask nearer the middle needs the larger z, because the hips bulge most there. At x
        // 0.02 their surface lies near 0.154, and 0.192 less the flask's 0.034 is 0.158, so it
        // just touches; at x -0.09 it is about 0.135 against 0.141.
        vec3 at(x, -0.005f, x < 0 ? 0.175f : 0.192f);
        body.Dress(
            "Hips",
            Shape::Ball(at, {0.038f, 0.044f, 0.034f}, x < 0 ? Lime : Hex(0xFFB040), 6, 4, 0).Glowing());
        body.Dress("Hips",
                   Shape::Bar({at + vec3(0, 0.03f, 0), at + vec3(0, 0.075f, 0)}, {0.016f, 0.018f}, Wood, 5));
    }
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.155f, 0.132f, Silk, 0.1f},
                                     {{0, 0.20f, 0}, 0.166f, 0.138f, Silk, 0.1f}},
                                    9));
    body.Dress("Chest", Shape::Loft({{{0, -0.07f, 0}, 0.155f, 0.130f, Silk, 0.1f},
                                     {{0, 0.10f, 0.006f}, 0.190f, 0.155f, Silk, 0.2f},
                                     {{0, 0.20f, -0.014f}, 0.196f, 0.162f, Silk, 0.2f},
                                     {{0, 0.29f, 0.010f}, 0.130f, 0.120f, DeepSilk, 0}},
                                    9, 34));
    // A shawl with a ragged fringe.
    body.Dress("Chest", Mantle(0.285f, 0.225f, 0.105f, 0.345f, Felt * 1.25f, Lime, 11).Rough(0.008f, 3));
    for (int i = 0; i < 9; ++i) {
        // The half step leaves a gap at the front middle instead of a point. Cones i and 8 - i
        // mirror each other and are both odd or both even, so the long and short points match left
        // and right.
        float turn = 6.2831853f * (float(i) + 0.5f) / 9;
        vec3 out(std::sin(turn) * 0.262f, 0.125f, std::cos(turn) * 0.205f);
        // Multiplying by a y of 0 drops the starting height, so the tips lie at 0.010 or 0.040 in
        // the chest's own space, not that far above 0.125.
        body.Dress("Chest",
                   Shape::Cone(out, out * vec3(1.05f, 0, 1.05f) + vec3(0, 0.010f + 0.03f * float(i % 2), 0),
                               0.042f, Felt * 1.25f, 4, 0));
    }
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.072f, 0.064f, Silk, Silk, 7));
    body.DressBoth("ForeArm", Sleeve(build.ForeArm, 0.064f, 0.112f, Silk, Lime));
    // The bare arm is a thin limb inside the sleeve, which widens to 0.112 at the wrist and leaves
    // it visible.
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.028f, 0.030f, Skin, Skin, 5));
    body.DressBoth("Hand", Fist(Skin, 0.94f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.085f, 0.064f, DeepSilk, DeepSilk, 5));
    body.DressBoth("Shin", Limb(build.Shin, 0.060f, 0.05f, Lime * 0.8f, Felt, 5));
    body.DressBoth("Foot", Boot(Felt * 1.2f, palette::Ink, build.Ankle, 1.0f));
    Gown gown;
    gown.Length = 0.70f;
    gown.Hem = 0.33f;
    gown.Tint = Silk;
    gown.Front = Silk * 1.2f;
    gown.Low = DeepSilk;
    gown.Trim = Lime;
    Wear(body, gown);
    body.Dress("Head", WitchHead());
}

// Bent over her staff, with one hand held out.
void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.07f, -0.03f};
    // The y turns 16, -4, -4 and -8 add up to 0, so she faces ahead with her hips turned. The
    // head's -30 takes back most of the forward bend of 12 + 12 + 12, so she looks out from under
    // the brim.
    ready.HipsTurn = {12, 16, 0};
    ready.Waist = {12, -4, 0};
    ready.Chest = {12, -4, 0};
    ready.Head = {-30, -8, 4};
    ready.LeftFoot = {{0.06f, 0, 0.13f}, 6, 0, 6};
    ready.RightFoot = {{0.08f, 0, -0.12f}, 26, 0, 4};
    ready.Right.Reach = {0.22f, -0.16f, 0.28f};
    // Aim points the staff, and Knuckles turns the fist around it. The two are nearly at right
    // angles here, as in the carry, lift and fling poses, so keep them so when changing either.
    ready.Right.Aim = {0.08f, 0.85f, -0.42f};
    ready.Right.Knuckles = {0.2f, 0.42f, 0.85f};
    ready.Right.Elbow = 50;
    ready.Left.Reach = {0.14f, -0.02f, 0.42f};
    ready.Left.Aim = {-0.5f, 0.6f, 0.5f};
    ready.Left.Knuckles = {0, 0.7f, 0.7f};
    ready.Left.Elbow = 55;
    moves.Breath = 1.6f;

    BodyPose& casual = moves.Casual;
    // The right hand isn't set again below, so the casual stance holds the staff as ready does.
    casual = ready;
    casual.Hips = {0, -0.04f, 0};
    casual.HipsTurn = {8, 0, 0};
    casual.Head = {-22, 0, -6};
    casual.RightFoot = {{0.04f, 0, 0}, 12, 0, 6};
    casual.LeftFoot = {{0.04f, 0, 0.03f}, 12, 0, 6};
    casual.Left.Reach = {0.0f, -0.22f, 0.34f};
    casual.Left.Aim = {-0.8f, 0.2f, 0.4f};

    BodyPose& carry = moves.Carry;
    carry = ready;
    carry.Hips = {0, -0.05f, 0};
    carry.HipsTurn = {20, 0, 0};
    carry.Waist = {10, 0, 0};
    carry.Chest = {6, 0, 0};
    carry.Head = {-34, 0, 0};
    carry.Right.Reach = {0.22f, -0.26f, 0.16f};
    // Brings the staff almost upright for walking, where ready lets its top lean back.
    carry.Right.Aim = {0.08f, 1, 0.05f};
    carry.Right.Knuckles = {0.1f, -0.05f, 1};
    carry.Left.Reach = {0.10f, -0.28f, 0.20f};
    carry.Left.Slack = 1;
    moves.Step = 0.72f;
    moves.Pace = 0.46f;
    moves.Swing = 0.5f;
}

// Swings the lantern aside and up, pauses, and flings its light.
Clip Curse(const Body& body, const BodyPose& ready) {
    // Stir, lift and fling each start from ready, so what they leave out falls back to the stance.
    // Hold and after copy the pose before them and add a slight drift.
    BodyPose stir = ready, lift = ready, hold, fling, after;
    stir.Chest = {14, 10, 0};
    stir.Right.Reach = {0.34f, -0.10f, 0.14f};
    stir.Right.Aim = {0.5f, 0.75f, 0.0f};
    lift.Hips = {0, -0.08f, -0.12f};
    lift.HipsTurn = {-4, 32, 0};
    lift.Waist = {0, 6, 0};
    lift.Chest = {-6, 12, 0};
    // Hips, waist and chest turn 32 + 6 + 12 = 50 degrees, and the head turns -42 against them to
    // stay on the target. In fling the body goes to -32 and the head to 26, so both signs have to
    // change together.
    lift.Head = {-6, -42, 8};
    lift.Right.Reach = {0.22f, 0.30f, 0.0f};
    lift.Right.Aim = {0.15f, 0.70f, -0.68f};
    lift.Right.Knuckles = {0.1f, 0.68f, 0.70f};
    lift.Right.Elbow = 70;
    lift.Left.Reach = {0.20f, 0.18f, 0.40f};
    hold = lift;
    hold.Hips.z -= 0.02f;
    hold.Right.Reach.y += 0.02f;
    fling = ready;
    fling.Hips = {0, -0.14f, 0.16f};
    fling.HipsTurn = {18, -14, 0};
    fling.Waist = {12, -6, 0};
    fling.Chest = {8, -12, 0};
    fling.Head = {-36, 26, 0};
    fling.LeftFoot = {{0.06f, 0, 0.34f}, 2, 0, 6};
    fling.RightFoot = {{0.08f, 0, -0.16f}, 30, 34, 4};
    fling.Right.Reach = {0.0f, 0.02f, 0.54f};
    // The staff's top swings from z -0.68 in lift to 0.90 here, which carries the lantern from
    // behind her to the front.
    fling.Right.Aim = {0.02f, 0.45f, 0.90f};
    fling.Right.Knuckles = {0, -0.90f, 0.45f};
    fling.Left.Reach = {0.34f, -0.14f, -0.14f};
    fling.Left.Slack = 0.6f;
    after = fling;
    after.Hips.z -= 0.03f;
    after.Right.Reach.y -= 0.04f;
    Keys<BodyPose> keys;
    keys.At(0, ready)
        .At(0.14f, stir)
        .At(0.30f, lift)
        .At(0.44f, hold)
        .At(0.62f, fling)
        .At(0.74f, after)
        .At(0.94f, after)
        .At(1.32f, ready);
    Clip clip = body.Make("attack_03", keys);
    // The same time as the fling key, when the lantern is furthest forward; move both together.
    clip.Strike = 0.62f;
    return clip;
}
}  // namespace

Figure MakeWitch() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "witch";
    Build build;
    build.Thigh = 0.41f;
    build.Shin = 0.38f;
    build.Shoulders = 0.22f;
    build.HipWidth = 0.11f;
    build.Hunch = 0.08f;
    build.Head = 1.16f;
    Body body(model, build);
    Dress(body);
    int weapon = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Crook());
    // Hangs on the staff and not on the hand, so it follows the swing. It lies close to the middle
    // of the lantern, which ends up at y -0.27 - 0.05 = -0.32 and z 0.72, and has to follow if
    // Crook moves it.
    model.Add("RangeOrigin", weapon, {0, -0.30f, 0.72f});

    Moves moves;
    Stand(moves);
    // Starts from ready and keeps its feet, while low starts from the casual stance.
    BodyPose peak = moves.Ready;  // laughs at the sky
    peak.Hips = {0, -0.02f, 0};
    peak.HipsTurn = {-2, 0, 0};
    peak.Waist = {-4, 0, 0};
    peak.Chest = {-10, 0, 0};
    peak.Head = {-26, 0, 8};
    peak.Right.Reach = {0.20f, 0.40f, 0.14f};
    peak.Right.Aim = {0.10f, 0.98f, 0.1f};
    peak.Left.Reach = {0.30f, 0.38f, 0.12f};
    peak.Left.Slack = 0.6f;
    BodyPose low = moves.Casual;
    low.Hips = {0, -0.10f, 0};
    low.Waist = {20, 0, 0};
    low.Chest = {18, 0, 0};
    low.Head = {6, 0, 0};
    moves.Teach(model, body, peak, low, false);
    model.Clips.push_back(Curse(body, moves.Ready));

    figure.Shades = {Colour(1), Hex(0xFFCCB0), Hex(0xB8E0CC), Hex(0xCCEEB8), Hex(0xF6C2B4)};
    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-1.3f, 1.46f, 2.4f},
                   .At = {0.02f, 1.50f, 0.24f},
                   .View = 20,
                   .Behind = Portrait::Scene::Moon,
                   .Near = Lime,
                   .Far = Hex(0x2A1836)};
    figure.Bust = {.Clip = "idle",
                   .Time = 0,
                   .From = {-1.0f, 1.35f, 3.2f},
                   .At = {0.10f, 1.42f, 0.10f},
                   .View = 28,
                   .Behind = Portrait::Scene::Moon,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}

// Mother Tallow, with candles on her hat.
Figure MakeTallow() {
    Figure figure = MakeWitch();
    // The copy brings the witch's list of shades along, and it is emptied so that she doesn't
    // inherit them.
    figure.Shades.clear();
    Model& model = figure.Solid;
    model.Name = "tallow";
    const Colour wax = Hex(0xF8E8BC), flame = Hex(0xE8702A);
    Shape candles;
    for (int i = 0; i < 6; ++i) {
        // Six steps of 1.05 make 6.3, almost a full turn, so the candles stand evenly around the
        // hat. i * 2 % 3 gives 0, 2, 1 and repeats, for heights of 0.10, 0.20 and 0.15.
        float turn = 0.5f + 1.05f * float(i), tall = 0.10f + 0.05f * float(i * 2 % 3);
        vec3 foot(std::sin(turn) * 0.275f, 0.312f, std::cos(turn) * 0.265f - 0.01f);
        // Lifts the foot by the same amount as the brim at that spot; without it candles would
        // float or sink wherever the brim is bent.
        foot.y += Bent(foot);
        candles.Add(Shape::Bar({foot, foot + vec3(0, tall, 0)}, {0.036f, 0.030f}, wax, 5, 30));
        candles.Add(Shape::Cone(foot + vec3(0, tall + 0.012f, 0), foot + vec3(0, tall + 0.095f, 0), 0.024f,
                                Hex(0xFFC040), 4, 0)
                        .Glowing());
    }
    // The Body is gone by now, so the part is looked up by name in the finished model.
    model.Parts[size_t(model.Find("Head"))].Solid.Add(candles);
    // Dyed after the candles are added, so their colours pass through these calls as well.
    Dye(model, Lime, wax);
    Dye(model, Silk, flame, DeepSilk, flame * 0.55f);
    Dye(model, Felt, Hex(0x7A3A28));
    // The backdrop changes for both portraits, but the two colours below change for Face alone;
    // Bust keeps the witch's parchment and mist.
    figure.Face.Behind = figure.Bust.Behind = Portrait::Scene::Embers;
    figure.Face.Near = Hex(0xFFB050);
    figure.Face.Far = Hex(0x301A18);
    return figure;
}
