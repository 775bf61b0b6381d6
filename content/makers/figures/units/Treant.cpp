/*
 * Builds a walking tree as a finished Figure, with its solid, its clips and its portrait cameras.
 * MakeTreant sets the proportions in a Build and makes a Body from them over figure.Solid, then
 * Dress hangs bark, leaves and a paper on the named parts, reading the limb lengths back from the
 * body. Stand fills the poses in Moves and must run before Teach, Fell and Grow, which take their
 * stances from there. Most later poses begin as a copy of an earlier one and change what differs,
 * so an edit to Ready spreads into the poses and clips built on it.
 */
#include "figures/rig/Body.h"
#include "figures/rig/Moves.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
// Shapes multiply these tints for light and shade, as in Bark * 1.1f, so a change here carries
// through trunk, limbs and roots together.
const Colour Bark = Hex(0x5E4232), DarkBark = Hex(0x3A2A26), Moss = Hex(0x5C7A2C), Rust = Hex(0xB0441A),
             Leaf = Hex(0xD8741E), Sap = Hex(0xFFC84A);
constexpr float FullTurn = 6.2831853f;

// A trunk with ridges along it.
Shape Trunk(const std::vector<Shape::Ring>& rings, unsigned seed, int sides = 11) {
    return Shape::Loft(rings, sides, 18)
        .Bent([=](vec3 p) {
            // The angle is multiplied by a whole number, 5, so the ridges meet without a seam
            // where atan2 jumps from pi to -pi. Height adds to the phase and makes the ridges
            // wind, and the seed shifts them from one part to the next. The scale stays between
            // 0.945 and 1.055.
            const float turn = std::atan2(p.x, p.z),
                        ridge = 1 + 0.055f * std::sin(turn * 5 + float(seed) + p.y * 3);
            // Height is left alone, so the rings stay where the limb lengths put them.
            return vec3(p.x * ridge, p.y, p.z * ridge);
        })
        .Faceted(0.16f, seed);
}

// Tapers evenly from thick at the first point to 0.12 of it at the last: three points give factors
// of 1, 0.56 and 0.12. It needs at least two points, since a single one would divide zero by zero.
Shape Branch(const std::vector<vec3>& points, float thick) {
    std::vector<float> radii;
    for (size_t i = 0; i < points.size(); ++i)
        radii.push_back(thick * (1 - 0.88f * float(i) / float(points.size() - 1)));
    return Shape::Bar(points, radii, Bark * 1.1f, 5, 20);
}

// The seed picks the mix of rust and orange as well as the roughness, so the same seed gives the
// same clump and neighbours need different ones.
Shape Foliage(vec3 at, float size, unsigned seed) {
    return Shape::Ball(at, {size, size * 0.74f, size}, Mix(Rust, Leaf, Chance(seed, 1)), 8, 5, 0)
        .Rough(size * 0.16f, seed)
        .Tinted([=](vec3 p, Colour was) {
            // Darkens the underside and lightens the top. The clamp keeps the factor between 0.80
            // - 0.25 = 0.55 and 0.80 + 0.40 = 1.20, even where roughening pushes a point far out.
            return was * (0.80f + 0.5f * glm::clamp((p.y - at.y) / size, -0.5f, 0.8f));
        })
        .Faceted(0.14f, seed);
}

// The head: a trunk with a carved face, branches and leaves.
Shape Crown() {
    Shape head = Trunk({{{0, -0.16f, 0}, 0.25f, 0.23f, DarkBark},
                        {{0, 0.02f, 0.02f}, 0.235f, 0.225f, Bark},
                        {{0, 0.22f, 0.02f}, 0.225f, 0.215f, Bark * 1.1f},
                        {{0, 0.42f, 0}, 0.250f, 0.230f, Bark},
                        {{0, 0.50f, 0}, 0.19f, 0.17f, DarkBark}},
                       3);
    // A copy of the bare trunk, taken before anything is added to the head. Eyes and mouth are
    // both placed against it, so the mouth can't end up resting on an eye or a brow.
    const Shape front = head;
    Shape eye = Shape::Plate(
        {{-0.066f, -0.010f}, {-0.020f, -0.036f}, {0.050f, -0.020f}, {0.064f, 0.026f}, {-0.010f, 0.022f}},
        0.02f, 0, DarkBark * 0.4f, DarkBark * 0.4f);
    eye.Add(Disc(0.058f, 0.036f, 0.014f, Sap, 6).Moved({-0.004f, -0.008f, 0.012f}).Glowing());
    head.AddMirrored(Stuck(front, 0.092f, 0.225f, eye, 0.004f));
    head.AddMirrored(
        Shape::Bar({{0.020f, 0.232f, 0.245f}, {0.095f, 0.278f, 0.235f}, {0.185f, 0.300f, 0.165f}},
                   {0.026f, 0.036f, 0.012f}, DarkBark, 5, 20));
    head.Add(Branch({{0, 0.225f, 0.200f}, {0.01f, 0.170f, 0.305f}, {0.03f, 0.165f, 0.405f}}, 0.046f));
    // The leaf starts at z 0.385, a little short of the twig's end at 0.405, so the two overlap
    // and no gap shows.
    head.Add(Shape::Cone({0.03f, 0.17f, 0.385f}, {0.05f, 0.235f, 0.435f}, 0.034f, Leaf, 4, 0));
    head.Add(Stuck(front, 0, 0.075f,
                   Shape::Plate({{-0.105f, -0.030f},
                                 {-0.045f, -0.006f},
                                 {0, -0.020f},
                                 {0.045f, -0.006f},
                                 {0.105f, -0.030f},
                                 {0.060f, 0.040f},
                                 {-0.060f, 0.040f}},
                                0.02f, 0, DarkBark * 0.35f, DarkBark * 0.35f),
                   0.004f));
    // Moss hangs from the chin.
    for (int i = 0; i < 5; ++i) {
        // x runs from -0.124 to 0.124. The middle strand hangs to -0.20 and the outer ones to
        // -0.20 + 0.124 = -0.076, which gives a pointed beard, while the z terms draw the outer
        // strands back around the curve of the trunk.
        const float x = 0.062f * float(i - 2);
        head.Add(Shape::Cone({x, 0.0f, 0.215f - std::abs(x) * 0.4f},
                             {x * 1.1f, -0.20f + std::abs(x), 0.255f - std::abs(x) * 0.5f}, 0.052f,
                             Moss * (i % 2 ? 1.2f : 0.95f), 4, 0));
    }
    head.AddMirrored(Branch(
        {{0.15f, 0.36f, 0}, {0.36f, 0.46f, 0.02f}, {0.48f, 0.64f, 0.0f}, {0.66f, 0.74f, 0.04f}}, 0.062f));
    // The clumps are placed one by one, not mirrored, so the crown is uneven. The small ones near
    // x 0.60 and -0.62 cover the ends of the two big branches, so they have to move if the branch
    // points do.
    head.Add(Foliage({0, 0.68f, -0.04f}, 0.36f, 11))
        .Add(Foliage({0.34f, 0.62f, 0.04f}, 0.26f, 12))
        .Add(Foliage({-0.35f, 0.60f, 0.0f}, 0.28f, 13));
    head.Add(Foliage({0.10f, 0.86f, 0.06f}, 0.25f, 14))
        .Add(Foliage({-0.12f, 0.56f, -0.24f}, 0.26f, 15))
        .Add(Foliage({0.60f, 0.78f, 0.04f}, 0.14f, 16));
    return head.Add(Foliage({-0.62f, 0.78f, 0.04f}, 0.15f, 17));
}

// Fingers of twigs.
Shape Twigs() {
    Shape hand = Shape::Ball({0, -0.03f, 0}, {0.105f, 0.10f, 0.115f}, Bark, 7, 5, 20);
    for (int i = 0; i < 4; ++i) {
        // Centres four fingers on the palm, at -0.099, -0.033, 0.033 and 0.099. The factors 1.7
        // and 1.9 below then fan them out towards the tips.
        const float z = 0.066f * (float(i) - 1.5f);
        hand.Add(Branch({{0, -0.08f, z}, {0.02f, -0.20f, z * 1.7f}, {-0.04f, -0.32f, z * 1.9f}}, 0.040f));
    }
    return hand.Add(
        Branch({{-0.05f, -0.02f, 0.06f}, {-0.13f, -0.11f, 0.11f}, {-0.13f, -0.20f, 0.10f}}, 0.038f));
}

// Models the foot from the ankle downwards, so the sole lies at -ankle and the roots follow the
// ankle height of the build.
Shape Roots(float ankle) {
    Shape foot = Trunk({{{0, 0.06f, 0}, 0.12f, 0.12f, Bark},
                        {{0, -ankle * 0.5f, 0.02f}, 0.155f, 0.165f, Bark},
                        {{0, -ankle, 0.03f}, 0.18f, 0.20f, DarkBark}},
                       8, 8);
    for (int i = 0; i < 5; ++i) {
        // Spreads five roots from -100 to 100 degrees, where 0 is straight ahead along z. The
        // middle one, i == 2, points forward and is longer than the rest.
        const float turn = glm::radians(-100.0f + 50.0f * float(i)), far = i == 2 ? 0.40f : 0.33f;
        const vec3 out(std::sin(turn), 0, std::cos(turn));
        // The last two points lie 0.05 and 0.012 above the sole, the same as their radii, so the
        // roots rest on the ground without sinking in.
        foot.Add(Shape::Bar(
            {out * 0.08f + vec3(0, -ankle * 0.45f, 0.02f), out * far * 0.7f + vec3(0, -ankle + 0.05f, 0.02f),
             out * far + vec3(0, -ankle + 0.012f, 0.02f)},
            {0.070f, 0.050f, 0.012f}, Bark * 0.95f, 5, 20));
    }
    return foot;
}

// Hangs shapes on the rig's named parts, each modelled around the origin of its own part. Calls
// for the same part add up, which is how the chest gets trunk, paper and moss. Each trunk has its
// own seed, so the ridges don't repeat from part to part.
void Dress(Body& body) {
    const Build& build = body.Measures();
    body.Dress("Hips", Trunk({{{0, -0.20f, 0}, 0.22f, 0.19f, DarkBark},
                              {{0, -0.05f, 0}, 0.33f, 0.28f, Bark},
                              {{0, 0.14f, 0}, 0.30f, 0.26f, Bark}},
                             1));
    body.Dress("Waist", Trunk({{{0, -0.04f, 0}, 0.30f, 0.26f, Bark},
                               {{0, 0.14f, 0}, 0.275f, 0.245f, Bark * 1.08f},
                               {{0, 0.34f, 0}, 0.31f, 0.27f, Bark}},
                              2));
    body.Dress("Chest", Trunk({{{0, -0.08f, 0}, 0.31f, 0.27f, Bark},
                               {{0, 0.12f, 0}, 0.36f, 0.30f, Bark * 1.05f},
                               {{0, 0.30f, 0}, 0.39f, 0.30f, Bark * 1.1f},
                               {{0, 0.44f, 0.02f}, 0.29f, 0.25f, Bark}},
                              4));
    // A written plea, nailed to his chest.
    Shape writ =
        Shape::Plate({{-0.12f, -0.19f}, {0.0f, -0.17f}, {0.12f, -0.20f}, {0.13f, 0.14f}, {-0.13f, 0.14f}},
                     0.024f, 0.006f, palette::Parchment, palette::Parchment * 0.85f);
    // Five lines of writing. The last is shorter and shifted by -0.03, which keeps its left edge
    // in line with the others: -0.03 - 0.06 = -0.09, the same as 0 - 0.09.
    for (int i = 0; i < 5; ++i)
        writ.Add(Shape::Box({i == 4 ? -0.03f : 0.0f, 0.085f - 0.045f * float(i), 0.012f},
                            {i == 4 ? 0.12f : 0.18f, 0.014f, 0.014f}, palette::Ink, 0));
    writ.Add(Disc(0.075f, 0.075f, 0.03f, Hex(0xB82030), 8).Moved({0.065f, -0.145f, 0.014f}))
        .Add(Shape::Ball({0, 0.115f, 0.02f}, vec3(0.020f), palette::Iron, 5, 3, 0));
    // Turned about its own middle first and then moved; the other way round, the turn would also
    // swing it off its place. The depth of 0.318 just clears the highest ridge of the chest there,
    // about 0.30 * 1.055 = 0.3165.
    body.Dress("Chest", writ.Turned(-5, {0, 0, 1}).Moved({0.02f, 0.10f, 0.318f}));
    for (float side : {1.0f, -1.0f})
        body.Dress("Chest", Shape::Ball({side * 0.26f, 0.40f, -0.04f}, {0.20f, 0.085f, 0.19f}, Moss, 8, 4, 0)
                                .Rough(0.02f, 6)
                                .Faceted(0.15f, 5));
    // The limbs run a little past their joint, here 0.04 beyond the elbow, and the next part
    // starts above its own origin. The overlap keeps the joint closed when it bends.
    body.DressBoth("UpperArm", Trunk({{{0, 0.10f, 0}, 0.10f, 0.10f, DarkBark},
                                      {{0, 0, 0}, 0.145f, 0.145f, Bark},
                                      {{0, -build.UpperArm * 0.6f, 0}, 0.095f, 0.095f, Bark},
                                      {{0, -build.UpperArm - 0.04f, 0}, 0.105f, 0.105f, Bark}},
                                     5, 7));
    body.DressBoth(
        "UpperArm",
        Branch({{0.06f, -0.12f, -0.04f}, {0.20f, -0.05f, -0.10f}, {0.25f, 0.10f, -0.14f}}, 0.042f));
    // Sits at the end of the branch above, so the two belong together.
    body.DressBoth("UpperArm", Foliage({0.26f, 0.12f, -0.14f}, 0.125f, 21));
    body.DressBoth("ForeArm", Trunk({{{0, 0.07f, 0}, 0.08f, 0.08f, Bark},
                                     {{0, -0.10f, 0}, 0.120f, 0.120f, Bark * 1.1f},
                                     {{0, -build.ForeArm, 0}, 0.100f, 0.100f, Bark},
                                     {{0, -build.ForeArm - 0.05f, 0}, 0.07f, 0.07f, DarkBark}},
                                    6, 7));
    body.DressBoth("Hand", Twigs());
    body.DressBoth("Thigh", Trunk({{{0, 0.08f, 0}, 0.12f, 0.12f, DarkBark},
                                   {{0, -0.06f, 0}, 0.165f, 0.165f, Bark},
                                   {{0, -build.Thigh, 0}, 0.125f, 0.125f, Bark},
                                   {{0, -build.Thigh - 0.08f, 0}, 0.09f, 0.09f, Bark}},
                                  7, 7));
    body.DressBoth("Shin", Trunk({{{0, 0.06f, 0}, 0.10f, 0.10f, Bark},
                                  {{0, -0.08f, 0}, 0.130f, 0.130f, Bark},
                                  {{0, -build.Shin - 0.02f, 0}, 0.125f, 0.125f, DarkBark}},
                                 9, 7));
    body.DressBoth("Foot", Roots(build.Ankle));
    body.Dress("Head", Crown());
}

void Stand(Moves& moves) {
    BodyPose& ready = moves.Ready;
    ready.Hips = {0, -0.06f, 0};
    // The y turns of hips, waist, chest and head are 10, -3, -3 and -4 and add up to 0, so he
    // looks straight ahead although his hips are turned. The head's -14 likewise offsets most of
    // the forward lean of 6 + 4 + 6 = 16.
    ready.HipsTurn = {6, 10, 0};
    ready.Waist = {4, -3, 0};
    ready.Chest = {6, -3, 0};
    ready.Head = {-14, -4, 0};
    ready.LeftFoot = {{0.08f, 0, 0.16f}, 12, 0, 12};
    ready.RightFoot = {{0.10f, 0, -0.14f}, 26, 0, 10};
    for (BodyPose::Hand* hand : {&ready.Right, &ready.Left}) {
        hand->Reach = {0.28f, -0.34f, 0.26f};
        hand->Slack = 1;
        hand->Elbow = 70;
    }
    // Has to come after the loop, which gives both hands the same reach.
    ready.Left.Reach = {0.24f, -0.26f, 0.34f};
    moves.Breath = 1.5f;
    BodyPose& casual = moves.Casual;
    // Copied once ready is complete; what isn't set again below, such as the bend of waist and
    // chest, stays as it is there.
    casual = ready;
    casual.Hips = {0, -0.02f, 0};
    casual.HipsTurn = {0, 0, 0};
    casual.LeftFoot = casual.RightFoot = {{0.05f, 0, 0}, 16, 0, 10};
    casual.Head = {-4, 0, 0};
    casual.Right.Reach = {0.20f, -0.52f, 0.06f};
    casual.Left.Reach = {0.20f, -0.52f, 0.06f};
    BodyPose& carry = moves.Carry;
    carry = ready;
    carry.Hips = {0, -0.03f, 0};
    carry.HipsTurn = {14, 0, 0};
    carry.Chest = {8, 0, 0};
    carry.Head = {-20, 0, 0};
    moves.Pace = 0.92f;
    moves.Step = 0.92f;
    moves.Bounce = 1.2f;
    moves.Swing = 0.8f;
}

// The attack: raises both arms, and strikes down.
Clip Fell(const Body& body, const BodyPose& ready) {
    // Smash starts from ready again, not from heave, so nothing of the backward lean leaks into
    // the blow. Hold and after are small drifts on the pose before them, which keep the body from
    // freezing.
    BodyPose heave = ready, hold, smash, after;
    heave.Hips = {0, 0, -0.12f};
    heave.HipsTurn = {-10, 0, 0};
    heave.Waist = {-10, 0, 0};
    heave.Chest = {-12, 0, 0};
    heave.Head = {6, 0, 0};
    heave.Right.Reach = heave.Left.Reach = {0.10f, 0.46f, 0.0f};
    hold = heave;
    hold.Chest.x -= 3;
    hold.Hips.z -= 0.02f;
    smash = ready;
    smash.Hips = {0, -0.24f, 0.18f};
    smash.HipsTurn = {26, 0, 0};
    smash.Waist = {16, 0, 0};
    smash.Chest = {14, 0, 0};
    smash.Head = {-38, 0, 0};
    smash.Right.Reach = smash.Left.Reach = {-0.10f, -0.10f, 0.55f};
    smash.LeftFoot = {{0.10f, 0, 0.34f}, 12, 0, 14};
    smash.RightFoot = {{0.12f, 0, -0.20f}, 26, 26, 10};
    after = smash;
    after.Hips.y -= 0.05f;
    after.Right.Reach.y = after.Left.Reach.y = -0.20f;
    Keys<BodyPose> keys;
    // Times must rise. The clip begins and ends in ready, so it joins on to the stance, and the
    // repeated after key keeps the arms down from 0.82 to 1.06.
    keys.At(0, ready)
        .At(0.34f, heave)
        .At(0.50f, hold)
        .At(0.72f, smash)
        .At(0.82f, after)
        .At(1.06f, after)
        .At(1.5f, ready);
    Clip clip = body.Make("attack_03", keys);
    // Falls just before the smash key at 0.72; if the keys are retimed, this has to move with
    // them.
    clip.Strike = 0.70f;
    return clip;
}

// How he enters a battle: a bush stands up.
Clip Grow(const Body& body, const BodyPose& ready) {
    BodyPose bush = ready, stir, stretch = ready;
    bush.Hips = {0, -0.42f, -0.10f};
    // The forward bends of hips, waist, chest and head, 30 + 34 + 34 + 26 = 124 degrees, roll him
    // up into a ball.
    bush.HipsTurn = {30, 0, 0};
    bush.Waist = {34, 0, 0};
    bush.Chest = {34, 0, 0};
    bush.Head = {26, 0, 0};
    bush.Right.Reach = bush.Left.Reach = {-0.06f, -0.34f, 0.30f};
    bush.LeftFoot = bush.RightFoot = {{0.08f, 0, 0}, 20, 0, 24};
    stir = bush;
    stir.Head.y = 16;
    stir.Chest.z = 6;
    stretch.Hips = {0, 0, 0};
    stretch.Chest = {-14, 0, 0};
    stretch.Head = {-18, 0, 0};
    stretch.Right.Reach = stretch.Left.Reach = {0.36f, 0.36f, 0.08f};
    Keys<BodyPose> keys;
    // The small turn of head and chest at 0.25 goes back to bush before he rises, so it reads as a
    // rustle. Unlike the attack, this clip doesn't start in ready, but it ends there.
    keys.At(0, bush).At(0.25f, stir).At(0.5f, bush).At(1.2f, stretch).At(1.5f, stretch).At(2.0f, ready);
    return body.Make("spawn", keys);
}
}  // namespace

// The Plaintiff, a walking oak.
Figure MakeTreant() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "treant";
    // Filled in completely before Body takes it, because the trunks, limbs and feet are cut to
    // these lengths.
    Build build;
    build.Thigh = 0.34f;
    build.Shin = 0.32f;
    build.Ankle = 0.13f;
    build.HipWidth = 0.20f;
    build.Waist = 0.28f;
    build.Shoulders = 0.43f;
    build.ShoulderRise = 0.30f;
    build.Neck = 0.46f;
    build.Hunch = 0.07f;
    build.UpperArm = 0.44f;
    build.ForeArm = 0.46f;
    build.Head = 1.0f;
    Body body(model, build);
    Dress(body);
    model.Add("RangeOrigin", body.Part("HandRight"), {0, -0.25f, 0});

    // Added to the place the rig gave it. The highest clump reaches about 0.86 + 0.25 * 0.74 =
    // 1.05 above the head's origin, so a taller crown needs a larger offset.
    model.Parts[size_t(body.Part("Speech"))].Rest.At.y += 0.65f;  // above its leaves

    Moves moves;
    Stand(moves);
    // Both poses start from the casual stance and so keep its feet; they have to be copied after
    // Stand has filled it.
    BodyPose peak = moves.Casual;
    peak.Chest = {-10, 0, 0};
    peak.Head = {-14, 0, 0};
    peak.Right.Reach = peak.Left.Reach = {0.34f, 0.38f, 0.08f};
    BodyPose low = moves.Casual;
    low.Hips = {0, -0.14f, 0};
    low.Waist = {16, 0, 0};
    low.Chest = {20, 0, 0};
    low.Head = {18, 0, 0};
    low.Right.Reach = low.Left.Reach = {0.12f, -0.54f, 0.14f};
    moves.Teach(model, body, peak, low, true);
    model.Clips.push_back(Fell(body, moves.Ready));
    model.Clips.push_back(Grow(body, moves.Ready));

    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-1.3f, 1.65f, 4.0f},
                   .At = {0.0f, 1.78f, 0.1f},
                   .View = 24,
                   .Behind = Portrait::Scene::Forest,
                   .Near = Hex(0xC8A860),
                   .Far = Hex(0x1E2A20)};
    // A copy, so clip, camera place and backdrop are shared up to here; a change made to Face
    // further down would not reach Bust.
    figure.Bust = figure.Face;
    figure.Bust.View = 31;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}
