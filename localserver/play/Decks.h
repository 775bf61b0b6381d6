#pragma once
#include "battle/cards/CardList.h"

#include <map>
#include <string>
#include <vector>

struct Call;
struct PlayerDeck;
struct Profile;
struct Request;
struct World;

// The most copies of this card that a deck can hold.
int MostInDeck(const CardList::Card& card);

// Saves the deck of the request and returns its number. If a hero of a new class joins the deck and the
// request names no cards of this class, the cards that the player last chose for the class are added. If
// there are none, the deck is filled up to the least number of cards with the player's cards of this class.
int SaveDeck(Profile& player, const Call& call, const World& world);

// Fills the deck up to the least number of cards, with offered ones that its heroes can play, but never with
// mythic cards. Returns whether any were added.
bool FillDeck(PlayerDeck& deck, const std::map<int, int>& offered, const World& world);

// Sells the player nine more decks for gems.
void BuyDeckPage(const Request& request);

// Reads the deck of a request. Refuses cards and heroes that the player does not have, and what the rules of
// a deck forbid. A deck without heroes is marked as not valid. A deck with few cards is filled up with
// basic ones in battle.
PlayerDeck ReadDeck(const Call& call, const Profile& player, const World& world);

// Whole numbers joined by commas; refuses anything else.
std::vector<int> ReadNumbers(const std::string& text);
