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
bool BringRaidersBack(Json& war, std::int64_t now) {
    const std::int64_t wait = std::as_const(war)["next"].Int() - now;
    if (wait <= Calendar::Week.Length) return false;
    war = Earlier(war, wait, now);
    return true;
}

}  // namespace

bool ClockAhead::PutRight(Profile& player, std::int64_t now) {
    Notes& notes = player.Notes;
    const std::int64_t week = Calendar::Week.NumberAt(now);
    const bool hasPrizes = notes.GauntletWeek > week || std::as_const(notes.War)["week"].Int() > week;
    if (hasPrizes) {
        notes.GauntletWeek = std::min(notes.GauntletWeek, week);
        if (notes.War.Has("week")) notes.War["week"] = std::min(notes.War["week"].Int(), week);
    }
    // When the player was last here. A clock that is put right by minutes costs nobody anything.
    const std::int64_t hours = notes.There - now / Hour;
    if (hours < 2) return BringRaidersBack(notes.War, now) || hasPrizes;
    notes.There = now / Hour;
    if (const std::int64_t today = Calendar::Day.NumberAt(now);
        std::as_const(notes.Login)["day"].Int() > today)
        notes.Login["day"] = today;  // the row of his days goes on
    for (Json* waits : {&notes.Rations, &notes.Jobs, &notes.Video, &notes.Keep, &notes.War, &notes.Helped})
        *waits = Earlier(*waits, hours * Hour, now);
    for (auto& [id, hero] : player.Heroes) hero = Earlier(hero, hours * Hour, now);
    if (!player.Battle.IsNull())
        player.Battle["occasion"] = Earlier(player.Battle["occasion"], hours * Hour, now);
    return true;
}
