#include "play/ClockAhead.h"

#include "base/Calendar.h"
#include "state/Profile.h"

#include <algorithm>
#include <utility>

namespace {

using Calendar::Hour;

// No number of anything else is as large as a time, whatever the clock says now: after a night without a
// battery it may begin with 1970.
constexpr std::int64_t FirstTime = 1'000'000'000;

// Whatever comes later than now comes so much earlier.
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

// Raiders come also while the player is away, and the next one is never a week off.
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
    // When the player was last here. A clock that is put right by minutes costs nobody anything.
    const std::int64_t hours = notes.There - now / Hour;
    if (hours < 2) return BringRaidersBack(notes.War, now) || hasPrizes;
    notes.There = now / Hour;
    // The row of the player's days goes on.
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
