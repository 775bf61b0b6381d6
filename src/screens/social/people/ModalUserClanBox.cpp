/*
 * Opens the profile box on the page of a player or a clan and loads what the cache lacks. ShowUser
 * and ShowClan start a routine that registers the box as a modal screen, prefers the cached
 * record, fills the page, waits a frame and then turns to it. Load tracks one request at a time in
 * _currentUpdatePackage; its reply fills and caches the record, and refreshes the page if that
 * record is still the one shown. Hiding the box stops the opening and cancels the request.
 */
#include "screens/social/people/ModalUserClanBox.h"

#include "engine/authored/Registry.h"
#include "engine/core/Part.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/AwaitedList.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/screens/GUIRoot.h"
#include "net/session/VaneNetwork.h"
#include "screens/social/people/CardStatWidget.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerCache.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"

AUTHORED(ModalUserClanBox, GUIElement, MainContentUser, LoadingUser, UserNameLabel, UserClanLabel,
         UserRankLabel, UserWarScoreLabel, UserPortraitImage, UserDefenseLevelImage, UserStoryCompletion,
         UserStoryChallenges, PanelUserCardStats, CardStatTemplate, ButtonMessage, ButtonIgnore,
         ImageIgnoreCheckmark, ButtonRaidTest, UserClanSubtitle, UserContentClanApplicant,
         UserContentClanMember, ButtonPromote, ButtonRemove, MainContentClan, LoadingClan, LabelClanName,
         LabelClanWarRank, LabelClanProperties, LabelClanDescription, ClanMemberList,
         ClanMemberListSortButtonAlpha, ClanMemberListSortButtonScore, ClanMemberListSortButtonRank,
         ClanMemberListSortButtonLastOn, PanelJoinClan, ButtonJoinClan, ButtonJoinLabel, ClickUserMessage,
         ClickUserIgnore, ClickUserClan, ClickTestRaid, ClickUserClanApplicantApprove,
         ClickUserClanApplicantReject, ClickUserClanMemberPromote, ClickUserClanMemberRemove, ClickMemberSort,
         ClickJoinClan, OnBack);

engine::Ref<ModalUserClanBox> ModalUserClanBox::Instance;

void ModalUserClanBox::DoAwake() {
    _memberSort = ServerUser::CompareByScore;
    ClanMemberList->AdjustItemPre = {
        [this](ListItem& row, int, int) { ClanCommon::PrepareMember(row, _memberSort); }};
    ClanMemberList->AdjustItemFunction = [this](ListItem& row, int, int) {
        ClanCommon::ShowMemberDetail(row, _memberSort);
    };
    Wake(*this);
}

// ---- opening ----------------------------------------------------------------------------------------------

// StartRoutineFor also runs while the box is inactive: its page is filled before the box opens.
void ModalUserClanBox::ShowUser(const UserPointer& user) {
    // An earlier opening may still be waiting for its frame; left running, it would turn the box
    // back to the earlier page.
    _opening.Stop();
    _opening = engine::StartRoutineFor(Host(), OpenUser(user));
}

void ModalUserClanBox::ShowClan(const ClanPointer& clan) {
    _opening.Stop();
    _opening = engine::StartRoutineFor(Host(), OpenClan(clan));
}

void ModalUserClanBox::ShowClan(int32_t clanID) {
    // A record with just its id is enough: OpenClan swaps it for the cached one or has it filled
    // by the reply.
    const auto clan = std::make_shared<ServerClan>();
    clan->ClanID = clanID;
    ShowClan(clan);
}

engine::Routine ModalUserClanBox::OpenUser(UserPointer user) {
    GUIRoot::Instance->RegisterModalScreen(*this);
    const UserPointer known = ServerCache::GetUser(user->UserID);
    _user = known ? known : user;
    // Removes a cover left by an earlier profile; Load puts it back if this one must be fetched.
    LoadingUser->SetActive(false);
    if (!known)
        Load("user", user->UserID, MainContentUser,
             [self = engine::Ref(*this), user](const engine::Json& node) {
                 // The record is filled and cached even if the box is gone or shows someone else
                 // by now, so the reply isn't wasted. Only the refresh depends on what is shown.
                 user->UpdateFromJSON(node);
                 ServerCache::CacheUser(user);
                 if (self && self->_user == user) self->RefreshUser();
             });
    // Fills the page with what is known so far, perhaps little more than the id, while the cover
    // hides it.
    RefreshUser();
    co_await engine::NextFrame();
    TurnTo(MainContentUser);
}

engine::Routine ModalUserClanBox::OpenClan(ClanPointer clan) {
    GUIRoot::Instance->RegisterModalScreen(*this);
    const ClanPointer known = ServerCache::GetClan(clan->ClanID);
    _clan = known ? known : clan;
    LoadingClan->SetActive(false);
    if (!known)
        Load("clan", clan->ClanID, MainContentClan,
             [self = engine::Ref(*this), clan](const engine::Json& node) {
                 clan->UpdateFromJSON(node);
                 ServerCache::CacheClan(clan);
                 // Compares the records themselves: if another clan was opened meanwhile, its page
                 // is left alone.
                 if (self && self->_clan == clan) self->RefreshClan();
             });
    RefreshClan();
    co_await engine::NextFrame();
    TurnTo(MainContentClan);
}

void ModalUserClanBox::TurnTo(const Part& page) {
    MainContentUser->SetActive(page == MainContentUser);
    MainContentClan->SetActive(page == MainContentClan);
    // A box that is already open changes its page without fading in again, as when the player goes
    // from a member to his clan.
    if (Host().IsActive()) return;
    Host().SetActive(true);
    FadeIn(true);
}

void ModalUserClanBox::OnHide() {
    // The routine also runs while the box is inactive, so without this a box hidden during the
    // opening would show itself again a frame later.
    _opening.Stop();
    CancelLoad();
}

// Refreshes the page when the player's clan changes: an applicant may join another clan, and an officer may
// lose his rank.
void ModalUserClanBox::OnEnabled() {
    // Registered under this box as the key, which OnDisabled uses to remove it; the two must stay
    // paired.
    if (ServerCampaign* campaign = Quillvane::GameManager::Campaign())
        campaign->ClanUpdated.Add(this, [this] {
            if (MainContentUser->IsActive()) RefreshUser();
        });
}
void ModalUserClanBox::OnDisabled() {
    if (ServerCampaign* campaign = Quillvane::GameManager::Campaign()) campaign->ClanUpdated.Remove(this);
}

// ---- asking for a profile ---------------------------------------------------------------------------------

void ModalUserClanBox::Load(const char* type, int32_t id, const Part& page,
                            const std::function<void(const engine::Json&)>& read) {
    CancelLoad();
    const auto load = _currentUpdatePackage = VanePackage::Make("objectInfo", OrderKind::Needed);
    load->AddValue("type", type);
    load->AddValue("ids", id);
    load->OnlyFor(*page);
    // Shared by two callbacks: CallbackSuccess sets it, Over reads it. A reply without the wanted
    // profile leaves it false, and so counts as not loaded.
    const auto isLoaded = std::make_shared<bool>(false);
    load->CallbackSuccess = [id, read, isLoaded](const VanePackage& reply) {
        // Profiles are keyed by their id as text: number 42 is found under "d", then "42".
        const engine::Json node = reply.ResponseJSON["d"][std::to_string(id)];
        if (!node) return;
        *isLoaded = true;
        read(node);
    };
    load->CallbackError = VanePackage::CallbackNoAction;  // the page stays covered and asks again
    // Weak, because a package that owned itself through its own callback would never be freed.
    load->Over = [self = engine::Ref(*this), asked = std::weak_ptr(load), isLoaded] {
        if (self) self->LoadEnded(asked.lock(), *isLoaded);
    };
    const Part& loading = page == MainContentUser ? LoadingUser : LoadingClan;
    loading->SetActive(true);
    // Asks again with the same arguments, but not while a request is under way, which Load would
    // otherwise cancel and restart.
    engine::Part<AwaitedList>(*loading).Await([this, type, id, page, read] {
        if (!_currentUpdatePackage) Load(type, id, page, read);
    });
    VaneNetwork::Instance->SessionSend(load);
}

// After a refusal the page stays covered, and the profile is asked for again.
void ModalUserClanBox::LoadEnded(const std::shared_ptr<VanePackage>& load, bool isLoaded) {
    // A request that was cancelled or replaced may end late; it must not clear its successor or
    // lift the cover over a page still loading.
    if (load != _currentUpdatePackage) return;
    // Cleared even after a failure: the callback given to Await asks again only when no request is
    // noted here.
    _currentUpdatePackage = nullptr;
    if (!isLoaded) return;
    for (const Part& loading : {LoadingUser, LoadingClan}) {
        engine::Part<AwaitedList>(*loading).Came();
        loading->SetActive(false);
    }
}

void ModalUserClanBox::CancelLoad() {
    // Emptied before cancelling, so that if the cancelled package runs its Over at once, LoadEnded
    // no longer takes it for the current one.
    if (const auto load = std::exchange(_currentUpdatePackage, nullptr)) load->CancelRequest();
}
