/*
 * Builds the mage's figure, from the shapes of body, hat and staff to the poses, the spell clip
 * and two portrait settings. MakeMage makes a Body over the figure's Model, and the three dressing
 * functions fill its parts, with the lower beard hung on as a part that can swing. Stand then sets
 * the base poses, Teach derives a peak and a low pose from them, and Cast makes the attack from
 * the ready pose. Parts have to be complete before the clips are made, and Stand has to run before
 * Teach and Cast.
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
const Colour Blue = Hex(0x3F78B0), DeepBlue = Hex(0x27436E), Gold = palette::Brass, Beard = Hex(0xE4E6EA),
             Skin = Hex(0xE0AE8C);
const Colour Glow = Hex(0x8FE3FF);

// The shaft runs along z, through the hand.
Shape Staff() {
    Colour wood = Hex(0x6E4A34);
    Shape staff = Shape::Bar(
        {{0.01f, 0, -0.92f}, {-0.008f, 0, -0.45f}, {0.008f, 0, 0}, {-0.008f, 0, 0.42f}, {0, 0, 0.74f}},
        {0.020f, 0.026f, 0.026f, 0.030f, 0.036f}, wood, 5, 30);
    staff.Add(Shape::Bar({{0, 0, 0.66f}, {0, 0, 0.72f}}, {0.048f, 0.048f}, Gold, 6, 20));
    // Three claws hold a crystal.
    for (int i = 0; i < 3; ++i)
        staff.Add(Shape::Bar({{0.02f, 0, 0.72f}, {0.105f, 0, 0.80f}, {0.135f, 0, 0.93f}, {0.075f, 0, 1.05f}},
                             {0.026f, 0.028f, 0.022f, 0.005f}, Gold, 4, 20)
                      .Turned(i * 120.0f + 30, {0, 0, 1}));
    // Lofted upright, then turned so that its height of 0.34 lies along the shaft, and moved to
    // span z from 0.76 to 1.10, just past the claw tips at 1.05. The turn has to come before the
    // move, because it swings the shape about the origin.
    Shape crystal = Shape::Loft({{{0, 0, 0}, 0, 0, Glow * 0.7f},
                                 {{0, 0.10f, 0}, 0.070f, 0.070f, Glow},
                                 {{0, 0.20f, 0}, 0.060f, 0.060f, Colour(0.88f, 0.98f, 1)},
                                 {{0, 0.34f, 0}, 0, 0, Colour(1)}},
                                5, 0);
    staff.Add(crystal.Turned(90, {1, 0, 0}).Moved({0, 0, 0.76f}).Glowing());
    return staff.Moved({0, -0.05f, 0});
}

// The rings run from the dark underside of the brim, around its gold rim and up the cone. The
// centres of the upper rings wander back to z = -0.36, so that the tip flops over behind him.
Shape Hat() {
    Colour brim = DeepBlue;
    Shape hat = Shape::Loft(
        {
            {{0, 0.262f, -0.01f}, 0.150f, 0.160f, brim * 0.6f},
            {{0, 0.255f, -0.01f}, 0.345f, 0.345f, brim * 0.7f},
            {{0, 0.275f, -0.01f}, 0.360f, 0.360f, Gold},
            {{0, 0.292f, -0.01f}, 0.350f, 0.350f, Gold},
            {{0, 0.296f, -0.01f}, 0.335f, 0.335f, Blue},
            {{0, 0.315f, -0.01f}, 0.185f, 0.190f, DeepBlue},
            {{0, 0.420f, -0.02f}, 0.160f, 0.165f, Blue, 0, -4},
            {{0.01f, 0.560f, -0.06f}, 0.110f, 0.115f, Blue, 0, -14},
            {{0.03f, 0.680f, -0.14f}, 0.070f, 0.075f, Blue * 1.1f, 0, -34},
            {{0.06f, 0.745f, -0.25f}, 0.040f, 0.045f, Blue * 1.15f, 0, -62},
            {{0.09f, 0.730f, -0.36f}, 0, 0, Blue * 1.2f},
        },
        10, 34);
    // The brim dips in front and behind, and waves a little.
    hat = hat.Bent([](vec3 p) {
        // Away is the distance beyond 0.18 from the axis, so the bend grows from nothing near the
        // crown to its full size at the rim. At the front, x = 0 and z = 0.35 give away = 0.17 and
        // a drop of 0.17 * 0.22, about 0.037. At the side, x = 0.36 gives a rise of about 0.045.
        float away = std::max(std::sqrt(p.x * p.x + p.z * p.z) - 0.18f, 0.0f);
        // Keeps the cone out of the bend. The last ring below this limit, at y = 0.315, lies close
        // to the 0.18 circle and hardly moves, so brim and cone stay joined.
        if (p.y > 0.32f) return p;
        return p +
               vec3(0, away * (0.45f * std::abs(p.x) / 0.34f - 0.22f) + 0.04f * away * std::sin(p.x * 17), 0);
    });
    // The band and the star go on after the bend, which would otherwise pull at their lower edges.
    hat.Add(Band({0, 0.335f, -0.012f}, 0.188f, 0.194f, 0.055f, Gold, 10, 0));
    // Long points at 0.055 alternate with inner corners at about 0.02, which makes a star with
    // four points.
    hat.Add(Shape::Plate({{0, 0.055f},
                          {0.022f, 0.020f},
                          {0.055f, 0},
                          {0.022f, -0.020f},
                          {0, -0.055f},
                          {-0.022f, -0.020f},
                          {-0.055f, 0},
                          {-0.022f, 0.020f}},
                         0.03f, 0.008f, Glow, Glow)
                .Moved({0, 0.345f, 0.190f})
                .Glowing());
    return hat;
}

void DressTrunk(Model& model, Body& body) {
    body.Dress("Hips", Shape::Loft({{{0, -0.12f, 0}, 0.13f, 0.11f, DeepBlue * 0.6f, 0.1f},
                                    {{0, -0.02f, 0}, 0.175f, 0.145f, DeepBlue, 0.1f},
                                    {{0, 0.08f, 0}, 0.160f, 0.135f, Blue, 0.1f}},
                                   9));
    body.Dress("Hips", Band({0, 0.055f, 0}, 0.198f, 0.165f, 0.07f, palette::DarkLeather, 9));
    body.Dress("Hips", Disc(0.10f, 0.10f, 0.03f, Gold, 8).Moved({0, 0.055f, 0.170f}));
    body.Dress(
        "Hips",
        Shape::Box({0.17f, 0.0f, 0.07f}, {0.07f, 0.12f, 0.10f}, Hex(0x9C3F46), 0.02f).Turned(8, {0, 0, 1}));
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.150f, 0.128f, Blue, 0.1f},
                                     {{0, 0.10f, 0}, 0.150f, 0.128f, Blue, 0.1f},
                                     {{0, 0.20f, 0}, 0.165f, 0.135f, Blue, 0.1f}},
                                    9));
    body.Dress("Chest", Shape::Loft({{{0, -0.07f, 0}, 0.155f, 0.130f, Blue, 0.1f},
                                     {{0, 0.10f, 0.008f}, 0.190f, 0.155f, Blue, 0.2f},
                                     {{0, 0.20f, 0}, 0.195f, 0.150f, Blue, 0.2f},
                                     {{0, 0.28f, -0.01f}, 0.145f, 0.115f, Blue, 0.1f},
                                     {{0, 0.33f, 0}, 0.09f, 0.09f, DeepBlue, 0}},
                                    9, 34));
    body.Dress("Chest", Mantle(0.300f, 0.225f, 0.110f, 0.345f, DeepBlue, Gold, 11));
    // A stole falls from the collar.
    const Shape robe = model.Parts[size_t(body.Part("Chest"))].Solid;
    // Robe is a copy, taken once the mantle is on. Each Dress call in this loop changes the chest,
    // so with a reference the second strap would be fitted over the first.
    for (float side : {1.0f, -1.0f})
        body.Dress("Chest", Strap(robe, {side * 0.105f, 0.13f}, {side * 0.078f, -0.06f}, 0.030f, Gold));
}

void DressLimbs(Body& body) {
    const Build& build = body.Measures();
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.076f, 0.070f, Blue, Blue, 7));
    body.DressBoth("ForeArm", Sleeve(build.ForeArm, 0.070f, 0.118f, Blue, Gold));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.03f, 0.034f, Skin, Skin, 5));
    body.DressBoth("Hand", Fist(Skin, 0.95f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.09f, 0.065f, Blue * 0.85f, Blue * 0.85f, 5));
    body.DressBoth("Shin", Limb(build.Shin, 0.064f, 0.05f, DeepBlue * 0.6f, palette::DarkLeather, 5));
    body.DressBoth("Foot", Boot(palette::Leather, palette::DarkLeather * 0.7f, build.Ankle, 1.0f));
    // Width, Length and Hem are not set here, so the defaults of Gown decide them.
    Gown gown;
    gown.Tint = Blue;
    gown.Low = DeepBlue;
    gown.Front = Mix(Blue, Hex(0x9CC4E8), 0.5f);
    gown.Trim = Gold;
    Wear(body, gown);
}

// The white hair is capped at z = 0.015 after lofting. Its ring at y = 0.27 would otherwise reach
// -0.025 + 0.140 = 0.115 and hide the face. The beard is made in two pieces, the upper one fixed
// to the head and the lower one hanging from it.
void DressHead(Body& body) {
    Face face;
    face.Skin = Skin;
    face.Eyes = Hex(0x3D7FB8);
    face.Brows = Beard;
    face.Nose = 1.25f;
    face.Brow = 8;
    face.Lips = Hex(0xB0685A);
    Shape head = Head(face);
    head.Add(Hat());
    // White hair below the hat, a moustache, and the upper part of the beard.
    head.Add(Shape::Loft({{{0, 0.02f, -0.05f}, 0.105f, 0.090f, Beard * 0.75f, 0, 10},
                          {{0, 0.12f, -0.035f}, 0.150f, 0.130f, Beard * 0.9f, 0, 6},
                          {{0, 0.27f, -0.025f}, 0.152f, 0.140f, Beard, 0}},
                         10, 25)
                 .Bent([](vec3 p) { return vec3(p.x, p.y, std::min(p.z, 0.015f)); }));
    head.Add(Shape::Loft({{{0, -0.06f, 0.100f}, 0.070f, 0.045f, Beard * 0.88f, 0.1f},
                          {{0, 0.03f, 0.078f}, 0.098f, 0.075f, Beard, 0.1f},
                          {{0, 0.095f, 0.040f}, 0.122f, 0.108f, Beard, 0},
                          {{0, 0.118f, 0.020f}, 0.112f, 0.100f, Beard, 0}},
                         9, 22));
    head.AddMirrored(
        Shape::Bar({{0.004f, 0.142f, 0.166f}, {0.056f, 0.122f, 0.156f}, {0.092f, 0.055f, 0.134f}},
                   {0.018f, 0.024f, 0.005f}, Colour(1), 5, 20));
    body.Dress("Head", head);
    Sway::Hanging hair;
    hair.Pitch = {-46, 12};
    hair.Roll = {-14, 14};
    hair.Weight = 0.6f;
    hair.Stiffness = 60;
    // The lower beard is a part of its own under Head, so that it can swing. Its top lies at -0.02
    // + 0.04 = 0.02, while the fixed piece reaches down to -0.06; this overlap of 0.08 covers the
    // joint while the beard moves.
    body.Hang("Beard", "Head", {0, -0.02f, 0.105f},
              Shape::Loft({{{0, 0.04f, 0}, 0.070f, 0.042f, Beard, 0.1f},
                           {{0, -0.07f, 0.012f}, 0.084f, 0.048f, Beard * 0.96f, 0.1f},
                           {{0, -0.20f, 0.010f}, 0.052f, 0.036f, Beard * 0.9f, 0},
                           {{0, -0.31f, 0}, 0.006f, 0.006f, Beard * 0.8f, 0}},
                          7, 24),
              hair);
}

// Casual and carry are not copied from ready here, so a field left out below keeps the value it
// has in a fresh Moves. A change to ready does not reach them.
void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.045f, 0};
    ready.HipsTurn = {3, 20, 0};
    ready.Waist = {5, -4, 0};
    ready.Chest = {5, -4, 0};
    // Cancels the turns below it: 20 - 4 - 4 - 12 = 0 about y, so the face points straight ahead
    // although the hips are turned.
    ready.Head = {-10, -12, 0};
    ready.LeftFoot = {{0.05f, 0, 0.15f}, 4, 0, 6};
    ready.RightFoot = {{0.08f, 0, -0.14f}, 30, 0, 4};
    ready.Right.Reach = {0.20f, -0.22f, 0.28f};
    ready.Right.Aim = {0.06f, 0.96f, 0.22f};
    ready.Right.Knuckles = {0.2f, -0.2f, 0.95f};
    ready.Right.Elbow = 40;
    ready.Left.Reach = {0.16f, -0.16f, 0.38f};
    ready.Left.Aim = {-0.4f, 0.9f, 0.1f};
    ready.Left.Knuckles = {0.0f, 0.4f, 0.9f};
    ready.Left.Elbow = 45;

    BodyPose& casual = moves.Casual;
    casual.Hips = {0.01f, -0.015f, 0};
    casual.Waist = {5, 0, 0};
    casual.Chest = {6, 2, 0};
    casual.Head = {-8, 0, 0};
    casual.RightFoot = {{0.04f, 0, 0}, 12, 0, 6};
    casual.LeftFoot = {{0.04f, 0, 0.03f}, 12, 0, 6};
    casual.Right.Reach = {0.14f, -0.20f, 0.30f};
    casual.Right.Aim = {0.02f, 0.99f, -0.10f};
    casual.Right.Knuckles = {0.2f, 0, 1};
    casual.Left.Reach = {-0.08f, -0.28f, 0.26f};  // strokes the beard
    casual.Left.Aim = {-0.9f, 0.3f, 0.1f};
    casual.Left.Knuckles = {0.2f, 0.8f, 0.2f};
    casual.Left.Elbow = 60;

    BodyPose& carry = moves.Carry;
    carry.HipsTurn = {12, 0, 0};
    carry.Waist = {8, 0, 0};
    carry.Chest = {4, 0, 0};
    carry.Head = {-20, 0, 0};
    carry.Right.Reach = {0.18f, -0.34f, 0.16f};
    carry.Right.Aim = {0.05f, 0.62f, 0.78f};
    carry.Right.Knuckles = {0.1f, -0.78f, 0.62f};
    carry.Left.Reach = {0.12f, -0.28f, 0.18f};
    carry.Left.Slack = 1;
    moves.Step = 0.78f;
    moves.Swing = 0.7f;
}

// Peak grows out of ready and low out of casual. What is not set here, the feet for instance,
// comes from those poses.
void Teach(Model& model, const Body& body, const Moves& moves) {
    const BodyPose& ready = moves.Ready;
    const BodyPose& casual = moves.Casual;
    BodyPose peak = ready;
    peak.Hips = {0, 0.0f, 0};
    peak.HipsTurn = {-4, 0, 0};
    peak.Chest = {-10, 0, 0};
    peak.Head = {-12, 0, 0};
    peak.Right.Reach = {0.14f, 0.40f, 0.16f};
    peak.Right.Aim = {0.02f, 1, 0.04f};
    peak.Left.Reach = {0.26f, 0.42f, 0.10f};
    peak.Left.Aim = {-0.3f, 0.1f, 0.9f};
    peak.Left.Knuckles = {0.2f, 1, 0};

    BodyPose low = casual;
    low.Hips = {0, -0.07f, -0.02f};
    low.HipsTurn = {8, 0, 0};
    low.Waist = {16, 0, 0};
    low.Chest = {18, 0, 0};
    low.Head = {20, 0, 0};
    low.Right.Reach = {0.06f, -0.14f, 0.38f};  // leans on the staff
    low.Right.Aim = {0.0f, 0.88f, -0.48f};
    // Knuckles is kept about square to Aim: here 0.88 * 0.48 - 0.48 * 0.88 = 0. When the staff is
    // tilted differently, both have to change together.
    low.Right.Knuckles = {0.1f, 0.48f, 0.88f};
    low.Left.Reach = {0.08f, -0.54f, 0.12f};
    low.Left.Slack = 1;
    moves.Teach(model, body, peak, low, false);
}

// Raises the staff over his head, pauses, and throws a spell.
Clip Cast(const Body& body, const BodyPose& ready) {
    BodyPose gather = ready, hold, cast, after;
    gather.Hips = {0, -0.10f, -0.10f};
    gather.HipsTurn = {-6, 34, 0};
    gather.Waist = {-4, 8, 0};
    gather.Chest = {-10, 14, 0};
    gather.Head = {0, -44, 0};
    gather.Right.Reach = {0.20f, 0.26f, 0.02f};
    gather.Right.Aim = {0.05f, 0.72f, -0.66f};
    gather.Right.Knuckles = {0.1f, 0.66f, 0.72f};
    gather.Right.Elbow = 70;
    gather.Left.Reach = {0.08f, 0.10f, 0.46f};
    gather.Left.Aim = {-0.5f, 0.8f, 0};
    gather.Left.Knuckles = {0, 0.1f, 1};
    // Drifts a little further back and up, so that he does not freeze during the pause between
    // 0.28 and 0.42.
    hold = gather;
    hold.Hips.z -= 0.02f;
    hold.Right.Reach.y += 0.03f;
    cast = ready;
    cast.Hips = {0, -0.14f, 0.16f};
    cast.HipsTurn = {12, -16, 0};
    cast.Waist = {8, -8, 0};
    cast.Chest = {6, -14, 0};
    cast.Head = {-20, 30, 0};
    cast.LeftFoot = {{0.06f, 0, 0.36f}, 2, 0, 6};
    cast.RightFoot = {{0.08f, 0, -0.18f}, 30, 36, 4};
    cast.Right.Reach = {-0.02f, -0.02f, 0.54f};
    cast.Right.Aim = {0.05f, 0.42f, 0.90f};
    cast.Right.Knuckles = {0, -0.90f, 0.42f};
    cast.Right.Elbow = 50;
    cast.Left.Reach = {0.34f, -0.24f, -0.16f};
    cast.Left.Slack = 0.6f;
    // A small recoil: the hips give way by 0.03, the hand rises by 0.06 and the staff tips further
    // up. The rest, the wide stance included, is carried over from cast.
    after = cast;
    after.Hips.z -= 0.03f;
    after.Right.Reach.y += 0.06f;
    after.Right.Aim = {0.05f, 0.62f, 0.78f};
    // The first and last keys are the same pose, so the clip leaves the stance and comes back to
    // it. After is entered at 0.72 and again at 0.92 to hold it for 0.20.
    Keys<BodyPose> attack;
    attack.At(0, ready)
        .At(0.28f, gather)
        .At(0.42f, hold)
        .At(0.60f, cast)
        .At(0.72f, after)
        .At(0.92f, after)
        .At(1.30f, ready);
    Clip spell = body.Make("attack_03", attack);
    // Tied to the key time of cast above; the two have to be changed together.
    spell.Strike = 0.60f;
    return spell;
}
}  // namespace

Figure MakeMage() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "mage";
    Build build;
    build.Shoulders = 0.225f;
    build.HipWidth = 0.11f;
    build.Hunch = 0.03f;
    Body body(model, build);

    DressTrunk(model, body);
    DressLimbs(body);
    DressHead(body);
    // Like the hanging beard, the weapon and its child RangeOrigin are added before the clips are
    // made, since a pose has one entry for each part of the model.
    int staff = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Staff());
    // Lies on the shaft's axis, which Staff shifts by -0.05, and inside the crystal, which spans z
    // from 0.76 to 1.10.
    model.Add("RangeOrigin", staff, {0, -0.05f, 0.95f});

    Moves moves;
    Stand(moves);
    Teach(model, body, moves);
    model.Clips.push_back(Cast(body, moves.Ready));

    figure.Rival = Hex(0xFF8C70);
    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-0.8f, 1.62f, 2.5f},
                   .At = {0.06f, 1.66f, 0.04f},
                   .View = 19,
                   .Behind = Portrait::Scene::Crystals,
                   .Near = palette::Azure,
                   .Far = Hex(0x1A2444)};
    // Written out in full and not copied from Face, so a new clip or scene has to be set in both.
    figure.Bust = {.Clip = "idle",
                   .Time = 0,
                   .From = {-0.5f, 1.45f, 3.4f},
                   .At = {0.16f, 1.58f, 0.0f},
                   .View = 30,
                   .Behind = Portrait::Scene::Crystals,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}
