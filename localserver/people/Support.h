#pragma once
#include "base/Json.h"

#include <cstdint>

struct Profile;
struct Request;

// Members of a clan lend each other a hero: his card comes along for one battle, and he earns renown.
namespace Support {

// The section "clanSupport". In a battle the offered heroes stay the same until the client asks again.
Json Section(Request& request);
bool HasHelpers(const Request& request, int deck);
// Whether a hero of the deck can play this member's card, and the member has not helped the player in the
// last 12 hours.
bool CanHelp(const Request& request, int member, int deck);
// Takes the member's help. Returns a step that gives the card: {"give", "of", "upgraded"}.
Json Take(Request& request, int member);

// The hero that the player lends to members of his clan; 0 without heroes.
int LentHero(const Profile& lender);
// The renown that the player's lent hero has earned; 0 if he cannot gain any more.
std::int64_t RenownOf(const Profile& lender);
// Lends this hero to the clan from now on. The hero lent before gets the renown that he has earned.
void Lend(Request& request, int hero);
void PayRenown(Request& request);

}  // namespace Support
