#include "engine/data/JsonDocument.h"

#include "engine/data/Json.h"

#include <fmt/format.h>
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

#include <algorithm>
#include <cstring>
#include <limits>

namespace engine {
namespace {

// Far beyond any reply, and small enough that whoever walks through a document may call himself.
constexpr int MaxDepth = 256;
constexpr size_t MaxBlock = 8192;
constexpr uint32_t LargeObject = 24;

constexpr unsigned ParseFlags = rapidjson::kParseInsituFlag | rapidjson::kParseNumbersAsStringsFlag |
                                rapidjson::kParseValidateEncodingFlag;

}  // namespace

// Hears the parser: finished values wait in a row until the end of their array or object takes them.
class JsonDocument::Builder {
  public:
    explicit Builder(JsonDocument& document) : _document(document) {}

    bool Null() { return Add(JsonNode::Null); }
    bool Bool(bool value) { return Add(value ? JsonNode::True : JsonNode::False); }
    bool RawNumber(const char* start, unsigned length, bool) { return Add(JsonNode::Number, start, length); }
    bool String(const char* start, unsigned length, bool) { return Add(JsonNode::Text, start, length); }
    bool Key(const char* start, unsigned length, bool) { return Add(JsonNode::Text, start, length); }
    bool StartObject() { return ++_depth <= MaxDepth; }
    bool StartArray() { return ++_depth <= MaxDepth; }
    bool EndObject(unsigned members) { return Close(JsonNode::Object, members, size_t{members} * 2); }
    bool EndArray(unsigned elements) { return Close(JsonNode::Array, elements, elements); }

    // Numbers stay texts, so the parser never calls these.
    bool Int(int) { return false; }
    bool Uint(unsigned) { return false; }
    bool Int64(int64_t) { return false; }
    bool Uint64(uint64_t) { return false; }
    bool Double(double) { return false; }

    const JsonNode& Root() const { return _waiting.front(); }

  private:
    bool Add(JsonNode::Type kind, const char* start = nullptr, uint32_t length = 0) {
        JsonNode& node = _waiting.emplace_back();
        node.Start = start;
        node.Count = length;
        node.Kind = kind;
        return true;
    }

    bool Close(JsonNode::Type kind, uint32_t count, size_t nodes) {
        JsonNode* children = nullptr;
        if (nodes > 0) {
            children = _document.Allocate(nodes);
            const size_t first = _waiting.size() - nodes;
            std::copy_n(_waiting.data() + first, nodes, children);
            _waiting.resize(first);
        }
        Add(kind, nullptr, count);
        _waiting.back().Children = children;
        --_depth;
        return true;
    }

    JsonDocument& _document;
    std::vector<JsonNode> _waiting{};
    int _depth = 0;
};

void JsonDocument::Parse() {
    if (_text.size() > std::numeric_limits<uint32_t>::max()) throw JsonError("JSON text too long");
    Builder builder(*this);
    rapidjson::InsituStringStream stream(_text.data());
    rapidjson::Reader reader;
    const rapidjson::ParseResult result = reader.Parse<ParseFlags>(stream, builder);
    if (result.IsError())
        throw JsonError(
            fmt::format("JSON at byte {}: {}", result.Offset(), rapidjson::GetParseError_En(result.Code())));
    // The parser takes a zero byte for the end.
    if (stream.Tell() != _text.size())
        throw JsonError(fmt::format("JSON at byte {}: zero byte", stream.Tell()));
    _root = builder.Root();
    if (_root.Kind != JsonNode::Object && _root.Kind != JsonNode::Array)
        throw JsonError("JSON text is neither an object nor an array");
}

JsonNode* JsonDocument::Allocate(size_t count) {
    if (_freeCount < count) {
        // A value takes two bytes of text at least: small texts get small blocks.
        _freeCount = std::max(count, std::min(MaxBlock, _text.size() / 4 + 1));
        _free = _blocks.emplace_back(new JsonNode[_freeCount]).get();
    }
    JsonNode* nodes = _free;
    _free += count;
    _freeCount -= count;
    return nodes;
}

const JsonNode* JsonDocument::Find(const JsonNode& object, std::string_view key) const {
    const JsonNode* keys = object.Children;
    if (object.Count < LargeObject) {
        for (size_t i = object.Count; i-- > 0;)
            if (keys[i * 2].View() == key) return &keys[i * 2 + 1];
        return nullptr;
    }
    const std::lock_guard lock(_tablesMutex);
    KeyTable& table = _tables[keys];
    if (table.empty()) {
        table.reserve(object.Count);
        for (size_t i = 0; i < object.Count; ++i) table[keys[i * 2].View()] = &keys[i * 2 + 1];
    }
    const auto found = table.find(key);
    return found == table.end() ? nullptr : found->second;
}

}  // namespace engine
