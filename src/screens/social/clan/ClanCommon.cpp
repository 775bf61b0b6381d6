/*
 * Builds the requests that the clan pages send and the texts and member rows that they show. Join
 * takes the whole path: it checks the clan, fills a package from Request, sends it, and ends in
 * TellAnswer or in the banner for a refusal. For lists of members, a MemberOrder is both the
 * comparison for sorting and the key by which PrepareMember and ShowMemberDetail choose what a row
 * displays.
 */
#include "screens/social/clan/ClanCommon.h"

#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/RankingListItem.h"
#include "screens/social/chat/ShownMessage.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "state/rules/ServerRules.h"

using Quillvane::GameManager;

namespace {

// Shows nothing if the answer is missing or has an unknown code. `joined` runs only for code 1: a
// player who has merely applied isn't a member yet.
void TellAnswer(const engine::Json& answer, const std::function<void()>& joined) {
    constexpr int32_t Refused = 0, Joined = 1, Applied = 2;
    if (!answer) return;
    const int32_t result = answer["ok"].Int();
    const char* title = result == Refused   ? "Problem Joining Clan"
                        : result == Joined  ? "Joined Clan"
                        : result == Applied ? "Join Clan"
                                            : nullptr;
    if (!title) return;
    MessageBox::Instance->Show(title, std::string(answer["msg"].TextOr("")));
    if (result == Joined) joined();
}

}  // namespace

namespace ClanCommon {

// `type` is compared as a string_view, so that its text counts and not its address. Callers may
// still change the package before sending it, as Join does with `Shows`.
PackagePointer Request(const char* type, OrderKind kind) {
    PackagePointer package = VanePackage::Make("play", kind);
    package->AddValue("a", "clan");
    package->AddValue("type", type);
    // A payment's answer has to bring the clan's record, which the payment changes. Claimed renown
    // ("claimXP") needs no record: the client shows it before the answer.
    const bool changesClan = kind == OrderKind::Payment && type != std::string_view("claimXP");
    package->Shows = changesClan ? std::vector<std::string>{"clan"} : std::vector<std::string>();
    return package;
}

// The returned function owns the text, so it can be called long after the caller's string is gone.
std::function<void(const VanePackage&)> Banner(std::string failure) {
    return [failure = std::move(failure)](const VanePackage& refused) {
        VaneConnector::ShowRefusal(refused, failure);
    };
}

// ---- joining ----------------------------------------------------------------------------------------------

bool TakesMembers(const ServerClan& clan) {
    // Every invite type but Closed passes, including those where the clan must first accept the
    // player. Join therefore covers both joining and applying.
    return clan.MemberCount < GameManager::Rules()->ClanMaxMembers &&
           clan.Invite != ServerClan::InviteType::Closed;
}

void Join(const ServerClan& clan, std::function<void()> joined) {
    constexpr const char* Lock = "joinClan";
    // The key tested here is the one put on the package below, so further taps do nothing while it
    // is locked.
    if (!TakesMembers(clan) || VanePackage::IsSyncLocked(Lock)) return;
    const PackagePointer package = Request("apply", OrderKind::Payment);
    package->AddValue("cid", clan.ClanID);
    package->SyncLockKey = Lock;
    package->Shows.clear();  // the answer has no record if the clan has yet to accept the player
    package->ProcessingMessage = "Applying to clan...";
    package->CallbackSuccess = [joined = std::move(joined)](const VanePackage& reply) {
        TellAnswer(reply.ResponseJSON["apply"], joined);
    };
    package->CallbackError = Banner("Clan Apply Failed");
    // Sent last, when the lock, the callbacks and the cleared `Shows` are in place.
    VaneNetwork::Instance->SessionSend(package);
}

std::string Place(const ServerClan& clan) { return clan.WarRank < 1 ? "-" : "#" + Util::ToGUI(clan.WarRank); }

std::string Properties(const ServerClan& clan) {
    // The leader is looked up among the members that the record holds; if he isn't there, a dash
    // stands for his name.
    const auto leader = clan.Members.Get(clan.LeaderID);
    return fmt::format(
        "     Members: <#CAB18DFF>{} / {}</color>\n   Leader: <#CAB18DFF>{}</color>\n"
        "War Score: <sprite name=\"war\" color=#FFD636FF><#FFAE1CFF>{}</color>",
        clan.MemberCount, GameManager::Rules()->ClanMaxMembers, leader ? ShownName(leader->Name) : "-",
        Util::ToGUI(clan.RoundedWarScore()));
}

// ---- members ----------------------------------------------------------------------------------------------

MemberOrder OrderBy(const std::string& name) {
    // Any other name, "alpha" included, sorts by name.
    return name == "score"    ? &ServerUser::CompareByScore
           : name == "lastOn" ? &ServerUser::CompareByLastOn
           : name == "rank"   ? &ServerUser::CompareByRank
           : name == "level"  ? &ServerUser::CompareByLevel
                              : &ServerUser::CompareByAlpha;
}

void PrepareMember(ListItem& row, MemberOrder order) {
    // The war icon belongs to the score. It is set for just the two orders in which
    // ShowMemberDetail leaves the score in the row; in the others a date, level or rank takes that
    // place, and the icon would mislead.
    const bool showsScore = order == &ServerUser::CompareByAlpha || order == &ServerUser::CompareByScore;
    dynamic_cast<RankingListItem&>(row).ScoreIconSpriteName = showsScore ? "war" : "";
}

// The row must be a RankingListItem, or the cast throws. Sorting by name or score matches no
// branch, so the label keeps what it had.
void ShowMemberDetail(ListItem& row, MemberOrder order) {
    const auto& member = dynamic_cast<const RankingListItem&>(row);
    if (!member.User) return;
    if (order == &ServerUser::CompareByLastOn)
        member.LabelScore->SetText(GameManager::Rules()->LastOnIntervalString(member.User->LastOn));
    else if (order == &ServerUser::CompareByLevel)
        member.LabelScore->SetText("Lvl " + std::to_string(member.User->Level));
    else if (order == &ServerUser::CompareByRank)
        member.LabelScore->SetText(ServerClan::ShownRank(member.User->ClanRank));
}

}  // namespace ClanCommon
