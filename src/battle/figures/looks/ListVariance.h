#pragma once
#include "battle/figures/looks/Variance.h"

// Shows one look of a list. The server may choose a look that has a name.
class ListVariance : public Variance {
  public:
    int32_t FinalIndex = -1;  // the index of the look that is shown

    bool HasOption(std::string_view name) const override;
    std::optional<std::vector<std::string>> GetOptions() const override;

  protected:
    // The names in the order of the list; empty for a gap.
    virtual std::vector<std::string> Names() const { return {}; }
    int32_t Forced() const;  // -1: no look has the forced name
    // The index of a look picked by the hash; Forced() if ForceOption is set.
    int32_t Choose(const XXHash& hash, size_t count) const;
};
