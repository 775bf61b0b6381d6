#pragma once
#include "battle/figures/looks/Variance.h"
#include "engine/core/Object.h"

// Shows one of several parts, or none where the list has a gap.
class MeshVariance : public Variance {
  public:
    std::vector<engine::Ref<engine::Object>> Meshes{};
    bool RequireOnePerLevel = false;  // among all of its ShortID on a board, every part is seen at least once

    int32_t FinalIndex = -1;  // what it shows

    void Select(const XXHash& hash) override;

    // For the obstacles of a board: emptied before the first one chooses, settled after the last one.
    static void ForgetOnePerLevel();
    static void FinalizeOnePerLevel(const XXHash& hash);
};
