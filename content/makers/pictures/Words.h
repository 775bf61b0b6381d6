#pragma once

#include "common/Canvas.h"

#include <string>

class Palette;
namespace pugi {
class xml_node;
}

// The attributes of one element of a picture's description.
class Words {
  public:
    Words(const pugi::xml_node& node, const Palette& palette) : _node(node), _palette(palette) {}

    bool Has(const char* name) const;
    std::string Text(const char* name, const std::string& otherwise = "") const;
    float Number(const char* name, float otherwise) const;
    // Two numbers, or one for both.
    glm::vec2 Pair(const char* name, glm::vec2 otherwise) const;
    art::Light Colour(const char* name, art::Light otherwise) const;
    // For a colour that is only a part of an attribute's text, as in "cloth:#A8283A".
    art::Light NamedColour(const std::string& name) const;

    const pugi::xml_node& Node() const { return _node; }

  private:
    const pugi::xml_node& _node;
    const Palette& _palette;
};
