#pragma once
#include "base/Json.h"

struct Request;

// The members of a clan lend each other a hero: for one battle his card comes along, and he earns renown by
// it.
namespace Support {

Json Section(const Request& request);  // "clanSupport"
bool HasHelpers(const Request& request, int deck);
// Whether this member has a card that somebody of the deck can play, and has not just helped him.
bool CanHelp(const Request& request, int member, int deck);
// The card, as a step gives it: {"give", "of", "upgraded"}.
Json Take(Request& request, int member);

}  // namespace Support
