#include "war/Raids.h"

#include "battle/cards/CardList.h"
#include "battle/rules/Rulebook.h"
#include "people/People.h"
#include "play/Battles.h"
#include "play/Parties.h"
#include "play/Request.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"
#include "state/Villagers.h"
#include "war/Keeps.h"
#include "war/Opponents.h"
#include "war/Standing.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int GoldOfRaid = 30;

// The unit of a card "Ally", which stands beside the heroes of the keep, with the values of the card.
Unit GuardOf(const Json& card, const Muster& muster) {
    const Json& values = card["unit"];
    Unit guard = muster.Make(values["model"].Text(), 1);
    guard.Name = card["name"].Text();
    if (values.Has("figure")) guard.Figure = values["figure"].Text();
    guard.Keeps = true;
    guard.Life = guard.Own.Life = int(values["life"].Int(guard.Life));
    guard.Own.ArmorMelee = guard.Own.ArmorMissile = int(values["armor"].Int());
    guard.Own.DamageMelee = int(values["damageMelee"].Int(guard.Own.DamageMelee));
    guard.Own.DamageMissile = int(values["damageMissile"].Int());
    guard.Own.Range = int(values["range"].Int());
    return guard;
}

// The party that defends the keep: heroes with their deck, and units of its cards. Banners and landmarks work
// like gear that all of them wear.
Party DefendersOf(const Profile& defender, const Json& cards, const World& world) {
    Party party = Parties::OfDeck(defender, Keeps::CompanyOf(defender), world);
    std::vector<int> shared;
    for (const Json& number : cards.AsItems()) {
        const CardList::Card* card = world.Cards->Find(int(number.Int()));
        if (card && card->Type == CardType::Ally)
            party.Members.push_back({GuardOf(card->Values, world.Rulebook->Muster)});
        else if (card && card->Type != CardType::Battlefield)
            shared.push_back(card->ID);
    }
    for (Party::Member& member : party.Members)
        member.Worn.insert(member.Worn.end(), shared.begin(), shared.end());
    return party;
}

Json Begin(Request& request) {
    World& world = request.Game;
    Profile& player = request.Player;
    Occasion occasion;
    occasion.Defender = request.Int("userID");
    occasion.IsTest = request.Text("type") == "startTest";
    // If the attacker has missed the first reply, he continues that raid.
    if (Json running = Battles::GoOn(request, occasion); !running.IsNull()) return running;
    Battles::LeaveLast(request);
    if (!Standing::MayRaid(player))
        throw Refusal("Not yet",
                      "Raids need three heroes of level " + std::to_string(Villagers::LeastLevel) + ".");
    const auto defender = People::ProfileOf(world, occasion.Defender);
    if (!defender || !(occasion.IsTest ? world.Keeps->IsReady(*defender)
                                       : Standing::MayBeRaided(world, *defender, request.Now)))
        throw Refusal("No opponent", "This opponent cannot be raided now.");
    if (!occasion.IsTest) {
        if (Standing::Raids.Left(player, request.Now) < 1)
            throw Refusal("No rations",
                          "You have no war rations left. Wait for the next one, or tap \"Restock\".");
        Standing::Raids.Take(player, 1, request.Now);
        occasion.Stakes = Opponents::Choose(request, occasion.Defender);
    }
    occasion.OpponentName = People::NameOf(world, occasion.Defender);
    Json level = world.Keeps->LevelOf(*defender);
    const Party defenders = DefendersOf(*defender, level["keep"], world);
    const bool isAtStake = !occasion.IsTest && !Villagers::IsOne(occasion.Defender);
    Profile owner = *defender;
    if (!occasion.IsTest) Standing::LayAside(owner, occasion.Stakes);
    if (isAtStake) Standing::Await(owner, player.UserID, occasion.Stakes, request.Now);
    Json reply = Battles::Open(request, std::move(occasion), Level(std::move(level)), defenders);
    if (isAtStake) world.Profiles->Keep(std::move(owner));
    return reply;
}

}  // namespace

namespace Raids {

Json Start(Request& request) { return Battles::TryStart(request, Begin); }

Json Suffer(const World& world, Profile& defender, const Profile& attacker, const Json& stakes, bool isHeld,
            std::int64_t now) {
    // A raid that the attacker gives up brings the defender nothing if he has beaten off the same attacker
    // within the last day: otherwise friends could give him points.
    const bool isNews = !stakes.Has("givenUp") || !Standing::HasHeldToday(defender, attacker.UserID, now);
    const std::int64_t score = isHeld ? isNews * stakes["loss"].Int() : -stakes["win"].Int();
    const std::int64_t stake = Standing::EndStakes(defender, attacker.UserID, stakes);
    const std::int64_t gold = isHeld ? isNews * world.Keeps->GoldOf(defender) : -stake;
    // The gold at stake was taken out of the keep: if the defender wins, it comes back.
    Standing::Defend(defender, isHeld, score, isHeld ? gold + stake : 0);
    Json report{{"u", attacker.UserID},
                {"un", People::NameOf(world, attacker.UserID)},
                {"ar", Standing::PlaceOf(world, attacker, &defender)},
                {"t", now},
                {"w", int(isHeld)},
                {"r", Standing::PlaceOf(world, defender, &attacker)},
                {"s", score},
                {"g", gold}};
    if (const Clan* clan = world.Clans->OfMember(attacker.UserID))
        report.Merge({{"c", clan->ID}, {"cn", clan->Name}});
    return report;
}

void Settle(Request& request, const Occasion& where, bool isWon, Json& claim) {
    World& world = request.Game;
    Profile& player = request.Player;
    Profile defender = *People::ProfileOf(world, where.Defender);
    const int place = Standing::PlaceOf(world, player), itsPlace = Standing::PlaceOf(world, defender);
    const std::int64_t score = isWon ? where.Stakes["win"].Int() : -where.Stakes["loss"].Int();
    Standing::Attack(player, isWon, score);
    if (isWon) Opponents::NoteBeaten(player, where.Defender, request.Now);

    // The defender may have his report already: older servers could stop between the changes for both
    // players.
    Json report = Standing::FindReport(defender, player.UserID, where.Battle);
    if (report.IsNull()) {
        report = Suffer(world, defender, player, where.Stakes, !isWon, request.Now);
        report["b"] = where.Battle;
        Standing::AddReport(defender, report);
        if (Villagers::IsOne(where.Defender))
            defender = *People::ProfileOf(world, where.Defender);  // a villager's losses are not stored
        else
            world.Profiles->Keep(defender);
    }
    if (const std::int64_t gold = where.Stakes["gold"].Int(); isWon && gold > 0) {
        player.AddMoney("goldw", int(gold));
        claim["rws"]["main"] = {{"v", gold}};
    }
    if (isWon) {
        player.AddMoney("gold", GoldOfRaid);
        claim["rws"]["war"] = Json::List({{{"t", "gold"}, {"v", GoldOfRaid}}});
    }
    Standing::Rank(request);
    claim["next"] = {{"action", "war"}};
    claim["war"] = {
        {"me", {{"n", where.PlayerName}, {"old", place}, {"new", player.WarPlace}, {"scm", score}}},
        {"op",
         {{"n", where.OpponentName},
          {"old", itsPlace},
          {"new", Standing::PlaceOf(world, defender, &player)},
          {"scm", -score}}}};
}

}  // namespace Raids
