/*
 * Evaluates a curve made of cubic Hermite pieces between keys. The constructor sorts the keys by
 * time, which the binary search in At relies on. Outside the keys the nearest end value holds, and
 * a curve without keys is 0.
 */
#include "engine/core/Curve.h"

#include "engine/core/Numbers.h"

#include <algorithm>

namespace engine {

Curve::Curve(std::vector<Key> keys) : _keys(std::move(keys)) {
    // Stable, so keys of equal time keep their given order and form a jump: at that time, At
    // returns the last one's value.
    std::stable_sort(_keys.begin(), _keys.end(), [](const Key& a, const Key& b) { return a.Time < b.Time; });
}

Curve Curve::Line(float from, float to) {
    return Curve({{0, from, to - from, to - from}, {1, to, to - from, to - from}});
}

std::optional<Curve> Curve::Parse(std::string_view text) {
    std::vector<Key> keys;
    for (const std::string_view part : SplitText(text, ',')) {
        const auto numbers = ParseNumbers(part);
        if (!numbers || numbers->size() < 2 || numbers->size() > 4) return {};
        // A missing slope in is 0, and a missing slope out equals the slope in.
        const float in = numbers->size() > 2 ? (*numbers)[2] : 0;
        keys.push_back({(*numbers)[0], (*numbers)[1], in, numbers->size() > 3 ? (*numbers)[3] : in});
    }
    if (keys.empty()) return {};
    return Curve(std::move(keys));
}

float Curve::At(float time) const {
    if (_keys.empty()) return 0;
    const auto next = std::upper_bound(_keys.begin(), _keys.end(), time,
                                       [](float t, const Key& key) { return t < key.Time; });
    if (next == _keys.begin()) return _keys.front().Value;
    if (next == _keys.end()) return _keys.back().Value;
    const Key& a = *(next - 1);
    const Key& b = *next;
    // Never 0, since a.Time <= time < b.Time.
    const float span = b.Time - a.Time;
    const float t = (time - a.Time) / span;
    // Slopes are per unit of time, so they are multiplied by the span to fit t. Flat keys (0, 0)
    // and (2, 10) at time 0.5 give t = 0.25, a weight of 0.15625 for b, and 1.5625.
    const float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * span * a.SlopeOut +
           (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * span * b.SlopeIn;
}

}  // namespace engine
