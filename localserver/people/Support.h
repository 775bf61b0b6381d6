#pragma once
#include "base/Json.h"

struct Request;

// The members of a clan lend each other a hero: for one battle his card comes along, and he earns renown by
// it.
namespace Support {

Json Section(Request& request);  // "clanSupport"; what it offers in a battle stands until he has chosen
bool HasHelpers(const Request& request, int deck);
// Whether this member has a card that somebody of the deck can play, and has not just helped him.
bool CanHelp(const Request& request, int member, int deck);
// The card, as a step gives it: {"give", "of", "upgraded"}.
Json Take(Request& request, int member);

// From now on he lends this hero to others. The last one has what he has earned.
void Lend(Request& request, int hero);
void PayRenown(Request& request);

}  // namespace Support
