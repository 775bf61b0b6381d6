/*
 * Holds user and clan records by ID in two tables that live as long as the program. Storing a
 * record stamps it with the current unscaled time, and a lookup removes it and returns null once
 * it is older than KeptSeconds. Nothing else clears old records, so one that is not asked for
 * stays in its table.
 */
#include "state/player/ServerCache.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "foundation/records/JSONSerializable.h"
#include "net/session/VaneNetwork.h"
#include "state/clan/ServerClan.h"
#include "state/player/ServerUser.h"

namespace {

constexpr float KeptSeconds = 300;

RecordTable<ServerUser> users;
RecordTable<ServerClan> clans;

template <class Record>
void Keep(RecordTable<Record>& table, int32_t id, std::shared_ptr<Record> record) {
    record->CacheTime = static_cast<float>(engine::Clock::UnscaledTime());
    table.Set(id, std::move(record));
}

template <class Record>
std::shared_ptr<Record> Fresh(RecordTable<Record>& table, int32_t id) {
    std::shared_ptr<Record> record = table.Get(id);
    // A record stored at second 100 is still returned at 400 and is removed at 401.
    if (!record || record->CacheTime >= static_cast<float>(engine::Clock::UnscaledTime()) - KeptSeconds)
        return record;
    table.Remove(id);
    return nullptr;
}

}  // namespace

namespace ServerCache {

void CacheUser(std::shared_ptr<ServerUser> user) {
    const int32_t id = user->UserID;  // before the record is given away
    Keep(users, id, std::move(user));
}
void CacheClan(std::shared_ptr<ServerClan> clan) {
    const int32_t id = clan->ClanID;  // before the record is given away
    Keep(clans, id, std::move(clan));
}

std::shared_ptr<ServerUser> GetUser(int32_t id) {
    // The player's own record skips the age check and is returned however old it is.
    std::shared_ptr<ServerUser> user = id == VaneNetwork::GetUserID() ? users.Get(id) : Fresh(users, id);
    if (user) engine::LogInfo("GET CACHE USER " + std::to_string(id));
    return user;
}

std::shared_ptr<ServerClan> GetClan(int32_t id) { return Fresh(clans, id); }
void ClearUser(int32_t id) { users.Remove(id); }

}  // namespace ServerCache
