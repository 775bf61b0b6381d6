/*
 * Turns the XML text of an asset into a tree of Node values. ReadNode gets the text and passes it
 * to ParseNode, which lets pugixml parse it and then copies the elements with Convert, so the tree
 * does not need the pugixml document afterwards. The nodes of one text share a single file name,
 * and each takes its line from a Lines table; AuthoredError puts both in front of its message.
 */
#include "engine/authored/Node.h"

#include "engine/core/AssetFiles.h"
#include "engine/core/Numbers.h"

#include <algorithm>
#include <pugixml.hpp>

namespace engine {
namespace {

// Limits the recursion of code that walks through a file.
constexpr int MostLevels = 256;

// Line numbers from offsets: pugixml gives no lines.
class Lines {
  public:
    explicit Lines(std::string_view text) {
        for (size_t i = 0; i < text.size(); ++i)
            if (text[i] == '\n') _ends.push_back(static_cast<ptrdiff_t>(i));
    }
    int At(ptrdiff_t offset) const {
        return 1 + static_cast<int>(std::lower_bound(_ends.begin(), _ends.end(), offset) - _ends.begin());
    }

  private:
    std::vector<ptrdiff_t> _ends{};
};

Node Convert(const pugi::xml_node& from, const Lines& lines, const std::shared_ptr<const std::string>& file,
             int level = 1) {
    Node node;
    node.Name = from.name();
    node.File = file;
    node.Line = lines.At(from.offset_debug());
    // Needs File and Line, so it comes after them, and it stops before the children are visited.
    // The root is level 1, so level 256 still passes.
    if (level > MostLevels) throw AuthoredError(node, "elements are nested too deeply");
    for (const auto& attribute : from.attributes()) {
        // pugixml keeps both of two equal names, but Attribute returns the first, so the second
        // value would be lost silently.
        if (node.Attribute(attribute.name()))
            throw AuthoredError(node, "\"" + std::string(attribute.name()) + "\" is written twice");
        node.Attributes.emplace_back(attribute.name(), attribute.value());
    }
    for (const auto& child : from.children())
        if (child.type() == pugi::node_element)
            node.Children.push_back(Convert(child, lines, file, level + 1));
    node.Text = from.text().get();
    return node;
}

}  // namespace

const std::string* Node::Attribute(std::string_view name) const {
    for (const auto& [key, value] : Attributes)
        if (key == name) return &value;
    return nullptr;
}

// Changes an existing value in place, so that a name stays unique and keeps its position.
void Node::SetAttribute(std::string_view name, std::string value) {
    for (auto& [key, old] : Attributes) {
        if (key != name) continue;
        old = std::move(value);
        return;
    }
    Attributes.emplace_back(name, std::move(value));
}

bool Node::Flag(std::string_view name, bool otherwise) const {
    const std::string* text = Attribute(name);
    if (!text) return otherwise;
    if (*text != "true" && *text != "false")
        throw AuthoredError(*this, "\"" + *text + "\" is no true or false");
    return *text == "true";
}

std::vector<float> Node::Numbers(std::string_view text, size_t count) const {
    const auto numbers = ParseNumbers(text);
    if (!numbers || numbers->size() != count)
        throw AuthoredError(
            *this, "\"" + std::string(text) + "\" is no list of " + std::to_string(count) + " numbers");
    return *numbers;
}

void Node::AllowOnly(std::initializer_list<std::string_view> names) const {
    for (const auto& [name, value] : Attributes)
        if (std::find(names.begin(), names.end(), name) == names.end())
            throw AuthoredError(*this, "<" + Name + "> has no attribute \"" + name + "\"");
}

std::string Node::Where() const { return (File ? *File : "?") + ":" + std::to_string(Line); }

// Builds the text at once, since the node may be a local that is gone when the error is caught.
AuthoredError::AuthoredError(const Node& node, std::string_view what)
    : _text(node.Where() + ": " + std::string(what)) {}

Node ParseNode(std::string_view text, const std::string& name) {
    const Lines lines(text);
    const auto file = std::make_shared<const std::string>(name);
    pugi::xml_document document;
    const pugi::xml_parse_result result =
        document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_trim_pcdata);
    if (!result) {
        Node place;
        place.File = file;
        place.Line = lines.At(result.offset);
        throw AuthoredError(place, result.description());
    }
    // There is a root element here: pugixml reports a text without one as an error, which was
    // thrown above.
    return Convert(document.document_element(), lines, file);
}

Node ReadNode(const std::string& path, const Node* namedBy) {
    if (const auto text = ReadAsset(path)) return ParseNode(*text, path);
    if (namedBy) throw AuthoredError(*namedBy, "there is no file " + path);
    Node place;
    place.File = std::make_shared<const std::string>(path);
    throw AuthoredError(place, "there is no such file");
}

}  // namespace engine
