/*
 * Builds the slinger: a clothed body, a sling in the right hand, poses, clips and portraits.
 * MakeSlinger sets the measures, makes the Body, and lets Dress hang clothes on its parts, with
 * limbs cut to those measures. Stand fills the ready, casual and carry poses, and must come before
 * the peak and low poses, which are copies of casual. Teach gets these poses, and Whirl adds the
 * attack on top of ready. The sling is one stiff shape, so its swing comes entirely from how the
 * poses aim the hand.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
const Colour Tunic = Hex(0xE8842C), DeepTunic = Hex(0x94482A), Fleece = Hex(0xF4EBD8), Hide = Hex(0x7A4630),
             Skin = Hex(0xE2AA82), Hair = Hex(0x6A3C22), Kerchief = Hex(0xC4382E), Stone = Hex(0xA8B0BC);

// Two cords that run along z from the hand, and the pocket with its stone.
Shape Sling() {
    Shape sling;
    // The cords begin 0.08 behind the hand and spread from 0.006 to 0.050, which brings them to
    // the sides of the pocket. The pocket's centre at z = 0.54 is also where MakeSlinger puts the
    // RangeOrigin.
    sling.AddMirrored(Shape::Bar({{0.006f, 0, -0.08f}, {0.014f, 0, 0.20f}, {0.050f, 0, 0.48f}},
                                 {0.012f, 0.010f, 0.010f}, Fleece * 0.9f, 4));
    sling.Add(Shape::Loft({{{0, -0.050f, 0.54f}, 0.030f, 0.050f, Hide * 0.8f},
                           {{0, -0.030f, 0.54f}, 0.074f, 0.092f, Hide},
                           {{0, 0.005f, 0.54f}, 0.082f, 0.100f, Hide * 1.2f}},
                          7, 25));
    sling.Add(Shape::Ball({0, 0.022f, 0.54f}, {0.064f, 0.056f, 0.068f}, Stone, 7, 5, 10));
    return sling.Moved({0, -0.05f, 0});
}

// The hair is a closed cap that would cover the face. Bend pushes each of its points below y =
// 0.28 that lies in front of z = 0 back to that plane, so hair is left at the back and sides and
// on top.
Shape SlingerHead() {
    Face face;
    face.Skin = Skin;
    face.Eyes = Hex(0x6A4A28);
    face.Brows = Hair;
    face.Brow = 12;
    face.Jaw = 0.92f;
    face.Nose = 1.15f;
    Shape head = Head(face);
    // Wild hair, held by a kerchief.
    head.Add(Shape::Loft({{{0, 0.04f, -0.085f}, 0.080f, 0.050f, Hair * 0.8f},
                          {{0, 0.15f, -0.050f}, 0.146f, 0.115f, Hair * 0.9f},
                          {{0, 0.300f, -0.012f}, 0.152f, 0.158f, Hair},
                          {{0, 0.400f, -0.014f}, 0.126f, 0.138f, Hair * 1.2f},
                          {{0, 0.440f, -0.024f}, 0.03f, 0.03f, Hair * 1.3f}},
                         10, 20)
                 .Bent([](vec3 p) { return p.y < 0.28f ? vec3(p.x, p.y, std::min(p.z, 0.0f)) : p; }));
    for (int i = 0; i < 13; ++i) {
        // A step of 2.4 radians, about 137.5 degrees, scatters the tufts so that they do not line
        // up in rows. The first 5 stand close to the crown and point up; the other 8 sit lower and
        // farther out, and point mostly sideways.
        float turn = 2.4f * float(i), out = i < 5 ? 0.055f : 0.118f, up = i < 5 ? 0.400f : 0.345f;
        vec3 root(std::sin(turn) * out, up, std::cos(turn) * out - 0.02f);
        vec3 away(std::sin(turn) * 0.10f, i < 5 ? 0.12f : 0.045f, std::cos(turn) * 0.10f - 0.03f);
        head.Add(Shape::Cone(root, root + away, 0.052f, Hair * (1 + 0.25f * Chance(3, unsigned(i))), 4, 0));
    }
    // The kerchief is 0.006 to 0.008 wider than the hair under it. It also covers height 0.28,
    // where the hair was cut back from the face.
    head.Add(Band({0, 0.302f, -0.010f}, 0.158f, 0.166f, 0.052f, Kerchief, 11, 0));
    // The tails hang from y = 0, so both turns pivot at the knot: one spreads them apart, the
    // other tips them away from the neck. Only then are they moved to the back of the head.
    for (float side : {-1.0f, 1.0f})
        head.Add(Shape::Plate({{-0.022f, 0}, {0.022f, 0}, {0.045f, -0.15f}, {-0.030f, -0.12f}}, 0.016f,
                              0.004f, Kerchief, Kerchief * 0.8f)
                     .Turned(side * 24, {0, 0, 1})
                     .Turned(20, {1, 0, 0})
                     .Moved({0, 0.305f, -0.175f}));
    return head;
}

void Dress(Body& body) {
    const Build& build = body.Measures();
    body.Dress("Hips", Shape::Loft({{{0, -0.10f, 0}, 0.130f, 0.112f, DeepTunic, 0.2f},
                                    {{0, -0.01f, 0}, 0.174f, 0.142f, DeepTunic, 0.2f},
                                    {{0, 0.08f, 0}, 0.152f, 0.126f, Tunic, 0.2f}},
                                   9));
    body.Dress("Hips", Band({0, 0.050f, 0}, 0.180f, 0.150f, 0.055f, Hide, 9));
    // A bag of stones, filled to the brim.
    Shape bag = Shape::Loft({{{0, -0.12f, 0}, 0.050f, 0.046f, Hide * 0.8f},
                             {{0, -0.06f, 0}, 0.086f, 0.074f, Hide * 1.2f},
                             {{0, 0.02f, 0}, 0.070f, 0.062f, Hide * 1.2f}},
                            7, 25);
    // The centres lie above the bag's top ring at 0.02, so the stones stick out of the opening.
    for (vec3 at : {vec3(-0.024f, 0.030f, 0.016f), vec3(0.030f, 0.034f, 0.010f), vec3(0, 0.040f, -0.020f)})
        bag.Add(Shape::Ball(at, vec3(0.034f), Stone, 5, 4, 0));
    body.Dress("Hips", bag.Turned(-10, {0, 0, 1}).Moved({-0.195f, -0.02f, 0.06f}));
    // The tunic starts 0.02 below the waist's origin, and the next piece 0.07 below the chest's,
    // so the pieces overlap and the cloth stays closed when the body bends.
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.144f, 0.120f, Tunic, 0.2f},
                                     {{0, 0.20f, 0}, 0.156f, 0.128f, Tunic, 0.2f}},
                                    9));
    body.Dress("Chest", Shape::Loft({{{0, -0.07f, 0}, 0.150f, 0.124f, Tunic, 0.2f},
                                     {{0, 0.10f, 0.010f}, 0.188f, 0.152f, Tunic, 0.2f},
                                     {{0, 0.20f, 0}, 0.192f, 0.146f, Tunic, 0.2f},
                                     {{0, 0.29f, 0}, 0.10f, 0.10f, Skin, 0}},
                                    9, 34));
    // A fleece worn open: the tunic shows between its edges.
    Shape fleece = Shape::Loft({{{0, -0.100f, -0.010f}, 0.150f, 0.120f, Fleece * 0.7f, 0.2f},
                                {{0, -0.110f, -0.012f}, 0.200f, 0.158f, Fleece * 0.9f, 0.2f},
                                {{0, 0.060f, -0.006f}, 0.214f, 0.172f, Fleece, 0.2f},
                                {{0, 0.190f, -0.006f}, 0.232f, 0.176f, Fleece, 0.2f},
                                {{0, 0.275f, -0.004f}, 0.190f, 0.150f, Fleece, 0.1f},
                                {{0, 0.325f, 0}, 0.110f, 0.112f, Fleece * 0.85f, 0}},
                               12, 8)
                       .Rough(0.014f, 11);
    body.Dress("Chest", fleece);
    // The fleece has no opening cut into it. This narrower piece of tunic is pushed forward until
    // it stands out in front: at height 0.060 it reaches z = 0.192 and the fleece 0.166. A thicker
    // fleece would swallow it.
    body.Dress("Chest", Shape::Loft({{{0, -0.118f, 0.070f}, 0.112f, 0.086f, Tunic, 0.4f},
                                     {{0, 0.060f, 0.086f}, 0.098f, 0.106f, Tunic, 0.4f},
                                     {{0, 0.190f, 0.080f}, 0.108f, 0.112f, Tunic, 0.4f},
                                     {{0, 0.300f, 0.040f}, 0.084f, 0.092f, Tunic, 0.3f}},
                                    8, 25));

    // Tufts at the hem of the fleece.
    for (int i = 0; i < 10; ++i) {
        // Runs from 0.75 to 5.55 radians, which leaves about 43 degrees free on either side of the
        // front, where the tunic shows. Dividing by 9 lets the last of the 10 tufts reach the end.
        float turn = 0.75f + 4.8f * float(i) / 9;
        vec3 hem(std::sin(turn) * 0.185f, -0.085f, std::cos(turn) * 0.145f);
        // The factor 0 wipes out the height of the hem, so the tip's height is absolute: -0.165
        // for even tufts and -0.185 for odd ones. They hang 0.08 and 0.10 below the hem by turns.
        body.Dress("Chest",
                   Shape::Cone(hem, hem * vec3(1.22f, 0, 1.22f) + vec3(0, -0.165f - 0.02f * float(i % 2), 0),
                               0.050f, Fleece * 0.95f, 4, 0));
    }

    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.066f, 0.052f, Skin, Skin, 7));
    body.DressBoth("UpperArm", Shape::Loft({{{0, -0.13f, 0}, 0.062f, 0.062f, DeepTunic},
                                            {{0, -0.115f, 0}, 0.082f, 0.082f, Tunic},
                                            {{0, 0.01f, 0}, 0.084f, 0.084f, Tunic}},
                                           7, 25));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.052f, 0.042f, Skin, Skin, 6));
    body.DressBoth("ForeArm", Band({0, -0.18f, 0}, 0.058f, 0.058f, 0.12f, Hide, 6, 0));
    body.DressBoth("Hand", Fist(Skin, 0.98f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.096f, 0.068f, DeepTunic, DeepTunic, 7));
    // Legs wrapped in fleece, tied crosswise.
    body.DressBoth("Shin", Shin(build.Shin, Fleece * 0.9f, Fleece, 1.06f));
    // Each strap is tilted about its own centre and then moved down the leg. The upper one tilts
    // one way, the lower two the other.
    for (float y : {-0.09f, -0.21f, -0.32f})
        body.DressBoth("Shin", Band({0, 0, 0}, 0.086f, 0.090f, 0.022f, Hide, 6, 0)
                                   .Turned(y < -0.2f ? 12 : -12, {0, 0, 1})
                                   .Moved({0, y, -0.006f}));
    body.DressBoth("Foot", Boot(Hide, Hair, build.Ankle, 0.96f));
    // Four separate flaps make the skirt, so that each can swing alone. The side ones are
    // narrower, 0.105 against 0.130, and the anchors lie on an ellipse just inside the belt.
    for (float facing : {0.0f, 90.0f, -90.0f, 180.0f}) {
        float turn = glm::radians(facing), wide = std::abs(facing) == 90 ? 0.105f : 0.130f;
        Shape flap =
            Shape::Cloth({{{wide, 0.01f, 0}, {0, 0.01f, 0.014f}, {-wide, 0.01f, 0}},
                          {{wide * 1.30f, -0.22f, 0}, {0, -0.22f, 0.022f}, {-wide * 1.30f, -0.22f, 0}},
                          {{wide * 1.34f, -0.27f, 0}, {0, -0.27f, 0.022f}, {-wide * 1.34f, -0.27f, 0}}},
                         0.022f, [](float, float down) { return down > 0.6f ? Fleece : Tunic; });
        // The facing goes into the name, which gives four different ones: Flap0, Flap90, Flap-90
        // and Flap180.
        body.Skirt("Flap" + std::to_string(int(facing)), facing,
                   {0.162f * std::sin(turn), 0.02f, 0.134f * std::cos(turn)}, flap, 16, 0.10f);
    }
    body.Dress("Head", SlingerHead());
}

void Stand(Moves& moves) {
    // The hips turn 34 to the side, the chest 4 more, and the head -36 back, so the slinger stands
    // side-on and still looks almost straight ahead.
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.09f, 0};
    ready.HipsTurn = {4, 34, 0};
    ready.Waist = {4, 0, 0};
    ready.Chest = {0, 4, 0};
    ready.Head = {-8, -36, 0};
    ready.LeftFoot = {{0.07f, 0, 0.24f}, -4, 0, 8};
    ready.RightFoot = {{0.12f, 0, -0.20f}, 50, 0, 8};
    ready.Right.Reach = {0.30f, -0.02f, -0.08f};  // the sling hangs ready behind the shoulder
    ready.Right.Aim = {0.35f, -0.75f, -0.55f};
    ready.Right.Knuckles = {0.4f, 0.6f, -0.6f};
    ready.Right.Elbow = 75;
    ready.Left.Reach = {0.26f, -0.10f, 0.42f};  // the free hand points at the target
    ready.Left.Slack = 0.7f;
    ready.Left.Elbow = 60;
    moves.Breath = 1.4f;

    // Not a copy of ready, and neither is carry: what they leave unset keeps its value from Moves,
    // and changes to ready do not reach them.
    BodyPose& casual = moves.Casual;
    casual.Hips = {-0.02f, -0.02f, 0};
    casual.HipsTurn = {0, 6, -4};
    casual.Waist = {2, 0, 4};
    casual.Chest = {2, -4, 0};
    casual.Head = {-2, 0, -4};
    casual.RightFoot = {{0.07f, 0, 0.08f}, 20, 0, 8};
    casual.LeftFoot = {{0.04f, 0, -0.02f}, 10, 0, 4};
    casual.Right.Reach = {0.20f, -0.40f, 0.16f};
    casual.Right.Aim = {0.15f, -0.95f, 0.15f};
    casual.Right.Knuckles = {0, -0.15f, -0.95f};
    casual.Left.Reach = {0.07f, -0.34f, 0.05f};
    casual.Left.Aim = {-0.5f, 0, 0.9f};
    casual.Left.Knuckles = {-0.85f, -0.5f, 0};
    casual.Left.Elbow = 78;

    BodyPose& carry = moves.Carry;
    carry.Hips = {0, -0.05f, 0};
    carry.HipsTurn = {18, 0, 0};
    carry.Waist = {6, 0, 0};
    carry.Head = {-22, 0, 0};
    carry.Right.Reach = {0.18f, -0.30f, 0.12f};
    carry.Right.Aim = {0.2f, -0.6f, -0.75f};
    carry.Right.Knuckles = {0, 0.7f, -0.6f};
    carry.Left.Reach = {0.14f, -0.30f, 0.16f};
    carry.Left.Slack = 1;
    moves.Pace = 0.48f;
    moves.Bounce = 1.3f;
}

// The attack: whirls the sling once over the head, and flings the stone as the whole body turns.
Clip Whirl(const Body& body, const BodyPose& ready) {
    // The sling's circle comes from the Aim of the right hand: down and back in ready, forward in
    // round, back again in behind, and forward in loose. Taking one of these poses out breaks the
    // circle.
    BodyPose round = ready, behind = ready, hold, loose, after;
    round.Hips = {0, -0.05f, -0.06f};
    round.HipsTurn = {-2, 44, 0};
    round.Chest = {-8, 8, 0};
    round.Head = {0, -52, 0};
    round.Right.Reach = {0.14f, 0.46f, 0.10f};
    round.Right.Aim = {-0.7f, 0.3f, 0.65f};
    round.Right.Knuckles = {0.5f, 0.1f, 0.8f};
    behind = round;
    behind.Hips = {0, -0.08f, -0.14f};
    behind.Chest = {-12, 16, 0};
    // The chest turns 8 farther than in round, so the head turns back by 8 more: 44 + 16 - 60 = 0,
    // and the eyes stay on the target.
    behind.Head.y = -60;
    behind.Right.Reach = {0.24f, 0.36f, -0.18f};
    behind.Right.Aim = {0.35f, 0.30f, -0.9f};
    behind.Right.Knuckles = {0.1f, 0.95f, 0.3f};
    hold = behind;
    hold.Hips.z -= 0.02f;
    // Starts afresh from ready. Against hold, the hips swing from 44 to -20 and the chest from 16
    // to -14, and this turn carries the throw.
    loose = ready;
    loose.Hips = {0, -0.14f, 0.22f};
    loose.HipsTurn = {14, -20, 0};
    loose.Waist = {8, -8, 0};
    loose.Chest = {6, -14, 0};
    loose.Head = {-24, 34, 0};
    loose.LeftFoot = {{0.08f, 0, 0.42f}, 0, 0, 8};
    loose.RightFoot = {{0.10f, 0, -0.16f}, 34, 40, 6};
    loose.Right.Reach = {0.02f, 0.08f, 0.54f};
    loose.Right.Aim = {0, 0.25f, 1};
    loose.Right.Knuckles = {0, -1, 0.25f};
    // The pointing hand goes back from z = 0.42 to -0.16 while the throwing hand comes forward.
    loose.Left.Reach = {0.34f, -0.20f, -0.16f};
    after = loose;
    after.Right.Reach = {-0.10f, -0.22f, 0.46f};
    after.Right.Aim = {-0.3f, -0.70f, 0.6f};
    after.Right.Knuckles = {0, -0.6f, -0.75f};
    Keys<BodyPose> keys;
    // hold differs from behind by 0.02 in the hips, so the body keeps drifting before the throw.
    // after is given twice, to rest in it from 0.72 to 0.88.
    keys.At(0, ready)
        .At(0.16f, round)
        .At(0.30f, behind)
        .At(0.42f, hold)
        .At(0.58f, loose)
        .At(0.72f, after)
        .At(0.88f, after)
        .At(1.26f, ready);
    Clip clip = body.Make("attack_03", keys);
    // Has to match the time of the loose key, the moment when the sling points forward.
    clip.Strike = 0.58f;
    return clip;
}
}  // namespace

Figure MakeSlinger() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "slinger";
    Build build;
    build.Thigh = 0.40f;
    build.Shin = 0.37f;
    build.Shoulders = 0.225f;
    build.HipWidth = 0.115f;
    build.Head = 1.16f;
    Body body(model, build);
    Dress(body);
    int weapon = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Sling());
    // Lies in the middle of the pocket, whose shape was lowered by the same 0.05. As a child of
    // the weapon it follows the sling round.
    model.Add("RangeOrigin", weapon, {0, -0.05f, 0.54f});

    Moves moves;
    Stand(moves);
    // Both peak and low start from casual, so they keep its feet and hip turn, and low keeps its
    // right arm as well.
    BodyPose peak = moves.Casual;
    peak.Chest = {-10, 0, 0};
    peak.Head = {-14, 0, 0};
    peak.Right.Reach = {0.22f, 0.44f, 0.08f};
    peak.Right.Aim = {0.45f, 0.85f, 0};
    peak.Right.Knuckles = {0, 0, 1};
    peak.Left.Reach = {0.26f, 0.40f, 0.10f};
    peak.Left.Slack = 1;
    BodyPose low = moves.Casual;
    low.Hips = {0, -0.08f, 0};
    low.Waist = {16, 0, 0};
    low.Chest = {16, 0, 0};
    low.Head = {24, 0, 0};
    low.Left.Reach = {0.14f, -0.52f, 0.10f};
    low.Left.Slack = 1;
    moves.Teach(model, body, peak, low, true);
    model.Clips.push_back(Whirl(body, moves.Ready));

    figure.Shades = {Colour(1), Hex(0xFFD6A0), Hex(0xB8D6FF), Hex(0xCCEEB8), Hex(0xF6C2B4)};
    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-0.8f, 1.52f, 2.5f},
                   .At = {0.0f, 1.52f, 0.06f},
                   .View = 19,
                   .Behind = Portrait::Scene::Forest,
                   .Near = Hex(0x8CB858),
                   .Far = Hex(0x1C3026)};
    // The camera stands farther off than for the face and has a wider view, 27 against 19, so more
    // of the body fits in.
    figure.Bust = {.Clip = "win",
                   .Time = 0.58f,
                   .From = {-0.6f, 1.4f, 3.4f},
                   .At = {0.04f, 1.48f, 0.0f},
                   .View = 27,
                   .Behind = Portrait::Scene::Forest,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}
