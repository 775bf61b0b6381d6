#pragma once
#include "battle/rules/Rulebook.h"

#include <filesystem>

class CardList;
struct PlayerDeck;
struct Profile;
struct World;

// Who goes to battle, from what a player owns.
namespace Parties {

Rulebook ReadRules(const std::filesystem::path& world, const CardList& cards);
// The player's heroes at their levels, with what they wear, the cards of the deck and his potions.
Party OfDeck(const Profile& profile, const PlayerDeck& deck, const World& world);
// Refuses a deck that nobody leads, or one whose heroes have to rest.
void CheckDeck(const Profile& profile, int deck, const World& world, std::int64_t now);

}  // namespace Parties
