/*
 * Builds three robed figures on one skeleton: a hooded stranger, a ferryman and a copyist.
 * MakeStranger dresses the body, adds a stick and teaches all the clips; the other two call it,
 * then recolour the finished model and swap or add shapes on its named parts. They therefore share
 * its movements, and a change to the stranger's clothes, stance or part names reaches all three.
 * The ferryman also gets a new part after the clips exist, so each stored pose has to be extended
 * to match.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

using glm::vec3;
using namespace tailor;

namespace {
const Colour Cloak = Hex(0x5E6E80), Deep = Hex(0x39445A), Hide = palette::Leather;

// A broad, pointed hat of straw.
Shape StrawHat() {
    const Colour straw = Hex(0xB8862E);
    // The rings run from the inside of the brim outwards, round its edge and up to a point of zero
    // radius, so the dark underside and the bright top are one skin.
    Shape hat = Shape::Loft({{{0, 0.235f, 0}, 0.130f, 0.140f, straw * 0.35f},
                             {{0, 0.205f, 0}, 0.420f, 0.410f, straw * 0.5f},
                             {{0, 0.222f, 0}, 0.432f, 0.422f, straw * 1.2f},
                             {{0, 0.330f, 0}, 0.285f, 0.282f, straw},
                             {{0, 0.470f, -0.02f}, 0.185f, 0.190f, straw * 1.15f},
                             {{0, 0.545f, -0.02f}, 0, 0, straw * 1.3f}},
                            12, 12)
                    .Faceted(0.10f, 4);
    // At this height the hat is about 0.274 wide, so the band at 0.284 sits just outside the
    // straw.
    return hat.Add(Band({0, 0.345f, 0}, 0.284f, 0.282f, 0.042f, Hex(0x7E2A30), 12, 0));
}

// Lies along z like the stranger's stick, with the same drop of 0.05, so it fits the same grip and
// the same clips.
Shape Oar() {
    const Colour wood = Hex(0x9A6236);
    Shape oar =
        Shape::Bar({{0, 0, -0.80f}, {0.01f, 0, 0}, {0, 0, 0.62f}}, {0.024f, 0.028f, 0.030f}, wood, 6, 30);
    Shape blade = Shape::Plate({{-0.035f, 0.50f},
                                {0.035f, 0.50f},
                                {0.115f, 0.72f},
                                {0.120f, 1.16f},
                                {0.060f, 1.24f},
                                {-0.060f, 1.24f},
                                {-0.120f, 1.16f},
                                {-0.115f, 0.72f}},
                               0.040f, 0.018f, wood * 1.1f, wood * 1.4f);
    // Slightly wider than the blade, 0.250 against about 0.237 at this height, so the stripe shows
    // at the edges too.
    Shape stripe = Shape::Box({0, 1.02f, 0}, {0.250f, 0.09f, 0.046f}, Hex(0x7E2A30), 0);
    // The blade is drawn upright along y; the turn lays it along z, from 0.50 to 1.24, where it
    // overlaps the end of the shaft at 0.62.
    return oar.Add(blade.Add(stripe).Turned(90, {1, 0, 0})).Moved({0, -0.05f, 0});
}

// Everything hangs below the origin, which is the point it swings from. MakeFerryman relies on
// that to keep it upright.
Shape Lantern() {
    const Colour iron = Hex(0x2E3440), flame = Hex(0xFFC860);
    Shape lantern = Shape::Bar({{0, 0, 0}, {0, -0.17f, 0}}, {0.012f, 0.012f}, iron, 4);
    lantern.Add(
        Shape::Loft({{{0, -0.23f, 0}, 0.082f, 0.082f, iron}, {{0, -0.15f, 0}, 0.020f, 0.020f, iron}}, 6, 0));
    lantern.Add(Shape::Loft({{{0, -0.38f, 0}, 0.052f, 0.052f, flame * 0.8f},
                             {{0, -0.30f, 0}, 0.066f, 0.066f, Hex(0xFFF2C0)},
                             {{0, -0.22f, 0}, 0.052f, 0.052f, flame}},
                            6, 0)
                    .Glowing());
    return lantern.Add(Band({0, -0.39f, 0}, 0.076f, 0.076f, 0.030f, iron, 6, 0));
}

Shape ClerkHead() {
    Face face;
    face.Skin = Hex(0xE8C8A8);
    face.Eyes = Hex(0x4A5AA0);
    face.Brows = Hex(0x8A4A24);
    face.Jaw = 0.82f;
    face.Nose = 1.5f;
    face.Brow = -12;
    face.Ears = false;
    Shape head = Head(face);
    // A copy of the bare head, taken before ears and hair are added, so that the spectacles are
    // fitted to the face and not to what is added later.
    const Shape skin = head;
    // Long ears, a ring of red hair about a bald crown, and a pen behind one ear.
    head.AddMirrored(
        Shape::Plate({{0, -0.045f}, {0.10f, 0.0f}, {0.235f, 0.115f}, {0.085f, 0.075f}, {0, 0.050f}}, 0.032f,
                     0.010f, face.Skin, face.Skin * 0.85f)
            .Turned(22, {0, 1, 0})
            .Moved({0.128f, 0.205f, -0.01f}));
    // The bend cuts the ring off at z = 0.035. Its second row would otherwise reach about 0.085
    // and cover the face.
    head.Add(Shape::Loft({{{0, 0.07f, -0.070f}, 0.100f, 0.080f, face.Brows * 0.8f},
                          {{0, 0.19f, -0.045f}, 0.156f, 0.130f, face.Brows},
                          {{0, 0.295f, -0.030f}, 0.160f, 0.146f, face.Brows * 1.35f},
                          {{0, 0.325f, -0.030f}, 0.125f, 0.120f, face.Brows * 1.35f}},
                         10, 20)
                 .Bent([](vec3 p) { return vec3(p.x, p.y, std::min(p.z, 0.035f)); }));
    // Built once for each side and not mirrored, as the pupil's shift depends on the side: it goes
    // towards the nose on both. Rim, glass and pupil are stacked at growing z so that each shows
    // in front of the last.
    for (float side : {1.0f, -1.0f}) {
        Shape glass = Disc(0.100f, 0.090f, 0.014f, palette::Brass, 8);
        glass.Add(Disc(0.076f, 0.066f, 0.014f, Hex(0xBFE4F4), 8).Moved({0, 0, 0.006f}));
        glass.Add(Disc(0.026f, 0.034f, 0.010f, palette::Ink, 6).Moved({-0.004f * side, 0, 0.013f}));
        head.Add(Stuck(skin, side * 0.058f, 0.212f, glass, 0.022f));
    }
    // The order counts: the pen is tilted about its own origin first, and only then carried to the
    // ear.
    return head.Add(Quill(0.46f, palette::Parchment, palette::Ink)
                        .Turned(-62, {1, 0, 0})
                        .Turned(-16, {0, 0, 1})
                        .Moved({0.165f, 0.20f, 0.08f}));
}

// Hangs the clothes on the body's parts. Cloak, Deep and palette::Mist are also the colours by
// which the other figures are dyed, so cloth that should change with them has to use exactly
// these.
void Dress(Body& body) {
    const Build& build = body.Measures();
    body.Dress("Hips", Shape::Loft({{{0, -0.12f, 0}, 0.13f, 0.11f, Deep, 0.1f},
                                    {{0, -0.02f, 0}, 0.175f, 0.145f, Deep, 0.1f},
                                    {{0, 0.08f, 0}, 0.160f, 0.135f, Cloak, 0.1f}},
                                   9));
    // The belt is wider than the hips under it, about 0.164 at this height, so it lies outside the
    // cloth.
    body.Dress("Hips", Band({0, 0.055f, 0}, 0.190f, 0.160f, 0.06f, Hide, 9));
    body.Dress("Waist", Shape::Loft({{{0, -0.02f, 0}, 0.150f, 0.125f, Cloak, 0.1f},
                                     {{0, 0.20f, 0}, 0.165f, 0.135f, Cloak, 0.1f}},
                                    9));
    body.Dress("Chest", Shape::Loft({{{0, -0.07f, 0}, 0.155f, 0.130f, Cloak, 0.1f},
                                     {{0, 0.10f, 0.008f}, 0.195f, 0.155f, Cloak, 0.2f},
                                     {{0, 0.20f, 0}, 0.200f, 0.150f, Cloak, 0.2f},
                                     {{0, 0.29f, 0}, 0.12f, 0.11f, Deep, 0}},
                                    9, 34));
    body.Dress("Chest", Mantle(0.315f, 0.235f, 0.09f, 0.345f, Deep, palette::Mist, 11));
    // Limb lengths come from the body's measures, so the shapes still meet at the joints if the
    // build changes.
    body.DressBoth("UpperArm", Limb(build.UpperArm, 0.074f, 0.064f, Cloak, Cloak, 7));
    body.DressBoth("ForeArm", Limb(build.ForeArm, 0.062f, 0.048f, Cloak, Cloak, 6));
    body.DressBoth("Hand", Fist(Hide, 0.95f));
    body.DressBoth("Thigh", Limb(build.Thigh, 0.095f, 0.068f, Deep, Deep, 6));
    body.DressBoth("Shin", Shin(build.Shin, Hide, Hide * 1.1f, 1.0f));
    body.DressBoth("Foot", Boot(Hide, palette::DarkLeather, build.Ankle));
    Gown gown;
    gown.Length = 0.56f;
    gown.Hem = 0.29f;
    gown.Tint = gown.Front = Cloak;
    gown.Low = Deep;
    gown.Trim = palette::Mist;
    Wear(body, gown);
    Shape head = Hood(Cloak, 1.0f, 0.05f, 1.08f);
    // A black ball fills the hood in place of a face. Its surface is near z = 0.127 where the eyes
    // go, so the glowing discs at 0.138 lie just in front of it.
    head.Add(Shape::Ball({0, 0.20f, -0.005f}, {0.145f, 0.19f, 0.142f}, palette::Ink, 9, 6, 40));
    head.AddMirrored(Disc(0.040f, 0.022f, 0.012f, palette::Brass, 6)
                         .Turned(18, {0, 1, 0})
                         .Moved({0.052f, 0.215f, 0.138f})
                         .Glowing());
    body.Dress("Head", head);
}

// Fills the three base stances. Ready is finished first, because Casual and Carry start as copies
// of it.
void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    ready.Hips.y = -0.05f;
    ready.HipsTurn.y = 14;
    // Turns the head back against the hips: 14 - 12 leaves it 2 degrees off straight ahead.
    ready.Head = {-2, -12, 0};
    ready.LeftFoot.At = {0.04f, 0, 0.14f};
    ready.RightFoot = {{0.06f, 0, -0.12f}, 28, 0, 4};
    ready.Right.Reach = {0.16f, -0.24f, 0.28f};
    ready.Right.Aim = {0.05f, 0.97f, 0.2f};
    ready.Right.Knuckles = {0.1f, -0.2f, 0.95f};
    ready.Left.Reach = {0.14f, -0.34f, 0.26f};
    ready.Left.Slack = 1;
    moves.Casual = ready;
    moves.Casual.Hips.y = -0.015f;
    // Brings the feet level with each other, where the ready stance has one ahead and one behind.
    moves.Casual.LeftFoot.At = moves.Casual.RightFoot.At = {0.03f, 0, 0};
    moves.Casual.Left.Reach = {0.14f, -0.52f, 0.06f};
    moves.Carry = ready;
    // Replaces the whole turn, so the sideways 14 degrees go too. The head's -12 cancels the lean
    // of 12 and keeps the gaze level.
    moves.Carry.HipsTurn = {12, 0, 0};
    moves.Carry.Head = {-12, 0, 0};
}

// Swings the weapon from behind the shoulder into a lunge. Both poses start from `ready`, so what
// they leave alone, such as the left hand, stays as it was.
Clip Strike(const Body& body, const BodyPose& ready) {
    BodyPose wind = ready, blow = ready;
    wind.Hips.z = -0.10f;
    wind.HipsTurn.y = 40;
    wind.Chest = {-8, 16, 0};
    // Hips and chest wind up by 40 + 16 degrees; the head takes back 50, so the figure keeps
    // looking almost ahead. In the blow, -14 - 14 + 24 does the same the other way.
    wind.Head.y = -50;
    wind.Right.Reach = {0.20f, 0.30f, -0.10f};
    wind.Right.Aim = {0.1f, 0.6f, -0.8f};
    wind.Right.Knuckles = {0, 0.8f, 0.6f};
    blow.Hips = {0, -0.14f, 0.16f};
    blow.HipsTurn = {14, -14, 0};
    blow.Chest = {10, -14, 0};
    blow.Head = {-20, 24, 0};
    // Steps the left foot forward from 0.14 to 0.36, under the weight that the hips bring along.
    blow.LeftFoot.At.z = 0.36f;
    blow.Right.Reach = {-0.04f, -0.06f, 0.52f};
    blow.Right.Aim = {0, 0.25f, 1};
    blow.Right.Knuckles = {0, -1, 0.2f};
    Keys<BodyPose> attack;
    Clip strike = body.Make(
        "attack_03",
        attack.At(0, ready).At(0.25f, wind).At(0.34f, wind).At(0.50f, blow).At(0.72f, blow).At(1.1f, ready));
    // Equal to the time of the first `blow` key, so the hit falls when the weapon arrives. The
    // second one holds the pose until 0.72.
    strike.Strike = 0.50f;
    return strike;
}
}  // namespace

// The base for the other two figures, which look up its parts by name, so renaming or dropping a
// part here affects them.
Figure MakeStranger() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "default";
    Build build;
    Body body(model, build);
    Dress(body);
    Shape stick = Shape::Bar({{0, 0, -0.85f}, {0.015f, 0, 0}, {-0.01f, 0, 0.5f}, {0.02f, 0, 0.80f}},
                             {0.022f, 0.026f, 0.028f, 0.040f}, palette::Wood, 5, 30)
                      .Moved({0, -0.05f, 0});
    int weapon = model.Add("Weapon", body.Part("HandRight"), {0, 0, 0}, stick);
    // Sits at the far end of the stick and is a child of the weapon, so it follows the hand
    // through every clip. It stays in place when another figure swaps the weapon's shape.
    model.Add("RangeOrigin", weapon, {0, -0.05f, 0.8f});

    Moves moves;
    Stand(moves);
    // Copies, so Stand must have run. `peak` keeps the ready stance and raises the right hand;
    // `low` keeps the casual one and folds waist, chest and head forward by 16 + 16 + 22 = 54
    // degrees.
    BodyPose peak = moves.Ready, low = moves.Casual;
    peak.Right.Reach = {0.16f, 0.42f, 0.12f};
    peak.Chest.x = -8;
    low.Hips.y = -0.08f;
    low.Waist.x = 16;
    low.Chest.x = 16;
    low.Head.x = 22;
    moves.Teach(model, body, peak, low, false);
    model.Clips.push_back(Strike(body, moves.Ready));

    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-0.8f, 1.62f, 2.5f},
                   .At = {0, 1.64f, 0.04f},
                   .View = 18,
                   .Behind = Portrait::Scene::Arches,
                   .Near = palette::Mist,
                   .Far = palette::Slate};
    // A copy from here on: later changes to Face in the other figures do not reach Bust.
    figure.Bust = figure.Face;
    figure.Bust.View = 26;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}

// The ferryman, whose hat hides his face.
Figure MakeFerryman() {
    Figure figure = MakeStranger();
    Model& model = figure.Solid;
    model.Name = "ferryman";
    // The dyes run on the stranger's shapes before new ones are added, so hat, oar and lantern
    // keep the colours they are made with. The pale trim gets the same colour as the hat's straw.
    Dye(model, Cloak, Hex(0x1F6A68), Deep, Hex(0x143C48));
    Dye(model, palette::Mist, Hex(0xB8862E));
    // The hat is added over the hood, while the weapon's shape is replaced as a whole.
    model.Parts[size_t(model.Find("Head"))].Solid.Add(StrawHat().Moved({0, 0.035f, 0}));
    model.Parts[size_t(model.Find("Weapon"))].Solid = Oar();
    // The lantern hangs straight down in every pose.
    const int hand = model.Find("HandLeft"),
              lantern = model.Add("Lantern", hand, {0, -0.05f, 0}, Lantern().Scaled(vec3(1.3f)));
    // The clips were made before the lantern was added, so their poses have no entry for it. One
    // is appended to each; this is right only while the lantern is the last part, as entries and
    // parts share their index.
    for (Clip& clip : model.Clips)
        for (Pose& pose : clip.Poses) {
            // The entry must be there before the places are worked out from the pose. It keeps the
            // rest place in the hand, and only its turn is replaced below.
            pose.push_back(model.Parts[size_t(lantern)].Rest);
            // Takes the hand's turn in the model, with all its parents' turns in it. The inverse
            // as the lantern's own turn cancels it, so the lantern ends up unturned however the
            // arm is held.
            const glm::mat3 held(model.Places(pose)[size_t(hand)]);
            pose.back().Turn = glm::inverse(glm::normalize(glm::quat_cast(held)));
        }
    figure.Face.Behind = figure.Bust.Behind = Portrait::Scene::Moon;
    figure.Face.Near = Hex(0x6FC8C0);
    figure.Face.Far = Hex(0x10242E);
    // Puts the camera below the point it looks at, 1.40 against 1.64, so it looks up under the
    // brim. The bust keeps the stranger's height.
    figure.Face.From.y = 1.40f;
    figure.Face.View = 21;
    return figure;
}

// The copyist, with a large quill.
Figure MakeCopyist() {
    Figure figure = MakeStranger();
    Model& model = figure.Solid;
    model.Name = "copyist";
    const Colour ink = Hex(0x2C3A9A);
    Dye(model, Cloak, ink, Deep, ink * 0.55f);
    Dye(model, palette::Mist, palette::Parchment);
    // Replaces the head outright, so the hood, the black face and the glowing eyes are gone.
    model.Parts[size_t(model.Find("Head"))].Solid = ClerkHead();
    model.Parts[size_t(model.Find("Weapon"))].Solid =
        Quill(1.55f, palette::Parchment, ink).Moved({0, -0.05f, -0.55f});
    // A written page on the chest, and an ink pot at the belt.
    Shape& chest = model.Parts[size_t(model.Find("Chest"))].Solid;
    // `chest` refers to an element of model.Parts, so no part may be added while it is in use. The
    // page follows the chest and slopes back towards its lower edge.
    chest.Add(Shape::Cloth({{{0.10f, 0.24f, 0.215f}, {-0.10f, 0.24f, 0.215f}},
                            {{0.11f, 0.02f, 0.215f}, {-0.11f, 0.02f, 0.215f}},
                            {{0.11f, -0.16f, 0.185f}, {-0.11f, -0.16f, 0.185f}}},
                           0.014f, [](float, float) { return palette::Parchment; }));
    // Five lines of writing, 0.062 apart. Every second one is shorter and shifted a little, so
    // they look uneven. The last two step back by 0.006 and 0.012 to follow the slope of the page.
    for (int i = 0; i < 5; ++i)
        chest.Add(Shape::Box(
            {i % 2 ? 0.01f : 0.0f, 0.17f - 0.062f * float(i), 0.222f - (i > 2 ? 0.006f * float(i - 2) : 0)},
            {i % 2 ? 0.13f : 0.155f, 0.016f, 0.022f}, ink * 0.6f, 0));
    // Set off to the side at x = 0.185, close to the belt's radius of 0.190, and part of the hips
    // so that it moves with them.
    model.Parts[size_t(model.Find("Hips"))].Solid.Add(
        Shape::Loft({{{0.185f, -0.07f, 0.07f}, 0.050f, 0.050f, palette::Ink},
                     {{0.185f, 0.00f, 0.07f}, 0.058f, 0.058f, ink},
                     {{0.185f, 0.03f, 0.07f}, 0.026f, 0.026f, palette::Brass},
                     {{0.185f, 0.06f, 0.07f}, 0.034f, 0.034f, palette::Brass}},
                    7, 20));
    figure.Face.Near = Hex(0x8FA4E8);
    figure.Face.Far = Hex(0x1A1E40);
    return figure;
}
