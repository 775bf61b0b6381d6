/*
 * Converts records to JSON and back: for each listed member, `ReadFields` and `WriteFields` pick
 * the `Kind` of its type, which in turn calls `Read` or `Write` for what it contains. Keys outside
 * the list are gathered in the record's `Newer` and merged back on writing, so they survive a
 * round trip. Defaults are omitted on writing, so a record has to be read into a freshly
 * constructed one, where numbers without a key keep their initial values.
 */
#pragma once
#include "base/Json.h"
#include "state/NewerKeys.h"

#include <concepts>
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

// Reads and writes records as JSON. Each kind of record lists its members with their keys once, in the source
// that uses the list:
//     template <>
//     constexpr auto Stored::Fields<GoldAside> = std::tuple(Field{"gold", &GoldAside::Gold}, ...);
// ReadFields and WriteFields use this list. A member that still has its default value is left out.
namespace Stored {

template <class Record, class Value>
struct Field {
    std::string_view Key;
    Value Record::*Member;
};
// Takes the key as a literal and gets both template arguments from the member pointer, so that
// lists can use plain `Field{...}`.
template <class Record, class Value>
Field(const char*, Value Record::*) -> Field<Record, Value>;

// The empty list stands for a record without a specialization; `ReadFields` does not compile with
// it.
template <class Record>
constexpr std::tuple<> Fields{};

template <class Record>
void ReadFields(Record& record, const Json& kept);
template <class Record>
Json WriteFields(const Record& record);

// Records that have a list of Fields are stored by that list.
template <class Value>
struct Kind {
    static void Read(Value& value, const Json& kept) { ReadFields(value, kept); }
    static Json Write(const Value& value) { return WriteFields(value); }
};

template <class Value>
void Read(Value& value, const Json& kept) {
    Kind<Value>::Read(value, kept);
}
template <class Value>
Json Write(const Value& value) {
    return Kind<Value>::Write(value);
}

// Records with a function Save, which also have a constructor that reads them.
template <class Value>
requires requires(const Value& value) { value.Save(); }
struct Kind<Value> {
    static void Read(Value& value, const Json& kept) { value = Value(kept); }
    static Json Write(const Value& value) { return value.Save(); }
};

template <std::integral Value>
struct Kind<Value> {
    // The present value is the fallback for a missing number, which keeps a default such as -1
    // that was left out on writing.
    static void Read(Value& value, const Json& kept) { value = static_cast<Value>(kept.Int(value)); }
    static Json Write(Value value) { return static_cast<std::int64_t>(value); }
    static bool IsFirst(Value value, Value first) { return value == first; }
};

template <>
struct Kind<std::string> {
    static void Read(std::string& text, const Json& kept) { text = kept.Text(); }
    static Json Write(const std::string& text) { return text; }
    static bool IsFirst(const std::string& text, const std::string& first) { return text == first; }
};

template <>
struct Kind<Json> {
    static void Read(Json& document, const Json& kept) { document = kept; }
    static Json Write(const Json& document) { return document; }
    // Only null is left out; an empty list or object is written.
    static bool IsFirst(const Json& document, const Json&) { return document.IsNull(); }
};

template <class Value>
struct Kind<std::optional<Value>> {
    static void Read(std::optional<Value>& value, const Json& kept) {
        value.reset();
        // The full name `Stored::Read` is needed, since a plain `Read` would find this struct's
        // own function.
        if (!kept.IsNull()) Stored::Read(value.emplace(), kept);
    }
    static Json Write(const std::optional<Value>& value) { return value ? Stored::Write(*value) : Json(); }
    // What counts is whether there is a value, not which: an optional 0 is written as 0 and comes
    // back as 0.
    static bool IsFirst(const std::optional<Value>& value, const std::optional<Value>&) { return !value; }
};

template <class Value>
struct Kind<std::vector<Value>> {
    static void Read(std::vector<Value>& values, const Json& kept) {
        values.clear();
        for (const Json& item : kept.AsItems()) Stored::Read(values.emplace_back(), item);
    }
    static Json Write(const std::vector<Value>& values) {
        Json::Items items;
        // Items are written even if they equal a default, so {0, 5} keeps both entries and their
        // order.
        for (const Value& value : values) items.push_back(Stored::Write(value));
        return items;
    }
    static bool IsFirst(const std::vector<Value>& values, const std::vector<Value>&) {
        return values.empty();
    }
};

// Numbers and texts as keys of objects.
template <class Key>
Key ReadKey(const std::string& key) {
    // Keys that are not strings must be whole numbers in the range of int, as `stoi` throws for a
    // text such as "x".
    if constexpr (std::same_as<Key, std::string>)
        return key;
    else
        return std::stoi(key);
}
inline std::string WriteKey(const std::string& key) { return key; }
inline std::string WriteKey(int key) { return std::to_string(key); }

// A set is stored as an object whose keys are the members of the set.
template <class Key>
struct Kind<std::set<Key>> {
    static void Read(std::set<Key>& marks, const Json& kept) {
        marks.clear();
        // A member that is null counts as absent: {"3": 1, "7": null} gives a set with 3 alone.
        for (const auto& [mark, isSet] : kept.AsMembers())
            if (!isSet.IsNull()) marks.insert(ReadKey<Key>(mark));
    }
    static Json Write(const std::set<Key>& marks) {
        Json kept = Json::Object();
        for (const Key& mark : marks) kept[WriteKey(mark)] = 1;
        return kept;
    }
    static bool IsFirst(const std::set<Key>& marks, const std::set<Key>&) { return marks.empty(); }
};

template <class Key, class Value>
struct Kind<std::map<Key, Value>> {
    static void Read(std::map<Key, Value>& values, const Json& kept) {
        values.clear();
        for (const auto& [key, value] : kept.AsMembers()) Stored::Read(values[ReadKey<Key>(key)], value);
    }
    static Json Write(const std::map<Key, Value>& values) {
        Json kept = Json::Object();
        for (const auto& [key, value] : values) kept[WriteKey(key)] = Stored::Write(value);
        return kept;
    }
    static bool IsFirst(const std::map<Key, Value>& values, const std::map<Key, Value>&) {
        return values.empty();
    }
};

template <class Record>
void ReadFields(Record& record, const Json& kept) {
    static_assert(std::tuple_size_v<decltype(Fields<Record>)> > 0,
                  "without a list the record would lose its data");
    const auto read = [&](const auto&... field) {
        (Read(record.*field.Member, kept[field.Key]), ...);
        // Keeps the keys that no field has. From {"gold": 5, "x": 1}, a record that lists only
        // "gold" takes the 5 and puts "x" into `Newer`.
        for (const auto& [key, value] : kept.AsMembers())
            if (((key != field.Key) && ...)) record.Newer.Members[key] = value;
    };
    std::apply(read, Fields<Record>);
}

template <class Record>
Json WriteFields(const Record& record) {
    // The default values to compare with, built once for each type of record.
    static const Record First{};
    Json kept = Json::Object();
    const auto write = [&](const auto& field) {
        using Value = std::remove_cvref_t<decltype(record.*field.Member)>;
        const Value& value = record.*field.Member;
        // Kinds without `IsFirst` belong to records. These are written first, and an empty object
        // means that all within has its default, so the key is left out.
        if constexpr (requires { Kind<Value>::IsFirst(value, value); }) {
            if (!Kind<Value>::IsFirst(value, First.*field.Member)) kept[field.Key] = Write(value);
        } else if (Json written = Write(value); written.Size() > 0) {
            kept[field.Key] = std::move(written);
        }
    };
    std::apply([&](const auto&... field) { (write(field), ...); }, Fields<Record>);
    // Cannot replace a listed member, because `ReadFields` puts only unlisted keys there.
    kept.Merge(record.Newer.Members);
    return kept;
}

}  // namespace Stored
