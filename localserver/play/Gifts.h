#pragma once
#include "base/Json.h"

#include <cstdint>
#include <string>

struct Profile;
struct Request;

// The rewards in the player's inbox, which he can claim at any time.
namespace Gifts {

// Adds rewards in the form of the world's files, with a text. `when`: the time at which the player has earned
// them.
void Add(Request& request, const std::string& text, const Json& rewards, std::int64_t when);
void Add(Request& request, const std::string& text, const Json& rewards);  // earned now
// Adds the gift that comes after this battle: the first battles bring one each.
void AfterBattle(Request& request);
// The gifts after the one with the number `last`.
Json Since(const Request& request, int last);
// Whether the inbox has a copy of this card.
bool Hold(const Profile& player, int card);
// The request "claim" for one reward of a gift.
Json Claim(Request& request);

}  // namespace Gifts
