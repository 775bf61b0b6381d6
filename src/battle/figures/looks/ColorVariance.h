#pragma once
#include "battle/figures/looks/SurfaceVariance.h"
#include "engine/core/Color.h"

// Gives parts one of several colours, whatever material they have got before.
class ColorVariance : public SurfaceVariance {
  public:
    std::vector<engine::Color> Colors{};

    int32_t Priority() const override { return -10; }
    // The server cannot choose one.
    std::optional<std::vector<std::string>> GetOptions() const override { return {}; }
    void Select(const XXHash& hash) override;
};
