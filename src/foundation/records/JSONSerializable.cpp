/*
 * Reads fields out of compact texts, checks ids, and turns JSON lists and maps of single values
 * into containers. The templates in the header call the id readers inside engine::Guard, so a bad
 * id costs only its own element. The list readers give an empty list for an absent node but fail
 * on a present one that is no array. JSONHelper's list functions just forward to them.
 */
#include "foundation/records/JSONSerializable.h"

#include "foundation/text/Util.h"

namespace {

// Cuts off one field per round: for part 1 of "12|orc|3", the first round removes "12|" and the
// second returns "orc". The result is a view, so callers that keep it make a string of it.
std::string_view PartOf(const engine::Json& node, int part) {
    std::string_view text = node.View();
    for (int i = 0; i <= part; ++i) {
        const size_t end = text.find('|');
        // A field counts only if a separator follows it, so plain text without any "|" is refused
        // even for part 0.
        if (end == std::string_view::npos)
            engine::Fail("\"" + std::string(node.View().substr(0, 80)) + "\" is no compact record");
        if (i == part) return text.substr(0, end);
        text.remove_prefix(end + 1);
    }
    // Reached only if part is negative, as the loop otherwise returns or fails.
    return {};
}

}  // namespace

// The check comes first because ToInt reads an empty text as 0, which would pass for a real id.
int32_t GetID(const engine::Json& node) {
    const std::string_view id = PartOf(node, 0);
    engine::Check(!id.empty(), "A compact record has no id");
    return Util::ToInt(id);
}

std::string GetStringID(const engine::Json& node) { return GetPartString(node, 0); }

std::string GetPartString(const engine::Json& node, int part) { return std::string(PartOf(node, part)); }

// Converts the keys of an object keyed by id; as in GetID, an empty one must not become record 0.
int32_t JSONSerializable::StrictInt(std::string_view text) {
    engine::Check(!text.empty(), "A record's id is empty");
    return Util::ToInt(text);
}

// The table updates call this outside engine::Guard, so the failure reaches their caller instead
// of skipping one element.
void JSONSerializable::NeedsArray(const engine::Json& node) {
    engine::Check(node.IsArray(), "A list of records is no list");
}

std::vector<std::string> JSONSerializable::SimpleListFromJSON_String(const engine::Json& node) {
    std::vector<std::string> list;
    if (!node.IsPresent()) return list;
    NeedsArray(node);
    // An element without a text still adds an entry, so indexes match the server's list.
    for (const engine::Json& element : node.Elements()) list.push_back(element.TextOr(""));
    return list;
}

std::vector<bool> JSONSerializable::SimpleListFromJSON_Bool(const engine::Json& node) {
    std::vector<bool> list;
    if (!node.IsPresent()) return list;
    NeedsArray(node);
    for (const engine::Json& element : node.Elements()) list.push_back(element.Bool());
    return list;
}

std::vector<int32_t> JSONSerializable::SimpleListFromJSON_Int(const engine::Json& node) {
    std::vector<int32_t> list;
    if (!node.IsPresent()) return list;
    NeedsArray(node);
    for (const engine::Json& element : node.Elements()) list.push_back(element.Int());
    return list;
}

namespace JSONHelper {

engine::OrderedMap<std::string, int32_t> MakeIntDicFromJSON(const engine::Json& node) {
    engine::OrderedMap<std::string, int32_t> map;
    // There is no check of the node here, unlike in the lists: what an absent node gives depends
    // on Members.
    for (const auto& [key, value] : node.Members()) map.Set(key, value.Int());
    return map;
}

engine::OrderedMap<std::string, std::string> MakeStringDicFromJSON(const engine::Json& node) {
    engine::OrderedMap<std::string, std::string> map;
    for (const auto& [key, value] : node.Members()) map.Set(key, value.TextOr(""));
    return map;
}

std::vector<int32_t> MakeIntListFromJSON(const engine::Json& node) {
    return JSONSerializable::SimpleListFromJSON_Int(node);
}
std::vector<std::string> MakeStringListFromJSON(const engine::Json& node) {
    return JSONSerializable::SimpleListFromJSON_String(node);
}

}  // namespace JSONHelper
