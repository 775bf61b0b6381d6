#include "war/Raiders.h"

#include "frame/World.h"
#include "people/People.h"
#include "play/Request.h"
#include "war/Opponents.h"
#include "war/Raids.h"
#include "war/Standing.h"

#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

namespace {

constexpr std::int64_t Hour = 3600;
constexpr int ShortestWait = 9, LongestWait = 15;  // hours from one raid to the next
constexpr int MostWhileAway = 3;                   // after that there is nothing to fetch
constexpr int Neighbours = 6;                      // of like score, of whom one comes

std::int64_t Wait(Profile& player) {
    return (ShortestWait + player.Roll(LongestWait - ShortestWait + 1)) * Hour;
}

int Raider(Request& request) {
    Profile& player = request.Player;
    const int score = Standing::ScoreOf(player);
    std::vector<std::pair<std::int64_t, int>> villagers;
    for (int userID = Villagers::FirstID; userID < Villagers::FirstID + Villagers::Number; ++userID)
        if (!request.Game.Clans.AreTogether(userID, player.UserID))
            villagers.emplace_back(std::abs(Villagers::ScoreOf(userID) - score), userID);
    std::ranges::sort(villagers);
    return villagers[std::size_t(player.Roll(Neighbours))].second;
}

void Raid(Request& request, std::int64_t when) {
    Profile& player = request.Player;
    const int userID = Raider(request);
    // In hundredths: even for equals and beginners, and never certain.
    const int strength = std::max(Opponents::StrengthOf(player), Villagers::LeastLevel);
    const int chance = std::clamp(50 + 10 * (Villagers::LevelOf(userID) - strength), 15, 85);
    const bool isHeld = player.Roll(100) >= chance;
    const auto raider = People::ProfileOf(request.Game, userID);
    Standing::AddReport(player,
                        Raids::Suffer(request.Game, player, *raider,
                                      Opponents::StakesOf(Standing::ScoreOf(*raider), player), isHeld, when));
}

}  // namespace

namespace Raiders {

void Come(Request& request) {
    Profile& player = request.Player;
    std::int64_t next = std::as_const(player.Notes.War)["next"].Int();
    if (next > request.Now || !request.Game.Keeps.IsReady(player)) return;
    const int most = Standing::MayRaid(player) ? MostWhileAway : 0;  // beginners know of no war yet
    for (int raids = 0; next != 0 && next <= request.Now && raids < most; ++raids) {
        Raid(request, next);
        next += Wait(player);
    }
    if (next <= request.Now) next = request.Now + Wait(player);
    player.Notes.War["next"] = next;
}

}  // namespace Raiders
