#include "common/Plane.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

namespace art {

namespace {

constexpr float Far = 1e12f;

// Blurs one row or column, whose values are `step` apart in memory: each becomes the mean of the values up to
// `radius` places away.
void BoxBlurLine(const float* from, float* to, int count, int step, int radius) {
    const auto at = [&](int i) { return from[size_t(std::clamp(i, 0, count - 1)) * size_t(step)]; };
    double sum = 0;
    for (int i = -radius; i <= radius; ++i) sum += at(i);
    const double scale = 1.0 / (2 * radius + 1);
    for (int i = 0; i < count; ++i) {
        to[size_t(i) * size_t(step)] = float(sum * scale);
        sum += at(i + radius + 1) - at(i - radius);
    }
}

// Each value of a row or column becomes the least `value + distance * distance` that any of its places gives:
// the lower envelope of parabolas.
void DistanceLine(float* values, int count, int step, std::vector<float>& copy, std::vector<int>& roots,
                  std::vector<float>& borders) {
    for (int i = 0; i < count; ++i) copy[size_t(i)] = values[size_t(i) * size_t(step)];
    int last = 0;
    roots[0] = 0;
    borders[0] = -Far;
    borders[1] = Far;
    const auto meeting = [&](int a, int b) {
        const float rise = copy[size_t(a)] + float(a) * float(a) - copy[size_t(b)] - float(b) * float(b);
        return rise / float(2 * (a - b));
    };
    for (int i = 1; i < count; ++i) {
        float border = meeting(i, roots[size_t(last)]);
        while (last > 0 && border <= borders[size_t(last)]) border = meeting(i, roots[size_t(--last)]);
        ++last;
        roots[size_t(last)] = i;
        borders[size_t(last)] = border;
        borders[size_t(last) + 1] = Far;
    }
    last = 0;
    for (int i = 0; i < count; ++i) {
        while (borders[size_t(last) + 1] < float(i)) ++last;
        const float away = float(i - roots[size_t(last)]);
        values[size_t(i) * size_t(step)] = away * away + copy[size_t(roots[size_t(last)])];
    }
}

// The distance from each pixel to the nearest one inside the mask, or outside of it.
Plane DistanceTo(const Plane& mask, bool inside) {
    Plane result(mask.Width, mask.Height);
    for (size_t i = 0; i < mask.Values.size(); ++i) {
        // A pixel covered by less than half is up to half a pixel away, which keeps slanted edges smooth.
        const float cover = inside ? mask.Values[i] : 1 - mask.Values[i];
        const float away = std::max(0.0f, 0.5f - cover);
        result.Values[i] = cover > 0.01f ? away * away : Far;
    }
    const auto longest = size_t(std::max(mask.Width, mask.Height));
    std::vector<float> copy(longest), borders(longest + 1);
    std::vector<int> roots(longest);
    for (int x = 0; x < mask.Width; ++x)
        DistanceLine(&result.Values[size_t(x)], mask.Height, mask.Width, copy, roots, borders);
    for (int y = 0; y < mask.Height; ++y) DistanceLine(&result.At(0, y), mask.Width, 1, copy, roots, borders);
    for (float& value : result.Values) value = std::sqrt(value);
    return result;
}

}  // namespace

float Plane::Sample(glm::vec2 at) const {
    const float px = std::clamp(at.x, 0.0f, float(Width - 1)), py = std::clamp(at.y, 0.0f, float(Height - 1));
    const int x = std::min(int(px), Width - 2), y = std::min(int(py), Height - 2);
    const float u = px - float(x), v = py - float(y);
    return glm::mix(glm::mix(At(x, y), At(x + 1, y), u), glm::mix(At(x, y + 1), At(x + 1, y + 1), u), v);
}

glm::vec2 Plane::Slope(int x, int y) const {
    const int left = std::max(x - 1, 0), right = std::min(x + 1, Width - 1);
    const int top = std::max(y - 1, 0), bottom = std::min(y + 1, Height - 1);
    return {(At(right, y) - At(left, y)) / 2, (At(x, bottom) - At(x, top)) / 2};
}

Plane Blurred(const Plane& plane, float radius) {
    // Three running means come close to a bell curve; their widths are chosen so that it has this radius.
    Plane from = plane, to(plane.Width, plane.Height);
    const float ideal = std::sqrt(4 * radius * radius + 1);
    const int narrow = std::max(0, (int(ideal) - 1) / 2);
    const float left = 12 * radius * radius - 3 * std::pow(float(2 * narrow + 1), 2.0f) + 3;
    const int narrowPasses = std::clamp(3 - int(std::lround(left / float(8 * narrow + 8))), 0, 3);
    for (int pass = 0; pass < 3; ++pass) {
        const int width = pass < narrowPasses ? narrow : narrow + 1;
        if (width == 0) continue;
        for (int y = 0; y < plane.Height; ++y)
            BoxBlurLine(&from.At(0, y), &to.At(0, y), plane.Width, 1, width);
        for (int x = 0; x < plane.Width; ++x)
            BoxBlurLine(&to.At(x, 0), &from.At(x, 0), plane.Height, plane.Width, width);
    }
    return from;
}

Plane Distance(const Plane& mask) {
    Plane outside = DistanceTo(mask, true);
    const Plane inside = DistanceTo(mask, false);
    for (size_t i = 0; i < outside.Values.size(); ++i)
        outside.Values[i] = inside.Values[i] - outside.Values[i];
    return outside;
}

Plane Closed(const Plane& mask, float width) {
    const auto grown = [](const Plane& from, float by) {
        Plane result = Distance(from);
        for (float& value : result.Values) value = std::clamp(value + by + 0.5f, 0.0f, 1.0f);
        return result;
    };
    Plane result = grown(grown(mask, width / 2), -width / 2);
    // The filling also spans the space between two parts that stick out, so its outer edge is cut back.
    const Plane border = Distance(result);
    for (size_t i = 0; i < result.Values.size(); ++i)
        result.Values[i] =
            std::max(mask.Values[i],
                     result.Values[i] * glm::smoothstep(0.03f * width, 0.2f * width, border.Values[i]));
    // Where gaps meet, pockets stay open that are wider than each gap: the small ones are filled, too.
    Plane pockets = Filled(result);
    for (size_t i = 0; i < pockets.Values.size(); ++i) pockets.Values[i] -= result.Values[i];
    const std::vector<int> parts = Parts(pockets);
    std::vector<float> sizes;
    for (const int part : parts)
        if (part >= 0) {
            if (size_t(part) >= sizes.size()) sizes.resize(size_t(part) + 1);
            ++sizes[size_t(part)];
        }
    for (size_t i = 0; i < parts.size(); ++i)
        if (parts[i] >= 0 && sizes[size_t(parts[i])] < width * width * 4)
            result.Values[i] += pockets.Values[i];
    return result;
}

Plane Filled(const Plane& mask) {
    // Flood the outside from the border; what stays dry is inside.
    Plane result(mask.Width, mask.Height, 1);
    std::vector<std::pair<int, int>> open;
    const auto visit = [&](int x, int y) {
        if (x < 0 || y < 0 || x >= mask.Width || y >= mask.Height || result.At(x, y) < 1) return;
        result.At(x, y) = mask.At(x, y) < 0.99f ? mask.At(x, y) : 0.999f;
        if (mask.At(x, y) < 0.5f) open.emplace_back(x, y);
    };
    for (int x = 0; x < mask.Width; ++x) visit(x, 0), visit(x, mask.Height - 1);
    for (int y = 0; y < mask.Height; ++y) visit(0, y), visit(mask.Width - 1, y);
    while (!open.empty()) {
        const auto [x, y] = open.back();
        open.pop_back();
        visit(x - 1, y), visit(x + 1, y), visit(x, y - 1), visit(x, y + 1);
    }
    return result;
}

std::vector<int> Parts(const Plane& mask) {
    std::vector<int> part(mask.Values.size(), -1);
    std::vector<int> sizes;
    std::vector<size_t> open;
    const auto width = size_t(mask.Width);
    const auto visit = [&](size_t at) {
        if (part[at] >= 0 || mask.Values[at] < 0.4f) return;
        part[at] = int(sizes.size()) - 1;
        ++sizes.back();
        open.push_back(at);
    };
    for (size_t start = 0; start < part.size(); ++start) {
        if (part[start] >= 0 || mask.Values[start] < 0.4f) continue;
        sizes.push_back(0);
        for (visit(start); !open.empty();) {
            const size_t at = open.back(), x = at % width;
            open.pop_back();
            if (x > 0) visit(at - 1);
            if (x + 1 < width) visit(at + 1);
            if (at >= width) visit(at - width);
            if (at + width < part.size()) visit(at + width);
        }
    }
    std::vector<int> order(sizes.size()), rank(sizes.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](int a, int b) { return sizes[size_t(a)] > sizes[size_t(b)]; });
    for (size_t i = 0; i < order.size(); ++i) rank[size_t(order[i])] = int(i);
    for (int& one : part)
        if (one >= 0) one = rank[size_t(one)];
    // A pixel that the mask covers by less than 0.4, but not by 0, belongs to the part beside it.
    const std::vector<int> sharp = part;
    for (size_t at = width + 1; at + width + 1 < part.size(); ++at)
        if (sharp[at] < 0 && mask.Values[at] > 0)
            part[at] = std::max(std::max(sharp[at - 1], sharp[at + 1]),
                                std::max(sharp[at - width], sharp[at + width]));
    return part;
}

}  // namespace art
