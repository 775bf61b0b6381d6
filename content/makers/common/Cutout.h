#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace pugi {
class xml_node;
}

namespace art {

// A figure that is cut out for a painting: <figure model="archer" clip="attack_03" time="0.4" look="40"
// above="10"/>. The figure maker draws the model at that moment of the clip, and the picture maker gives it
// the light of the scene.
struct Cutout {
    // The picture of a figure holds two squares, each `Pixels` wide: the colours, and beside them the
    // directions in which the surface faces.
    static constexpr int Pixels = 800;

    explicit Cutout(const pugi::xml_node& figure);
    // All cutouts that a list of paintings asks for, by the names of their files.
    static std::map<std::string, Cutout> FindAll(const std::filesystem::path& paintings);

    std::string FileName() const;

    std::string Model{};
    std::string Clip{};
    float Time = 0;
    float Look = 0;   // degrees that the figure looks to the right, 0 at the viewer
    float Above = 0;  // degrees that the viewer looks down
};

}  // namespace art
