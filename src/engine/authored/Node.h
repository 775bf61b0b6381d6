#pragma once
#include <exception>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// An element of an authored file, with the file and line where it was written. It keeps both when templates
// are expanded; only a component that a <use> changes gets those of the change.
struct Node {
    std::string Name{};
    std::vector<std::pair<std::string, std::string>> Attributes{};
    std::vector<Node> Children{};
    std::string Text{};
    std::shared_ptr<const std::string> File{};
    int Line = 0;

    const std::string* Attribute(std::string_view name) const;
    void SetAttribute(std::string_view name, std::string value);
    // An attribute that is "true" or "false"; throws AuthoredError for another text.
    bool Flag(std::string_view name, bool otherwise = false) const;
    // The numbers of a text at this element; throws AuthoredError unless there are `count`.
    std::vector<float> Numbers(std::string_view text, size_t count) const;
    // Throws AuthoredError if there is an attribute of another name.
    void AllowOnly(std::initializer_list<std::string_view> names) const;
    std::string Where() const;  // "templates/Button.xml:12"
};

// A wrong name, type or target in an authored file: the text begins with file and line.
class AuthoredError : public std::exception {
  public:
    AuthoredError(const Node& node, std::string_view what);
    const char* what() const noexcept override { return _text.c_str(); }

  private:
    std::string _text;
};

// ReadNode reads an asset, such as "scenes/Map.xml". ParseNode reads a text; its errors give `name` as the
// file. Both throw AuthoredError. `namedBy`: the element that names the asset; if the asset is missing, the
// error gives the line of this element.
Node ReadNode(const std::string& path, const Node* namedBy = nullptr);
Node ParseNode(std::string_view text, const std::string& name);

}  // namespace engine
