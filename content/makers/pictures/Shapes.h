#pragma once

#include "common/Plane.h"

#include <filesystem>
#include <string>
#include <unordered_map>

// Where a silhouette stands on a square picture whose sides count 512.
struct Placing {
    std::string Icon{};
    glm::vec2 At{256, 256};
    float Size = 400;
    float Turn = 0;
    bool Flip = false;
    // Below 1 the shape is drawn flatter, as if it lay on the ground.
    float Flat = 1;
};

// The silhouettes of the icon package, drawn by rsvg-convert and kept as masks for the next build.
class Shapes {
  public:
    Shapes(const std::filesystem::path& package, std::filesystem::path kept);

    // A silhouette of our own, drawn like those of the package on a field of 512 by 512.
    void AddShape(const std::string& name, const std::string& body) { _bodies[name] = body; }

    // The drawing of a silhouette on a field of 512 by 512.
    const std::string& Body(const std::string& icon) const;

    // A mask of `pixels` by `pixels` with all these silhouettes.
    art::Plane Draw(const std::vector<Placing>& placings, int pixels) const;
    // A mask of any drawing: `body` is SVG on a field of width by height.
    art::Plane DrawSvg(const std::string& body, int width, int height) const;

  private:
    std::unordered_map<std::string, std::string> _bodies{};
    std::filesystem::path _kept;
};
