#pragma once
#include "battle/figures/looks/ListVariance.h"
#include "engine/core/Object.h"

// Gives a part one of several sizes. The server names a size by its number: "1.25".
// No asset uses it yet.
class SizeVariance : public ListVariance {
  public:
    std::vector<float> Sizes{};
    engine::Ref<engine::Object> SizeTransform{};

    void Select(const XXHash& hash) override;

  protected:
    std::vector<std::string> Names() const override;
};
