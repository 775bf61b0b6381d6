#include "battle/figures/looks/SizeVariance.h"

#include "engine/authored/Registry.h"

#include <fmt/format.h>

AUTHORED(SizeVariance, ListVariance, Sizes, SizeTransform);

std::vector<std::string> SizeVariance::Names() const {
    std::vector<std::string> names;
    for (const float size : Sizes) names.push_back(fmt::format("{:.7g}", size));
    return names;
}

void SizeVariance::Select(const XXHash& hash) {
    if (Sizes.empty()) return;
    FinalIndex = Choose(hash, Sizes.size());
    if (FinalIndex >= 0 && SizeTransform)
        SizeTransform->Transform().SetLocalScale(Sizes[static_cast<size_t>(FinalIndex)]);
}
