#include "war/Standing.h"

#include "base/Calendar.h"
#include "people/Ranking.h"
#include "play/Request.h"
#include "play/World.h"
#include "state/Villagers.h"
#include "war/Keeps.h"

#include <algorithm>
#include <utility>

namespace {

using Calendar::Day, Calendar::Week;

constexpr int MostRefills = 5;  // a day
constexpr std::size_t MostReports = 30;

const Json& NotesOf(const Profile& player) { return player.Notes.War; }

int RefillsToday(const Profile& player, std::int64_t now) {
    const Json& refills = NotesOf(player)["refills"];
    return refills["day"].Int() == Day.NumberAt(now) ? int(refills["n"].Int()) : 0;
}

void Count(Profile& player, const char* wins) { player.Notes.War[wins] = NotesOf(player)[wins].Int() + 1; }

// Nobody falls out of the ranking.
void Move(Profile& player, std::int64_t score) {
    player.Notes.War["score"] = std::max<std::int64_t>(Standing::ScoreOf(player) + score, 1);
    player.HasNews = true;
}

}  // namespace

namespace Standing {

bool MayRaid(const Profile& player) {
    constexpr int Company = 3;
    return std::ranges::count_if(player.Heroes, [](const auto& hero) {
               return hero.second["level"].Int() >= Villagers::LeastLevel;
           }) >= Company;
}

bool IsLeftInPeace(const Profile& player, std::int64_t now) {
    constexpr int Enough = 3;
    const std::int64_t told = NotesOf(player)["told"].Int();
    const auto weighs = [&](const Json& report) {
        const std::int64_t time = report["t"].Int();
        return time > told || (report["w"].Int() == 0 && time + Day.Length > now);
    };
    const auto isUnderWay = [&](const Json::Member& raid) { return raid.Value["until"].Int() > now; };
    return std::ranges::count_if(NotesOf(player)["reports"].AsItems(), weighs) +
               std::ranges::count_if(NotesOf(player)["aside"].AsMembers(), isUnderWay) >=
           Enough;
}

bool MayBeRaided(const World& world, const Profile& player, std::int64_t now) {
    return MayRaid(player) && world.Keeps->IsReady(player) && !IsLeftInPeace(player, now);
}

int ScoreOf(const Profile& player) { return int(NotesOf(player)["score"].Int(FirstScore)); }

int StashOf(const Profile& player) { return int(NotesOf(player)["stash"].Int()); }

int PlaceOf(const World& world, const Profile& player, const Profile* other) {
    const auto isAhead = [&](int userID, std::int64_t score) {
        return userID != player.UserID &&
               std::pair(score, -userID) > std::pair(std::int64_t(ScoreOf(player)), -player.UserID);
    };
    const Ranking ranking = Ranking::OfWar(world);
    int place = 1 + int(other && isAhead(other->UserID, ScoreOf(*other)));
    for (const Ranking::Row& row : ranking.Rows())
        if (!other || row.UserID != other->UserID) place += int(isAhead(row.UserID, row.Score));
    return place;
}

void Rank(Request& request) {
    Profile& player = request.Player;
    player.WarPlace = NotesOf(player).Has("score") ? PlaceOf(request.Game, player) : 0;
    if (player.WarPlace > 0) player.Notes.War["week"] = Week.NumberAt(request.Now);
}

Json Section(const Profile& player, std::int64_t now) {
    return {{"wRank", player.WarPlace > 0 ? player.WarPlace : -1},
            {"wScore", ScoreOf(player)},
            {"wAWins", NotesOf(player)["attacks"].Int()},
            {"wDWins", NotesOf(player)["defences"].Int()},
            {"wGold", StashOf(player)},
            {"wDL", Week.Left(now)}};
}

// ---- raids ------------------------------------------------------------------------------------------------

void LayAside(Profile& player, Json& stakes) {
    const std::int64_t gold = std::min<std::int64_t>(stakes["gold"].Int(), StashOf(player));
    stakes["aside"] = gold;
    player.Notes.War["stash"] = StashOf(player) - gold;
}

void Await(Profile& player, int attacker, const Json& stakes, std::int64_t now) {
    player.Notes.War["aside"][std::to_string(attacker)] = {{"gold", stakes["aside"]},
                                                           {"until", now + Day.Length}};
}

void TakeBack(Profile& player, std::int64_t now) {
    const Json aside = NotesOf(player)["aside"];
    for (const auto& [attacker, stake] : aside.AsMembers()) {
        if (stake["until"].Int() > now || stake["gold"].Int() == 0) continue;
        player.Notes.War["stash"] = StashOf(player) + stake["gold"].Int();
        player.Notes.War["aside"][attacker]["gold"] = 0;
    }
}

std::int64_t EndStakes(Profile& player, int attacker, const Json& stakes) {
    const std::string key = std::to_string(attacker);
    const Json aside = NotesOf(player)["aside"][key];
    if (aside.IsNull())
        return stakes["aside"].Int(stakes["gold"].Int());  // a villager's raid, or an older server's
    player.Notes.War["aside"].Remove(key);
    return aside["gold"].Int();
}

void Attack(Profile& player, bool isWon, std::int64_t score) {
    if (isWon) Count(player, "attacks");
    Move(player, score);
}

void Defend(Profile& player, bool isHeld, std::int64_t score, std::int64_t gold) {
    if (isHeld) Count(player, "defences");
    Move(player, score);
    player.Notes.War["stash"] = StashOf(player) + gold;
}

void AddReport(Profile& player, Json report) {
    // Clients take for new what is later than the last that they were told.
    report["t"] = std::max(report["t"].Int(), NotesOf(player)["told"].Int() + 1);
    Json::Items reports = NotesOf(player)["reports"].AsItems();
    reports.push_back(std::move(report));
    if (reports.size() > MostReports) reports.erase(reports.begin());
    player.Notes.War["reports"] = std::move(reports);
}

Json FindReport(const Profile& player, int attacker, int battle) {
    const auto& reports = NotesOf(player)["reports"].AsItems();
    const auto report = std::ranges::find_if(
        reports, [&](const Json& one) { return one["u"].Int() == attacker && one["b"].Int(-1) == battle; });
    return report == reports.end() ? Json() : *report;
}

bool HasHeldToday(const Profile& player, int attacker, std::int64_t now) {
    return std::ranges::any_of(NotesOf(player)["reports"].AsItems(), [&](const Json& one) {
        return one["u"].Int() == attacker && one["w"].Int() == 1 && one["t"].Int() + Day.Length > now;
    });
}

Json Defences(const Profile& player, std::int64_t now) {
    Json section = Section(player, now);
    Json::Items told = NotesOf(player)["reports"].AsItems();
    // Of a raid that was given up for the second time in a day there is nothing to tell.
    std::erase_if(told, [](const Json& report) { return report["s"].Int() == 0 && report["g"].Int() == 0; });
    section["list"] = Json::ListOf(std::move(told));
    return section;
}

void Tell(Request& request, Json& reply) {
    Profile& player = request.Player;
    const auto& reports = NotesOf(player)["reports"].AsItems();
    const std::int64_t until = std::max(request.Now, reports.empty() ? 0 : reports.back()["t"].Int());
    reply.Merge({{"defenses", Defences(player, request.Now)}, {"lr", until}});
    player.Notes.War["told"] = until;
}

bool HasNews(const Profile& player) {
    const auto& reports = NotesOf(player)["reports"].AsItems();
    return !reports.empty() && reports.back()["t"].Int() > NotesOf(player)["told"].Int();
}

// ---- gold and rations -------------------------------------------------------------------------------------

void TakeStash(Request& request) {
    Profile& player = request.Player;
    const int gold = StashOf(player);
    if (!request.HasSeen(gold))
        throw Refusal("PRICE", "That has changed meanwhile. The keep has " + std::to_string(gold) +
                                   " gold for you now.");
    if (gold < 1) throw Refusal("WAR", "There is no gold in your keep.");
    player.AddMoney("gold", gold);
    player.Notes.War["stash"] = 0;
}

void Refill(Request& request) {
    Profile& player = request.Player;
    const int today = RefillsToday(player, request.Now);
    if (Raids.Left(player, request.Now) == Raids.Most) throw Refusal("WAR", "You have all your rations.");
    if (today >= MostRefills) throw Refusal("WAR", "There are no more rations today.");
    request.PayGems(int(request.Game.Rules["war_ration_refresh_cost"].At(std::size_t(today)).Int()));
    player.Notes.War["refills"] = {{"day", Day.NumberAt(request.Now)}, {"n", today + 1}};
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
