/*
 * Reads the attributes of one XML element as text, numbers or colours, with the caller's value
 * standing in for a missing attribute. Colours are looked up in the palette.
 */
#include "pictures/Words.h"

#include "pictures/Palette.h"

#include <cstdio>
#include <pugixml.hpp>
#include <stdexcept>

bool Words::Has(const char* name) const { return bool(_node.attribute(name)); }

std::string Words::Text(const char* name, const std::string& otherwise) const {
    return _node.attribute(name).as_string(otherwise.c_str());
}

float Words::Number(const char* name, float otherwise) const {
    return _node.attribute(name).as_float(otherwise);
}

glm::vec2 Words::Pair(const char* name, glm::vec2 otherwise) const {
    if (!Has(name)) return otherwise;
    glm::vec2 result(0);
    // "3 5" gives (3, 5) and "3" gives (3, 3). An attribute that is there but does not start with
    // a number throws instead of falling back.
    const int read = std::sscanf(_node.attribute(name).value(), "%f %f", &result.x, &result.y);
    if (read < 1) throw std::runtime_error(std::string("no numbers in ") + name);
    return read == 1 ? glm::vec2(result.x) : result;
}

art::Light Words::Colour(const char* name, art::Light otherwise) const {
    return Has(name) ? _palette.Find(_node.attribute(name).value()) : otherwise;
}

art::Light Words::NamedColour(const std::string& name) const { return _palette.Find(name); }
