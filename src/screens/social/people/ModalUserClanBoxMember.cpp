// What an officer does with members and applicants of his clan.
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxListSelect.h"
#include "net/session/VaneNetwork.h"
#include "screens/social/people/ModalUserClanBox.h"
#include "state/campaign/OwnClan.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerCache.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "state/rules/ServerRules.h"

using Quillvane::GameManager;

std::string ModalUserClanBox::OfferManagement() {
    const ServerClan* clan = OwnClan();
    if (!clan) return "";
    const int32_t user = _user->UserID;
    if (clan->Applicants.Get(user)) {
        const bool mayDecide = clan->HasPermission("approve");
        UserContentClanApplicant->SetActive(mayDecide);
        return mayDecide ? "This player is applying to join your clan" : "";
    }
    const auto member = clan->Members.Get(user);
    if (!member) return "";
    ButtonRaidTest->SetActive(GameManager::Rules()->War_AllowTestRaid &&
                              GameManager::Campaign()->RaidAllowed() && member->Score > 0);
    const bool canPromote = clan->CanPromote(user), canRemove = clan->CanRemove(user);
    UserContentClanMember->SetActive(canPromote || canRemove);
    ButtonPromote->SetActive(canPromote);
    ButtonRemove->SetActive(canRemove);
    const std::string rank = "Rank: " + ServerClan::ShownRank(member->ClanRank);
    if (canPromote || canRemove) return rank;
    if (!clan->HasPermission("promote") && !clan->HasPermission("remove")) return "";
    return user == VaneNetwork::GetUserID()
               ? rank
               : rank + "\n\nNo management can be performed on same or higher rank.";
}

// When the answer comes, the clan's record is up to date already, and another page may be open.
void ModalUserClanBox::SendMemberAction(const PackagePointer& package, const MemberAction& action) {
    package->ProcessingMessage = action.Processing;
    package->SyncLockKey = "clanMember" + std::to_string(_user->UserID);
    package->CallbackSuccess = [self = engine::Ref(*this), title = action.Title,
                                user = _user->UserID](const VanePackage& reply) {
        ServerCache::ClearUser(user);  // the cached profile has the member's old clan and rank
        if (!self || !self->Host().IsActive()) return;
        if (const engine::Json answer = reply.ResponseJSON["apply"])
            MessageBox::Instance->Show(title, answer["msg"].TextOr(""));
        self->RefreshUser();
    };
    package->CallbackError = ClanCommon::Banner(action.Failure);
    VaneNetwork::Instance->SessionSend(package);
}

// ---- applicants -------------------------------------------------------------------------------------------

void ModalUserClanBox::ClickUserClanApplicantApprove() {
    DecideApplication("approve", {"Approving clan member...", "Clan Approval", "Member Approval Failed"});
}

void ModalUserClanBox::ClickUserClanApplicantReject() {
    DecideApplication("reject", {"Rejecting clan applicant...", "Clan Approval", "Member Rejection Failed"});
}

void ModalUserClanBox::DecideApplication(const char* status, const MemberAction& action) {
    const PackagePointer package = ClanCommon::Request("approve", OrderKind::Payment);
    package->AddValue("auid", _user->UserID);
    package->AddValue("status", status);
    SendMemberAction(package, action);
}

// ---- members ----------------------------------------------------------------------------------------------

void ModalUserClanBox::ClickUserClanMemberPromote() {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    const std::string own = clan->GetRank(), current = clan->GetRank(_user->UserID);
    if (own == current) return;
    const std::vector<std::string> ranks = GameManager::Rules()->GetPromoteRanks(own);
    std::vector<std::string> shown;
    for (const std::string& rank : ranks) shown.push_back(ServerClan::ShownRank(rank));
    MessageBoxListSelect::Instance->Show(
        "Select Rank", shown,
        [self = engine::Ref(*this), user = _user->UserID, ranks](int chosen, const std::string&) {
            if (self) self->Promote(user, ranks.at(static_cast<size_t>(chosen)));
        },
        ServerClan::ShownRank(current));
}

void ModalUserClanBox::Promote(int32_t user, const std::string& rank) {
    const PackagePointer package = ClanCommon::Request("promote", OrderKind::Payment);
    package->AddValue("puid", user);
    package->AddValue("rank", rank);
    const auto send = [self = engine::Ref(*this), package] {
        if (self)
            self->SendMemberAction(package, {"Promoting clan member...", "Promote", "Promote Action Failed"});
    };
    if (GameManager::Rules()->PlaceOfRank(rank) != 0) return send();
    MessageBox::Instance->Show("Resign as Leader?",
                               "Promoting another player to Leader of your clan will demote yourself to "
                               "Officer status.\nDo you wish to continue?",
                               true, send);
}

void ModalUserClanBox::ClickUserClanMemberRemove() {
    const PackagePointer package = ClanCommon::Request("leave", OrderKind::Payment);
    package->AddValue("luid", _user->UserID);
    MessageBox::Instance->Show(
        "Remove User", "Remove " + Util::Foreign(_user->Name) + " from the clan?", true,
        [self = engine::Ref(*this), package] {
            if (self)
                self->SendMemberAction(package,
                                       {"Removing clan member...", "Remove Member", "Remove Action Failed"});
        });
}
