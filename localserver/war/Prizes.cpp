/*
 * Pays war prizes for finished weeks as debts noted in the profiles. Decide acts when the week has
 * changed since its last call and ends the unpaid weeks from the oldest on. EndWeek ranks the
 * players and moves each one's week forward, so that no week is paid twice.
 */
#include "war/Prizes.h"

#include "base/Calendar.h"
#include "people/Ranking.h"
#include "play/ClockAhead.h"
#include "play/Debts.h"
#include "play/Gauntlet.h"
#include "play/Request.h"
#include "play/World.h"
#include "state/Profile.h"
#include "war/Raiders.h"
#include "war/Standing.h"

#include <algorithm>
#include <limits>
#include <set>
#include <string>
#include <utility>

namespace {

using Calendar::Week;

// The first week whose prize the player has not got yet.
std::int64_t WeekOf(const Profile& player) {
    // Without a week, EndWeek passes the player over, and he does not lower the minimum in Decide.
    return player.Notes.War.Week.value_or(std::numeric_limits<std::int64_t>::max());
}

void Note(const World& world, Profile& player, std::int64_t when, int place) {
    Debts::Note(player, when, "Weekly war reward: place " + std::to_string(place) + ".",
                Prizes::Of(world.Rules["war_weekly"]["rewards"], place));
}

void EndWeek(World& world, std::int64_t week) {
    const std::int64_t end = Week.StartOf(week + 1);
    // Raids until the last second of the week still change scores, so they must precede the
    // ranking.
    Raiders::ComeToAbsent(world, end - 1);
    const Ranking ranking = Ranking::OfWar(world);
    for (std::size_t place = 0; place < ranking.Rows().size(); ++place) {
        auto player = world.Profiles->Find(ranking.Rows()[place].UserID);
        if (!player || WeekOf(*player) > week) continue;
        player->Notes.War.Week = week + 1;
        Note(world, *player, end, int(place) + 1);
        world.Profiles->Keep(std::move(*player));
    }
}

}  // namespace

namespace Prizes {

Json Of(const Json& table, int place) {
    // The first key not below the place wins: with keys 1, 3 and 10, place 2 gets the rewards of
    // 3, and place 11 gets null.
    for (const auto& [worst, rewards] : table.AsMembers())
        if (place <= std::stoi(worst)) return rewards;
    return {};
}

void Decide(World& world, std::int64_t now) {
    const std::int64_t week = Week.NumberAt(now);
    if (std::exchange(world.WarWeek, week) == week) return;
    const std::set<int> competitors = world.Profiles->Competitors();
    for (const int userID : competitors)
        if (Profile player = *world.Profiles->Find(userID); ClockAhead::PutRight(player, now))
            world.Profiles->Keep(std::move(player));
    Gauntlet::EndRound(world, now);
    std::int64_t next = week;
    for (const int userID : competitors) next = std::min(next, WeekOf(world.Profiles->All().at(userID)));
    // If 97 is the oldest unpaid week in week 100, then 97, 98 and 99 end in turn, unless
    // MostWeeks cuts off the earliest.
    for (next = std::max(next, week - Calendar::MostWeeks); next < week; ++next) EndWeek(world, next);
}

void TakeOver(Request& request) {
    // Leaves 0 behind, so that a second call pays nothing.
    const int place = std::exchange(request.Player.Notes.War.OlderPrize, 0);
    if (place == 0) return;
    Note(request.Game, request.Player, request.Now - Week.Passed(request.Now), place);
}

}  // namespace Prizes
