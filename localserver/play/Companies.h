#pragma once
#include "battle/rules/Rulebook.h"

#include <filesystem>

class CardList;
struct Profile;
struct World;

// Who goes to battle, from what a player owns.
namespace Companies {

Rulebook ReadRules(const std::filesystem::path& world, const CardList& cards);
// His heroes at their levels, with what they wear, the cards of the deck and his potions. Without a number
// the last deck that has fought.
Party OfDeck(const Profile& profile, int deck, const World& world);

}  // namespace Companies
