#pragma once
#include "base/vault/Vault.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

// Stored records of one kind by their keys: numbers or texts. Changes belong to the running transaction.
template <class Key, class Value>
class Shelf : private Vault::AnyShelf {
  public:
    using Reader = Value (*)(const Key& key, const Json& kept);
    using Printer = Json (*)(const Value& value);

    Shelf(Vault& vault, std::string name, Reader read, Printer print)
        : AnyShelf(vault, std::move(name)), _print(print) {
        for (const auto& [text, kept] : Load()) {
            Key key{};
            if constexpr (std::is_same_v<Key, int>)
                key = int(Json(text).Int());
            else
                key = text;
            _values.emplace(key, read(key, kept));
        }
    }

    const std::map<Key, Value>& All() const { return _values; }
    const Value* Find(const Key& key) const {
        const auto value = _values.find(key);
        return value == _values.end() ? nullptr : &value->second;
    }
    // The record, to be changed; null without one.
    Value* Open(const Key& key) {
        const auto value = _values.find(key);
        if (value == _values.end()) return nullptr;
        _before.try_emplace(key, value->second);
        return &value->second;
    }
    Value& Put(const Key& key, Value value) {
        const auto [place, isNew] = _values.try_emplace(key);
        if (isNew)
            _before.try_emplace(key);
        else
            _before.try_emplace(key, std::move(place->second));
        return place->second = std::move(value);
    }
    void Remove(const Key& key) {
        const auto value = _values.find(key);
        if (value == _values.end()) return;
        _before.try_emplace(key, std::move(value->second));
        _values.erase(value);
    }
    // `tell` is called for each record whose change was undone, so that data derived from the records can be
    // mended.
    void WhenTakenBack(std::function<void(const Key&)> tell) { _tell = std::move(tell); }

  private:
    static std::string Text(const Key& key) {
        if constexpr (std::is_same_v<Key, int>)
            return std::to_string(key);
        else
            return key;
    }

    void WriteChanges() override {
        for (const auto& [key, before] : _before) {
            const Value* value = Find(key);
            if (!value) {
                Erase(Text(key));
                _written.erase(key);
                continue;
            }
            std::string text = _print(*value).Print();
            if (text == _written[key]) continue;
            Write(Text(key), text);
            _written[key] = std::move(text);
        }
    }
    void TakeBack() override {
        for (auto& [key, before] : std::exchange(_before, {})) {
            _written.erase(key);
            if (before)
                _values[key] = std::move(*before);
            else
                _values.erase(key);
            if (_tell) _tell(key);
        }
    }
    void Settle() override { _before.clear(); }

    Printer _print;
    std::map<Key, Value> _values{};
    // The records' texts as they were last written since the start.
    std::map<Key, std::string> _written{};
    // The records that this transaction has changed, as they were before it.
    std::map<Key, std::optional<Value>> _before{};
    std::function<void(const Key&)> _tell{};
};
