/*
 * Builds two figures, the fighter and the thresher, on one skeleton with one set of moves. Shape
 * makers draw the gear, the Dress functions put cloth and armour on a Body, and Stand, Teach and
 * Hew turn poses into clips; MakeFighter runs them in that order and adds the portraits.
 * MakeThresher starts from a finished fighter, dyes it and swaps the shapes of a few parts that it
 * finds by name. Part names, shared colours and poses therefore serve both figures, and a change
 * to them reaches both.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

using glm::vec2;
using glm::vec3;
using namespace tailor;

namespace {
// Cloth and ClothDark, like Trim below, are also the colours that MakeThresher looks for when it
// dyes the finished model. Armour or cloth that should change with them has to be made from these
// constants.
const Colour Plate = Hex(0x8D9BAB), PlateDark = Hex(0x566375), Cloth = Hex(0xC9502F),
             ClothDark = Hex(0x8E3226);
const Colour Trim = palette::Brass, Mail = Hex(0x4D5866);

// The sword is drawn upright, with the blade from y 0.12 to its tip at 1.16 and the grip around
// the origin, where the hand is. The first turn, about y, swings the edges from x to z; the
// second, about x, lays the blade along z and brings the edges to y. In the other order the blade
// would end up pointing along x.
Shape Sword() {
    Shape blade =
        Shape::Plate({{-0.062f, 0.12f}, {-0.070f, 0.92f}, {0, 1.16f}, {0.070f, 0.92f}, {0.062f, 0.12f}},
                     0.034f, 0.026f, Hex(0xA9B8C8), Hex(0xEAF2F8));
    // The ridge is 0.040 deep and the blade 0.034, so it stands out on both faces.
    blade.Add(Shape::Box({0, 0.46f, 0}, {0.022f, 0.62f, 0.040f}, Hex(0x6E7E90), 0.006f));
    Shape guard = Shape::Plate({{-0.21f, 0.125f},
                                {-0.17f, 0.075f},
                                {0.17f, 0.075f},
                                {0.21f, 0.125f},
                                {0.05f, 0.135f},
                                {-0.05f, 0.135f}},
                               0.07f, 0.012f, Trim, Trim * 1.15f);
    Shape grip = Shape::Bar({{0, -0.10f, 0}, {0, 0.10f, 0}}, {0.024f, 0.026f}, palette::DarkLeather, 6);
    grip.Add(Shape::Ball({0, -0.13f, 0}, vec3(0.042f), Trim, 6, 4, 0));
    Shape sword = blade;
    // Shafts run along z and edges look along -y.
    return sword.Add(guard).Add(grip).Turned(90, {0, 1, 0}).Turned(90, {1, 0, 0}).Moved({0, -0.05f, 0});
}

Shape Shield() {
    std::vector<vec2> outline = {{-0.30f, 0.36f}, {0, 0.42f},  {0.30f, 0.36f},   {0.32f, 0.02f},
                                 {0.20f, -0.28f}, {0, -0.46f}, {-0.20f, -0.28f}, {-0.32f, 0.02f}};
    // Scales a copy of the outline towards the origin and leaves the outline itself as it was. At
    // 0.86 the corner (0.30, 0.36) becomes (0.258, 0.310), which leaves the trim showing as a rim
    // all around.
    auto smaller = [&](float by) {
        std::vector<vec2> loop = outline;
        for (vec2& p : loop) p *= by;
        return loop;
    };
    Shape shield = Shape::Plate(outline, 0.06f, 0.03f, Trim, Trim * 0.8f);
    // The layers are stacked by their z: the cloth at 0.014, the ridge at 0.036 and the sun at
    // 0.052. Each has to lie further out than the one below it, or it would sink in.
    shield.Add(Shape::Plate(smaller(0.86f), 0.07f, 0.012f, Cloth, ClothDark).Moved({0, 0, 0.014f}));
    // A sun over a ridge: the emblem of the watch.
    Colour light = palette::Parchment;
    shield.Add(
        Shape::Plate(
            {{-0.23f, -0.13f}, {-0.23f, -0.04f}, {0, 0.08f}, {0.23f, -0.04f}, {0.23f, -0.13f}, {0, -0.01f}},
            0.05f, 0.010f, light, light * 0.8f)
            .Moved({0, 0, 0.036f}));
    shield.Add(Disc(0.17f, 0.17f, 0.03f, Trim * 1.1f, 8).Moved({0, 0.20f, 0.052f}));
    // The shield curves around the arm behind it.
    shield = shield.Bent([](vec3 p) { return p + vec3(0, 0, -p.x * p.x * 0.9f); });
    // The turn about x brings the front of the shield from +z to -y, in the coordinates of the
    // hand that carries it.
    return shield.Turned(90, {1, 0, 0}).Moved({0, -0.10f, 0});
}

Shape Helmet() {
    Shape helmet = Shape::Loft(
        {
            {{0, 0.205f, -0.012f}, 0.168f, 0.172f, PlateDark, 0.05f, -6},
            {{0, 0.245f, -0.010f}, 0.170f, 0.178f, Plate, 0.05f, -6},
            {{0, 0.320f, -0.010f}, 0.163f, 0.172f, Plate, 0},
            {{0, 0.400f, -0.012f}, 0.125f, 0.135f, Plate * 1.1f, 0},
            {{0, 0.450f, -0.014f}, 0.055f, 0.065f, Plate * 1.15f, 0},
            {{0, 0.465f, -0.014f}, 0, 0, Plate * 1.15f, 0},
        },
        12, 32);
    // Only the dome is raised here. The band, the guards and the nose piece are added afterwards
    // and are already given at their final heights.
    helmet = helmet.Moved({0, 0.05f, 0});
    // The dome's second row is now at y 0.295 with radii 0.170 and 0.178. The band is 0.008 wider
    // both ways, so it lies around the metal and not inside it.
    Shape band = Band({0, 0.283f, -0.010f}, 0.178f, 0.186f, 0.042f, Trim, 12, 0.05f);
    helmet.Add(band);
    // Cheek guards and a neck guard leave the face free.
    Shape cheek = Shape::Plate({{-0.06f, 0.13f},
                                {0.075f, 0.13f},
                                {0.085f, 0.02f},
                                {0.045f, -0.11f},
                                {-0.02f, -0.07f},
                                {-0.055f, 0.0f}},
                               0.03f, 0.010f, Plate, Plate * 1.15f)
                      .Turned(78, {0, 1, 0})
                      .Moved({0.150f, 0.165f, 0.030f});
    helmet.AddMirrored(cheek);
    // The guard is a full ring whose front is pushed back: the bend limits z to 0.02. In the top
    // row the front would reach -0.030 + 0.145 = 0.115 and cover the face, while the back at
    // -0.175 is left as it is.
    helmet.Add(Shape::Loft({{{0, 0.02f, -0.075f}, 0.150f, 0.120f, PlateDark, 0.2f, 14},
                            {{0, 0.10f, -0.05f}, 0.158f, 0.130f, Plate, 0.1f, 8},
                            {{0, 0.26f, -0.030f}, 0.160f, 0.145f, Plate, 0.05f}},
                           12, 32)
                   .Bent([](vec3 p) { return vec3(p.x, p.y, std::min(p.z, 0.02f)); }));
    // The nose piece sits at z 0.192, just in front of the band, which reaches -0.010 + 0.186 =
    // 0.176.
    helmet.Add(
        Shape::Plate({{-0.016f, 0.29f}, {0.016f, 0.29f}, {0.020f, 0.165f}, {0, 0.145f}, {-0.020f, 0.165f}},
                     0.022f, 0.006f, Trim, Trim * 1.2f)
            .Moved({0, 0.01f, 0.192f}));
    return helmet;
}

// Hips, waist and chest are separate parts that turn against each other. Each loft starts below
// the origin of its own part, the waist at -0.02 and the chest at -0.075, so that it reaches into
// the part beneath and the joint stays covered.
void DressTrunk(Body& body) {
    body.Dress("Hips", Shape::Loft({{{0, -0.11f, 0}, 0.15f, 0.12f, Mail, 0.3f},
                                    {{0, -0.02f, 0}, 0.21f, 0.155f, Mail, 0.3f},
                                    {{0, 0.08f, 0}, 0.185f, 0.145f, Mail, 0.3f}},
                                   10));
    body.Dress("Hips", Band({0, 0.055f, 0}, 0.205f, 0.165f, 0.075f, palette::Leather));
    body.Dress("Hips", Shape::Plate({{-0.06f, -0.04f}, {0.06f, -0.04f}, {0.06f, 0.04f}, {-0.06f, 0.04f}},
                                    0.04f, 0.014f, Trim, Trim * 1.2f)
                           .Moved({0, 0.055f, 0.165f}));
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.170f, 0.130f, Mail, 0.3f},
                                     {{0, 0.10f, 0}, 0.175f, 0.135f, Mail, 0.3f},
                                     {{0, 0.20f, 0}, 0.19f, 0.14f, Mail, 0.3f}},
                                    10));
    Shape chest = Shape::Loft(
        {
            {{0, -0.075f, 0.005f}, 0.185f, 0.150f, PlateDark, 0.3f},
            {{0, -0.020f, 0.010f}, 0.200f, 0.168f, Plate * 0.92f, 0.3f},
            {{0, 0.110f, 0.022f}, 0.248f, 0.200f, Plate, 0.3f},
            {{0, 0.200f, 0.012f}, 0.255f, 0.190f, Plate * 1.06f, 0.3f},
            {{0, 0.285f, -0.004f}, 0.190f, 0.145f, Plate, 0.25f},
            {{0, 0.320f, -0.006f}, 0.110f, 0.110f, PlateDark, 0.1f},
        },
        12, 30);
    // The collar, with radii of 0.128 and 0.125, goes around the top row of the breastplate, which
    // is 0.110 wide, and hides its edge.
    chest.Add(Band({0, 0.315f, 0}, 0.128f, 0.125f, 0.075f, Trim, 10, 0));
    // The small turn tips the top of this plate back, as the chest does: its front goes from z
    // 0.222 at y 0.11 to 0.202 at y 0.20.
    chest.Add(Shape::Plate({{-0.025f, -0.07f}, {0.025f, -0.07f}, {0.04f, 0.10f}, {0, 0.15f}, {-0.04f, 0.10f}},
                           0.04f, 0.012f, Trim, Trim * 1.2f)
                  .Turned(-4, {1, 0, 0})
                  .Moved({0, 0.08f, 0.205f}));
    body.Dress("Chest", chest);
}

// Arms and legs in mail and plates; two plates lie over each shoulder.
void DressLimbs(Body& body) {
    const Build& build = body.Measures();
    // The shoulder plate is a ball with its lower part pressed flat: points below y -0.035 are
    // lifted to that height. The trim band at -0.030 then runs around the cut edge.
    Shape shoulder = Shape::Ball({0, 0, 0}, {0.165f, 0.120f, 0.165f}, Plate, 9, 6, 34).Bent([](vec3 p) {
        return vec3(p.x, std::max(p.y, -0.035f), p.z);
    });
    shoulder.Add(Band({0, -0.030f, 0}, 0.172f, 0.172f, 0.036f, Trim, 9, 0));
    // Tilting and moving come last, so plate and band go together. The turn of -24 about z lowers
    // the side towards +x.
    shoulder = shoulder.Turned(-24, {0, 0, 1}).Moved({0.025f, 0.055f, 0});
    body.DressBoth("UpperArm", shoulder);
    body.DressBoth("UpperArm", Shape::Loft({{{0.01f, -0.15f, 0}, 0.105f, 0.105f, PlateDark},
                                            {{0.01f, -0.12f, 0}, 0.112f, 0.112f, Plate},
                                            {{0.01f, 0.02f, 0}, 0.10f, 0.10f, Plate}},
                                           9, 34));
    // The mail is thinner than the plates around it, 0.078 at the top against 0.10 to 0.112, so it
    // shows only where they end. Its length follows the Build, but the rows of the plates here and
    // on the forearm and thigh are fixed numbers and do not.
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.078f, 0.066f, Mail, Mail, 5));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.068f, 0.052f, Mail, Mail, 5));
    body.DressBoth("ForeArm", Shape::Loft({{{0, -0.245f, 0}, 0.066f, 0.066f, PlateDark, 0.2f},
                                           {{0, -0.225f, 0}, 0.072f, 0.072f, Plate, 0.2f},
                                           {{0, -0.09f, 0}, 0.088f, 0.088f, Plate * 1.05f, 0.2f},
                                           {{0, -0.055f, 0}, 0.094f, 0.094f, Trim, 0.2f},
                                           {{0, -0.04f, 0}, 0.08f, 0.08f, Trim, 0.2f}},
                                          8, 25));
    body.DressBoth("Hand", Fist(PlateDark, 1.12f));

    body.DressBoth("Thigh", Limb(build.Thigh, 0.112f, 0.080f, Mail, Mail, 6));
    body.DressBoth("Thigh", Shape::Loft({{{0.01f, -0.36f, 0.02f}, 0.084f, 0.088f, PlateDark, 0.2f},
                                         {{0.012f, -0.32f, 0.02f}, 0.094f, 0.098f, Plate, 0.2f},
                                         {{0.018f, -0.14f, 0.012f}, 0.112f, 0.112f, Plate * 1.05f, 0.2f},
                                         {{0.018f, -0.12f, 0.01f}, 0.10f, 0.10f, PlateDark, 0.2f}},
                                        8, 30));
    body.DressBoth("Shin", Shin(build.Shin, Plate, Plate * 1.06f, 1.2f));
    body.DressBoth("Shin", Shape::Ball({0, 0.015f, 0.045f}, {0.070f, 0.078f, 0.062f}, Trim, 7, 4, 30));
    body.DressBoth("Foot", Boot(PlateDark, palette::Ink * 1.4f, build.Ankle, 1.12f));
}

// Below the belt: a flap of cloth in front and behind, and a plate over each hip.
void DressSkirt(Body& body) {
    // Both values are exact as floats, so comparing facing with 0 below is reliable when it picks
    // the name and the side.
    for (float facing : {0.0f, 180.0f}) {
        Shape flap =
            Shape::Cloth({{{0.13f, 0.02f, 0}, {0.0f, 0.02f, 0.012f}, {-0.13f, 0.02f, 0}},
                          {{0.155f, -0.20f, 0.0f}, {0, -0.20f, 0.02f}, {-0.155f, -0.20f, 0.0f}},
                          {{0.165f, -0.40f, -0.012f}, {0, -0.46f, 0.012f}, {-0.165f, -0.40f, -0.012f}}},
                         0.022f, [](float across, float down) {
                             // The middle of three columns lies at exactly one half, which a float
                             // can hold, so the equality test works. The middle fold keeps its
                             // full colour and the sides are darkened to 0.9.
                             return Mix(Cloth, ClothDark, down * 0.8f) * (across == 0.5f ? 1.0f : 0.9f);
                         });
        // The border starts 0.015 above the lower edge of the flap and ends 0.03 below it. At
        // 0.034 against 0.022 it is also thicker, so it wraps the edge on both faces.
        flap.Add(Shape::Cloth({{{0.166f, -0.385f, 0}, {0, -0.445f, 0.026f}, {-0.166f, -0.385f, 0}},
                               {{0.170f, -0.43f, -0.004f}, {0, -0.49f, 0.024f}, {-0.170f, -0.43f, -0.004f}}},
                              0.034f, [](float, float) { return Trim; }));
        body.Skirt(facing == 0 ? "FlapFront" : "FlapBack", facing,
                   vec3(0, 0.02f, facing == 0 ? 0.155f : -0.155f), flap, 7, 0.115f);
    }
    for (float side : {1.0f, -1.0f}) {
        // The second and third rows are only 0.001 apart in height. A change of colour between
        // them therefore makes a sharp edge and not a long blend.
        Shape tasset = Shape::Cloth(
            {{{0.11f, 0.03f, 0}, {0, 0.03f, 0.02f}, {-0.11f, 0.03f, 0}},
             {{0.128f, -0.19f, 0.0f}, {0, -0.21f, 0.03f}, {-0.128f, -0.19f, 0.0f}},
             {{0.128f, -0.191f, 0.0f}, {0, -0.211f, 0.03f}, {-0.128f, -0.191f, 0.0f}},
             {{0.11f, -0.25f, 0.0f}, {0, -0.29f, 0.02f}, {-0.11f, -0.25f, 0.0f}}},
            0.03f, [](float, float down) { return down > 0.6f ? Trim : Plate * (1 - 0.15f * down); });
        // The sign of side mirrors everything at once: name, angle and x. The right plate faces 82
        // at x 0.185, the left one -82 at -0.185.
        body.Skirt(side > 0 ? "TassetRight" : "TassetLeft", side * 82, vec3(side * 0.185f, 0.02f, 0), tasset,
                   16, 0.10f);
    }
}

void DressHead(Body& body) {
    Face face;
    face.Skin = Hex(0xCF8F68);
    face.Brows = Hex(0x6A3A22);
    face.Brow = 13;
    face.Jaw = 1.12f;
    face.Nose = 1.15f;
    face.Ears = false;
    Shape head = Head(face);
    // A full beard and a moustache.
    Colour beard = Hex(0x8E4A26);
    // The rows go from the tip of the beard upwards. While the radius grows from 0.018 to about
    // 0.12, the centres move back from z 0.085 to 0.020, so the beard juts forward at the bottom
    // and closes against the jaw at the top.
    head.Add(Shape::Loft({{{0, -0.055f, 0.085f}, 0.018f, 0.016f, beard * 0.75f, 0.2f},
                          {{0, 0.005f, 0.075f}, 0.078f, 0.058f, beard * 0.9f, 0.2f},
                          {{0, 0.060f, 0.052f}, 0.112f, 0.098f, beard, 0.1f},
                          {{0, 0.098f, 0.034f}, 0.122f, 0.112f, beard, 0},
                          {{0, 0.112f, 0.020f}, 0.110f, 0.105f, beard, 0}},
                         11, 20));
    head.AddMirrored(
        Shape::Bar({{0.004f, 0.142f, 0.160f}, {0.048f, 0.130f, 0.148f}, {0.082f, 0.096f, 0.116f}},
                   {0.016f, 0.018f, 0.007f}, beard * 1.12f, 5, 20));
    head.Add(Helmet());
    body.Dress("Head", head);
    Sway::Hanging plume;
    // The plume is a part of its own, hung from the head, so it can sway. That also lets
    // MakeThresher take it away without touching the helmet.
    plume.Pitch = {-10, 30};
    plume.Roll = {-14, 14};
    plume.Weight = 0.35f;
    std::vector<vec2> crest = {{0.13f, 0.0f},   {0.16f, 0.11f},  {0.08f, 0.20f},   {-0.06f, 0.235f},
                               {-0.20f, 0.17f}, {-0.30f, 0.03f}, {-0.32f, -0.16f}, {-0.25f, -0.12f},
                               {-0.20f, 0.0f},  {-0.10f, 0.035f}};
    // The outline is drawn from the side, and the turn of -90 about y sends its +x to +z: the
    // short end at 0.16 points forward and the tail at -0.32 hangs behind.
    Shape crestShape = Shape::Plate(crest, 0.075f, 0.022f, Cloth, Hex(0xF08A50)).Turned(-90, {0, 1, 0});
    // The crown of the raised helmet ends at y 0.465 + 0.05 = 0.515, so the plume's anchor at
    // 0.485 lies inside the metal and no gap shows.
    body.Hang("Plume", "Head", {0, 0.485f, -0.02f}, crestShape, plume);
}

void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.075f, 0};
    // The yaws of hips, waist, chest and head, 24, -6, -8 and -10, add up to 0, so the body stands
    // at an angle behind the shield while the face looks ahead. The casual pose balances in the
    // same way with 6, -4 and -2.
    ready.HipsTurn = {5, 24, 0};
    ready.Waist = {4, -6, 0};
    ready.Chest = {4, -8, 0};
    ready.Head = {-9, -10, 0};
    ready.LeftFoot = {{0.07f, 0, 0.20f}, 2, 0, 8};
    ready.RightFoot = {{0.10f, 0, -0.19f}, 34, 0, 4};
    ready.Right.Reach = {0.16f, -0.36f, 0.16f};
    ready.Right.Aim = {0.02f, 0.80f, 0.60f};
    ready.Right.Knuckles = {-0.1f, -0.60f, 0.80f};
    ready.Right.Elbow = 45;
    ready.Left.Reach = {-0.02f, -0.27f, 0.37f};
    ready.Left.Aim = {0.10f, 1, 0.08f};
    ready.Left.Knuckles = {0.18f, -0.08f, 1};
    ready.Left.Elbow = 50;

    // Casual and carry are not copies of ready. Fields left out here, such as the casual waist,
    // keep the values that Moves started with, so a new setting in ready does not carry over.
    BodyPose& casual = moves.Casual;
    casual.Hips = {0.02f, -0.015f, 0};
    casual.HipsTurn = {0, 6, 2};
    casual.Chest = {-3, -4, -2};
    casual.Head = {0, -2, 0};
    casual.RightFoot = {{0.05f, 0, -0.03f}, 18, 0, 6};
    casual.LeftFoot = {{0.07f, 0, 0.06f}, 12, 0, 6};
    casual.Right.Reach = {0.10f, -0.32f, 0.25f};
    casual.Right.Aim = {0.25f, 0.85f, -0.50f};
    casual.Right.Knuckles = {0, 0.5f, 0.85f};
    casual.Right.Elbow = 50;
    casual.Left.Reach = {0.17f, -0.50f, 0.06f};
    casual.Left.Aim = {0.1f, 0.95f, 0.3f};
    casual.Left.Knuckles = {1, -0.1f, 0.25f};

    BodyPose& carry = moves.Carry;
    carry.Hips = {0, -0.05f, 0};
    carry.HipsTurn = {13, 0, 0};
    carry.Waist = {6, 0, 0};
    carry.Chest = {2, 0, 0};
    carry.Head = {-17, 0, 0};
    carry.Right.Reach = {0.22f, -0.40f, 0.02f};
    carry.Right.Aim = {0.25f, 0.15f, -0.95f};
    carry.Right.Knuckles = {0.2f, -0.95f, -0.1f};
    carry.Right.Elbow = 35;
    carry.Left.Reach = {0.04f, -0.28f, 0.32f};
    carry.Left.Aim = {0.05f, 1, 0.15f};
    carry.Left.Knuckles = {0.45f, -0.1f, 0.9f};
    carry.Left.Elbow = 55;
    moves.Swing = 0.65f;
    moves.Bounce = 0.9f;
}

// Adds the shared clips by way of the Moves method of the same name, then one extra idle. The
// raised and the kneeling pose both start from casual, so Stand must have filled the moves before
// this is called.
void Teach(Model& model, const Body& body, const Moves& moves) {
    const BodyPose& casual = moves.Casual;
    BodyPose peak = casual;
    // The cheer lifts the right hand from y -0.32 to 0.52 and points the sword straight up. The
    // chest and the head lean back with it.
    peak.Hips = {0, 0.01f, 0.02f};
    peak.HipsTurn = {-4, -8, 0};
    peak.Chest = {-10, -6, 4};
    peak.Head = {-16, 6, 0};
    peak.RightFoot = {{0.12f, 0, -0.02f}, 20, 0, 6};
    peak.LeftFoot = {{0.12f, 0, 0.10f}, 14, 0, 6};
    peak.Right.Reach = {0.14f, 0.52f, 0.10f};
    peak.Right.Aim = {0.10f, 1, 0.05f};
    peak.Right.Knuckles = {0, -0.1f, 1};
    peak.Left.Reach = {0.34f, -0.20f, 0.22f};
    peak.Left.Aim = {0.3f, 0.9f, 0.2f};
    peak.Left.Knuckles = {0.9f, -0.3f, 0.5f};

    BodyPose low = casual;  // on one knee, leaning on the sword
    // Hips, waist, chest and head pitch forward by 14, 12, 14 and 30, which adds up to 70 and bows
    // the face to the ground. The sword's aim has a negative y, so the blade points down in front
    // of him.
    low.Hips = {0, -0.42f, 0.02f};
    low.HipsTurn = {14, 0, 0};
    low.Waist = {12, 0, 0};
    low.Chest = {14, 0, 0};
    low.Head = {30, 0, 0};
    low.LeftFoot = {{0.06f, 0, 0.28f}, 8, 0, 10};
    low.RightFoot = {{0.04f, 0.02f, -0.36f}, 8, 74, 6};
    low.Right.Reach = {-0.12f, -0.34f, 0.40f};
    low.Right.Aim = {-0.05f, -0.80f, 0.55f};
    low.Right.Knuckles = {0.2f, 0.5f, 0.8f};
    low.Left.Reach = {0.10f, -0.50f, 0.18f};
    low.Left.Aim = {0.2f, 0.7f, 0.6f};
    low.Left.Knuckles = {0.8f, -0.4f, 0.3f};

    moves.Teach(model, body, peak, low, true);
    // The idle clip while the hero's shield card is exhausted: the shield hangs down.
    Moves tired = moves;
    // Changes a copy, because Hew still needs the normal ready pose afterwards. The left arm comes
    // whole from casual, and the chest goes from (4, -8, 0) to (8, -2, -4), which lets that side
    // sag.
    tired.Ready.Left = casual.Left;
    tired.Ready.Chest += vec3(4, 6, -4);
    Clip lowered = tired.Idle(body);
    // The clip needs a name of its own, or it would share the one that Idle gives it with the
    // normal idle.
    lowered.Name = "idle_shield_down";
    model.Clips.push_back(lowered);
}

// The attack: raises the sword over the shoulder, pauses, and strikes down with a step.
Clip Hew(const Body& body, const BodyPose& ready) {
    // Each pose is a copy of one that is already complete, so the order of these blocks matters:
    // hold comes from raise, through from down, and settle from through.
    BodyPose raise = ready, hold, down, through, settle;
    raise.Hips = {0, -0.04f, -0.10f};
    raise.HipsTurn = {-6, 40, 0};
    raise.Waist = {-6, 10, 0};
    raise.Chest = {-10, 20, -6};
    raise.Head = {2, -52, 4};
    raise.Right.Reach = {0.20f, 0.30f, -0.16f};
    raise.Right.Aim = {0.10f, 0.55f, -0.85f};
    raise.Right.Knuckles = {0.1f, 0.8f, 0.55f};
    raise.Right.Elbow = 70;
    raise.Left.Reach = {0.06f, -0.20f, 0.42f};
    raise.LeftFoot = {{0.07f, 0.0f, 0.16f}, 2, -8, 8};
    hold = raise;
    // The pause is not quite still. A little more turn, a step back of 0.02 and a slightly higher
    // hand keep the wind-up moving between 0.22 and 0.34.
    hold.Chest.y += 3;
    hold.Hips.z -= 0.02f;
    hold.Right.Reach.y += 0.02f;
    // Starts again from ready, so nothing of the wind-up is left in fields that are not set here.
    // The left foot goes from z 0.20 to 0.46, which is the step into the blow.
    down = ready;
    down.Hips = {0, -0.20f, 0.20f};
    down.HipsTurn = {14, -14, 0};
    down.Waist = {8, -10, 0};
    down.Chest = {8, -14, 4};
    down.Head = {-24, 34, 0};
    down.Right.Reach = {-0.06f, -0.04f, 0.54f};
    down.Right.Aim = {0.02f, 0.30f, 1};
    down.Right.Knuckles = {-0.1f, -1, -0.2f};
    down.Right.Elbow = 60;
    down.Left.Reach = {0.26f, -0.34f, -0.06f};
    down.Left.Knuckles = {0.9f, -0.1f, 0.3f};
    down.LeftFoot = {{0.08f, 0, 0.46f}, 0, 0, 8};
    down.RightFoot = {{0.10f, 0, -0.22f}, 34, 34, 4};
    through = down;
    // These are added to the values in down: the hips sink from y -0.20 to -0.23 and the chest
    // turns on from -14 to -26. The hand ends at x -0.24, across the body from where it was
    // raised.
    through.Hips += vec3(0, -0.03f, 0.02f);
    through.Chest += vec3(6, -12, 0);
    through.Right.Reach = {-0.24f, -0.36f, 0.34f};
    through.Right.Aim = {-0.55f, -0.62f, 0.60f};
    through.Right.Knuckles = {-0.6f, -0.6f, -0.6f};
    settle = through;
    settle.Hips += vec3(0, 0.04f, -0.04f);
    Keys<BodyPose> attack;
    // The blow itself takes 0.16, from hold to down, and the return from settle to ready takes
    // 0.37. Ready stands at both ends, so the clip joins the stance without a jump.
    attack.At(0, ready)
        .At(0.22f, raise)
        .At(0.34f, hold)
        .At(0.50f, down)
        .At(0.60f, through)
        .At(0.78f, settle)
        .At(1.15f, ready);
    Clip strike = body.Make("attack_03", attack);
    // Equal to the time of the down key, when the sword arm is at full reach. Move both together.
    strike.Strike = 0.50f;
    return strike;
}
}  // namespace

Figure MakeFighter() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "fighter";
    // The measures must be complete before the Body is made, because DressLimbs reads them back
    // from it for the lengths of the limbs.
    Build build;
    build.Shoulders = 0.30f;
    build.HipWidth = 0.14f;
    Body body(model, build);

    DressTrunk(body);
    DressLimbs(body);
    DressSkirt(body);
    DressHead(body);
    // The sword becomes a part of its own, named so that MakeThresher can find it and swap its
    // shape. The point added below it as a child moves with the blade and lies at z 1.0, short of
    // the tip at 1.16.
    int sword = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Sword());
    model.Add("RangeOrigin", sword, {0, 0, 1.0f});
    // The shield is added to the hand itself and has no part of its own, so it follows the left
    // hand and stays when the thresher changes weapons.
    body.Dress("HandLeft", Shield());

    Moves moves;
    Stand(moves);
    Teach(model, body, moves);
    model.Clips.push_back(Hew(body, moves.Ready));

    figure.Rival = Hex(0xF09078);
    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-0.95f, 1.66f, 2.4f},
                   .At = {0.0f, 1.66f, 0.06f},
                   .View = 20,
                   .Behind = Portrait::Scene::Embers,
                   .Near = palette::Ember,
                   .Far = Hex(0x2A1C22)};
    figure.Bust = {.Clip = "win",
                   .Time = 0.56f,
                   .From = {-0.9f, 1.55f, 3.2f},
                   .At = {0.02f, 1.55f, 0.0f},
                   .View = 26,
                   .Behind = Portrait::Scene::Rays,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}

namespace {
// A flail with nails in it.
Shape Flail() {
    const Colour ash = Hex(0x9A7444), oak = Hex(0x6A4426), iron = Hex(0x8794A4);
    // The handle lies along z, with the grip near the origin. The link goes on from its end at z
    // 0.62 and bends down to (0, -0.075, 0.74), the same point to which the swingle is moved
    // below, so the two must stay equal.
    Shape flail = Shape::Bar({{0, 0, -0.34f}, {0, 0, 0.62f}}, {0.028f, 0.030f}, ash, 6, 30);
    // A band is made around the y axis, so it has to be turned onto the handle before it is moved
    // to the end.
    flail.Add(Band({0, 0, 0}, 0.040f, 0.040f, 0.060f, iron, 6, 0).Turned(90, {1, 0, 0}).Moved({0, 0, 0.60f}));
    flail.Add(Shape::Bar({{0, 0, 0.62f}, {0, -0.035f, 0.70f}, {0, -0.075f, 0.74f}}, {0.016f, 0.016f, 0.016f},
                         iron, 5, 30));
    Shape swingle =
        Shape::Bar({{0, 0, 0}, {0, 0, 0.10f}, {0, 0, 0.46f}}, {0.038f, 0.052f, 0.062f}, oak, 7, 25);
    for (int i = 0; i < 9; ++i) {
        // A turn of 2.1 radians is about 120 degrees, so the nails wind around the wood in three
        // rows. They sit from z 0.16 to 0.16 + 8 * 0.035 = 0.44, just short of the end at 0.46.
        const float turn = 2.1f * float(i), far = 0.16f + 0.035f * float(i);
        const vec3 out(std::cos(turn), std::sin(turn), 0);
        // The foot of each nail is 0.045 from the axis, inside wood that is over 0.052 thick
        // there, and the point is at 0.105. No gap shows at the base.
        swingle.Add(
            Shape::Cone(out * 0.045f + vec3(0, 0, far), out * 0.105f + vec3(0, 0, far), 0.016f, iron, 4, 0));
    }
    // The swingle is turned about its own origin before it is moved to the link, so it hangs from
    // there. At 24 degrees its far end drops by 0.46 * 0.407 = 0.187.
    return flail.Add(swingle.Turned(24, {1, 0, 0}).Moved({0, -0.075f, 0.74f})).Moved({0, -0.05f, 0});
}

Shape ThresherHead() {
    const Colour straw = Hex(0xE0B860);
    Face face;
    face.Skin = Hex(0xE0A27C);
    face.Eyes = Hex(0x4E7A4A);
    face.Brows = straw * 0.75f;
    face.Brow = -4;
    face.Jaw = 1.2f;
    face.Nose = 1.35f;
    Shape head = Head(face);
    // Hair to the neck, and a moustache that hangs over the chin.
    head.Add(Shape::Loft({{{0, 0.045f, -0.085f}, 0.125f, 0.085f, straw * 0.7f, 0.2f},
                          {{0, 0.150f, -0.050f}, 0.162f, 0.135f, straw * 0.9f, 0.1f},
                          {{0, 0.290f, -0.030f}, 0.166f, 0.148f, straw, 0.1f}},
                         10, 20)
                 .Bent([](vec3 p) { return vec3(p.x, p.y, std::min(p.z, 0.020f)); }));
    // One half of the moustache starts close to the middle at x 0.002 and is mirrored. It falls
    // from y 0.140 to 0 and thins out to 0.005 at the tip.
    head.AddMirrored(Shape::Bar({{0.002f, 0.140f, 0.168f},
                                 {0.052f, 0.126f, 0.160f},
                                 {0.086f, 0.070f, 0.138f},
                                 {0.090f, 0.0f, 0.128f}},
                                {0.020f, 0.026f, 0.020f, 0.005f}, straw * 1.1f, 5, 20));
    return head.Add(Kettle(0.30f, 0.172f, Plate));
}
}  // namespace

// The thresher: the fighter in the colours of the fields, with another head and a flail.
Figure MakeThresher() {
    // Poses, clips, portraits and the rival colour all come from the fighter, so a change to his
    // moves changes the thresher as well.
    Figure figure = MakeFighter();
    Model& model = figure.Solid;
    model.Name = "thresher";
    // The dye goes on before the new parts are put in, so the straw hair and the flail keep their
    // own colours.
    Dye(model, Cloth, Hex(0xD8C08A), ClothDark, Hex(0x8C6A3E));
    Dye(model, Trim, Hex(0x9A6236));
    // Only the shapes are replaced. The parts keep their places and their parents, so the clips
    // still drive them, and the point attached to the weapon stays where the sword had it. The
    // names must match those used for the fighter.
    model.Parts[size_t(model.Find("Head"))].Solid = ThresherHead();
    // The plume is emptied and not removed, since taking out a part would shift the index of the
    // parts after it.
    model.Parts[size_t(model.Find("Plume"))].Solid = {};
    model.Parts[size_t(model.Find("Weapon"))].Solid = Flail();
    return figure;
}
