/*
 * Lets a player drink a potion outside of battle. Drink first takes one copy of the card from the
 * profile, then either teaches the hero or heals his wounds, and at last counts the deed for the
 * quests. A failed check throws a Refusal, and the changed profile is then not stored, so checks
 * may come after the card has been taken.
 */
#include "play/Potions.h"

#include "battle/cards/CardList.h"
#include "battle/rules/Rulebook.h"
#include "play/Experience.h"
#include "play/HeroList.h"
#include "play/Packs.h"
#include "play/Request.h"
#include "play/World.h"

#include <utility>

namespace {

// Home and battle exclude each other: a potion that the battle rules let heroes drink in battles
// is refused here.
bool IsDrunkAtHome(const CardList::Card& card, const World& world) {
    return card.Type == CardType::Potion && !world.Rulebook->Cards.Of(card.ID).IsDrunkInBattles;
}

// The hero must be in the profile, because at() throws without him; Drink checks that first. The
// lesson is a list with the experience first and the renown second.
Json Teach(Request& request, int hero, const Json& lesson) {
    if (!Experience::CanLearn(request.Player.Heroes.at(hero)))
        throw Refusal("CONSUME", request.Game.Heroes->NameOf(hero) + " can learn nothing more.");
    const std::int64_t experience = lesson.At(0).Int(), renown = lesson.At(1).Int();
    const Experience learned = Experience::Add(request, hero, experience);
    for (const Json& card : learned.Cards.AsItems())
        Packs::NoteDealt(request, {{"t", "card"}, {"id", std::stoi(card.Text())}});
    const std::int64_t renownBefore = Experience::AddRenown(request.Player, request.Game, hero, renown);
    // Both pairs hold the value before and the amount added: 200 renown and a lesson of 10 give
    // [200, 10].
    return {{"heroID", hero},
            {"levelcards", learned.Cards},
            {"xp", Json::List({learned.Before, experience})},
            {"xp2", Json::List({renownBefore, renown})}};
}

void HealInjury(Request& request, int hero) {
    if (request.Player.Heroes.at(hero).WoundsAt(request.Now) == 0)
        throw Refusal("CONSUME", request.Game.Heroes->NameOf(hero) +
                                     " has no wounds. Keep the potion for a hero who has some.");
    HeroProgress& healed = request.Player.Hero(hero);
    healed.Wounds = 0;
    healed.RestedAt = 0;
}

}  // namespace

namespace Potions {

Json Drink(Request& request) {
    const int id = request.Int("id"), hero = request.Int("heroid");
    const CardList::Card* card = request.Game.Cards->Find(id);
    if (!card || !IsDrunkAtHome(*card, request.Game))
        throw Refusal("CONSUME", "This potion cannot be used here.");
    // Refuses when the player has no copy, so nothing below happens without a potion.
    request.Player.AddCards(id, -1);
    Json reply = Json::Object();
    if (card->IsForHeroes) {
        if (!request.Player.Heroes.contains(hero)) throw Refusal("CONSUME", "You do not have this hero.");
        // Without a lesson the potion heals. ForInjuries makes the same distinction, so the two
        // have to agree.
        if (const Json& lesson = card->Values["teaches"]; !lesson.IsNull())
            reply["heroXP"] = Teach(request, hero, lesson);
        else
            HealInjury(request, hero);
    }
    if (const Json counted = request.Player.Quests.Count("potion", 1, request.Now); !counted.IsNull())
        reply["qUpd"] = counted;
    return reply;
}

// Returns the first match in the order of the card list.
int ForInjuries(const World& world) {
    for (const auto& [id, card] : world.Cards->All())
        if (IsDrunkAtHome(card, world) && card.IsForHeroes && card.Values["teaches"].IsNull()) return id;
    return 0;
}

}  // namespace Potions
