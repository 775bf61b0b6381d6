#pragma once
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// A value as it was parsed. Small, for a reply may have 100,000 of them; texts and numbers point into
// the document's text.
struct JsonNode {
    enum Type : uint32_t { Null, False, True, Number, Text, Array, Object };

    union {
        const char* Start;
        const JsonNode* Children;  // elements of an array; of an object: key, value, key, value
    };
    uint32_t Count;  // number of bytes, elements or members
    Type Kind : 8;
    uint32_t Mark : 24;  // for keys: equal for equal keys, seldom for others

    std::string_view View() const { return {Start, Count}; }
};

// A parsed text with all its nodes. It never changes once Parse has returned, so every thread may read it.
class JsonDocument {
  public:
    explicit JsonDocument(std::string text) : _text(std::move(text)) {}
    JsonDocument(const JsonDocument&) = delete;
    JsonDocument& operator=(const JsonDocument&) = delete;

    void Parse();  // throws JsonError
    const JsonNode* Root() const { return &_root; }
    // The last value under the key, or null.
    const JsonNode* Find(const JsonNode& object, std::string_view key) const;

  private:
    class Builder;
    using KeyTable = std::unordered_map<std::string_view, const JsonNode*>;

    JsonNode* Allocate(size_t count);

    std::string _text;
    JsonNode _root{};
    std::vector<std::unique_ptr<JsonNode[]>> _blocks{};
    JsonNode* _free = nullptr;
    size_t _freeCount = 0;

    // Tables of the keys of large objects, made when a key is first looked up.
    mutable std::mutex _tablesMutex{};
    mutable std::unordered_map<const JsonNode*, KeyTable> _tables{};
};

}  // namespace engine
