/*
 * Makes three figures from one dressed body. Ruffian builds the clothes, the poses and the clips,
 * and leaves an empty weapon part in the right hand. The public functions each call it for a fresh
 * figure, then look parts up by name to put in a head or a weapon, recolour the cloth and adjust
 * the portraits. The part names and the two coat colours thus tie the shared body to its variants:
 * a change to either in the shared code reaches all three.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
// Coat and DeepCoat are also the keys by which two of the figures have their clothes dyed. Cloth
// that should change with the figure has to be made from these two, and the rest from other
// colours.
const Colour Coat = Hex(0xC8362E), DeepCoat = Hex(0x7E2228), Linen = Hex(0xF0E0C0), Felt = Hex(0x3E2A2C),
             Hide = Hex(0x8A5230), Hair = Hex(0x2E2020);

Shape Cutlass() {
    Shape blade = Shape::Plate({{-0.040f, 0.07f},
                                {0.040f, 0.07f},
                                {0.062f, 0.30f},
                                {0.095f, 0.52f},
                                {0.070f, 0.72f},
                                {-0.030f, 0.84f},
                                {0.000f, 0.66f},
                                {-0.005f, 0.45f},
                                {-0.030f, 0.26f}},
                               0.028f, 0.018f, Hex(0x93A0AE), Hex(0xEEF4FA));
    blade.Add(Shape::Bar({{0, -0.11f, 0}, {0, 0.07f, 0}}, {0.022f, 0.024f}, palette::DarkLeather, 5));
    // A guard that bends back over the knuckles.
    blade.Add(Shape::Bar({{-0.06f, 0.065f, 0}, {0.07f, 0.06f, 0}, {0.10f, -0.03f, 0}, {0.03f, -0.115f, 0}},
                         {0.020f, 0.026f, 0.020f, 0.020f}, palette::Brass, 4, 30));
    // The outline is drawn upright and then laid along the z axis, so the tip ends up at 0.84 in
    // front of the hand. The shift of -0.05 sets the grip into the fist; the axe and the origin of
    // the range use the same height.
    return blade.Turned(90, {0, 1, 0}).Turned(90, {1, 0, 0}).Moved({0, -0.05f, 0});
}

// A broad hat, turned up at one side, with a large feather.
Shape Hat() {
    Shape hat = Shape::Loft({{{0, 0.290f, -0.005f}, 0.150f, 0.160f, Felt * 0.6f},
                             {{0, 0.286f, -0.005f}, 0.325f, 0.315f, Felt * 0.8f},
                             {{0, 0.306f, -0.005f}, 0.330f, 0.320f, palette::Brass},
                             {{0, 0.318f, -0.005f}, 0.315f, 0.305f, Felt},
                             {{0, 0.330f, -0.010f}, 0.168f, 0.176f, Felt * 1.1f},
                             {{0, 0.455f, -0.020f}, 0.142f, 0.150f, Felt * 1.3f},
                             {{0, 0.480f, -0.022f}, 0.090f, 0.095f, Felt * 1.4f}},
                            11, 30)
                    .Bent([](vec3 p) {
                        // Only the brim bends, since points above 0.325 belong to the crown and
                        // are returned as they are. The lift grows with the distance beyond 0.17
                        // from the middle: at x = 0.33 it is 0.216, but at x = -0.33 only 0.04,
                        // which gives the one side that is turned up.
                        float away = std::max(std::abs(p.x) - 0.17f, 0.0f);
                        if (p.y > 0.325f) return p;
                        return p + vec3(0, away * (p.x > 0 ? 1.35f : 0.25f), 0);
                    });
    hat.Add(Band({0, 0.350f, -0.012f}, 0.172f, 0.180f, 0.050f, Coat, 11, 0));
    hat.Add(Shape::Plate(
                {{0, 0}, {0.07f, 0.10f}, {0.08f, 0.27f}, {0.02f, 0.42f}, {-0.05f, 0.28f}, {-0.04f, 0.10f}},
                0.020f, 0.010f, Linen, Colour(1))
                .Turned(80, {0, 1, 0})
                .Turned(-48, {1, 0, 0})
                .Moved({0.165f, 0.345f, 0.02f}));
    return hat;
}

// Face details are laid over a plain head. The hair starts as a closed shell around the skull, and
// its points are pushed back to z = 0.02 at most, otherwise its front would cover the face.
Shape BanditHead() {
    Face face;
    face.Skin = Hex(0xCC8A62);
    face.Brows = Hair;
    face.Brow = 18;
    face.Jaw = 1.12f;
    face.Nose = 1.3f;
    Shape head = Head(face);
    const Shape skin = head;
    // Black hair, a moustache that points upwards, and a patch over one eye.
    head.Add(Shape::Loft({{{0, 0.05f, -0.075f}, 0.100f, 0.075f, Hair * 0.8f},
                          {{0, 0.16f, -0.045f}, 0.146f, 0.120f, Hair},
                          {{0, 0.30f, -0.025f}, 0.148f, 0.140f, Hair * 1.3f}},
                         9, 25)
                 .Bent([](vec3 p) { return vec3(p.x, p.y, std::min(p.z, 0.02f)); }));
    // The bar starts at x = 0.002, so the two mirrored halves meet under the nose.
    head.AddMirrored(
        Shape::Bar({{0.002f, 0.138f, 0.168f}, {0.055f, 0.118f, 0.160f}, {0.112f, 0.155f, 0.138f}},
                   {0.018f, 0.020f, 0.004f}, Hair, 5, 20));
    head.Add(Shape::Cone({0, 0.085f, 0.130f}, {0, 0.0f, 0.150f}, 0.032f, Hair, 5));
    // The patch is placed against the copy of the bare head taken before the hair was added, so
    // that it rests on skin and not on a lock of hair.
    head.Add(Stuck(skin, -0.056f, 0.214f, Disc(0.080f, 0.074f, 0.016f, palette::Ink, 7), 0.012f));
    // The tilt of 20 degrees lowers the strap on the side of the patch. At x = -0.056 it passes at
    // a height of about 0.226, close to the centre of the patch at 0.214.
    head.Add(Band({0, 0, 0}, 0.144f, 0.152f, 0.016f, palette::Ink, 12, 0)
                 .Turned(20, {0, 0, 1})
                 .Moved({0, 0.246f, 0.004f}));
    return head;
}

void Dress(Body& body) {
    const Build& build = body.Measures();
    body.Dress("Hips", Shape::Loft({{{0, -0.12f, 0}, 0.145f, 0.120f, Felt, 0.2f},
                                    {{0, -0.02f, 0}, 0.190f, 0.155f, Felt, 0.2f},
                                    {{0, 0.08f, 0}, 0.170f, 0.140f, Coat, 0.2f}},
                                   9));
    body.Dress("Hips", Band({0, 0.055f, 0}, 0.198f, 0.164f, 0.075f, Hide, 9));
    body.Dress("Hips", Shape::Box({0, 0.055f, 0.166f}, {0.095f, 0.080f, 0.03f}, palette::Brass, 0.012f));
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.160f, 0.132f, Coat, 0.2f},
                                     {{0, 0.20f, 0}, 0.172f, 0.140f, Coat, 0.2f}},
                                    9));
    Shape chest = Shape::Loft({{{0, -0.07f, 0}, 0.168f, 0.138f, Coat, 0.2f},
                               {{0, 0.09f, 0.010f}, 0.218f, 0.172f, Coat, 0.3f},
                               {{0, 0.19f, 0.002f}, 0.225f, 0.162f, Coat * 1.06f, 0.3f},
                               {{0, 0.275f, -0.008f}, 0.160f, 0.120f, Coat, 0.1f},
                               {{0, 0.33f, 0}, 0.085f, 0.088f, Linen, 0}},
                              10, 34);
    // A copy of the coat before the shirt goes on. The lapels are fitted to this copy and so
    // follow the coat, not the shirt that bulges out between them.
    const Shape cloth = chest;
    // The shirt shows between two lapels; a strap for the blade crosses it.
    chest.Add(Shape::Loft({{{0, -0.090f, 0.105f}, 0.050f, 0.048f, Linen},
                           {{0, 0.09f, 0.130f}, 0.078f, 0.068f, Linen},
                           {{0, 0.25f, 0.085f}, 0.080f, 0.070f, Linen}},
                          7, 30));
    // The lapels lean outwards, from 0.055 beside the middle at the waist to 0.115 at the
    // shoulder, and leave a V in which the shirt can be seen.
    for (float side : {1.0f, -1.0f})
        chest.Add(Strap(cloth, {side * 0.055f, -0.065f}, {side * 0.115f, 0.250f}, 0.026f, palette::Brass));
    chest.Add(Shape::Bar(
        {{-0.175f, -0.05f, 0.100f}, {-0.02f, 0.09f, 0.200f}, {0.125f, 0.235f, 0.130f}, {0.150f, 0.29f, 0.0f}},
        {0.024f, 0.025f, 0.023f, 0.020f}, Hide, 4, 20));
    chest.Add(Band({0, 0.305f, 0}, 0.135f, 0.125f, 0.070f, DeepCoat, 9, 0));
    body.Dress("Chest", chest);

    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.088f, 0.064f, Coat, Coat * 0.9f, 7));
    body.DressBoth("UpperArm", Shape::Loft({{{0.01f, -0.04f, 0}, 0.104f, 0.104f, palette::Brass},
                                            {{0.01f, -0.015f, 0}, 0.108f, 0.108f, palette::Brass},
                                            {{0, 0.06f, 0}, 0.074f, 0.078f, DeepCoat}},
                                           8, 20));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.060f, 0.048f, Coat, Coat, 6));
    // Cuffs turned back.
    body.DressBoth("ForeArm", Shape::Loft({{{0, -0.235f, 0}, 0.066f, 0.066f, palette::Brass},
                                           {{0, -0.215f, 0}, 0.078f, 0.080f, palette::Brass},
                                           {{0, -0.11f, 0}, 0.090f, 0.092f, DeepCoat},
                                           {{0, -0.095f, 0}, 0.060f, 0.060f, DeepCoat}},
                                          7, 20));
    body.DressBoth("Hand", Fist(Hide, 1.05f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.106f, 0.074f, Hide * 0.8f, Hide * 0.7f, 7));
    body.DressBoth("Shin", Shin(build.Shin, Felt * 1.2f, Felt * 1.2f, 1.08f));
    body.DressBoth("Shin", Band({0, 0.0f, 0.002f}, 0.108f, 0.112f, 0.10f, Hide, 7, 0));
    body.DressBoth("Foot", Boot(Felt * 1.2f, palette::Ink, build.Ankle, 1.04f));
    // Four tails of the coat, with a golden hem.
    for (float facing : {55.0f, -55.0f, 140.0f, -140.0f}) {
        // The angle says which way a tail faces, with 0 straight ahead. The two at 140 degrees
        // hang behind and are longer, 0.62 against 0.54.
        float turn = glm::radians(facing), wide = 0.105f, deep = std::abs(facing) > 90 ? 0.62f : 0.54f;
        Shape tail = Shape::Cloth(
            {{{wide, 0.02f, 0}, {0, 0.02f, 0.012f}, {-wide, 0.02f, 0}},
             {{wide * 1.5f, -deep * 0.9f, 0}, {0, -deep * 0.9f, 0.02f}, {-wide * 1.5f, -deep * 0.9f, 0}},
             {{wide * 1.55f, -deep, 0}, {0, -deep, 0.02f}, {-wide * 1.55f, -deep, 0}}},
            0.022f, [](float, float down) { return down > 0.6f ? palette::Brass : Coat; });
        // The angle becomes part of the name, as in Tail55 and Tail-140, so two tails with the
        // same whole angle would share a name. The position lies on an oval around the hips, wider
        // than it is deep.
        body.Skirt("Tail" + std::to_string(int(facing)), facing,
                   {0.178f * std::sin(turn), 0.03f, 0.146f * std::cos(turn)}, tail, 14, 0.10f);
    }
    body.Dress("Head", BanditHead());
}

void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.09f, 0};
    // The turns of hips, waist, chest and head build on one another. Here the second angles are
    // -24, 4, 6 and 12, which leaves the head at -2: the body stands sideways while the face looks
    // at the foe. Whoever turns the hips has to make up for it further up.
    ready.HipsTurn = {4, -24, 0};
    ready.Waist = {4, 4, 0};
    ready.Chest = {2, 6, 0};
    ready.Head = {-8, 12, 0};
    ready.RightFoot = {{0.07f, 0, 0.24f}, 6, 0, 10};
    ready.LeftFoot = {{0.12f, 0, -0.22f}, 40, 0, 8};
    ready.Right.Reach = {0.22f, -0.22f, 0.34f};
    ready.Right.Aim = {0.10f, 0.72f, 0.66f};
    ready.Right.Knuckles = {0, -0.66f, 0.72f};
    ready.Right.Elbow = 55;
    ready.Left.Reach = {0.10f, -0.36f, -0.04f};  // on the hip, behind
    ready.Left.Aim = {-0.5f, 0, 0.9f};
    ready.Left.Knuckles = {-0.85f, -0.5f, 0};
    ready.Left.Elbow = 80;
    moves.Breath = 1.2f;

    BodyPose& casual = moves.Casual;
    // Starts as a copy, so what is not set below stays as in the ready pose. The left hand on the
    // hip is kept in this way.
    casual = ready;
    casual.Hips = {0.03f, -0.02f, 0};
    casual.HipsTurn = {0, -6, 4};
    casual.Waist = {0, 0, -4};
    casual.Chest = {-4, 4, -2};
    casual.Head = {-4, 0, 4};
    casual.RightFoot = {{0.05f, 0, 0.02f}, 14, 0, 8};
    casual.LeftFoot = {{0.09f, 0, 0.06f}, 26, 0, 10};
    casual.Right.Reach = {0.16f, -0.14f, 0.24f};  // the blade over the shoulder
    casual.Right.Aim = {0.35f, 0.72f, -0.60f};
    casual.Right.Knuckles = {0, 0.6f, 0.8f};

    BodyPose& carry = moves.Carry;
    // Unlike the casual pose, this one is not copied from ready. Values left out here keep what
    // Moves gave them, so a change to the ready pose does not reach the run. The head leans back
    // by 22 degrees against the 24 of hips and waist, and so stays level.
    carry.Hips = {0, -0.05f, 0};
    carry.HipsTurn = {18, 0, 0};
    carry.Waist = {6, 0, 0};
    carry.Head = {-22, 0, 0};
    carry.Right.Reach = {0.24f, -0.24f, 0.10f};
    carry.Right.Aim = {0.25f, 0.80f, -0.30f};
    carry.Right.Knuckles = {0, 0.3f, 0.95f};
    carry.Left.Reach = {0.16f, -0.34f, 0.14f};
    carry.Left.Slack = 1;
    moves.Pace = 0.52f;
    moves.Swing = 0.8f;
}

// Winds up over the shoulder and cuts down across the foe.
Clip Cut(const Body& body, const BodyPose& ready) {
    // The poses after ready are built on each other, so the order of the assignments matters: a
    // value set in wind is also in hold, and one set in cut is also in through.
    BodyPose wind = ready, hold, cut, through;
    wind.Hips = {0, -0.10f, -0.14f};
    wind.HipsTurn = {-4, 40, 0};
    wind.Waist = {-2, 8, 0};
    wind.Chest = {-8, 14, 0};
    wind.Head = {2, -58, 0};
    wind.Right.Reach = {0.32f, 0.34f, -0.10f};
    wind.Right.Aim = {0.3f, 0.55f, -0.75f};
    wind.Right.Knuckles = {0.1f, 0.8f, 0.6f};
    wind.Left.Reach = {0.10f, -0.14f, 0.44f};
    wind.Left.Slack = 0.6f;
    hold = wind;
    // A small drift backwards keeps the body alive between 0.22 and 0.34, where it would otherwise
    // freeze.
    hold.Hips.z -= 0.02f;
    // Copied from ready and not from wind, so nothing of the raised pose lingers in the blow.
    // Between the two the hips travel from -0.14 to 0.26, and the right foot steps out to 0.52 to
    // carry them.
    cut = ready;
    cut.Hips = {0, -0.18f, 0.26f};
    cut.HipsTurn = {16, -26, 0};
    cut.Waist = {8, -8, 0};
    cut.Chest = {8, -12, 0};
    cut.Head = {-26, 42, 0};
    cut.RightFoot = {{0.08f, 0, 0.52f}, 4, 0, 10};
    cut.LeftFoot = {{0.12f, 0, -0.20f}, 40, 34, 8};
    cut.Right.Reach = {0.06f, -0.04f, 0.55f};
    cut.Right.Aim = {-0.05f, 0.15f, 1};
    cut.Right.Knuckles = {-0.35f, -0.95f, 0.1f};
    cut.Left.Reach = {0.36f, -0.12f, -0.20f};
    through = cut;
    through.Chest = {14, -24, 0};
    through.Right.Reach = {-0.18f, -0.34f, 0.38f};
    through.Right.Aim = {-0.65f, -0.35f, 0.65f};
    Keys<BodyPose> keys;
    // The blow itself takes 0.16 from hold to cut, while the way back from 0.80 to 1.16 takes more
    // than twice as long. The equal keys at 0.62 and 0.80 let the follow-through rest.
    keys.At(0, ready)
        .At(0.22f, wind)
        .At(0.34f, hold)
        .At(0.50f, cut)
        .At(0.62f, through)
        .At(0.80f, through)
        .At(1.16f, ready);
    Clip clip = body.Make("attack_03", keys);
    // The moment of the strike equals the time of the cut key. If the keys are retimed, this
    // number has to move too.
    clip.Strike = 0.50f;
    return clip;
}

// The bandit without hat and weapon, from whom three figures are made: each gets his own.
Figure Ruffian() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "bandit";
    Build build;
    build.Shoulders = 0.265f;
    build.HipWidth = 0.125f;
    Body body(model, build);
    Dress(body);
    // Added without a shape, but already fixed to the right hand, so whatever a figure puts in
    // moves with the fist. The range origin hangs on it in turn and follows the swing.
    int weapon = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0});
    model.Add("RangeOrigin", weapon, {0, -0.05f, 0.6f});

    Moves moves;
    Stand(moves);
    // Both extremes below are variations of the casual pose, so Stand has to run first. They keep
    // its feet, and each sets only what it changes.
    BodyPose peak = moves.Casual;
    peak.Chest = {-10, 0, 0};
    peak.Head = {-14, 0, 0};
    peak.Right.Reach = {0.20f, 0.46f, 0.10f};
    peak.Right.Aim = {0.15f, 0.98f, 0.05f};
    peak.Right.Knuckles = {0, 0, 1};
    BodyPose low = moves.Casual;  // a hand before the chest, as if it held the hat
    low.Hips = {0, -0.07f, 0};
    low.Waist = {14, 0, 0};
    low.Chest = {16, 0, 0};
    low.Head = {26, 0, 0};
    low.Right.Reach = {0.16f, -0.50f, 0.14f};
    low.Right.Aim = {0.1f, -0.55f, 0.8f};
    low.Right.Knuckles = {0, -0.8f, -0.55f};
    // The negative first number brings the left hand across the body. Elsewhere in these poses it
    // is positive, which means outwards for either arm.
    low.Left.Reach = {-0.12f, -0.22f, 0.28f};
    moves.Teach(model, body, peak, low, true);
    model.Clips.push_back(Cut(body, moves.Ready));

    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-0.8f, 1.60f, 2.6f},
                   .At = {0.02f, 1.64f, 0.06f},
                   .View = 18,
                   .Behind = Portrait::Scene::Embers,
                   .Near = palette::Ember,
                   .Far = Hex(0x2A1A20)};
    // The portraits refer to clips by name, so these names must be among the clips that Teach adds
    // to the model. Figures made from this one change single fields of both portraits and inherit
    // the rest.
    figure.Bust = {.Clip = "idle_boring",
                   .Time = 0,
                   .From = {-0.6f, 1.5f, 3.4f},
                   .At = {0.04f, 1.52f, 0.0f},
                   .View = 27,
                   .Behind = Portrait::Scene::Embers,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}
}  // namespace

Figure MakeBandit() {
    Figure figure = Ruffian();
    Model& model = figure.Solid;
    // The hat is added to the head that is already there, so hair, patch and moustache remain. The
    // weapon part is empty and can simply be assigned.
    model.Parts[size_t(model.Find("Head"))].Solid.Add(Hat());
    model.Parts[size_t(model.Find("Weapon"))].Solid = Cutlass();
    figure.Shades = {Colour(1), Hex(0xFFD9A0), Hex(0xC4E0FF), Hex(0xCCEEB8), Hex(0xF6C2B4)};
    return figure;
}

// The bailiff: the bandit's clothes in other colours.
Figure MakeSnipe() {
    Figure figure = Ruffian();
    Model& model = figure.Solid;
    model.Parts[size_t(model.Find("Weapon"))].Solid = Cutlass();
    model.Name = "snipe";
    const Colour wig = Hex(0xF2F0EA), green = Hex(0x1C9078);
    Face face;
    face.Skin = Hex(0xEFC4A4);
    face.Brows = Hex(0x5A5450);
    face.Brow = 14;
    face.Jaw = 0.84f;
    face.Nose = 1.6f;
    face.Ears = false;
    Shape head = Head(face);
    // Curls over the ears and a tail at the back, all of it powdered.
    head.Add(Shape::Loft({{{0, 0.05f, -0.085f}, 0.096f, 0.060f, wig * 0.8f},
                          {{0, 0.17f, -0.050f}, 0.148f, 0.118f, wig * 0.9f},
                          {{0, 0.31f, -0.016f}, 0.152f, 0.156f, wig}},
                         10, 25)
                 .Bent([](vec3 p) { return p.y < 0.29f ? vec3(p.x, p.y, std::min(p.z, 0.0f)) : p; }));
    // The rows are 0.07 apart and each curl is 0.072 thick, so the three just touch and leave no
    // gap. Mirroring gives the same three on the other side.
    for (float y : {0.11f, 0.18f, 0.25f})
        head.AddMirrored(
            Shape::Bar({{0.150f, y, -0.065f}, {0.158f, y, 0.055f}}, {0.036f, 0.036f}, wig, 6, 40));
    head.Add(Shape::Bar({{0, 0.10f, -0.130f}, {0, -0.03f, -0.165f}, {0, -0.15f, -0.150f}},
                        {0.042f, 0.036f, 0.010f}, wig, 5, 25));
    // A tall hat with the badge of his office.
    head.Add(Shape::Loft({{{0, 0.312f, -0.01f}, 0.150f, 0.160f, Felt * 0.6f},
                          {{0, 0.310f, -0.01f}, 0.240f, 0.245f, Felt * 0.8f},
                          {{0, 0.330f, -0.01f}, 0.242f, 0.247f, Felt * 1.2f},
                          {{0, 0.340f, -0.01f}, 0.156f, 0.164f, Felt},
                          {{0, 0.610f, -0.02f}, 0.176f, 0.182f, Felt * 1.3f},
                          {{0, 0.625f, -0.02f}, 0.150f, 0.156f, Felt * 1.5f}},
                         11, 25));
    head.Add(Band({0, 0.368f, -0.011f}, 0.166f, 0.174f, 0.050f, palette::Brass, 11, 0));
    // The badge is moved to z = 0.160 to stand at the front of the hat, above the brass band.
    head.Add(Disc(0.105f, 0.125f, 0.026f, palette::Brass, 6).Moved({0, 0.450f, 0.160f}));
    // This assignment replaces the whole head, so nothing of the bandit's hair or eye patch is
    // left beneath the wig.
    model.Parts[size_t(model.Find("Head"))].Solid = head;
    // The writ, rolled and sealed.
    model.Parts[size_t(model.Find("HandLeft"))]
        .Solid.Add(Shape::Bar({{0, -0.05f, -0.17f}, {0, -0.05f, 0.17f}}, {0.034f, 0.034f}, Linen, 7, 40))
        .Add(Band({0, 0, 0}, 0.042f, 0.042f, 0.035f, Coat, 7, 0)
                 .Turned(90, {1, 0, 0})
                 .Moved({0, -0.05f, 0.10f}));
    // Both colours are exchanged in one call, and the darker cloth is derived from the new green,
    // so a different green needs one change only.
    Dye(model, Coat, green, DeepCoat, green * 0.6f);
    figure.Face.Behind = figure.Bust.Behind = Portrait::Scene::Arches;
    figure.Face.Near = Hex(0x6FC8B0);
    figure.Face.Far = Hex(0x16302E);
    // The tall hat reaches up to 0.625 on the head, so the camera aims higher and the view widens
    // from 18 to 21. These are steps from the shared portrait and shift along with it.
    figure.Face.At.y += 0.06f;
    figure.Face.View = 21;
    figure.Bust.At.y += 0.04f;
    return figure;
}

namespace {
// A helmet with wide horns, and a large beard.
Shape TollHead() {
    // The colours are local and all the hair derives from one beard colour, from 0.7 of it at the
    // lowest point to 1.25 in the moustache, so a single value changes the whole.
    const Colour iron = Hex(0x6A7482), horn = Hex(0xF0DEB4), beard = Hex(0xA84A1E);
    Face face;
    face.Skin = Hex(0xD88A64);
    face.Brows = beard * 0.8f;
    face.Brow = 22;
    face.Jaw = 1.2f;
    face.Nose = 1.7f;
    face.Ears = false;
    Shape head = Head(face);
    // The last ring has no width, which closes the helmet in a point. The ring below is still 0.06
    // wide.
    head.Add(Shape::Loft({{{0, 0.265f, -0.005f}, 0.168f, 0.176f, iron * 0.7f},
                          {{0, 0.300f, -0.005f}, 0.176f, 0.184f, iron},
                          {{0, 0.400f, -0.010f}, 0.140f, 0.150f, iron * 1.2f},
                          {{0, 0.470f, -0.012f}, 0.060f, 0.066f, iron * 1.4f},
                          {{0, 0.540f, -0.012f}, 0, 0, palette::Brass}},
                         10, 30));
    head.Add(Band({0, 0.292f, -0.005f}, 0.186f, 0.194f, 0.052f, palette::Brass, 10, 0));
    head.Add(Shape::Box({0, 0.235f, 0.190f}, {0.034f, 0.13f, 0.026f}, palette::Brass, 0.008f));
    head.AddMirrored(Shape::Bar({{0.150f, 0.325f, -0.01f},
                                 {0.270f, 0.345f, 0.0f},
                                 {0.365f, 0.430f, 0.02f},
                                 {0.375f, 0.560f, 0.04f},
                                 {0.330f, 0.665f, 0.05f}},
                                {0.058f, 0.056f, 0.046f, 0.028f, 0.002f}, horn, 6, 30));
    // A brass collar around the root of the horn. It follows the same line but is 0.068 thick
    // against 0.058, so it encloses the horn and hides where it enters the helmet.
    head.AddMirrored(Shape::Bar({{0.155f, 0.326f, -0.01f}, {0.205f, 0.333f, -0.005f}}, {0.068f, 0.064f},
                                palette::Brass, 6, 20));
    // The beard runs upwards from its tip. Above 0.15 its front is pushed back to z = 0.03, which
    // leaves cheeks and nose free, while the part below keeps its full bulge over chin and chest.
    head.Add(Shape::Loft({{{0, -0.200f, 0.150f}, 0.020f, 0.016f, beard * 0.7f},
                          {{0, -0.110f, 0.145f}, 0.085f, 0.055f, beard * 0.85f},
                          {{0, 0.010f, 0.095f}, 0.150f, 0.095f, beard},
                          {{0, 0.100f, 0.045f}, 0.152f, 0.118f, beard},
                          {{0, 0.190f, 0.000f}, 0.148f, 0.120f, beard * 1.1f}},
                         10, 22)
                 .Bent([](vec3 p) { return p.y > 0.15f ? vec3(p.x, p.y, std::min(p.z, 0.03f)) : p; }));
    // Two braids with rings.
    head.AddMirrored(
        Shape::Bar({{0.085f, 0.0f, 0.150f}, {0.100f, -0.110f, 0.185f}, {0.085f, -0.235f, 0.185f}},
                   {0.040f, 0.040f, 0.006f}, beard * 1.2f, 5, 20));
    head.AddMirrored(Band({0.097f, -0.130f, 0.186f}, 0.046f, 0.046f, 0.036f, palette::Brass, 5, 0));
    head.AddMirrored(
        Shape::Bar({{0.002f, 0.140f, 0.172f}, {0.070f, 0.115f, 0.170f}, {0.125f, 0.020f, 0.150f}},
                   {0.026f, 0.034f, 0.006f}, beard * 1.25f, 5, 20));
    return head;
}

// The toll keeper's axe.
Shape TollAxe() {
    Shape axe = Shape::Bar({{0, 0, -0.30f}, {0, 0, 0.86f}}, {0.026f, 0.028f}, palette::Wood, 6, 30);
    // A band lies flat when made. The turn stands it upright so that it goes around the shaft,
    // which runs along z, and the move sets it at the end, just past 0.86.
    axe.Add(Band({0, 0, 0}, 0.042f, 0.042f, 0.07f, palette::Brass, 6, 0)
                .Turned(90, {1, 0, 0})
                .Moved({0, 0, 0.88f}));
    Shape blade = Shape::Plate({{-0.06f, 0.64f},
                                {0.06f, 0.64f},
                                {0.16f, 0.60f},
                                {0.27f, 0.46f},
                                {0.33f, 0.68f},
                                {0.29f, 0.92f},
                                {0.16f, 0.80f},
                                {-0.06f, 0.78f}},
                               0.050f, 0.026f, Hex(0x7C8896), Hex(0xEEF4FA));
    // The blade is drawn upright, so it needs its own turns to line up with the shaft. The final
    // move applies to the whole axe, since Add returns the shape that was added to; it brings the
    // shaft to the height of the fist.
    return axe.Add(blade.Turned(90, {1, 0, 0}).Turned(-90, {0, 0, 1})).Moved({0, -0.05f, 0});
}
}  // namespace

// Brannoc, the toll keeper.
Figure MakeBrannoc() {
    Figure figure = Ruffian();
    Model& model = figure.Solid;
    model.Name = "brannoc";
    const Colour hide = Hex(0x7A3A1C), fur = Hex(0x54402E);
    // The cloth is dyed before the new head, the axe and the fur are put in, so those keep the
    // colours they were made with.
    Dye(model, Coat, hide, DeepCoat, hide * 0.5f);
    model.Parts[size_t(model.Find("Head"))].Solid = TollHead();
    model.Parts[size_t(model.Find("Weapon"))].Solid = TollAxe();
    // A bear's skin over the shoulders, and a bag at the belt.
    Shape& chest = model.Parts[size_t(model.Find("Chest"))].Solid;
    // The chest and the hips below are held by reference and changed in place. No part is added to
    // the model while they are in use, because that could move the parts they refer to.
    chest.Add(Mantle(0.345f, 0.250f, 0.135f, 0.345f, fur, fur * 1.4f, 11).Rough(0.014f, 5));
    for (int i = 0; i < 11; ++i) {
        // The half step leaves a gap straight ahead and puts tuft 5 exactly at the back, since 5.5
        // / 11 is half a turn.
        const float turn = 6.2831853f * (float(i) + 0.5f) / 11;
        const vec3 out(std::sin(turn) * 0.320f, 0.150f, std::cos(turn) * 0.232f);
        // Multiplying by 0 drops the old height, so the tips end at 0.03 or 0.06 by turns. From a
        // start at 0.150 the tufts hang down by 0.12 or 0.09, which makes the edge ragged.
        chest.Add(Shape::Cone(out, out * vec3(1.08f, 0, 1.08f) + vec3(0, 0.03f + 0.03f * float(i % 2), 0),
                              0.055f, fur * (i % 2 ? 1.25f : 1.0f), 4, 0));
    }
    Shape& hips = model.Parts[size_t(model.Find("Hips"))].Solid;
    hips.Add(Shape::Ball({-0.185f, -0.05f, 0.09f}, {0.080f, 0.095f, 0.070f}, Hide * 1.2f, 7, 5, 30));
    hips.Add(Shape::Bar({{-0.185f, 0.03f, 0.09f}, {-0.185f, 0.07f, 0.09f}}, {0.030f, 0.050f}, palette::Brass,
                        6, 20));
    figure.Face.Near = Hex(0xF0A050);
    figure.Face.Far = Hex(0x2C1A14);
    // The horns stand out to 0.375 on either side, so both portraits take a wider view: 23 instead
    // of 18 here, and 30 instead of 27 for the bust.
    figure.Face.View = 23;
    figure.Face.At.y += 0.04f;
    figure.Bust.View = 30;
    return figure;
}
