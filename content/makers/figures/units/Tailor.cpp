/*
 * Builds the solids that figures are dressed from: heads, limbs, hands, boots, clothes and a few
 * props, made of lofts, plates, bars and cloth. The builders share no state; all they need comes
 * in through their parameters. Small flat pieces reach a curved solid through Stuck and Strap,
 * which ask Front for the foremost surface at x and y, so that solid must be complete first. Wear
 * differs in that it hangs jointed cloth on a Body, while Graded and Dye recolour solids that
 * already exist.
 */
#include "figures/units/Tailor.h"

#include "figures/rig/Body.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace tailor {

// The first `corners` points are the front ring and the next `corners` the rear ring, so points i
// and i + corners face each other across the rim. It takes at least three corners to get a front.
Shape Disc(float width, float height, float thickness, Colour tint, int corners) {
    // A disc has no back, since most discs lie on another surface.
    Shape disc;
    for (float depth : {0.5f, -0.5f})
        for (int i = 0; i < corners; ++i) {
            // The half step puts a flat side, not a corner, at angle 0: four corners stand at 45,
            // 135, 225 and 315 degrees and give an upright square. The front ring shrinks to 0.9,
            // which slants the rim.
            float turn = 6.2831853f * (i + 0.5f) / corners, wide = depth > 0 ? 0.9f : 1;
            disc.Points.emplace_back(std::cos(turn) * width / 2 * wide, std::sin(turn) * height / 2 * wide,
                                     thickness * depth);
            disc.Tints.push_back(tint);
        }
    for (int i = 0; i < corners; ++i) {
        int next = (i + 1) % corners;
        disc.Faces.push_back({i, i + corners, next + corners});
        disc.Faces.push_back({i, next + corners, next});
        // A fan from corner 0 fills the front with corners - 2 triangles, so 6 corners give 4.
        // They run counter-clockwise seen from +z, the only direction that Front accepts.
        if (i > 1) disc.Faces.push_back({0, i - 1, i});
    }
    return disc;
}

namespace {
struct Spot {
    // A depth far behind any figure marks a miss, and it lets the first face that is hit win the
    // comparison in Front.
    float Z = -1e9f;
    vec3 Normal{0, 0, 1};
};

// The frontmost point of a solid at x and y, seen along z.
Spot Front(const Shape& on, float x, float y) {
    Spot spot;
    for (const Shape::Face& f : on.Faces) {
        vec3 a = on.Points[size_t(f.A)], b = on.Points[size_t(f.B)], c = on.Points[size_t(f.C)];
        vec3 n = glm::cross(b - a, c - a);
        // The length of n is twice the area of the face, so this drops faces that look away, stand
        // edge-on or are tiny, and it keeps n.z from being zero in the division below.
        if (n.z <= 1e-8f) continue;
        auto side = [&](vec3 p, vec3 q) {
            // The sign tells on which side of the edge from p to q the spot lies. The small
            // negative limit lets a spot on an edge between two faces count for both, instead of
            // slipping through.
            return (q.x - p.x) * (y - p.y) - (q.y - p.y) * (x - p.x) >= -1e-7f;
        };
        if (!side(a, b) || !side(b, c) || !side(c, a)) continue;
        // Solves the plane of the face for z. With n = (0, 1, 1) and a at the origin, y = 0.1
        // gives z = -0.1.
        float z = a.z - (n.x * (x - a.x) + n.y * (y - a.y)) / n.z;
        if (z > spot.Z) spot = {z, glm::normalize(n)};
    }
    return spot;
}
}  // namespace

Shape Stuck(const Shape& on, float x, float y, const Shape& piece, float out) {
    // x and y must lie over the solid, since a miss would put the piece at z = -1e9.
    Spot spot = Front(on, x, y);
    // A piece tilts less than the surface that it lies on, so that eyes and mouth look ahead.
    vec3 ahead = glm::normalize(vec3(spot.Normal.x, spot.Normal.y * 0.5f, spot.Normal.z) + vec3(0, 0, 0.35f));
    // Before it is normalised, `ahead` has a z of at least 0.35, so it is never parallel to the y
    // axis and this cross product never vanishes. A surface that looks 45 degrees aside turns the
    // piece by about 34 degrees, one that looks 45 degrees up by about 18.
    vec3 right = glm::normalize(glm::cross(vec3(0, 1, 0), ahead));
    glm::mat3 turn(right, glm::cross(ahead, right), ahead);
    // `out` is added before the turn, so it lifts the piece along its own facing and not along z.
    return piece.Bent([=](vec3 p) { return turn * (p + vec3(0, 0, out)) + vec3(x, y, spot.Z); });
}

Shape Strap(const Shape& on, vec2 from, vec2 to, float width, Colour tint) {
    std::vector<vec3> points;
    constexpr int steps = 6;
    for (int i = 0; i <= steps; ++i) {
        vec2 at = glm::mix(from, to, float(i) / steps);
        float z = Front(on, at.x, at.y).Z;
        // Samples beside the solid come back at -1e9 and are dropped. The others are lifted by a
        // tenth of the width, so that the strap does not sink into the surface.
        if (z > -1) points.emplace_back(at.x, at.y, z + width * 0.1f);
    }
    return Shape::Bar(points, std::vector<float>(points.size(), width), tint, 4, 30);
}

Shape Head(const Face& face) {
    Colour skin = face.Skin, shade = face.Skin * Colour(0.86f, 0.78f, 0.78f),
           light = (face.Skin * 1.08f).Clamped();
    // The jaw widens the two lowest rings in full, the third by 70 per cent and those above not at
    // all, so a broad jaw runs smoothly into the same temples. A Jaw of 1.2 takes the third ring
    // from 0.112 to about 0.128.
    float j = face.Jaw;
    Shape skull = Shape::Loft(
        {
            {{0, 0.045f, 0.060f}, 0.046f * j, 0.050f, shade, 0.1f},
            {{0, 0.070f, 0.040f}, 0.084f * j, 0.090f, shade, 0.15f},
            {{0, 0.115f, 0.022f}, 0.112f * (j * 0.7f + 0.3f), 0.122f, skin, 0.1f},
            {{0, 0.175f, 0.012f}, 0.130f, 0.138f, light, 0},
            {{0, 0.235f, 0.006f}, 0.136f, 0.140f, skin, 0},
            {{0, 0.290f, 0.002f}, 0.137f, 0.146f, light, 0},
            {{0, 0.350f, -0.006f}, 0.118f, 0.130f, skin, 0},
            {{0, 0.395f, -0.012f}, 0.070f, 0.080f, skin, 0},
            {{0, 0.412f, -0.014f}, 0, 0, skin, 0},
        },
        12, 46);
    // The bare skull is kept beside the head because Stuck measures on it: the neck and nose added
    // below cannot change where eyes, brows and mouth land.
    Shape head = skull;
    head.Add(Shape::Bar({{0, -0.07f, -0.03f}, {0, 0.10f, 0}}, {0.078f, 0.070f}, shade, 7));
    // A nose with a bridge, a tip and two wings.
    float n = face.Nose;
    Shape nose;
    // The points are the bridge, the tip, two wings, the underside and one inside the skull. Nose
    // scales how far the tip stands out and how wide the wings spread: at 1 the tip reaches z =
    // 0.194, at 0.5 only 0.172.
    nose.Points = {{0, 0.235f, 0.142f},          {0, 0.166f, 0.150f + 0.044f * n},
                   {0.026f * n, 0.156f, 0.140f}, {-0.026f * n, 0.156f, 0.140f},
                   {0, 0.148f, 0.138f},          {0, 0.2f, 0.10f}};
    nose.Tints = {skin, (light * 1.04f).Clamped(), shade, shade, shade * 0.9f, shade};
    // The last four faces run back to point 5, so the nose closes inside the skull and shows no
    // gap at the skin.
    nose.Faces = {{0, 1, 2, 20}, {0, 3, 1, 20}, {1, 4, 2, 0}, {1, 3, 4, 0},
                  {0, 2, 5, 0},  {2, 4, 5, 0},  {4, 3, 5, 0}, {3, 0, 5, 0}};
    head.Add(nose);
    Shape eye = Disc(0.062f, 0.044f, 0.008f, Hex(0xF4F0E8), 6);
    Shape iris = Disc(0.034f, 0.042f, 0.008f, face.Eyes, 6);
    Shape pupil = Disc(0.018f, 0.024f, 0.008f, palette::Ink, 4);
    Shape spark = Disc(0.009f, 0.009f, 0.008f, Colour(1), 4).Moved({-0.006f, 0.007f, 0.010f});
    Shape lid = Shape::Plate({{-0.034f, -0.008f},
                              {-0.020f, 0.006f},
                              {0.018f, 0.008f},
                              {0.037f, -0.006f},
                              {0.040f, 0.004f},
                              {0.018f, 0.020f},
                              {-0.022f, 0.018f}},
                             0.014f, 0, face.Brows * 0.45f, face.Brows * 0.45f)
                    .Moved({0, 0.012f, 0.004f});
    Shape look = eye;
    // Each layer sits half a disc's thickness before the last, which puts the fronts of eye, iris
    // and pupil at 0.004, 0.008 and 0.012. The highlight follows at 0.014. Fronts at equal depth
    // would flicker.
    look.Add(iris.Moved({-0.003f, 0, 0.004f})).Add(pupil.Moved({-0.003f, 0, 0.008f})).Add(lid);
    // A positive turn about z lowers the end at -x, which lies next to the nose because this brow
    // is placed at x = 0.058. Mirroring gives the other brow the opposite slant.
    Shape brow = Shape::Plate({{-0.036f, -0.006f},
                               {0.004f, 0.003f},
                               {0.038f, -0.006f},
                               {0.034f, 0.008f},
                               {0.002f, 0.017f},
                               {-0.036f, 0.010f}},
                              0.018f, 0, face.Brows, face.Brows)
                     .Turned(face.Brow, {0, 0, 1});
    Shape features = Stuck(skull, 0.056f, 0.214f, look);
    features.Add(Stuck(skull, 0.058f, 0.258f, brow, 0.004f));
    head.AddMirrored(features);
    // The highlight is not mirrored, since both eyes reflect the same light.
    head.Add(Stuck(skull, 0.056f, 0.214f, spark)).Add(Stuck(skull, -0.056f, 0.214f, spark));
    head.Add(Stuck(skull, 0, 0.114f,
                   Shape::Plate({{-0.034f, 0.002f},
                                 {0, -0.007f},
                                 {0.034f, 0.002f},
                                 {0.014f, 0.008f},
                                 {0, 0.005f},
                                 {-0.014f, 0.008f}},
                                0.010f, 0, face.Lips, face.Lips * 0.7f)));
    if (face.Ears)
        head.AddMirrored(Shape::Loft({{{0.134f, 0.160f, -0.01f}, 0.012f, 0.018f, shade},
                                      {{0.146f, 0.205f, -0.018f}, 0.016f, 0.030f, skin},
                                      {{0.150f, 0.245f, -0.024f}, 0.008f, 0.016f, skin}},
                                     6));
    return head;
}

// `top` and `bottom` are the radii at the two joints, and the rings go beyond both. With length
// 0.4, top 0.08 and bottom 0.06 the limb reaches from 0.074 above its joint to 0.442 below it, so
// that it overlaps its neighbours when a joint bends.
Shape Limb(float length, float top, float bottom, Colour tint, Colour end, int sides) {
    return Shape::Loft(
        {
            {{0, top * 0.92f, 0}, top * 0.45f, top * 0.45f, tint},
            {{0, top * 0.45f, 0}, top * 0.92f, top * 0.92f, tint},
            {{0, -top * 0.3f, 0}, top * 1.04f, top * 1.04f, tint},
            {{0, -length * 0.55f, 0},
             glm::mix(top, bottom, 0.5f),
             glm::mix(top, bottom, 0.5f),
             Mix(tint, end, 0.5f)},
            {{0, -length, 0}, bottom, bottom, end},
            {{0, -length - bottom * 0.7f, 0}, bottom * 0.55f, bottom * 0.55f, end},
        },
        sides, 50);
}

Shape Fist(Colour tint, float size) {
    Colour dark = tint * 0.8f;
    Shape hand = Shape::Loft(
        {
            {{0, 0.040f, 0}, 0.036f, 0.040f, dark, 0.3f},
            {{0, -0.004f, 0}, 0.046f, 0.054f, tint, 0.6f},
            {{0, -0.060f, 0.002f}, 0.050f, 0.060f, tint, 0.8f},
            {{0, -0.100f, 0.002f}, 0.040f, 0.052f, dark, 0.8f},
        },
        6, 40);
    // The thumb lies across the fingers on the inner side.
    hand.Add(Shape::Bar({{-0.035f, -0.005f, 0.045f}, {-0.052f, -0.045f, 0.060f}, {-0.030f, -0.085f, 0.062f}},
                        {0.018f, 0.020f, 0.014f}, tint, 4));
    // Scaling comes last, so that the thumb grows with the hand and both stay in place around the
    // joint at the origin.
    return hand.Scaled(vec3(size));
}

Shape Boot(Colour tint, Colour sole, float ankle, float size) {
    // The lower heights are measured from the ground, so the sole ends exactly at -ankle. The
    // rings follow each other downwards as long as `ankle` is above 0.11, where a fifth of it
    // exceeds 0.022.
    float floor = -ankle;
    Shape boot = Shape::Loft(
        {
            {{0, 0.07f, -0.004f}, 0.062f, 0.066f, tint, 0.2f},
            {{0, 0.00f, 0.000f}, 0.058f, 0.068f, tint, 0.2f},
            {{0, floor * 0.55f, 0.040f}, 0.062f, 0.112f, tint, 0.45f, 10},
            {{0, floor * 0.8f, 0.062f}, 0.068f, 0.138f, tint * 0.85f, 0.6f, 3},
            {{0, floor + 0.022f, 0.064f}, 0.070f, 0.144f, tint * 0.75f, 0.65f},
        },
        8, 45);
    boot.Add(Shape::Loft({{{0, floor + 0.024f, 0.064f}, 0.076f, 0.152f, sole, 0.65f},
                          {{0, floor, 0.064f}, 0.074f, 0.148f, sole, 0.65f}},
                         8));
    // Only width and length grow with `size`. The height belongs to the ankle, so a larger boot
    // still stands on the ground.
    return boot.Bent([=](vec3 p) { return vec3(p.x * size, p.y, p.z * size); });
}

// `top` colours the two rings around the knee. The last ring goes 0.02 beyond `length`, so that
// the shin ends inside the boot.
Shape Shin(float length, Colour tint, Colour top, float width) {
    return Shape::Loft(
        {
            {{0, 0.060f, 0.004f}, 0.045f * width, 0.045f * width, top},
            {{0, 0.010f, 0.004f}, 0.074f * width, 0.076f * width, top},
            {{0, -length * 0.30f, -0.010f}, 0.076f * width, 0.082f * width, tint},
            {{0, -length * 0.80f, -0.002f}, 0.056f * width, 0.060f * width, tint},
            {{0, -length - 0.02f, 0}, 0.054f * width, 0.058f * width, tint},
        },
        7, 50);
}

// `at` is the middle of the band, not its lower edge. Each rim draws in by 6 per cent over the
// outer fifth of the height, the lower one darker and the upper one lighter.
Shape Band(vec3 at, float width, float depth, float height, Colour tint, int sides, float square) {
    float h = height / 2;
    return Shape::Loft(
        {
            {at + vec3(0, -h, 0), width * 0.94f, depth * 0.94f, tint * 0.8f, square},
            {at + vec3(0, -h * 0.6f, 0), width, depth, tint, square},
            {at + vec3(0, h * 0.6f, 0), width, depth, tint, square},
            {at + vec3(0, h, 0), width * 0.94f, depth * 0.94f, (tint * 1.12f).Clamped(), square},
        },
        sides, 25);
}

Shape Hood(Colour outside, float size, float peak, float brow) {
    struct Row {
        float Up, Width, Depth, Back, Open;
    };
    // Open is half the width of the face opening in degrees, counted from straight ahead. It
    // shrinks to 0 in the two top rows, whose first and last points meet and close the hood. Only
    // these rows move back with `peak`, the tip in full and the one below by a fifth.
    const Row rows[] = {{-0.075f, 0.135f, 0.130f, -0.02f, 62},
                        {0.02f, 0.148f, 0.158f, -0.005f, 52},
                        {0.13f, 0.166f, 0.180f, 0.00f, 47},
                        {0.22f, 0.176f, 0.192f, 0.00f, 43},
                        {0.30f, 0.172f, 0.200f, 0.00f, 34},
                        {0.365f, 0.148f, 0.190f, -0.002f, 12},
                        {0.415f, 0.105f, 0.150f, -0.018f - peak * 0.2f, 0},
                        {0.455f, 0.020f, 0.040f, -0.07f - peak, 0}};
    std::vector<std::vector<vec3>> points;
    for (const Row& row : rows) {
        std::vector<vec3> line;
        for (int i = 0; i <= 8; ++i) {
            // Nine points run from one side of the opening round the back to the other: an Open of
            // 62 takes them from 62 to 298 degrees in steps of 29.5.
            float turn = glm::radians(row.Open + (360 - 2 * row.Open) * i / 8);
            // `brow` stretches only the points in front of the ears, so the front edge moves while
            // the back stays. `size` leaves the heights alone.
            line.push_back(vec3(std::sin(turn) * row.Width, row.Up,
                                std::cos(turn) * row.Depth * (std::cos(turn) > 0 ? brow : 1) + row.Back) *
                           vec3(size, 1, size));
        }
        points.push_back(line);
    }
    return Shape::Cloth(
        points, 0.026f,
        [=](float across, float down) {
            // This is 0 at the back of the head and 1 at both front edges. The points next to the
            // edge have 0.75, so only the outermost get the light seam. The rows are given from
            // below, so `down` grows towards the tip here.
            float edge = std::abs(across - 0.5f) * 2;
            return outside * (edge > 0.95f ? 1.25f : 0.85f + 0.22f * down);
        },
        32);
}

// The rings start inside the sleeve, run down to the cuff, turn round its rim and climb the
// outside to the elbow. Their order makes the fold. The trim ends sharply because two rings lie at
// 0.80 and 0.79 of the length.
Shape Sleeve(float length, float top, float cuff, Colour tint, Colour trim) {
    // The cuff is cut at a slant; inside it is dark.
    return Shape::Loft(
        {
            {{0, -length * 0.72f, 0}, cuff * 0.5f, cuff * 0.5f, tint * 0.35f},
            {{0, -length * 0.93f, -0.02f}, cuff * 0.86f, cuff * 0.98f, tint * 0.4f, 0, 14},
            {{0, -length * 0.94f, -0.02f}, cuff, cuff * 1.16f, trim, 0, 14},
            {{0, -length * 0.80f, -0.018f}, cuff * 0.95f, cuff * 1.10f, trim, 0, 14},
            {{0, -length * 0.79f, -0.018f}, cuff * 0.93f, cuff * 1.08f, tint, 0, 14},
            {{0, -length * 0.30f, 0}, glm::mix(top, cuff, 0.4f), glm::mix(top, cuff, 0.4f), tint},
            {{0, 0.01f, 0}, top, top, tint},
            {{0, top * 0.7f, 0}, top * 0.6f, top * 0.6f, tint},
        },
        8, 30);
}

// The first ring is tucked in under the lower edge, which gives the cloth a dark underside. Two
// close rings separate trim and cloth: from low = -0.1 to high = 0.1 the trim ends at -0.068 and
// the cloth begins at -0.066.
Shape Mantle(float width, float depth, float low, float high, Colour tint, Colour trim, int sides) {
    float span = high - low;
    return Shape::Loft(
        {
            {{0, low + 0.03f, 0}, width * 0.8f, depth * 0.8f, tint * 0.5f, 0.1f},
            {{0, low, 0}, width, depth, trim, 0.15f},
            {{0, low + span * 0.16f, 0}, width * 0.985f, depth * 0.99f, trim, 0.15f},
            {{0, low + span * 0.17f, 0}, width * 0.97f, depth * 0.97f, tint, 0.15f},
            {{0, low + span * 0.55f, 0}, width * 0.80f, depth * 0.85f, tint * 1.08f, 0.1f},
            {{0, high, 0}, width * 0.36f, depth * 0.50f, tint, 0},
        },
        sides, 30);
}

void Wear(Body& body, const Gown& gown) {
    constexpr float knee = 0.5f, hemStart = 0.90f;
    // The slant follows from how far the hem stands out beyond the belt: 0.34 - 0.19 over a length
    // of 0.80 gives about 10.6 degrees.
    float slope = glm::degrees(std::atan2(gown.Hem - gown.Width, gown.Length));
    for (int piece = 0; piece < gown.Pieces; ++piece) {
        // Piece 0 faces straight ahead and takes the colour Front. An even number of pieces keeps
        // the alternation below intact where the last piece meets the first.
        float facing = 360.0f * piece / gown.Pieces;
        float turn = glm::radians(facing);
        // Every second piece lies over its two neighbours.
        float over = piece % 2 ? 0.006f : -0.006f;
        vec3 at((gown.Width + over) * std::sin(turn), gown.Belt, (gown.Depth + over) * std::cos(turn));
        Colour tint = piece == 0 ? gown.Front : gown.Tint;
        // A piece of cloth with a row of points at each of these shares of the gown's length, from 0 at the
        // belt to 1 at the lower end. Two rows lie close together where the hem begins, so that its colour
        // begins with a sharp edge.
        auto cloth = [&](const std::vector<float>& shares) {
            std::vector<std::vector<vec3>> rows;
            for (float down : shares) {
                float radius = glm::mix(gown.Width, gown.Hem, down) * (1 + over);
                std::vector<vec3> row;
                for (int i = 0; i <= 3; ++i) {
                    // Each piece covers one and a half times its share of the circle. Six pieces
                    // span 90 degrees instead of 60, with points at 45, 15, -15 and -45, so
                    // neighbours overlap by 30 degrees.
                    float aside = (0.5f - i / 3.0f) * 2 * 3.1416f / float(gown.Pieces) * 1.5f;
                    // Taking off shares[0] starts each part at y = 0 of its own joint. The rows
                    // widen but do not lean outwards; that slant is `slope`, which goes to Skirt.
                    row.emplace_back(radius * std::sin(aside), -gown.Length * (down - shares[0]),
                                     radius * (std::cos(aside) - 1));
                }
                rows.push_back(row);
            }
            size_t last = shares.size() - 1;
            return Shape::Cloth(
                rows, 0.018f,
                [&, last](float, float row) {
                    // `row` is the row's number as a share of the last, so rounding finds its
                    // entry again: of four rows, 0.667 gives entry 2, which is 0.901 and therefore
                    // trim. The row at exactly hemStart fails the strict comparison and keeps the
                    // cloth's colour.
                    float down = shares[size_t(std::lround(row * float(last)))];
                    return down > hemStart ? gown.Trim : Mix(tint, gown.Low, down * 0.9f);
                },
                34);
        };
        std::string name = "Gown" + std::to_string(piece);
        // The upper part comes first, since the hem names it as its parent. Both have the same
        // radius and colour at the knee, so they match at the seam.
        body.Skirt(name, facing, at, cloth({0, knee}), slope, 0.13f, true);
        // Below the knee the cloth hangs from a joint of its own, in line with the upper part while the
        // figure stands still.
        Sway::Hanging hem;
        hem.Stiffness = 90;
        hem.Damping = 11;
        hem.Weight = 0.8f;
        // Derived from slope and Weight, so it follows a change of either: the default gown gets
        // about -8.5 degrees.
        hem.Lean = -slope * hem.Weight;
        hem.Pitch = {-12, 70};
        hem.Roll = {-8, 8};
        body.Hang(name + "Hem", name, {0, -gown.Length * knee, 0},
                  cloth({knee, hemStart, hemStart + 0.001f, 1}), hem);
    }
}

Shape Quill(float length, Colour tint, Colour ink) {
    const float l = length;
    Shape quill = Shape::Bar({{0, 0, l * 0.12f}, {0, 0, l * 0.45f}, {0, l * 0.03f, l * 0.97f}},
                             {l * 0.016f, l * 0.016f, l * 0.004f}, tint * 0.9f, 5, 40);
    quill.Add(Shape::Cone({0, 0, l * 0.13f}, {0, 0, 0}, l * 0.022f, ink, 5));
    // Both sides of the vane, one notched.
    Shape vane = Shape::Plate({{0, l * 0.36f},
                               {l * 0.075f, l * 0.45f},
                               {l * 0.105f, l * 0.66f},
                               {l * 0.060f, l * 0.70f},
                               {l * 0.095f, l * 0.78f},
                               {l * 0.045f, l * 0.95f},
                               {0, l * 1.02f},
                               {-l * 0.055f, l * 0.86f},
                               {-l * 0.075f, l * 0.62f},
                               {-l * 0.045f, l * 0.44f}},
                              l * 0.014f, l * 0.012f, tint, (tint * 1.1f).Clamped());
    // The vane is drawn upright. The first turn lays its length along z like the shaft, the second
    // stands its width up along y. In the reverse order its length would end up along x.
    return quill.Add(vane.Turned(90, {1, 0, 0}).Turned(90, {0, 0, 1}));
}

// The first ring lies inside the hat, 0.010 above the lower edge of the brim, which leaves the
// underside hollow and dark. The brim reaches 1.32 times `width` to each side.
Shape Kettle(float brim, float width, Colour iron) {
    return Shape::Loft({{{0, brim, -0.008f}, width * 0.90f, width * 0.94f, iron * 0.5f},
                        {{0, brim - 0.010f, -0.008f}, width * 1.32f, width * 1.34f, iron * 0.7f},
                        {{0, brim + 0.010f, -0.008f}, width * 1.32f, width * 1.34f, iron * 1.2f},
                        {{0, brim + 0.030f, -0.008f}, width * 1.05f, width * 1.09f, iron},
                        {{0, brim + 0.120f, -0.014f}, width * 0.90f, width * 0.94f, iron * 1.1f},
                        {{0, brim + 0.175f, -0.018f}, width * 0.45f, width * 0.47f, iron * 1.25f}},
                       10, 25);
}

Shape Graded(const Shape& shape, float low, float high, Colour towards, float amount) {
    return shape.Tinted([=](vec3 p, Colour was) {
        // `high` must lie above `low`, since their difference is the divisor. From 0.2 to 0.6, a
        // point at 0.3 has a share of 0.75. `towards` is multiplied with the old colour, so it
        // shades it and does not replace it.
        float share = 1 - glm::clamp((p.y - low) / (high - low), 0.0f, 1.0f);
        return Mix(was, was * towards, share * amount);
    });
}

// Takes each old colour apart into shares of `from` and `second` and puts the same shares of the
// new colours together. `from` must not be black, because its square is a divisor. A black
// `second`, the default, switches the second pair off.
void Dye(Model& model, Colour from, Colour to, Colour second, Colour secondTo) {
    auto dot = [](Colour a, Colour b) { return glm::dot(a.Parts(), b.Parts()); };
    const float one = dot(from, from), two = dot(second, second), both = dot(from, second);
    auto dyed = [=](vec3, Colour was) {
        float share = dot(was, from) / one, other = 0;
        if (two > 0) {
            // The share of each of the two colours in the old colour.
            float far = one * two - both * both, a = dot(was, from), b = dot(was, second);
            // With from = (1, 0, 0), second = (1, 1, 0) and an old colour of (0.75, 0.25, 0), a is
            // 0.75, b is 1 and far is 1, which gives shares of 0.5 and 0.25.
            share = (a * two - b * both) / far;
            other = (b * one - a * both) / far;
        }
        // Shares always come out, even for an unrelated colour, so the mixture is built again and
        // compared. What does not match, or needs a clearly negative share, keeps its colour.
        bool isMixed = std::min(share, other) > -0.02f &&
                       glm::distance(was.Parts(), (from * share + second * other).Parts()) < 0.01f;
        return isMixed ? to * share + secondTo * other : was;
    };
    for (Model::Part& part : model.Parts) part.Solid = part.Solid.Tinted(dyed);
}

}  // namespace tailor
