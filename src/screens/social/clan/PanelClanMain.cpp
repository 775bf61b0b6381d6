// The page of the player's own clan: its head, its sections and the members.
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/shared/Offers.h"
#include "screens/social/chat/ShownMessage.h"
#include "screens/social/clan/PanelClan.h"
#include "state/campaign/OwnClan.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"

#include <algorithm>

using Quillvane::GameManager;

namespace {

// One value for the fades of the sections, so that they appear at the same pace.
constexpr float SectionFade = 0.5F;

}  // namespace

// Opens the page afresh. Clearing the section name is what makes RefreshClanMain open the quests
// again: with a name still set, that call would refresh the head and leave the section as it was.
void PanelClan::ShowClanMain() {
    _mainSection.clear();
    _memberSort = &ServerUser::CompareByScore;
    RefreshClanMain();
}

void PanelClan::RefreshClanMain() {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    if (auto* message = LabelClanDescription->Host().GetAbove<engine::Button>()) {
        // Members without this permission can only read the message.
        message->TargetGraphic->Host().SetActive(clan->HasPermission("message"));
        // Without the permission the button still works while there is a message, because
        // ClickMessageEdit then opens a box to read it.
        message->SetInteractable(clan->HasPermission("message") || !clan->Message.empty());
    }
    LabelClanName->SetText(ShownName(clan->Name));
    LabelClanWarRank->SetText(clan->WarRank < 0 ? "?" : ClanCommon::Place(*clan));
    LabelClanProperties->SetText(ClanCommon::Properties(*clan));
    // Taken from the edits, not from clan->Message, so that a refresh shows the same text as
    // EditMessage does right after an answer.
    LabelClanDescription->SetText(GameManager::Campaign()->ClanEdits.Shown().Message);
    _lentHero.Refresh();
    ClanSettingsRank->SetText(ServerClan::ShownRank(clan->GetRank()));
    StarTabSettings->SetActive(clan->HasPermission("approve") && !clan->Applicants.empty());
    // Only when no section is open yet: a later refresh must not throw the player out of the
    // section he is in.
    if (_mainSection.empty()) ShowMainAreas(false);
    OnTimerEachSecond();
}

// ---- sections ---------------------------------------------------------------------------------------------

bool PanelClan::OpenSection(const char* name, const char* title) {
    // The callers stop on false, so a tap on the section that is already open neither saves, fades
    // nor fills it again.
    if (_mainSection == name) return false;
    // The new name must be set before the next line compares it. HideMainAll switches the shared
    // parts off, so a caller switches on what its section needs only after this method has
    // returned true.
    _mainSection = name;
    LabelAttacks->Host().Parent()->SetActive(_mainSection == "areas");
    LabelSectionTitle->SetText(title);
    HideMainAll();
    return true;
}

void PanelClan::HideMainAll() {
    // A change of section passes through here, so edits still waiting in SaveOnceLeft are saved
    // when the player moves on.
    SaveClanChanges();
    // The sections are made transparent, not inactive; the caller's Fade from 0 to 1 brings one of
    // them back.
    for (const Section& section : {MainSectionAreas, MainSectionMembers, MainSectionSettings})
        section->SetOpacity(0);
    LabelRightSideMessage->Host().SetActive(false);
    ClanMemberListSortButtons->SetActive(false);
    ClanAreaRationsInfoPanel->SetActive(false);
}

void PanelClan::ShowMainAreas(bool) {
    if (!OpenSection("areas", "Quests")) return;
    ClanAreaRationsInfoPanel->SetActive(true);
    MainSectionAreas->Fade(0, SectionFade, 0, 1, true);
    RefreshMainAreas();
}

void PanelClan::ShowMainMembers(bool) {
    if (!OpenSection("members", "Members")) return;
    ClanMemberListSortButtons->SetActive(true);
    MainSectionMembers->Fade(0, SectionFade, 0, 1, true);
    RefreshMainMembers();
    // An empty table means that the members are not known yet, since the player himself is one;
    // the message stands in until the clan is refreshed.
    if (OwnClan() && OwnClan()->Members.empty()) GameManager::Campaign()->RefreshClan();
}

void PanelClan::ShowMainSettings(bool) {
    if (!OpenSection("settings", "Settings")) return;
    RefreshClanMainSettings();
    MainSectionSettings->Fade(0, SectionFade, 0, 1, true);
}

void PanelClan::ShowMainApplicants(bool) {
    // Applicants borrow the section and the list of the members, but under their own name, so that
    // RefreshSection can tell the two apart. The sort buttons stay off, as HideMainAll left them.
    if (!OpenSection("settingsApplicants", "Applicants")) return;
    MainSectionMembers->Fade(0, SectionFade, 0, 1, true);
    RefreshMainApplicants();
}

void PanelClan::RefreshSection() {
    if (_mainSection == "areas") RefreshMainAreas(true);
    if (_mainSection == "members") RefreshMainMembers(true);
    if (_mainSection == "settings") RefreshClanMainSettings();
    if (_mainSection != "settingsApplicants") return;
    // A player who has meanwhile lost the right to approve is moved to the settings instead of
    // being left with the applicants.
    if (OwnClan()->HasPermission("approve"))
        RefreshMainApplicants(true);
    else
        ShowMainSettings(false);
}

// ---- members ----------------------------------------------------------------------------------------------

void PanelClan::ClickMemberSort(std::string sort) {
    _memberSort = ClanCommon::OrderBy(sort);
    RefreshMainMembers();
}

void PanelClan::RefreshMainMembers(bool isNews) {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    const std::pair<Button, ClanCommon::MemberOrder> buttons[] = {
        {ClanMemberListSortButtonAlpha, &ServerUser::CompareByAlpha},
        {ClanMemberListSortButtonScore, &ServerUser::CompareByScore},
        {ClanMemberListSortButtonLastOn, &ServerUser::CompareByLastOn},
        {ClanMemberListSortButtonRank, &ServerUser::CompareByRank},
        {ClanMemberListSortButtonLevel, &ServerUser::CompareByLevel}};
    // The button of the current order is disabled: when sorted by score, only the score button
    // can't be tapped.
    for (const auto& [button, order] : buttons) button->SetInteractable(order != _memberSort);
    // Set on each refresh because RefreshMainApplicants puts its own callbacks on the same list.
    // They read _memberSort when a row is adjusted, so they follow a later change of order.
    ClanMemberList->AdjustItemPre = {
        [this](ListItem& row, int, int) { ClanCommon::PrepareMember(row, _memberSort); }};
    ClanMemberList->AdjustItemPost = {
        [this](ListItem& row, int, int) { ClanCommon::ShowMemberDetail(row, _memberSort); }};
    ListMembers(clan->Members, _memberSort, isNews);
    LabelRightSideMessage->SetText("The members are not known yet.");
    LabelRightSideMessage->Host().SetActive(clan->Members.empty());
}

// With isNews the list keeps its scroll position: the player may be reading it.
void PanelClan::ListMembers(const RecordTable<ServerUser>& users, ClanCommon::MemberOrder order,
                            bool isNews) {
    RecordList<ServerUser> list;
    for (const auto& [id, user] : users) list.push_back(user);
    // An order answers below zero if the first user comes first. At 0 the stable sort keeps the
    // two as they stood in the table, so equal scores don't swap places between refreshes.
    std::ranges::stable_sort(list, [order](const auto& a, const auto& b) { return order(*a, *b) < 0; });
    if (isNews)
        ClanMemberList->DoAddToList(MakeListObjects(list), 0, false);
    else
        ClanMemberList->SetList(MakeListObjects(list));
}

void PanelClan::RefreshMainApplicants(bool isNews) {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    // Uses the fixed order by name, the same as the sort below, whatever order the player has
    // picked for the members.
    ClanMemberList->AdjustItemPre = {
        [](ListItem& row, int, int) { ClanCommon::PrepareMember(row, &ServerUser::CompareByAlpha); }};
    // Drops the callback left by RefreshMainMembers; otherwise the applicants' rows would still
    // get the detail of the members' sort order.
    ClanMemberList->AdjustItemPost.clear();
    ListMembers(clan->Applicants, &ServerUser::CompareByAlpha, isNews);
    LabelRightSideMessage->SetText("There are currently no applicants.");
    LabelRightSideMessage->Host().SetActive(clan->Applicants.empty());
}

void PanelClan::ClickRankList() {
    const ServerQuests* quests = GameManager::Quests();
    if (quests && quests->WarEventClan)
        Offers::Instance().ShowRanking(quests->WarEventClan, PanelRankList.Get());
}
