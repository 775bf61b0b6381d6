#include "figures/kit/Rays.h"

#include <algorithm>

using glm::vec3;

namespace {
vec3 Centre(const Rays::Triangle& t) { return t.A + (t.U + t.V) / 3.0f; }

bool Meets(const Rays::Triangle& t, vec3 from, vec3 along, float reach, float& distance, float& u, float& v) {
    vec3 p = glm::cross(along, t.V);
    float scale = glm::dot(t.U, p);
    if (std::abs(scale) < 1e-12f) return false;
    float inverse = 1 / scale;
    vec3 d = from - t.A;
    u = glm::dot(d, p) * inverse;
    if (u < 0 || u > 1) return false;
    vec3 q = glm::cross(d, t.U);
    v = glm::dot(along, q) * inverse;
    if (v < 0 || u + v > 1) return false;
    distance = glm::dot(t.V, q) * inverse;
    return distance > 1e-5f && distance < reach;
}
}  // namespace

vec3 Rays::Hit::Normal() const {
    return glm::normalize(Face->Normals[0] * (1 - U - V) + Face->Normals[1] * U + Face->Normals[2] * V);
}

Colour Rays::Hit::Tint() const {
    return Face->Tints[0] * (1 - U - V) + Face->Tints[1] * U + Face->Tints[2] * V;
}

void Rays::Add(const Mesh& mesh, const glm::mat4& place, int owner) {
    glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
    for (const auto* list : {&mesh.Solid, &mesh.Glow})
        for (size_t i = 0; i + 2 < list->size(); i += 3) {
            Triangle t;
            vec3 at[3];
            for (size_t k = 0; k < 3; k++) {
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
}

void Rays::Split(int index, int depth) {
    Box box = _boxes[index];
    vec3 low(1e9f), high(-1e9f);
    for (int i = box.First; i < box.First + box.Count; i++) {
        const Triangle& t = _triangles[i];
        for (const vec3& p : {t.A, t.A + t.U, t.A + t.V}) {
            box.Low = glm::min(box.Low, p);
            box.High = glm::max(box.High, p);
        }
        low = glm::min(low, Centre(t));
        high = glm::max(high, Centre(t));
    }
    _boxes[index] = box;
    if (box.Count <= 4 || depth > 40) return;
    vec3 span = high - low;
    int axis = span.x > span.y && span.x > span.z ? 0 : span.y > span.z ? 1 : 2;
    auto first = _triangles.begin() + box.First;
    int half = box.Count / 2;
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
    if (_triangles.empty()) return;
    vec3 inverse = 1.0f / (along + vec3(1e-20f));
    auto enters = [&](const Box& box) {
        vec3 a = (box.Low - from) * inverse, b = (box.High - from) * inverse;
        vec3 near = glm::min(a, b), far = glm::max(a, b);
        float in = std::max({near.x, near.y, near.z, 0.0f}), out = std::min({far.x, far.y, far.z, reach});
        return in <= out ? in : 2e9f;
    };
    int stack[64], top = 0;
    stack[top++] = 0;
    while (top) {
        const Box& box = _boxes[stack[--top]];
        if (enters(box) > 1e9f) continue;
        if (box.Count) {
            for (int i = box.First; i < box.First + box.Count; i++)
                if (visit(_triangles[i])) return;
            continue;
        }
        float left = enters(_boxes[box.First]), right = enters(_boxes[box.First + 1]);
        int near = left <= right ? box.First : box.First + 1, far = left <= right ? box.First + 1 : box.First;
        if (std::max(left, right) < 1e9f) stack[top++] = far;
        if (std::min(left, right) < 1e9f) stack[top++] = near;
    }
}

Rays::Hit Rays::Nearest(vec3 from, vec3 along, float reach) const {
    Hit hit;
    Walk(from, along, reach, [&](const Triangle& t) {
        float distance, u, v;
        if (Meets(t, from, along, reach, distance, u, v)) {
            hit = {&t, distance, u, v};
            reach = distance;
        }
        return false;
    });
    return hit;
}

bool Rays::Blocked(vec3 from, vec3 along, float reach) const {
    bool blocked = false;
    Walk(from, along, reach, [&](const Triangle& t) {
        float distance, u, v;
        if (!t.Glow && glm::dot(glm::cross(t.U, t.V), along) < 0 &&
            Meets(t, from, along, reach, distance, u, v))
            blocked = true;
        return blocked;
    });
    return blocked;
}

bool Rays::Shaded(vec3 from, vec3 light) const {
    bool shaded = false;
    float reach = 20;
    Walk(from, light, reach, [&](const Triangle& t) {
        float distance, u, v;
        shaded = t.Owner > 0 && Meets(t, from, light, reach, distance, u, v);
        return shaded;
    });
    return shaded;
}
