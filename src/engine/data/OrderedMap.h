#pragma once
#include <cstddef>
#include <functional>
#include <initializer_list>
#include <list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_set>
#include <utility>

namespace engine {

// A map that keeps the order in which its keys were first set. Setting a key again keeps its place. Entries
// stay where they are in memory until they are removed. Keys of text are found by any kind of text.
template <class Key, class Value>
class OrderedMap {
    using List = std::list<std::pair<const Key, Value>>;
    using KeyView = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;

  public:
    using value_type = typename List::value_type;
    using iterator = typename List::iterator;
    using const_iterator = typename List::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) {
        for (const auto& [key, value] : entries) Set(key, value);
    }
    OrderedMap(const OrderedMap& other) : _entries(other._entries) { ListPlaces(); }
    OrderedMap(OrderedMap&& other) noexcept { swap(other); }
    OrderedMap& operator=(OrderedMap other) noexcept {
        swap(other);
        return *this;
    }
    ~OrderedMap() = default;

    // The value of the key. A new key gets an empty value.
    Value& operator[](const KeyView& key) {
        if (Value* value = Find(key)) return *value;
        _entries.emplace_back(std::piecewise_construct, std::forward_as_tuple(key), std::tuple<>());
        _places.insert(std::prev(_entries.end()));
        return _entries.back().second;
    }
    void Set(const KeyView& key, Value value) { (*this)[key] = std::move(value); }

    // Null when the key is absent.
    Value* Find(const KeyView& key) {
        const auto place = _places.find(key);
        return place == _places.end() ? nullptr : &(*place)->second;
    }
    const Value* Find(const KeyView& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    Value Get(const KeyView& key, Value fallback = {}) const {
        const Value* value = Find(key);
        return value ? *value : std::move(fallback);
    }
    bool Has(const KeyView& key) const { return Find(key) != nullptr; }

    bool Remove(const KeyView& key) {
        const auto place = _places.find(key);
        if (place == _places.end()) return false;
        const iterator entry = *place;
        _places.erase(place);
        _entries.erase(entry);
        return true;
    }
    // Removes the entries for which the test, given key and value, is true.
    template <class Test>
    void RemoveIf(Test&& test) {
        for (iterator entry = begin(); entry != end();) {
            const iterator current = entry++;
            if (!test(current->first, current->second)) continue;
            _places.erase(current);
            _entries.erase(current);
        }
    }
    void Clear() {
        _places.clear();
        _entries.clear();
    }

    size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }
    iterator begin() { return _entries.begin(); }
    iterator end() { return _entries.end(); }
    const_iterator begin() const { return _entries.begin(); }
    const_iterator end() const { return _entries.end(); }

    void swap(OrderedMap& other) noexcept {
        _entries.swap(other._entries);
        _places.swap(other._places);
    }

  private:
    // Entries are looked up by their key, which only the list holds.
    static const Key& KeyOf(const iterator& entry) { return entry->first; }
    static const KeyView& KeyOf(const KeyView& key) { return key; }
    struct Hash {
        using is_transparent = void;
        size_t operator()(const auto& item) const { return std::hash<KeyView>()(KeyOf(item)); }
    };
    struct Equal {
        using is_transparent = void;
        bool operator()(const auto& a, const auto& b) const { return KeyOf(a) == KeyOf(b); }
    };

    void ListPlaces() {
        for (iterator entry = begin(); entry != end(); ++entry) _places.insert(entry);
    }

    List _entries{};
    std::unordered_set<iterator, Hash, Equal> _places{};
};

}  // namespace engine
