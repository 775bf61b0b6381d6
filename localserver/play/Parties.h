#pragma once
#include "battle/rules/Rulebook.h"

#include <filesystem>

class CardList;
struct PlayerDeck;
struct Profile;
struct World;

// Makes the party for a battle from the player's profile.
namespace Parties {

Rulebook ReadRules(const std::filesystem::path& world, const CardList& cards);
// The player's heroes at their levels, with what they wear, the cards of the deck and his potions.
Party OfDeck(const Profile& profile, const PlayerDeck& deck, const World& world);
// Refuses a deck without heroes, or with heroes who have to rest.
void CheckDeck(const Profile& profile, int deck, const World& world, std::int64_t now);

}  // namespace Parties
