/*
 * Builds the bookbinder, an eight-legged spider with an open book on its back, as a model with
 * clips and portrait settings. A pose is first described by a small Crawl; the function that
 * Assemble gives to the Puppet turns that into part turns and solves each leg so that its foot
 * lands where the Crawl puts it. The clip makers take one shared resting Crawl, change a few
 * fields and key or compute the result over time. Feet are placed on the ground and not on the
 * body, so the body can sway, sink or rear while the other feet stay planted.
 */
#include "figures/rig/Bones.h"
#include "figures/rig/Puppet.h"
#include "figures/units/Figure.h"
#include "figures/units/Tailor.h"

#include <array>
#include <cmath>

using glm::vec3;
using namespace tailor;

namespace {
const Colour Ink = Hex(0x2A2036), Hair = Hex(0x4E3A5C), Calf = Hex(0xA02C34), Paper = Hex(0xF0E0BC),
             Needle = Hex(0xD4DCE6);
constexpr float FullTurn = 6.2831853f;
// The two leg lengths shape the thigh and shin, place the knee joint and go into Bones::Reach, so
// those uses must stay in step. Together they span 1.42. At rest a front foot is about 0.84 from
// its hip, which leaves the knee well bent and room to reach.
constexpr float Height = 0.52f, Upper = 0.60f, Lower = 0.82f;
constexpr int Legs = 8;

// The defaults are a usable stance with the feet at rest, so a clip copies a Crawl and sets just
// what moves.
struct Crawl {
    vec3 At{0};      // how far the body is from its place at rest
    vec3 Turn{0};    // degrees
    float Book = 0;  // degrees by which the book on its back is lifted
    float Jaws = 8;
    float Limp = 0;                 // 1: the legs lie on the ground
    std::array<vec3, Legs> Feet{};  // each foot, from its place at rest; x points away from the body
};

// Where a leg points, in degrees. Legs are numbered from front to back, right and left by turns.
float Facing(int leg) {
    constexpr float facings[] = {28, 68, 108, 148};
    // The half of the number picks the row and its parity the side: leg 4 gives 108 and leg 5
    // gives -108. Zero degrees is straight ahead, along +z.
    return facings[leg / 2] * (leg % 2 ? -1.0f : 1.0f);
}
// The hip lies on an ellipse around the body's centre, in the body's own space, so it moves and
// turns with the body.
vec3 Hip(int leg) {
    const float turn = glm::radians(Facing(leg));
    return {std::sin(turn) * 0.19f, 0, std::cos(turn) * 0.22f};
}
// Unlike Hip, this is in the model's space at floor height, and does not follow the body. Leg 0
// stands at about (0.46, 0, 0.87).
vec3 Ground(int leg) {
    // The first and last rows stand a little farther out than the two between them.
    const float turn = glm::radians(Facing(leg)), far = leg / 2 == 0 || leg / 2 == 3 ? 0.98f : 0.86f;
    return {std::sin(turn) * far, 0, std::cos(turn) * far};
}

// The spider's hind body, and on it an open book, face down: two boards, a spine with bands, and pages.
Shape Book() {
    Shape book = Shape::Ball({0, -0.02f, -0.42f}, {0.25f, 0.21f, 0.40f}, Ink, 9, 6, 40);
    // One half is built on the +x side and mirrored for the other, so the book stays symmetrical
    // about the spine.
    for (float side : {1.0f, -1.0f}) {
        Shape half = Shape::Box({0.245f, 0, 0}, {0.46f, 0.040f, 0.92f}, Calf, 0.012f);
        half.Add(Shape::Box({0.225f, -0.060f, 0}, {0.41f, 0.085f, 0.84f}, Paper, 0));
        // Brass corners for the outer edge of the board. The triangle is drawn flat, flipped by
        // the sign of z so that it points to the middle of the board, then laid down by the turn
        // about x.
        for (float z : {-0.40f, 0.40f})
            half.Add(Shape::Plate({{-0.085f, 0}, {0.085f, 0}, {0.085f, 0.10f * (z > 0 ? -1.0f : 1.0f)}},
                                  0.05f, 0, palette::Brass, palette::Brass)
                         .Turned(90, {1, 0, 0})
                         .Moved({0.385f, 0.004f, z + (z > 0 ? 0.055f : -0.055f)}));
        half.Add(
            Disc(0.20f, 0.26f, 0.03f, palette::Brass, 6).Turned(-90, {1, 0, 0}).Moved({0.25f, 0.018f, 0}));
        // The turn must come before the move, so that the board tips about the spine line at x =
        // 0. A point 0.475 out drops by about 0.24, which gives the book its roof shape over the
        // hind body.
        half = half.Turned(-30, {0, 0, 1}).Moved({0, 0.245f, -0.44f});
        book.Add(side > 0 ? half : half.Mirrored());
    }
    // Covers the ridge where the two boards meet. The bands below are a little thicker, 0.074
    // against 0.060, so they stand out from it.
    book.Add(Shape::Bar({{0, 0.240f, -0.90f}, {0, 0.240f, 0.02f}}, {0.060f, 0.060f}, Calf * 0.8f, 7, 50));
    for (float z : {-0.78f, -0.55f, -0.32f, -0.09f})
        book.Add(Shape::Bar({{0, 0.240f, z - 0.025f}, {0, 0.240f, z + 0.025f}}, {0.074f, 0.074f},
                            palette::Brass, 7, 20));
    // A ribbon as a bookmark.
    return book.Add(Shape::Cloth({{{0.035f, 0.20f, -0.88f}, {-0.035f, 0.20f, -0.88f}},
                                  {{0.045f, 0.0f, -1.02f}, {-0.03f, 0.0f, -1.02f}},
                                  {{0.06f, -0.20f, -1.02f}, {-0.02f, -0.16f, -1.02f}}},
                                 0.014f, [](float, float) { return Hex(0xE8B030); }));
}

Shape Front() {
    Shape head = Shape::Ball({0, 0, 0.02f}, {0.24f, 0.17f, 0.27f}, Hair, 10, 6, 30).Faceted(0.12f, 3);
    head.Add(Shape::Ball({0, 0.02f, 0.27f}, {0.165f, 0.145f, 0.140f}, Hair * 1.25f, 9, 6, 30));
    const vec3 eyes[] = {{0.058f, 0.060f, 0.385f}, {0.125f, 0.075f, 0.335f}, {0.050f, 0.140f, 0.335f}};
    // Three eyes mirrored make six; the first pair is the larger one.
    for (int i = 0; i < 3; ++i)
        head.AddMirrored(Shape::Ball(eyes[i], vec3(i ? 0.030f : 0.048f), Hex(0xFFC83C), 6, 4, 40).Glowing());
    // Tufts in two rows of three: i % 3 picks the column and i / 3 the row. The tips lie farther
    // out and 0.10 farther back than the roots, so they fan and lean backwards.
    for (int i = 0; i < 6; ++i)
        head.Add(Shape::Cone({0.05f * float(i % 3 - 1), 0.13f, 0.12f - 0.09f * float(i / 3)},
                             {0.08f * float(i % 3 - 1), 0.24f, 0.02f - 0.09f * float(i / 3)}, 0.035f,
                             Ink * 1.4f, 4, 0));
    return head;
}

// Model::Add returns the index that later parts use as their parent, so a parent is added before
// its children. The same indices pick the entries of a Pose further down.
Puppet<Crawl> Assemble(Model& model) {
    // The place given here is the rest place that the posing function starts from again; change
    // both together.
    const int body = model.Add("Body", -1, {0, Height, 0.12f}, Front());
    const int book = model.Add("Book", body, {0, 0.03f, -0.14f}, Book());
    int jaws[2], upper[Legs], lower[Legs];
    Shape fang = Shape::Bar({{0, 0.02f, 0}, {0.015f, -0.07f, 0.05f}, {-0.015f, -0.19f, 0.03f}},
                            {0.044f, 0.038f, 0.003f}, Needle, 5, 30);
    for (int i = 0; i < 2; ++i)
        jaws[i] = model.Add(i ? "JawLeft" : "JawRight", body, {i ? -0.06f : 0.06f, -0.05f, 0.37f},
                            i ? fang.Mirrored() : fang);
    Shape thigh = Limb(Upper, 0.062f, 0.044f, Hair, Ink, 6);
    thigh.Add(Shape::Ball({0, -Upper, 0}, vec3(0.062f), palette::Brass, 6, 4, 30));
    // The legs end in needles.
    Shape shin = Shape::Loft({{{0, 0.02f, 0}, 0.036f, 0.036f, Hair},
                              {{0, -Lower * 0.25f, 0}, 0.046f, 0.046f, Hair},
                              {{0, -Lower * 0.58f, 0}, 0.032f, 0.032f, Ink},
                              {{0, -Lower * 0.60f, 0}, 0.024f, 0.024f, Needle},
                              {{0, -Lower, 0}, 0.002f, 0.002f, Needle}},
                             6, 40);
    for (int leg = 0; leg < Legs; ++leg) {
        const std::string name = std::to_string(leg);
        // Limbs hang along -y from their joint, so the shin is attached at -Upper and its needle
        // tip ends at -Lower, the point that the leg solver brings to the foot's place.
        upper[leg] = model.Add("Upper" + name, body, Hip(leg), thigh);
        lower[leg] = model.Add("Lower" + name, upper[leg], {0, -Upper, 0}, shin);
    }
    model.Add("RangeOrigin", body, {0, 0, 0.46f});
    model.Add("RangeTarget", body, {0, 0, 0});
    // Speech has no parent and is not touched when posing, so it stays at one height while the
    // body moves.
    model.Add("Speech", -1, {0, 1.45f, 0.1f});

    // The function outlives this call inside the returned Puppet, so it captures the part indices
    // by value.
    return Puppet<Crawl>(model, [=](const Crawl& c, Pose& pose) {
        const vec3 at = vec3(0, Height, 0.12f) + c.At;
        // `back` undoes the body's turn, to bring places and directions from the model's space
        // into the body's.
        const glm::quat turn = Turns(c.Turn), back = glm::inverse(turn);
        pose[size_t(body)].At = at;
        pose[size_t(body)].Turn = turn;
        pose[size_t(book)].Turn = Turns({c.Book, 0, 0});
        for (int i = 0; i < 2; ++i)
            pose[size_t(jaws[i])].Turn = Turns({-c.Jaws, 0, (i ? -1.0f : 1.0f) * c.Jaws});
        for (int leg = 0; leg < Legs; ++leg) {
            // Mirrors x for the left legs, so equal values give a symmetrical pose: x = 0.05 moves
            // leg 2 to +x and leg 3 to -x, both outwards.
            const vec3 foot = Ground(leg) + c.Feet[size_t(leg)] * vec3(leg % 2 ? -1 : 1, 1, 1);
            // `out` steers the knee. Normally it bends up and outwards; as Limp goes to 1 the
            // direction turns sideways, at right angles to `out` on the floor, so the knees no
            // longer stand up above the body.
            const vec3 out = glm::normalize(Ground(leg));
            // Bends the leg so that it ends at `foot`. Bones::Reach gets places and directions relative to
            // the body.
            const vec3 bend = glm::mix(out * 0.8f + vec3(0, 1, 0),
                                       vec3(-out.z, 0.12f, out.x) * (leg % 2 ? -1.0f : 1.0f), c.Limp);
            const Bones limb = Bones::Reach(Hip(leg), back * (foot - at), Upper, Lower, back * bend, false);
            pose[size_t(upper[leg])].Turn = limb.Upper;
            // Reach gives both turns relative to the body, but the shin is a child of the thigh,
            // so the thigh's turn is taken out again.
            pose[size_t(lower[leg])].Turn = glm::inverse(limb.Upper) * limb.Lower;
        }
    });
}

void TeachIdleAndRun(Model& model, const Puppet<Crawl>& puppet, const Crawl& ready) {
    model.Clips.push_back(puppet.Make("idle", 2.0f, true, [&](float time) {
        const float t = time / 2.0f;
        Crawl c = ready;
        // The sway and the bob are a quarter of the loop apart, so the body does not move along a
        // straight line.
        c.At = {0.012f * Wave(t), 0.022f * Wave(t + 0.25f), 0};
        c.Turn = {2 * Wave(t), 2.5f * Wave(t), 0};
        c.Book += 3 * Wave(t + 0.2f);
        c.Jaws += 9 * Wave(t * 2);
        // The left front leg is lifted once.
        c.Feet[1].y = 0.16f * std::max(Wave(t * 2), 0.0f) * (t < 0.5f ? 1.0f : 0.0f);
        return c;
    }));
    // Four legs stand while four swing.
    constexpr float pace = 0.40f, step = 0.62f;
    Clip run = puppet.Make("run", pace, true, [&](float time) {
        const float t = time / pace;
        Crawl c = ready;
        for (int leg = 0; leg < Legs; ++leg) {
            // Sorts the legs in a checkerboard: 0, 3, 4 and 7 form one set, 1, 2, 5 and 6 the
            // other, half a cycle later. Neighbours on a side thus belong to different sets.
            const bool isOdd = (leg / 2 + leg % 2) % 2;
            // `s` is this leg's place in its own cycle, wrapped to 0..1. Each row runs 0.03 ahead
            // of the one before it, so the feet of a set do not all land at once.
            float s = t + (isOdd ? 0.5f : 0.0f) + 0.03f * float(leg / 2);
            s -= std::floor(s);
            vec3& foot = c.Feet[size_t(leg)];
            // In the first half the foot is on the ground and slides back evenly from z = 0.31 to
            // -0.31. In the second it swings forward over the same way, on an arc that is 0 at
            // both ends and 0.24 high at s = 0.75.
            if (s < 0.5f)
                foot = {0, 0, step * (0.5f - s * 2)};
            else
                foot = {0.05f, 0.24f * std::sin((s - 0.5f) * FullTurn), step * ((s - 0.5f) * 2 - 0.5f)};
        }
        c.At = {0, 0.02f + 0.025f * Wave(t * 2), 0};
        c.Turn = {6, 3 * Wave(t), 3 * Wave(t + 0.2f)};
        c.Book += 4 * Wave(t * 2 + 0.3f);
        return c;
    });
    // The speed of a standing foot: 0.62 in half of 0.40, which is 3.1. Moving the figure at this
    // speed keeps the feet from sliding, so it is derived from the same two numbers. It is set
    // before the clip is copied into the model.
    run.Stride = step / (0.5f * pace);
    model.Clips.push_back(run);
}

void TeachPain(Model& model, const Puppet<Crawl>& puppet, const Crawl& ready) {
    Crawl struck = ready, recoil = ready;
    struck.At = {0, -0.10f, -0.16f};
    struck.Turn = {-14, 10, 8};
    struck.Jaws = 40;
    struck.Book = -12;
    struck.Feet[0] = struck.Feet[1] = {0, 0.28f, -0.10f};
    recoil.At = {0, 0.03f, 0.02f};
    recoil.Book = 14;
    Keys<Crawl> hit;
    model.Clips.push_back(puppet.Make(
        "hit", hit.At(0, ready).At(0.09f, struck).At(0.20f, struck).At(0.36f, recoil).At(0.52f, ready)));

    // Rears up, sinks, and folds its legs in.
    Crawl rear = struck, sink = ready, curl;
    rear.At = {0, 0.22f, -0.12f};
    rear.Turn = {-34, 0, 0};
    for (int leg : {0, 1, 2, 3}) rear.Feet[size_t(leg)] = {0.05f, 0.62f, 0.05f};
    sink.At = {0, -0.30f, 0};
    sink.Turn = {4, 10, 10};
    sink.Book = -4;
    // Spreads the feet outwards as the body drops; `curl` then pulls them in past their rest
    // places.
    for (vec3& foot : sink.Feet) foot.x = 0.16f;
    curl = sink;
    curl.At = {0, -0.34f, 0};
    curl.Turn = {6, 14, 6};
    curl.Jaws = 0;
    // Lets the knees fall sideways, since the body is now only 0.18 above the floor.
    curl.Limp = 1;
    for (vec3& foot : curl.Feet) foot = {-0.18f, 0.03f, 0};
    Keys<Crawl> death;
    // The last two keys are the same, so the dead pose is held to the end and the clip does not
    // return to `ready`.
    death.At(0, ready).At(0.14f, struck).At(0.42f, rear).At(0.70f, sink).At(1.15f, curl).At(1.5f, curl);
    model.Clips.push_back(puppet.Make("death_1", death));
}

// Wipes its front legs on each other, then looks aside.
Clip Clean(const Puppet<Crawl>& puppet, const Crawl& ready) {
    Crawl clean = ready, rub;
    clean.At = {0, 0.06f, -0.06f};
    clean.Turn = {-12, 0, 0};
    // A negative x brings a foot inwards on either side: the front feet go from 0.46 to 0.14 off
    // the middle, near enough to rub.
    clean.Feet[0] = {-0.32f, 0.62f, -0.16f};
    clean.Feet[1] = {-0.32f, 0.52f, -0.10f};
    rub = clean;
    // Swaps which foot is higher, so going between the two poses slides the legs along each other.
    rub.Feet[0].y = 0.50f;
    rub.Feet[1].y = 0.66f;
    Crawl look = ready;
    look.Turn = {0, 24, 0};
    look.Jaws = 20;
    Keys<Crawl> boring(true);
    boring.At(0, ready)
        .At(0.6f, clean)
        .At(0.85f, rub)
        .At(1.1f, clean)
        .At(1.35f, rub)
        .At(1.6f, clean)
        .At(2.2f, ready)
        .At(2.8f, look)
        .At(3.4f, look)
        .At(4.0f, ready);
    return puppet.Make("idle_boring", boring, true);
}

void TeachMoods(Model& model, const Puppet<Crawl>& puppet, const Crawl& ready) {
    Crawl high = ready, low;
    high.At = {0, 0.24f, -0.08f};
    high.Turn = {-36, 0, 0};
    high.Jaws = 44;
    high.Book = -10;
    for (int leg : {0, 1}) high.Feet[size_t(leg)] = {0.10f, 1.12f, 0.02f};
    // `low` differs from `high` only in the front feet, so the body stays reared while the legs
    // beat up and down.
    low = high;
    for (int leg : {0, 1}) low.Feet[size_t(leg)] = {0.22f, 0.86f, 0.12f};
    Keys<Crawl> win;
    win.At(0, ready)
        .At(0.36f, high)
        .At(0.60f, low)
        .At(0.84f, high)
        .At(1.08f, low)
        .At(1.32f, high)
        .At(1.7f, high)
        .At(2.2f, ready);
    model.Clips.push_back(puppet.Make("win", win));
    // `shiver` is `cower` with a slight shift and twist; going between them makes it tremble. The
    // clip ends cowering.
    Crawl cower = ready, shiver;
    cower.At = {0, -0.26f, -0.08f};
    cower.Turn = {14, 0, 0};
    cower.Book = -8;
    cower.Feet[0] = cower.Feet[1] = {-0.20f, 0.10f, -0.36f};
    shiver = cower;
    shiver.At.x = 0.02f;
    shiver.Turn.y = 4;
    Keys<Crawl> lose;
    model.Clips.push_back(puppet.Make(
        "lose",
        lose.At(0, ready).At(0.7f, cower).At(1.0f, shiver).At(1.3f, cower).At(1.6f, shiver).At(2.2f, cower)));
}

// Rears up, waits, and stabs with both front legs.
Clip Stab(const Puppet<Crawl>& puppet, const Crawl& ready) {
    Crawl raise = ready, hold, stab, pull;
    raise.At = {0, 0.16f, -0.24f};
    raise.Turn = {-32, 0, 0};
    raise.Jaws = 30;
    for (int leg : {0, 1}) raise.Feet[size_t(leg)] = {-0.05f, 1.10f, -0.20f};
    hold = raise;
    // A small drift back during the wait, so the pose is not quite frozen before the stab.
    hold.At.z -= 0.02f;
    stab = ready;
    stab.At = {0, 0.04f, 0.42f};
    stab.Turn = {16, 0, 0};
    stab.Jaws = 50;
    for (int leg : {0, 1}) stab.Feet[size_t(leg)] = {-0.30f, 0.24f, 0.62f};
    // The feet stay where they struck while the body eases back and the jaws shut.
    pull = stab;
    pull.At.z = 0.36f;
    pull.Jaws = 0;
    Keys<Crawl> attack;
    Clip strike = puppet.Make("attack_03", attack.At(0, ready)
                                               .At(0.22f, raise)
                                               .At(0.36f, hold)
                                               .At(0.52f, stab)
                                               .At(0.64f, pull)
                                               .At(0.78f, pull)
                                               .At(1.08f, ready));
    // The moment of the blow, equal to the time of the `stab` key above; move both together.
    strike.Strike = 0.52f;
    return strike;
}
}  // namespace

// A spider with a book for a body: the bookbinder.
Figure MakeSpider() {
    Figure figure;
    Model& model = figure.Solid;
    model.Name = "spider";
    const Puppet<Crawl> puppet = Assemble(model);
    Crawl ready;
    // Clips add to or replace this resting lift of the book, so it has to be set before they are
    // made.
    ready.Book = 4;
    TeachIdleAndRun(model, puppet, ready);
    TeachPain(model, puppet, ready);
    model.Clips.push_back(Clean(puppet, ready));
    TeachMoods(model, puppet, ready);
    model.Clips.push_back(Stab(puppet, ready));

    figure.Shades = {Colour(1), Hex(0xFFDCC0), Hex(0xD4DCF4), Hex(0xCCEEB8), Hex(0xF6C2B4)};
    figure.Face = {.Clip = "idle",
                   .Time = 0,
                   .From = {-1.7f, 1.55f, 3.0f},
                   .At = {0, 0.58f, 0.10f},
                   .View = 26,
                   .Behind = Portrait::Scene::Arches,
                   .Near = Hex(0xE8A070),
                   .Far = Hex(0x241826)};
    // The bust starts as a copy of the face and changes what differs. Time 0.36 is the first
    // `high` key of "win", so the camera aims higher and has a wider view to take in the reared
    // body.
    figure.Bust = figure.Face;
    figure.Bust.Clip = "win";
    figure.Bust.Time = 0.36f;
    figure.Bust.At.y = 0.80f;
    figure.Bust.View = 33;
    figure.Bust.Near = palette::Parchment;
    figure.Bust.Far = palette::Mist;
    return figure;
}
