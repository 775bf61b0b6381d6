/*
 * Finds what rays meet among triangles sorted into a tree of boxes. Meshes go in through Add, then
 * Build must run before the first query, and again after further calls of Add. Build lets Split
 * reorder the triangles and only then copies them to the smaller faces, so one index fits both
 * lists. The queries share Walk, which visits the boxes a ray enters, and differ in what they do
 * with each face. They change no member, so several threads can ask at once. A Hit points into the
 * triangle list, so it lasts only until the next Add or Build.
 */
#include "figures/kit/Rays.h"

#include <algorithm>

using glm::vec3;

namespace {
vec3 Centre(const Rays::Triangle& t) { return t.A + (t.U + t.V) / 3.0f; }
}  // namespace

// Solves from + along * Distance = A + U * t.U + V * t.V by Cramer's rule. It writes to `hit` even
// when it returns false, so callers pass a scratch object. Distance counts in lengths of `along`,
// which are world units only for a unit vector.
bool Rays::Meets(const Face& t, vec3 from, vec3 along, float reach, Hit& hit) {
    vec3 p = glm::cross(along, t.V);
    float scale = glm::dot(t.U, p);
    // Near zero, the ray runs parallel to the triangle's plane.
    if (std::abs(scale) < 1e-12f) return false;
    float inverse = 1 / scale;
    vec3 d = from - t.A;
    hit.U = glm::dot(d, p) * inverse;
    if (hit.U < 0 || hit.U > 1) return false;
    vec3 q = glm::cross(d, t.U);
    hit.V = glm::dot(along, q) * inverse;
    if (hit.V < 0 || hit.U + hit.V > 1) return false;
    hit.Distance = glm::dot(t.V, q) * inverse;
    return hit.Distance > 1e-5f && hit.Distance < reach;
}

// Mixes the corners by their weights: U 0.5 and V 0.25 leave 0.25 for corner A. Face is null after
// a miss, so check it first.
vec3 Rays::Hit::Normal() const {
    return glm::normalize(Face->Normals[0] * (1 - U - V) + Face->Normals[1] * U + Face->Normals[2] * V);
}

Colour Rays::Hit::Tint() const {
    return Face->Tints[0] * (1 - U - V) + Face->Tints[1] * U + Face->Tints[2] * V;
}

void Rays::Add(const Mesh& mesh, const glm::mat4& place, int owner) {
    // The inverse transpose keeps normals square to the surface when `place` scales unevenly.
    glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
    for (const auto* list : {&mesh.Solid, &mesh.Glow})
        for (size_t i = 0; i + 2 < list->size(); i += 3) {
            Triangle t;
            vec3 at[3];
            for (size_t k = 0; k < 3; ++k) {
                const Mesh::Vertex& v = mesh.Vertices[(*list)[i + k]];
                at[k] = vec3(place * glm::vec4(v.At, 1));
                t.Normals[k] = glm::normalize(turn * v.Normal);
                t.Tints[k] = v.Tint;
            }
            t.A = at[0];
            t.U = at[1] - at[0];
            t.V = at[2] - at[0];
            t.Glow = list == &mesh.Glow;
            t.Owner = owner;
            if (glm::length(glm::cross(t.U, t.V)) > 1e-12f) _triangles.push_back(t);
        }
}

void Rays::Build() {
    _boxes.clear();
    _boxes.push_back({});
    _boxes[0].Count = int(_triangles.size());
    _boxes.reserve(_triangles.size() + 8);
    if (!_triangles.empty()) Split(0, 0);
    _faces.clear();
    _faces.reserve(_triangles.size());
    for (const Triangle& t : _triangles)
        _faces.push_back({t.A, t.U, t.V, glm::cross(t.U, t.V), t.Glow, t.Owner});
}

void Rays::Split(int index, int depth) {
    // A copy, since the push_back calls below may move the boxes in memory.
    Box box = _boxes[index];
    vec3 low(1e9f), high(-1e9f);
    for (int i = box.First; i < box.First + box.Count; ++i) {
        const Triangle& t = _triangles[i];
        for (const vec3& p : {t.A, t.A + t.U, t.A + t.V}) {
            box.Low = glm::min(box.Low, p);
            box.High = glm::max(box.High, p);
        }
        low = glm::min(low, Centre(t));
        high = glm::max(high, Centre(t));
    }
    _boxes[index] = box;
    // Small groups stay leaves. The depth limit also bounds the stack in Walk: splits down to
    // depth 40 leave at most 42 boxes waiting, and there is room for 64.
    if (box.Count <= 4 || depth > 40) return;
    vec3 span = high - low;
    int axis = span.x > span.y && span.x > span.z ? 0 : span.y > span.z ? 1 : 2;
    auto first = _triangles.begin() + box.First;
    int half = box.Count / 2;
    // Puts the lower half by centre in front without a full sort. Splitting by count keeps both
    // halves filled even if all centres coincide: 10 triangles give 5 and 5, then 2 and 3 from
    // each.
    std::nth_element(first, first + half, first + box.Count,
                     [=](const Triangle& a, const Triangle& b) { return Centre(a)[axis] < Centre(b)[axis]; });
    int child = int(_boxes.size());
    _boxes.push_back({vec3(1e9f), vec3(-1e9f), box.First, half});
    _boxes.push_back({vec3(1e9f), vec3(-1e9f), box.First + half, box.Count - half});
    _boxes[index].First = child;
    _boxes[index].Count = 0;
    Split(child, depth + 1);
    Split(child + 1, depth + 1);
}

template <class Visit>
void Rays::Walk(vec3 from, vec3 along, float& reach, Visit visit) const {
    // `reach` is a reference so that `visit` can shorten it during the walk; a `visit` that
    // returns true ends the walk.
    if (_triangles.empty()) return;
    // The tiny addend turns a component of 0 into a huge inverse instead of a division by zero.
    vec3 inverse = 1.0f / (along + vec3(1e-20f));
    auto enters = [&](const Box& box) {
        vec3 a = (box.Low - from) * inverse, b = (box.High - from) * inverse;
        vec3 near = glm::min(a, b), far = glm::max(a, b);
        // The ray is inside the box from the last entry to the first exit over the three axes. A
        // miss returns 2e9, which fails the tests against 1e9 below.
        float in = std::max({near.x, near.y, near.z, 0.0f}), out = std::min({far.x, far.y, far.z, reach});
        return in <= out ? in : 2e9f;
    };
    struct Waiting {
        int Box = 0;
        float In = 0;
    };
    Waiting stack[64];
    int top = 0;
    if (float in = enters(_boxes[0]); in < 1e9f) stack[top++] = {0, in};
    while (top) {
        const Waiting next = stack[--top];
        if (next.In > reach) continue;  // something nearer was met meanwhile
        const Box& box = _boxes[size_t(next.Box)];
        if (box.Count) {
            for (int i = box.First; i < box.First + box.Count; ++i)
                if (visit(size_t(i))) return;
            continue;
        }
        Waiting near{box.First, enters(_boxes[size_t(box.First)])},
            far{box.First + 1, enters(_boxes[size_t(box.First) + 1])};
        // The nearer box goes on the stack last and comes off first, so an early hit can rule out
        // the farther one.
        if (far.In < near.In) std::swap(near, far);
        if (far.In < 1e9f) stack[top++] = far;
        if (near.In < 1e9f) stack[top++] = near;
    }
}

Rays::Hit Rays::Nearest(vec3 from, vec3 along, float reach) const {
    Hit hit, met;
    // Each hit shortens `reach`: after hits at 7 and then 3, a waiting box that starts at 5 is
    // skipped.
    Walk(from, along, reach, [&](size_t i) {
        if (Meets(_faces[i], from, along, reach, met)) {
            hit = met;
            hit.Face = &_triangles[i];
            reach = hit.Distance;
        }
        return false;
    });
    return hit;
}

bool Rays::Free(vec3 from, vec3 along) const {
    bool free = true;
    float reach = 1e9f;
    Hit met;
    Walk(from, along, reach, [&](size_t i) {
        free = !Meets(_faces[i], from, along, reach, met);
        // Any hit settles the answer, so the walk stops at the first one, however far away.
        return !free;
    });
    return free;
}

bool Rays::Blocked(vec3 from, vec3 along, float reach) const {
    bool blocked = false;
    Hit met;
    Walk(from, along, reach, [&](size_t i) {
        const Face& t = _faces[i];
        blocked = !t.Glow && glm::dot(t.Out, along) < 0 && Meets(t, from, along, reach, met);
        return blocked;
    });
    return blocked;
}

bool Rays::Shaded(vec3 from, vec3 light) const {
    bool shaded = false;
    // Figures more than 20 lengths of `light` away cast no shade here.
    float reach = 20;
    Hit met;
    Walk(from, light, reach, [&](size_t i) {
        shaded = _faces[i].Owner > 0 && Meets(_faces[i], from, light, reach, met);
        return shaded;
    });
    return shaded;
}
