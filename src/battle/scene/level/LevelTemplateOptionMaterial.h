#pragma once
#include "battle/scene/level/LevelTemplateOption.h"

#include <memory>

namespace engine {
class Material;
}

// Gives the mesh of its object the chosen material: sand in place of grass. Without a choice the mesh keeps
// its material.
// No asset uses it yet.
class LevelTemplateOptionMaterial : public LevelTemplateOption {
  public:
    std::vector<std::shared_ptr<engine::Material>> Materials{},
        MaterialsHQ{};  // MaterialsHQ is for devices that can draw more

    void AddToJSON(Groups& groups) const override;
    bool SetDisplayed(const Names& chosen) override;
};
