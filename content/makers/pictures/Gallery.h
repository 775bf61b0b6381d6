#pragma once

#include "common/Canvas.h"
#include "pictures/Palette.h"

#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <string>

class Shapes;

// The descriptions of all pictures: scenes, and what stands in them.
class Gallery {
  public:
    Gallery(const std::filesystem::path& file, const Palette& palette);

    const std::map<std::string, pugi::xml_node>& Pictures() const { return _pictures; }
    // Gives the silhouettes that are drawn in the file itself.
    void AddShapesTo(Shapes& shapes) const;
    // Everything that the picture's look depends on.
    std::string Recipe(const std::string& name) const;
    // What the picture is about, without its scene.
    art::Canvas PaintIcon(const std::string& name, const Shapes& shapes, int pixels) const;
    art::Canvas Paint(const std::string& name, const Shapes& shapes, int pixels) const;

  private:
    pugi::xml_node SceneOf(pugi::xml_node picture) const;

    pugi::xml_document _document{};
    const Palette& _palette;
    std::map<std::string, pugi::xml_node> _pictures{};
    std::map<std::string, pugi::xml_node> _scenes{};
};
