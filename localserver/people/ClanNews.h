#pragma once
#include <cstdint>
#include <string>

struct Clan;
struct Profile;
struct World;

// What the members of a clan hear of it over the chat.
namespace ClanNews {

// Tells the members of clans what a request has changed there. Each gets the clan as this member may see it.
void Tell(World& world, std::int64_t now);
void TellOutcast(World& world, int userID);
// What others have decided about a member stands in the menu, or on the clan's page, unless the member has
// joined or left a clan by himself since. A letter takes the place of those that begin with the same subject,
// or are the same.
constexpr const char* Letter = "clan";
void WriteTo(World& world, int userID, const std::string& text, const std::string& subject = {});
void WriteTo(Profile& player, const std::string& text,
             const std::string& subject = {});  // whose request is being answered
// Makes an applicant a member, and tells him so.
void TakeIn(World& world, Clan& clan, int userID, std::int64_t now);
// A new rank, and a letter that tells the member so.
void GiveRank(World& world, Clan& clan, int userID, const std::string& rank);
// A leader who has been away for weeks is followed by a member who plays. Whether it is this one, who asks.
bool Succeed(World& world, int id, int member, std::int64_t now);
std::string WordsOfLeader(const Clan& clan);
// The channels of the clan in which the player is now.
void SetChannels(World& world, int userID);

}  // namespace ClanNews
