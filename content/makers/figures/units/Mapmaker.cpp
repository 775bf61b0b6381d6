/*
 * Builds the mapmaker's figure: a short, bent man with dividers for a weapon and a case of rolled
 * maps on his back. MakeMapmaker chooses the measures, lets Dress fill the Body with shapes, then
 * adds the weapon and the point that follows it. Stand sets the ready pose and copies it for
 * casual and carry; peak and low start from casual, and Measure makes the stabbing clip from
 * ready. Clips are made last, when the model has its parts and the poses are filled in.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
const Colour Coat = Hex(0x4C5C22), DeepCoat = Hex(0x2C381C), Vellum = Hex(0xF0E2BE), Ink = Hex(0x30344A),
             Red = Hex(0xB83424), Skin = Hex(0xD8A07C), Beard = Hex(0xECE8E0);

// Large dividers, his weapon.
Shape Dividers() {
    Shape both;
    for (float side : {1.0f, -1.0f}) {
        // Each leg is built along z from the hinge at the origin and then turned 12 degrees to its
        // side. The points, 1.16 from the hinge, end up 1.16 * sin 12, about 0.24, off the middle
        // line. The crossbar below ends at y = 0.115 because at z = 0.52 the legs are 0.52 * tan
        // 12, about 0.11, off that line.
        Shape leg = Shape::Bar({{0, 0, 0}, {0, 0, 0.72f}}, {0.036f, 0.030f}, palette::Brass, 5, 30);
        leg.Add(Shape::Cone({0, 0, 0.70f}, {0, 0, 1.16f}, 0.034f, Hex(0xE4ECF4), 5));
        both.Add(leg.Turned(side * 12, {1, 0, 0}));
    }
    both.Add(Shape::Ball({0, 0, 0}, vec3(0.075f), palette::Brass * 1.15f, 6, 4, 20));
    both.Add(Shape::Bar({{0, -0.115f, 0.52f}, {0, 0, 0.56f}, {0, 0.115f, 0.52f}}, {0.016f, 0.016f, 0.016f},
                        palette::Brass, 4, 40));
    both.Add(Shape::Bar({{0, 0, -0.34f}, {0, 0, 0}}, {0.026f, 0.028f}, palette::Wood, 6, 30));
    // Moves the hinge 0.20 ahead of the hand, so that the hand closes around the wooden handle,
    // which then runs from z = -0.14 to 0.20.
    return both.Moved({0, -0.05f, 0.20f});
}

// A rolled map.
Shape Roll(float length, Colour cover, Colour ribbon) {
    Shape roll = Shape::Bar({{0, -length / 2, 0}, {0, length / 2, 0}}, {0.066f, 0.066f}, cover, 6, 40);
    // Puts the ribbon off the middle, towards the end that points up out of the case. For a length
    // of 0.98 it is centred about 0.137 above the middle.
    const float at = length * 0.14f;
    return roll.Add(Shape::Bar({{0, at - 0.026f, 0}, {0, at + 0.026f, 0}}, {0.075f, 0.075f}, ribbon, 6, 20));
}

Shape MakerHead() {
    Face face;
    face.Skin = Skin;
    face.Brows = Beard;
    face.Nose = 1.9f;
    face.Brow = -10;
    face.Jaw = 0.95f;
    Shape head = Head(face);
    // A copy of the bare head for the glass to be fitted to, whatever is added to head later.
    const Shape skin = head;
    // A magnifying glass over one eye.
    Shape glass = Shape::Bar({{0, 0, 0}, {0, 0, 0.075f}, {0, 0, 0.080f}, {0, 0, 0.150f}},
                             {0.062f, 0.062f, 0.050f, 0.050f}, palette::Brass, 7, 20);
    // Stands 0.002 in front of the tube's end at 0.150, so that the lens is not hidden in the
    // brass.
    glass.Add(Disc(0.080f, 0.080f, 0.02f, Hex(0xA8F0E0), 8).Moved({0, 0, 0.152f}).Glowing());
    head.Add(Stuck(skin, 0.062f, 0.214f, glass));
    head.Add(Band({0, 0.225f, -0.002f}, 0.142f, 0.146f, 0.024f, palette::DarkLeather, 12, 0));
    // Hair that stands off to both sides, and a beard with ink at its end.
    for (int i = 0; i < 3; ++i)
        head.AddMirrored(Shape::Cone({0.110f, 0.165f + 0.050f * float(i), -0.050f},
                                     {0.270f - 0.018f * float(i), 0.130f + 0.105f * float(i), -0.100f},
                                     0.062f, Beard * (i % 2 ? 1.0f : 0.9f), 4, 20));
    head.Add(Shape::Loft({{{0, -0.290f, 0.170f}, 0.012f, 0.012f, Ink},
                          {{0, -0.210f, 0.165f}, 0.052f, 0.036f, Mix(Ink, Beard, 0.35f)},
                          {{0, -0.080f, 0.140f}, 0.090f, 0.055f, Beard * 0.92f},
                          {{0, 0.030f, 0.088f}, 0.118f, 0.082f, Beard},
                          {{0, 0.100f, 0.040f}, 0.124f, 0.108f, Beard}},
                         9, 22));
    head.AddMirrored(
        Shape::Bar({{0.004f, 0.140f, 0.178f}, {0.070f, 0.118f, 0.168f}, {0.120f, 0.050f, 0.140f}},
                   {0.022f, 0.028f, 0.005f}, Colour(1), 5, 20));
    // A flat cap with a compass needle on top.
    head.Add(Shape::Loft({{{0, 0.325f, -0.01f}, 0.146f, 0.154f, Red * 0.6f},
                          {{0, 0.345f, -0.02f}, 0.196f, 0.200f, Red * 0.8f},
                          {{0, 0.385f, -0.03f}, 0.205f, 0.205f, Red},
                          {{0, 0.430f, -0.03f}, 0.120f, 0.120f, Red * 1.1f},
                          {{0, 0.438f, -0.03f}, 0, 0, Red * 1.1f}},
                         10, 30));
    // Turned by 80 degrees and not 90, the needle lies almost flat, with its long end raised
    // towards the front. The short end drops by 0.13 * cos 80, about 0.023, to y = 0.439, just
    // above the cap's top at 0.438.
    return head.Add(Shape::Plate({{-0.034f, 0}, {0, -0.13f}, {0.034f, 0}, {0, 0.17f}}, 0.024f, 0.012f,
                                 Hex(0xE4ECF4), palette::Brass)
                        .Turned(80, {1, 0, 0})
                        .Moved({0, 0.462f, -0.02f}));
}

void Dress(Body& body) {
    const Build& build = body.Measures();
    body.Dress("Hips", Shape::Loft({{{0, -0.12f, 0}, 0.15f, 0.13f, DeepCoat, 0.1f},
                                    {{0, -0.02f, 0}, 0.205f, 0.175f, DeepCoat, 0.1f},
                                    {{0, 0.08f, 0}, 0.195f, 0.170f, Coat, 0.1f}},
                                   9));
    body.Dress("Hips", Band({0, 0.055f, 0}, 0.215f, 0.190f, 0.07f, palette::Leather, 9));
    for (float x : {-0.13f, 0.13f})
        body.Dress("Hips",
                   Shape::Box({x, -0.01f, 0.165f}, {0.10f, 0.11f, 0.07f}, palette::Leather * 1.2f, 0.016f));
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.188f, 0.168f, Coat, 0.1f},
                                     {{0, 0.20f, 0}, 0.195f, 0.165f, Coat, 0.1f}},
                                    9));
    Shape chest = Shape::Loft({{{0, -0.07f, 0}, 0.188f, 0.158f, Coat, 0.1f},
                               {{0, 0.10f, 0.006f}, 0.215f, 0.170f, Coat, 0.2f},
                               {{0, 0.20f, -0.01f}, 0.215f, 0.165f, Coat, 0.2f},
                               {{0, 0.29f, 0.02f}, 0.135f, 0.125f, DeepCoat, 0}},
                              9, 34);
    const Shape cloth = chest;
    chest.Add(Strap(cloth, {0.16f, -0.05f}, {-0.13f, 0.24f}, 0.030f, palette::Leather));
    // A case with rolled maps on his back.
    chest.Add(Shape::Box({0, 0.04f, -0.265f}, {0.34f, 0.30f, 0.17f}, palette::Leather, 0.02f));
    const Colour covers[] = {Hex(0x2C5C80), Vellum, Red, Vellum, Hex(0x2C5C80)};
    // The first move lifts each roll so that its lower end is near the origin, and the turn then
    // fans the rolls out from there; turned first, they would cross at their middles. For i = 4,
    // side = 2 gives a length of 0.98 - 0.16 = 0.82 and a lean of 34 degrees. Odd rolls sit 0.022
    // further back than their neighbours.
    for (int i = 0; i < 5; ++i) {
        const float side = float(i - 2);
        chest.Add(Roll(0.98f - 0.08f * std::abs(side), covers[i], i % 2 ? Ink : palette::Brass)
                      .Moved({0, 0.44f, 0})
                      .Turned(-side * 17, {0, 0, 1})
                      .Moved({side * 0.045f, -0.02f, -0.265f - 0.022f * float(i % 2)}));
    }
    chest.Add(Roll(0.86f, Vellum, Red).Turned(90, {0, 0, 1}).Moved({0, -0.15f, -0.27f}));
    body.Dress("Chest", chest);
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.080f, 0.068f, Coat, Coat, 7));
    body.DressBoth("ForeArm", Sleeve(build.ForeArm, 0.068f, 0.105f, Coat, Vellum));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.030f, 0.032f, Skin, Skin, 5));
    body.DressBoth("Hand", Fist(Skin, 1.0f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.100f, 0.074f, DeepCoat, DeepCoat, 5));
    body.DressBoth("Shin", Shin(build.Shin, palette::Leather, palette::Leather * 1.2f, 1.05f));
    body.DressBoth("Foot", Boot(palette::Leather, palette::DarkLeather, build.Ankle, 1.1f));
    Gown gown;
    // Width and Depth stay close to the widest ring of the hips, 0.205 by 0.175, so that the coat
    // fits around the belly. Its length of 0.44 is less than thigh plus shin, 0.32 + 0.29 = 0.61,
    // which leaves the boots in view.
    gown.Width = 0.205f;
    gown.Depth = 0.18f;
    gown.Length = 0.44f;
    gown.Hem = 0.31f;
    gown.Tint = Coat;
    gown.Front = Coat * 1.3f;
    gown.Low = DeepCoat;
    gown.Trim = Vellum;
    Wear(body, gown);
    body.Dress("Head", MakerHead());
}

// Bent under his load.
void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.06f, -0.02f};
    ready.HipsTurn = {10, 14, 0};
    ready.Waist = {8, -4, 0};
    ready.Chest = {8, -4, 0};
    // Lifts the face out of the bow: 10 + 8 + 8 - 20 = 6 degrees about x. Carry, with 18 + 8 + 8 -
    // 28, and stab, with 22 + 12 + 8 - 36, also come to 6. A deeper bow needs the head tipped back
    // by as much.
    ready.Head = {-20, -6, 4};
    ready.LeftFoot = {{0.08f, 0, 0.14f}, 10, 0, 10};
    ready.RightFoot = {{0.10f, 0, -0.12f}, 30, 0, 8};
    ready.Right.Reach = {0.26f, -0.20f, 0.30f};
    ready.Right.Aim = {0.20f, 0.72f, 0.66f};
    ready.Right.Knuckles = {0.1f, -0.66f, 0.72f};
    ready.Right.Elbow = 55;
    ready.Left.Reach = {0.20f, -0.24f, 0.36f};
    ready.Left.Slack = 0.7f;
    ready.Left.Elbow = 55;
    moves.Breath = 1.3f;
    BodyPose& casual = moves.Casual;
    // Taken after ready is filled in, so the bent waist and chest carry over without being
    // repeated.
    casual = ready;
    casual.HipsTurn = {8, 0, 0};
    casual.Head = {-16, 0, 0};
    casual.LeftFoot = casual.RightFoot = {{0.05f, 0, 0}, 14, 0, 8};
    casual.Right.Aim = {0.10f, 0.98f, 0.15f};
    casual.Right.Knuckles = {0.1f, -0.15f, 0.98f};
    casual.Left.Reach = {-0.02f, -0.06f, 0.30f};
    BodyPose& carry = moves.Carry;
    carry = ready;
    carry.HipsTurn = {18, 0, 0};
    carry.Head = {-28, 0, 0};
    carry.Left.Reach = {0.16f, -0.32f, 0.18f};
    carry.Left.Slack = 1;
    moves.Pace = 0.42f;
    moves.Step = 0.80f;
    moves.Bounce = 1.3f;
    moves.Swing = 0.6f;
}

// The attack: stabs with the dividers.
Clip Measure(const Body& body, const BodyPose& ready) {
    BodyPose raise = ready, hold, stab, back;
    raise.Hips = {0, -0.04f, -0.14f};
    raise.HipsTurn = {-4, 36, 0};
    raise.Waist = {0, 6, 0};
    raise.Chest = {-6, 14, 0};
    raise.Head = {-8, -48, 0};
    raise.Right.Reach = {0.28f, 0.32f, -0.04f};
    // The dividers already point forward, with z = 0.95 as in stab, so the blow is a thrust and
    // not a swing.
    raise.Right.Aim = {-0.20f, 0.25f, 0.95f};
    raise.Right.Knuckles = {0, -0.95f, 0.25f};
    raise.Right.Elbow = 75;
    raise.Left.Reach = {0.10f, 0.04f, 0.46f};
    hold = raise;
    hold.Hips.z -= 0.02f;
    stab = ready;
    stab.Hips = {0, -0.14f, 0.22f};
    stab.HipsTurn = {22, -16, 0};
    stab.Waist = {12, -8, 0};
    stab.Chest = {8, -12, 0};
    stab.Head = {-36, 32, 0};
    stab.LeftFoot = {{0.10f, 0, 0.36f}, 6, 0, 10};
    stab.RightFoot = {{0.10f, 0, -0.18f}, 30, 34, 8};
    stab.Right.Reach = {0.0f, 0.0f, 0.56f};
    stab.Right.Aim = {0.25f, 0.10f, 0.95f};
    stab.Right.Knuckles = {0, -1, 0.1f};
    stab.Left.Reach = {0.34f, -0.20f, -0.12f};
    // He gives way a little after the blow: the hips by 0.04, and the hand by another 0.05 in its
    // reach.
    back = stab;
    back.Hips.z -= 0.04f;
    back.Right.Reach.z -= 0.05f;
    // Begins and ends in ready. Back fills the time from 0.68 to 0.84, so the stab stays readable
    // before he returns to the stance.
    Keys<BodyPose> keys;
    keys.At(0, ready)
        .At(0.26f, raise)
        .At(0.38f, hold)
        .At(0.55f, stab)
        .At(0.68f, back)
        .At(0.84f, back)
        .At(1.2f, ready);
    Clip clip = body.Make("attack_03", keys);
    // The same time as the stab key, where the reach is longest.
    clip.Strike = 0.55f;
    return clip;
}
}  // namespace

// Inchmile, the mapmaker.
Figure MakeMapmaker() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "mapmaker";
    Build build;
    build.Thigh = 0.32f;
    build.Shin = 0.29f;
    build.Shoulders = 0.25f;
    build.HipWidth = 0.13f;
    build.Hunch = 0.09f;
    build.Head = 1.25f;
    Body body(model, build);
    Dress(body);
    const int weapon = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Dividers());
    // Sits between the two legs, on the weapon's middle line. The points themselves reach 1.16 *
    // cos 12 + 0.20, about 1.33, so this lies a little short of them.
    model.Add("RangeOrigin", weapon, {0, -0.05f, 1.1f});

    Moves moves;
    Stand(moves);
    BodyPose peak = moves.Casual;
    peak.HipsTurn = {0, 0, 0};
    peak.Chest = {-8, 0, 0};
    peak.Head = {-18, 0, 0};
    peak.Right.Reach = {0.26f, 0.38f, 0.12f};
    peak.Left.Reach = {0.34f, 0.34f, 0.12f};
    peak.Left.Slack = 0.8f;
    BodyPose low = moves.Casual;
    low.Hips = {0, -0.08f, 0};
    low.Waist = {18, 0, 0};
    low.Chest = {18, 0, 0};
    low.Head = {10, 0, 0};
    moves.Teach(model, body, peak, low, false);
    model.Clips.push_back(Measure(body, moves.Ready));

    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-1.2f, 1.42f, 2.9f},
                   .At = {0.0f, 1.42f, 0.10f},
                   .View = 25,
                   .Behind = Portrait::Scene::Rays,
                   .Near = Hex(0xD8C88C),
                   .Far = Hex(0x2A2E20)};
    // Takes over the scene and clip of Face, then widens View from 25 to 31 and swaps the two
    // colours. Changes to Face above this line reach the bust as well.
    figure.Bust = figure.Face;
    figure.Bust.View = 31;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}
