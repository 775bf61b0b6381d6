/*
 * Decides which part of a unit is active, and describes the possible choices as JSON. Process()
 * only switches parts on or off and hides their looks; the variances show a look when they select
 * afterwards. A look asked for by name reaches them through ForceOption.
 */
#include "battle/figures/looks/MeshVarianceGroup.h"

#include "battle/figures/looks/Variance.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/OrderedMap.h"
#include "foundation/records/HashFunction.h"
#include "foundation/text/Util.h"

#include <set>

AUTHORED(MeshVarianceGroup, Component, ShortID, GroupName, DefaultOption);

namespace {

constexpr int32_t ChoiceSalt = 45234545;

}  // namespace

std::vector<Variance*> MeshVarianceGroup::Variances() const {
    // Process() has switched the children off by now, so the search must include inactive parts.
    return Host().GetAllBelow<Variance>(engine::Parts::All);
}

void MeshVarianceGroup::Process(const Options& options, const XXHash& hash) {
    // Also hides children without a variance, which nothing below switches on again.
    for (engine::Object* part : Host().Children()) part->SetActive(false);
    const auto option = options.find(GroupName);
    if (option != options.end() && option->second.starts_with('_'))
        return ShowPartWith(std::string_view(option->second).substr(1));

    std::string_view chosen;
    if (option != options.end()) {
        const auto names = Util::Split(option->second, ',');
        // A name is picked by the hash, so the same hash and option give the same part.
        const int32_t pick = hash.RangeInt(0, static_cast<int32_t>(names.size()), ChoiceSalt);
        if (!names.empty()) chosen = names[static_cast<size_t>(pick)];
    }
    for (Variance* variance : Variances()) {
        engine::Object& part = variance->Host();
        // The default counts only if the group has no option at all. An option with an unknown
        // name hides every part.
        part.SetActive(option == options.end() ? DefaultOption == &part : part.Name() == chosen);
        variance->DisableAll();
    }
}

void MeshVarianceGroup::ShowPartWith(std::string_view look) {
    Variance* chosen = nullptr;
    for (Variance* variance : Variances()) {
        // The first variance that has the look wins; later ones with the same look are hidden like
        // the rest.
        if (!chosen && variance->HasOption(look)) {
            chosen = variance;
            chosen->ForceOption = look;
        }
        variance->Host().SetActive(false);
        variance->DisableAll();
    }
    // Comes after the loop, since another variance on the same object would switch it off again.
    // If none has the look, all stay hidden.
    if (chosen) chosen->Host().SetActive(true);
}

void MeshVarianceGroup::AddToJSON(engine::JsonWriter& options, const std::string& model) const {
    struct Part {
        std::string ID{};
        std::vector<std::string> Looks{};
    };
    engine::OrderedMap<std::string, Part> parts;
    std::set<std::string> known;
    bool hasDefault = false;
    for (const Variance* variance : Host().GetAllBelow<Variance>()) {
        if (variance->IgnoreInAdmin) continue;
        // A repeated ID is only reported; the variance is still written.
        if (!known.insert(variance->ShortID).second)
            engine::LogError("Duplicate variance option ID: " + model + " - " + GroupName + " - " +
                             variance->ShortID);
        // A variance without options, such as one of colours, adds no entry. Variances whose
        // objects share a name share an entry: their looks add up, and the last ID stays.
        if (const auto looks = variance->GetOptions()) {
            Part& part = parts[variance->Host().Name()];
            part.ID = variance->ShortID;
            part.Looks.insert(part.Looks.end(), looks->begin(), looks->end());
        }
        // The default is named only if it carries a variance that is listed here.
        hasDefault |= DefaultOption == &variance->Host();
    }

    options.Key(GroupName).BeginObject().Member("id", ShortID);
    // Tells that the group shows something even when nothing is chosen.
    if (DefaultOption) options.Member("always", "1");
    if (!parts.empty()) {
        options.Key("options").BeginObject();
        for (const auto& [name, part] : parts) {
            // Gives, for example, "horned": {"id": "h", "soptions": ["iron", "gold"]}.
            options.Key(name).BeginObject().Member("id", part.ID).Key("soptions").BeginArray();
            for (const std::string& look : part.Looks) options.Value(look);
            options.EndArray().EndObject();
        }
        options.EndObject();
    }
    if (hasDefault) options.Member("default", DefaultOption->Name());
    options.EndObject();
}
