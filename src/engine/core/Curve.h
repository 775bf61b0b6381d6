#pragma once
#include <optional>
#include <string_view>
#include <vector>

namespace engine {

// A value over time: smooth between its keys, held before the first and after the last.
class Curve {
  public:
    struct Key {
        float Time = 0;
        float Value = 0;
        float SlopeIn = 0, SlopeOut = 0;  // value per unit of time; 0: flat
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys);
    static Curve Constant(float value) { return Curve({{0, value}}); }
    static Curve Line(float from, float to);  // a straight line for times from 0 to 1
    // Reads "0 0, 0.5 1.2, 1 1": the time and value of each key. A third number is the slope on both sides of
    // the key; with a fourth number, the third is the slope before the key and the fourth the slope after it.
    static std::optional<Curve> Parse(std::string_view text);

    float At(float time) const;  // 0 without keys
    float Length() const { return _keys.empty() ? 0 : _keys.back().Time; }
    bool IsEmpty() const { return _keys.empty(); }
    const std::vector<Key>& Keys() const { return _keys; }

  private:
    std::vector<Key> _keys{};
};

}  // namespace engine
