#pragma once
#include <cstdint>
#include <memory>

class ServerClan;
class ServerUser;

// Profiles of other players and clans, kept for five minutes, so that opening one again needs no request. The
// player's own stays until it is cleared.
namespace ServerCache {

void CacheUser(std::shared_ptr<ServerUser> user);
void CacheClan(std::shared_ptr<ServerClan> clan);
std::shared_ptr<ServerUser> GetUser(int32_t id);  // null if the profile is not stored, or too old
std::shared_ptr<ServerClan> GetClan(int32_t id);  // null if the profile is not stored, or too old
void ClearUser(int32_t id);
void ClearClan(int32_t id);

}  // namespace ServerCache
