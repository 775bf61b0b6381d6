/*
 * Holds user and clan records in two tables that all callers share. Keep stamps a record with the
 * unscaled clock, and IsOld measures its age from that stamp, both when another record is stored
 * and when one is read. Reading an expired record gives null but leaves it in its table; the next
 * store of the same kind removes it.
 */
#include "state/clan/ServerCache.h"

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

bool IsOwn(const ServerUser& user) { return user.UserID == VaneNetwork::GetUserID(); }
// No clan is exempt from ageing, not even the player's own. This overload lets IsOld serve both
// kinds of record.
bool IsOwn(const ServerClan&) { return false; }

template <class Record>
bool IsOld(const Record& record) {
    const auto now = static_cast<float>(engine::Clock::UnscaledTime());
    // A record of exactly 300 seconds is still fresh: at time 1000, one stored at 700 is returned
    // and one stored at 699 is not.
    return !IsOwn(record) && record.CacheTime < now - KeptSeconds;
}

// Adds a record, and drops those that have become too old.
template <class Record>
void Keep(RecordTable<Record>& table, int32_t id, std::shared_ptr<Record> record) {
    table.RemoveIf([](int32_t, const auto& known) { return IsOld(*known); });
    record->CacheTime = static_cast<float>(engine::Clock::UnscaledTime());
    table.Set(id, std::move(record));
}

template <class Record>
std::shared_ptr<Record> Fresh(const RecordTable<Record>& table, int32_t id) {
    const std::shared_ptr<Record> record = table.Get(id);
    return record && !IsOld(*record) ? record : nullptr;
}

}  // namespace

namespace ServerCache {

void CacheUser(std::shared_ptr<ServerUser> user) {
    const int32_t id = user->UserID;  // read first, since the next line moves the record
    Keep(users, id, std::move(user));
}
void CacheClan(std::shared_ptr<ServerClan> clan) {
    const int32_t id = clan->ClanID;  // read first, since the next line moves the record
    Keep(clans, id, std::move(clan));
}

std::shared_ptr<ServerUser> GetUser(int32_t id) {
    const std::shared_ptr<ServerUser> user = Fresh(users, id);
    if (user) engine::LogInfo("GET CACHE USER " + std::to_string(id));
    return user;
}

std::shared_ptr<ServerClan> GetClan(int32_t id) { return Fresh(clans, id); }
void ClearUser(int32_t id) { users.Remove(id); }
void ClearClan(int32_t id) { clans.Remove(id); }

}  // namespace ServerCache
