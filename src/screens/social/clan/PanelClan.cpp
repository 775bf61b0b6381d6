/*
 * Lets a player without a clan search for, join or found one, and moves him to the clan's page
 * once he has it. `OnAwake` sets up the widgets and `OnStart` listens to the campaign, whose news
 * reach `OnClanUpdated` and choose between the pages. Searches share one stored request, and a new
 * one replaces the old. Answers from the server can come after the panel is gone, so the callbacks
 * hold a reference to it and check that first.
 */
#include "screens/social/clan/PanelClan.h"

#include "engine/authored/Registry.h"
#include "engine/core/Numbers.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Untold.h"
#include "engine/data/Unicode.h"
#include "engine/ui/TextInput.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/lists/AwaitedList.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/text/Drafts.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/OwnClan.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"

AUTHORED(PanelClan, GUIScreen, PanelNoClan, PanelClanCreate, PanelClanMain, PanelRankList, ClanList,
         AwaitedClans, NoClansFound, SearchClanInput, NewClanNameInput, NewClanDescriptionInput,
         ClanSearchLoadingPanel, NewClanSubmitButton, LabelClanName, LabelClanWarRank, LabelClanProperties,
         ClanSettingsRank, LabelClanDescription, LabelSectionTitle, LabelRightSideMessage, MainSectionAreas,
         MainSectionMembers, MainSectionSettings, ClanMemberList, ClanAreaList, ClanMemberListSortButtons,
         ClanMemberListSortButtonAlpha, ClanMemberListSortButtonScore, ClanMemberListSortButtonLastOn,
         ClanMemberListSortButtonRank, ClanMemberListSortButtonLevel, StarTabSettings, StarButtonApplicants,
         ClanSettingsDescValue, ClanSettingsInviteValue, ClanSettingsReqScoreValue, ClanSettingsApplicants,
         LabelAttacks, ClanSupportCardLabel, LabelAttacksTimer, ClanAreaRationsInfoPanel,
         ClanSupportCardAnchor, SearchForClan, ShowCreateClan, OnCreateClanChanged, SubmitCreateClan,
         ShowMainAreas, ShowMainMembers, ShowMainSettings, ClickMemberSort, ClickRankList, ClickMessageEdit,
         ClickSettingsDescription, ClickSettingsInvite, ClickSettingsReqWarScore, ClickSettingsApplicants,
         ClickSettingsLeaveClan, ClickClanSupportCard);

engine::Ref<PanelClan> PanelClan::Instance;

using InviteType = ServerClan::InviteType;
using Quillvane::GameManager;

namespace {

constexpr size_t ShortestSearch = 3, ShortestName = 5, LongestName = 32;
constexpr int LongestDescription = 140;
constexpr float ListFade = 0.2F;
constexpr const char *NewName = "new clan's name", *NewDescription = "new clan's description";

}  // namespace

// ---- opening and closing ----------------------------------------------------------------------------------

void PanelClan::OnAwake() {
    // A panel that does not become the instance sets up no handlers.
    if (!engine::BecomeInstance(*this)) return;
    // Runs for the rows when `RefreshItems` is called each second, and moves their countdowns on.
    ClanAreaList->RefreshItemHandler = [](ListItem& item) { item.RefreshDynamicValues(); };
    ClanAreaList->ClickItemHandler = [this](ListItem& item) { ClanListItemClick(item); };
    engine::Untold::Keep(*this, [this] { SaveClanChanges(); });
    // Hiding the clan's page saves the edits too, so that they do not wait for the handler above.
    PanelClanMain->OnHideScreen.Add(this, [this](bool) { SaveClanChanges(); });
    NewClanNameInput->Validators.emplace_back(&ValidateClanName);
}

void PanelClan::OnStart() {
    ServerCampaign* campaign = GameManager::Campaign();
    if (!campaign) return;
    campaign->ClanUpdated.Add(this, [this] { OnClanUpdated(); });
    campaign->ClanEdits.Changed.Add(this, [this] {
        // A hidden panel skips this, as `OnShow` draws the page anew when it opens.
        if (!OwnClan() || !IsVisible()) return;
        RefreshClanMain();
        if (_mainSection == "settings") RefreshClanMainSettings();
    });
    // The campaign keeps this function, so it must not rely on the panel being there. Without a
    // panel the answer is false.
    campaign->ClanEdits.AskAgain = [self = engine::Ref(*this)](const std::string& words,
                                                               const std::string& theirs) {
        return self && self->AskAgain(words, theirs);
    };
    // `KeepWords` is static, so refused words can be handled even when no panel is left.
    campaign->ClanEdits.Refused = &PanelClan::KeepWords;
}

GUIScreen* PanelClan::CurrentDefaultChildScreen() { return (OwnClan() ? PanelClanMain : PanelNoClan).Get(); }

void PanelClan::OnShow(bool) {
    if (OwnClan())
        ShowClanMain();
    else
        RefreshNoClan();
}

// The player may have lost his clan while he looked at the ranking.
void PanelClan::OnChildShow(GUIScreen& child) {
    // A stored request means that a search was made already. Its results and the typed words are
    // then left alone, for instance when the player comes back from founding a clan.
    if (PanelNoClan == &child && !_searchClanVanePackage) RefreshNoClan();
}

void PanelClan::ShowOwnClan() {
    // The server's answer may come before the clan's data or after the panel was closed. In the
    // first case `OnClanUpdated` opens the page when the data arrive.
    if (!OwnClan() || !IsVisible()) return;
    PanelClanMain->ShowWhenFree();
    RefreshClanMain();
}

void PanelClan::OnClanUpdated() {
    if (!IsVisible()) return;
    if (!OwnClan()) {
        // Goes back only from the clan's own page. Other pages, such as the ranking, stay open.
        if (PanelClanMain->IsVisible()) ClickBack();
    } else if (PanelNoClan->IsVisible() || PanelClanCreate->IsVisible()) {
        // The player has just got a clan while he was on a page for those without one, so the
        // clan's page takes its place.
        PanelClanMain->ShowWhenFree();
        ShowClanMain();
    } else {
        // The page is open already, so its contents are renewed and the chosen section stays.
        RefreshClanMain();
        RefreshSection();
    }
}

// ---- finding a clan ---------------------------------------------------------------------------------------

void PanelClan::RefreshNoClan() {
    SearchClanInput->SetText("");
    LoadClans("suggest");
}

void PanelClan::SearchForClan() {
    const std::string typed = SearchClanInput->Text();
    const std::string_view name = engine::TrimText(typed);
    // Spaces at the ends do not count: " ab " has two characters left and sends nothing.
    if (engine::TextLength(name) < ShortestSearch) return;
    LoadClans("search", std::string(name));
}

// Searches for clans. A new search cancels the previous one.
void PanelClan::LoadClans(const char* type, const std::string& name) {
    const PackagePointer package = ClanCommon::Request(type, OrderKind::Question);
    if (!name.empty()) package->AddValue("name", name);
    // The callbacks do not check which search they belong to, so the older request must be
    // cancelled before its pointer is replaced. Otherwise its late answer could overwrite the
    // newer list.
    if (_searchClanVanePackage) _searchClanVanePackage->CancelRequest();
    _searchClanVanePackage = package;
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        if (self) self->ReceivedClanList(reply);
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage&) {
        if (self) self->ClanSearchLoadingPanel->Fade(0, ListFade, 0, true);
    };
    ClanList->Host().SetActive(false);
    NoClansFound->SetActive(false);
    ClanSearchLoadingPanel->Fade(0, ListFade, 1, false);
    VaneNetwork::Instance->SessionSend(package);
    // Repeats the same search, unless the request is still under way. `type` is kept as a bare
    // pointer, so callers must pass a string literal, as they do with "suggest" and "search".
    AwaitedClans->Await([this, type, name] {
        if (!_searchClanVanePackage->Active) LoadClans(type, name);
    });
}

void PanelClan::ReceivedClanList(const VanePackage& reply) {
    ClanSearchLoadingPanel->Fade(0, ListFade, 0, true);
    // Without a list in the reply `Came` is not called, and the clans are still awaited.
    if (!reply.ResponseJSON.Has("clans")) return;
    AwaitedClans->Came();
    const auto clans = JSONSerializable::ListFromJSON<ServerClan>(reply.ResponseJSON["clans"]);
    ClanList->SetList(MakeListObjects(clans));
    NoClansFound->SetActive(clans.empty());
}

// ---- joining a clan ---------------------------------------------------------------------------------------

void PanelClan::JoinClan(const ServerClan& clan) {
    ClanCommon::Join(clan, [self = engine::Ref(*this)] {
        if (self) self->ShowOwnClan();
    });
}

// ---- founding a clan --------------------------------------------------------------------------------------

void PanelClan::ShowCreateClan() {
    PanelClanCreate->Show();
    Drafts::Show(*NewClanNameInput, NewName);
    Drafts::Show(*NewClanDescriptionInput, NewDescription);
    // The drafts may have filled the name in, so the submit button has to be set to match it.
    OnCreateClanChanged();
}

// Checks one typed character and returns U'\0' to reject it. "K", "7" and a space pass, while "é"
// and "-" do not, as just the ASCII letters and digits are accepted.
char32_t PanelClan::ValidateClanName(const std::u32string&, int, char32_t character) {
    const bool isLetter = (character >= 'A' && character <= 'Z') || (character >= 'a' && character <= 'z');
    const bool isDigit = character >= '0' && character <= '9';
    return isLetter || isDigit || character == ' ' ? character : U'\0';
}

void PanelClan::OnCreateClanChanged() {
    NewClanSubmitButton->SetInteractable(engine::TextLength(NewClanNameInput->Text()) > ShortestName);
}

void PanelClan::SubmitCreateClan() {
    constexpr const char* lock = "createClan";
    const std::string name = NewClanNameInput->Text(), description = NewClanDescriptionInput->Text();
    const size_t length = engine::TextLength(name);
    // The lock keeps a second tap from sending another creation while the first is under way.
    if (length < ShortestName || length > LongestName || VanePackage::IsSyncLocked(lock)) return;
    if (NewClanDescriptionInput->Length() > LongestDescription) return;
    const PackagePointer package = ClanCommon::Request("create", OrderKind::Payment);
    package->AddValue("cname", name);
    package->AddValue("cdesc", description);
    package->AddValue("cinvite", "open");
    package->SyncLockKey = lock;
    package->ProcessingMessage = "Creating clan...";
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        // An answer can arrive without a clan having been founded. The drafts are then kept, so
        // the player need not type the words again.
        if (reply.ResponseJSON["create"]["ok"].Int() != 1) return;
        // Comes before the check of `self`, so that the drafts are forgotten even if the panel has
        // gone.
        for (const char* words : {NewName, NewDescription}) Drafts::Forget(words);
        if (self) self->ShowOwnClan();
    };
    package->CallbackError = ClanCommon::Banner("Clan Creation Failed");
    VaneNetwork::Instance->SessionSend(package);
}
