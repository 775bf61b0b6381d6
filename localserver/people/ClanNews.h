#pragma once
#include <cstdint>
#include <string>

struct World;

// What the members of a clan hear of it over the chat.
namespace ClanNews {

// Tells the members of clans what a request has changed there. Each gets the clan as he may see it.
void Tell(World& world, std::int64_t now);
void TellOutcast(World& world, int userID);
// Of what others have decided he reads in the menu.
void WriteTo(World& world, int userID, const std::string& text);
// A leader who has been away for weeks is followed by a member who plays.
void Succeed(World& world, int id, int member, std::int64_t now);
// The channels that he is in now.
void SetChannels(World& world, int userID);

}  // namespace ClanNews
