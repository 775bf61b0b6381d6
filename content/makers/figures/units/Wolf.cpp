/*
 * Builds a complete wolf figure in code: faceted solids for the body, a hanging tail and the clips
 * that move them. One model is created, a beast rig is laid over it, and the dressing steps then
 * fix shapes to the rig's parts by name. A single standing pose is made next and handed to the
 * clip builders, which copy it and change what they need, so an edit to it shifts many movements
 * at once. In the part shapes x runs across the body, y up and z towards the muzzle. Portrait
 * settings come last and refer to clips by name.
 */
#include "figures/rig/Beast.h"
#include "figures/rig/Bones.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec2;
using glm::vec3;
using namespace tailor;

namespace {
const Colour Coat = Hex(0x5A6472), Back = Hex(0x333A47), Light = Hex(0xB9BFC4), Fang = Hex(0xF2EBD8),
             Eye = Hex(0xFFB43A);

// Colours fur dark above and light below.
Shape Furred(const Shape& shape, float low, float high) {
    // The tint each point already has is ignored, so the Coat given in the rings is overwritten
    // here. With the hips' range of -0.18 to 0.16, a point at -0.18 is Light, one at -0.044 has
    // share 0.136 / 0.34 = 0.4 and is pure Coat, and one at 0.16 is Back.
    return shape
        .Tinted([=](vec3 p, Colour) {
            // The clamp keeps points outside the range at the end colours. The range must not be
            // empty, because its height is the divisor.
            float share = glm::clamp((p.y - low) / (high - low), 0.0f, 1.0f);
            return share < 0.4f ? Mix(Light, Coat, share / 0.4f) : Mix(Coat, Back, (share - 0.4f) / 0.6f);
        })
        .Faceted(0.07f, 9);
}

Shape Tuft(vec3 from, vec3 to, float width, Colour tint) { return Shape::Cone(from, to, width, tint, 4, 0); }

// A loft along z. Width and Depth of a ring are half its width and half its height.
Shape Along(const std::vector<Shape::Ring>& rings, int sides, float crease) {
    // Loft stacks rings along y, so each centre is laid over first and the finished solid is
    // turned back. A ring at (0, 0.02, -0.24) becomes (0, -0.24, -0.02), and the 90 degree turn
    // about x returns it to (0, 0.02, -0.24). Without the sign change the body would come out
    // upside down.
    std::vector<Shape::Ring> upright;
    for (Shape::Ring r : rings) {
        std::swap(r.At.y, r.At.z);
        r.At.z = -r.At.z;
        upright.push_back(r);
    }
    return Shape::Loft(upright, sides, crease).Turned(90, {1, 0, 0});
}

void DressTrunk(Beast& beast) {
    beast.Dress("Hips", Furred(Along({{{0, 0.02f, -0.24f}, 0.09f, 0.10f, Coat},
                                      {{0, 0.00f, -0.14f}, 0.160f, 0.175f, Coat},
                                      {{0, -0.02f, 0.04f}, 0.175f, 0.190f, Coat},
                                      {{0, 0.00f, 0.24f}, 0.160f, 0.175f, Coat},
                                      {{0, 0.01f, 0.40f}, 0.150f, 0.170f, Coat}},
                                     10, 30),
                               -0.18f, 0.16f));
    beast.Dress("Chest", Furred(Along({{{0, 0.00f, -0.08f}, 0.150f, 0.175f, Coat},
                                       {{0, -0.01f, 0.10f}, 0.190f, 0.220f, Coat},
                                       {{0, -0.02f, 0.30f}, 0.215f, 0.255f, Coat},
                                       {{0, 0.02f, 0.46f}, 0.170f, 0.210f, Coat},
                                       {{0, 0.06f, 0.54f}, 0.08f, 0.10f, Coat}},
                                      10, 30),
                                -0.24f, 0.22f));
    beast.Dress("Neck", Furred(Shape::Loft({{{0, -0.30f, -0.17f}, 0.10f, 0.12f, Coat, 0, 30},
                                            {{0, -0.17f, -0.10f}, 0.170f, 0.200f, Coat, 0, 36},
                                            {{0, 0.02f, -0.01f}, 0.165f, 0.190f, Coat, 0, 36},
                                            {{0, 0.17f, 0.10f}, 0.135f, 0.150f, Coat, 0, 30},
                                            {{0, 0.28f, 0.19f}, 0.105f, 0.115f, Coat, 0, 30}},
                                           9, 30),
                               -0.26f, 0.22f));
    // The mane: rows of tufts from the brow to the shoulders.
    for (int i = 0; i < 5; ++i) {
        // The divisor is a float on purpose: whole-number division would give 0 for the first four
        // rows. The rows fan out as they go back, so the outer tufts move from 0.07 to 0.105 off
        // the middle line.
        float t = i / 4.0f;
        for (float x : {-0.07f, 0.0f, 0.07f}) {
            vec3 at = glm::mix(vec3(0, 0.30f, 0.06f), vec3(0, 0.04f, -0.20f), t) +
                      vec3(x * (1 + t * 0.5f), -std::abs(x) * 0.35f, 0);
            // The root starts 0.05 below the row's point, which sinks the open end of the tuft
            // into the neck. The tip lies 0.20 further back, and lower in later rows. Outer tufts
            // are a quarter brighter than the middle one, so the rows stay readable.
            beast.Dress("Neck", Tuft(at - vec3(0, 0.05f, 0), at + vec3(x * 0.7f, -0.035f - 0.03f * t, -0.20f),
                                     0.062f, Back * (1 + 0.25f * (x == 0 ? 0 : 1))));
        }
    }
    // Four tufts carry the mane on along the spine. Their roots step back by 0.13 and their tips
    // by 0.14, so the lean grows from 0.18 to 0.21 while the tips drop from 0.27 to 0.21.
    for (int i = 0; i < 4; ++i)
        beast.Dress("Chest", Tuft({0, 0.16f, 0.28f - 0.13f * i}, {0, 0.27f - 0.02f * i, 0.10f - 0.14f * i},
                                  0.062f, Back));
    // The pale bib under the throat. The middle tip comes forward to 0.54, while the outer two end
    // at 0.46, straight below their roots.
    for (float x : {-0.08f, 0.0f, 0.08f})
        beast.Dress("Chest", Tuft({x, 0.00f, 0.46f}, {x * 1.2f, -0.20f, 0.54f - std::abs(x)}, 0.07f, Light));
    // The rusty collar of a broken chain.
    beast.Dress("Neck", Shape::Loft({{{0, 0.085f, 0.035f}, 0.150f, 0.168f, Hex(0x5A3A30), 0, 34},
                                     {{0, 0.095f, 0.042f}, 0.166f, 0.185f, Hex(0x8A4A36), 0, 34},
                                     {{0, 0.135f, 0.070f}, 0.160f, 0.178f, Hex(0x8A4A36), 0, 34},
                                     {{0, 0.145f, 0.077f}, 0.14f, 0.155f, Hex(0x5A3A30), 0, 34}},
                                    9, 20));
}

// The skull is coloured as fur before anything is added to it, so the nose, ears, eyes and teeth
// keep the tints they are given. The jaw is dressed as a part of its own, which lets a pose open
// it.
void DressHead(Beast& beast) {
    Shape skull = Along({{{0, 0.02f, -0.09f}, 0.09f, 0.08f, Coat},
                         {{0, 0.03f, 0.00f}, 0.128f, 0.112f, Coat},
                         {{0, 0.025f, 0.085f}, 0.108f, 0.092f, Coat},
                         {{0, 0.000f, 0.145f}, 0.066f, 0.060f, Coat},
                         {{0, -0.006f, 0.270f}, 0.044f, 0.044f, Coat},
                         {{0, -0.006f, 0.305f}, 0.026f, 0.030f, Coat}},
                        10, 30);
    Shape head = Furred(skull, -0.05f, 0.14f);
    head.Add(Shape::Box({0, 0.018f, 0.305f}, {0.056f, 0.040f, 0.036f}, palette::Ink, 0.01f));
    // The ear is drawn with its base on y = 0 and turned there, so it pivots at its root. The move
    // has to come last, or the turns would swing the ear around the middle of the head.
    head.AddMirrored(Shape::Plate({{-0.058f, 0}, {0.052f, 0}, {0.018f, 0.185f}}, 0.040f, 0.012f, Back, Coat)
                         .Turned(-24, {0, 1, 0})
                         .Turned(-14, {1, 0, 0})
                         .Turned(-12, {0, 0, 1})
                         .Moved({0.078f, 0.100f, -0.025f}));
    // Fur on the cheeks.
    for (int i = 0; i < 2; ++i)
        head.AddMirrored(Tuft({0.085f, 0.01f - 0.045f * i, 0.02f},
                              {0.180f - 0.03f * i, -0.035f - 0.07f * i, -0.075f}, 0.052f, i ? Light : Coat));
    Shape brow =
        Shape::Box({0.062f, 0.088f, 0.112f}, {0.070f, 0.026f, 0.060f}, Back, 0).Turned(-14, {0, 0, 1});
    head.AddMirrored(brow);
    Shape eye = Disc(0.046f, 0.026f, 0.012f, Eye, 6).Glowing();
    // The pupil is added after Glowing, so the glow is applied to the iris alone. The shift of
    // 0.005 brings it out in front of the iris instead of leaving it buried.
    eye.Add(Disc(0.010f, 0.024f, 0.010f, palette::Ink, 4).Moved({0, 0, 0.005f}));
    head.AddMirrored(eye.Turned(38, {0, 1, 0}).Turned(14, {0, 0, 1}).Moved({0.069f, 0.060f, 0.135f}));
    // The comparison counts as 1 or 0 and shortens the rear teeth. At z = 0.20 the tip is at
    // -0.055, only 0.02 below the root; at z = 0.275 it is at -0.085, which makes the front pair
    // the long fangs.
    for (float x : {-0.030f, 0.030f})
        for (float z : {0.20f, 0.275f})
            head.Add(Shape::Cone({x, -0.035f, z}, {x, -0.085f + 0.03f * (z < 0.25f), z + 0.005f}, 0.013f,
                                 Fang, 4, 0));
    beast.Dress("Head", head);
    Shape jaw = Along({{{0, -0.02f, -0.05f}, 0.070f, 0.040f, Light},
                       {{0, -0.028f, 0.07f}, 0.056f, 0.030f, Light},
                       {{0, -0.024f, 0.215f}, 0.032f, 0.018f, Light}},
                      7, 30);
    // The tongue and lower fangs are added to the jaw's shape, so they swing with it when it
    // opens.
    jaw.Add(Shape::Box({0, -0.004f, 0.09f}, {0.055f, 0.012f, 0.20f}, palette::Rose * 0.8f, 0));
    for (float x : {-0.024f, 0.024f})
        jaw.Add(Shape::Cone({x, -0.012f, 0.19f}, {x, 0.036f, 0.20f}, 0.011f, Fang, 4, 0));
    beast.Dress("Jaw", jaw);
}

// Limb lengths come from the same build the rig was made with, so the solids end where the joints
// are; pass a different one and they drift apart. Upper and lower pieces share a radius at the
// joint, 0.066 in front and 0.078 behind.
void DressLegs(Beast& beast, const Beast::Build& build) {
    Colour leg = Coat * 0.92f;
    beast.DressBoth("UpperFront", Limb(build.FrontUpper, 0.120f, 0.066f, Coat, leg, 7));
    beast.DressBoth("LowerFront", Limb(build.FrontLower, 0.066f, 0.046f, leg, Light, 6));
    beast.DressBoth("LowerFront", Tuft({0, 0.0f, -0.04f}, {0, -0.04f, -0.15f}, 0.045f, Coat));
    beast.DressBoth("UpperHind",
                    Limb(build.HindUpper, 0.150f, 0.078f, Coat, leg, 7).Scaled({0.86f, 1, 1.15f}));
    beast.DressBoth("LowerHind", Limb(build.HindLower, 0.078f, 0.042f, leg, leg, 6));
    // Makes a foot whose sole lies rise below the joint. A positive back shifts the foot along +z,
    // the way the muzzle points, so the hind toes stand 0.10 ahead of their joint while the front
    // ones stay under theirs.
    auto paw = [&](float rise, float back) {
        Shape foot =
            Shape::Bar({{0, 0, 0}, {0, -rise + 0.05f, back}}, {0.044f, 0.042f}, Mix(leg, Light, 0.5f), 6);
        foot.Add(Shape::Loft({{{0, -rise + 0.085f, back + 0.01f}, 0.045f, 0.05f, Light},
                              {{0, -rise + 0.05f, back + 0.045f}, 0.066f, 0.092f, Light, 0.4f, 8},
                              {{0, -rise, back + 0.045f}, 0.066f, 0.096f, Light * 0.8f, 0.4f}},
                             7, 40));
        // Claw tips stop 0.008 above the sole, so they do not dig into the ground, and reach back
        // + 0.170, past the pad's front edge at back + 0.141.
        for (float x : {-0.036f, 0.0f, 0.036f})
            foot.Add(Shape::Cone({x, -rise + 0.03f, back + 0.125f}, {x, -rise + 0.008f, back + 0.170f},
                                 0.014f, palette::Ink * 1.6f, 4, 0));
        return foot;
    };
    beast.DressBoth("PawFront", paw(build.FrontPaw, 0));
    beast.DressBoth("PawHind", paw(build.HindPaw, 0.10f));
}

// The tail is two hanging pieces, and the first must exist before the second can name it as its
// parent. The end piece starts 0.03 above its joint at -0.24, while the first reaches down to
// -0.26, so they overlap by 0.05 and no gap opens when the tail bends.
void HangTail(Beast& beast) {
    Sway::Hanging tail;
    tail.Stiffness = 55;
    tail.Damping = 7;
    tail.Weight = 0.25f;
    tail.Pitch = {-50, 40};
    tail.Flutter = 3;
    beast.Hang("Tail", "Hips", {0, 0.07f, -0.20f},
               Shape::Loft({{{0, 0.05f, 0}, 0.05f, 0.05f, Back},
                            {{0, -0.10f, 0}, 0.078f, 0.078f, Coat},
                            {{0, -0.26f, 0}, 0.098f, 0.092f, Back}},
                           7, 25),
               tail, 46);
    // The end piece uses the same settings with a later phase and twice the flutter, so the tip
    // moves more loosely than the root and not in step with it.
    tail.Phase = 0.25f;
    tail.Flutter = 6;
    beast.Hang("TailEnd", "Tail", {0, -0.24f, 0},
               Shape::Loft({{{0, 0.03f, 0}, 0.092f, 0.088f, Back},
                            {{0, -0.12f, 0}, 0.096f, 0.088f, Coat},
                            {{0, -0.30f, 0}, 0.010f, 0.010f, Light}},
                           7, 25),
               tail, 14);
}

BeastPose Stand() {
    BeastPose ready;
    ready.Hips = {0, -0.04f, 0};
    ready.HipsTurn = {3, 0, 0};
    ready.Chest = {2, 0, 0};
    // Neck and head turns nearly cancel, 30 against -28, which pushes the neck forward but keeps
    // the muzzle about level. Poses that change one of them usually have to change the other.
    ready.Neck = {30, 0, 0};
    ready.Head = {-28, 0, 0};
    ready.Jaw = 10;
    ready.Tail = 8;
    // Paws 0 and 1 are the front pair, 2 and 3 the hind pair. The uneven z offsets stagger the
    // feet so the wolf does not stand square.
    ready.Paws[0].At = {0.03f, 0, 0.06f};
    ready.Paws[1].At = {0.03f, 0, -0.05f};
    ready.Paws[2].At = {0.03f, 0, -0.10f};
    ready.Paws[3].At = {0.03f, 0, 0.04f};
    return ready;
}

Clip Idle(const Beast& beast, const BeastPose& ready) {
    return beast.Make("idle", 2.0f, true, [&](float time) {
        // Time is scaled so that t gains exactly 1 over the clip. Every Wave argument below is t
        // plus a constant, so the last frame meets the first; a factor on t that is not whole
        // would make the loop jump. The constants keep the parts from moving in step.
        float t = time / 2.0f;
        BeastPose p = ready;
        p.Hips += vec3(0.01f * Wave(t), 0.010f * Wave(t + 0.2f), 0.012f * Wave(t));
        p.Chest.x += 1.6f * Wave(t);
        p.Neck += vec3(3 * Wave(t + 0.1f), 5 * Wave(t), 0);
        p.Head += vec3(-3 * Wave(t + 0.05f), 4 * Wave(t + 0.1f), 3 * Wave(t));
        p.Jaw += 4 * Wave(t + 0.3f);
        return p;
    });
}

Clip Run(const Beast& beast, const BeastPose& ready) {
    constexpr float pace = 0.50f;
    Clip run = beast.Make("run", pace, true, [&](float time) {
        float t = time / pace;
        BeastPose p = ready;
        p.Neck = {34, 0, 0};
        p.Head = {-30, 0, 0};
        p.Tail = 26;
        // A gallop: the hind legs push almost together, the back arches and stretches.
        auto stride = [&](float phase, float reach) {
            // Taking off the floor wraps the phase into 0 to 1, so a paw with offset 0.58 is
            // handled correctly when t + 0.58 passes 1.
            float s = phase - std::floor(phase);
            BeastPose::Paw paw;
            // For the first 0.32 of the cycle the paw is on the ground and slides back at an even
            // speed, from half the reach in front to half behind. At s = 0.16, g is 0.5, so z is 0
            // and the heel is at 5.5 degrees.
            if (s < 0.32f) {
                float g = s / 0.32f;
                paw.At = {-0.02f, 0, reach * (0.5f - g)};
                paw.Heel = glm::mix(-6.0f, 40.0f, g * g);
            } else {
                // The rest of the cycle swings the paw forward through the air. It starts with z
                // at -0.5 of the reach and heel 40 and ends at +0.5 and -6, the values the ground
                // phase ends and begins with, so neither join jumps. The power of 0.8 puts the
                // highest point early, near g = 0.42.
                float g = (s - 0.32f) / 0.68f, e = g * g * (3 - 2 * g);
                paw.At = {-0.02f, 0.30f * std::sin(3.14159f * std::pow(g, 0.8f)), reach * (-0.5f + e)};
                paw.Heel = glm::mix(40.0f, -6.0f, e) + 50 * std::sin(3.14159f * g);
            }
            return paw;
        };
        // A paw lands when its phase reaches a whole number. With a cycle of 0.50 seconds that
        // gives paw 0 at 0, paw 3 at 0.21, paw 2 at 0.27 and paw 1 at 0.44.
        p.Paws[0] = stride(t + 0.00f, 0.95f);
        p.Paws[1] = stride(t + 0.12f, 0.95f);
        p.Paws[2] = stride(t + 0.46f, 1.0f);
        p.Paws[3] = stride(t + 0.58f, 1.0f);
        p.Hips += vec3(0, 0.02f + 0.06f * Wave(t + 0.55f), 0.03f * Wave(t));
        // Hips and chest use the same phase with opposite signs, which bends the back instead of
        // tipping the whole body.
        p.HipsTurn.x = 4 + 11 * Wave(t + 0.30f);
        p.Chest.x = -15 * Wave(t + 0.30f);
        p.Neck.x += 9 * Wave(t + 0.45f);
        p.Head.x -= 8 * Wave(t + 0.40f);
        return p;
    });
    // This is how fast a planted front paw moves back: 0.95 of reach in 0.16 seconds, about 5.94
    // per second. The 0.95 and 0.32 repeat numbers used above, so change them together or the feet
    // will slide.
    run.Stride = 0.95f / (0.32f * pace);
    return run;
}

void TeachPain(Model& model, const Beast& beast, const BeastPose& ready) {
    BeastPose struck = ready, recoil;
    struck.Hips += vec3(0, -0.06f, -0.14f);
    struck.HipsTurn = {-5, 6, 4};
    struck.Chest = {-6, 12, 6};
    struck.Neck = {-6, 22, 10};
    struck.Head = {10, 20, 12};
    struck.Jaw = 32;
    // The recoil keeps the struck body and throws the neck and head to the other side, so the blow
    // reads as a whip and not as a single push.
    recoil = struck;
    recoil.Neck.y = -8;
    recoil.Head = {-14, -10, -6};
    Keys<BeastPose> hit;
    model.Clips.push_back(beast.Make(
        "hit", hit.At(0, ready).At(0.08f, struck).At(0.18f, struck).At(0.32f, recoil).At(0.54f, ready)));

    // Starting from struck, the rear keeps its twisted chest, neck and head, while sink and side
    // start from ready and drop that twist.
    BeastPose rear = struck, sink, side, rest;
    rear.Hips = {0, 0.06f, -0.18f};
    rear.HipsTurn = {-24, 10, 0};
    rear.Jaw = 40;
    rear.Paws[0] = {{0.04f, 0.34f, 0.10f}, 40};
    rear.Paws[1] = {{0.04f, 0.22f, 0.04f}, 40};
    sink = ready;
    sink.Hips = {0.02f, -0.36f, 0};
    sink.HipsTurn = {6, 0, -18};
    sink.Neck = {40, 10, 0};
    sink.Head = {-4, 10, 14};
    sink.Paws[0].At = {0.14f, 0, 0.22f};
    sink.Paws[1].At = {0.10f, 0, 0.18f};
    side = ready;  // rolls on its right side
    side.Hips = {0.10f, -0.64f, 0};
    side.HipsTurn = {0, 8, -82};
    side.Chest = {0, 0, -4};
    side.Neck = {34, 0, -6};
    side.Head = {-6, 4, -4};
    side.Jaw = 18;
    side.Tail = -10;
    // Lying down, paws 0 and 2 rest near the ground at 0.04 and paws 1 and 3 are held above them
    // at 0.22. Paw 3, for example, gets (0.50, 0.22, -0.14) with heel 50.
    for (int i = 0; i < 4; ++i)
        side.Paws[i] = {{i % 2 ? 0.50f : -0.72f, i % 2 ? 0.22f : 0.04f, i < 2 ? 0.16f : -0.14f},
                        i < 2 ? 40.0f : 50.0f};
    rest = side;
    rest.Neck.x = 44;
    rest.Paws[1].At.y = rest.Paws[3].At.y = 0.12f;
    // The bounce sits between two side keys, so the body lands, lifts by 0.04 and falls back. The
    // repeated rest key then holds the corpse still for the last 0.3 seconds.
    BeastPose bounce = side;
    bounce.Hips.y += 0.04f;
    bounce.Neck.x -= 12;
    Keys<BeastPose> death;
    death.At(0, ready)
        .At(0.16f, rear)
        .At(0.48f, sink)
        .At(0.78f, side)
        .At(0.88f, bounce)
        .At(1.0f, side)
        .At(1.4f, rest)
        .At(1.7f, rest);
    model.Clips.push_back(beast.Make("death_1", death));
}

void TeachMoods(Model& model, const Beast& beast, const BeastPose& ready) {
    BeastPose calm = ready, sniff, look;
    calm.Hips.y = -0.01f;
    calm.Neck = {8, 0, 0};
    calm.Head = {-6, 0, 0};
    calm.Jaw = 4;
    calm.Tail = -6;
    sniff = calm;
    sniff.Hips = {0, -0.05f, 0.04f};
    sniff.HipsTurn.x = 6;
    sniff.Neck = {72, 12, 0};
    sniff.Head = {-22, 8, 0};
    look = calm;
    look.Neck = {-4, -32, 0};
    look.Head = {4, -24, 10};
    // The clip repeats, so its first and last keys are both calm; if one of them changes, the loop
    // jumps.
    Keys<BeastPose> boring(true);
    BeastPose sniff2 = sniff;
    sniff2.Neck.y = -16;
    sniff2.Head.x -= 5;
    boring.At(0, calm)
        .At(0.9f, sniff)
        .At(1.4f, sniff2)
        .At(1.9f, sniff)
        .At(2.7f, look)
        .At(3.6f, look)
        .At(4.4f, calm);
    model.Clips.push_back(beast.Make("idle_boring", boring, true));

    BeastPose howl = calm, breath = calm;
    breath.Neck = {40, 0, 0};
    breath.Hips.y = -0.08f;
    howl.Hips = {0, -0.10f, -0.06f};
    howl.HipsTurn = {-10, 0, 0};
    howl.Chest = {-8, 0, 0};
    howl.Neck = {-34, 0, 0};
    howl.Head = {-44, 0, 0};
    howl.Jaw = 30;
    howl.Tail = -20;
    // Switching between howl and tremble every 0.3 seconds makes the long howl quiver. The clip
    // settles in calm and not in ready.
    BeastPose tremble = howl;
    tremble.Head += vec3(4, 6, 0);
    tremble.Jaw = 22;
    Keys<BeastPose> win;
    win.At(0, ready)
        .At(0.30f, breath)
        .At(0.70f, howl)
        .At(1.0f, tremble)
        .At(1.3f, howl)
        .At(1.6f, tremble)
        .At(1.9f, howl)
        .At(2.5f, calm);
    model.Clips.push_back(beast.Make("win", win));

    BeastPose cower = ready;
    cower.Hips = {0, -0.30f, -0.10f};
    cower.HipsTurn = {-2, 0, 0};
    cower.Neck = {58, 14, 0};
    cower.Head = {-10, 10, 8};
    cower.Jaw = 2;
    cower.Tail = -64;
    cower.Paws[0].At.z = cower.Paws[1].At.z = 0.16f;
    BeastPose shiver = cower;
    shiver.Neck.y = 6;
    shiver.Hips.y -= 0.015f;
    Keys<BeastPose> lose;
    lose.At(0, ready).At(0.7f, cower).At(1.1f, shiver).At(1.5f, cower).At(1.9f, shiver).At(2.4f, cower);
    model.Clips.push_back(beast.Make("lose", lose));
}

// Gathers on its haunches, flies at the throat, shakes and lets go.
Clip Pounce(const Beast& beast, const BeastPose& ready) {
    // The hips go back and down before they shoot forward by 0.70, from -0.26 to 0.44. The hold
    // sinks only 0.02 further, so the pause before the leap is not frozen.
    BeastPose gather = ready, hold, bite, shake, back;
    gather.Hips = {0, -0.26f, -0.26f};
    gather.HipsTurn = {5, 0, 0};
    gather.Neck = {48, 0, 0};
    gather.Head = {-46, 0, 0};
    gather.Jaw = 16;
    gather.Tail = 30;
    hold = gather;
    hold.Hips += vec3(0, -0.02f, -0.02f);
    bite = ready;
    bite.Hips = {0, 0.20f, 0.44f};
    bite.HipsTurn = {-20, 0, 0};
    bite.Chest = {-6, 0, 0};
    bite.Neck = {44, 0, 0};
    bite.Head = {-22, 0, 0};
    bite.Jaw = 44;
    bite.Paws[0] = {{0.02f, 0.56f, 0.72f}, 30};
    bite.Paws[1] = {{0.02f, 0.44f, 0.62f}, 30};
    bite.Paws[2] = {{0.03f, 0, 0.02f}, 40};
    bite.Paws[3] = {{0.03f, 0, 0.12f}, 40};
    shake = bite;
    shake.Jaw = 4;
    shake.Neck = {40, 22, 8};
    shake.Head = {-12, 14, 16};
    shake.Hips = {0, 0.08f, 0.40f};
    shake.Paws[0] = {{0.04f, 0.10f, 0.52f}, 10};
    shake.Paws[1] = {{0.04f, 0.04f, 0.44f}, 10};
    back = ready;
    back.Hips = {0, -0.06f, 0.10f};
    for (BeastPose::Paw& p : back.Paws) p.At.y = 0.06f;
    Keys<BeastPose> attack;
    attack.At(0, ready).At(0.20f, gather).At(0.32f, hold).At(0.52f, bite).At(0.62f, shake);
    // The pose is changed and used again, so the neck swings from 22 to -20 between 0.62 and 0.74.
    // This needs the first key to hold its own copy; the order of these lines matters.
    shake.Neck.y = -20;
    shake.Head.y = -14;
    attack.At(0.74f, shake).At(0.94f, back).At(1.14f, ready);
    Clip strike = beast.Make("attack_03", attack);
    // The moment of the strike is the time of the bite key, so the two must be moved together.
    strike.Strike = 0.52f;
    return strike;
}
}  // namespace

Figure MakeWolf() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "wolf";
    Beast::Build build;
    Beast beast(model, build);

    DressTrunk(beast);
    DressHead(beast);
    DressLegs(beast, build);
    HangTail(beast);
    // The point sits 0.3 ahead of the head's joint, at the tip of the muzzle, and follows the head
    // through the clips.
    model.Add("RangeOrigin", model.Find("Head"), {0, 0, 0.3f});

    const BeastPose ready = Stand();
    model.Clips.push_back(Idle(beast, ready));
    model.Clips.push_back(Run(beast, ready));
    TeachPain(model, beast, ready);
    TeachMoods(model, beast, ready);
    model.Clips.push_back(Pounce(beast, ready));

    figure.Shades = {Colour(1), Hex(0xFFD4AC), Hex(0xB0C2E6), Hex(0xCCEEB8), Hex(0xF6C2B4)};
    figure.Face = {.Clip = "idle",
                   .Time = 0.5f,
                   .From = {-1.5f, 1.25f, 2.9f},
                   .At = {0.02f, 1.02f, 0.85f},
                   .View = 19,
                   .Behind = Portrait::Scene::Moon,
                   .Near = palette::Mist,
                   .Far = Hex(0x16202E)};
    // At 0.3 seconds the attack is between gather at 0.20 and hold at 0.32, so the picture shows
    // the wolf crouched to leap. Retiming the attack changes this picture too.
    figure.Bust = {.Clip = "attack_03",
                   .Time = 0.3f,
                   .From = {-2.2f, 1.3f, 3.2f},
                   .At = {0.0f, 0.80f, 0.35f},
                   .View = 26,
                   .Behind = Portrait::Scene::Moon,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}
