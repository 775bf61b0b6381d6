/*
 * Opens profiles, clan screens, raid reports and score lists for callers that know only an id and
 * a name. Each Show method returns false if it opened nothing, because the box is missing or the
 * request does not fit, so the caller can react. Profiles of clan members and applicants use the
 * clan's own record; others get a new one.
 */
#include "screens/flow/view/ShownNeighbours.h"

#include "engine/authored/Registry.h"
#include "screens/social/clan/ModalUserScoreList.h"
#include "screens/social/clan/PanelClan.h"
#include "screens/social/people/ModalUserClanBox.h"
#include "screens/social/war/ModalRaidsPanel.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"

AUTHORED(ShownNeighbours, Component);

namespace {

// The clan's record of a member or applicant: a loaded profile updates it in place.
std::shared_ptr<ServerUser> RecordOf(int32_t userID) {
    // Null if there is no campaign, no clan, or no such user in either list; members are searched
    // before applicants.
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    const ServerClan* clan = campaign ? campaign->Clan.get() : nullptr;
    if (!clan) return nullptr;
    const auto member = clan->Members.Get(userID);
    return member ? member : clan->Applicants.Get(userID);
}

}  // namespace

bool ShownNeighbours::HasProfiles() const { return ModalUserClanBox::Instance.Get() != nullptr; }

bool ShownNeighbours::ShowProfile(int32_t userID, const std::string& name) {
    // Ids start at 1, so 0, which stands for "no clan" or no user, opens nothing.
    if (!HasProfiles() || userID < 1) return false;
    auto user = RecordOf(userID);
    // A user outside the clan gets a record with only id and name, enough for the box to start
    // with.
    if (!user) {
        user = std::make_shared<ServerUser>();
        user->UserID = userID;
        user->Name = name;
    }
    ModalUserClanBox::Instance->ShowUser(user);
    return true;
}

bool ShownNeighbours::ShowClan(int32_t clanID, const std::string& name) {
    if (!HasProfiles() || clanID < 1) return false;
    // Unlike ShowProfile, this makes a new record each time, even for the player's own clan.
    const auto clan = std::make_shared<ServerClan>();
    clan->ClanID = clanID;
    clan->Name = name;
    ModalUserClanBox::Instance->ShowClan(clan);
    return true;
}

bool ShownNeighbours::ShowClanScreen() {
    if (!PanelClan::Instance) return false;
    PanelClan::Instance->Show();
    return true;
}

bool ShownNeighbours::ShowNewRaids() {
    ModalRaidsPanel* report = ModalRaidsPanel::Instance.Get();
    // A report that is already open is left as it is, and the caller gets false.
    if (!report || report->Host().IsActive()) return false;
    report->Show(ModalRaidsPanel::ShowType::NewDefenses);
    return true;
}

bool ShownNeighbours::ShowClanScores(ClanEffort effort, const std::string& id, const std::string& title) {
    if (!ModalUserScoreList::Instance) return false;
    // Every effort other than Area is listed as "event".
    ModalUserScoreList::Instance->Show(title, effort == ClanEffort::Area ? "area" : "event", id);
    return true;
}
