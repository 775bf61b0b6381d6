/*
 * Opens a box with the clan's scores for one quest or event, which it asks of the server. `Show`
 * empties the list, stores the subject and calls `Ask`, and `Awaited` may call `Ask` again while
 * the list has not come. Each request keeps a copy of its subject, and its answer is dropped if
 * the box has moved on to another one.
 */
#include "screens/social/clan/ModalUserScoreList.h"

#include "engine/authored/Registry.h"
#include "engine/data/NameOrder.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Label.h"
#include "foundation/scene/UtilScene.h"
#include "gui/lists/AwaitedList.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"
#include "screens/social/clan/ScoreListItem.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"

#include <algorithm>
#include <set>

AUTHORED(ModalUserScoreList, GUIElement, RowTemplate, LabelTitle, ListContainer, Awaited, ClickScreen);

engine::Ref<ModalUserScoreList> ModalUserScoreList::Instance;

namespace {

constexpr const char* Lock = "infoClanParticipate";

struct UserScore {
    int32_t UserID = 0;
    std::string UserName{};
    int32_t Score = 0;
};

bool ComesFirst(const UserScore& a, const UserScore& b) {
    // Equal scores are ordered by name without regard to case: Cy with 9 comes before Ann and bob
    // with 5 each.
    if (a.Score != b.Score) return a.Score > b.Score;
    return engine::CompareNames(engine::ToLower(a.UserName), engine::ToLower(b.UserName)) < 0;
}

}  // namespace

void ModalUserScoreList::Show(const std::string& title, const std::string& kind, int32_t id) {
    Show(title, kind, std::to_string(id));
}

void ModalUserScoreList::Show(const std::string& title, const std::string& kind, const std::string& id) {
    Util::DestroyChildren(ListContainer.Get());
    Host().SetActive(true);
    FadeIn(true);
    LabelTitle->SetText(title + "\n<size=-20>Clan Scores");
    _subject = {kind, id};
    Ask();
    Awaited->Await([this] { Ask(); });
}

// Sends one request at a time. If another list is opened before the answer, its request follows the answer.
void ModalUserScoreList::Ask() {
    // The subject is stored already, so nothing is lost by returning here: `Over` of the running
    // request asks for it.
    if (VanePackage::IsSyncLocked(Lock)) return;
    const PackagePointer package = VanePackage::Make("play", OrderKind::Question);
    package->AddValue("a", "clan");
    package->AddValue("type", "infoClanParticipate");
    package->AddValue("stype", _subject.Kind);
    package->AddValue("id", _subject.ID);
    package->SyncLockKey = Lock;
    package->CallbackSuccess = [self = engine::Ref(*this), asked = _subject](const VanePackage& reply) {
        // A reply without scores does not call `Came`, so the wait goes on.
        const engine::Json scores = reply.ResponseJSON["scores"];
        if (scores && self && self->_subject == asked) self->ScoreListReceived_Succes(scores);
    };
    package->CallbackError = [self = engine::Ref(*this), asked = _subject](const VanePackage& failed) {
        // With an unknown outcome the list is still awaited, and no error is shown.
        if (failed.IsOutcomeUnknown() || !self || !(self->_subject == asked)) return;
        self->Awaited->Came();  // a refused list is not asked for again
        VaneConnector::ShowError(failed);
    };
    package->Over = [self = engine::Ref(*this), asked = _subject] {
        // If event B was opened while quest A was being asked for, A's answer is dropped above and
        // B is asked for here. A closed box asks for nothing more.
        if (self && self->Host().IsActive() && !(self->_subject == asked)) self->Ask();
    };
    VaneNetwork::Instance->SessionSend(package);
}

void ModalUserScoreList::ScoreListReceived_Succes(const engine::Json& scores) {
    Awaited->Came();
    std::vector<UserScore> users;
    std::set<int32_t> known;
    // Stays at -1 if the reply names nobody, as the members added below do not change it.
    int32_t highest = -1;
    for (const engine::Json& score : scores.Elements()) {
        users.push_back({score["id"].Int(), score["un"].TextOr(""), score["s"].Int()});
        known.insert(users.back().UserID);
        highest = std::max(highest, users.back().Score);
    }
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    // Members whom the reply leaves out are added with a score of 0. If it names 7 and 9 and the
    // clan has 7, 9 and 12, then 12 is added.
    if (campaign && campaign->Clan)
        for (const auto& [id, member] : campaign->Clan->Members)
            if (!known.contains(id)) users.push_back({id, member->Name, 0});
    std::ranges::stable_sort(users, ComesFirst);
    // Clears the rows again, as a second answer for the same subject would otherwise double them.
    Util::DestroyChildren(ListContainer.Get());
    for (const UserScore& user : users)
        engine::Copy(RowTemplate->Host(), ListContainer.Get())
            .Get<ScoreListItem>()
            ->Show(user.UserName, user.Score, highest);
}
