#pragma once
#include "engine/data/Json.h"

#include <iterator>

namespace engine {

struct JsonMember {
    std::string_view Key{};  // valid while a value of this document lives
    Json Value{};
};

// For loops over a JSON array. Each step changes the same Json object instead of making a new one: copy an
// element to keep it beyond its step.
class JsonElements {
  public:
    class Iterator {
      public:
        using iterator_category = std::input_iterator_tag;
        using value_type = Json;
        using difference_type = std::ptrdiff_t;
        using pointer = const Json*;
        using reference = const Json&;

        reference operator*() const { return _current; }
        pointer operator->() const { return &_current; }
        Iterator& operator++();
        void operator++(int) { ++*this; }
        bool operator==(const Iterator& other) const { return _current._node == other._current._node; }

      private:
        friend class JsonElements;
        explicit Iterator(Json current) : _current(std::move(current)) {}
        Json _current;
    };

    explicit JsonElements(Json list) : _list(std::move(list)) {}
    Iterator begin() const;
    Iterator end() const;

  private:
    Json _list;
};

// For loops over the members of a JSON object.
class JsonMembers {
  public:
    class Iterator {
      public:
        using iterator_category = std::input_iterator_tag;
        using value_type = JsonMember;
        using difference_type = std::ptrdiff_t;
        using pointer = const JsonMember*;
        using reference = const JsonMember&;

        reference operator*() const { return _current; }
        pointer operator->() const { return &_current; }
        Iterator& operator++();
        void operator++(int) { ++*this; }
        bool operator==(const Iterator& other) const { return _key == other._key; }

      private:
        friend class JsonMembers;
        Iterator(JsonMember current, const JsonNode* key, const JsonNode* end)
            : _current(std::move(current)), _key(key), _end(end) {}
        void Read();

        JsonMember _current;
        const JsonNode* _key;
        const JsonNode* _end;
    };

    explicit JsonMembers(Json object) : _object(std::move(object)) {}
    Iterator begin() const;
    Iterator end() const;

  private:
    Json _object;
};

// for (const Json& element : list)
inline JsonElements::Iterator begin(const Json& list) { return list.Elements().begin(); }
inline JsonElements::Iterator end(const Json& list) { return list.Elements().end(); }

}  // namespace engine
