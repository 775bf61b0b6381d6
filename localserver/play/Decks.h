#pragma once
#include "base/Json.h"

#include <string>
#include <vector>

struct Call;
struct Profile;
struct World;

// Keeps the deck that the request describes. Returns its number.
int SaveDeck(Profile& player, const Call& call, const World& world);

// Nine more decks, for gems.
void BuyDeckPage(Profile& player, const World& world);

// The deck of a request, in the form that a profile keeps. Refuses cards and heroes that the player does not
// have, and what the rules of a deck forbid. A deck without heroes is kept and marked as not valid; one with
// few cards is filled up with basic cards in battle.
Json ReadDeck(const Call& call, const Profile& player, const World& world);

// Whole numbers joined by commas; refuses anything else.
std::vector<int> ReadNumbers(const std::string& text);
