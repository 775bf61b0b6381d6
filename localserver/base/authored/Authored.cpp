/*
 * Reads hand-written JSON and turns mistakes into errors with a file and line. ReadAuthored checks
 * the syntax, then the keys if the file has a shape. PlaceOf finds the line of a value afterwards:
 * Json keeps no positions, so it counts the values before the part, then parses the file again and
 * stops after as many.
 */
#include "base/authored/Authored.h"

#include "base/Files.h"

#include <rapidjson/reader.h>

#include <algorithm>
#include <stdexcept>

namespace {

std::string PlaceIn(const std::filesystem::path& path, const std::string& text, std::size_t at) {
    const auto end = text.begin() + std::ptrdiff_t(std::min(at, text.size()));
    return path.string() + ":" + std::to_string(std::count(text.begin(), end, '\n') + 1);
}

[[noreturn]] void Refuse(const std::filesystem::path& path, const std::string& text, const Slip& slip) {
    throw std::runtime_error(PlaceIn(path, text, slip.At) + ": " + slip.What);
}

// Adds to `values` the number of values in `content` that begin before `part`. False if `part` is not in
// `content`.
bool CountBefore(const Json& part, const Json& content, std::size_t& values) {
    // Compares addresses, not contents: `part` must be a reference into `content`, as a copy is
    // not found.
    if (&content == &part) return true;
    // For the 3 in {"a": 1, "b": [2, 3]} the count is 4: the object, 1, the list and 2.
    ++values;
    const auto isBehind = [&](const Json& value) { return CountBefore(part, value, values); };
    return std::ranges::any_of(content.AsItems(), isBehind) ||
           std::ranges::any_of(content.AsMembers(), isBehind, &Json::Member::Value);
}

// Makes the parser stop after `values` values.
class Counter : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Counter> {
  public:
    explicit Counter(std::size_t values) : _left(values) {}
    bool Default() { return _left-- > 0; }
    // Keys and ends are no values: CountBefore leaves them out, so they must not use up the count.
    bool Key(const char*, unsigned, bool) { return true; }
    bool EndObject(unsigned) { return true; }
    bool EndArray(unsigned) { return true; }

  private:
    std::size_t _left;
};

}  // namespace

Json ReadAuthored(const std::filesystem::path& path) {
    const auto text = ReadFile(path);
    if (!text) return {};
    std::optional<std::size_t> fault;
    Json content = Json::Parse(*text, fault);
    if (fault) Refuse(path, *text, {*fault, "not JSON"});
    // This comes after the syntax check, as FindSlip has no message for text that is not JSON.
    if (const Shape* shape = ShapeOf(path))
        if (const auto slip = FindSlip(*text, *shape)) Refuse(path, *text, *slip);
    return content;
}

std::string PlaceOf(const Json& part, const Json& content, const std::filesystem::path& path) {
    std::size_t before = 0;
    const auto text = ReadFile(path);
    if (!text || !CountBefore(part, content, before)) return path.string();
    rapidjson::Reader reader;
    rapidjson::MemoryStream stream(text->data(), text->size());
    Counter counter(before);
    reader.Parse(stream, counter);
    return PlaceIn(path, *text, stream.Tell());
}
