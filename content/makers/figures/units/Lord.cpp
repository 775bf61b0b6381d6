/*
 * Builds the lord's figure: body shapes, weapon, poses, one attack clip and two portrait settings.
 * MakeLord sets the measures, makes a Body over the figure's Model and hands it to Dress, which
 * fills the parts with shapes. Stand then fills a Moves with base poses, and the peak, low and
 * attack poses are copies of these with some fields changed. The order matters: shapes and parts
 * come first, then poses, then clips, because clips are made for the parts the model has by then.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
const Colour Soot = Hex(0x34303C), Night = Hex(0x1E1C26), Blood = Hex(0xA01C34), Vellum = Hex(0xF4EAD4),
             Skin = Hex(0xF0DCCC), Hair = Hex(0xF8F4EC);

// A scraper for parchment, as long as a staff.
Shape Scraper() {
    Shape staff = Shape::Bar({{0, 0, -0.95f}, {0, 0, 0.78f}}, {0.020f, 0.026f}, Night, 6, 30);
    for (float z : {-0.30f, 0.30f, 0.74f})
        staff.Add(
            Shape::Bar({{0, 0, z - 0.025f}, {0, 0, z + 0.025f}}, {0.036f, 0.036f}, palette::Brass, 6, 20));
    staff.Add(Shape::Ball({0, 0, -0.97f}, vec3(0.042f), palette::Brass, 6, 4, 0));
    // The crescent's outline is one closed loop of 14 points. The outer arc runs from -12 to -12 +
    // 25.5 * 8 = 192 degrees on a circle of radius 0.40, and the inner arc returns on a flatter
    // ellipse. In the middle they lie at 0.86 + 0.40 = 1.26 and 0.90 + 0.13 = 1.03, so the blade
    // is 0.23 deep there.
    std::vector<glm::vec2> moon;
    for (int i = 0; i <= 8; ++i) {
        const float turn = glm::radians(-12.0f + 25.5f * float(i));
        moon.emplace_back(std::cos(turn) * 0.40f, 0.86f + std::sin(turn) * 0.40f);
    }
    // Counts down, from 172 to 8 degrees, so that the points go on from where the outer arc ended.
    // Counting up would make the outline cross itself.
    for (int i = 4; i >= 0; --i) {
        const float turn = glm::radians(8.0f + 41.0f * float(i));
        moon.emplace_back(std::cos(turn) * 0.25f, 0.90f + std::sin(turn) * 0.13f);
    }
    // The plate is drawn in x and y. The first turn lays its height along the shaft, and the
    // second swings its width from x to y. The final shift of -0.05 is the one RangeOrigin gets in
    // MakeLord.
    return staff
        .Add(Shape::Plate(moon, 0.040f, 0.020f, Hex(0xA4B0C0), Colour(1))
                 .Turned(90, {1, 0, 0})
                 .Turned(90, {0, 0, 1}))
        .Moved({0, -0.05f, 0});
}

// The long hair is bent after lofting: below y = 0.33 its z is capped at -0.01. The ring at y =
// 0.20 would otherwise reach -0.04 + 0.125 = 0.085 and cover the face. Above that height the hair
// keeps its shape and closes over the skull.
Shape LordHead() {
    Face face;
    face.Skin = Skin;
    face.Eyes = Hex(0xB02840);
    face.Brows = Hex(0xA8A0A4);
    face.Lips = Hex(0x9A5058);
    face.Jaw = 0.78f;
    face.Nose = 1.25f;
    face.Brow = 18;
    // The usual ears are left out because the mirrored pair of long plates below takes their
    // place.
    face.Ears = false;
    Shape head = Head(face);
    head.AddMirrored(
        Shape::Plate({{0, -0.045f}, {0.10f, 0.0f}, {0.270f, 0.150f}, {0.085f, 0.080f}, {0, 0.050f}}, 0.032f,
                     0.010f, Skin, Skin * 0.85f)
            .Turned(28, {0, 1, 0})
            .Moved({0.125f, 0.205f, -0.01f}));
    // Long, straight hair.
    head.Add(Shape::Loft({{{0, -0.30f, -0.120f}, 0.135f, 0.050f, Hair * 0.8f},
                          {{0, -0.02f, -0.085f}, 0.140f, 0.085f, Hair * 0.88f},
                          {{0, 0.20f, -0.040f}, 0.148f, 0.125f, Hair * 0.95f},
                          {{0, 0.345f, -0.020f}, 0.146f, 0.155f, Hair},
                          {{0, 0.425f, -0.022f}, 0.075f, 0.085f, Hair}},
                         10, 20)
                 .Bent([](vec3 p) { return p.y < 0.33f ? vec3(p.x, p.y, std::min(p.z, -0.01f)) : p; }));
    // A crown of seven feathers.
    head.Add(Band({0, 0.345f, -0.012f}, 0.166f, 0.176f, 0.060f, palette::Brass, 10, 0));
    // Side runs from -3 to 3, with the tallest feather in the middle. For i = 6, side = 3 gives
    // 102 degrees around the crown, a height of 0.56 - 0.135 = 0.425 and an outward lean of 39
    // degrees. Tinting comes before turning and moving, because its test on y counts from the
    // feather's own foot.
    for (int i = 0; i < 7; ++i) {
        const float side = float(i - 3), turn = glm::radians(side * 34);
        const float tall = 0.56f - 0.045f * std::abs(side);
        head.Add(Shape::Plate({{-0.012f, 0},
                               {0.012f, 0},
                               {0.062f, tall * 0.42f},
                               {0.055f, tall * 0.74f},
                               {0, tall},
                               {-0.040f, tall * 0.78f},
                               {-0.052f, tall * 0.40f}},
                              0.022f, 0.012f, Vellum, Colour(1))
                     .Tinted([=](vec3 p, Colour was) { return p.y < 0.02f ? Blood : was; })
                     .Turned(-side * 13, {0, 0, 1})
                     .Moved({std::sin(turn) * 0.150f, 0.350f, std::cos(turn) * 0.155f - 0.03f}));
    }
    head.Add(Disc(0.055f, 0.070f, 0.03f, Blood * 1.4f, 6).Moved({0, 0.345f, 0.166f}).Glowing());
    return head;
}

// Limb lengths come from Measures() and so follow the Build in MakeLord. The rings of hips, waist
// and chest are fixed numbers and have to be altered by hand if the trunk's measures change.
void Dress(Body& body) {
    const Build& build = body.Measures();
    body.Dress("Hips", Shape::Loft({{{0, -0.12f, 0}, 0.13f, 0.11f, Night, 0.1f},
                                    {{0, -0.02f, 0}, 0.175f, 0.145f, Soot, 0.1f},
                                    {{0, 0.08f, 0}, 0.150f, 0.125f, Soot, 0.1f}},
                                   9));
    body.Dress("Hips", Band({0, 0.055f, 0}, 0.186f, 0.156f, 0.075f, Blood, 9));
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.138f, 0.115f, Soot, 0.1f},
                                     {{0, 0.22f, 0}, 0.155f, 0.125f, Soot, 0.1f}},
                                    9));
    Shape chest = Shape::Loft({{{0, -0.07f, 0}, 0.148f, 0.120f, Soot, 0.1f},
                               {{0, 0.10f, 0.008f}, 0.190f, 0.150f, Soot, 0.2f},
                               {{0, 0.20f, 0}, 0.200f, 0.145f, Soot, 0.2f},
                               {{0, 0.30f, 0}, 0.110f, 0.105f, Night, 0}},
                              9, 34);
    // Both straps are fitted to this copy of the bare chest. Given chest itself, the second strap
    // would be fitted to a shape that already contains the first.
    const Shape cloth = chest;
    for (float side : {1.0f, -1.0f})
        chest.Add(Strap(cloth, {side * 0.03f, -0.06f}, {side * 0.10f, 0.25f}, 0.024f, Vellum));
    // A high collar.
    chest.AddMirrored(
        Shape::Plate({{0, 0}, {0.20f, 0.04f}, {0.31f, 0.40f}, {0.37f, 0.78f}, {0.20f, 0.62f}, {0.02f, 0.46f}},
                     0.034f, 0.026f, Blood, Vellum)
            .Turned(-38, {0, 1, 0})
            .Moved({0.035f, 0.18f, -0.190f}));
    body.Dress("Chest", chest);
    body.DressBoth("UpperArm", Shape::Loft({{{0.02f, -0.06f, 0}, 0.112f, 0.112f, Vellum},
                                            {{0.02f, -0.03f, 0}, 0.120f, 0.120f, Vellum},
                                            {{0.04f, 0.08f, 0}, 0.095f, 0.105f, Soot * 1.2f},
                                            {{0.10f, 0.19f, 0}, 0.004f, 0.010f, Soot * 1.3f}},
                                           8, 20));
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.070f, 0.060f, Soot, Soot, 7));
    body.DressBoth("ForeArm", Sleeve(build.ForeArm, 0.060f, 0.135f, Soot, Vellum));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.028f, 0.030f, Blood, Blood, 5));
    body.DressBoth("Hand", Fist(Skin, 0.95f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.085f, 0.062f, Night, Night, 5));
    body.DressBoth("Shin", Limb(build.Shin, 0.060f, 0.05f, Night, Night, 5));
    body.DressBoth("Foot", Boot(Blood, Night, build.Ankle, 0.95f));
    Gown gown;
    gown.Width = 0.18f;
    gown.Length = 0.98f;
    gown.Hem = 0.42f;
    gown.Tint = Soot;
    gown.Front = Blood;
    gown.Low = Night;
    gown.Trim = Vellum;
    Wear(body, gown);
    body.Dress("Head", LordHead());
}

// Stands upright and stiff.
void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.02f, 0};
    ready.HipsTurn = {-2, 16, 0};
    ready.Waist = {-2, -4, 0};
    ready.Chest = {-3, -4, 0};
    // Makes up for the turns below it: 16 - 4 - 4 - 8 = 0 about y, so he looks straight ahead with
    // his hips turned.
    ready.Head = {6, -8, 0};
    ready.LeftFoot = {{0.04f, 0, 0.12f}, 6, 0, 6};
    ready.RightFoot = {{0.05f, 0, -0.10f}, 24, 0, 4};
    ready.Right.Reach = {0.26f, -0.20f, 0.22f};
    ready.Right.Aim = {0.10f, 0.98f, 0.12f};
    ready.Right.Knuckles = {0.25f, -0.1f, 0.95f};
    ready.Right.Elbow = 55;
    ready.Left.Reach = {0.20f, -0.14f, 0.40f};  // holds out a hand
    ready.Left.Aim = {-0.4f, 0.2f, 0.9f};
    ready.Left.Knuckles = {0, 0.95f, -0.2f};
    ready.Left.Elbow = 45;
    moves.Breath = 0.7f;
    BodyPose& casual = moves.Casual;
    // Copied once ready is complete, so fields not set below, such as the grip of the right hand,
    // stay the same.
    casual = ready;
    casual.HipsTurn = {-2, 0, 0};
    casual.Head = {8, 0, 0};
    casual.LeftFoot = casual.RightFoot = {{0.03f, 0, 0}, 10, 0, 4};
    casual.Left.Reach = {-0.04f, -0.30f, -0.16f};
    BodyPose& carry = moves.Carry;
    carry = ready;
    carry.HipsTurn = {8, 0, 0};
    carry.Head = {-8, 0, 0};
    carry.Left.Reach = {0.14f, -0.36f, 0.10f};
    carry.Left.Slack = 1;
    moves.Step = 0.74f;
    moves.Bounce = 0.5f;
    moves.Swing = 0.4f;
}

// The attack: lifts the crescent blade, and scrapes from one side to the other.
Clip Scrape(const Body& body, const BodyPose& ready) {
    BodyPose lift = ready, hold, cut, through;
    lift.Hips = {0, 0, -0.10f};
    lift.HipsTurn = {-6, 42, 0};
    lift.Chest = {-8, 16, 0};
    lift.Head = {4, -54, 0};
    lift.Right.Reach = {0.34f, 0.24f, -0.06f};
    lift.Right.Aim = {0.40f, 0.70f, -0.58f};
    lift.Right.Knuckles = {0.1f, 0.6f, 0.8f};
    lift.Left.Reach = {0.02f, 0.04f, 0.48f};
    hold = lift;
    hold.Chest.y += 3;
    cut = ready;
    cut.Hips = {0, -0.12f, 0.20f};
    cut.HipsTurn = {12, -14, 0};
    cut.Waist = {6, -8, 0};
    cut.Chest = {6, -14, 0};
    cut.Head = {-14, 30, 0};
    cut.LeftFoot = {{0.06f, 0, 0.36f}, 2, 0, 6};
    cut.RightFoot = {{0.08f, 0, -0.18f}, 30, 34, 4};
    cut.Right.Reach = {0.04f, -0.06f, 0.56f};
    cut.Right.Aim = {0.20f, 0.10f, 0.97f};
    cut.Right.Knuckles = {-0.9f, -0.3f, 0.2f};
    cut.Left.Reach = {0.38f, -0.10f, -0.14f};
    // Keeps the bow and the feet of cut and carries the turn on. Hips, waist and chest add up to
    // 42 - 4 + 16 = 54 degrees in lift, -36 in cut and -40 - 8 - 28 = -76 here, while the head
    // turns the other way to keep looking forward.
    through = cut;
    through.HipsTurn.y = -40;
    through.Chest.y = -28;
    through.Head.y = 62;
    through.Right.Reach = {-0.20f, -0.14f, 0.48f};
    through.Right.Aim = {-0.45f, 0, 0.9f};
    // Ready stands at both ends, so the clip starts and finishes in the stance. Through comes
    // twice, at 0.76 and 0.94, which holds the pose for 0.18 before he straightens up.
    Keys<BodyPose> keys;
    keys.At(0, ready)
        .At(0.30f, lift)
        .At(0.44f, hold)
        .At(0.62f, cut)
        .At(0.76f, through)
        .At(0.94f, through)
        .At(1.36f, ready);
    Clip clip = body.Make("attack_03", keys);
    // Has to equal the key time of cut; if that key moves, this number moves with it.
    clip.Strike = 0.62f;
    return clip;
}
}  // namespace

// Lord Fairhand, in black and red, with a crown of feathers.
Figure MakeLord() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "lord";
    Build build;
    build.Thigh = 0.53f;
    build.Shin = 0.50f;
    build.Waist = 0.20f;
    build.Shoulders = 0.245f;
    build.HipWidth = 0.11f;
    build.UpperArm = 0.34f;
    build.ForeArm = 0.32f;
    build.Head = 1.04f;
    Body body(model, build);
    Dress(body);
    const int weapon = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Scraper());
    model.Add("RangeOrigin", weapon, {0, -0.05f, 0.95f});

    // Raised before the clips are made, so whatever they take from the rest position is already
    // the new one.
    model.Parts[size_t(body.Part("Speech"))].Rest.At.y += 0.30f;  // above his crown

    Moves moves;
    Stand(moves);
    BodyPose peak = moves.Casual;
    peak.Chest = {-10, 0, 0};
    peak.Right.Reach = {0.30f, 0.40f, 0.08f};
    peak.Right.Aim = {0.2f, 0.98f, 0};
    peak.Left.Reach = {0.42f, 0.24f, 0.10f};
    peak.Left.Slack = 0.6f;
    BodyPose low = moves.Casual;
    low.Hips = {0, -0.06f, 0};
    low.Waist = {14, 0, 0};
    low.Chest = {18, 0, 0};
    low.Head = {22, 0, 0};
    low.Left.Reach = {-0.12f, -0.04f, 0.36f};
    moves.Teach(model, body, peak, low, false);
    model.Clips.push_back(Scrape(body, moves.Ready));

    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-0.9f, 1.80f, 3.0f},
                   .At = {0.0f, 2.02f, 0.04f},
                   .View = 23,
                   .Behind = Portrait::Scene::Arches,
                   .Near = Hex(0xE08078),
                   .Far = Hex(0x241420)};
    // Copied first and altered after, so clip, time and scene stay shared with Face. The wider
    // View, 30 against 23, takes in more of the body.
    figure.Bust = figure.Face;
    figure.Bust.At.y = 1.92f;
    figure.Bust.View = 30;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}
