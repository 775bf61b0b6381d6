#pragma once
#include "battle/scene/level/LevelTemplateOption.h"

#include <memory>

namespace engine {
class Texture;
}

// Gives the ground of its object the chosen picture, which tells where each soil lies.
// No asset uses it yet.
class LevelTemplateOptionSplatMap : public LevelTemplateOption {
  public:
    std::vector<std::shared_ptr<engine::Texture>> SplatMaps{};

    void AddToJSON(Groups& groups) const override;
    bool SetDisplayed(const Names& chosen) override;
};
