#include "war/Opponents.h"

#include "frame/World.h"
#include "people/People.h"
#include "play/Request.h"
#include "war/Standing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <utility>
#include <vector>

namespace {

constexpr std::size_t Offered = 3;
constexpr int MostScore = 32;  // that a raid can bring
constexpr int PartsOfStash = 4;

struct Candidate {
    int UserID = 0;
    std::array<std::int64_t, 5> Order{};
};

using Seen = std::vector<std::int64_t>;  // keeps, those seen last at the end

Seen IDsOf(const Json& offer) {
    Seen ids;
    for (const Json& stakes : offer["list"].AsItems()) ids.push_back(stakes["id"].Int());
    return ids;
}

Json ListOf(const Seen& ids) { return Json::ListOf(Json::Items(ids.begin(), ids.end())); }

std::int64_t PlaceIn(const Seen& ids, std::int64_t userID) {
    const auto found = std::ranges::find(ids, userID);
    return found == ids.end() ? -1 : found - ids.begin();
}

// Whom he has paid to be rid of. They stay away until he has raided somebody, also when others come by
// themselves.
Seen TurnedDownBy(const Profile& player, bool isPaid) {
    const Json& war = player.Notes.War;
    Seen all;
    for (const Json& one : war["turnedDown"].AsItems()) all.push_back(one.Int());
    if (!isPaid) return all;
    Seen seen;
    for (const Json& one : war["offer"]["before"].AsItems()) seen.push_back(one.Int());
    for (const std::int64_t id : IDsOf(war["offer"])) seen.push_back(id);
    for (const std::int64_t id : seen) {
        std::erase(all, id);
        all.push_back(id);
    }
    return all;
}

// Players whose keeps are defended come first, then villagers; of each those whom he hasn't just seen.
std::vector<Candidate> Candidates(const Request& request, const Seen& turnedDown, const Seen& last) {
    const World& world = request.Game;
    const int score = Standing::ScoreOf(request.Player);
    std::vector<Candidate> candidates;
    const auto add = [&](int userID, int itsScore) {
        if (world.Clans.AreTogether(userID, request.Player.UserID)) return;
        const std::int64_t kind = Villagers::IsOne(userID), distance = std::abs(itsScore - score);
        candidates.push_back({userID,
                              {PlaceIn(turnedDown, userID), kind, PlaceIn(last, userID), distance,
                               std::int64_t(userID)}});
    };
    for (const auto& [userID, profile] : world.Profiles.All())
        if (userID != request.Player.UserID && !People::NameOf(world, userID).empty() &&
            Standing::MayBeRaided(world, profile))
            add(userID, Standing::ScoreOf(profile));
    for (int number = 0; number < Villagers::Number; ++number)
        add(Villagers::FirstID + number, int(Villagers::ScoreOf(Villagers::FirstID + number)));
    std::ranges::sort(candidates, {}, &Candidate::Order);
    return candidates;
}

Json Offer(const Request& request, const Seen& turnedDown, const Seen& last) {
    Json offer = Json::List();
    for (const Candidate& one : Candidates(request, turnedDown, last)) {
        if (offer.Size() == Offered) break;
        const auto defender = People::ProfileOf(request.Game, one.UserID);
        Json stakes = Opponents::StakesOf(Standing::ScoreOf(request.Player), *defender);
        stakes["id"] = one.UserID;
        offer.Add(std::move(stakes));
    }
    return offer;
}

// As clients read one.
Json Told(const World& world, const Json& stakes) {
    const int userID = int(stakes["id"].Int());
    const auto person = People::Find(world, userID);
    const auto profile = People::ProfileOf(world, userID);
    if (!person || !profile) return {};
    const int place = Standing::PlaceOf(world, *profile);
    Json told{{"uid", userID},
              {"un", person->Name},
              {"di", world.Keeps.PictureOf(*profile)},
              {"dsh", Opponents::StrengthOf(*profile)},
              {"r", Standing::ScoreOf(*profile)},
              {"x", {{"rank", place - 1}, {"gold", stakes["gold"]}, {"win", stakes["win"]}}}};
    if (const Clan* clan = world.Clans.Find(person->Clan)) told["cn"] = clan->Name;
    return told;
}

}  // namespace

namespace Opponents {

Json Find(Request& request) {
    const Json& rules = request.Game.Rules;
    const Json last = std::as_const(request.Player.Notes.War)["offer"];
    const bool isOver = last["until"].Int() <= request.Now;  // others come by themselves
    const bool isPaid = request.Int("pay") == 1 && !isOver;
    if (isPaid) request.Player.AddMoney("gems", -int(rules["war_oppo_redraw"].Int()));
    Json offer = last;
    if (isPaid || isOver) {
        const Seen turnedDown = TurnedDownBy(request.Player, isPaid), seen = IDsOf(last);
        offer = {{"until", request.Now + rules["war_oppo_locktime"].Int()},
                 {"list", Offer(request, turnedDown, seen)},
                 {"before", ListOf(seen)}};
        request.Player.Notes.War.Merge({{"offer", offer}, {"turnedDown", ListOf(turnedDown)}});
    }
    Json opponents = Json::List();
    for (const Json& stakes : offer["list"].AsItems()) {
        // They may have joined one clan since.
        if (request.Game.Clans.AreTogether(int(stakes["id"].Int()), request.Player.UserID)) continue;
        if (Json told = Told(request.Game, stakes); !told.IsNull()) opponents.Add(std::move(told));
    }
    return {{"oppo", {{"ttl", offer["until"].Int() - request.Now}, {"us", opponents}}}};
}

Json Choose(Request& request, int userID) {
    if (request.Game.Clans.AreTogether(userID, request.Player.UserID))
        throw Refusal("Your own clan", "Nobody raids the keeps of his own clan.");
    const Json offer = std::as_const(request.Player.Notes.War)["offer"]["list"];
    for (const Json& stakes : offer.AsItems()) {
        if (stakes["id"].Int() != userID) continue;
        for (const char* key : {"offer", "turnedDown"}) request.Player.Notes.War.Remove(key);
        return stakes;
    }
    throw Refusal("Nobody is there", "Your scouts have lost sight of this keep. Look for another one.");
}

// Whoever beats a better one gains more than he could have lost.
Json StakesOf(int attackerScore, const Profile& defender) {
    constexpr double TenToOne = 400;  // the distance at which one wins ten times as often
    const int distance = Standing::ScoreOf(defender) - attackerScore;
    const double expected = 1 / (1 + std::pow(10, distance / TenToOne));
    const int loss = std::clamp(int(std::lround(MostScore * expected)), 1, MostScore - 1);
    return {{"win", MostScore - loss}, {"loss", loss}, {"gold", Standing::StashOf(defender) / PartsOfStash}};
}

int StrengthOf(const Profile& defender) {
    const Json company = Keeps::CompanyOf(defender);
    int levels = 0, heroes = 0;
    for (const Json& id : company["heroes"].AsItems())
        if (const auto hero = defender.Heroes.find(int(id.Int())); hero != defender.Heroes.end()) {
            levels += int(hero->second["level"].Int());
            ++heroes;
        }
    return heroes == 0 ? 1 : (levels + heroes / 2) / heroes;
}

}  // namespace Opponents
