#pragma once
#include "gui/screens/GUIScreen.h"
#include "screens/social/clan/ClanCommon.h"
#include "screens/social/clan/LentHero.h"
#include "state/clan/ClanEdits.h"

#include <functional>
#include <string>

class AwaitedList;
class GUIButton;
class ListItem;
class ScrollInfinite;
class ServerUser;
class UIFader;
namespace engine {
class Label;
class TextInput;
}  // namespace engine

// The clans: a player without one finds or founds one here, and a member sees the page of his clan.
//
// Its source files: PanelClan (finding, founding, joining), PanelClanMain (the clan's page and its sections),
// PanelClanSettings (edits and leaving), PanelClanAreas (quests).
class PanelClan : public GUIScreen, public LentHero::Screen {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using Page = engine::Ref<GUIScreen>;
    using Button = engine::Ref<GUIButton>;
    using Section = engine::Ref<UIFader>;
    static engine::Ref<PanelClan> Instance;

    // ---- set in the layout, together with the parts of `LentHero::Screen` ----
    Page PanelNoClan{}, PanelClanCreate{}, PanelClanMain{}, PanelRankList{};
    engine::Ref<ScrollInfinite> ClanList{};
    engine::Ref<AwaitedList> AwaitedClans{};
    Part NoClansFound{};
    engine::Ref<engine::TextInput> SearchClanInput{}, NewClanNameInput{}, NewClanDescriptionInput{};
    Section ClanSearchLoadingPanel{};
    Button NewClanSubmitButton{};

    LabelPart LabelClanName{}, LabelClanWarRank{}, LabelClanProperties{}, ClanSettingsRank{};
    LabelPart LabelClanDescription{};  // the clan's message to its members
    LabelPart LabelSectionTitle{}, LabelRightSideMessage{};
    Section MainSectionAreas{}, MainSectionMembers{}, MainSectionSettings{};
    engine::Ref<ScrollInfinite> ClanMemberList{}, ClanAreaList{};
    Part ClanMemberListSortButtons{};
    Button ClanMemberListSortButtonAlpha{}, ClanMemberListSortButtonScore{}, ClanMemberListSortButtonLastOn{},
        ClanMemberListSortButtonRank{}, ClanMemberListSortButtonLevel{};
    Part StarTabSettings{}, StarButtonApplicants{};  // shown while a player has applied to join
    LabelPart ClanSettingsDescValue{}, ClanSettingsInviteValue{}, ClanSettingsReqScoreValue{};
    LabelPart ClanSettingsApplicants{};  // to hide this label or one of the next two, hide its parent
    LabelPart LabelAttacks{}, LabelAttacksTimer{};
    Part ClanAreaRationsInfoPanel{};

    // ---- without a clan ----
    void RefreshNoClan();
    void SearchForClan();
    void JoinClan(const ServerClan& clan);
    void ShowCreateClan();
    void OnCreateClanChanged();
    void SubmitCreateClan();
    static char32_t ValidateClanName(const std::u32string& text, int place, char32_t character);

    // ---- the player's own clan ----
    void ShowClanMain();
    void RefreshClanMain() override;
    void ShowMainAreas(bool sound);
    void ShowMainMembers(bool sound);
    void ShowMainSettings(bool sound);
    void ShowMainApplicants(bool sound);
    void ClickMemberSort(std::string sort);  // "alpha", "score", "lastOn", "rank", "level"
    void ClickRankList();

    // ---- settings ----
    void ClickMessageEdit();
    void ClickSettingsDescription();
    void ClickSettingsInvite();
    void ClickSettingsReqWarScore();
    void ClickSettingsApplicants();
    void ClickSettingsLeaveClan();
    void SaveClanChanges();

    void ClickClanSupportCard() { _lentHero.Click(); }

    GUIScreen* CurrentDefaultChildScreen() override;
    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnChildShow(GUIScreen& child) override;
    void OnTimerEachSecond() override;

  private:
    void LoadClans(const char* type, const std::string& name = {});
    void ReceivedClanList(const VanePackage& reply);
    void ShowOwnClan();
    void OnClanUpdated();

    void RefreshSection();
    bool OpenSection(const char* name, const char* title);
    void HideMainAll();
    void RefreshMainMembers(bool isNews = false);
    void RefreshMainApplicants(bool isNews = false);
    void ListMembers(const RecordTable<ServerUser>& users, ClanCommon::MemberOrder order,
                     bool isNews = false);

    void RefreshClanMainSettings();
    void EditMessage(const std::string& words, const std::string& before, const std::string& question);
    bool AskAgain(const std::string& words, const std::string& theirs);
    static void KeepWords(const ClanEdits::Rules& refused, const ClanEdits::Rules& standing);
    void EditRules(const std::function<void(ClanEdits::Rules&)>& edit);
    engine::Routine SaveOnceLeft(engine::Ref<engine::Object> row);
    static bool May(const char* permission);
    static bool MayStill(const char* permission);  // as May, but a box tells the player if he may not
    void LeaveClan(int32_t clan);

    void RefreshMainAreas(bool isNews = false);
    void ClanListItemClick(ListItem& item);

    PackagePointer _searchClanVanePackage{};
    std::string _mainSection{};  // "areas", "members", "settings", "settingsApplicants"; empty: none open
    ClanCommon::MemberOrder _memberSort = nullptr;
    engine::RoutineHandle _editsRow{};
    bool _leavingClan = false;
    LentHero _lentHero{*this};
};
