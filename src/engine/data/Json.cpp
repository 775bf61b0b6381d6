/*
 * Reads a parsed JSON text through handles, each made of the shared document and a pointer to one
 * of its nodes. The index operators lead from a node to a child, and the number and flag readers
 * work on the text from View, so quoted and bare numbers read alike. A step that finds nothing
 * gives an absent handle, which can be asked further, so a chain of keys needs no checks in
 * between.
 */
#include "engine/data/Json.h"

#include "engine/data/JsonDocument.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Unicode.h"

#include <charconv>
#include <cmath>

namespace engine {
namespace {

constexpr std::string_view Blanks = " \t\r\n";

template <class Number>
Number ReadNumber(std::string_view text) {
    const size_t first = text.find_first_not_of(Blanks);
    if (first == std::string_view::npos) return 0;
    text = text.substr(first, text.find_last_not_of(Blanks) + 1 - first);
    // from_chars takes no plus sign, so " +12 " becomes "12" first. "+-5" keeps its plus and reads
    // as 0.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be used up: "12px" gives 0, as does "12.5" read as an int. A number
    // too large for the type sets `error` and gives 0 too.
    const bool isNumber = error == std::errc() && end == text.data() + text.size();
    // from_chars also takes "nan" and "inf"
    return isNumber && std::isfinite(static_cast<double>(number)) ? number : 0;
}

}  // namespace

Json Json::Parse(std::string text) {
    auto document = std::make_shared<JsonDocument>(std::move(text));
    document->Parse();
    // Fetched before `document` is moved from. The node lies inside the document, so it stays
    // valid as long as a handle does.
    const JsonNode* root = document->Root();
    return {std::move(document), root};
}

bool Json::IsPresent() const { return _node && _node->Kind != JsonNode::Null; }
bool Json::IsArray() const { return _node && _node->Kind == JsonNode::Array; }
bool Json::IsObject() const {
    return _node && (_node->Kind == JsonNode::Object || (IsArray() && Size() == 0));
}
// Relies on Array and Object being the last kinds of JsonNode. For texts and numbers Count is a
// length in bytes, not a size to give out.
size_t Json::Size() const { return _node && _node->Kind >= JsonNode::Array ? _node->Count : 0; }

Json Json::operator[](std::string_view key) const {
    if (!_node || _node->Kind != JsonNode::Object) return {};
    const JsonNode* value = _document->Find(*_node, key);
    return value ? Json(_document, value) : Json();
}

Json Json::operator[](int index) const {
    if (!IsArray() || index < 0 || static_cast<size_t>(index) >= Size()) return {};
    return {_document, _node->Children + index};
}

int Json::Int() const { return ReadNumber<int>(View()); }
int64_t Json::Long() const { return ReadNumber<int64_t>(View()); }
float Json::Float() const { return ReadNumber<float>(View()); }
double Json::Double() const { return ReadNumber<double>(View()); }

bool Json::Bool() const {
    const std::string_view text = View();
    return !text.empty() && !IsSameWord(text, "false");
}

std::optional<std::string> Json::Text() const {
    if (!IsPresent() || _node->Kind >= JsonNode::Array) return {};
    return std::string(View());
}

std::string Json::TextOr(std::string_view fallback) const {
    // Tests the kind and not the length, so an empty text in the JSON wins over the fallback.
    const bool hasText = IsPresent() && _node->Kind < JsonNode::Array;
    return std::string(hasText ? View() : fallback);
}

std::string_view Json::View() const {
    if (!_node) return {};
    switch (_node->Kind) {
        case JsonNode::Number:
        case JsonNode::Text:
            return _node->View();
        case JsonNode::True:
            return "true";
        case JsonNode::False:
            return "false";
        default:
            return {};
    }
}

JsonElements Json::Elements() const { return JsonElements(*this); }
JsonMembers Json::Members() const { return JsonMembers(*this); }
std::string Json::ToCompact() const { return JsonWriter().Value(*this).Text(); }
std::string Json::ToIndented() const { return JsonWriter(JsonWriter::Indented).Value(*this).Text(); }

}  // namespace engine
