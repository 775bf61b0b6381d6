/*
 * Loads named colours from XML into a map and answers lookups from it. A text that is no name
 * there is parsed as a colour, so callers can pass either kind.
 */
#include "pictures/Palette.h"

#include <pugixml.hpp>
#include <stdexcept>

Palette::Palette(const std::filesystem::path& file) {
    pugi::xml_document document;
    if (!document.load_file(file.c_str())) throw std::runtime_error("cannot read " + file.string());
    for (const pugi::xml_node colour : document.document_element().children("colour"))
        _colours[colour.attribute("name").value()] = art::ParseColour(colour.attribute("value").value());
}

art::Light Palette::Find(const std::string& name) const {
    const auto found = _colours.find(name);
    return found == _colours.end() ? art::ParseColour(name) : found->second;
}
