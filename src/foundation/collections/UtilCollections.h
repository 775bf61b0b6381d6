#pragma once
#include "engine/data/EnumNames.h"

#include <concepts>
#include <string>
#include <string_view>

// Small operations on tables and lists of any kind.
namespace Util {

template <class Table, class Key, class Value>
void Increase(Table& table, const Key& key, Value value) {
    table[key] += value;
}
// An absent entry is set to any value.
template <class Table, class Key, class Value>
void SetIfHigher(Table& table, const Key& key, Value value) {
    const auto* kept = table.Find(key);
    if (!kept || value >= *kept) table.Set(key, value);
}
template <class Table, class Key, class Value>
void SetIfLower(Table& table, const Key& key, Value value) {
    const auto* kept = table.Find(key);
    if (!kept || *kept >= value) table.Set(key, value);
}

template <class Item>
std::string ToText(const Item& item) {
    if constexpr (std::is_enum_v<Item>)
        return engine::EnumName(item);
    else if constexpr (std::integral<Item>)
        return std::to_string(item);
    else
        return std::string(item);
}

template <class Items>
std::string Join(const Items& items, std::string_view separator) {
    std::string text;
    bool isFirst = true;
    for (const auto& item : items) {
        if (!std::exchange(isFirst, false)) text += separator;
        text += ToText(item);
    }
    return text;
}

// For logs: "- gold: 5- gems: 2" with the prefix "- ".
template <class Table>
std::string Print(const Table& table, std::string_view prefix) {
    std::string text;
    for (const auto& [key, value] : table) {
        text += prefix;
        text += ToText(key) + ": " + ToText(value);
    }
    return text;
}

}  // namespace Util
