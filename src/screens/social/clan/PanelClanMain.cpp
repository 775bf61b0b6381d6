// The page of the player's own clan: what stands above, its sections, and the members.
#include "engine/data/Unicode.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/shared/Offers.h"
#include "screens/shared/RankingListItem.h"
#include "screens/social/clan/PanelClan.h"
#include "state/codes/ServerConst.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

using Quillvane::GameManager;

namespace {

constexpr float SectionFade = 0.5F;

std::string Capitalized(const std::string& rank) {
    return engine::ToUpper(engine::Substring(rank, 0, 1)) + engine::Substring(rank, 1);
}

std::string LeaderOf(const ServerClan& clan) {
    const auto leader = clan.Members.Get(clan.LeaderID);
    return leader ? Util::Foreign(leader->Name) : "-";
}

std::string Properties(const ServerClan& clan) {
    return fmt::format(
        "     Members: <#CAB18DFF>{} / {}</color>\n   Leader: <#CAB18DFF>{}</color>\n"
        "War Score: <sprite name=\"war\" color=#FFD636FF><#FFAE1CFF>{}</color>",
        clan.MemberCount, GameManager::Rules()->ClanMaxMembers, LeaderOf(clan),
        Util::ToGUI(clan.RoundedWarScore()));
}

}  // namespace

void PanelClan::ShowClanMain() {
    _mainSection.clear();
    _memberSort = &ServerUser::CompareByScore;
    RefreshClanMain();
}

void PanelClan::RefreshClanMain() {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    TakeSettings(*clan);
    if (auto* edit = LabelClanDescription->Host().GetAbove<engine::Button>())
        edit->SetInteractable(clan->HasPermission("message"));
    LabelClanName->SetText(Util::Foreign(clan->Name));
    LabelClanWarRank->SetText(clan->WarRank < 0 ? "?" : "#" + Util::ToGUI(clan->WarRank));
    LabelClanProperties->SetText(Properties(*clan));
    LabelClanDescription->SetText(_tmpClanSettingMessage);
    RefreshSupportCard();
    ClanSettingsRank->SetText(Capitalized(clan->GetRank()));
    StarTabSettings->SetActive(clan->HasPermission("approve") && !clan->Applicants.empty());
    if (_mainSection.empty()) ShowMainAreas(false);
    LabelAttacks->Host().Parent()->SetActive(_mainSection == "areas");
    OnTimerEachSecond();
}

// ---- sections ---------------------------------------------------------------------------------------------

bool PanelClan::OpenSection(const char* name, const char* title) {
    if (_mainSection == name) return false;
    _mainSection = name;
    LabelSectionTitle->SetText(title);
    HideMainAll();
    return true;
}

void PanelClan::HideMainAll() {
    SaveClanChanges();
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
}

void PanelClan::ShowMainSettings(bool) {
    if (!OpenSection("settings", "Settings")) return;
    RefreshClanMainSettings();
    MainSectionSettings->Fade(0, SectionFade, 0, 1, true);
}

void PanelClan::ShowMainApplicants(bool) {
    if (!OpenSection("settingsApplicants", "Applicants")) return;
    MainSectionMembers->Fade(0, SectionFade, 0, 1, true);
    RefreshMainApplicants();
}

void PanelClan::RefreshSection() {
    if (_mainSection == "areas") RefreshMainAreas();
    if (_mainSection == "members") RefreshMainMembers(true);
    if (_mainSection == "settings") RefreshClanMainSettings();
    if (_mainSection != "settingsApplicants") return;
    if (OwnClan()->HasPermission("approve"))
        RefreshMainApplicants();
    else
        ShowMainSettings(false);
}

// ---- members ----------------------------------------------------------------------------------------------

void PanelClan::ClickMemberSort(std::string sort) {
    _memberSort = sort == "score"    ? &ServerUser::CompareByScore
                  : sort == "lastOn" ? &ServerUser::CompareByLastOn
                  : sort == "rank"   ? &ServerUser::CompareByRank
                  : sort == "level"  ? &ServerUser::CompareByLevel
                                     : &ServerUser::CompareByAlpha;
    RefreshMainMembers();
}

void PanelClan::RefreshMainMembers(bool isNews) {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    const std::pair<Button, MemberOrder> buttons[] = {
        {ClanMemberListSortButtonAlpha, &ServerUser::CompareByAlpha},
        {ClanMemberListSortButtonScore, &ServerUser::CompareByScore},
        {ClanMemberListSortButtonLastOn, &ServerUser::CompareByLastOn},
        {ClanMemberListSortButtonRank, &ServerUser::CompareByRank},
        {ClanMemberListSortButtonLevel, &ServerUser::CompareByLevel}};
    for (const auto& [button, order] : buttons) button->SetInteractable(order != _memberSort);
    ClanMemberList->AdjustItemPre = {[this](ListItem& item, int, int) {
        const bool showsScore =
            _memberSort == &ServerUser::CompareByAlpha || _memberSort == &ServerUser::CompareByScore;
        dynamic_cast<RankingListItem&>(item).ScoreIconSpriteName = showsScore ? "war" : "";
    }};
    ClanMemberList->AdjustItemPost = {[this](ListItem& item, int, int) { AdjustMember(item); }};
    ListMembers(clan->Members, _memberSort, isNews);
}

// A row opens the profile by itself. News do not move the list that somebody reads.
void PanelClan::ListMembers(const RecordTable<ServerUser>& users, MemberOrder order, bool isNews) {
    RecordList<ServerUser> list;
    for (const auto& [id, user] : users) list.push_back(user);
    std::ranges::stable_sort(list, [order](const auto& a, const auto& b) { return order(*a, *b) < 0; });
    if (isNews)
        ClanMemberList->DoAddToList(MakeListObjects(list), 0, false);
    else
        ClanMemberList->SetList(MakeListObjects(list));
}

// In the place of the score stands what the list is sorted by.
void PanelClan::AdjustMember(ListItem& item) const {
    const auto& row = dynamic_cast<RankingListItem&>(item);
    if (!row.User) return;
    if (_memberSort == &ServerUser::CompareByLastOn)
        row.LabelScore->SetText(ServerConst::LastOnIntervalString(row.User->LastOn));
    else if (_memberSort == &ServerUser::CompareByLevel)
        row.LabelScore->SetText("Lvl " + std::to_string(row.User->Level));
    else if (_memberSort == &ServerUser::CompareByRank)
        row.LabelScore->SetText(Capitalized(row.User->ClanRank));
}

void PanelClan::RefreshMainApplicants() {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    ClanMemberList->AdjustItemPost.clear();
    ListMembers(clan->Applicants, &ServerUser::CompareByAlpha);
    LabelRightSideMessage->SetText("There are currently no applicants.");
    LabelRightSideMessage->Host().SetActive(clan->Applicants.empty());
}

void PanelClan::ClickRankList() {
    const ServerQuests* quests = GameManager::Quests();
    if (quests && quests->WarEventClan)
        Offers::Instance().ShowRanking(quests->WarEventClan, PanelRankList.Get());
}
