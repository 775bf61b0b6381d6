#pragma once
#include "battle/figures/looks/SurfaceVariance.h"

#include <memory>

namespace engine {
class Material;
}

// Covers parts with one of several materials.
// No asset uses it yet.
class MaterialVariance : public SurfaceVariance {
  public:
    engine::Ref<MaterialVariance> InheritSelectIndexFrom{};  // chooses for both: a hat that matches the coat
    std::vector<std::shared_ptr<engine::Material>> Materials{};

    void Select(const XXHash& hash) override;
    std::optional<std::vector<std::string>> GetOptions() const override;

  protected:
    std::vector<std::string> Names() const override;
};
