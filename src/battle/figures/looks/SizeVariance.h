#pragma once
#include "battle/figures/looks/ListVariance.h"
#include "engine/core/Object.h"

// Makes a part one of several sizes. Their names are the numbers: "1.25".
class SizeVariance : public ListVariance {
  public:
    std::vector<float> Sizes{};
    engine::Ref<engine::Object> SizeTransform{};

    void Select(const XXHash& hash) override;

  protected:
    std::vector<std::string> Names() const override;
};
