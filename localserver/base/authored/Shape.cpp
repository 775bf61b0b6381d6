/*
 * Checks JSON text against a Shape, which tells what keys an object may have and what they hold.
 * FindSlip lets RapidJSON call a Reader along the text: Key looks up the shape of the coming
 * value, and the methods for texts and objects check the value against it. A stack of open objects
 * remembers keys and names for the message. The first misfit stops the parser, and its position
 * goes into the Slip.
 */
#include "base/authored/Shape.h"

#include <rapidjson/reader.h>

#include <algorithm>
#include <charconv>
#include <cstdint>

namespace {

// Told apart by their addresses, so their content does not matter, and a copy would not be
// recognised.
const Shape Text, Number;  // for values that are no objects

bool IsNumber(std::string_view text) {
    std::int64_t number = 0;
    const char* end = text.data() + text.size();
    // The whole text must be used up: "12" passes, "12a" and "1.5" do not.
    return std::from_chars(text.data(), end, number).ptr == end && !text.empty();
}

bool Holds(std::string_view names, std::string_view name) {
    // A hit inside a longer name does not count: "hp" in "maxhp hp" is found at 3, after an "x",
    // and then at 6, after a space.
    for (std::size_t at = names.find(name); at != std::string_view::npos; at = names.find(name, at + 1)) {
        const std::size_t end = at + name.size();
        if ((at == 0 || names[at - 1] == ' ') && (end == names.size() || names[end] == ' ')) return true;
    }
    return false;
}

// What a key holds; null for an unknown key.
const Shape* Find(const Shape& shape, std::string_view key) {
    // The first fit wins, so a "*" hides the entries after it.
    for (const auto& [name, keys] : shape.Objects)
        if (name == key || name == "*" || (name == "#" && IsNumber(key))) return keys;
    // Holds would find "max hp" across two neighbouring names, so a key with a space is not looked
    // up in the lists.
    if (key.empty() || key.find(' ') != std::string_view::npos) return nullptr;
    if (Holds(shape.Numbers, key) || Holds(shape.Numbers, "*") ||
        (Holds(shape.Numbers, "#") && IsNumber(key)))
        return &Number;
    if (Holds(shape.Texts, key) || Holds(shape.Texts, "*")) return &Text;
    return shape.More ? Find(*shape.More, key) : nullptr;
}

// Reads a text and stops at the first key or value that does not fit the shape.
class Reader : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Reader> {
  public:
    explicit Reader(const Shape& shape) : _value(&shape) {}
    const std::string& Fault() const { return _fault; }

    bool Int(int value) { return Name(std::to_string(value)); }
    bool Uint(unsigned value) { return Name(std::to_string(value)); }
    bool String(const char* text, unsigned size, bool) {
        const std::string value(text, size);
        if (_value == &Number && !IsNumber(value)) return Refuse("is no number: \"" + value + '"');
        return Name(value);
    }
    bool Key(const char* text, unsigned size, bool) {
        Object& object = _objects.back();
        object.Key.assign(text, size);
        _value = Find(*object.Keys, object.Key);
        if (!_value) return Refuse("is read by nobody");
        if (std::ranges::find(object.Seen, object.Key) != object.Seen.end())
            return Refuse("stands there twice");
        object.Seen.push_back(object.Key);
        return true;
    }
    bool StartObject() {
        if (_value == &Text || _value == &Number) return Refuse("holds no object");
        _objects.push_back({_value});
        return true;
    }
    bool EndObject(unsigned) {
        _value = _objects.back().Keys;  // a list may hold more objects of this shape
        _objects.pop_back();
        return true;
    }

  private:
    struct Object {
        const Shape* Keys;
        std::string Key{}, Name{};
        std::vector<std::string> Seen{};
    };

    bool Name(const std::string& value) {
        if (_objects.empty()) return true;
        Object& object = _objects.back();
        // A name replaces an id, whichever comes first: {"id": "7", "name": "Oak"} ends as "Oak".
        if (object.Key == "name" || (object.Key == "id" && object.Name.empty())) object.Name = value;
        return true;
    }
    // The message also names the card, level or other thing that has the key.
    bool Refuse(const std::string& why) {
        // Searches from the innermost open object outwards, as the one with the key may have no
        // name yet.
        const auto named = std::find_if(_objects.rbegin(), _objects.rend(),
                                        [](const Object& object) { return !object.Name.empty(); });
        _fault = '"' + _objects.back().Key + '"' +
                 (named == _objects.rend() ? " " : " of \"" + named->Name + "\" ") + why;
        return false;
    }

    const Shape* _value;
    std::vector<Object> _objects{};
    std::string _fault{};
};

}  // namespace

std::optional<Slip> FindSlip(std::string_view json, const Shape& shape) {
    rapidjson::Reader reader;
    rapidjson::MemoryStream stream(json.data(), json.size());
    Reader along(shape);
    if (!reader.Parse(stream, along).IsError()) return {};
    // A refusal by the Reader counts as a parse error too, and leaves the stream just behind what
    // was refused.
    return Slip{stream.Tell(), along.Fault()};
}
