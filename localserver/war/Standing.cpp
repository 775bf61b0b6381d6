/*
 * Keeps the war part of a player's profile: score, gold of the keep, raids under way and reports.
 * For the defender, a raid runs through LayAside and Await when it begins, and through EndStakes,
 * Defend and AddReport when it ends; the attacker's side goes through Attack and then Rank.
 * LayAside has to come before Await, which reads the "aside" that it writes. Reports stand with
 * the newest last, and Told is the time up to which the player knows them: HasNews, Tell,
 * AddReport and IsLeftInPeace all rely on it.
 */
#include "war/Standing.h"

#include "base/Calendar.h"
#include "people/Ranking.h"
#include "play/Request.h"
#include "play/World.h"
#include "state/Villagers.h"
#include "war/Keeps.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

using Calendar::Day, Calendar::Week;

constexpr int MostRefills = 5;  // refills on each day
// AddReport drops the oldest report beyond this number, so FindReport, HasHeldToday and
// IsLeftInPeace look back no further than that.
constexpr std::size_t MostReports = 30;

int RefillsToday(const Profile& player, std::int64_t now) {
    return player.Notes.War.Refills.On(Day.NumberAt(now));
}

// The score stays above 0, so that the player stays in the ranking.
void Move(Profile& player, std::int64_t score) {
    // A player without a score starts from FirstScore, so his first raid gives him one even if he
    // loses: 1000 - 20 is stored as 980. A loss of 20 from a score of 5 ends at 1. Rank takes a
    // stored score as the sign that he has taken part.
    player.Notes.War.Score = int(std::max<std::int64_t>(Standing::ScoreOf(player) + score, 1));
    player.HasNews = true;
}

}  // namespace

namespace Standing {

bool MayRaid(const Profile& player) {
    constexpr int Company = 3;
    return std::ranges::count_if(player.Heroes, [](const auto& hero) {
               return hero.second.Level >= Villagers::LeastLevel;
           }) >= Company;
}

// Adds up reports and running raids. A report that is both unknown and lost still counts once, and
// an attacker has at most one running raid here, since Aside is keyed by his id. Two unknown
// reports and one running raid make 3, which is enough.
bool IsLeftInPeace(const Profile& player, std::int64_t now) {
    constexpr int Enough = 3;
    const WarRecord& war = player.Notes.War;
    const auto weighs = [&](const Json& report) {
        const std::int64_t time = report["t"].Int();
        // A raid that was beaten off counts until the player has been told of it; a lost one
        // counts for a whole Day.Length, told or not.
        return time > war.Told || (report["w"].Int() == 0 && time + Day.Length > now);
    };
    const auto isUnderWay = [&](const auto& raid) { return raid.second.Until > now; };
    return std::ranges::count_if(war.Reports, weighs) + std::ranges::count_if(war.Aside, isUnderWay) >=
           Enough;
}

bool MayBeRaided(const World& world, const Profile& player, std::int64_t now) {
    return MayRaid(player) && world.Keeps->IsReady(player) && !IsLeftInPeace(player, now);
}

int ScoreOf(const Profile& player) { return player.Notes.War.Score.value_or(FirstScore); }

int StashOf(const Profile& player) { return player.Notes.War.Stash; }

// The place is 1 plus the number of players ahead. With equal scores the lower user id is ahead:
// of users 5 and 9 with 1000 each, (1000, -5) is greater than (1000, -9), so user 5 stands first.
int PlaceOf(const World& world, const Profile& player, const Profile* other) {
    const auto isAhead = [&](int userID, std::int64_t score) {
        return userID != player.UserID &&
               std::pair(score, -userID) > std::pair(std::int64_t(ScoreOf(player)), -player.UserID);
    };
    const Ranking ranking = Ranking::OfWar(world);
    // The score of `other` is counted here from his profile, so the loop must skip his row: it may
    // hold an older score, and he would count twice.
    int place = 1 + int(other && isAhead(other->UserID, ScoreOf(*other)));
    for (const Ranking::Row& row : ranking.Rows())
        if (!other || row.UserID != other->UserID) place += int(isAhead(row.UserID, row.Score));
    return place;
}

void Rank(Request& request) {
    Profile& player = request.Player;
    // Without a stored score the place is 0, which Section sends as -1, and no week is noted.
    player.WarPlace = player.Notes.War.Score ? PlaceOf(request.Game, player) : 0;
    if (player.WarPlace > 0) player.Notes.War.Week = Week.NumberAt(request.Now);
}

Json Section(const Profile& player, std::int64_t now) {
    return {{"wRank", player.WarPlace > 0 ? player.WarPlace : -1},
            {"wScore", ScoreOf(player)},
            {"wAWins", player.Notes.War.Attacks},
            {"wDWins", player.Notes.War.Defences},
            {"wGold", StashOf(player)},
            {"wDL", Week.Left(now)}};
}

// ---- raids ------------------------------------------------------------------------------------------------

void LayAside(Profile& player, Json& stakes) {
    // With 100 gold at stake and 60 in the keep, 60 is laid aside and the stash falls to 0, while
    // "gold" stays at 100. The stakes are changed in place, so this must run before they are
    // handed on to the battle.
    const int gold = int(std::min<std::int64_t>(stakes["gold"].Int(), StashOf(player)));
    stakes["aside"] = gold;
    player.Notes.War.Stash -= gold;
}

void Await(Profile& player, int attacker, const Json& stakes, std::int64_t now) {
    // This replaces an entry that the same attacker still has, so his earlier raid must have gone
    // through EndStakes first.
    player.Notes.War.Aside[attacker] = {.Gold = stakes["aside"].Int(), .Until = now + Day.Length};
}

void TakeBack(Profile& player, std::int64_t now) {
    // The entry stays, with its gold set to 0. If it were removed, EndStakes would fall back on
    // the "aside" of the stakes and count gold that the keep already has back. A second call adds
    // nothing for the same reason.
    for (auto& [attacker, stake] : player.Notes.War.Aside)
        if (stake.Until <= now) player.Notes.War.Stash += int(std::exchange(stake.Gold, 0));
}

std::int64_t EndStakes(Profile& player, int attacker, const Json& stakes) {
    // Taking the entry out also ends the raid for IsLeftInPeace. Call this once for each raid: a
    // second call would find no entry and return the amount from the stakes.
    const auto aside = player.Notes.War.Aside.extract(attacker);
    if (aside.empty())
        // A raid by a villager or on a villager's keep, or a raid that began on an older server.
        return stakes["aside"].Int(stakes["gold"].Int());
    return aside.mapped().Gold;
}

void Attack(Profile& player, bool isWon, std::int64_t score) {
    if (isWon) ++player.Notes.War.Attacks;
    Move(player, score);
}

// After a lost raid Raids::Suffer passes 0 as gold, because LayAside has already taken the stake
// out of the keep.
void Defend(Profile& player, bool isHeld, std::int64_t score, std::int64_t gold) {
    if (isHeld) ++player.Notes.War.Defences;
    Move(player, score);
    player.Notes.War.Stash += int(gold);
}

void AddReport(Profile& player, Json report) {
    // Clients show a report as new if its time is later than that of the last report they know.
    report["t"] = std::max(report["t"].Int(), player.Notes.War.Told + 1);
    std::vector<Json>& reports = player.Notes.War.Reports;
    reports.push_back(std::move(report));
    if (reports.size() > MostReports) reports.erase(reports.begin());
}

// The battle number tells apart several raids by one attacker. A report without "b" reads as -1.
// Raids::Settle uses the result to avoid charging the defender twice for one battle.
Json FindReport(const Profile& player, int attacker, int battle) {
    const std::vector<Json>& reports = player.Notes.War.Reports;
    const auto report = std::ranges::find_if(
        reports, [&](const Json& one) { return one["u"].Int() == attacker && one["b"].Int(-1) == battle; });
    return report == reports.end() ? Json() : *report;
}

// The day here is a span of Day.Length back from now, not the calendar day that the refills use.
bool HasHeldToday(const Profile& player, int attacker, std::int64_t now) {
    return std::ranges::any_of(player.Notes.War.Reports, [&](const Json& one) {
        return one["u"].Int() == attacker && one["w"].Int() == 1 && one["t"].Int() + Day.Length > now;
    });
}

Json Defences(const Profile& player, std::int64_t now) {
    Json section = Section(player, now);
    // Filters a copy: the profile keeps the reports left out here, because FindReport still has to
    // find them.
    std::vector<Json> told = player.Notes.War.Reports;
    // Leaves out raids that have changed nothing, since the attacker gave up: Raids::Suffer.
    std::erase_if(told, [](const Json& report) { return report["s"].Int() == 0 && report["g"].Int() == 0; });
    section["list"] = Json::ListOf(std::move(told));
    return section;
}

void Tell(Request& request, Json& reply) {
    Profile& player = request.Player;
    const std::vector<Json>& reports = player.Notes.War.Reports;
    // AddReport can date a report later than the present, so the time of the last one counts too.
    // With Now alone, such a report would remain news after it was told.
    const std::int64_t until = std::max(request.Now, reports.empty() ? 0 : reports.back()["t"].Int());
    reply.Merge({{"defenses", Defences(player, request.Now)}, {"lr", until}});
    player.Notes.War.Told = until;
}

bool HasNews(const Profile& player) {
    const std::vector<Json>& reports = player.Notes.War.Reports;
    return !reports.empty() && reports.back()["t"].Int() > player.Notes.War.Told;
}

// ---- gold and rations -------------------------------------------------------------------------------------

void TakeStash(Request& request) {
    Profile& player = request.Player;
    // A raid can change the stash after the client has shown it, so the amount is compared before
    // anything is paid out.
    const int gold = StashOf(player);
    if (!request.HasSeen(gold))
        throw Refusal("PRICE",
                      "The amount has changed: your keep holds " + std::to_string(gold) + " gold now.");
    if (gold < 1) throw Refusal("WAR", "There is no gold in your keep.");
    player.AddMoney("gold", gold);
    player.Notes.War.Stash = 0;
}

void Refill(Request& request) {
    Profile& player = request.Player;
    // The refills already made today choose the price: the first costs entry 0 of the list, the
    // fifth entry 4. The check against MostRefills keeps the index within these five.
    const int today = RefillsToday(player, request.Now);
    if (Raids.Left(player, request.Now) == Raids.Most) throw Refusal("WAR", "Your war rations are full.");
    if (today >= MostRefills) throw Refusal("WAR", "You can buy no more rations today.");
    // Payment comes before both changes, so a refusal thrown there leaves the count and the
    // rations as they were.
    request.PayGems(int(request.Game.Rules["war_ration_refresh_cost"].At(std::size_t(today)).Int()));
    player.Notes.War.Refills.Add(Day.NumberAt(request.Now));
    Raids.Refill(player);
}

Json Refills(const Profile& player, std::int64_t now) {
    return {{"ty", "fixed"},
            {"m", MostRefills},
            {"i", Day.Length},
            {"p", MostRefills - RefillsToday(player, now)},
            {"t", Day.Passed(now)}};
}

}  // namespace Standing
