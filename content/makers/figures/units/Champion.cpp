/*
 * Builds the champion of the arena as one finished figure: a body in gold and sea-blue armour, a
 * trident, his poses and clips, and the settings for two portraits. The shape makers return parts
 * in local coordinates, Dress puts them on a Body made from the chosen measures, and Stand fills
 * the base poses. MakeChampion runs these in a fixed order, because Dress reads the measures back
 * from the Body, and the winning pose, the bow and the attack are all copies of poses that Stand
 * has set.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
const Colour Sea = Hex(0x0F5E74), DeepSea = Hex(0x0C3850), Plume = Hex(0xC8243C), Gold = palette::Brass,
             Skin = Hex(0xA8623E), Hide = Hex(0x5E3424);

// The shaft runs along z from the start, while the prongs are flat outlines drawn upright in x and
// y. Turning the head 90 degrees about x carries y to z, so the prong bases at 0.84 meet the end
// of the collar at 0.84, and the middle tip lands at z 1.32. The last move shifts shaft and head
// together.
Shape Trident() {
    Shape trident = Shape::Bar({{0, 0, -0.90f}, {0, 0, 0.80f}}, {0.026f, 0.028f}, Hide, 6, 30);
    trident.Add(Shape::Bar({{0, 0, 0.74f}, {0, 0, 0.84f}}, {0.048f, 0.044f}, Gold, 6, 20));
    Shape prong = Shape::Plate({{-0.022f, 0.84f},
                                {0.022f, 0.84f},
                                {0.022f, 1.14f},
                                {0.052f, 1.14f},
                                {0, 1.32f},
                                {-0.052f, 1.14f},
                                {-0.022f, 1.14f}},
                               0.036f, 0.014f, Gold, Gold * 1.3f);
    // Only the prong on the +x side is drawn, and AddMirrored supplies the other. The outline
    // begins and ends at x 0, so the two halves meet in the middle without a gap.
    Shape side = Shape::Plate({{0, 0.84f},
                               {0.13f, 0.86f},
                               {0.19f, 0.94f},
                               {0.19f, 1.08f},
                               {0.225f, 1.08f},
                               {0.185f, 1.22f},
                               {0.125f, 1.08f},
                               {0.15f, 1.08f},
                               {0.145f, 0.95f},
                               {0, 0.90f}},
                              0.036f, 0.012f, Gold, Gold * 1.3f);
    Shape head = prong.AddMirrored(side);
    return trident.Add(head.Turned(90, {1, 0, 0})).Moved({0, -0.05f, 0});
}

// A fan of feathers from ear to ear.
Shape Crest() {
    Shape crest;
    constexpr int feathers = 9;
    for (int i = 0; i < feathers; ++i) {
        // With nine feathers the lean runs from -80 to 80 in steps of 20, and the fifth stands
        // upright. The length shrinks with the lean: 0.50 in the middle, 0.50 - 0.0012 * 80 =
        // 0.404 at both ends. An even count would leave no feather at 0.
        const float lean = 20.0f * (float(i) - float(feathers - 1) / 2),
                    tall = 0.50f - 0.0012f * std::abs(lean);
        const Colour tint = i % 2 ? Hex(0xF6EEDC) : Plume;
        // Each feather is turned about the origin before it is moved, so all of them fan out from
        // one point at y 0.27. Neighbours overlap: at 0.36 from that point the middle ones are
        // 0.16 wide but only about 0.126 apart. The odd ones sit 0.016 further forward, which
        // keeps overlapping faces out of one plane.
        crest.Add(Shape::Plate({{-0.020f, 0.13f},
                                {0.020f, 0.13f},
                                {0.080f, tall * 0.72f},
                                {0.045f, tall * 0.95f},
                                {0, tall},
                                {-0.045f, tall * 0.95f},
                                {-0.080f, tall * 0.72f}},
                               0.040f, 0.014f, tint, tint * 0.82f)
                      .Turned(lean, {0, 0, 1})
                      .Moved({0, 0.27f, -0.03f + (i % 2 ? 0.016f : 0.0f)}));
    }
    return crest;
}

Shape ChampionHead() {
    Face face;
    face.Skin = Skin;
    face.Brows = Hex(0x2A1A18);
    face.Jaw = 1.18f;
    face.Nose = 1.1f;
    face.Brow = -8;
    Shape head = Head(face);
    // Copied before the helmet and the crest go on, so that the smile is placed against the bare
    // head.
    const Shape skin = head;
    head.Add(Shape::Loft({{{0, 0.265f, -0.01f}, 0.156f, 0.164f, Gold * 0.7f},
                          {{0, 0.295f, -0.01f}, 0.164f, 0.172f, Gold},
                          {{0, 0.395f, -0.012f}, 0.124f, 0.134f, Gold * 1.1f},
                          {{0, 0.455f, -0.014f}, 0, 0, Gold * 1.2f}},
                         11, 32));
    head.Add(Crest());
    // A smile under a moustache.
    head.Add(Stuck(skin, 0, 0.112f,
                   Shape::Plate({{-0.055f, 0.014f}, {0, -0.022f}, {0.055f, 0.014f}, {0, 0.008f}}, 0.016f, 0,
                                Colour(1), Colour(1)),
                   0.004f));
    head.AddMirrored(Shape::Bar({{0.002f, 0.140f, 0.172f},
                                 {0.070f, 0.118f, 0.166f},
                                 {0.130f, 0.150f, 0.138f},
                                 {0.128f, 0.205f, 0.140f}},
                                {0.019f, 0.022f, 0.014f, 0.004f}, face.Brows, 5, 20));
    return head;
}

// Each shape is given in the coordinates of the part it is put on. Limb lengths come from the
// Body's measures, but the bands and loft rows have fixed heights, so a new Build in MakeChampion
// means checking those by hand.
void Dress(Body& body) {
    const Build& build = body.Measures();
    body.Dress("Hips", Shape::Loft({{{0, -0.13f, 0}, 0.16f, 0.13f, DeepSea, 0.2f},
                                    {{0, -0.02f, 0}, 0.215f, 0.170f, DeepSea, 0.2f},
                                    {{0, 0.08f, 0}, 0.200f, 0.160f, Hide, 0.2f}},
                                   10));
    // A champion's belt with a large disc.
    body.Dress("Hips", Band({0, 0.065f, 0}, 0.226f, 0.184f, 0.13f, Gold, 10));
    // The belt's front lies at z 0.184, this disc at 0.190 and the smaller red one at 0.214, so
    // each layer shows in front of the one before.
    body.Dress("Hips", Disc(0.17f, 0.17f, 0.05f, Gold * 1.15f, 10).Moved({0, 0.065f, 0.190f}));
    body.Dress("Hips", Disc(0.09f, 0.09f, 0.04f, Plume, 8).Moved({0, 0.065f, 0.214f}).Glowing());
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.180f, 0.148f, Skin, 0.2f},
                                     {{0, 0.10f, 0}, 0.186f, 0.150f, Skin * 1.05f, 0.2f},
                                     {{0, 0.22f, 0}, 0.215f, 0.165f, Skin, 0.2f}},
                                    10));
    Shape chest = Shape::Loft({{{0, -0.07f, 0}, 0.205f, 0.158f, Skin, 0.2f},
                               {{0, 0.09f, 0.016f}, 0.275f, 0.200f, Skin * 1.06f, 0.3f},
                               {{0, 0.20f, 0.006f}, 0.285f, 0.185f, Skin * 1.1f, 0.3f},
                               {{0, 0.29f, -0.01f}, 0.190f, 0.135f, Skin, 0.1f},
                               {{0, 0.35f, 0}, 0.095f, 0.095f, Skin * 0.9f, 0}},
                              11, 40);
    const Shape skin = chest;
    chest.Add(Strap(skin, {0.20f, -0.05f}, {-0.17f, 0.27f}, 0.040f, Hide));
    // The discs follow the strap: its line from (0.20, -0.05) to (-0.17, 0.27) passes y 0.024,
    // 0.114 and 0.205 at x 0.115, 0.010 and -0.095, which is where the loop puts them. If the ends
    // of the strap move, these steps must move too.
    for (int i = 0; i < 3; ++i)
        chest.Add(Stuck(skin, 0.115f - 0.105f * float(i), 0.025f + 0.090f * float(i),
                        Disc(0.085f, 0.085f, 0.03f, Gold, 8), 0.030f));
    body.Dress("Chest", chest);
    // The right upper arm has golden scales, the left one a ring.
    body.Dress("UpperArmRight", Shape::Ball({0.02f, 0.03f, 0}, {0.165f, 0.130f, 0.165f}, Gold, 9, 5, 20));
    // The bands are centred at -0.09, -0.17 and -0.25, which is 0.08 apart for a height of 0.082,
    // so each slightly overlaps the next. The radius falls from 0.116 to 0.104 as the arm below
    // tapers.
    for (int i = 0; i < 3; ++i)
        body.Dress("UpperArmRight",
                   Band({0, -0.09f - 0.08f * float(i), 0}, 0.116f - 0.006f * float(i),
                        0.116f - 0.006f * float(i), 0.082f, i % 2 ? Gold : Gold * 0.8f, 8, 0));
    body.Dress("UpperArmLeft", Band({0, -0.14f, 0}, 0.108f, 0.108f, 0.05f, Gold, 8, 0));
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.112f, 0.080f, Skin, Skin, 8));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.084f, 0.058f, Skin, Skin, 7));
    body.DressBoth("ForeArm", Shape::Loft({{{0, -0.26f, 0}, 0.064f, 0.064f, Gold},
                                           {{0, -0.24f, 0}, 0.074f, 0.074f, Gold},
                                           {{0, -0.10f, 0}, 0.092f, 0.092f, Sea},
                                           {{0, -0.08f, 0}, 0.080f, 0.080f, Gold}},
                                          7, 20));
    body.DressBoth("Hand", Fist(Skin, 1.12f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.122f, 0.086f, Skin * 0.95f, Skin, 7));
    body.DressBoth("Shin", Shin(build.Shin, Gold * 0.9f, Gold, 1.16f));
    body.DressBoth("Foot", Boot(Hide, palette::DarkLeather, build.Ankle, 1.06f));
    // The panels stand on an ellipse around the hips, with 0 in front and 180 behind: at 60 the
    // anchor is x 0.205 * 0.866 = 0.178 and z 0.165 * 0.5 = 0.083. The angle, cut to an int, also
    // makes the part name, such as Kilt-60, so two panels must not share one.
    for (float facing : {0.0f, 60.0f, -60.0f, 120.0f, -120.0f, 180.0f}) {
        const float turn = glm::radians(facing);
        body.Skirt("Kilt" + std::to_string(int(facing)), facing,
                   {0.205f * std::sin(turn), 0.01f, 0.165f * std::cos(turn)},
                   Shape::Cloth({{{0.120f, 0.02f, 0}, {0, 0.02f, 0.015f}, {-0.120f, 0.02f, 0}},
                                 {{0.150f, -0.29f, 0}, {0, -0.29f, 0.02f}, {-0.150f, -0.29f, 0}},
                                 {{0.155f, -0.35f, 0}, {0, -0.35f, 0.02f}, {-0.155f, -0.35f, 0}}},
                                0.022f, [](float, float down) { return down > 0.6f ? Gold : Sea; }),
                   14, 0.12f, true);
    }
    // The cape, in two parts.
    Sway::Hanging cape;
    // One settings object serves both pieces. Between the two calls only the pitch range and the
    // phase change, so roll, stiffness and weight carry over to the lower piece.
    cape.Pitch = {2, 90};
    cape.Roll = {-14, 14};
    cape.Stiffness = 44;
    cape.Weight = 0.9f;
    auto cloth = [](float top, float low, float length, bool hasHem) {
        return Shape::Cloth(
            {{{-top, 0.02f, 0.02f}, {0, 0.02f, -0.05f}, {top, 0.02f, 0.02f}},
             {{-low, -length * 0.88f, 0.02f}, {0, -length * 0.88f, -0.07f}, {low, -length * 0.88f, 0.02f}},
             {{-low, -length, 0.02f}, {0, -length, -0.07f}, {low, -length, 0.02f}}},
            0.022f,
            [=](float, float down) { return hasHem && down > 0.6f ? Gold : Mix(Sea, DeepSea, down * 0.5f); });
    };
    body.Hang("Cape", "Chest", {0, 0.28f, -0.155f}, cloth(0.24f, 0.33f, 0.52f, false), cape, 10);
    cape.Pitch = {-20, 40};
    cape.Phase = 0.2f;
    // The upper piece must be hung first, since this one names it as its parent. It is 0.52 long
    // and the lower one starts at -0.51, which leaves an overlap of 0.01 at the joint. Both have a
    // half-width of 0.33 there, so the edges line up.
    body.Hang("CapeEnd", "Cape", {0, -0.51f, 0}, cloth(0.33f, 0.40f, 0.50f, true), cape);
    body.Dress("Head", ChampionHead());
}

// Stands with his chest out.
void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    // The yaws cancel along the spine: 24 for the hips, -6 for the waist, -8 for the chest and -10
    // for the head add up to 0. He stands side-on and still faces forward; change one and another
    // has to make up for it.
    ready.Hips = {0, -0.08f, 0};
    ready.HipsTurn = {2, 24, 0};
    ready.Waist = {0, -6, 0};
    ready.Chest = {-5, -8, 0};
    ready.Head = {0, -10, 0};
    ready.LeftFoot = {{0.10f, 0, 0.20f}, 6, 0, 10};
    ready.RightFoot = {{0.14f, 0, -0.20f}, 38, 0, 8};
    ready.Right.Reach = {0.28f, -0.22f, 0.14f};
    ready.Right.Aim = {0.12f, 0.86f, 0.45f};
    ready.Right.Knuckles = {0.2f, -0.45f, 0.85f};
    ready.Right.Elbow = 60;
    ready.Left.Reach = {0.34f, 0.02f, 0.34f};
    ready.Left.Aim = {0.3f, 0.9f, 0.2f};
    ready.Left.Knuckles = {0.6f, -0.1f, 0.7f};
    ready.Left.Elbow = 60;
    BodyPose& casual = moves.Casual;
    // What is not set below stays as in ready, such as the chest and the reach of the right hand.
    // Later changes to ready would not reach this copy, so ready has to be complete first. The
    // same goes for carry.
    casual = ready;
    casual.Hips = {0.02f, -0.01f, 0};
    casual.HipsTurn = {0, 6, 4};
    casual.Waist = {0, 0, -4};
    casual.Head = {-4, 0, 0};
    casual.LeftFoot = {{0.08f, 0, 0.08f}, 22, 0, 10};
    casual.RightFoot = {{0.05f, 0, 0}, 14, 0, 6};
    casual.Right.Aim = {0.10f, 0.99f, 0.05f};
    casual.Right.Knuckles = {0.2f, 0, 0.98f};
    casual.Left.Reach = {0.10f, -0.36f, -0.02f};
    casual.Left.Aim = {-0.5f, 0, 0.9f};
    casual.Left.Knuckles = {-0.85f, -0.5f, 0};
    casual.Left.Elbow = 80;
    BodyPose& carry = moves.Carry;
    carry = ready;
    carry.Hips = {0, -0.05f, 0};
    carry.HipsTurn = {14, 0, 0};
    carry.Chest = {0, 0, 0};
    carry.Head = {-16, 0, 0};
    carry.Right.Reach = {0.24f, -0.30f, 0.08f};
    carry.Right.Aim = {0.10f, 0.45f, 0.9f};
    carry.Right.Knuckles = {0.1f, -0.9f, 0.45f};
    carry.Left.Reach = {0.18f, -0.32f, 0.16f};
    carry.Left.Slack = 1;
    moves.Pace = 0.58f;
}

// The attack: draws the trident back, pauses, and thrusts.
Clip Thrust(const Body& body, const BodyPose& ready) {
    BodyPose draw = ready, hold, thrust, back;
    draw.Hips = {0, -0.12f, -0.18f};
    // The wind-up keeps his face to the front: 56 here, -6 kept from ready's waist, 16 for the
    // chest and -66 for the head add up to 0.
    draw.HipsTurn = {-4, 56, 0};
    draw.Chest = {-6, 16, 0};
    draw.Head = {0, -66, 0};
    draw.Right.Reach = {0.26f, 0.10f, -0.24f};
    draw.Right.Aim = {-0.75f, 0.05f, 0.65f};
    draw.Right.Knuckles = {0, -1, 0.1f};
    draw.Right.Elbow = 70;
    draw.Left.Reach = {0.20f, 0.08f, 0.48f};
    hold = draw;
    hold.Hips.z -= 0.02f;
    // Starts again from ready and not from draw, so the right elbow goes back from 70 to 60. The
    // feet change places: the right one goes from z -0.20 to 0.54, the left one from 0.20 to
    // -0.20.
    thrust = ready;
    thrust.Hips = {0, -0.22f, 0.32f};
    thrust.HipsTurn = {14, -24, 0};
    thrust.Waist = {8, -10, 0};
    thrust.Chest = {4, -16, 0};
    thrust.Head = {-18, 46, 0};
    thrust.RightFoot = {{0.10f, 0, 0.54f}, 4, 0, 8};
    thrust.LeftFoot = {{0.12f, 0, -0.20f}, 40, 44, 8};
    thrust.Right.Reach = {0.02f, -0.04f, 0.56f};
    thrust.Right.Aim = {0.45f, -0.04f, 0.9f};
    thrust.Right.Knuckles = {0, -1, 0};
    thrust.Left.Reach = {0.42f, 0.06f, -0.20f};
    back = thrust;
    back.Hips.z -= 0.05f;
    back.Right.Reach.z -= 0.06f;
    Keys<BodyPose> keys;
    // The pose back is keyed twice, which holds it from 0.68 to 0.82. With ready at both ends, the
    // clip leaves the stance and returns to it without a jump.
    keys.At(0, ready)
        .At(0.26f, draw)
        .At(0.38f, hold)
        .At(0.55f, thrust)
        .At(0.68f, back)
        .At(0.82f, back)
        .At(1.2f, ready);
    Clip clip = body.Make("attack_03", keys);
    // This is the time of the thrust key above, and the two must change together.
    clip.Strike = 0.55f;
    return clip;
}
}  // namespace

// Galfrid the Applauded, the champion of the arena.
Figure MakeChampion() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "champion";
    Build build;
    // The measures have to be set before the Body is made from them.
    build.Thigh = 0.47f;
    build.Shoulders = 0.345f;
    build.HipWidth = 0.145f;
    build.Waist = 0.19f;
    build.UpperArm = 0.32f;
    build.ForeArm = 0.30f;
    Body body(model, build);
    Dress(body);
    const int weapon = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Trident());
    // As a child of the weapon this point follows it through every clip. Its y repeats the shift
    // at the end of Trident(), and z 1.1 lies between the prong bases at 0.84 and the tip at 1.32.
    model.Add("RangeOrigin", weapon, {0, -0.05f, 1.1f});

    model.Parts[size_t(body.Part("Speech"))].Rest.At.y += 0.15f;  // above his feathers

    Moves moves;
    Stand(moves);
    BodyPose peak = moves.Casual;  // takes the applause
    peak.Chest = {-12, 0, 0};
    peak.Head = {-16, 0, 0};
    peak.Right.Reach = {0.36f, 0.38f, 0.06f};
    peak.Left.Reach = {0.46f, 0.30f, 0.06f};
    peak.Left.Slack = 0.8f;
    BodyPose low = moves.Casual;  // bows
    low.Hips = {0, -0.08f, -0.08f};
    low.HipsTurn = {26, 0, 0};
    low.Waist = {20, 0, 0};
    low.Chest = {20, 0, 0};
    low.Head = {14, 0, 0};
    low.Left.Reach = {-0.12f, -0.20f, 0.32f};
    moves.Teach(model, body, peak, low, false);
    model.Clips.push_back(Thrust(body, moves.Ready));

    figure.Face = {.Clip = "idle_boring",
                   .Time = 0,
                   .From = {-0.8f, 1.62f, 2.9f},
                   .At = {0.0f, 1.80f, 0.04f},
                   .View = 23,
                   .Behind = Portrait::Scene::Rays,
                   .Near = Hex(0x6FD0D8),
                   .Far = Hex(0x102E40)};
    // The bust keeps the camera position and the rays of the face portrait. Both refer to clips by
    // name, so renaming a clip means changing these strings as well.
    figure.Bust = figure.Face;
    figure.Bust.Clip = "win";
    figure.Bust.Time = 0.6f;
    figure.Bust.At.y = 1.74f;
    figure.Bust.View = 32;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}
