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

// A deck holds so many copies of this card at most.
int MostInDeck(const CardList::Card& card);

// Saves the deck of the request and returns its number. A hero who is new in it, and for whom the request
// names no cards, brings cards that the player owns.
int SaveDeck(Profile& player, const Call& call, const World& world);

// Of these copies, what the deck can play takes the place of basic cards. Mythic cards are a choice. Returns
// whether there were any.
bool FillDeck(PlayerDeck& deck, const std::map<int, int>& offered, const World& world);

// Nine more decks, for gems.
void BuyDeckPage(const Request& request);

// The deck of a request, as it is kept. Refuses cards and heroes that the player does not
// have, and what the rules of a deck forbid. A deck without heroes is kept and marked as not valid; one with
// few cards is filled up with basic cards in battle.
PlayerDeck ReadDeck(const Call& call, const Profile& player, const World& world);

// Whole numbers joined by commas; refuses anything else.
std::vector<int> ReadNumbers(const std::string& text);
