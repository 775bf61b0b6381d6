#pragma once
#include "engine/core/Log.h"
#include "engine/data/EnumNames.h"

// What the server names in any letter case, or by its number. A name that means nothing is logged and gives
// the fallback, as an absent one does.
template <class Enum>
Enum NamedValue(std::string_view text, Enum fallback) {
    constexpr Enum unknown = Enum(-1);
    const Enum value = text.empty() ? fallback : engine::EnumFromText(text, unknown);
    if (value != unknown) return value;
    engine::LogWarning("\"" + std::string(text) + "\" means nothing here; it is taken as " +
                       engine::EnumName(fallback));
    return fallback;
}
