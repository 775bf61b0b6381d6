#pragma once
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/JsonRange.h"
#include "engine/data/OrderedMap.h"

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// Options for reading the server's data, by name: "remove" drops the records that the server no longer lists.
// Some records have options of their own.
using JSONOptions = std::set<std::string, std::less<>>;

// A record that reads its fields from the server's data.
struct IJSONSerializable {
    virtual ~IJSONSerializable() = default;
    virtual void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) = 0;
};
// A record whose id is its key in the server's list.
struct IJSONSerializableInt {
    virtual ~IJSONSerializableInt() = default;
    virtual void SetID(int32_t id) = 0;
};
struct IJSONSerializableString {
    virtual ~IJSONSerializableString() = default;
    virtual void SetID(const std::string& id) = 0;
};

// Tables and lists of records, which share their records with the screens. A table keeps the order in which
// the server first listed its records.
template <class T>
using RecordTable = engine::OrderedMap<int32_t, std::shared_ptr<T>>;
template <class T>
using TextRecordTable = engine::OrderedMap<std::string, std::shared_ptr<T>>;
template <class T>
using RecordList = std::vector<std::shared_ptr<T>>;

// The form in which the server sends the records of a type, unless JSONTraits is specialised for the type,
// which is done beside its class.
struct PlainTraits {
    static constexpr bool ShortID = false;  // true: a compact text that begins with the id; false: has "ID"
    static constexpr const char* FieldForNew = "";  // for ids that are texts: a new record needs this field
};
struct ShortIDTraits : PlainTraits {
    static constexpr bool ShortID = true;
};
template <class T>
struct JSONTraits : PlainTraits {};

// These three functions read a field of a compact text such as "12|orc|3". The first field is the id. Reading
// the last field fails.
int32_t GetID(const engine::Json& node);
std::string GetStringID(const engine::Json& node);
std::string GetPartString(const engine::Json& node, int part);

// Creates and updates records from the server's lists. An element that can't be read is logged, and the
// others are read. An absent list changes nothing.
class JSONSerializable {
  public:
    // Reads a list in the server's order. A record that can't be read keeps its place, since the server and
    // the client name records by their index.
    template <class T>
    static RecordList<T> ListFromJSON(const engine::Json& node, const JSONOptions& options = {}) {
        RecordList<T> list;
        const auto add = [&](const engine::Json& element) {
            list.push_back(std::make_shared<T>());
            Fill(*list.back(), element, options);
        };
        if (!node.IsPresent()) return list;
        if (node.IsArray())
            for (const engine::Json& element : node.Elements()) add(element);
        else
            add(node);
        return list;
    }

    template <class T>
    static RecordList<T> UpdateFromJSON(RecordTable<T>& table, const engine::Json& node,
                                        const JSONOptions& options = {}) {
        RecordList<T> updated;
        if (!node.IsPresent()) return updated;
        NeedsArray(node);
        std::set<int32_t> stale = KeysToRemove(table, options);
        for (const engine::Json& element : node.Elements()) {
            int32_t id = 0;
            if (!engine::Guard("a record's id", [&] { id = IdOf<T>(element); })) continue;
            Update(table, id, element, options, updated);
            stale.erase(id);
        }
        for (const int32_t id : stale) table.Remove(id);
        return updated;
    }

    // Updates records from an object whose keys are their ids.
    template <class T>
    static RecordList<T> UpdateFromJSONKeys(RecordTable<T>& table, const engine::Json& node,
                                            const JSONOptions& options = {}) {
        RecordList<T> updated;
        if (!node.IsObject()) {
            if (node.IsPresent()) engine::LogError("Records keyed by their id are no object");
            return updated;
        }
        std::set<int32_t> stale = KeysToRemove(table, options);
        for (const auto& [key, value] : node.Members()) {
            int32_t id = 0;
            if (!engine::Guard("a record's id", [&, text = key] { id = StrictInt(text); })) continue;
            if (!table.Has(id)) {
                table.Set(id, std::make_shared<T>());
                table[id]->SetID(id);
            }
            Update(table, id, value, options, updated);
            stale.erase(id);
        }
        for (const int32_t id : stale) table.Remove(id);
        return updated;
    }

    // Updates records that have a text as their id. None are removed.
    template <class T>
    static RecordList<T> UpdateFromJSON_String(TextRecordTable<T>& table, const engine::Json& node,
                                               const JSONOptions& options = {}) {
        RecordList<T> updated;
        if (!node.IsPresent()) return updated;
        NeedsArray(node);
        for (const engine::Json& element : node.Elements()) {
            std::string id;
            const bool hasId = engine::Guard("a record's id", [&] {
                id = JSONTraits<T>::ShortID ? GetStringID(element) : element["ID"].TextOr("");
                engine::Check(!id.empty(), "A record has no id: " + element.ToCompact());
            });
            const std::string_view needed = JSONTraits<T>::FieldForNew;
            if (!hasId || (!table.Has(id) && !needed.empty() && !element.Has(needed))) continue;
            Update(table, id, element, options, updated);
        }
        return updated;
    }

    // Updates one record, or each record of a list up to the first null. Nothing is removed.
    template <class T>
    static RecordList<T> UpdateSingleFromJSON(RecordTable<T>& table, const engine::Json& node) {
        RecordList<T> updated;
        const auto update = [&](const engine::Json& element) {
            int32_t id = 0;
            if (engine::Guard("a record's id", [&] { id = IdOf<T>(element); }))
                Update(table, id, element, {}, updated);
        };
        if (!node.IsPresent()) return updated;
        if (!node.IsArray()) {
            update(node);
            return updated;
        }
        for (const engine::Json& element : node.Elements()) {
            if (!element.IsPresent()) break;
            update(element);
        }
        return updated;
    }

    static std::vector<std::string> SimpleListFromJSON_String(const engine::Json& node);
    static std::vector<bool> SimpleListFromJSON_Bool(const engine::Json& node);
    static std::vector<int32_t> SimpleListFromJSON_Int(const engine::Json& node);

  private:
    static int32_t StrictInt(std::string_view text);
    static void NeedsArray(const engine::Json& node);

    template <class T>
    static int32_t IdOf(const engine::Json& element) {
        return JSONTraits<T>::ShortID ? GetID(element) : element["ID"].Int();
    }
    template <class T>
    static void Fill(T& record, const engine::Json& element, const JSONOptions& options) {
        engine::Guard("a record", [&] { record.UpdateFromJSON(element, options); });
    }
    template <class Table, class Key, class T>
    static void Update(Table& table, const Key& id, const engine::Json& element, const JSONOptions& options,
                       RecordList<T>& updated) {
        std::shared_ptr<T>& record = table[id];
        if (!record) record = std::make_shared<T>();
        const std::shared_ptr<T> kept = record;  // kept here, as Fill may change the table
        Fill(*kept, element, options);
        updated.push_back(kept);
    }
    // The ids of records that the option "remove" drops unless the server lists them.
    template <class T>
    static std::set<int32_t> KeysToRemove(const RecordTable<T>& table, const JSONOptions& options) {
        std::set<int32_t> keys;
        if (!options.contains("remove")) return keys;
        for (const auto& [id, record] : table) keys.insert(id);
        return keys;
    }
};

// Reads lists and maps of single values.
namespace JSONHelper {

engine::OrderedMap<std::string, int32_t> MakeIntDicFromJSON(const engine::Json& node);
engine::OrderedMap<std::string, std::string> MakeStringDicFromJSON(const engine::Json& node);
std::vector<int32_t> MakeIntListFromJSON(const engine::Json& node);
std::vector<std::string> MakeStringListFromJSON(const engine::Json& node);

}  // namespace JSONHelper
