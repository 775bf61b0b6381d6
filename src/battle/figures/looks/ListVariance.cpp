/*
 * Turns a list of names into an index for the derived classes, which supply the list through
 * Names(). An empty name stands for a gap: it has a place in the list, but cannot be asked for by
 * name.
 */
#include "battle/figures/looks/ListVariance.h"

#include "engine/authored/Registry.h"

#include <algorithm>

AUTHORED(ListVariance, Variance);

bool ListVariance::HasOption(std::string_view name) const {
    const std::vector<std::string> names = Names();
    return !name.empty() && std::find(names.begin(), names.end(), name) != names.end();
}

std::optional<std::vector<std::string>> ListVariance::GetOptions() const {
    std::vector<std::string> options;
    // Looks with the same name are offered once, at the place of the first.
    for (std::string& name : Names())
        if (std::find(options.begin(), options.end(), name) == options.end())
            options.push_back(std::move(name));
    return options;
}

int32_t ListVariance::Forced() const {
    const std::vector<std::string> names = Names();
    const auto found = std::find(names.begin(), names.end(), ForceOption);
    return found == names.end() ? -1 : static_cast<int32_t>(found - names.begin());
}

int32_t ListVariance::Choose(const XXHash& hash, size_t count) const {
    // A forced name that is not in the list gives -1, not a random look.
    return ForceOption.empty() ? Draw(hash, count) : Forced();
}
