#pragma once
#include "battle/figures/looks/SurfaceVariance.h"

#include <memory>

namespace engine {
class Texture;
}

// Paints parts with one of several pictures.
// No asset uses it yet.
class TextureVariance : public SurfaceVariance {
  public:
    std::vector<std::shared_ptr<engine::Texture>> Textures{};

    void Select(const XXHash& hash) override;
    bool HasOption(std::string_view) const override { return false; }  // the server cannot choose a texture

  protected:
    std::vector<std::string> Names() const override;
};
