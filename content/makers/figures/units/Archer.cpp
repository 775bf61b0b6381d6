/*
 * Builds the archer: shapes for body, clothes and bow, the stances, and the clips made from them.
 * MakeArcher sets the measurements, dresses the body, hangs the hair and cape, and then fits the
 * bow before making any clip, because TakeBow installs the hook that lays string and arrow into a
 * pose. The hook is steered by Prop, a part of the pose that is keyed like the rest: 1 puts the
 * string at the fingers, 0 lets it go straight. Stand fills the Moves from which Teach makes the
 * shared clips, and Shoot adds the attack.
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
const Colour Green = Hex(0x857A2C), DeepGreen = Hex(0x4C4822), Hide = Hex(0x8A5A38), DarkHide = Hex(0x523424);
const Colour Linen = Hex(0xE3D3B4), Hair = Hex(0xB4502A);
// These repeat the fifth point of the limb in Bow, 0.20 back and 0.74 along. Move that point and
// the string comes loose unless these follow.
constexpr float TipUp = 0.74f, TipBack = 0.20f;  // where the string is tied

Shape Bow() {
    Colour wood = Hex(0x9A5E34), horn = Hex(0xE6D2A8);
    Shape limb = Shape::Bar({{0, 0, 0},
                             {0, -0.015f, 0.16f},
                             {0, 0.03f, 0.36f},
                             {0, 0.13f, 0.58f},
                             {0, 0.20f, 0.74f},
                             {0, 0.17f, 0.83f}},
                            {0.030f, 0.034f, 0.030f, 0.024f, 0.018f, 0.010f}, wood, 4, 30)
                     .Tinted([=](vec3 p, Colour was) { return std::abs(p.z) > 0.65f ? horn : was; });
    Shape bow = limb;
    // Negating both x and z is a half turn about y, not a mirror image, so the surfaces of the
    // second limb still face outwards.
    bow.Add(limb.Bent([](vec3 p) { return vec3(-p.x, p.y, -p.z); }));
    bow.Add(Shape::Bar({{0, 0, -0.09f}, {0, 0, 0.09f}}, {0.038f, 0.038f}, Green, 6));
    for (float z : {-0.11f, 0.11f})
        bow.Add(Shape::Bar({{0, -0.002f, z - 0.015f}, {0, -0.002f, z + 0.015f}}, {0.044f, 0.044f},
                           palette::Brass, 6));
    // Places the grip within the hand. TakeBow takes the same 0.05 off TipBack, so the two must
    // change together.
    return bow.Moved({0, -0.05f, 0});
}

// An arrow along -y, with its nock at the origin.
Shape Arrow() {
    // The arrow points along -y because the hook in TakeBow turns that direction towards its
    // target. The tip starts at -0.72, inside the shaft's end at -0.74, so no gap shows.
    Shape arrow = Shape::Bar({{0, 0, 0}, {0, -0.74f, 0}}, {0.009f, 0.009f}, Linen, 4);
    arrow.Add(Shape::Cone({0, -0.72f, 0}, {0, -0.84f, 0}, 0.026f, Hex(0xC8D4E0), 4, 0));
    for (float turn : {0.0f, 90.0f})
        arrow.Add(
            Shape::Box({0, -0.07f, 0}, {0.07f, 0.12f, 0.006f}, palette::Ember, 0).Turned(turn, {0, 1, 0}));
    return arrow;
}

Shape Quiver() {
    // The last ring drops from the rim at 0.145 to 0.12 and is narrower and dark, which makes the
    // mouth look hollow.
    Shape quiver = Shape::Loft({{{0, -0.34f, 0}, 0.050f, 0.042f, DarkHide},
                                {{0, -0.30f, 0}, 0.062f, 0.052f, Hide},
                                {{0, 0.10f, 0}, 0.078f, 0.062f, Hide},
                                {{0, 0.105f, 0}, 0.088f, 0.072f, palette::Brass},
                                {{0, 0.145f, 0}, 0.088f, 0.072f, palette::Brass},
                                {{0, 0.12f, 0}, 0.05f, 0.04f, palette::Ink}},
                               7, 25);
    const vec2 places[] = {{-0.035f, 0.01f}, {0.03f, 0.025f}, {0.0f, -0.03f}, {0.042f, -0.02f}};
    // The shafts begin at 0.05, below the dark mouth, so their lower ends stay hidden. Turn and
    // height grow with i, by 50 degrees and 0.01, so that no two look alike.
    for (int i = 0; i < 3; ++i) {
        Shape shaft = Shape::Bar({{0, 0.05f, 0}, {0, 0.24f, 0}}, {0.008f, 0.008f}, Linen, 3);
        shaft.Add(Shape::Plate(
            {{-0.034f, 0.15f}, {0, 0.135f}, {0.034f, 0.15f}, {0.034f, 0.26f}, {0, 0.245f}, {-0.034f, 0.26f}},
            0.010f, 0, i % 2 ? palette::Ember : Linen, palette::Ember * 0.7f));
        quiver.Add(shaft.Turned(i * 50.0f, {0, 1, 0}).Moved({places[i].x, 0.01f * i, places[i].y}));
    }
    return quiver;
}

void DressTrunk(Body& body) {
    body.Dress("Hips", Shape::Loft({{{0, -0.12f, 0}, 0.14f, 0.12f, DarkHide, 0.2f},
                                    {{0, -0.03f, 0}, 0.190f, 0.150f, DarkHide, 0.2f},
                                    {{0, 0.08f, 0}, 0.155f, 0.125f, DeepGreen, 0.2f}},
                                   9));
    // At this height the hips are about 0.165 by 0.132, so the belt stands out some 0.016 all
    // round and does not sink into the cloth.
    body.Dress("Hips", Band({0, 0.05f, 0}, 0.180f, 0.148f, 0.06f, Hide, 9));
    body.Dress("Hips", Shape::Box({0.02f, 0.05f, 0.150f}, {0.075f, 0.065f, 0.03f}, palette::Brass, 0.012f));
    body.Dress(
        "Hips",
        Shape::Box({-0.165f, -0.01f, 0.06f}, {0.07f, 0.11f, 0.10f}, Hide, 0.02f).Turned(-8, {0, 0, 1}));
    // Waist and chest both begin a little below their own joint, at -0.02 and -0.07, so that they
    // overlap and no gap opens when the trunk bends.
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.142f, 0.115f, DeepGreen, 0.2f},
                                     {{0, 0.09f, 0}, 0.132f, 0.110f, Green, 0.2f},
                                     {{0, 0.20f, 0}, 0.150f, 0.120f, Green, 0.2f}},
                                    9));
    Shape chest = Shape::Loft(
        {
            {{0, -0.07f, 0}, 0.140f, 0.115f, Green * 0.9f, 0.2f},
            {{0, 0.07f, 0.018f}, 0.182f, 0.158f, Green, 0.2f},
            {{0, 0.17f, 0.012f}, 0.196f, 0.156f, Green * 1.06f, 0.2f},
            {{0, 0.265f, -0.004f}, 0.150f, 0.115f, Green, 0.1f},
            {{0, 0.315f, -0.006f}, 0.075f, 0.080f, Linen, 0},
        },
        10, 34);
    // A leather cuirass, and the strap of the quiver with its buckle.
    chest.Add(Shape::Loft({{{0, -0.075f, 0.004f}, 0.156f, 0.130f, DarkHide, 0.2f},
                           {{0, -0.045f, 0.006f}, 0.162f, 0.138f, Hide, 0.2f},
                           {{0, 0.085f, 0.020f}, 0.194f, 0.170f, Hide * 1.08f, 0.2f},
                           {{0, 0.115f, 0.018f}, 0.180f, 0.155f, DarkHide, 0.2f}},
                          10, 30));
    chest.Add(Shape::Bar({{-0.165f, -0.02f, 0.105f},
                          {-0.06f, 0.09f, 0.192f},
                          {0.07f, 0.20f, 0.165f},
                          {0.145f, 0.285f, 0.03f},
                          {0.10f, 0.24f, -0.12f}},
                         {0.020f, 0.020f, 0.020f, 0.020f, 0.018f}, DarkHide, 4, 20));
    chest.Add(Shape::Ball({-0.0f, 0.145f, 0.192f}, {0.030f, 0.030f, 0.018f}, palette::Brass, 6, 3));
    body.Dress("Chest", chest);
    body.Dress("Chest", Mantle(0.275f, 0.205f, 0.155f, 0.335f, DeepGreen, Hex(0xE0C65C), 11));
}

void DressLimbs(Body& body) {
    // The limbs take their lengths from the build, so they reach the next joint when the
    // measurements change. The bracer below has fixed heights, from -0.265 to -0.055, and must be
    // moved by hand if the forearm is made much shorter.
    const Build& build = body.Measures();
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.066f, 0.050f, Linen, Linen * 0.85f, 6));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.052f, 0.040f, Linen, Linen * 0.85f, 6));
    body.DressBoth("ForeArm", Shape::Loft({{{0, -0.265f, 0}, 0.050f, 0.050f, DarkHide},
                                           {{0, -0.235f, 0}, 0.056f, 0.056f, Hide},
                                           {{0, -0.08f, 0}, 0.070f, 0.070f, Hide * 1.1f},
                                           {{0, -0.055f, 0}, 0.060f, 0.060f, DarkHide}},
                                          7, 25));
    body.DressBoth("Hand", Fist(DarkHide * 1.2f, 0.98f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.100f, 0.066f, DarkHide * 1.1f, DarkHide, 7));
    body.DressBoth("Shin", Shin(build.Shin, Hide, Hide * 1.15f, 1.06f));
    body.DressBoth("Shin", Band({0, -0.02f, 0.002f}, 0.090f, 0.094f, 0.06f, Hide * 1.2f, 7, 0));
    body.DressBoth("Foot", Boot(Hide, DarkHide * 0.7f, build.Ankle, 0.98f));
    for (float facing : {0.0f, 65.0f, -65.0f, 180.0f}) {
        bool ahead = facing == 0, behind = facing == 180;
        float wide = ahead || behind ? 0.115f : 0.10f, deep = ahead ? 0.30f : behind ? 0.34f : 0.26f;
        // Three rows from belt to hem, widest at the second. In the last row the middle hangs
        // lower than the edges, which gives a point: in front, with deep at 0.30, 0.336 against
        // 0.27.
        Shape flap = Shape::Cloth(
            {{{wide, 0.01f, 0}, {0, 0.01f, 0.012f}, {-wide, 0.01f, 0}},
             {{wide * 1.25f, -deep * 0.6f, 0}, {0, -deep * 0.6f, 0.02f}, {-wide * 1.25f, -deep * 0.6f, 0}},
             {{wide * 0.9f, -deep * 0.9f, 0}, {0, -deep * 1.12f, 0.014f}, {-wide * 0.9f, -deep * 0.9f, 0}}},
            0.02f, [&](float, float down) {
                return down > 0.9f ? Hex(0xE0C65C) : Mix(Green, DeepGreen, down * 0.8f);
            });
        float turn = glm::radians(facing);
        // The hinges lie on an ellipse around the hips, wider than it is deep: at 65 degrees x is
        // 0.152 and z is 0.058. The name includes the angle, so each flap gets its own.
        body.Skirt("Flap" + std::to_string(int(facing)), facing,
                   {0.168f * std::sin(turn), 0.02f, 0.138f * std::cos(turn)}, flap, 14, 0.10f);
    }
}

void DressHead(Body& body) {
    Face face;
    face.Skin = Hex(0xE8B48E);
    face.Eyes = Hex(0x4E8A4A);
    face.Brows = Hair * 0.8f;
    face.Lips = Hex(0xC4605A);
    face.Jaw = 0.86f;
    face.Nose = 0.72f;
    face.Brow = 5;
    // The hood goes over the head, so ears would be hidden or poke through it.
    face.Ears = false;
    Shape head = Head(face);
    head.Add(Hood(Green, 1.0f, 0.05f));
    // Locks of hair frame the face below the hood.
    for (float side : {1.0f, -1.0f})
        head.Add(Shape::Bar({{side * 0.03f, 0.345f, 0.145f},
                             {side * 0.095f, 0.285f, 0.142f},
                             {side * 0.112f, 0.18f, 0.112f},
                             {side * 0.102f, 0.05f, 0.110f}},
                            {0.034f, 0.032f, 0.026f, 0.010f}, Hair, 5, 25));
    head.Add(Shape::Bar({{0.05f, 0.352f, 0.125f}, {-0.03f, 0.325f, 0.160f}, {-0.09f, 0.275f, 0.142f}},
                        {0.03f, 0.034f, 0.012f}, Hair * 1.12f, 5, 25));
    // A feather on the hood.
    head.Add(
        Shape::Plate(
            {{0, 0}, {0.05f, 0.10f}, {0.04f, 0.25f}, {-0.01f, 0.34f}, {-0.045f, 0.22f}, {-0.035f, 0.09f}},
            0.016f, 0.006f, palette::Ember, Hex(0xF6B070))
            .Turned(-65, {0, 1, 0})
            .Turned(-34, {1, 0, 0})
            .Moved({0.158f, 0.28f, -0.02f}));
    body.Dress("Head", head);

    Sway::Hanging lock;
    // The braid hangs in front of the chest, so it may swing 30 degrees forward but just 6 back,
    // where the body is.
    lock.Pitch = {-30, 6};
    lock.Roll = {-16, 16};
    Shape strand = Shape::Loft({{{0, 0.02f, 0}, 0.022f, 0.022f, Hair},
                                {{0, -0.05f, 0.004f}, 0.042f, 0.036f, Hair * 1.12f},
                                {{0, -0.10f, 0}, 0.026f, 0.024f, Hair * 0.8f},
                                {{0, -0.15f, 0.004f}, 0.038f, 0.034f, Hair * 1.12f},
                                {{0, -0.20f, 0}, 0.022f, 0.02f, Hair * 0.8f}},
                               6, 20);
    body.Hang("Braid", "Chest", {-0.115f, 0.285f, 0.155f}, strand, lock);
    // Scaling by 0.7 moves the strand's lower end from -0.20 to -0.14, which is where the tuft
    // below starts; the brass band covers that join.
    Shape tassel = strand.Scaled({0.85f, 0.7f, 0.85f});
    tassel.Add(Band({0, -0.135f, 0}, 0.026f, 0.026f, 0.03f, palette::Brass, 6, 0))
        .Add(Shape::Cone({0, -0.14f, 0}, {0, -0.24f, 0}, 0.030f, Hair, 5));
    lock.Stiffness = 50;
    // Hung after Braid, its parent. Sway::Settle takes hanging parts in the order they were added
    // and reads each parent's place from the poses, so the upper part has to be settled first for
    // the lower one to follow it.
    body.Hang("BraidEnd", "Braid", {0, -0.19f, 0}, tassel, lock);
}

// A short cape in two parts, one hanging from the other.
void HangCape(Body& body) {
    Sway::Hanging cape;
    // The lower limit is above 0, so the cape is kept leaning away from the back and does not
    // swing through it.
    cape.Pitch = {2, 70};
    cape.Roll = {-12, 12};
    cape.Stiffness = 45;
    auto cloth = [&](float top, float bottom, float length, Colour from, Colour to, bool hem) {
        return Shape::Cloth(
            {{{-top, 0, 0.03f}, {-top * 0.4f, 0, -0.01f}, {top * 0.4f, 0, -0.01f}, {top, 0, 0.03f}},
             {{-bottom, -length * 0.8f, 0.03f},
              {-bottom * 0.4f, -length * 0.8f, -0.02f},
              {bottom * 0.4f, -length * 0.8f, -0.02f},
              {bottom, -length * 0.8f, 0.03f}},
             {{-bottom, -length, 0.03f},
              {-bottom * 0.4f, -length * 1.03f, -0.02f},
              {bottom * 0.4f, -length * 1.03f, -0.02f},
              {bottom, -length, 0.03f}}},
            0.018f,
            [=](float, float down) { return hem && down > 0.9f ? Hex(0xE0C65C) : Mix(from, to, down); });
    };
    body.Hang("Cape", "Chest", {0, 0.22f, -0.175f},
              cloth(0.17f, 0.21f, 0.34f, Green * 0.95f, DeepGreen, false), cape);
    // Starts 0.02 above the end of the upper part, which is 0.34 long, so the cloth overlaps where
    // it bends. The upper part ends in the colour with which this one begins, which hides the
    // seam.
    body.Hang("CapeEnd", "Cape", {0, -0.32f, -0.004f},
              cloth(0.205f, 0.26f, 0.32f, DeepGreen, DeepGreen * 0.85f, true), cape);
}

// The string follows the fingers, and the arrow lies on it for as long as the bow is drawn.
void TakeBow(Model& model, Body& body) {
    int bow = model.Add("Weapon", body.Part("HandLeft"), {0, 0, 0}, Bow());
    // One unit long and along -y, so that the part's Size.y is simply the length of that half of
    // the string.
    Shape string = Shape::Bar({{0, 0, 0}, {0, -1, 0}}, {0.006f, 0.006f}, Linen, 3);
    int strings[] = {model.Add("StringUp", bow, {0, TipBack - 0.05f, TipUp}, string),
                     model.Add("StringDown", bow, {0, TipBack - 0.05f, -TipUp}, string)};
    int arrow = model.Add("Arrow", bow, {0, 0, 0}, Arrow());
    model.Add("RangeOrigin", bow, {0, -0.2f, 0});
    int right = body.Part("HandRight");
    // The hook keeps a reference to the model. That holds because the model belongs to the figure,
    // which MakeArcher declares before the body and which therefore outlives it.
    body.Finish = [&model, bow, strings, arrow, right](Pose& pose, const BodyPose& from) {
        std::vector<glm::mat4> places = model.Places(pose);
        // Takes a point in the right hand out to the model's space and then into the bow's, since
        // string and arrow are children of the bow.
        vec3 fingers =
            vec3(glm::inverse(places[size_t(bow)]) * places[size_t(right)] * glm::vec4(0, -0.09f, 0.02f, 1));
        // With Prop at 0 the nock is in line with both tips and each half is 0.74 long. With Prop
        // at 1 and fingers 0.45 straight behind that point, each half becomes about 0.87. In
        // between, the string follows the blend.
        vec3 nock = glm::mix(vec3(0, TipBack - 0.05f, 0), fingers, glm::clamp(from.Prop, 0.0f, 1.0f));
        auto lay = [&](int part, vec3 start, vec3 end) {
            Placement& p = pose[size_t(part)];
            p.At = start;
            // Start and end must differ, since a line without length has no direction to turn to.
            p.Turn = glm::rotation(vec3(0, -1, 0), glm::normalize(end - start));
            return glm::length(end - start);
        };
        for (int i : {0, 1})
            pose[size_t(strings[i])].Size.y =
                lay(strings[i], vec3(0, TipBack - 0.05f, i ? -TipUp : TipUp), nock);
        // Just the direction towards a point beside the grip is used. The returned length is
        // dropped, because an arrow, unlike a string, must not stretch.
        lay(arrow, nock, vec3(0.03f, -0.06f, 0.05f));
        // A tiny size hides the arrow while its matrix can still be inverted, which a size of 0
        // would prevent.
        pose[size_t(arrow)].Size = vec3(from.Prop > 0.05f ? 1 : 0.001f);
    };
}

void Stand(Moves& moves) {
    // Hips, waist and chest turn 44 + 4 + 6 = 54 degrees to the side, and the head turns 48 back,
    // so the archer stands side-on but looks almost straight ahead.
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.055f, 0};
    ready.HipsTurn = {3, 44, 0};
    ready.Waist = {2, 4, 0};
    ready.Chest = {0, 6, 0};
    ready.Head = {-4, -48, 0};
    ready.LeftFoot = {{0.04f, 0, 0.22f}, -6, 0, 6};
    ready.RightFoot = {{0.10f, 0, -0.20f}, 58, 0, 4};
    // The bow hand points at the foe, which is to the side, since the chest is turned away.
    ready.Left.Reach = {0.36f, -0.22f, 0.26f};
    ready.Left.Aim = {0.35f, 0.92f, 0.10f};
    ready.Left.Knuckles = {0.80f, -0.35f, 0.50f};
    ready.Left.Elbow = 60;
    ready.Right.Reach = {-0.26f, -0.24f, 0.30f};
    ready.Right.Aim = {-0.2f, 0.9f, 0.2f};
    ready.Right.Knuckles = {-0.9f, -0.1f, 0.4f};
    ready.Right.Elbow = 85;
    // Keeps an arrow on the string and the string at the fingers throughout the clips that are
    // built on Ready.
    ready.Prop = 1;

    BodyPose& casual = moves.Casual;
    casual.Hips = {-0.03f, -0.015f, 0};
    casual.HipsTurn = {0, 8, -4};
    casual.Waist = {0, 0, 4};
    casual.Chest = {-4, -4, 2};
    casual.Head = {0, -4, -3};
    casual.RightFoot = {{0.07f, 0, 0.10f}, 22, 0, 10};
    casual.LeftFoot = {{0.02f, 0, -0.02f}, 8, 0, 4};
    casual.Right.Reach = {0.06f, -0.36f, 0.06f};  // on the hip
    casual.Right.Aim = {-0.5f, 0, 0.9f};
    casual.Right.Knuckles = {-0.85f, -0.5f, 0};
    casual.Right.Elbow = 78;
    casual.Left.Reach = {0.14f, -0.46f, 0.20f};
    casual.Left.Aim = {0.14f, 0.95f, 0.22f};
    casual.Left.Knuckles = {0.3f, -0.3f, 0.9f};

    // The feet are left out because Moves::Run sets them in each frame. The head tilts 18 back
    // against a lean of 15 + 6, so the eyes stay on the way ahead. The shorter Pace also raises
    // the run's Stride, from about 4.25 to 4.57 for a leg scale of 1.
    BodyPose& carry = moves.Carry;
    carry.Hips = {0, -0.03f, 0};
    carry.HipsTurn = {15, 0, 0};
    carry.Waist = {6, 0, 0};
    carry.Head = {-18, 0, 0};
    carry.Right.Reach = {0.12f, -0.32f, 0.16f};
    carry.Right.Slack = 1;
    carry.Left.Reach = {0.18f, -0.38f, 0.08f};
    carry.Left.Aim = {0.15f, 0.55f, 0.82f};
    carry.Left.Knuckles = {0.5f, -0.75f, 0.4f};
    moves.Bounce = 1.15f;
    moves.Pace = 0.52f;
}

void Teach(Model& model, const Body& body, const Moves& moves) {
    const BodyPose& casual = moves.Casual;
    // Both poses start as copies of the stance at ease, so whatever is not set here, such as the
    // right hand's direction in peak, stays as it is there.
    BodyPose peak = casual;
    peak.Hips = {0, 0.02f, 0.02f};
    peak.HipsTurn = {-4, -10, 0};
    peak.Chest = {-8, -8, -4};
    peak.Head = {-14, 10, 4};
    peak.Left.Reach = {0.16f, 0.50f, 0.12f};
    peak.Left.Aim = {0.5f, 0.85f, 0.0f};
    peak.Left.Knuckles = {0.3f, 0.1f, 0.95f};
    peak.Right.Reach = {0.05f, -0.32f, 0.06f};
    peak.RightFoot = {{0.10f, 0, -0.04f}, 20, 0, 8};
    peak.LeftFoot = {{0.08f, 0, 0.08f}, 10, 0, 6};

    BodyPose low = casual;
    low.Hips = {0, -0.04f, -0.02f};
    low.HipsTurn = {6, 10, 0};
    low.Waist = {12, 0, 0};
    low.Chest = {14, 4, 0};
    low.Head = {30, 14, 6};
    low.Left.Reach = {0.10f, -0.52f, 0.14f};
    low.Left.Aim = {0.2f, 0.7f, 0.7f};
    low.Right.Reach = {-0.16f, -0.06f, 0.28f};  // a hand before the bowed face
    low.Right.Aim = {-0.8f, 0.3f, 0.3f};
    low.Right.Knuckles = {-0.4f, 0.8f, -0.3f};

    // False chooses the fall to the knees and onto the face, and with it the matching way to stand
    // up.
    moves.Teach(model, body, peak, low, false);
}

// Draws the bow, aims, looses, and takes the next arrow from the quiver.
Clip Shoot(const Body& body, const BodyPose& ready) {
    BodyPose nock = ready, draw = ready, aim, loose, after;
    nock.Hips += vec3(0, -0.02f, -0.02f);
    nock.Right.Reach = {-0.32f, -0.12f, 0.34f};
    draw.Hips = {0, -0.05f, -0.05f};
    draw.HipsTurn = {0, 52, 0};
    draw.Waist = {-2, 6, 0};
    draw.Chest = {-4, 10, -3};
    draw.Head = {0, -66, 3};
    draw.LeftFoot = {{0.04f, 0, 0.26f}, -6, 0, 6};
    draw.RightFoot = {{0.10f, 0, -0.24f}, 62, 0, 4};
    draw.Left.Reach = {0.52f, 0.02f, 0.16f};
    draw.Left.Aim = {0.05f, 1, 0.05f};
    draw.Left.Knuckles = {0.95f, 0, 0.32f};
    draw.Left.Elbow = 50;
    draw.Right.Reach = {-0.12f, 0.03f, 0.20f};
    draw.Right.Aim = {-0.05f, 1, 0.05f};
    draw.Right.Knuckles = {-0.96f, 0, 0.2f};
    draw.Right.Elbow = 100;
    // From draw to aim the pose barely changes for 0.26 s, which reads as holding the aim without
    // freezing. loose and after are copied from here in turn, so feet and hips stay put through
    // the shot.
    aim = draw;
    aim.Chest.x -= 1;
    aim.Right.Reach.x += 0.02f;
    loose = aim;
    loose.Prop = 0;
    loose.Right.Reach = {0.16f, 0.05f, 0.08f};
    loose.Right.Knuckles = {-0.6f, 0.5f, 0.4f};
    loose.Left.Reach += vec3(0.02f, -0.01f, 0);
    loose.Left.Aim = {0.35f, 0.94f, 0};
    after = loose;
    after.Left.Aim = {0.6f, 0.8f, 0};
    after.Left.Reach.y -= 0.05f;
    after.Right.Reach = {0.22f, -0.10f, 0.02f};
    BodyPose fetch = ready;
    fetch.Prop = 0;
    fetch.Right.Reach = {0.02f, 0.20f, -0.12f};
    fetch.Right.Aim = {-0.2f, 0.3f, -0.9f};
    fetch.Right.Knuckles = {0, 0.9f, -0.3f};
    fetch.Chest.y += 6;
    // Prop stays at 1 up to aim, falls to 0 within 0.04 s at loose, and remains 0 while the hand
    // goes to the quiver and back. The arrow on the bow is hidden for that time, so none lies
    // there while the next is fetched.
    Keys<BodyPose> attack;
    attack.At(0, ready)
        .At(0.10f, nock)
        .At(0.32f, draw)
        .At(0.58f, aim)
        .At(0.62f, loose)
        .At(0.78f, after)
        .At(1.05f, fetch);
    // The same stance without an arrow. The hand is back at the string before Prop rises, so the
    // new arrow appears at the fingers within the 0.04 s to the next key.
    BodyPose set = ready;
    set.Prop = 0;
    attack.At(1.30f, set).At(1.34f, ready).At(1.4f, ready);
    Clip shot = body.Make("attack_03", attack);
    // Halfway between aim at 0.58 and loose at 0.62. Prop has a slope of 0 at both keys, so it is
    // exactly 0.5 here: the string is on its way forward. Shifting those keys means shifting this
    // too.
    shot.Strike = 0.60f;
    return shot;
}
}  // namespace

Figure MakeArcher() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "archer";
    // Filled in before the body is made from it; the limbs are later cut to the body's measures.
    Build build;
    build.Shoulders = 0.225f;
    build.HipWidth = 0.115f;
    build.UpperArm = 0.295f;
    Body body(model, build);

    DressTrunk(body);
    DressLimbs(body);
    DressHead(body);
    HangCape(body);
    int quiver = model.Add("Quiver", body.Part("Chest"), {0.06f, 0.12f, -0.235f}, Quiver());
    model.Parts[size_t(quiver)].Rest.Turn = Turns({-6, 0, -26});

    // Has to come before Teach and Shoot, so that the bow's parts and the hook exist when the
    // clips are made.
    TakeBow(model, body);
    Moves moves;
    Stand(moves);
    Teach(model, body, moves);
    model.Clips.push_back(Shoot(body, moves.Ready));

    figure.Rival = Hex(0xFF9C6C);
    // At time 0 this clip is at its first key, the stance at ease.
    figure.Face = {.Clip = "idle_boring",
                   .Time = 0,
                   .From = {0.95f, 1.66f, 2.3f},
                   .At = {0.0f, 1.62f, 0.04f},
                   .View = 16,
                   .Behind = Portrait::Scene::Forest,
                   .Near = palette::Leaf,
                   .Far = Hex(0x18302A)};
    // The clip is named as in Shoot. At 0.45 s it lies between draw and aim, so the portrait shows
    // the bow fully drawn; Brisk later scales this time along with the attack.
    figure.Bust = {.Clip = "attack_03",
                   .Time = 0.45f,
                   .From = {-1.6f, 1.6f, 2.9f},
                   .At = {0.0f, 1.5f, 0.1f},
                   .View = 26,
                   .Behind = Portrait::Scene::Forest,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}
