/*
 * Builds a colour ramp from a list of keys or from authored text, and samples it. The constructor
 * sorts the keys by time, and the binary search in At relies on that order.
 */
#include "engine/core/Gradient.h"

#include "engine/core/Numbers.h"

#include <algorithm>

namespace engine {

Gradient::Gradient(std::vector<Key> keys) : _keys(std::move(keys)) {
    // A stable sort keeps keys of equal time in the given order, so two of them make a hard step.
    std::stable_sort(_keys.begin(), _keys.end(), [](const Key& a, const Key& b) { return a.Time < b.Time; });
}

std::optional<Gradient> Gradient::Parse(std::string_view text) {
    std::vector<Key> keys;
    for (const std::string_view part : SplitText(text, ',')) {
        const size_t gap = part.find(' ');
        if (gap == std::string_view::npos) return {};
        const auto time = ParseNumbers(part.substr(0, gap));
        const auto color = Color::Parse(TrimText(part.substr(gap)));
        if (!time || time->size() != 1 || !color) return {};
        keys.push_back({(*time)[0], *color});
    }
    if (keys.empty()) return {};
    return Gradient(std::move(keys));
}

Color Gradient::At(float time) const {
    if (_keys.empty()) return {};
    const auto next = std::upper_bound(_keys.begin(), _keys.end(), time,
                                       [](float t, const Key& key) { return t < key.Time; });
    if (next == _keys.begin()) return _keys.front().Value;
    if (next == _keys.end()) return _keys.back().Value;
    const Key& a = *(next - 1);
    // Here a.Time <= time < next->Time, so the divisor is above 0. Time 0.2 between keys at 0 and
    // 0.8 gives the weight 0.25.
    return Lerp(a.Value, next->Value, (time - a.Time) / (next->Time - a.Time));
}

}  // namespace engine
