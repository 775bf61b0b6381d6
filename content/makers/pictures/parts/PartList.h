#pragma once

#include "common/Canvas.h"

#include <filesystem>
#include <pugixml.hpp>
#include <string>
#include <vector>

class Gallery;
class Palette;
class Shapes;

// The parts of the interface and how each is stretched.
class PartList {
  public:
    PartList(const std::filesystem::path& file, const Palette& palette, const Gallery& gallery,
             const Shapes& shapes);

    struct Part {
        std::string Name{};
        // The folder of the part's picture, relative to that of the built content.
        std::string Folder{};
        // Which contact sheet shows it.
        std::string Group{};
        // Pixels at the left, top, right and bottom that keep their size.
        glm::ivec4 Border{0};
        glm::ivec2 Size{0};
        pugi::xml_node Node{};
    };

    const std::vector<Part>& Parts() const { return _parts; }
    std::string Recipe(const Part& part) const;
    art::Canvas Paint(const Part& part) const;
    // Sizes and borders of the parts in the folder shipped/ui, for the client.
    std::string Table() const;

  private:
    void Add(const pugi::xml_node& part);

    const Palette& _palette;
    const Gallery& _gallery;
    const Shapes& _shapes;
    pugi::xml_document _document{};
    // Parts with their variables replaced.
    pugi::xml_document _resolved{};
    std::vector<Part> _parts{};
};
