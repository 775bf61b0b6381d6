/*
 * Starts a battle against a keep, or a test of the player's own. Begin looks up the defender and
 * the level of his keep, builds the occasion and the defending party, and hands all of it to
 * Battles::Open. The keep's cards play two parts: hired guards join the party, and the other known
 * cards are worn by its heroes.
 */
#include "play/Raids.h"

#include "frame/World.h"
#include "play/Battles.h"
#include "play/Companies.h"
#include "play/Request.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace {

// Every defence uses this deck of the defender.
constexpr int DeckOfDefence = 1;

// Whoever is hired for the keep stands beside its heroes, with the values that his card tells.
Unit GuardOf(const Json& card, const Muster& muster) {
    const Json& values = card["unit"];
    Unit guard = muster.Make(values["model"].Text(), 1);
    guard.Name = card["name"].Text();
    guard.Keeps = true;
    // Life and melee damage fall back to the model's own values. Armor, missile damage and range
    // have no such fallback: the card's values replace the model's.
    guard.Life = guard.Own.Life = int(values["life"].Int(guard.Life));
    guard.Own.ArmorMelee = guard.Own.ArmorMissile = int(values["armor"].Int());
    guard.Own.DamageMelee = int(values["damageMelee"].Int(guard.Own.DamageMelee));
    guard.Own.DamageMissile = int(values["damageMissile"].Int());
    guard.Own.Range = int(values["range"].Int());
    return guard;
}

// The heroes and the deck of the defence. Banners and landmarks help each of them.
Party DefendersOf(const Profile& defender, const Json& keep, const World& world) {
    Party party = Companies::OfDeck(defender, DeckOfDefence, world);
    // Guards wait in a list of their own until all cards are read, so that banners and landmarks
    // reach only the heroes, whether a guard comes before or after them in the keep.
    std::vector<Party::Member> guards;
    for (const Json& number : keep["cards"].AsItems()) {
        // Numbers that the card list does not know are skipped.
        const CardList::Card* card = world.Cards.Find(int(number.Int()));
        if (card && card->Type == "wa")
            guards.push_back({GuardOf(card->Values, world.Rulebook.Muster)});
        else if (card)
            for (Party::Member& member : party.Members) member.Worn.push_back(card->ID);
    }
    std::ranges::move(guards, std::back_inserter(party.Members));
    return party;
}

Json Begin(Request& request) {
    World& world = request.Game;
    const int userID = request.Int("userID");
    const bool isTest = request.Text("type") == "startTest";
    const auto defender = world.Profiles.Find(userID);
    // A missing defender becomes an empty keep, so that the refusal below can cover him as well as
    // a keep without a known level.
    const Json keep = defender ? std::as_const(defender->Notes)["keep"] : Json();
    Json level = world.Keeps[keep["level"].Text()];
    // The player may face his own keep only as a test.
    if (level.IsNull() || (userID == request.Player.UserID && !isTest))
        throw Refusal("Nobody is there", "There is no opponent for you in this keep.");
    // Placed after the refusal, so that a start that fails does not end the last battle.
    Battles::LeaveLast(request);
    // One list with the keep's level first and its cards after it: cards 12 and 15 give [level,
    // 12, 15].
    level["keep"] = Json::List({keep["level"]});
    for (const Json& card : keep["cards"].AsItems()) level["keep"].Add(card);

    Occasion occasion;
    occasion.Defender = userID;
    occasion.IsTest = isTest;
    if (const Account* account = world.Accounts.Find(userID)) occasion.OpponentName = account->Name;
    // The party is built from the keep and not from the level, which is moved away in the same
    // call.
    return Battles::Open(request, std::move(occasion), Level(std::move(level)),
                         DefendersOf(*defender, keep, world));
}

}  // namespace

namespace Raids {

Json Start(Request& request) { return Battles::TryStart(request, Begin); }

}  // namespace Raids
