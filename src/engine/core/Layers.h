#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Each object lies on one of 32 layers. A camera shows some of the layers; a ray can be limited to one.
namespace Layers {

constexpr int Count = 32;
constexpr int Screen = 5;  // the main canvas, and objects that are drawn with it

// Finds a layer by its name or number; none if there is no such layer.
std::optional<int> Find(std::string_view nameOrNumber);
void Name(int layer, std::string name);

}  // namespace Layers

// Some of the layers. Written "all", "0 HeroColliders 13", or with exceptions: "all -13".
struct LayerMask {
    uint32_t Bits = ~(1u << Layers::Screen);

    static std::optional<LayerMask> Parse(std::string_view text);
    bool Has(int layer) const { return layer >= 0 && layer < Layers::Count && (Bits >> layer & 1u) != 0; }
    void Set(int layer, bool on);
    friend bool operator==(const LayerMask&, const LayerMask&) = default;
};

}  // namespace engine
