#pragma once

#include "common/Canvas.h"
#include "pictures/CardList.h"
#include "pictures/Palette.h"

#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <string>

class Shapes;

// The descriptions of all pictures: scenes, and what stands in them.
class Gallery {
  public:
    Gallery(const std::filesystem::path& file, const Palette& palette, std::filesystem::path cutouts = {});

    const std::map<std::string, pugi::xml_node>& Pictures() const { return _pictures; }
    // The folder of each picture, by its card's type or as the picture says itself; none for pictures that
    // only show inside parts of the interface. Throws for a card without a picture, for a picture that two
    // cards use, for one that nothing uses, and for a card's picture that names a folder itself.
    std::map<std::string, std::string> Folders(const std::vector<ListedCard>& cards) const;
    // Adds the silhouettes that the file itself draws.
    void AddShapesTo(Shapes& shapes) const;
    std::string ShapeRecipe() const;
    // Everything that the picture's look depends on, besides shapes and palette.
    std::string Recipe(const std::string& name) const;
    // What the picture is about, without its scene.
    art::Canvas PaintIcon(const std::string& name, const Shapes& shapes, int pixels) const;
    art::Canvas Paint(const std::string& name, const Shapes& shapes, int pixels) const;

  private:
    pugi::xml_node SceneOf(pugi::xml_node picture) const;

    pugi::xml_document _document{};
    const Palette& _palette;
    std::filesystem::path _cutouts;
    std::map<std::string, pugi::xml_node> _pictures{};
    std::map<std::string, pugi::xml_node> _scenes{};
};
