/*
 * Holds a JSON value of any type in one variant, and reads and writes it as text with RapidJSON.
 * Parsing sends the reader's events to Builder, which puts the values together from the inside
 * out; printing sends Printer through the finished value. Reading is lenient: a missing key, a
 * wrong type or a faulty text gives null, an empty text or a default instead of an exception.
 * Changing is forceful: adding a key or an item to a value of another type replaces that value.
 */
#include "base/Json.h"

#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// Stands for each missing key or item, so that lookups can return a reference and be chained:
// value["a"]["b"] is null if there is no "a".
const Json Nothing;
// Copying and destroying a value recurse into its parts: deeper nesting could overflow the stack.
constexpr int DeepestNesting = 100;

// Collects what RapidJSON reads: finished values wait on a stack until their object or list ends.
class Builder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
  public:
    bool Null() { return Push({}); }
    bool Bool(bool value) { return Push(value); }
    bool Int(int value) { return Push(value); }
    bool Uint(unsigned value) { return Push(value); }
    bool Int64(std::int64_t value) { return Push(value); }
    bool Uint64(std::uint64_t value) {  // called only for numbers above 32 bits
        // Numbers beyond the range of int64 are kept as doubles, which costs them their last
        // digits.
        return std::in_range<std::int64_t>(value) ? Push(value) : Push(static_cast<double>(value));
    }
    bool Double(double value) { return Push(value); }
    bool String(const char* text, unsigned size, bool) { return Push(std::string(text, size)); }
    // Keys wait on the same stack as values, so the members of an object lie there as key, value,
    // key, value.
    bool Key(const char* text, unsigned size, bool) { return Push(std::string(text, size)); }
    // Objects and lists count together. Returning false makes RapidJSON stop with an error, so a
    // text that is nested too deeply is refused as a whole.
    bool StartObject() { return ++_depth <= DeepestNesting; }
    bool StartArray() { return ++_depth <= DeepestNesting; }
    bool EndObject(unsigned count) {
        --_depth;
        Json object = Json::Object();
        // For {"a":1,"b":2} the count is 2, and the top 2 * 2 = 4 entries belong to the object. If
        // a key comes twice, the later value replaces the earlier one.
        const std::size_t first = _stack.size() - 2 * std::size_t(count);
        for (std::size_t i = first; i < _stack.size(); i += 2)
            object[_stack[i].Text()] = std::move(_stack[i + 1]);
        _stack.resize(first);
        return Push(std::move(object));
    }
    bool EndArray(unsigned count) {
        --_depth;
        const auto first = _stack.end() - count;
        Json::Items items(std::make_move_iterator(first), std::make_move_iterator(_stack.end()));
        _stack.erase(first, _stack.end());
        return Push(std::move(items));
    }
    // After a successful parse one value is left, the outermost. It is moved out, so this works
    // once.
    Json Take() { return _stack.empty() ? Json() : std::move(_stack.back()); }

  private:
    bool Push(Json value) {
        _stack.push_back(std::move(value));
        return true;
    }
    std::vector<Json> _stack{};
    int _depth = 0;
};

// Replaces invalid UTF-8, which requests may contain and the parser refuses, by "?".
std::string Readable(const std::string& text) {
    rapidjson::StringBuffer readable;
    rapidjson::MemoryStream stream(text.data(), text.size());
    // Goes by the size, not by a zero at the end, because the text itself may contain zero bytes.
    while (stream.Tell() < text.size()) {
        unsigned letter = 0;
        const bool isValid = rapidjson::UTF8<>::Decode(stream, &letter);
        rapidjson::UTF8<>::Encode(readable, isValid ? letter : '?');
    }
    return {readable.GetString(), readable.GetSize()};
}

// Has one overload for each type that a value can hold; lists and objects call it again for their
// parts.
template <class Writer>
struct Printer {
    Writer& Out;
    void operator()(std::monostate) const { Out.Null(); }
    void operator()(bool value) const { Out.Bool(value); }
    void operator()(std::int64_t value) const { Out.Int64(value); }
    // JSON has no form for infinity and NaN, and RapidJSON's writer refuses them.
    void operator()(double value) const { Out.Double(std::isfinite(value) ? value : 0); }
    void operator()(const std::string& text) const {
        const std::string readable = Readable(text);
        Out.String(readable.data(), unsigned(readable.size()));
    }
    void operator()(const Json::Items& items) const {
        Out.StartArray();
        for (const Json& item : items) item.Visit(*this);
        Out.EndArray();
    }
    void operator()(const Json::Members& members) const {
        Out.StartObject();
        for (const auto& [key, value] : members) {
            const std::string readable = Readable(key);
            Out.Key(readable.data(), unsigned(readable.size()));
            value.Visit(*this);
        }
        Out.EndObject();
    }
};

}  // namespace

Json::Json() = default;
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(const Json&) = default;
Json& Json::operator=(Json&&) noexcept = default;
Json::~Json() = default;

Json::Json(bool value) : _value(value) {}
Json::Json(std::int64_t value, int) : _value(value) {}
Json::Json(double value) : _value(value) {}
Json::Json(std::string value) : _value(std::move(value)) {}
Json::Json(std::string_view value) : _value(std::string(value)) {}
// Without this overload a literal would turn into a bool, since C++ prefers that conversion of a
// pointer to one that builds a string. The pointer must not be null.
Json::Json(const char* value) : _value(std::string(value)) {}
Json::Json(Items items) : _value(std::move(items)) {}
// Keys are not checked for repeats here: of two equal ones, lookups find the first.
Json::Json(std::initializer_list<Member> members) : _value(Members(members)) {}

bool Json::IsSameAs(const Json& other) const {
    // Types must match, so 1 and 1.0 differ. The later std::get calls rely on this.
    if (_value.index() != other._value.index()) return false;
    if (const auto* items = std::get_if<Items>(&_value))
        return std::ranges::equal(*items, std::get<Items>(other._value),
                                  [](const Json& a, const Json& b) { return a.IsSameAs(b); });
    // The order of the members counts: {"a":1,"b":2} is not the same as {"b":2,"a":1}.
    if (const auto* members = std::get_if<Members>(&_value))
        return std::ranges::equal(
            *members, std::get<Members>(other._value),
            [](const Member& a, const Member& b) { return a.Key == b.Key && a.Value.IsSameAs(b.Value); });
    return Print() == other.Print();
}

// A default Json is null and prints as "null"; this one prints as "{}".
Json Json::Object() {
    Json object;
    object._value = Members();
    return object;
}

Json Json::List(std::initializer_list<Json> items) { return Json(Items(items)); }

Json Json::Parse(std::string_view text) {
    std::optional<std::size_t> ignored;
    return Parse(text, ignored);
}

// Sets `fault` to the byte where reading stopped, and leaves it alone on success, so it should be
// empty before the call. Without it, a faulty text looks the same as the text "null".
Json Json::Parse(std::string_view text, std::optional<std::size_t>& fault) {
    rapidjson::Reader reader;
    rapidjson::MemoryStream stream(text.data(), text.size());
    Builder builder;
    // The iterative parser doesn't recurse, so deep nesting can't exhaust the stack before Builder
    // refuses it. Other text after the value is a fault too.
    constexpr unsigned Flags = rapidjson::kParseIterativeFlag | rapidjson::kParseValidateEncodingFlag;
    if (const auto result = reader.Parse<Flags>(stream, builder); result.IsError()) {
        fault = result.Offset();
        return {};
    }
    return builder.Take();
}

std::string Json::Print() const {
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    Visit(Printer<decltype(writer)>{writer});
    return {buffer.GetString(), buffer.GetSize()};
}

bool Json::IsNull() const { return std::holds_alternative<std::monostate>(_value); }
bool Json::IsObject() const { return std::holds_alternative<Members>(_value); }
bool Json::IsList() const { return std::holds_alternative<Items>(_value); }

std::int64_t Json::Int(std::int64_t otherwise) const {
    if (const auto* whole = std::get_if<std::int64_t>(&_value)) return *whole;
    if (const auto* flag = std::get_if<bool>(&_value)) return *flag;
    if (const auto* real = std::get_if<double>(&_value))
        return std::abs(*real) < 9e18 ? std::int64_t(*real) : otherwise;
    if (const auto* text = std::get_if<std::string>(&_value)) {
        std::int64_t number = 0;
        const char* end = text->data() + text->size();
        const auto [stop, error] = std::from_chars(text->data(), end, number);
        // The whole text must be a whole number: "12" counts, "12a" and "1.5" don't.
        if (error == std::errc() && stop == end) return number;
    }
    return otherwise;
}

double Json::Real() const {
    if (const auto* real = std::get_if<double>(&_value)) return *real;
    // Other types go through Int, so the text "3" gives 3, but the text "1.5" gives 0.
    return static_cast<double>(Int());
}

std::string Json::Text() const {
    if (const auto* text = std::get_if<std::string>(&_value)) return *text;
    // 7 gives "7" and true gives "true". Null is sorted out first because it would print as
    // "null".
    return IsNull() || IsList() || IsObject() ? std::string() : Print();
}

// Tells a key that holds null from a missing one, which operator[] can't.
bool Json::Has(std::string_view key) const {
    for (const Member& member : AsMembers())
        if (member.Key == key) return true;
    return false;
}

// Adds a missing key with null, even if the caller only wants to look. The reference holds until
// the next key is added, which may move the members.
Json& Json::operator[](std::string_view key) & {
    if (!IsObject()) _value = Members();
    auto& members = std::get<Members>(_value);
    for (Member& member : members)
        if (member.Key == key) return member.Value;
    members.push_back({std::string(key), {}});
    return members.back().Value;
}

const Json& Json::operator[](std::string_view key) const& {
    for (const Member& member : AsMembers())
        if (member.Key == key) return member.Value;
    return Nothing;
}

const Json& Json::At(std::size_t index) const& {
    const Items& items = AsItems();
    return index < items.size() ? items[index] : Nothing;
}

void Json::Add(Json item) {
    if (!IsList()) _value = Items();
    std::get<Items>(_value).push_back(std::move(item));
}

void Json::Remove(std::string_view key) {
    if (auto* members = std::get_if<Members>(&_value))
        std::erase_if(*members, [&](const Member& member) { return member.Key == key; });
}

// Replaces nested objects as a whole and stores nulls as values; Patch goes deeper.
void Json::Merge(const Json& other) {
    for (const auto& [key, value] : other.AsMembers()) (*this)[key] = value;
}

// Null removes a key, and objects on both sides are patched in turn: {"a":{"x":1,"y":2}} with the
// changes {"a":{"x":null,"z":3}} becomes {"a":{"y":2,"z":3}}.
void Json::Patch(const Json& changes) {
    for (const auto& [key, value] : changes.AsMembers()) {
        if (value.IsNull())
            Remove(key);
        else if (value.IsObject() && std::as_const(*this)[key].IsObject())
            (*this)[key].Patch(value);
        else
            (*this)[key] = value;
    }
}

// Other types give an empty list, so a loop over them does nothing.
const Json::Items& Json::AsItems() const& {
    static const Items None;
    const auto* items = std::get_if<Items>(&_value);
    return items ? *items : None;
}

const Json::Members& Json::AsMembers() const& {
    static const Members None;
    const auto* members = std::get_if<Members>(&_value);
    return members ? *members : None;
}

// Zero for null, numbers, flags and also texts, whatever their length.
std::size_t Json::Size() const { return IsList() ? AsItems().size() : AsMembers().size(); }
