/*
 * Turns a few keyed poses into a smooth curve by treating each pose as a flat row of floats. At
 * appends keys, which must come in rising order of time, and Sample finds the pair around a moment
 * and blends them with a cubic whose tangents come from Slope. A segment has two ends, so Sample
 * needs at least two keys.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <vector>

// A sine wave that begins again at each whole number.
inline float Wave(float turns) { return std::sin(turns * 6.2831853f); }

// Poses at times, blended so that a value never overshoots its keys and rests where it turns round.
// The pose must hold nothing but floats.
template <class Pose>
class Keys {
  public:
    static constexpr size_t Count = sizeof(Pose) / sizeof(float);
    using Values = std::array<float, Count>;

    explicit Keys(bool loops = false) : _loops(loops) {}

    Keys& At(float time, const Pose& pose) {
        Values values;
        std::memcpy(values.data(), static_cast<const void*>(&pose), sizeof(Pose));
        _times.push_back(time);
        _values.push_back(values);
        return *this;
    }

    float Length() const { return _times.back(); }

    Pose Sample(float time) const {
        size_t next = 1;
        while (next + 1 < _times.size() && _times[next] < time) next++;
        size_t last = next - 1;
        float span = _times[next] - _times[last];
        // Times outside the keys are held at the first or last pose.
        float t = span > 0 ? std::min(std::max((time - _times[last]) / span, 0.0f), 1.0f) : 1;
        Values result;
        for (size_t i = 0; i < Count; ++i) {
            float a = _values[last][i], b = _values[next][i];
            // Slopes are per second, but the cubic runs over t from 0 to 1, so the span converts
            // them.
            float m = Slope(last, i) * span, n = Slope(next, i) * span;
            float t2 = t * t, t3 = t2 * t;
            result[i] =
                (2 * t3 - 3 * t2 + 1) * a + (t3 - 2 * t2 + t) * m + (3 * t2 - 2 * t3) * b + (t3 - t2) * n;
        }
        Pose pose;
        std::memcpy(static_cast<void*>(&pose), result.data(), sizeof(Pose));
        return pose;
    }

  private:
    float Slope(size_t key, size_t i) const {
        size_t end = _times.size() - 1;
        float before, after;
        if (key > 0 && key < end) {
            before = (_values[key][i] - _values[key - 1][i]) / (_times[key] - _times[key - 1]);
            after = (_values[key + 1][i] - _values[key][i]) / (_times[key + 1] - _times[key]);
        } else if (_loops) {
            // Both ends of a loop share one slope, taken across the seam; the first and last pose
            // must match for it to close.
            before = (_values[end][i] - _values[end - 1][i]) / (_times[end] - _times[end - 1]);
            after = (_values[1][i] - _values[0][i]) / (_times[1] - _times[0]);
        } else {
            return 0;
        }
        // The harmonic mean leans towards the gentler slope: 1 and 3 give 1.5. Opposite or flat
        // slopes give 0 before the division is reached.
        return before * after <= 0 ? 0 : 2 * before * after / (before + after);
    }

    bool _loops = false;
    std::vector<float> _times;
    std::vector<Values> _values;
};
