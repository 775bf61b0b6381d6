#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace pugi {
class xml_node;
}

namespace art {

// Somebody who is cut out for a painting: <figure model="archer" clip="attack_03" time="0.4" look="40"
// above="10"/>. The figure maker takes him at that moment, the picture maker gives him the light of its
// scene.
struct Cutout {
    // The figure's picture has two squares of this size: its colours, and beside them where its surface looks
    // to.
    static constexpr int Pixels = 800;

    explicit Cutout(const pugi::xml_node& figure);
    // All that a list of paintings asks for, by the names of their files.
    static std::map<std::string, Cutout> FindAll(const std::filesystem::path& paintings);

    std::string FileName() const;

    std::string Model{};
    std::string Clip{};
    float Time = 0;
    float Look = 0;   // degrees that the figure looks to the right, 0 at the viewer
    float Above = 0;  // degrees that the viewer looks down
};

}  // namespace art
