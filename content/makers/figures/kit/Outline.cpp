/*
 * Works on flat closed loops, in which the last point joins the first. Anticlockwise settles the
 * direction that the other two rely on: DrawnIn takes the left of each edge as the inside, and
 * Triangles takes a left turn as a corner that sticks out. Triangles returns places in the loop it
 * got, so its result also fits other points kept in the same order.
 */
#include "figures/kit/Outline.h"

#include <algorithm>

using glm::vec2;

namespace {
float Cross(vec2 a, vec2 b) { return a.x * b.y - a.y * b.x; }

bool Inside(vec2 p, vec2 a, vec2 b, vec2 c) {
    return Cross(b - a, p - a) >= 0 && Cross(c - b, p - b) >= 0 && Cross(a - c, p - c) >= 0;
}
}  // namespace

std::vector<vec2> Anticlockwise(std::vector<vec2> loop) {
    // Twice the signed area: the unit square gives 2 anticlockwise and -2 clockwise.
    float area = 0;
    for (size_t i = 0; i < loop.size(); ++i) area += Cross(loop[i], loop[(i + 1) % loop.size()]);
    if (area < 0) std::reverse(loop.begin(), loop.end());
    return loop;
}

std::vector<vec2> DrawnIn(const std::vector<vec2>& loop, float by) {
    std::vector<vec2> inner;
    size_t n = loop.size();
    for (size_t i = 0; i < n; ++i) {
        vec2 before = glm::normalize(loop[i] - loop[(i + n - 1) % n]);
        vec2 after = glm::normalize(loop[(i + 1) % n] - loop[i]);
        vec2 in(-(before.y + after.y), before.x + after.x);
        // At a right angle this is 1.41, so the corner moves 1.41 times `by` and both edges move
        // by exactly `by`. The floor avoids a division by zero where the loop doubles back.
        float length = std::max(glm::length(in), 0.3f);
        // A sharp corner moves further in, within reason, so that the edge keeps its width.
        inner.push_back(loop[i] + in / length * by * std::min(2 / length, 2.2f));
    }
    return inner;
}

std::vector<std::array<int, 3>> Triangles(const std::vector<vec2>& loop) {
    std::vector<int> rest;
    for (size_t i = 0; i < loop.size(); ++i) rest.push_back(int(i));
    std::vector<std::array<int, 3>> result;
    while (rest.size() > 3) {
        size_t n = rest.size(), ear = n;
        for (size_t i = 0; i < n && ear == n; ++i) {
            int a = rest[(i + n - 1) % n], b = rest[i], c = rest[(i + 1) % n];
            bool good = Cross(loop[b] - loop[a], loop[c] - loop[b]) > 0;
            for (int other : rest)
                if (good && other != a && other != b && other != c)
                    good = !Inside(loop[other], loop[a], loop[b], loop[c]);
            if (good) ear = i;
        }
        // Without a good ear, corner 0 goes anyway, so that the loop shrinks and ends.
        if (ear == n) ear = 0;
        result.push_back({rest[(ear + n - 1) % n], rest[ear], rest[(ear + 1) % n]});
        rest.erase(rest.begin() + long(ear));
    }
    result.push_back({rest[0], rest[1], rest[2]});
    return result;
}
