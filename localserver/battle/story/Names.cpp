/*
 * Turns the names that levels use for units into the ids of units in the current battle. Find
 * serves callers that need the units themselves, while Resolve rewrites a whole element and gives
 * null when nobody is left to show it. Both go through FindOne; speakers are filtered further,
 * because the fallen normally do not talk.
 */
#include "battle/story/Names.h"

#include "battle/rules/BattleState.h"

#include <algorithm>

namespace {

std::vector<int> FindOne(const std::string& name, const BattleState& now) {
    const auto collect = [&](auto&& isMeant) {
        std::vector<int> units;
        for (const Unit& unit : now.Units)
            if (unit.Stands() && isMeant(unit)) units.push_back(unit.ID);
        return units;
    };
    if (name == "allies") return collect([](const Unit& unit) { return unit.Owner == Side::Player; });
    if (name == "enemies") return collect([](const Unit& unit) { return unit.Owner == Side::Enemy; });
    if (name == "all") return collect([](const Unit& unit) { return unit.Owner != Side::None; });
    if (name == "first") {
        const auto heroes =
            collect([](const Unit& unit) { return unit.IsHero() && unit.Owner == Side::Player; });
        return heroes.empty() ? heroes : std::vector{heroes.front()};
    }
    // The group words above are tested first and mean only units that stand. A unit's own name
    // also finds it when it has fallen, as long as it is not gone.
    const Unit* unit = now.Find(name);
    return unit && !unit->IsGone ? std::vector{unit->ID} : std::vector<int>{};
}

std::vector<int> FindSpeaker(const std::string& name, const BattleState& now, bool isOver) {
    std::vector<int> units = FindOne(name, now);
    if (!isOver) std::erase_if(units, [&](int unit) { return now.Find(unit)->Life <= 0; });
    return units;
}

// Replaces the speaker's name in a line such as "nib|My map!|ORC" by the id of his unit.
Json ResolveLine(const std::string& line, const std::string& last, const BattleState& now, bool isOver) {
    const std::string name = line.substr(0, line.find('|'));
    std::vector<int> units = FindSpeaker(name, now, isOver);
    // The unit that has just fallen may still say its last words, even if it is gone already.
    if (const Unit* fallen = now.Find(name); name == last && units.empty() && fallen) units = {fallen->ID};
    return units.empty() ? Json() : Json(std::to_string(units.front()) + line.substr(name.size()));
}

}  // namespace

namespace Names {

std::vector<int> Find(const Json& names, const BattleState& now) {
    if (!names.IsList()) return FindOne(names.Text(), now);
    // Nothing removes duplicates: a unit that two of the names mean is listed twice.
    std::vector<int> units;
    for (const Json& name : names.AsItems())
        std::ranges::copy(FindOne(name.Text(), now), std::back_inserter(units));
    return units;
}

Json Resolve(Json element, const BattleState& now, bool isOver) {
    if (element.Has("hid")) {
        const std::vector<int> units =
            element.Has("txt") ? FindSpeaker(element["hid"].Text(), now, isOver) : Find(element["hid"], now);
        if (units.empty()) return {};
        // The shape is kept: "enemies" alone becomes the id of the first enemy, but ["enemies"]
        // becomes a list of all their ids.
        element["hid"] = element["hid"].IsList() ? Json::ListOf(units) : Json(units.front());
    }
    if (element.Has("tlk")) {
        Json lines = Json::List();
        const std::string last = element["last"].Text();
        // "last" is a hint from Scene::FindDue for this function, so it is taken out of the
        // element once it is read.
        element.Remove("last");
        for (const Json& line : element["tlk"].AsItems())
            if (Json resolved = ResolveLine(line.Text(), last, now, isOver); !resolved.IsNull())
                lines.Add(std::move(resolved));
        if (lines.Size() == 0) return {};
        element["tlk"] = std::move(lines);
    }
    return element;
}

}  // namespace Names
