/*
 * Builds triangle shapes from rings, boxes, bars, flat outlines and sheets, and makes changed
 * copies of them. Points and Tints grow together, and Faces hold indices into both. Loft, Bar,
 * Plate and Cloth lay their faces so that neighbours agree in direction, then let TurnOutwards
 * flip them all if they came out inside; Box chooses the direction face by face. Moving, scaling,
 * turning and roughening go through Bent, which changes points but not faces. The changes return
 * new shapes and so can be chained, while Add extends the shape it is called on.
 */
#include "figures/kit/Shape.h"

#include "figures/kit/Outline.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace {
constexpr float Pi = 3.14159265f;

// The point of a unit circle at `turn`. A `square` from 0 to 1 moves the point towards a square that is 0.93
// times as wide as the circle.
vec2 Section(float turn, float square) {
    vec2 round(std::sin(turn), std::cos(turn));
    // Dividing by the larger coordinate lands on a square of half width 1: at 45 degrees, (0.71,
    // 0.71) becomes (1, 1), then (0.93, 0.93).
    float reach = std::max(std::abs(round.x), std::abs(round.y));
    return glm::mix(round, round / reach * 0.93f, square);
}
}  // namespace

// A hash, not a running generator: the same seed and index give the same number on every call and
// thread.
float Chance(unsigned seed, unsigned index) {
    unsigned h = seed * 0x9E3779B1u + index * 0x85EBCA77u + 0x27D4EB2Fu;
    h = (h ^ (h >> 15)) * 0x2C1B3C6Du;
    h = (h ^ (h >> 12)) * 0x297A2D39u;
    h ^= h >> 15;
    // A float holds 24 bits exactly, so the largest result is 16777215 / 16777216 and 1 is never
    // reached.
    return float(h >> 8) / 16777216.0f;
}

int Shape::Point(vec3 at, Colour tint) {
    Points.push_back(at);
    Tints.push_back(tint);
    return int(Points.size()) - 1;
}

// Takes the corners in order around the edge. Both ways to cut keep that direction, which
// TurnOutwards depends on.
void Shape::Quad(int a, int b, int c, int d, float crease) {
    // The shorter diagonal keeps bent surfaces free of dents.
    if (glm::distance(Points[a], Points[c]) <= glm::distance(Points[b], Points[d])) {
        Faces.push_back({a, b, c, crease});
        Faces.push_back({a, c, d, crease});
    } else {
        Faces.push_back({a, b, d, crease});
        Faces.push_back({b, c, d, crease});
    }
}

// Adds up six times the signed volume of the tetrahedra between the origin and each face. For a
// closed shape the sum is positive if the faces run anticlockwise seen from outside, wherever the
// origin lies. It flips all faces or none, so they must already agree with each other.
void Shape::TurnOutwards() {
    float volume = 0;
    for (const Face& f : Faces) volume += glm::dot(Points[f.A], glm::cross(Points[f.B], Points[f.C]));
    if (volume < 0)
        for (Face& f : Faces) std::swap(f.B, f.C);
}

// Joins each ring to the next with a band of faces and closes both ends. The list of rings must
// not be empty.
Shape Shape::Loft(const std::vector<Ring>& rings, int sides, float crease) {
    Shape s;
    std::vector<int> starts;
    for (const Ring& ring : rings) {
        starts.push_back(int(s.Points.size()));
        glm::quat tilt = glm::angleAxis(glm::radians(ring.Pitch), vec3(1, 0, 0)) *
                         glm::angleAxis(glm::radians(ring.Roll), vec3(0, 0, 1));
        // A ring without a size becomes a single point, so that the band next to it is a fan of
        // triangles and not quads with a collapsed side.
        bool tip = ring.Width < 1e-4f && ring.Depth < 1e-4f;
        for (int i = 0; i < (tip ? 1 : sides); ++i) {
            // The half step turns a flat side to each axis when there are four sides: the first
            // point stands at 45 degrees, not at 0.
            vec2 p = Section((i + 0.5f) / sides * 2 * Pi, ring.Square);
            s.Point(ring.At + tilt * vec3(p.x * ring.Width, 0, p.y * ring.Depth), ring.Tint);
        }
    }
    auto size = [&](size_t ring) {
        return (ring + 1 < starts.size() ? starts[ring + 1] : int(s.Points.size())) - starts[ring];
    };
    size_t count = rings.size();
    std::vector<int> sizes;
    for (size_t r = 0; r < count; ++r) sizes.push_back(size(r));
    for (size_t r = 0; r + 1 < count; ++r)
        for (int i = 0; i < sides; ++i) {
            int next = (i + 1) % sides;
            int a = starts[r], b = starts[r + 1];
            // Two single points in a row have no surface between them.
            if (sizes[r] == 1 && sizes[r + 1] == 1) continue;
            if (sizes[r] == 1)
                s.Faces.push_back({a, b + i, b + next, crease});
            else if (sizes[r + 1] == 1)
                s.Faces.push_back({a + i, b, a + next, crease});
            else
                s.Quad(a + i, b + i, b + next, a + next, crease);
        }
    for (bool last : {false, true}) {
        size_t r = last ? count - 1 : 0;
        // Closes an end with a fan from the ring's first point: 6 sides take 4 triangles. A tip
        // needs none. The two ends wind opposite ways to agree with the bands.
        for (int i = 1; sizes[r] > 1 && i + 1 < sides; ++i) {
            int a = starts[r], b = starts[r] + i, c = starts[r] + i + 1;
            s.Faces.push_back(last ? Face{a, c, b, crease} : Face{a, b, c, crease});
        }
    }
    s.TurnOutwards();
    return s;
}

// Stacks rings from the top down: 4 rings give heights of 1, 0.71, 0, -0.71 and -1 times radii.y.
Shape Shape::Ball(vec3 at, vec3 radii, Colour tint, int sides, int rings, float crease) {
    std::vector<Ring> list;
    for (int i = 0; i <= rings; ++i) {
        float turn = Pi * i / rings;
        // The poles get exactly 0, which the sine of a rounded Pi doesn't give, so Loft sees them
        // as tips.
        float r = i == 0 || i == rings ? 0 : std::sin(turn);
        list.push_back({at + vec3(0, std::cos(turn) * radii.y, 0), r * radii.x, r * radii.z, tint});
    }
    return Loft(list, sides, crease);
}

// The second radius of 0 makes the tip; Bar then removes the faces that collapse there.
Shape Shape::Cone(vec3 foot, vec3 tip, float radius, Colour tint, int sides, float crease) {
    return Bar({foot, tip}, {radius, 0}, tint, sides, crease);
}

Shape Shape::Box(vec3 at, vec3 size, Colour tint, float bevel) {
    vec3 half = size * 0.5f;
    // Leaves at least 0.4 of each half size flat. A box of 2 by 2 by 0.2 with a bevel of 0.1 has a
    // half depth of 0.1, so the bevel shrinks to 0.06.
    bevel = std::min({bevel, half.x * 0.6f, half.y * 0.6f, half.z * 0.6f});
    if (bevel <= 0)
        return Plate({{-half.x, -half.y}, {half.x, -half.y}, {half.x, half.y}, {-half.x, half.y}}, size.z, 0,
                     tint, tint)
            .Moved(at);
    Shape s;
    // Three points at each corner, one on each face that meets there.
    int corner[8][3];
    for (int i = 0; i < 8; ++i)
        for (int axis = 0; axis < 3; ++axis) {
            // The bits of i choose the side on x, y and z: corner 5 has bits 1 and 4, so it lies
            // at +x, -y, +z.
            vec3 sign(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
            vec3 p = sign * (half - bevel);
            // The point lies fully out on its own axis and a bevel short on the others: with half
            // sizes of 1 and a bevel of 0.1, corner 7 gets (1, 0.9, 0.9) for x.
            p[axis] = sign[axis] * half[axis];
            corner[i][axis] = s.Point(at + p, tint);
        }
    // Turns each triangle to face `out`, so the corners can come in either order and TurnOutwards
    // isn't needed.
    auto add = [&](int a, int b, int c, vec3 out) {
        vec3 n = glm::cross(s.Points[b] - s.Points[a], s.Points[c] - s.Points[a]);
        s.Faces.push_back(glm::dot(n, out) > 0 ? Face{a, b, c} : Face{a, c, b});
    };
    auto sign = [](int i, int axis) { return i >> axis & 1 ? 1.0f : -1.0f; };
    for (int axis = 0; axis < 3; ++axis) {
        // w is the corner bit of this axis, u and v those of the other two. For x they are 1, 2
        // and 4, so the low side joins corners 0, 2, 6 and 4.
        int u = 1 << (axis + 1) % 3, v = 1 << (axis + 2) % 3, w = 1 << axis;
        for (int side : {0, w}) {
            vec3 out(0);
            out[axis] = side ? 1 : -1;
            add(corner[side][axis], corner[side | u][axis], corner[side | u | v][axis], out);
            add(corner[side][axis], corner[side | u | v][axis], corner[side | v][axis], out);
        }
        // The edges that run along this axis.
        int first = (axis + 1) % 3, second = (axis + 2) % 3;
        // Each strip links the points that two neighbouring faces own, from corner i to corner i |
        // w at the other end of the edge.
        for (int i : {0, u, v, u | v}) {
            vec3 out(0);
            out[first] = sign(i, first);
            out[second] = sign(i, second);
            add(corner[i][first], corner[i][second], corner[i | w][second], out);
            add(corner[i][first], corner[i | w][second], corner[i | w][first], out);
        }
    }
    // One triangle cuts each corner. With 12 on the sides and 24 on the edges, that makes 44
    // triangles on 24 points.
    for (int i = 0; i < 8; ++i)
        add(corner[i][0], corner[i][1], corner[i][2], vec3(sign(i, 0), sign(i, 1), sign(i, 2)));
    return s;
}

Shape Shape::Bar(const std::vector<vec3>& points, const std::vector<float>& radii, Colour tint, int sides,
                 float crease) {
    Shape s;
    vec3 side(0);
    std::vector<int> starts;
    for (size_t i = 0; i < points.size(); ++i) {
        // A middle point takes the direction between its neighbours, so a bend is mitred; an end
        // uses its only segment. This needs at least two points, and the two it compares must
        // differ.
        vec3 along = glm::normalize(points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0]);
        // The first side must not run along the bar, or nothing would be left of it below. So a
        // nearly upright bar starts from z.
        if (i == 0) side = std::abs(along.y) < 0.9f ? vec3(0, 1, 0) : vec3(0, 0, 1);
        vec3 u = glm::normalize(side - along * glm::dot(side, along));
        vec3 v = glm::cross(along, u);
        // Each ring starts from the side of the one before, which keeps the bar from twisting
        // between rings.
        side = u;
        starts.push_back(int(s.Points.size()));
        for (int k = 0; k < sides; ++k) {
            float turn = 2 * Pi * k / sides;
            s.Point(points[i] + (u * std::cos(turn) + v * std::sin(turn)) * radii[i], tint);
        }
    }
    for (size_t i = 0; i + 1 < points.size(); ++i)
        for (int k = 0; k < sides; ++k) {
            int next = (k + 1) % sides;
            s.Quad(starts[i] + k, starts[i] + next, starts[i + 1] + next, starts[i + 1] + k, crease);
        }
    for (int k = 1; k + 1 < sides; ++k) {
        s.Faces.push_back({starts[0], starts[0] + k + 1, starts[0] + k, crease});
        int end = starts.back();
        s.Faces.push_back({end, end + k, end + k + 1, crease});
    }
    s.TurnOutwards();
    // Ends that run to a point leave faces without an area.
    std::erase_if(s.Faces, [&](const Face& f) {
        // This length is twice the area. Only faces are erased; the points stay, so the other
        // faces' indices remain right.
        return glm::length(glm::cross(s.Points[f.B] - s.Points[f.A], s.Points[f.C] - s.Points[f.A])) < 1e-9f;
    });
    return s;
}

// With an inset, both faces shrink and slope out to a rim at half the thickness, where the full
// outline lies. Without one, the sides are straight.
Shape Shape::Plate(const std::vector<vec2>& outline, float thickness, float inset, Colour face, Colour edge) {
    std::vector<vec2> loop = Anticlockwise(outline);
    // DrawnIn returns one point for each point of the loop, so index i means the same corner in
    // both.
    std::vector<vec2> inner = inset > 0 ? DrawnIn(loop, inset) : loop;
    int n = int(loop.size());
    Shape s;
    float half = thickness / 2;
    std::vector<int> front, back, rim;
    for (int i = 0; i < n; ++i) front.push_back(s.Point(vec3(inner[i], half), face));
    for (int i = 0; i < n; ++i) back.push_back(s.Point(vec3(inner[i], -half), face));
    if (inset > 0) {
        for (int i = 0; i < n; ++i) rim.push_back(s.Point(vec3(loop[i], 0), edge));
    }
    // One cut serves both faces; the back swaps two corners because it looks the other way.
    for (const auto& t : Triangles(inner)) {
        s.Faces.push_back({front[t[0]], front[t[1]], front[t[2]]});
        s.Faces.push_back({back[t[0]], back[t[2]], back[t[1]]});
    }
    for (int i = 0; i < n; ++i) {
        int next = (i + 1) % n;
        if (inset > 0) {
            s.Quad(front[i], rim[i], rim[next], front[next], 0);
            s.Quad(rim[i], back[i], back[next], rim[next], 0);
        } else {
            // The sides get their own copies of the points, since a point has a single tint and
            // these need the edge's.
            int a = s.Point(s.Points[front[i]], edge), b = s.Point(s.Points[back[i]], edge);
            int c = s.Point(s.Points[back[next]], edge), d = s.Point(s.Points[front[next]], edge);
            s.Quad(a, b, c, d, 0);
        }
    }
    s.TurnOutwards();
    return s;
}

// Gives a sheet two skins, half the thickness to either side, and joins them around the border so
// that it has a volume for TurnOutwards. It needs at least two rows and two columns, or the tint's
// fractions divide by zero, and no row may be shorter than the first.
Shape Shape::Cloth(const std::vector<std::vector<vec3>>& rows, float thickness,
                   const std::function<Colour(float, float)>& tint, float crease) {
    int down = int(rows.size()), across = int(rows[0].size());
    Shape s;
    std::vector<int> top(size_t(down) * size_t(across)), under(top.size());
    for (int r = 0; r < down; ++r)
        for (int c = 0; c < across; ++c) {
            // At the border the missing neighbour is replaced by the point itself, which gives a
            // one-sided slope.
            vec3 u = rows[r][std::min(c + 1, across - 1)] - rows[r][std::max(c - 1, 0)];
            vec3 v = rows[std::min(r + 1, down - 1)][c] - rows[std::max(r - 1, 0)][c];
            vec3 out = glm::cross(u, v);
            // Where the rows or columns run together there is no normal, and the two skins meet in
            // one place.
            out = glm::length(out) > 1e-6f ? glm::normalize(out) * thickness * 0.5f : vec3(0);
            // The fractions run from 0 to 1 across and down: with 5 columns, column 1 gets 0.25.
            Colour paint = tint(float(c) / (across - 1), float(r) / (down - 1));
            top[r * across + c] = s.Point(rows[r][c] + out, paint);
            under[r * across + c] = s.Point(rows[r][c] - out, paint * 0.72f);
        }
    auto at = [&](std::vector<int>& side, int r, int c) { return side[r * across + c]; };
    for (int r = 0; r + 1 < down; ++r)
        for (int c = 0; c + 1 < across; ++c) {
            s.Quad(at(top, r, c), at(top, r, c + 1), at(top, r + 1, c + 1), at(top, r + 1, c), crease);
            s.Quad(at(under, r, c), at(under, r + 1, c), at(under, r + 1, c + 1), at(under, r, c + 1),
                   crease);
        }
    for (int c = 0; c + 1 < across; ++c) {
        s.Quad(at(top, 0, c), at(under, 0, c), at(under, 0, c + 1), at(top, 0, c + 1), 0);
        s.Quad(at(top, down - 1, c), at(top, down - 1, c + 1), at(under, down - 1, c + 1),
               at(under, down - 1, c), 0);
    }
    for (int r = 0; r + 1 < down; ++r) {
        s.Quad(at(top, r, 0), at(top, r + 1, 0), at(under, r + 1, 0), at(under, r, 0), 0);
        s.Quad(at(top, r, across - 1), at(under, r, across - 1), at(under, r + 1, across - 1),
               at(top, r + 1, across - 1), 0);
    }
    s.TurnOutwards();
    return s;
}

Shape& Shape::Add(const Shape& other) {
    int start = int(Points.size());
    Points.insert(Points.end(), other.Points.begin(), other.Points.end());
    Tints.insert(Tints.end(), other.Tints.begin(), other.Tints.end());
    // A copy of each face is shifted past the points already here: after 8 points, face 0, 1, 2
    // becomes 8, 9, 10.
    for (Face f : other.Faces) {
        f.A += start;
        f.B += start;
        f.C += start;
        Faces.push_back(f);
    }
    return *this;
}

// The mirror plane is x = 0, so `other` has to be placed at its final distance from it first.
Shape& Shape::AddMirrored(const Shape& other) { return Add(other).Add(other.Mirrored()); }

// Faces keep their order, so a rule that mirrors space turns the shape inside out unless the
// corners are swapped afterwards, as in Mirrored.
Shape Shape::Bent(const std::function<vec3(vec3)>& rule) const {
    Shape s = *this;
    for (vec3& p : s.Points) p = rule(p);
    return s;
}

Shape Shape::Moved(vec3 by) const {
    return Bent([=](vec3 p) { return p + by; });
}

// Scales from the origin, not from the shape's middle, so a shape moved earlier also changes its
// place. Turned works around the origin too.
Shape Shape::Scaled(vec3 by) const {
    return Bent([=](vec3 p) { return p * by; });
}

Shape Shape::Turned(glm::quat by) const {
    return Bent([=](vec3 p) { return by * p; });
}

Shape Shape::Turned(float degrees, vec3 axis) const {
    return Turned(glm::angleAxis(glm::radians(degrees), glm::normalize(axis)));
}

Shape Shape::Mirrored() const {
    Shape s = Scaled(vec3(-1, 1, 1));
    // Mirroring reverses the winding; the swap makes the faces look outwards again.
    for (Face& f : s.Faces) std::swap(f.B, f.C);
    return s;
}

Shape Shape::Tinted(const std::function<Colour(vec3, Colour)>& rule) const {
    Shape s = *this;
    for (size_t i = 0; i < s.Points.size(); ++i) s.Tints[i] = rule(s.Points[i], s.Tints[i]);
    return s;
}

// Gives each face three points of its own, so that it can have its own brightness: 12 faces end up
// with 36 points. An amount of 0.1 gives factors from 0.9 to 1.1, and a draw of 0.75 gives 1.05.
Shape Shape::Faceted(float amount, unsigned seed) const {
    Shape s;
    for (size_t i = 0; i < Faces.size(); ++i) {
        const Face& f = Faces[i];
        float light = 1 + amount * (Chance(seed, unsigned(i)) * 2 - 1);
        int a = s.Point(Points[f.A], Tints[f.A] * light);
        int b = s.Point(Points[f.B], Tints[f.B] * light);
        int c = s.Point(Points[f.C], Tints[f.C] * light);
        s.Faces.push_back({a, b, c, f.Crease, f.Glow});
    }
    return s;
}

Shape Shape::Rough(float amount, unsigned seed) const {
    // Points at one place move together, so that the skin stays closed.
    return Bent([=](vec3 p) {
        // Rounding to 1/512 lets points that differ by tiny errors share a cell, unless they fall
        // on either side of a cell's border.
        glm::ivec3 cell(glm::round(p * 512.0f));
        unsigned key =
            unsigned(cell.x) * 73856093u ^ unsigned(cell.y) * 19349663u ^ unsigned(cell.z) * 83492791u;
        // Three seeds give each axis its own draw from the same key.
        vec3 draw(Chance(seed, key), Chance(seed + 1, key), Chance(seed + 2, key));
        // Maps 0 to 1 onto -amount to amount: a draw of 0.25 with an amount of 0.02 moves the
        // point by -0.01.
        return p + (draw * 2.0f - 1.0f) * amount;
    });
}

// Marks every face, so a glowing part has to be marked before Add joins it to a dull one.
Shape Shape::Glowing() const {
    Shape s = *this;
    for (Face& f : s.Faces) f.Glow = true;
    return s;
}

// Overrides each face's own value, including the 0 that Plate and Cloth give their borders.
Shape Shape::Creased(float degrees) const {
    Shape s = *this;
    for (Face& f : s.Faces) f.Crease = degrees;
    return s;
}
