/*
 * Shows one object of a list and hides the rest. Variances that must show each part at least once
 * also enter a list under their ShortID while they select; after the last one, FinalizeOnePerLevel
 * fills gaps with the parts that are still unseen.
 */
#include "battle/figures/looks/MeshVariance.h"

#include "engine/authored/Registry.h"
#include "engine/data/OrderedMap.h"
#include "foundation/records/HashFunction.h"
#include "foundation/text/UtilString.h"

#include <set>
#include <utility>

AUTHORED(MeshVariance, ListVariance, Meshes, RequireOnePerLevel);

namespace {

// Shared by all variances, and kept until it is forgotten or finalized.
engine::OrderedMap<std::string, std::vector<engine::Ref<MeshVariance>>> onePerLevel;

}  // namespace

std::vector<std::string> MeshVariance::Names() const {
    std::vector<std::string> names;
    for (const auto& mesh : Meshes) names.push_back(mesh ? mesh->Name() : std::string());
    return names;
}

bool MeshVariance::Has(int32_t index) const {
    return index >= 0 && index < static_cast<int32_t>(Meshes.size()) && Meshes[static_cast<size_t>(index)];
}

// An index of -1 means that nothing was selected, which does not count as a gap.
bool MeshVariance::ShowsGap() const { return FinalIndex >= 0 && !Has(FinalIndex); }

void MeshVariance::Show(int32_t index) {
    FinalIndex = index;
    if (Has(index)) Meshes[static_cast<size_t>(index)]->SetActive(true);
}

void MeshVariance::Select(const XXHash& hash) {
    if (Meshes.empty()) return;
    // Show() only switches on, so the other parts must be off first.
    DisableAll();
    Show(Choose(hash, Meshes.size()));
    if (RequireOnePerLevel && !ShortID.empty()) onePerLevel[ShortID].emplace_back(*this);
}

void MeshVariance::DisableAll() {
    for (const auto& mesh : Meshes)
        if (mesh) mesh->SetActive(false);
}

// ---- showing every part at least once ---------------------------------------------------------------------

void MeshVariance::ForgetOnePerLevel() { onePerLevel.Clear(); }

void MeshVariance::FinalizeOnePerLevel(const XXHash& hash) {
    // Takes the groups out and leaves the shared list empty, so a second call does nothing.
    for (auto& [name, group] : std::exchange(onePerLevel, {})) {
        // Members may have been destroyed since they selected.
        std::erase_if(group, [](const auto& variance) { return !variance; });
        if (!group.empty()) ShowMissing(group, hash, UtilString::GetStableHashCode(name));
    }
}

// Shows each missing part on a member of the group that shows a gap now and has this part.
void MeshVariance::ShowMissing(const Group& group, const XXHash& hash, int32_t salt) {
    // The first member's list stands for the whole group. With the list rock, stump, gap and
    // members that show rock, gap and gap, only stump (1) is missing, and one of the two gaps
    // becomes a stump.
    std::set<int32_t> missing;
    for (int32_t i = 0; i < static_cast<int32_t>(group[0]->Meshes.size()); ++i)
        if (group[0]->Has(i)) missing.insert(i);
    for (const auto& variance : group) missing.erase(variance->FinalIndex);
    for (const int32_t index : missing) {
        // Collected anew for each part, because a member that was just filled no longer shows a
        // gap.
        Group free;
        for (const auto& variance : group)
            if (variance->ShowsGap() && variance->Has(index)) free.push_back(variance);
        if (free.empty()) continue;
        free[static_cast<size_t>(hash.RangeInt(0, static_cast<int32_t>(free.size()), salt))]->Show(index);
    }
}
