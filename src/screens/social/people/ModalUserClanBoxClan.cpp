// The page of a clan.
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/screens/GUIRoot.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/RankingListItem.h"
#include "screens/social/people/ModalUserClanBox.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/codes/ServerConst.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

using Quillvane::GameManager;

namespace {

constexpr const char* JoinLock = "joinClan";

int32_t MostMembers() { return GameManager::Rules()->ClanMaxMembers; }

bool TakesMembers(const ServerClan& clan) {
    return clan.Invite != ServerClan::InviteType::Closed && clan.MemberCount < MostMembers();
}

std::string Properties(const ServerClan& clan) {
    const auto leader = clan.Members.Get(clan.LeaderID);
    return "     Members: <#CAB18DFF>" + std::to_string(clan.MemberCount) + " / " +
           std::to_string(MostMembers()) + "</color>\n   Leader: <#CAB18DFF>" +
           (leader ? Util::Foreign(leader->Name) : "-") +
           "</color>\nWar Score: <sprite name=\"war\" color=#FFD636FF><#FFAE1CFF>" +
           Util::ToGUI(clan.RoundedWarScore()) + "</color>";
}

}  // namespace

void ModalUserClanBox::RefreshClan() {
    LabelClanName->SetText(Util::Foreign(_clan->Name));
    LabelClanWarRank->SetText(_clan->WarRank < 1 ? "" : "#" + Util::ToGUI(_clan->WarRank));
    LabelClanProperties->SetText(Properties(*_clan));
    LabelClanDescription->SetText(Util::Foreign(_clan->Description));
    RefreshJoin();
    RefreshMembers();
}

// ---- members ----------------------------------------------------------------------------------------------

void ModalUserClanBox::ClickMemberSort(const std::string& by) {
    _memberSort = by == "score"    ? ServerUser::CompareByScore
                  : by == "rank"   ? ServerUser::CompareByRank
                  : by == "lastOn" ? ServerUser::CompareByLastOn
                                   : ServerUser::CompareByAlpha;
    RefreshMembers();
}

void ModalUserClanBox::RefreshMembers() {
    ClanMemberListSortButtonAlpha->SetInteractable(_memberSort != ServerUser::CompareByAlpha);
    ClanMemberListSortButtonScore->SetInteractable(_memberSort != ServerUser::CompareByScore);
    ClanMemberListSortButtonRank->SetInteractable(_memberSort != ServerUser::CompareByRank);
    ClanMemberListSortButtonLastOn->SetInteractable(_memberSort != ServerUser::CompareByLastOn);
    RecordList<ServerUser> members;
    for (const auto& [id, member] : _clan->Members) members.push_back(member);
    std::ranges::stable_sort(members,
                             [this](const auto& a, const auto& b) { return _memberSort(*a, *b) < 0; });
    ClanMemberList->SetList(MakeListObjects(members));
}

// What the members are sorted by, in place of the score.
void ModalUserClanBox::ShowMemberDetail(ListItem& row) const {
    const auto& member = dynamic_cast<const RankingListItem&>(row);
    if (!member.User) return;
    if (_memberSort == ServerUser::CompareByLastOn)
        member.LabelScore->SetText(ServerConst::LastOnIntervalString(member.User->LastOn));
    else if (_memberSort == ServerUser::CompareByRank)
        member.LabelScore->SetText(ServerClan::ShownRank(member.User->ClanRank));
}

// ---- joining ----------------------------------------------------------------------------------------------

void ModalUserClanBox::RefreshJoin() {
    const ServerCampaign* campaign = GameManager::Campaign();
    PanelJoinClan->SetActive(!campaign || !campaign->Clan);
    ButtonJoinClan->SetInteractable(TakesMembers(*_clan));
    ButtonJoinLabel->SetText(_clan->Invite == ServerClan::InviteType::Approve ? "Apply to Clan"
                                                                              : "Join Clan");
}

void ModalUserClanBox::ClickJoinClan() {
    if (!TakesMembers(*_clan) || VanePackage::IsSyncLocked(JoinLock)) return;
    const PackagePointer package = VanePackage::Make("play");
    package->AddValue("a", "clan");
    package->AddValue("type", "apply");
    package->AddValue("cid", _clan->ClanID);
    package->ProcessingMessage = "Applying to clan...";
    package->SyncLockKey = JoinLock;
    package->NetCodeAutoRetry = true;
    package->CallbackSuccess = [self = engine::Ref(*this)](const VanePackage& reply) {
        if (const engine::Json answer = reply.ResponseJSON["apply"]; answer && self)
            self->JoinAnswered(answer);
    };
    package->CallbackError = [](const VanePackage&) {
        GUIRoot::Instance->ShowConnectionError("Clan Apply Failed");
    };
    VaneNetwork::Instance->SessionSend(package);
}

void ModalUserClanBox::JoinAnswered(const engine::Json& answer) {
    constexpr std::array titles{"Problem Joining Clan", "Joined Clan", "Join Clan"};
    const int32_t result = answer["ok"].Int();
    if (result < 0 || result >= static_cast<int32_t>(titles.size())) return;
    MessageBox::Instance->Show(titles.at(static_cast<size_t>(result)), answer["msg"].TextOr(""));
    if (result == 1 && _clan) RefreshClan();
}
