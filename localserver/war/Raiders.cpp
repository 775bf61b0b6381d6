/*
 * Lets villagers raid the keeps of players at times rolled in advance and stored in NextRaider.
 * Come catches up on the raids due for the player of a request, ComeToAbsent on those due in the
 * stored profiles. Both go through ComeUntil, which walks from one due time to the next.
 */
#include "war/Raiders.h"

#include "people/People.h"
#include "play/Request.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"
#include "state/Villagers.h"
#include "war/Keeps.h"
#include "war/Opponents.h"
#include "war/Raids.h"
#include "war/Standing.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <utility>
#include <vector>

namespace {

constexpr std::int64_t Hour = 3600;
constexpr int ShortestWait = 9, LongestWait = 15;  // hours from one raid to the next
// How many villagers are considered as raiders: those whose scores are nearest to the player's.
constexpr int Neighbours = 6;

std::int64_t Wait(Profile& player) {
    // The + 1 makes the longest wait possible: rolls from 0 to 6 give 9 to 15 hours.
    return (ShortestWait + player.Roll(LongestWait - ShortestWait + 1)) * Hour;
}

int Raider(const World& world, Profile& player) {
    const int score = Standing::ScoreOf(player);
    std::vector<std::pair<std::int64_t, int>> villagers;
    for (int userID = Villagers::FirstID; userID < Villagers::FirstID + Villagers::Number; ++userID)
        if (!world.Clans->AreTogether(userID, player.UserID))
            villagers.emplace_back(std::abs(Villagers::ScoreOf(userID) - score), userID);
    std::ranges::sort(villagers);
    // The pairs are sorted by distance in score, then by user id; at least Neighbours of them must
    // be left outside the clan.
    return villagers[std::size_t(player.Roll(Neighbours))].second;
}

void Raid(const World& world, Profile& player, std::int64_t when) {
    const int userID = Raider(world, player);
    // The raider's chance to win, in percent: 50 at equal strength, 10 for each level of difference, from 15
    // to 85.
    const int strength = std::max(Opponents::StrengthOf(player), Villagers::LeastLevel);
    // A raider of level 12 against strength 10 gets 70, so the keep holds on 30 of 100 rolls; at
    // level 15 the 100 is cut to 85.
    const int chance = std::clamp(50 + 10 * (Villagers::LevelOf(userID) - strength), 15, 85);
    const bool isHeld = player.Roll(100) >= chance;
    const auto raider = People::ProfileOf(world, userID);
    Json stakes = Opponents::StakesOf(Standing::ScoreOf(*raider), player);
    Standing::LayAside(player, stakes);
    Standing::AddReport(player, Raids::Suffer(world, player, *raider, stakes, isHeld, when));
}

void ComeUntil(const World& world, Profile& player, std::int64_t until) {
    std::optional<std::int64_t>& next = player.Notes.War.NextRaider;
    const bool isAtWar = Standing::MayRaid(player);  // beginners are not raided
    while (next && *next <= until) {
        const std::int64_t when = *next;
        if (isAtWar && !Standing::IsLeftInPeace(player, when)) Raid(world, player, when);
        // Counts from the due time, not the present, so a long absence can bring several raids,
        // each with its own time. A raid skipped in peace still moves the time on.
        next = when + Wait(player);
    }
}

}  // namespace

namespace Raiders {

void Come(Request& request) {
    Profile& player = request.Player;
    if (request.Game.Keeps->IsReady(player)) {
        ComeUntil(request.Game, player, request.Now);
        // After ComeUntil a time that was set lies ahead, so this starts only the first wait: a
        // keep just made ready is not raided at once.
        if (player.Notes.War.NextRaider.value_or(0) <= request.Now)
            player.Notes.War.NextRaider = request.Now + Wait(player);
    }
}

void ComeToAbsent(World& world, std::int64_t until) {
    std::vector<int> owners;
    // A player without a time is left out, as until + 1 is too late. The ids are gathered first,
    // so that no profile is stored during the walk over All().
    for (const auto& [userID, player] : world.Profiles->All())
        if (player.Notes.War.NextRaider.value_or(until + 1) <= until && world.Keeps->IsReady(player))
            owners.push_back(userID);
    for (const int userID : owners) {
        Profile player = *world.Profiles->Find(userID);
        ComeUntil(world, player, until);
        world.Profiles->Keep(std::move(player));
    }
}

}  // namespace Raiders
