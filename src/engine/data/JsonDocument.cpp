#include "engine/data/JsonDocument.h"

#include "engine/data/Json.h"
#include "engine/data/Unicode.h"

#include <fmt/format.h>

// Lets the parser search texts 16 bytes at a time. A namespace of its own keeps this build of the parser
// apart from other uses of the library.
#if defined(__SSE2__)
#define RAPIDJSON_SSE2
#elif defined(__ARM_NEON)
#define RAPIDJSON_NEON
#endif
#define RAPIDJSON_NAMESPACE rapidjson_fast
#define RAPIDJSON_NAMESPACE_BEGIN namespace rapidjson_fast {
#define RAPIDJSON_NAMESPACE_END }
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

#include <algorithm>
#include <cstring>
#include <limits>

namespace engine {
namespace {

// Levels of nesting: more than any reply has, and few enough for code that calls itself for each level.
constexpr int MaxDepth = 256;
constexpr size_t MaxBlock = 8192;
constexpr uint32_t LargeObject = 64;

constexpr unsigned ParseFlags = rapidjson_fast::kParseInsituFlag | rapidjson_fast::kParseNumbersAsStringsFlag;

// Three letters of the key: most other keys differ in them, which saves comparing the texts.
uint32_t MarkOf(std::string_view key) {
    if (key.empty()) return 0;
    const auto letter = [&](size_t place) { return uint32_t{static_cast<unsigned char>(key[place])}; };
    return letter(0) | letter(key.size() / 2) << 8 | letter(key.size() - 1) << 16;
}

}  // namespace

// Called by the parser. Finished values wait in a row until the end of their array or object takes them.
class JsonDocument::Builder {
  public:
    explicit Builder(JsonDocument& document) : _document(document) {}

    bool Null() { return Add(JsonNode::Null); }
    bool Bool(bool value) { return Add(value ? JsonNode::True : JsonNode::False); }
    bool RawNumber(const char* start, unsigned length, bool) { return Add(JsonNode::Number, start, length); }
    bool String(const char* start, unsigned length, bool) { return Add(JsonNode::Text, start, length); }
    bool Key(const char* start, unsigned length, bool) {
        Add(JsonNode::Text, start, length);
        _waiting.back().Mark = MarkOf({start, length});
        return true;
    }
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
        node.Mark = 0;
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
    if (!IsUtf8(_text)) throw JsonError("JSON text is no UTF-8");
#ifdef QUILLVANE_CHECKED
    // The parser reads aligned blocks of 16 letters. The last may go beyond the text, though never into
    // another page; the sanitizer accepts this only in memory that belongs to the text.
    _text.reserve(_text.size() + 16);
#endif
    Builder builder(*this);
    rapidjson_fast::InsituStringStream stream(_text.data());
    rapidjson_fast::Reader reader;
    const rapidjson_fast::ParseResult result = reader.Parse<ParseFlags>(stream, builder);
    if (result.IsError())
        throw JsonError(fmt::format("JSON at byte {}: {}", result.Offset(),
                                    rapidjson_fast::GetParseError_En(result.Code())));
    // The parser takes a zero byte for the end of the text.
    if (stream.Tell() != _text.size())
        throw JsonError(fmt::format("JSON at byte {}: zero byte", stream.Tell()));
    _root = builder.Root();
    if (_root.Kind != JsonNode::Object && _root.Kind != JsonNode::Array)
        throw JsonError("JSON text is neither an object nor an array");
}

JsonNode* JsonDocument::Allocate(size_t count) {
    if (_freeCount < count) {
        // Small texts get small blocks: one value for every four bytes. Denser texts need several blocks.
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
        const uint32_t mark = MarkOf(key);
        for (size_t i = object.Count; i-- > 0;)
            if (keys[i * 2].Mark == mark && keys[i * 2].View() == key) return &keys[i * 2 + 1];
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
