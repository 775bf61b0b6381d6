#pragma once

#include "common/Canvas.h"
#include "pictures/CardList.h"

#include <filesystem>

class Palette;
class PartList;
class Shapes;

// Puts finished parts together as the client does, for a developer who judges them.
class Samples {
  public:
    Samples(const PartList& parts, const Shapes& shapes, const Palette& palette, std::filesystem::path build)
        : _parts(parts), _shapes(shapes), _palette(palette), _build(std::move(build)) {}

    // The face of a card, 500 by 715.
    art::Canvas Face(const ListedCard& card) const;
    // A box with controls, on a picture of 1280 by 720 pixels.
    art::Canvas Box() const;

  private:
    art::Canvas Part(const std::string& name, glm::ivec2 size = {0, 0}) const;
    void Write(art::Canvas& canvas, const std::string& text, glm::vec2 at, const std::string& font, int size,
               const std::string& colour) const;

    const PartList& _parts;
    const Shapes& _shapes;
    const Palette& _palette;
    std::filesystem::path _build;
};
