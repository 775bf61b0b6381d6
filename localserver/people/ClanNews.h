#pragma once
#include <cstdint>
#include <string>

struct Clan;
struct Profile;
struct World;

// Tells members about changes in their clan: over the chat's sockets, and by letters.
namespace ClanNews {

// Sends all changed clans to their members. Each member gets what he may see.
void Tell(World& world, std::int64_t now);
void TellOutcast(World& world, int userID);
// Writes a letter about what others have decided for a member. Clients show it in the menu or on the clan's
// page, unless he has joined or left a clan himself since. It replaces letters that begin with the same
// subject, or have the same text.
constexpr const char* Letter = "clan";
void WriteTo(World& world, int userID, const std::string& text, const std::string& subject = {});
void WriteTo(Profile& player, const std::string& text,
             const std::string& subject = {});  // for the player whose request is being answered
// Makes an applicant a member, and tells him so.
void TakeIn(World& world, Clan& clan, int userID, std::int64_t now);
// Gives a member a new rank, and tells him so in a letter.
void GiveRank(World& world, Clan& clan, int userID, const std::string& rank);
// Replaces a leader who has been away for weeks by a member who plays. Returns whether `member` is the new
// leader.
bool Succeed(World& world, int id, int member, std::int64_t now);
std::string WordsOfLeader(const Clan& clan);
// Gives the player the chat channels of his present clan.
void SetChannels(World& world, int userID);

}  // namespace ClanNews
