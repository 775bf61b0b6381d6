// The profile page of a clan.
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/social/chat/ShownMessage.h"
#include "screens/social/people/ModalUserClanBox.h"
#include "state/campaign/OwnClan.h"
#include "state/clan/ServerClan.h"
#include "state/player/ServerUser.h"

#include <algorithm>

// For a clan that isn't cached this runs twice: first with what the caller's record holds, then
// when the reply has filled it.
void ModalUserClanBox::RefreshClan() {
    LabelClanName->SetText(ShownName(_clan->Name));
    // Ranks start at 1, shown as "#1"; 0 or less leaves the label empty.
    LabelClanWarRank->SetText(_clan->WarRank < 1 ? "" : "#" + Util::ToGUI(_clan->WarRank));
    LabelClanProperties->SetText(ClanCommon::Properties(*_clan));
    LabelClanDescription->SetText(ShownText(_clan->Description));
    RefreshJoin();
    RefreshMembers();
}

// ---- members ----------------------------------------------------------------------------------------------

void ModalUserClanBox::ClickMemberSort(const std::string& by) {
    _memberSort = ClanCommon::OrderBy(by);
    RefreshMembers();
}

void ModalUserClanBox::RefreshMembers() {
    // The button of the order in use is disabled, so a tap always changes the order.
    ClanMemberListSortButtonAlpha->SetInteractable(_memberSort != ServerUser::CompareByAlpha);
    ClanMemberListSortButtonScore->SetInteractable(_memberSort != ServerUser::CompareByScore);
    ClanMemberListSortButtonRank->SetInteractable(_memberSort != ServerUser::CompareByRank);
    ClanMemberListSortButtonLastOn->SetInteractable(_memberSort != ServerUser::CompareByLastOn);
    // Sorts a separate list of pointers, so the clan's own table keeps its order.
    RecordList<ServerUser> members;
    for (const auto& [id, member] : _clan->Members) members.push_back(member);
    // Below zero puts the first member ahead; at 0 both keep the order of the table.
    std::ranges::stable_sort(members,
                             [this](const auto& a, const auto& b) { return _memberSort(*a, *b) < 0; });
    ClanMemberList->SetList(MakeListObjects(members));
}

// ---- joining ----------------------------------------------------------------------------------------------

void ModalUserClanBox::RefreshJoin() {
    // A player who has a clan doesn't see the panel at all, whether or not this clan takes
    // members.
    PanelJoinClan->SetActive(!OwnClan());
    ButtonJoinClan->SetInteractable(ClanCommon::TakesMembers(*_clan));
    // The same button serves both cases; where members are approved first, a tap is only an
    // application.
    ButtonJoinLabel->SetText(_clan->Invite == ServerClan::InviteType::Approve ? "Apply to Clan"
                                                                              : "Join Clan");
}

void ModalUserClanBox::ClickJoinClan() {
    ClanCommon::Join(*_clan, [self = engine::Ref(*this)] {
        // The box may be gone when the answer comes. Passing the id instead of the record makes
        // OpenClan look in the cache again, and load the clan if it isn't there.
        if (self && self->_clan) self->ShowClan(self->_clan->ClanID);  // lists the player as a member now
    });
}
