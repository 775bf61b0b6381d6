#pragma once
#include "engine/data/Json.h"

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Writes JSON text in one go:
//   JsonWriter().BeginObject().Member("id", 7)
//       .Key("tags").BeginArray().Value("a").EndArray().EndObject().Text()
// What would be no JSON (a value without its key, an end without its begin) fails a check.
class JsonWriter {
  public:
    enum Layout { Compact, Indented };
    explicit JsonWriter(Layout layout = Compact) : _layout(layout) {}

    JsonWriter& BeginObject();
    JsonWriter& EndObject();
    JsonWriter& BeginArray();
    JsonWriter& EndArray();
    JsonWriter& Key(std::string_view key);

    JsonWriter& Value(std::string_view text);
    JsonWriter& Value(const char* text) { return Value(std::string_view(text)); }
    JsonWriter& Value(const std::string& text) { return Value(std::string_view(text)); }
    JsonWriter& Value(bool flag);
    JsonWriter& Value(std::integral auto number) { return Raw(std::to_string(number)); }
    JsonWriter& Value(float number);
    JsonWriter& Value(double number);
    JsonWriter& Value(const Json& node);  // with all below it; absent becomes null
    JsonWriter& Null();

    JsonWriter& Member(std::string_view key, const auto& value) { return Key(key).Value(value); }

    // The finished text.
    const std::string& Text() const;

  private:
    struct Level {
        char End = '}';
        bool IsFilled = false;
    };

    JsonWriter& Begin(char begin, char end);
    JsonWriter& End(char end);
    JsonWriter& Raw(std::string_view json);
    void Separate();
    void BreakLine();
    void Quote(std::string_view text);

    Layout _layout;
    std::string _text{};
    std::vector<Level> _levels{};
    bool _hasKey = false;
};

}  // namespace engine
