#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

class JsonDocument;
class JsonElements;
class JsonMembers;
struct JsonNode;

// Thrown for a text that is not JSON, or neither an object nor an array.
class JsonError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A value of a parsed text. It is a small handle that keeps the whole text alive, so copy it freely. Reading
// never fails: what is absent, or of another kind, reads as 0, false, no text and an empty list.
class Json {
  public:
    Json() = default;  // absent
    static Json Parse(std::string text);

    // True if the value exists and is not null.
    bool IsPresent() const;
    explicit operator bool() const { return IsPresent(); }
    bool IsArray() const;
    // Servers write an empty object as [], so that passes too.
    bool IsObject() const;
    // The number of elements or members; 0 for other values.
    size_t Size() const;

    // A key that occurs twice gives its last value.
    Json operator[](std::string_view key) const;
    Json operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    Json operator[](const std::string& key) const { return (*this)[std::string_view(key)]; }
    Json operator[](int index) const;
    bool Has(std::string_view key) const { return (*this)[key].IsPresent(); }

    // Numbers are read from the text of the value, so "12" is 12; 0 when the text is no number of that type.
    int Int() const;
    int64_t Long() const;
    float Float() const;
    double Double() const;
    // False for an empty text, for "false" and for values without a text; all else is true, even 0.
    bool Bool() const;
    // The text of a text, number or flag; an empty text gives an empty string. None for any other value.
    std::optional<std::string> Text() const;
    std::string TextOr(std::string_view fallback) const;
    // The text without a copy; empty if the value has none. Valid while a value of this document lives.
    std::string_view View() const;

    // For `for (const Json& element : node.Elements())`. Empty if this is no array. Elements can be null.
    JsonElements Elements() const;
    // for (const auto& [key, value] : node.Members()), in the order of the text.
    JsonMembers Members() const;

    // The value as JSON text; numbers keep their digits.
    std::string ToCompact() const;
    std::string ToIndented() const;

  private:
    friend class JsonElements;
    friend class JsonMembers;
    friend class JsonWriter;
    Json(std::shared_ptr<const JsonDocument> document, const JsonNode* node)
        : _document(std::move(document)), _node(node) {}

    std::shared_ptr<const JsonDocument> _document{};
    const JsonNode* _node = nullptr;
};

}  // namespace engine

#include "engine/data/JsonRange.h"
