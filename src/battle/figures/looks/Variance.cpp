#include "battle/figures/looks/Variance.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "foundation/records/HashFunction.h"

#include <algorithm>

AUTHORED(Variance, Component, ShortID, IgnoreInAdmin, Offset);

void Variance::SelectAll(const engine::Object& model, const XXHash& hash) {
    std::vector<Variance*> variances = model.GetAllBelow<Variance>();
    std::stable_sort(variances.begin(), variances.end(),
                     [](const Variance* a, const Variance* b) { return a->Priority() > b->Priority(); });
    for (Variance* variance : variances)
        if (variance->Host().IsActive()) variance->Select(hash);
}

int32_t Variance::Draw(const XXHash& hash, size_t count) const {
    return hash.RangeInt(0, static_cast<int32_t>(count), Offset);
}
