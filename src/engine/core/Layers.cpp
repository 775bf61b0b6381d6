/*
 * Translates layer names to numbers and authored text to bit masks. Find and Name share one table,
 * so a name that Name adds is known to every later LayerMask::Parse.
 */
#include "engine/core/Layers.h"

#include "engine/core/Log.h"
#include "engine/core/Numbers.h"

#include <map>

namespace engine {
namespace {

std::map<std::string, int, std::less<>>& Names() {
    static std::map<std::string, int, std::less<>> names{{"Default", 0},
                                                         {"Screen", Layers::Screen},
                                                         {"HeroColliders", 8},
                                                         {"OverBoard", 10},
                                                         {"BoardGUI", 13}};
    return names;
}

}  // namespace

std::optional<int> Layers::Find(std::string_view nameOrNumber) {
    if (const auto found = Names().find(nameOrNumber); found != Names().end()) return found->second;
    const auto number = ParseNumber<int>(nameOrNumber);
    // A name is tried before a number. "31" is the highest number accepted; "32" and "-1" give
    // none.
    return number && *number >= 0 && *number < Count ? number : std::nullopt;
}

void Layers::Name(int layer, std::string name) {
    Check(layer >= 0 && layer < Count, "There is no layer " + std::to_string(layer));
    Names().insert_or_assign(std::move(name), layer);
}

std::optional<LayerMask> LayerMask::Parse(std::string_view text) {
    LayerMask mask{0};
    for (std::string_view word : SplitText(text, ' ')) {
        if (word.empty()) continue;
        if (word == "all") {
            // Words apply from left to right: "all -13" sets every bit and then clears bit 13, but
            // "-13 all" ends with all 32 bits set.
            mask.Bits = ~0u;
            continue;
        }
        const bool without = word.starts_with('-');
        if (without) word.remove_prefix(1);
        const auto layer = Layers::Find(word);
        // One unknown word rejects the whole text.
        if (!layer) return {};
        mask.Set(*layer, !without);
    }
    return mask;
}

void LayerMask::Set(int layer, bool on) {
    // Shifting a 32-bit value by 32 or more, or by a negative number, is undefined, so this check
    // must come first.
    Check(layer >= 0 && layer < Layers::Count, "There is no layer " + std::to_string(layer));
    Bits = on ? Bits | 1u << layer : Bits & ~(1u << layer);
}

}  // namespace engine
