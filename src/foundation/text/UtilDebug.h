#pragma once
#include "engine/core/Log.h"
#include "foundation/collections/UtilCollections.h"

#include <string>
#include <string_view>

// Lists and tables for the log.
namespace UtilDebug {

inline void DebugLog(std::string_view text) { engine::LogInfo(text); }
// Does nothing: no debug files on a player's device.
inline void WriteToFile(std::string_view, std::string_view) {}

// A list gives "1,2,3". A table gives a line for each entry: 'gold': 5
template <class Items>
std::string ToDebug(const Items& items) {
    if constexpr (requires { items.begin()->first; }) {
        std::string text;
        for (const auto& [key, value] : items)
            text += (text.empty() ? "'" : "\n'") + Util::ToText(key) + "': " + Util::ToText(value);
        return text;
    } else {
        return Util::Join(items, ",");
    }
}

}  // namespace UtilDebug
