/*
 * Builds two figures that are things and not people, a chest and a banner. Small builders each
 * make one solid around the origin it will turn about; MakeChest and MakeBanner join these into a
 * model, parents before children, because a child needs its parent's index. Move then bakes each
 * clip by asking a rule for the pose at every frame. Since poses start from the model at rest,
 * parts and rest turns must be complete before the first clip is made. The portraits come last and
 * refer to a clip by name and time.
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
// The colours of the chest.
const Colour Wood = Hex(0x8E5A34), Dark = Hex(0x5E3A26), Iron = Hex(0x59636E), Gold = palette::Brass;
// The half sizes are measured from the middle. Tall only places the lid's hinge; the heights in
// Box are written out there and have to change along with it.
constexpr float HalfWide = 0.62f, HalfDeep = 0.40f, Tall = 0.52f;

// Both t = 0 and t = length get a pose, so there is one more pose than `frames`, and the rule of a
// looping clip should end where it began. `length` must round to at least one frame, since
// `frames` is a divisor.
Clip Move(const Model& model, const std::string& name, float length, bool loops,
          const std::function<void(float, Pose&)>& rule) {
    Clip clip;
    clip.Name = name;
    clip.Loops = loops;
    int frames = int(std::round(length * Clip::Rate));
    for (int i = 0; i <= frames; ++i) {
        // Each pose starts at rest, not from the pose before, so a rule sets only what moves and
        // must depend on the time alone.
        clip.Poses.push_back(model.RestPose());
        rule(length * i / frames, clip.Poses.back());
    }
    return clip;
}

// A swing around 0 that dies away.
float Shake(float time, float rate, float fade) { return std::sin(time * rate) * std::exp(-time * fade); }

Shape Box() {
    Shape box;
    for (int i = 0; i < 3; ++i) {
        // The boards are 0.142 high and 0.150 apart, which leaves joints of 0.008. The uppermost
        // ends at 0.521, level with Tall.
        float y = 0.08f + i * 0.150f;
        Colour plank = Wood * (i % 2 ? 1.06f : 0.94f);
        for (float z : {HalfDeep - 0.03f, -HalfDeep + 0.03f})
            box.Add(Shape::Box({0, y + 0.07f, z}, {HalfWide * 2 - 0.04f, 0.142f, 0.06f}, plank, 0.014f));
        // The side boards are 0.10 shorter than the chest is deep, so they fit between front and
        // rear and reach 0.01 into each.
        for (float x : {HalfWide - 0.03f, -HalfWide + 0.03f})
            box.Add(
                Shape::Box({x, y + 0.07f, 0}, {0.06f, 0.142f, HalfDeep * 2 - 0.10f}, plank * 0.95f, 0.014f));
    }
    box.Add(Shape::Box({0, 0.06f, 0}, {HalfWide * 2 + 0.04f, 0.09f, HalfDeep * 2 + 0.04f}, Dark, 0.02f));
    for (float x : {-0.40f, 0.40f}) {
        // The band is centred on the outer face of the boards, so half of its 0.04 stands out.
        box.Add(Shape::Box({x, 0.29f, HalfDeep}, {0.12f, 0.50f, 0.04f}, Iron, 0.012f));
        box.Add(Shape::Box({x, 0.29f, -HalfDeep}, {0.12f, 0.50f, 0.04f}, Iron, 0.012f));
        for (float y : {0.14f, 0.42f})
            box.Add(Shape::Ball({x, y, HalfDeep + 0.022f}, {0.026f, 0.026f, 0.016f}, Gold, 5, 3, 0));
    }
    for (float x : {-HalfWide, HalfWide})
        for (float z : {-HalfDeep, HalfDeep})
            box.Add(Shape::Box({x * 0.985f, 0.29f, z * 0.98f}, {0.09f, 0.50f, 0.09f}, Iron * 0.9f, 0.018f));
    return box;
}

// The gold and the two gems inside the chest.
Shape Heap() {
    Shape heap = Shape::Loft({{{0, 0.16f, 0}, HalfWide - 0.07f, HalfDeep - 0.07f, Gold * 0.7f, 0.8f},
                              {{0, 0.40f, 0}, HalfWide - 0.08f, HalfDeep - 0.08f, Gold * 0.9f, 0.7f},
                              {{0.05f, 0.52f, 0}, 0.34f, 0.20f, Gold * 1.15f, 0.2f},
                              {{0.06f, 0.56f, 0}, 0, 0, Gold * 1.2f}},
                             10, 0)
                     .Rough(0.014f, 5)
                     .Faceted(0.22f, 8);
    // A turn of about -90 degrees lays each coin down with its front upwards. That matters because
    // a Disc has no back and would look open from the other side.
    for (int i = 0; i < 10; ++i)
        heap.Add(Disc(0.10f, 0.10f, 0.020f, Mix(Gold, Hex(0xFFE9A0), Chance(4, unsigned(i))), 6)
                     .Turned(-90 + 40 * (Chance(1, unsigned(i)) - 0.5f), {1, 0.3f, 0})
                     .Moved({(Chance(2, unsigned(i)) - 0.5f) * 0.86f, 0.475f + 0.03f * Chance(7, unsigned(i)),
                             (Chance(3, unsigned(i)) - 0.5f) * 0.44f}));
    Shape gem = Shape::Loft({{{0, 0, 0}, 0, 0, palette::Rose},
                             {{0, 0.06f, 0}, 0.055f, 0.055f, palette::Rose * 1.2f},
                             {{0, 0.09f, 0}, 0.034f, 0.034f, Colour(1, 0.75f, 0.8f)}},
                            6, 0)
                    .Glowing();
    // One solid serves for both gems: the second swaps red and blue and cuts the red to 0.4.
    heap.Add(gem.Turned(30, {1, 0, 0}).Moved({-0.22f, 0.48f, 0.14f}))
        .Add(gem.Tinted([](vec3, Colour c) { return Colour(c.Blue, c.Green, c.Red) * Colour(0.4f, 1, 1); })
                 .Moved({0.26f, 0.47f, 0.10f}));
    return heap;
}

// The lid turns about its rear edge.
Shape Lid() {
    Shape lid;
    constexpr int staves = 5;
    for (int i = 0; i < staves; ++i) {
        // The staves stand at 18, 54, 90, 126 and 162 degrees, from the front over the top to the
        // rear. At the outer radius of 0.40 a step of 36 degrees needs a width of 0.26, so staves
        // of 0.27 leave no gap.
        float turn = 180.0f * (i + 0.5f) / staves;
        lid.Add(Shape::Box({0, HalfDeep - 0.03f, 0}, {HalfWide * 2 - 0.02f, 0.06f, 0.27f},
                           Wood * (i % 2 ? 1.05f : 0.93f), 0.014f)
                    .Turned(90 - turn, {1, 0, 0}));
        for (float x : {-0.40f, 0.40f})
            lid.Add(Shape::Box({x, HalfDeep + 0.005f, 0}, {0.12f, 0.05f, 0.275f}, Iron, 0.010f)
                        .Turned(90 - turn, {1, 0, 0}));
        for (float x : {-HalfWide, HalfWide})
            lid.Add(Shape::Box({x * 0.985f, HalfDeep, 0}, {0.085f, 0.065f, 0.280f}, Iron * 0.9f, 0.014f)
                        .Turned(90 - turn, {1, 0, 0}));
    }
    // The lid's two ends are half moons.
    std::vector<glm::vec2> moon;
    // 0.5236 is 30 degrees in radians, so seven points make a half circle, with the radius at
    // which the staves are centred.
    for (int i = 0; i <= 6; ++i)
        moon.emplace_back(std::cos(i * 0.5236f) * (HalfDeep - 0.03f),
                          std::sin(i * 0.5236f) * (HalfDeep - 0.03f));
    for (float x : {-HalfWide + 0.04f, HalfWide - 0.04f})
        lid.Add(
            Shape::Plate(moon, 0.05f, 0, Wood * 0.85f, Wood * 0.85f).Turned(90, {0, 1, 0}).Moved({x, 0, 0}));
    // Flattens the half barrel. The lock is added afterwards and so keeps its proportions.
    lid = lid.Scaled({1, 0.72f, 1});
    Shape lock =
        Shape::Plate({{-0.10f, 0.10f}, {0.10f, 0.10f}, {0.11f, -0.06f}, {0, -0.15f}, {-0.11f, -0.06f}}, 0.07f,
                     0.018f, Gold, Gold * 1.15f);
    lock.Add(Disc(0.045f, 0.045f, 0.02f, palette::Ink, 6).Moved({0, 0.0f, 0.032f}))
        .Add(Shape::Box({0, -0.040f, 0.030f}, {0.020f, 0.06f, 0.02f}, palette::Ink, 0));
    lid.Add(lock.Moved({0, 0.02f, HalfDeep + 0.03f}));
    // Until here the lid is built around the middle of the chest. This puts its rear edge on the
    // origin, where it has to be for a turn of the part to open it.
    lid = lid.Moved({0, 0, HalfDeep});
    return lid;
}

Shape Cairn() {
    const Colour stone = Hex(0x8A93A0);
    Shape base;
    for (int i = 0; i < 7; ++i) {
        // Seven steps of 0.898 radians make one full circle of stones. The mound added after them
        // fills the middle, where the pole stands.
        float turn = i * 0.898f, size = 0.15f + 0.05f * Chance(3, unsigned(i));
        base.Add(Shape::Ball({std::sin(turn) * 0.27f, size * 0.35f, std::cos(turn) * 0.27f},
                             {size, size * 0.75f, size}, stone * (0.85f + 0.3f * Chance(5, unsigned(i))), 6,
                             4, 0)
                     .Rough(0.02f, unsigned(i)));
    }
    base.Add(Shape::Loft({{{0, 0, 0}, 0.24f, 0.24f, Hex(0x5A4A3C)},
                          {{0, 0.16f, 0}, 0.17f, 0.17f, Hex(0x6E5C48)},
                          {{0, 0.20f, 0}, 0, 0, Hex(0x6E5C48)}},
                         8, 20));
    return base;
}

Shape Pole() {
    const Colour wood = Hex(0x6E4A34), gold = palette::Brass;
    Shape pole =
        Shape::Bar({{0, 0, 0}, {0.006f, 1.4f, 0}, {0, 2.62f, 0}}, {0.046f, 0.042f, 0.036f}, wood, 6, 50);
    // The bar runs in front of the pole, and MakeBanner hangs the cloth at z = 0.060, just before
    // the bar's axis. The two heights, 2.42 here and 2.41 there, belong together.
    pole.Add(Shape::Bar({{-0.60f, 2.42f, 0.045f}, {0.60f, 2.42f, 0.045f}}, {0.028f, 0.028f}, wood * 1.1f, 6));
    for (float x : {-0.62f, 0.62f}) pole.Add(Shape::Ball({x, 2.42f, 0.045f}, vec3(0.052f), gold, 6, 4, 0));
    pole.Add(Shape::Bar({{0, 2.34f, 0.02f}, {0, 2.50f, 0.02f}}, {0.066f, 0.066f}, gold, 6, 20));
    // A blade for a tip, with two wings.
    pole.Add(Shape::Plate({{0, 3.02f}, {0.075f, 2.80f}, {0.035f, 2.62f}, {-0.035f, 2.62f}, {-0.075f, 2.80f}},
                          0.05f, 0.026f, gold, Hex(0xFFE9A0)));
    pole.AddMirrored(
        Shape::Plate({{0.03f, 2.66f}, {0.17f, 2.72f}, {0.25f, 2.84f}, {0.20f, 2.66f}, {0.05f, 2.59f}}, 0.036f,
                     0.010f, gold * 0.9f, gold * 1.2f));
    return pole;
}

constexpr float StripLength = 0.30f;

// One of the five strips of the banner's cloth, counted from above.
Shape Strip(int i) {
    const Colour cloth = Hex(0xC24A38), deep = Hex(0x7C2A34), gold = palette::Brass;
    // The lower edge of a strip is as wide as the upper edge of the next, so the five form one
    // tapering outline.
    float wide = 0.50f - 0.010f * i, next = 0.50f - 0.010f * (i + 1);
    bool last = i == 4;
    std::vector<std::vector<vec3>> rows = {{}, {}};
    // Two points lie close together where the golden border begins, so that the border has a sharp edge.
    const float across[] = {1, 0.86f, 0.859f, 0.43f, 0, -0.43f, -0.859f, -0.86f, -1};
    for (float x : across) {
        float bulge = 0.05f * (1 - x * x);
        // The upper edge reaches 0.03 above the joint and lies 0.010 behind the lower edge of the
        // strip above. The overlap covers the joint when it bends, and the offset keeps the two
        // cloths apart.
        rows[0].push_back({x * wide, 0.03f, bulge - 0.010f});
        // Two tails at the end.
        float tail = last ? 0.12f - 0.24f * std::abs(x) : 0;
        rows[1].push_back({x * next, -StripLength + tail, bulge});
    }
    Shape strip = Shape::Cloth(
        rows, 0.012f,
        [=](float across, float down) {
            // `across` goes by the number of the point, not by x. Of nine points, numbers 0 and 1
            // have 0 and 0.125 and turn gold; number 2 has 0.25 and is cloth, though it lies only
            // 0.001 further in. Adding i to `down` lets the shade run on from strip to strip.
            bool edge = across < 0.2f || across > 0.8f;
            return (edge ? gold : Mix(cloth, deep, (i + down) / 6.5f));
        },
        40);
    if (i == 1 || i == 2) {
        // A sun, one half on each of two strips.
        float lower = i == 1 ? -1.0f : 1.0f;
        std::vector<glm::vec2> half;
        for (int k = 0; k <= 6; ++k)
            half.emplace_back(std::cos(k * 0.5236f) * 0.155f, -std::sin(k * 0.5236f) * 0.155f * lower);
        strip.Add(Shape::Plate(half, 0.020f, 0, palette::Parchment, palette::Parchment)
                      .Moved({0, i == 1 ? -StripLength : 0, 0.066f}));
        for (int k = 0; k < 3; ++k) {
            float turn = glm::radians(30.0f + 60 * k);
            // `aside` is at right angles to `out` and gives the ray its width. The rays end at
            // 0.285, less than StripLength, so each stays on its own strip.
            vec3 out(std::cos(turn), -std::sin(turn) * lower, 0), aside(-out.y * 0.035f, out.x * 0.035f, 0);
            vec3 centre(0, i == 1 ? -StripLength : 0, 0);
            auto flat = [&](vec3 p) { return glm::vec2(p + centre); };
            strip.Add(
                Shape::Plate({flat(out * 0.185f + aside), flat(out * 0.285f), flat(out * 0.185f - aside)},
                             0.020f, 0, palette::Parchment, palette::Parchment)
                    .Moved({0, 0, 0.060f}));
        }
    }
    return strip;
}
}  // namespace

Figure MakeChest() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "chest";
    int root = model.Add("Anchor", -1, {0, 0, 0});
    int base = model.Add("Box", root, {0, 0, 0}, Box());

    model.Add("Gold", base, {0, 0, 0}, Heap());

    // This is where the origin of Lid belongs: at the rear edge, 0.545 above the ground.
    vec3 hinge(0, Tall + 0.025f, -HalfDeep);
    int lidPart = model.Add("Lid", base, hinge, Lid());
    // The lid is open while light is painted into the model's colours, so that the gold is lit.
    model.Parts[size_t(lidPart)].Rest.Turn = Turns({-108, 0, 0});
    // Two joints without a solid record the closed and the open position at the same hinge, apart
    // from what the clips do to the lid.
    model.Add("LidClosed", base, hinge);
    int open = model.Add("LidOpen", base, hinge);
    model.Parts[size_t(open)].Rest.Turn = Turns({-108, 0, 0});
    model.Add("Speech", root, {0, 1.35f, 0});
    model.Add("RangeTarget", root, {0, 0.5f, 0});

    auto part = [](Pose& pose, int i) -> Placement& { return pose[size_t(i)]; };
    model.Clips.push_back(Move(model, "idle", 3.0f, true, [&](float t, Pose& pose) {
        // Now and then something rattles inside.
        float rattle = t > 2.2f && t < 2.8f ? std::sin((t - 2.2f) * 5.236f) * std::sin(t * 42) : 0;
        // Negative turns open the lid. The absolute value lets it only lift, never sink into the
        // box.
        part(pose, lidPart).Turn = Turns({-3.2f * std::abs(rattle), 0, 0});
        part(pose, base).Turn = Turns({0, 1.2f * rattle, 0.8f * rattle});
    }));
    model.Clips.push_back(Move(model, "hit", 0.6f, false, [&](float t, Pose& pose) {
        // Shake is 0 at the start, so the blow grows out of the resting position. Its first peak
        // here is about 0.55 after 0.07 seconds, which tilts the chest by 5 degrees.
        part(pose, base).Turn = Turns({-9 * Shake(t, 16, 7), 0, 3 * Shake(t, 21, 7)});
        part(pose, lidPart).Turn = Turns({-14 * std::abs(Shake(t, 13, 6)), 0, 0});
    }));
    model.Clips.push_back(Move(model, "death_1", 1.0f, false, [&](float t, Pose& pose) {
        // The lid first opens a crack of 6 per cent. At 0.12 seconds the second formula gives 1 -
        // 0.94, again 0.06, so the motion goes on without a jump. It then swings about a tenth too
        // far and settles near 1, the turn of LidOpen.
        float swing = t < 0.12f ? t / 0.12f * 0.06f
                                : 1 - std::exp(-(t - 0.12f) * 8) * std::cos((t - 0.12f) * 11) * 0.94f;
        part(pose, lidPart).Turn = Turns({-108 * swing, 0, 0});
        // Only the positive half of the swing counts, so the chest hops but never dips into the
        // ground.
        part(pose, base).At.y = 0.05f * std::max(Shake(t, 9, 5), 0.0f);
    }));
    // The portrait shows the last moment of death_1, when the lid is open and the gold can be
    // seen.
    figure.Face = {.Clip = "death_1",
                   .Time = 1.0f,
                   .From = {-1.5f, 2.1f, 3.4f},
                   .At = {0, 0.62f, -0.05f},
                   .View = 27,
                   .Behind = Portrait::Scene::Rays,
                   .Near = palette::Brass,
                   .Far = Hex(0x2C2018)};
    // The copy is made once Face is complete, and then only the two background colours change.
    figure.Bust = figure.Face;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}

Figure MakeBanner() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "banner";
    int root = model.Add("Anchor", -1, {0, 0, 0});
    model.Add("Base", root, {0, 0, 0}, Cairn());
    int staff = model.Add("Pole", root, {0, 0.05f, 0}, Pole());

    // The cloth hangs in strips, each from the one above.
    int strips[5];
    for (int i = 0; i < 5; ++i) {
        // Strip 0 hangs from the pole just below its bar, each other one at the lower edge of its
        // parent. Turns therefore add up down the cloth.
        strips[i] = model.Add("Cloth" + std::to_string(i), i ? strips[i - 1] : staff,
                              i ? vec3(0, -StripLength, 0) : vec3(0, 2.41f, 0.060f), Strip(i));
    }
    model.Add("Speech", root, {0, 3.2f, 0});
    model.Add("RangeTarget", root, {0, 1.5f, 0});

    // Each strip lags 0.95 radians behind the one above, so the wave travels downwards, and its
    // swing grows from 3.5 degrees at the top to 12.3 at the bottom. The constant -3 gives the
    // cloth a steady lean. Existing turns are overwritten.
    auto wave = [strips](Pose& pose, float phase, float strength) {
        for (int i = 0; i < 5; ++i)
            pose[size_t(strips[i])].Turn =
                Turns(vec3(-3 * strength + (3.5f + 2.2f * i) * strength * std::sin(phase - i * 0.95f),
                           2.2f * strength * std::sin(phase - i * 0.7f + 1), 0));
    };
    constexpr float fullTurn = 6.2831853f;
    // One full wave takes exactly the length of the clip, so the last pose equals the first and
    // the loop has no seam.
    model.Clips.push_back(
        Move(model, "idle", 2.4f, true, [&](float t, Pose& pose) { wave(pose, t / 2.4f * fullTurn, 1); }));
    model.Clips.push_back(Move(model, "hit", 0.8f, false, [&](float t, Pose& pose) {
        // Phase and strength at t = 0 are those of idle, so the blow sets in from idle's first
        // pose. The strength rises to about 2.6 within a twelfth of a second and then fades.
        wave(pose, t / 2.4f * fullTurn, 1 + 2.2f * std::exp(-t * 4) * std::min(t * 12, 1.0f));
        pose[size_t(staff)].Turn = Turns(vec3(-13 * Shake(t, 15, 5), 0, 5 * Shake(t, 19, 5)));
    }));
    model.Clips.push_back(Move(model, "death_1", 1.6f, false, [&](float t, Pose& pose) {
        // Creaks, leans, and falls ever faster; the cloth arrives last.
        float fall = t < 0.35f ? -0.06f * std::sin(t / 0.35f * 3.14f)
                               : std::min(std::pow((t - 0.35f) / 0.65f, 2.6f), 1.0f);
        // `after` stays 0 until the pole lands, so there is no bounce before. The first rebound
        // lifts it by about 2 degrees.
        float after = std::max(t - 1.0f, 0.0f),
              bounce = 0.05f * std::abs(std::sin(after * 12)) * std::exp(-after * 7);
        pose[size_t(staff)].Turn = Turns(vec3(-84 * (fall - bounce), 10 * fall, 0));
        // The wave dies between 0.5 and about 1.27 seconds. This call has to come before the loop,
        // which adds to the turns that it sets.
        wave(pose, t / 2.4f * fullTurn, 1 - std::min(std::max(t - 0.5f, 0.0f) * 1.3f, 1.0f));
        for (int i = 0; i < 5; ++i) {
            // Each strip starts 0.05 seconds after the one above and takes 0.45, so the last one
            // comes to rest at 1.25 seconds.
            float late = std::min(std::max((t - 0.6f - 0.05f * i) / 0.45f, 0.0f), 1.0f);
            glm::quat& turn = pose[size_t(strips[i])].Turn;
            // Multiplying keeps what is left of the wave. The sine swings the strip out by up to
            // 18 degrees and back, and only the small final turn remains: -7 degrees for the first
            // strip, -1 for the others.
            turn = turn * Turns(vec3((i == 0 ? -7.0f : -1.0f) * late + 18 * std::sin(late * 3.14f), 0, 0));
        }
    }));
    figure.Face = {.Clip = "idle",
                   .Time = 0.4f,
                   .From = {-1.5f, 2.0f, 5.0f},
                   .At = {0, 2.15f, 0},
                   .View = 25,
                   .Behind = Portrait::Scene::Rays,
                   .Near = palette::Ember,
                   .Far = Hex(0x2A1C22)};
    figure.Bust = figure.Face;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}
