#pragma once
#include "engine/data/EnumNames.h"
#include "foundation/collections/CircularList.h"
#include "foundation/records/JSONSerializable.h"

class ServerClanArea;
class ServerUser;

// A clan: the player's own, or one whose profile he looks at.
class ServerClan : public IJSONSerializable {
  public:
    enum class InviteType { Open, Approve, Closed };
    enum class ReqWarScoreType { p0, p1200, p1500, p1800, p2100, p2400 };

    ServerClan();
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    // Writes this clan's rank and score into the ranking of the clans' war: only for the player's own clan.
    void TellWarRanking() const;
    void UpdateWarRanking(int32_t rank, int32_t score);  // and tells them; values below 0 change nothing

    // What the player may do in this clan: "approve", "promote", "remove", "message", "settings",
    // "participation", "initiateQuest", "officerChat".
    bool HasPermission(std::string_view name) const { return Permissions.contains(name); }
    std::string GetRank(int32_t user = -1) const;  // -1: the player; empty for a user who is no member
    static std::string ShownRank(const std::string& rank);  // "Officer"
    bool CanPromote(int32_t user) const { return HasPermission("promote") && IsAbove(user); }
    bool CanRemove(int32_t user) const { return HasPermission("remove") && IsAbove(user); }
    int32_t RoundedWarScore() const;
    // Whether the clan page has something new for the player, whose clan hero has this much experience.
    bool ShowStar(int32_t clanHeroXP) const;
    void PurgeClanAreas();  // removes areas whose time is up

    int32_t ClanID = 0;
    std::string Name{}, Description{}, Message{};
    InviteType Invite = InviteType::Closed;
    ReqWarScoreType ReqWarScore = ReqWarScoreType::p0;
    int32_t MemberCount = 0;
    int32_t LeaderID = 0;
    int32_t WarRank = 0;  // below 1: no rank yet
    float WarScore = 0;
    RecordTable<ServerClanArea> Areas{};
    RecordTable<ServerUser> Members{}, Applicants{};
    CircularList<InviteType> OptionsReqInvite{};
    CircularList<ReqWarScoreType> OptionsReqWarScore{};
    std::set<std::string, std::less<>> Permissions{};
    float CacheTime = 0;  // when ServerCache stored this record

  private:
    bool IsAbove(int32_t user) const;
    void ReadMembers(const engine::Json& members);
    void ReadApplicants(const engine::Json& users);
};
ENUM_NAMES(ServerClan::InviteType, Open, Approve, Closed)
ENUM_NAMES(ServerClan::ReqWarScoreType, p0, p1200, p1500, p1800, p2100, p2400)
