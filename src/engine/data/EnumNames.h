#pragma once
#include "engine/core/Numbers.h"
#include "engine/data/Unicode.h"

#include <fmt/format.h>

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

// Gives the values of an enumeration their names. List them in ascending order:
//   enum class HeroClass { None, Archer, Fighter };
//   ENUM_NAMES(HeroClass, None, Archer, Fighter)
// Write it in the namespace that holds the enumeration, or that holds the class around it.
#define ENUM_NAMES(Enum, ...)                                                          \
    constexpr auto EnumListOf(Enum) {                                                  \
        using enum Enum;                                                               \
        return engine::MakeEnumList(std::to_array<Enum>({__VA_ARGS__}), #__VA_ARGS__); \
    }

namespace engine {

template <class Enum, size_t Count>
struct EnumList {
    std::array<Enum, Count> Values{};
    std::array<std::string_view, Count> Names{};
};

template <class Enum, size_t Count>
consteval EnumList<Enum, Count> MakeEnumList(std::array<Enum, Count> values, std::string_view names) {
    EnumList<Enum, Count> list{values, {}};
    for (size_t i = 0; i < Count; ++i) {
        if (i > 0 && values[i - 1] >= values[i]) throw "the values of an enumeration are listed ascending";
        const size_t comma = names.find(',');
        list.Names[i] = names.substr(0, comma);
        names.remove_prefix(comma == std::string_view::npos ? names.size() : comma + 2);
    }
    return list;
}

template <class Enum>
concept NamedEnum = std::is_enum_v<Enum> && requires(Enum value) { EnumListOf(value); };

template <NamedEnum Enum>
inline constexpr auto ListedEnum = EnumListOf(Enum{});

// All values, ascending.
template <NamedEnum Enum>
constexpr std::span<const Enum> EnumValues() {
    return ListedEnum<Enum>.Values;
}

// The name of the value, or its number if it has no name.
template <NamedEnum Enum>
std::string EnumName(Enum value) {
    const auto& list = ListedEnum<Enum>;
    for (size_t i = 0; i < list.Values.size(); ++i)
        if (list.Values[i] == value) return std::string(list.Names[i]);
    return std::to_string(static_cast<long long>(value));
}

// The value of exactly this name.
template <NamedEnum Enum>
Enum EnumFromName(std::string_view name, Enum fallback) {
    const auto& list = ListedEnum<Enum>;
    for (size_t i = 0; i < list.Values.size(); ++i)
        if (list.Names[i] == name) return list.Values[i];
    return fallback;
}

// The value of a name in any letter case, or of a decimal number.
template <NamedEnum Enum>
Enum EnumFromText(std::string_view text, Enum fallback) {
    const auto number = ParseNumber<long long>(text);
    const auto& list = ListedEnum<Enum>;
    for (size_t i = 0; i < list.Values.size(); ++i)
        if (number ? static_cast<long long>(list.Values[i]) == *number : IsSameWord(list.Names[i], text))
            return list.Values[i];
    return fallback;
}

}  // namespace engine

// fmt::format writes a value as EnumName() gives it.
template <engine::NamedEnum Enum>
struct fmt::formatter<Enum, char> : fmt::formatter<std::string_view> {
    auto format(Enum value, fmt::format_context& context) const {
        return fmt::formatter<std::string_view>::format(engine::EnumName(value), context);
    }
};
