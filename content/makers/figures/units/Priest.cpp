/*
 * Builds a priest as a clothed, posed and animated model, and derives two further figures from it.
 * MakePriest fixes the proportions, lays clothing on named body parts, attaches the mace and book,
 * then fills the poses from which the clips are made. Body carries the parts and measurements
 * through the dressing helpers, while Moves carries the poses, so Stand must run before Teach and
 * Smite read them. MakeMarl and MakeOrla call MakePriest, recolour the result, and replace the
 * shapes of chosen parts, so a change to the priest's body, poses or clips reaches them too.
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
// These constants do double duty. The Dye calls in MakeMarl and MakeOrla pass them as the colours
// to be replaced, so the clothing here and the recolouring there must go on using the same names.
// Cream is passed to none of those calls.
const Colour White = Hex(0xEDE2CC), Cream = Hex(0xC9B48E), Gold = Hex(0xD9A441), Wine = Hex(0x9C3F46),
             Hem = Hex(0xB46A54), Skin = Hex(0x8E5A3E);
const Colour Sun = Hex(0xFFE08A);

// A ring with rays, facing z.
Shape Halo() {
    Shape halo;
    constexpr int rays = 12;
    // Sine gives x and cosine gives y, so point 0 is at the top, 0.26 from the centre. With 12
    // rays the points are 30 degrees apart, and rim(12) comes round to rim(0), which lets the last
    // bar close the ring.
    auto rim = [](int i) {
        float turn = i * 6.2831853f / rays;
        return vec3(std::sin(turn), std::cos(turn), 0) * 0.26f;
    };
    for (int i = 0; i < rays; ++i) {
        halo.Add(Shape::Bar({rim(i) * 1.003f, rim(i + 1) * 1.003f}, {0.024f, 0.024f}, Gold, 4, 50));
        // Long and short rays alternate: an even i ends at 0.26 * 1.58, about 0.41 from the
        // centre, and an odd i at 0.26 * 1.28, about 0.33. An even number of rays keeps the
        // alternation unbroken where the ring closes.
        halo.Add(Shape::Cone(rim(i) * 1.05f, rim(i) * (i % 2 ? 1.28f : 1.58f), 0.026f, Sun, 3, 0));
    }
    return halo;
}

Shape Mace() {
    // The mace lies along z with its head towards positive z. Held items share this axis, which is
    // why the range origin and the replacement weapons further down are also laid out along z.
    Shape mace = Shape::Bar({{0, 0, -0.20f}, {0, 0, 0.62f}}, {0.024f, 0.022f}, Hex(0x7A4E32), 6);
    mace.Add(Shape::Ball({0, 0, -0.22f}, vec3(0.036f), Gold, 6, 4, 0));
    mace.Add(Shape::Bar({{0, 0, 0.50f}, {0, 0, 0.55f}}, {0.040f, 0.052f}, Gold, 6, 20));
    mace.Add(Shape::Ball({0, 0, 0.68f}, vec3(0.092f), Sun, 7, 5, 0).Glowing());
    // Five flanges stand 72 degrees apart, which fills the full 360. The outline has its length in
    // y, so the quarter turn about x lays it along z, and taking abs of z keeps it at the head
    // end. The outline's x, from 0.05 to 0.155, becomes the distance from the shaft.
    for (int i = 0; i < 5; ++i)
        mace.Add(
            Shape::Plate({{0.05f, 0.55f}, {0.155f, 0.66f}, {0.125f, 0.77f}, {0.05f, 0.85f}, {0.09f, 0.68f}},
                         0.032f, 0.010f, Gold, Gold * 1.2f)
                .Turned(90, {1, 0, 0})
                .Bent([](vec3 p) { return vec3(p.x, p.y, -p.z); })
                .Bent([](vec3 p) { return vec3(p.x, p.y, std::abs(p.z)); })
                .Turned(i * 72.0f, {0, 0, 1}));
    // The shift to y = -0.05 puts the shaft where the hand part holds it. MakePriest places the
    // range origin at the same y, so the two have to move together.
    return mace.Moved({0, -0.05f, 0});
}

Shape Book() {
    Shape book = Shape::Box({0, 0, 0}, {0.20f, 0.05f, 0.26f}, Hex(0xF2E6CF), 0);
    // The covers measure 0.225 by 0.285 against 0.20 by 0.26 for the pages, so they stand out past
    // the paper. The two passes differ just in the sign of y.
    for (float side : {1.0f, -1.0f})
        book.Add(Shape::Box({0, side * 0.030f, 0}, {0.225f, 0.016f, 0.285f}, Wine, 0));
    book.Add(Shape::Box({-0.11f, 0, 0}, {0.016f, 0.074f, 0.285f}, Wine * 0.8f, 0));
    book.Add(Disc(0.10f, 0.10f, 0.012f, Gold, 6).Turned(-90, {1, 0, 0}).Moved({0, 0.042f, 0}));
    book.Add(Disc(0.10f, 0.10f, 0.012f, Gold, 6).Turned(90, {1, 0, 0}).Moved({0, -0.042f, 0}));
    return book.Moved({0.04f, -0.13f, 0.03f});
}

void DressTrunk(Body& body) {
    // Loft rows are listed from the bottom up, giving a centre, a half width, a half depth and a
    // colour. Keep y rising when adding a row, as the other lofts do.
    body.Dress("Hips", Shape::Loft({{{0, -0.12f, 0}, 0.13f, 0.11f, Cream * 0.6f, 0.1f},
                                    {{0, -0.02f, 0}, 0.178f, 0.146f, White, 0.1f},
                                    {{0, 0.08f, 0}, 0.150f, 0.125f, White, 0.1f}},
                                   9));
    // At y = 0.060 the hips loft has narrowed to a half width of about 0.156, so a belt of 0.190
    // stands clear of the cloth instead of sinking into it.
    body.Dress("Hips", Band({0, 0.060f, 0}, 0.190f, 0.158f, 0.065f, Gold, 9));
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.138f, 0.115f, White, 0.1f},
                                     {{0, 0.10f, 0}, 0.132f, 0.110f, White, 0.1f},
                                     {{0, 0.20f, 0}, 0.150f, 0.122f, White, 0.1f}},
                                    9));
    body.Dress("Chest", Shape::Loft({{{0, -0.07f, 0}, 0.142f, 0.118f, White, 0.1f},
                                     {{0, 0.08f, 0.014f}, 0.182f, 0.155f, White, 0.2f},
                                     {{0, 0.18f, 0.008f}, 0.190f, 0.148f, White, 0.2f},
                                     {{0, 0.27f, -0.006f}, 0.140f, 0.110f, White, 0.1f},
                                     {{0, 0.32f, 0}, 0.075f, 0.078f, Wine, 0}},
                                    9, 34));
    body.Dress("Chest", Mantle(0.310f, 0.225f, 0.135f, 0.340f, Wine, Gold, 12));
    body.Dress("Chest", Disc(0.115f, 0.115f, 0.03f, Sun, 8).Moved({0, 0.165f, 0.212f}).Glowing());
    // This disc is larger than the glowing one and lies 0.01 further back, so it shows as a gold
    // rim 0.035 wide. Bringing it forward past z = 0.212 would cover the glow.
    body.Dress("Chest", Disc(0.150f, 0.150f, 0.03f, Gold, 8).Moved({0, 0.165f, 0.202f}));
    // The stole shows in front, from the collar to the belt.
    body.Dress("Chest", Shape::Cloth({{{0.055f, 0.12f, 0.190f}, {-0.055f, 0.12f, 0.190f}},
                                      {{0.055f, -0.02f, 0.170f}, {-0.055f, -0.02f, 0.170f}},
                                      {{0.055f, -0.12f, 0.155f}, {-0.055f, -0.12f, 0.155f}}},
                                     0.016f, [](float, float) { return White; }));
}

void DressLimbs(Body& body) {
    // Limb lengths come from the body's own measurements, so sleeves, legs and boots still fit
    // when MakePriest changes the build.
    const Build& build = body.Measures();
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.074f, 0.066f, White, White * 0.94f, 7));
    body.DressBoth("ForeArm", Sleeve(build.ForeArm, 0.066f, 0.108f, White, Gold));
    // The bare arm is about 0.03 thick, well inside the sleeve's 0.066 to 0.108, so it stays
    // within the cloth and shows at the open cuff.
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.03f, 0.032f, Skin, Skin, 5));
    body.DressBoth("Hand", Fist(Skin, 0.92f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.09f, 0.065f, White * 0.9f, White * 0.9f, 4));
    body.DressBoth("Shin", Limb(build.Shin, 0.062f, 0.05f, Cream * 0.6f, Cream * 0.6f, 4));
    body.DressBoth("Foot", Boot(Hex(0xA8743C), palette::DarkLeather, build.Ankle, 0.95f));
    // The gown's main tint is White and its lower colour is Hem. The variants pass that same pair
    // to Dye, so they recolour both ends of the cloth in one call.
    Gown gown;
    gown.Width = 0.18f;
    gown.Hem = 0.35f;
    gown.Tint = White;
    gown.Low = Hem;
    gown.Front = Wine;
    gown.Trim = Gold;
    Wear(body, gown);
}

void DressHead(Body& body) {
    Face face;
    face.Skin = Skin;
    face.Eyes = Hex(0x5A3420);
    face.Brows = Hex(0x2A1A16);
    face.Lips = Hex(0xA04A48);
    face.Jaw = 0.90f;
    face.Nose = 0.85f;
    face.Brow = 4;
    Shape head = Head(face);
    Colour hair = Hex(0x33221E);
    // Hair drawn back under a circlet, with a bun.
    head.Add(Shape::Loft({{{0, 0.08f, -0.055f}, 0.105f, 0.095f, hair * 0.8f, 0},
                          {{0, 0.20f, -0.035f}, 0.152f, 0.135f, hair, 0, -6},
                          {{0, 0.315f, -0.018f}, 0.152f, 0.158f, hair * 1.15f, 0, -12},
                          {{0, 0.395f, -0.020f}, 0.105f, 0.115f, hair * 1.35f, 0, -8},
                          {{0, 0.425f, -0.025f}, 0, 0, hair * 1.4f}},
                         10, 30));
    head.Add(Shape::Ball({0, 0.34f, -0.185f}, {0.090f, 0.085f, 0.080f}, hair * 1.25f, 8, 5, 25));
    // The circlet has half sizes of 0.168 and 0.176 against 0.152 and 0.158 for the hair at nearly
    // the same height, so it rests outside the hair. Its tilt of -7 degrees goes with the slope
    // given to the hair rows.
    head.Add(Band({0, 0.325f, -0.012f}, 0.168f, 0.176f, 0.034f, Gold, 10, 0).Turned(-7, {1, 0, 0}));
    head.Add(Shape::Plate({{0, 0.045f}, {0.026f, 0}, {0, -0.04f}, {-0.026f, 0}}, 0.03f, 0.008f, Sun, Sun)
                 .Moved({0, 0.345f, 0.168f})
                 .Glowing());
    head.AddMirrored(Shape::Ball({0.150f, 0.135f, -0.01f}, {0.014f, 0.026f, 0.014f}, Gold, 5, 3, 0));
    // The head is put on the body after hair, circlet, jewel and earrings have been gathered into
    // one shape. The variants later replace that whole shape, so none of these pieces carries over
    // to them.
    body.Dress("Head", head);
    Sway::Hanging ring;
    ring.Pitch = {-4, 4};
    ring.Roll = {-5, 5};
    ring.Weight = 0.2f;
    ring.Stiffness = 40;
    // The halo hangs from the chest and not from the head, so bowing the head, by 30 degrees in
    // the kneeling pose, does not swing it round. Its own sway is kept to a few degrees by the
    // ranges above.
    body.Hang("Halo", "Chest", {0, 0.56f, -0.24f}, Halo(), ring);
}

void Stand(Moves& moves) {
    // The turns build on one another up the spine, so the yaws are chosen to cancel: 18 for the
    // hips, -4 waist, -5 chest and -9 head add up to 0. The stance is turned while the face looks
    // straight ahead. Change one of them and another has to make up for it.
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.045f, 0};
    ready.HipsTurn = {2, 18, 0};
    ready.Waist = {2, -4, 0};
    ready.Chest = {0, -5, 0};
    ready.Head = {-3, -9, 0};
    ready.LeftFoot = {{0.04f, 0, 0.15f}, 4, 0, 6};
    ready.RightFoot = {{0.07f, 0, -0.14f}, 30, 0, 4};
    ready.Right.Reach = {0.22f, -0.24f, 0.22f};
    ready.Right.Aim = {0.20f, 0.92f, 0.25f};
    ready.Right.Knuckles = {0.1f, -0.25f, 0.95f};
    ready.Right.Elbow = 45;
    ready.Left.Reach = {0.02f, -0.24f, 0.36f};
    ready.Left.Aim = {0.1f, 0.75f, 0.6f};
    ready.Left.Knuckles = {-0.2f, -0.6f, 0.75f};
    ready.Left.Elbow = 40;

    BodyPose& casual = moves.Casual;
    casual.Hips = {0.01f, -0.012f, 0};
    casual.Chest = {-2, 0, 0};
    casual.Head = {4, 0, 0};
    casual.RightFoot = {{0.03f, 0, 0}, 12, 0, 6};
    casual.LeftFoot = {{0.03f, 0, 0.04f}, 12, 0, 6};
    casual.Right.Reach = {0.12f, -0.46f, 0.16f};
    casual.Right.Aim = {0.15f, -0.4f, 0.9f};
    casual.Right.Knuckles = {0, -0.9f, -0.4f};
    casual.Left.Reach = {-0.08f, -0.26f, 0.32f};
    casual.Left.Aim = {-0.1f, 0.6f, 0.75f};
    casual.Left.Knuckles = {-0.3f, -0.7f, 0.6f};

    // Leaning forward is balanced by the head: 11 at the hips and 5 at the waist against -14 at
    // the head leave 2 degrees. Fields not set here keep the defaults of BodyPose.
    BodyPose& carry = moves.Carry;
    carry.HipsTurn = {11, 0, 0};
    carry.Waist = {5, 0, 0};
    carry.Head = {-14, 0, 0};
    carry.Right.Reach = {0.20f, -0.38f, 0.06f};
    carry.Right.Aim = {0.15f, 0.75f, 0.6f};
    carry.Right.Knuckles = {0.2f, -0.6f, 0.75f};
    carry.Left.Reach = {-0.02f, -0.28f, 0.28f};
    carry.Left.Aim = {0, 0.9f, 0.3f};
    carry.Left.Knuckles = {-0.5f, -0.3f, 0.8f};
    moves.Step = 0.78f;
    moves.Swing = 0.6f;
}

void Teach(Model& model, const Body& body, const Moves& moves) {
    const BodyPose& ready = moves.Ready;
    const BodyPose& casual = moves.Casual;
    // Starting from the ready pose keeps its feet, waist and elbows. The yaw of hips, chest and
    // head is cleared, and both hands go from below the shoulders to well above, the right from y
    // -0.24 to 0.46.
    BodyPose peak = ready;
    peak.Hips = {0, 0.005f, 0};
    peak.HipsTurn = {-3, 0, 0};
    peak.Chest = {-12, 0, 0};
    peak.Head = {-18, 0, 0};
    peak.Right.Reach = {0.22f, 0.46f, 0.06f};
    peak.Right.Aim = {0.1f, 1, 0};
    peak.Left.Reach = {0.30f, 0.36f, 0.12f};
    peak.Left.Aim = {0.2f, 1, 0.2f};
    peak.Left.Knuckles = {0.3f, -0.2f, 0.9f};

    BodyPose low = casual;  // kneels with clasped hands
    low.Hips = {0, -0.44f, 0.02f};
    low.HipsTurn = {6, 0, 0};
    low.Waist = {10, 0, 0};
    low.Chest = {10, 0, 0};
    low.Head = {30, 0, 0};
    low.LeftFoot = {{0.02f, 0.02f, -0.40f}, 6, 76, 8};
    low.RightFoot = {{0.02f, 0.02f, -0.40f}, 6, 76, 8};
    // For either arm a negative x leads inward across the body, so -0.14 on both sides brings the
    // hands together. The left hand changes just its reach and keeps the aim and knuckles copied
    // from the casual pose.
    low.Right.Reach = {-0.14f, -0.26f, 0.36f};
    low.Right.Aim = {0.1f, -0.8f, 0.6f};
    low.Right.Knuckles = {-0.6f, 0.3f, 0.7f};
    low.Left.Reach = {-0.14f, -0.24f, 0.32f};
    moves.Teach(model, body, peak, low, true);
}

// The attack: raises the mace, and strikes down.
Clip Smite(const Body& body, const BodyPose& ready) {
    BodyPose raise = ready, hold, down, after;
    raise.Hips = {0, -0.02f, -0.08f};
    raise.HipsTurn = {-5, 30, 0};
    raise.Chest = {-12, 16, -4};
    raise.Head = {-2, -38, 0};
    raise.Right.Reach = {0.20f, 0.40f, -0.08f};
    raise.Right.Aim = {0.25f, 0.85f, -0.5f};
    raise.Right.Knuckles = {0, 0.5f, 0.85f};
    raise.Right.Elbow = 70;
    raise.Left.Reach = {0.16f, -0.05f, 0.46f};
    raise.RightFoot.Heel = 10;
    // The hold is the raised pose with the hand 0.02 and the hips 0.01 higher, so the figure still
    // drifts during the pause. It must be copied after the last change to raise, or it would lack
    // the lifted heel.
    hold = raise;
    hold.Right.Reach.y += 0.02f;
    hold.Hips.y += 0.01f;
    // The blow starts again from ready, so nothing of the raised pose leaks into it. The hips go
    // from z -0.08 to 0.16, which carries the body 0.24 forward behind the mace.
    down = ready;
    down.Hips = {0, -0.16f, 0.16f};
    down.HipsTurn = {14, -14, 0};
    down.Waist = {9, -8, 0};
    down.Chest = {8, -14, 3};
    down.Head = {-22, 26, 0};
    down.LeftFoot = {{0.06f, 0, 0.36f}, 2, 0, 6};
    down.RightFoot = {{0.08f, 0, -0.18f}, 30, 36, 4};
    down.Right.Reach = {-0.05f, -0.06f, 0.52f};
    down.Right.Aim = {0, 0.25f, 1};
    down.Right.Knuckles = {0, -1, 0.25f};
    down.Right.Elbow = 55;
    down.Left.Reach = {0.24f, -0.30f, 0.06f};
    after = down;
    after.Hips.y -= 0.02f;
    after.Right.Reach = {-0.12f, -0.26f, 0.44f};
    after.Right.Aim = {-0.2f, -0.2f, 1};
    Keys<BodyPose> attack;
    // The clip begins and ends in ready, so it joins on to the stance. Entering after at both 0.66
    // and 0.82 holds the mace low for 0.16 before the return.
    attack.At(0, ready)
        .At(0.26f, raise)
        .At(0.38f, hold)
        .At(0.55f, down)
        .At(0.66f, after)
        .At(0.82f, after)
        .At(1.2f, ready);
    Clip strike = body.Make("attack_03", attack);
    // The moment of impact equals the key time of down. If that key moves, this value has to move
    // with it, or the hit will not match the picture.
    strike.Strike = 0.55f;
    return strike;
}
}  // namespace

Figure MakePriest() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "priest";
    // The proportions are set before Body is constructed from them. The dressing calls then work
    // on that body and write into the model inside figure.
    Build build;
    build.Shoulders = 0.225f;
    build.HipWidth = 0.112f;
    Body body(model, build);

    DressTrunk(body);
    DressLimbs(body);
    DressHead(body);
    // The mace is a part of its own, so the variants can look it up by name and swap it. The book
    // is dressed on to the left hand instead and stays there in them. The returned index makes the
    // range origin a child of the mace, at z = 0.7 within the glowing ball.
    int mace = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, Mace());
    model.Add("RangeOrigin", mace, {0, -0.05f, 0.7f});
    body.Dress("HandLeft", Book());

    Moves moves;
    Stand(moves);
    Teach(model, body, moves);
    model.Clips.push_back(Smite(body, moves.Ready));

    figure.Rival = Hex(0xD8889C);
    // C++ requires these named fields to appear in the order in which the struct declares them.
    // The clip names must match clips of the model.
    figure.Face = {.Clip = "idle_boring",
                   .Time = 0,
                   .From = {-0.7f, 1.66f, 2.5f},
                   .At = {0.0f, 1.66f, 0.04f},
                   .View = 19,
                   .Behind = Portrait::Scene::Arches,
                   .Near = palette::Brass,
                   .Far = Hex(0x3A2630)};
    figure.Bust = {.Clip = "win",
                   .Time = 0.6f,
                   .From = {-0.6f, 1.5f, 3.3f},
                   .At = {0.02f, 1.60f, 0.0f},
                   .View = 28,
                   .Behind = Portrait::Scene::Arches,
                   .Near = palette::Parchment,
                   .Far = palette::Mist};
    return figure;
}

namespace {
// A collar of lace that stands up behind the head, facing z.
Shape Fan(Colour lace, Colour rim) {
    std::vector<glm::vec2> outline = {{-0.10f, -0.20f}, {0.10f, -0.20f}};
    constexpr int teeth = 9;
    for (int i = 0; i <= 2 * teeth; ++i) {
        // The 19 points run from -12 to 192 degrees in steps of about 11.3. Odd points lie at 0.37
        // and even ones at 0.31, which gives nine teeth and begins and ends on a notch. Together
        // with the two lower corners they go round anticlockwise.
        const float turn = glm::radians(-12 + 204.0f * float(i) / (2 * teeth)), out = i % 2 ? 0.37f : 0.31f;
        outline.emplace_back(std::cos(turn) * out, std::sin(turn) * out);
    }
    return Shape::Plate(outline, 0.030f, 0.030f, lace, rim);
}

Shape Stiletto(Colour grip) {
    Shape knife =
        Shape::Plate({{-0.030f, 0.07f}, {0.030f, 0.07f}, {0.036f, 0.16f}, {0, 0.62f}, {-0.036f, 0.16f}},
                     0.030f, 0.016f, Hex(0x9AA8BC), Colour(1))
            .Turned(90, {1, 0, 0});
    knife.Add(
        Shape::Bar({{-0.085f, 0, 0.065f}, {0.085f, 0, 0.065f}}, {0.020f, 0.020f}, Hex(0xD8DCE8), 5, 30));
    knife.Add(Shape::Bar({{0, 0, -0.13f}, {0, 0, 0.06f}}, {0.020f, 0.024f}, grip, 5, 30));
    // Add is chained into Moved, so the shift applies to the whole knife with blade, guard and
    // grip, and not to the ball alone. The guard at z = 0.065 covers the joint between the grip,
    // ending at 0.06, and the blade, starting at 0.07.
    return knife.Add(Shape::Ball({0, 0, -0.15f}, vec3(0.032f), Hex(0xE04880), 5, 4, 0).Glowing())
        .Moved({0, -0.05f, 0});
}
}  // namespace

// Marl, a widow in violet and black.
Figure MakeMarl() {
    Figure figure = MakePriest();
    // The colour set by MakePriest is cleared, so this figure carries none of its own.
    figure.Rival.reset();
    Model& model = figure.Solid;
    model.Name = "marl";
    const Colour crape = Hex(0x4E2A7C), night = Hex(0x22182E), silver = Hex(0xC8CCDC), rose = Hex(0xE04880);
    // Recolouring comes before the new head, collar and knife are put in, so those shapes keep the
    // colours they are built with.
    Dye(model, Skin, night);  // gloves
    Dye(model, White, crape, Hem, night);
    Dye(model, Wine, Hex(0x8C2050), Hem, night);
    Dye(model, Gold, silver);
    Dye(model, Sun, rose);
    Face face;
    face.Skin = Hex(0xF0D4C4);
    face.Eyes = Hex(0x7A4AA8);
    face.Brows = Hex(0x2A2030);
    face.Lips = Hex(0xB0204C);
    face.Jaw = 0.86f;
    face.Nose = 0.85f;
    face.Brow = 14;
    face.Ears = false;
    Shape head = Head(face);
    const Colour hair = Hex(0xE8E4EC);
    // White hair under a veil.
    head.Add(Shape::Loft({{{0, 0.10f, -0.055f}, 0.115f, 0.100f, hair * 0.7f},
                          {{0, 0.22f, -0.030f}, 0.150f, 0.130f, hair * 0.9f, 0, -8},
                          {{0, 0.325f, -0.012f}, 0.150f, 0.158f, hair, 0, -14},
                          {{0, 0.420f, -0.022f}, 0.080f, 0.090f, hair, 0, -8}},
                         10, 25));
    head.Add(Hood(night * 1.5f, 1.06f, 0.06f, 0.82f));
    // This spot is added once and not mirrored, so it marks one side of the face.
    head.Add(Disc(0.012f, 0.012f, 0.010f, palette::Ink, 4).Moved({0.060f, 0.120f, 0.128f}));
    // Assigning Solid replaces the shape and leaves the part in place, so the collar keeps the
    // halo's position and sway. The names must be ones MakePriest created, because the result of
    // Find is used directly as an index.
    model.Parts[size_t(model.Find("Head"))].Solid = head;
    model.Parts[size_t(model.Find("Halo"))].Solid = Fan(night, rose);
    model.Parts[size_t(model.Find("Weapon"))].Solid = Stiletto(night);
    figure.Face.Behind = figure.Bust.Behind = Portrait::Scene::Moon;
    figure.Face.Near = Hex(0xB088E8);
    figure.Face.Far = Hex(0x1C1230);
    return figure;
}

// Orla, a ghost with a large quill.
Figure MakeOrla() {
    Figure figure = MakePriest();
    figure.Rival.reset();
    Model& model = figure.Solid;
    model.Name = "orla";
    const Colour ash = Hex(0x5C6678), slate = Hex(0x2C3444), pale = Hex(0xB4C6DC), ghost = Hex(0xCFF4FF);
    // As in MakeMarl, the inherited colours are changed first and the new shapes come after. The
    // face below repeats the skin colour given here, so that head and hands match.
    Dye(model, Skin, Hex(0xA8B4C4));
    Dye(model, White, ash, Hem, slate);
    Dye(model, Wine, slate, Hem, slate * 0.8f);
    Dye(model, Gold, pale);
    Dye(model, Sun, ghost);
    Face face;
    face.Skin = Hex(0xA8B4C4);
    face.Eyes = ghost;
    face.Brows = Hex(0x6A7486);
    face.Lips = Hex(0x7A7C90);
    face.Jaw = 0.86f;
    face.Nose = 1.1f;
    face.Brow = -14;
    face.Ears = false;
    Shape head = Head(face);
    head.Add(Hood(ash * 1.15f, 1.03f, 0.0f, 0.86f));
    // A wimple under the chin.
    head.Add(Shape::Loft({{{0, -0.07f, 0.030f}, 0.125f, 0.120f, pale * 0.8f},
                          {{0, 0.04f, 0.030f}, 0.110f, 0.112f, pale},
                          {{0, 0.095f, 0.012f}, 0.128f, 0.122f, pale}},
                         10, 20));
    model.Parts[size_t(model.Find("Head"))].Solid = head;
    // The quill takes the mace's place with the same drop of 0.05, and is also drawn back 0.25
    // along its length. The range origin is a separate part and stays where MakePriest put it.
    model.Parts[size_t(model.Find("Weapon"))].Solid =
        Quill(1.15f, Hex(0xF4F8FC), slate).Moved({0, -0.05f, -0.25f});
    figure.Face.Near = pale;
    figure.Face.Far = Hex(0x1E2638);
    return figure;
}
