#pragma once
#include "battle/figures/looks/ListVariance.h"
#include "engine/core/Object.h"

// Shows one of several parts, or none where the list has a gap.
class MeshVariance : public ListVariance {
  public:
    std::vector<engine::Ref<engine::Object>> Meshes{};
    // Lets each part show at least once on a board, if there are enough gaps: a part that no variance with
    // this ShortID shows takes the place of a gap.
    bool RequireOnePerLevel = false;

    void Select(const XXHash& hash) override;
    void DisableAll() override;

    // For the obstacles of a board: call the first before any of them is made, the second after the last one.
    static void ForgetOnePerLevel();
    static void FinalizeOnePerLevel(const XXHash& hash);

  protected:
    std::vector<std::string> Names() const override;

  private:
    using Group = std::vector<engine::Ref<MeshVariance>>;

    static void ShowMissing(const Group& group, const XXHash& hash, int32_t salt);
    bool Has(int32_t index) const;  // true for a part, false for a gap
    bool ShowsGap() const;
    void Show(int32_t index);
};
