#include "play/ClockAhead.h"

#include "base/Calendar.h"
#include "state/Profile.h"

#include <algorithm>
#include <utility>

namespace {

using Calendar::Hour;

// Stored numbers above this one are times, smaller ones are not. Needed when the clock shows a date near
// 1970, as after a dead battery.
constexpr std::int64_t FirstTime = 1'000'000'000;

// Moves all times in the future by `seconds` towards now.
Json Earlier(const Json& value, std::int64_t seconds, std::int64_t now) {
    if (value.IsList()) {
        Json::Items items;
        for (const Json& item : value.AsItems()) items.push_back(Earlier(item, seconds, now));
        return items;
    }
    if (value.IsObject()) {
        Json object = Json::Object();
        for (const auto& [key, member] : value.AsMembers()) object[key] = Earlier(member, seconds, now);
        return object;
    }
    return value.Int() > std::max(now, FirstTime) ? Json(value.Int() - seconds) : value;
}

// Moves the times of the war back if the next raid by a villager is more than a week ahead, which only a
// wrong clock can cause. If the clock was wrong while the player was away, `Notes.There`, the time of his
// last visit, does not show the fault: villagers also raid absent players.
bool BringRaidersBack(WarRecord& war, std::int64_t now) {
    const std::int64_t wait = war.NextRaider.value_or(0) - now;
    if (wait <= Calendar::Week.Length) return false;
    war = WarRecord(Earlier(war.Save(), wait, now));
    return true;
}

}  // namespace

bool ClockAhead::PutRight(Profile& player, std::int64_t now) {
    Notes& notes = player.Notes;
    const std::int64_t week = Calendar::Week.NumberAt(now);
    const bool hasPrizes = notes.GauntletWeek > week || notes.War.Week.value_or(0) > week;
    if (hasPrizes) {
        notes.GauntletWeek = std::min(notes.GauntletWeek, week);
        if (notes.War.Week) notes.War.Week = std::min(*notes.War.Week, week);
    }
    // The hours by which the player's last visit lies ahead. Less than two hours are ignored.
    const std::int64_t hours = notes.There - now / Hour;
    if (hours < 2) return BringRaidersBack(notes.War, now) || hasPrizes;
    notes.There = now / Hour;
    // Keeps the player's streak of daily logins.
    notes.Login.Day = std::min(notes.Login.Day, Calendar::Day.NumberAt(now));
    Json kept = notes.Save();
    for (const char* waits : {"rations", "jobs", "video", "keep", "war", "helped"})
        if (kept.Has(waits)) kept[waits] = Earlier(Json(kept[waits]), hours * Hour, now);
    notes = Notes(kept);
    for (auto& [id, hero] : player.Heroes)
        if (hero.RestedAt > std::max(now, FirstTime)) hero.RestedAt -= hours * Hour;
    if (!player.Battle.IsNull())
        player.Battle["occasion"] = Earlier(player.Battle["occasion"], hours * Hour, now);
    return true;
}
