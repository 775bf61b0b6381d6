/*
 * Builds what a battle needs: the rules from the card list and two files, and a party from a deck
 * in the profile. OfDeck makes heroes through the world's Muster, so the rulebook must be loaded
 * first.
 */
#include "play/Companies.h"

#include "base/Files.h"
#include "frame/World.h"

namespace Companies {

Rulebook ReadRules(const std::filesystem::path& world, const CardList& cards) {
    Json list = Json::List();
    for (const auto& [id, card] : cards.All()) list.Add(card.Values);
    const auto read = [&](const char* name) { return Json::Parse(ReadFile(world / name).value_or("")); };
    return {CardRules(list), Muster(read("creatures.json"), read("heroes.json"))};
}

Party OfDeck(const Profile& profile, int deck, const World& world) {
    Party party;
    const auto own = profile.Decks.find(deck);
    if (own == profile.Decks.end()) return party;
    for (const Json& hero : own->second["heroes"].AsItems()) {
        const auto known = profile.Heroes.find(int(hero.Int()));
        // Heroes missing from the profile are skipped, so the party can be smaller than the deck.
        if (known == profile.Heroes.end()) continue;
        party.Members.push_back(
            {world.Rulebook.Muster.MakeHero(known->first, int(known->second["level"].Int()))});
    }
    // The keys are card numbers as text: {"12": 2} adds card 12 twice.
    for (const auto& [card, copies] : own->second["cards"].AsMembers())
        party.Deck.insert(party.Deck.end(), std::size_t(copies.Int()), {std::stoi(card)});
    party.LeastCards = int(world.Rules["decksize_min"].Int());
    return party;
}

}  // namespace Companies
