/*
 * Builds a JSON text call by call and checks that each piece fits its place. A stack holds, for
 * each open object or array, its closing sign and whether it has content, while _hasKey marks a
 * key that waits for its value. Commas come from Separate, which Raw calls for array elements and
 * Key calls for members.
 */
#include "engine/data/JsonWriter.h"

#include "engine/core/Log.h"
#include "engine/data/JsonDocument.h"
#include "engine/data/Unicode.h"

#include <fmt/format.h>

#include <cmath>

namespace engine {

JsonWriter& JsonWriter::BeginObject() { return Begin('{', '}'); }
JsonWriter& JsonWriter::EndObject() { return End('}'); }
JsonWriter& JsonWriter::BeginArray() { return Begin('[', ']'); }
JsonWriter& JsonWriter::EndArray() { return End(']'); }

JsonWriter& JsonWriter::Key(std::string_view key) {
    Check(!_levels.empty() && _levels.back().End == '}' && !_hasKey, "a JSON key belongs into an object");
    Separate();
    Quote(key);
    _text += _layout == Indented ? ": " : ":";
    _hasKey = true;
    return *this;
}

JsonWriter& JsonWriter::Value(std::string_view text) {
    // Raw with nothing to add still checks the place, writes a needed comma and uses up the key;
    // Quote then adds the text.
    Raw({});
    Quote(text);
    return *this;
}

JsonWriter& JsonWriter::Value(bool flag) { return Raw(flag ? "true" : "false"); }

// JSON has no infinite numbers and no NaN: both are written as null.
JsonWriter& JsonWriter::Value(float number) {
    // The float is formatted as a float: 0.1f gives 0.1, where a double made from it would give
    // 0.10000000149011612.
    return std::isfinite(number) ? Raw(fmt::format("{}", number)) : Null();
}
JsonWriter& JsonWriter::Value(double number) {
    return std::isfinite(number) ? Raw(fmt::format("{}", number)) : Null();
}

JsonWriter& JsonWriter::Value(const Json& node) {
    // An absent value becomes null as well, so its key is never left without a value.
    if (!node.IsPresent()) return Null();
    switch (node._node->Kind) {
        case JsonNode::Text:
            return Value(node.View());
        case JsonNode::Array:
            BeginArray();
            // Calls itself for each level; the parser's limit on nesting bounds the depth.
            for (const Json& element : node) Value(element);
            return EndArray();
        case JsonNode::Object:
            BeginObject();
            for (const auto& [key, value] : node.Members()) Key(key).Value(value);
            return EndObject();
        default:
            return Raw(node.View());
    }
}

JsonWriter& JsonWriter::Null() { return Raw("null"); }

const std::string& JsonWriter::Text() const {
    Check(_levels.empty() && !_text.empty(), "the JSON text is not finished");
    return _text;
}

JsonWriter& JsonWriter::Begin(char begin, char end) {
    // Must come before the new level is pushed, because the bracket counts as a value of the level
    // around it.
    Raw({&begin, 1});
    _levels.push_back({end});
    return *this;
}

JsonWriter& JsonWriter::End(char end) {
    Check(!_levels.empty() && _levels.back().End == end && !_hasKey, "nothing to end in the JSON text");
    const bool isFilled = _levels.back().IsFilled;
    // Removed before BreakLine, so the closing sign is indented like the line that opened it. An
    // empty list stays "[]".
    _levels.pop_back();
    if (isFilled) BreakLine();
    _text += end;
    return *this;
}

// Every value comes through here: it follows its key, a comma or nothing.
JsonWriter& JsonWriter::Raw(std::string_view json) {
    if (_levels.empty())
        Check(_text.empty(), "a JSON text is one value");
    else if (_levels.back().End == '}')
        Check(_hasKey, "a value in a JSON object needs a key");
    else
        Separate();
    _hasKey = false;
    _text += json;
    return *this;
}

void JsonWriter::Separate() {
    // The first entry finds IsFilled false and writes no comma; the second finds it true and does.
    if (_levels.back().IsFilled) _text += ',';
    _levels.back().IsFilled = true;
    BreakLine();
}

void JsonWriter::BreakLine() {
    if (_layout == Compact) return;
    _text += '\n';
    _text.append(_levels.size() * 4, ' ');
}

void JsonWriter::Quote(std::string_view text) {
    std::string repaired;
    // `text` now points into `repaired`, which is declared outside the condition to outlive the
    // loop below.
    if (!IsUtf8(text)) text = repaired = RepairUtf8(text);
    _text += '"';
    for (const char c : text) {
        switch (c) {
            case '"':
                _text += "\\\"";
                break;
            case '\\':
                _text += "\\\\";
                break;
            case '\n':
                _text += "\\n";
                break;
            case '\r':
                _text += "\\r";
                break;
            case '\t':
                _text += "\\t";
                break;
            default:
                if (static_cast<unsigned char>(c) < 0x20)
                    _text += fmt::format("\\u{:04x}", int{c});
                else
                    _text += c;
        }
    }
    _text += '"';
}

}  // namespace engine
