#pragma once
#include "engine/data/EnumNames.h"

#include <algorithm>
#include <concepts>
#include <memory>
#include <string>
#include <string_view>

// Small operations on tables and lists of any kind.
namespace Util {

template <class Table, class Key, class Value>
void Increase(Table& table, const Key& key, Value value) {
    table[key] += value;
}
// SetIfHigher and SetIfLower also set an absent entry.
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

// Compares lists item by item, and tables key by key, whatever the order of their keys.
template <class Items>
bool EqualContents(const Items& a, const Items& b) {
    if (&a == &b) return true;
    if (a.size() != b.size()) return false;
    if constexpr (requires { a.Find(a.begin()->first); })
        return std::all_of(a.begin(), a.end(), [&](const auto& entry) {
            const auto* other = b.Find(entry.first);
            return other && *other == entry.second;
        });
    else
        return std::equal(a.begin(), a.end(), b.begin());
}
// Two null pointers are equal.
template <class Items>
bool EqualContents(const Items* a, const Items* b) {
    return a && b ? EqualContents(*a, *b) : a == b;
}
template <class Items>
bool Identical(const Items& list, const Items* other) {
    return other && EqualContents(list, *other);
}

// Copies a table and each of its records.
template <class Table>
Table Clone(const Table& table) {
    Table copy = table;
    for (auto& [key, record] : copy)
        if (record) record = std::make_shared<std::decay_t<decltype(*record)>>(*record);
    return copy;
}

template <class Item>
std::string ToText(const Item& item) {
    if constexpr (std::is_enum_v<Item>)
        return engine::EnumName(item);
    else if constexpr (std::integral<Item>)
        return std::to_string(item);
    else if constexpr (requires { item.ToString(); })
        return item.ToString();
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

template <class Items>
std::string Join(std::string_view separator, const Items& items) {
    return Join(items, separator);
}

// A text for logs: "- gold: 5- gems: 2" with the prefix "- ".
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
