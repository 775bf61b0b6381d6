#pragma once
#include "engine/core/Log.h"
#include "engine/data/EnumNames.h"

// Reads a value that the server gives by name, in any letter case, or by number. An empty text gives the
// fallback; so does an unknown name, which is logged.
template <class Enum>
Enum NamedValue(std::string_view text, Enum fallback) {
    constexpr Enum unknown = Enum(-1);
    const Enum value = text.empty() ? fallback : engine::EnumFromText(text, unknown);
    if (value != unknown) return value;
    engine::LogWarning("\"" + std::string(text) + "\" means nothing here; it is taken as " +
                       engine::EnumName(fallback));
    return fallback;
}
