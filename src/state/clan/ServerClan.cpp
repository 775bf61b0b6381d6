/*
 * Fills a clan from records that may be partial, answers questions of rank and rights, and passes
 * the war standing on to the quests. Reading overwrites the texts and counts, but keeps the invite
 * rule, required score, rank, permissions and members if a record leaves them out. Rights come
 * from Permissions and ranks from Members; IsAbove weighs two ranks by their places in
 * ServerRules. Reading does not tell the quests of a new standing: TellWarRanking has to be called
 * for that, as UpdateWarRanking does.
 */
#include "state/clan/ServerClan.h"

#include "engine/data/Unicode.h"
#include "net/session/VaneNetwork.h"
#include "state/clan/ServerClanArea.h"
#include "state/codes/NamedValue.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ServerRules.h"
#include "state/upward/Records.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr int32_t ClanHeroXPToCollect = 5;

}  // namespace

ServerClan::ServerClan()
    : OptionsReqInvite(CircularList<InviteType>::CreateFromEnum()),
      OptionsReqWarScore(CircularList<ReqWarScoreType>::CreateFromEnum()) {}

// ---- reading the server's record ----

void ServerClan::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    ClanID = node["ID"].Int();
    Name = node["name"].TextOr("");
    Description = node["desc"].TextOr("");
    Message = node["msg"].TextOr("");
    if (node.Has("invite")) Invite = NamedValue(node["invite"].View(), InviteType::Closed);
    if (node.Has("rws")) ReqWarScore = NamedValue("p" + node["rws"].TextOr(""), ReqWarScoreType::p0);
    MemberCount = node["mc"].Int();
    LeaderID = node["lid"].Int();
    // A missing rank or one of 0 keeps the known rank; only "unranked" with 1 takes it away.
    if (const int32_t rank = node["wr"].Int(); rank > 0) WarRank = rank;
    if (node["unranked"].Int() == 1) WarRank = 0;
    WarScore = node["ws"].Float();
    // Guarded on its own, so that a faulty area does not keep the members and permissions below
    // from being read.
    engine::Guard("the areas of a clan",
                  [&] { JSONSerializable::UpdateFromJSON(Areas, node["as"], {"remove"}); });
    ReadMembers(node["ms"]);
    // An empty list counts like a missing one: the permissions read before stay.
    if (const engine::Json permissions = node["up"]; permissions.IsArray() && permissions.Size() > 0) {
        Permissions.clear();
        for (const engine::Json& name : permissions.Elements()) Permissions.insert(name.TextOr(""));
    }
    // Read after the permissions: the applicants are only for members who may approve them.
    if (node.Has("us") && HasPermission("approve")) ReadApplicants(node["us"]["approving"]);
}

// Some servers write an object without keys as "[]".
static void Replace(RecordTable<ServerUser>& users, const engine::Json& node) {
    if (node.IsArray() && node.Size() == 0)
        users.Clear();
    else
        JSONSerializable::UpdateFromJSONKeys(users, node, {"remove"});
}

void ServerClan::ReadMembers(const engine::Json& members) {
    if (!members.IsPresent()) return;
    Replace(Members, members);
    // Goes over all members, not just those in this record, so that the ones read earlier also
    // take on a changed clan name.
    for (const auto& [id, member] : Members) {
        member->ClanID = ClanID;
        member->ClanName = Name;
    }
}

void ServerClan::ReadApplicants(const engine::Json& users) {
    engine::LogInfo("CLAN: UPDATE USER STATUSES");
    // Unlike in ReadMembers, a missing node empties the table: no list means that nobody is
    // waiting.
    if (!users.IsPresent()) return Applicants.Clear();
    engine::LogInfo("CLAN: UPDATE USER STATUSES : APPROVE");
    Replace(Applicants, users);
}

void ServerClan::UpdateWarRanking(int32_t rank, int32_t score) {
    if (rank >= 0) WarRank = rank;
    if (score >= 0) WarScore = static_cast<float>(score);
    TellWarRanking();
}

// Rounds halves to the even neighbour, as the server does: 2.5 to 2.
int32_t ServerClan::RoundedWarScore() const {
    constexpr double least = std::numeric_limits<int32_t>::min(), most = std::numeric_limits<int32_t>::max();
    // Clamped while still a double, because casting a value outside the range of the integer is
    // undefined: a score of 3e9 becomes 2147483647.
    return static_cast<int32_t>(std::clamp(std::nearbyint(static_cast<double>(WarScore)), least, most));
}

void ServerClan::TellWarRanking() const {
    const ServerQuests* quests = Records::Quests();
    if (!quests || !quests->WarEventClan) return;
    quests->WarEventClan->ScoreTotal = RoundedWarScore();
    // The quests mark a missing rank with -1, so the 0 used here is translated.
    quests->WarEventClan->Rank = quests->WarEventClan->RankShow = WarRank > 0 ? WarRank : -1;
}

// ---- ranks and rights ----

std::string ServerClan::GetRank(int32_t user) const {
    const auto member = Members.Get(user == -1 ? VaneNetwork::GetUserID() : user);
    return member ? member->ClanRank : "";
}

std::string ServerClan::ShownRank(const std::string& rank) {
    return rank.empty() ? "" : engine::ToUpper(rank.substr(0, 1)) + rank.substr(1);
}

// A smaller place is a higher rank. Equal ranks give false, so members of the same rank cannot
// promote or remove each other. Without rules the answer is false too, which denies both rights.
bool ServerClan::IsAbove(int32_t user) const {
    const ServerRules* rules = Records::Rules();
    return rules && rules->PlaceOfRank(GetRank()) < rules->PlaceOfRank(GetRank(user));
}

bool ServerClan::ShowStar(int32_t clanHeroXP) const {
    // The right is checked again here, since applicants read earlier stay in the table after the
    // player has lost it.
    return (HasPermission("approve") && !Applicants.empty()) || clanHeroXP >= ClanHeroXPToCollect;
}

void ServerClan::PurgeClanAreas() {
    // An area without a timer is removed as well, like one whose timer no longer runs.
    Areas.RemoveIf(
        [](int32_t, const auto& area) { return !area->DeadlineTimer || !area->DeadlineTimer->IsRunning(); });
}
