#pragma once
#include "battle/figures/looks/SurfaceVariance.h"
#include "engine/core/Color.h"

// Gives parts one of several colours, whatever their material is.
class ColorVariance : public SurfaceVariance {
  public:
    std::vector<engine::Color> Colors{};

    int32_t Priority() const override { return -10; }
    // None: the server cannot choose a colour.
    std::optional<std::vector<std::string>> GetOptions() const override { return {}; }
    void Select(const XXHash& hash) override;
};
