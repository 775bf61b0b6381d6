#pragma once
#include "engine/data/EnumNames.h"
#include "engine/data/OrderedMap.h"
#include "foundation/device/VQPlayerPrefs.h"

#include <charconv>
#include <concepts>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// A named record on this device: pairs of key and value in one text, "uid=7;email=". There is no escaping:
// SetString refuses a text with ";" or "=", and texts in collections must have neither, nor "," or "|".
class SaveObject {
  public:
    explicit SaveObject(std::string key) : _key(std::move(key)) {}
    SaveObject(std::string key, std::string_view text);
    // Without such a record, returns nothing, or an empty record if `loadIfEmpty` is set.
    static std::optional<SaveObject> Load(const std::string& key, bool loadIfEmpty = false);
    void ReadString(std::string_view text);  // ignores pieces that are not "key=value"
    std::string ToString() const;
    bool Save() const;
    void Delete() const;

    bool HasKey(std::string_view key) const { return _properties.Has(key); }
    void RemoveKey(std::string_view key) { _properties.Remove(key); }

    // Returns `fallback` if there is no value, or if it is no number.
    int32_t GetInt(std::string_view key, int32_t fallback = -1) const;
    std::string GetString(std::string_view key) const { return _properties.Get(key); }
    bool GetBool(std::string_view key) const { return GetString(key) == "1"; }
    DateTime GetDateTime(std::string_view key) const;

    void SetInt(std::string_view key, int32_t value) { _properties.Set(key, std::to_string(value)); }
    void SetString(std::string_view key, std::string_view value);
    void SetBool(std::string_view key, bool value) { _properties.Set(key, value ? "1" : "0"); }
    void SetDateTime(std::string_view key, const DateTime& value) {
        _properties.Set(key, std::to_string(value.ToCode()));
    }

    // Stores any collection of whole numbers, texts or named enumeration values.
    template <class Collection>
    void Set(std::string_view key, const Collection& items) {
        std::string text;
        for (const auto& item : items) text += (text.empty() ? "" : ",") + Write(item);
        _properties.Set(key, std::move(text));
    }
    template <class Collection>
    void SetList(std::string_view key, const Collection& items) {
        Set(key, items);
    }
    template <class Map>
    void SetDictionary(std::string_view key, const Map& entries) {
        std::string text;
        for (const auto& [name, value] : entries)
            text += (text.empty() ? "" : ",") + Write(name) + "|" + Write(value);
        _properties.Set(key, std::move(text));
    }

    template <class T>
    std::vector<T> GetList(std::string_view key) const {
        std::vector<T> items;
        for (const std::string& piece : Pieces(key)) items.push_back(Read<T>(piece));
        return items;
    }
    template <class T>
    std::set<T> GetHashSet(std::string_view key) const {
        const std::vector<T> items = GetList<T>(key);
        return {items.begin(), items.end()};
    }
    // The top of the stack is the last item.
    template <class T>
    std::vector<T> GetStack(std::string_view key) const {
        return GetList<T>(key);
    }
    template <class Key, class Value>
    engine::OrderedMap<Key, Value> GetDictionary(std::string_view key) const {
        engine::OrderedMap<Key, Value> entries;
        for (const std::string& piece : Pieces(key)) {
            const size_t bar = piece.find('|');
            if (bar == std::string::npos) continue;
            const std::string rest = piece.substr(bar + 1);
            entries.Set(Read<Key>(piece.substr(0, bar)), Read<Value>(rest.substr(0, rest.find('|'))));
        }
        return entries;
    }

  private:
    std::vector<std::string> Pieces(std::string_view key) const;

    template <class T>
    static std::string Write(const T& item) {
        if constexpr (std::is_enum_v<T>)
            return engine::EnumName(item);
        else if constexpr (std::integral<T>)
            return std::to_string(item);
        else
            return std::string(item);
    }
    template <class T>
    static T Read(const std::string& text) {
        if constexpr (std::integral<T>) {
            T number{};
            std::from_chars(text.data(), text.data() + text.size(), number);
            return number;
        } else {
            return T(text);
        }
    }

    std::string _key;
    engine::OrderedMap<std::string, std::string> _properties{};
};
