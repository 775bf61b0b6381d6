#pragma once
#include "base/Json.h"

#include <cstdint>
#include <string>

struct Profile;
struct Request;

// What the player has been given, and may take when he likes: the rewards of his inbox.
namespace Gifts {

// Rewards as they are authored, with the words that come with them. The player has earned them at that time.
void Add(Request& request, const std::string& text, const Json& rewards, std::int64_t when);
void Add(Request& request, const std::string& text, const Json& rewards);  // now
// The first battles bring one each.
void AfterBattle(Request& request);
// Those after the one that the client has seen last.
Json Since(const Request& request, int last);
// Whether a copy of this card waits there.
bool Hold(const Profile& player, int card);
// Takes one place of a gift: "claim".
Json Claim(Request& request);

}  // namespace Gifts
