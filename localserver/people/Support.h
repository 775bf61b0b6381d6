#pragma once
#include "base/Json.h"

#include <cstdint>

struct Profile;
struct Request;

// The members of a clan lend each other a hero: for one battle the hero's card comes along, and the hero
// earns renown by it.
namespace Support {

// "clanSupport"; what it offers in a battle stands until the player has chosen.
Json Section(Request& request);
bool HasHelpers(const Request& request, int deck);
// Whether this member has a card that somebody of the deck can play, and has not just helped the player.
bool CanHelp(const Request& request, int member, int deck);
// The card, as a step gives it: {"give", "of", "upgraded"}.
Json Take(Request& request, int member);

// What the hero whom the player lends has earned, as far as that hero can still gain any.
std::int64_t RenownOf(const Profile& lender);
// Lends this hero to the clan from now on. The hero lent before gets the renown that he has earned.
void Lend(Request& request, int hero);
void PayRenown(Request& request);

}  // namespace Support
