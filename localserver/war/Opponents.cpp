#include "war/Opponents.h"

#include "base/Calendar.h"
#include "people/People.h"
#include "play/Request.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"
#include "state/Villagers.h"
#include "war/Keeps.h"
#include "war/Standing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <map>
#include <numeric>
#include <tuple>
#include <utility>
#include <vector>

namespace {

constexpr std::size_t Offered = 3;
constexpr int MostScore = 32;    // the sum of "win" and "loss" of a raid
constexpr int PartsOfStash = 4;  // a raider can win a quarter of the gold in the keep
constexpr std::size_t Company = 3;
constexpr std::size_t Remembered = 9;  // the opponents of the last three offers
constexpr int FairDistance = 2;        // up to this difference in levels both sides can win

// What the player sees of an opponent: keep, first hero, strength and gold.
using Looks = std::array<int, 4>;

struct Candidate {
    int UserID = 0;
    std::array<std::int64_t, 5> Fairness{};
    std::array<std::int64_t, 2> Distance{};  // the difference in score, then the user id
    Looks Look{};
};

using Seen = std::vector<std::int64_t>;  // user ids, those seen last at the end

Seen IDsOf(const RaidOffer& offer) {
    Seen ids;
    for (const Json& stakes : offer.Stakes) ids.push_back(stakes["id"].Int());
    return ids;
}

std::int64_t PlaceIn(const Seen& ids, std::int64_t userID) {
    const auto found = std::ranges::find(ids, userID);
    return found == ids.end() ? -1 : found - ids.begin();
}

void MoveToEnd(Seen& all, const Seen& ids) {
    for (const std::int64_t id : ids) {
        std::erase(all, id);
        all.push_back(id);
    }
}

// Whether this opponent can be raided. Also checked for the present offer: he may have joined the player's
// clan since, or others may have raided him.
bool IsInReach(const Request& request, int userID) {
    const World& world = request.Game;
    if (world.Clans->AreTogether(userID, request.Player.UserID)) return false;
    if (Villagers::IsOne(userID)) return true;
    const auto player = world.Profiles->All().find(userID);
    return player != world.Profiles->All().end() && userID != request.Player.UserID &&
           !People::NameOf(world, userID).empty() &&
           Standing::MayBeRaided(world, player->second, request.Now);
}

// The average level of the player's three best heroes; at least that of the weakest villager.
int StrengthOfBest(const Profile& player) {
    std::vector<int> levels{0, 0, 0};
    for (const auto& [id, hero] : player.Heroes) levels.push_back(hero.Level);
    std::ranges::sort(levels, std::greater());
    const int all = std::accumulate(levels.begin(), levels.begin() + Company, 0);
    return std::max(all / int(Company), Villagers::LeastLevel);
}

Looks LooksOf(const Profile& player) {
    const std::vector<int> heroes = Keeps::CompanyOf(player).Heroes;
    return {player.Notes.Keep.Battlefield, heroes.empty() ? 0 : heroes.front(), Opponents::StrengthOf(player),
            int(Standing::StashOf(player))};
}

Looks LooksOfVillager(int userID) {
    return {Villagers::KeepOf(userID), Villagers::HeroOf(userID), Villagers::LevelOf(userID),
            Villagers::StashOf(userID)};
}

int Alike(const Looks& one, const std::vector<Looks>& others) {
    int alike = 0;
    for (const Looks& other : others)
        alike +=
            std::transform_reduce(one.begin(), one.end(), other.begin(), 0, std::plus(), std::equal_to());
    return alike;
}

// All opponents, not sorted. The best have the lowest Fairness: they were not beaten or turned down lately,
// have a similar strength, and were not seen lately; players come before villagers.
std::vector<Candidate> Candidates(const Request& request, const Seen& seen) {
    const World& world = request.Game;
    const int score = Standing::ScoreOf(request.Player), strength = StrengthOfBest(request.Player);
    const std::map<int, std::int64_t>& beaten = request.Player.Notes.War.Beaten;
    const Seen& turnedDown = request.Player.Notes.War.TurnedDown;
    std::vector<Candidate> candidates;
    const auto add = [&](int userID, int itsStrength, std::int64_t itsScore, const Looks& looks) {
        const auto until = beaten.find(userID);
        const bool isBeaten = until != beaten.end() && until->second > request.Now;
        const int tooFar = std::max(std::abs(itsStrength - strength) - FairDistance, 0);
        candidates.push_back(
            {userID,
             {isBeaten, PlaceIn(turnedDown, userID), tooFar, PlaceIn(seen, userID), Villagers::IsOne(userID)},
             {std::abs(itsScore - score), userID},
             looks});
    };
    for (const auto& [userID, profile] : world.Profiles->All())
        if (IsInReach(request, userID))
            add(userID, Opponents::StrengthOf(profile), Standing::ScoreOf(profile), LooksOf(profile));
    for (int userID = Villagers::FirstID; userID < Villagers::FirstID + Villagers::Number; ++userID)
        if (IsInReach(request, userID))
            add(userID, Villagers::LevelOf(userID), Villagers::ScoreOf(userID), LooksOfVillager(userID));
    return candidates;
}

// Chooses the fairest opponents. If several are equally fair, their looks decide: each opponent should look
// different from the one chosen just before him, and from all others in this offer. The first opponent should
// look different from the last one of the previous offer.
std::vector<Json> Offer(const Request& request, const Seen& seen) {
    std::vector<Json> offer;
    std::vector<Candidate> candidates = Candidates(request, seen);
    std::vector<Looks> offered, before;
    for (const Candidate& one : candidates)
        if (!seen.empty() && one.UserID == seen.back()) before = {one.Look};
    while (offer.size() < Offered && !candidates.empty()) {
        const auto next = std::ranges::min_element(candidates, {}, [&](const Candidate& one) {
            return std::tuple(one.Fairness, Alike(one.Look, before), Alike(one.Look, offered), one.Distance);
        });
        const auto defender = People::ProfileOf(request.Game, next->UserID);
        Json stakes = Opponents::StakesOf(Standing::ScoreOf(request.Player), *defender);
        stakes["id"] = next->UserID;
        offer.push_back(std::move(stakes));
        offered.push_back(next->Look);
        before = {next->Look};
        candidates.erase(next);
    }
    return offer;
}

// An opponent in the form that clients read.
Json Told(const World& world, const Json& stakes) {
    const int userID = int(stakes["id"].Int());
    const auto person = People::Find(world, userID);
    const auto profile = People::ProfileOf(world, userID);
    if (!person || !profile) return {};
    const int place = Standing::PlaceOf(world, *profile);
    Json told{{"uid", userID},
              {"un", person->Name},
              {"di", world.Keeps->PictureOf(*profile)},
              {"dsh", Opponents::StrengthOf(*profile)},
              {"r", Standing::ScoreOf(*profile)},
              {"x", {{"rank", place - 1}, {"gold", stakes["gold"]}, {"win", stakes["win"]}}}};
    if (const Clan* clan = world.Clans->Find(person->Clan)) told["cn"] = clan->Name;
    return told;
}

}  // namespace

namespace Opponents {

Json Find(Request& request) {
    const Json& rules = request.Game.Rules;
    RaidOffer& offer = request.Player.Notes.War.Offer;
    const Seen last = IDsOf(offer);
    const auto isInReach = [&](std::int64_t userID) { return IsInReach(request, int(userID)); };
    // If the offer is over, the player gets another one for free.
    const bool isOver = offer.Until <= request.Now || std::ranges::none_of(last, isInReach);
    const bool isPaid = request.Int("pay") == 1 && !isOver;
    if (isPaid) request.Player.AddMoney("gems", -int(rules["war_oppo_redraw"].Int()));
    if (isPaid || isOver) {
        if (isPaid) MoveToEnd(request.Player.Notes.War.TurnedDown, last);
        Seen seen = offer.Before;
        MoveToEnd(seen, last);
        if (seen.size() > Remembered) seen.erase(seen.begin(), seen.end() - Remembered);
        offer = {.Until = request.Now + rules["war_oppo_locktime"].Int(),
                 .Stakes = Offer(request, seen),
                 .Before = seen};
    }
    Json opponents = Json::List();
    for (const Json& stakes : offer.Stakes) {
        if (!isInReach(stakes["id"].Int())) continue;
        if (Json told = Told(request.Game, stakes); !told.IsNull()) opponents.Add(std::move(told));
    }
    return {{"oppo", {{"ttl", offer.Until - request.Now}, {"us", opponents}}}};
}

Json Choose(Request& request, int userID) {
    if (request.Game.Clans->AreTogether(userID, request.Player.UserID))
        throw Refusal("Your own clan", "You cannot raid members of your own clan.");
    RaidOffer& offer = request.Player.Notes.War.Offer;
    for (const Json& stakes : offer.Stakes) {
        if (stakes["id"].Int() != userID || offer.Until == 0) continue;
        offer.Until = 0;
        request.Player.Notes.War.TurnedDown.clear();
        return stakes;
    }
    throw Refusal("No opponent", "This opponent is no longer available. Choose another one.");
}

void NoteBeaten(Profile& player, int userID, std::int64_t now) {
    std::map<int, std::int64_t>& beaten = player.Notes.War.Beaten;
    std::erase_if(beaten, [&](const auto& other) { return other.second <= now; });
    beaten[userID] = now + Calendar::Day.Length;
}

// The better the defender, the more can the attacker win, and the less can he lose.
Json StakesOf(int attackerScore, const Profile& defender) {
    // The difference in score at which the better one wins ten times as often.
    constexpr double TenToOne = 400;
    const int distance = Standing::ScoreOf(defender) - attackerScore;
    const double expected = 1 / (1 + std::pow(10, distance / TenToOne));
    const int loss = std::clamp(int(std::lround(MostScore * expected)), 1, MostScore - 1);
    return {{"win", MostScore - loss}, {"loss", loss}, {"gold", Standing::StashOf(defender) / PartsOfStash}};
}

int StrengthOf(const Profile& defender) {
    const PlayerDeck company = Keeps::CompanyOf(defender);
    int levels = 0, heroes = 0;
    for (const int id : company.Heroes)
        if (const auto hero = defender.Heroes.find(id); hero != defender.Heroes.end()) {
            levels += hero->second.Level;
            ++heroes;
        }
    return heroes == 0 ? 1 : (levels + heroes / 2) / heroes;
}

}  // namespace Opponents
