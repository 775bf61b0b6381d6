/*
 * Shows a ranking of any length by requesting it in chunks of 25 rows and filling the rows in
 * place as replies come. Scrolling decides which chunks are in view; OnFrame requests those that
 * have waited long enough and repeats requests that have grown old. Each request remembers the
 * Places object it was made for, and its reply counts only while that object is still the open
 * one. Replies also update the records of the war, the clan or the event before UserScoreUpdated
 * is raised. RemoteListID must be set before ShowList, which compares it with the open list.
 */
#include "screens/flow/event/RankingList.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "gui/lists/AwaitedList.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/RankingListItem.h"
#include "state/campaign/OwnClan.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"
#include "state/war/ServerWar.h"

AUTHORED(RankingList, GUIElement, ChunkLoadDelay, Awaited, GoToTop, GoToSelf);

using Quillvane::GameManager;

namespace {

// Row 60, counted from 0, lies in chunk 60 / 25 = 2, which starts at row 50.
constexpr int ChunkLength = 25;
constexpr double AskAgainAfter = 120;  // seconds
constexpr std::string_view WarOfPlayers = "wu", WarOfClans = "wc", OfArea = "AR";

// The event that a list belongs to; none for the war and for areas.
ServerQuestEvent* EventOf(const std::string& list) {
    // Null as well while there are no quests, so callers must test the result.
    const ServerQuests* quests = GameManager::Quests();
    return quests ? quests->Events.Get(list).get() : nullptr;
}

// For "AR12" the number after the prefix gives area 12. Null if there is no campaign, the prefix
// differs or the area is unknown.
ServerQuestEvent* AreaEventOf(const std::string& list) {
    const ServerCampaign* campaign = GameManager::Campaign();
    if (!campaign || !list.starts_with(OfArea)) return nullptr;
    const auto area = campaign->Areas.Get(std::atoi(list.c_str() + OfArea.size()));
    return area ? area->RankingEvent.get() : nullptr;
}

bool IsOwn(const ServerUser& place) { return place.UserID == VaneNetwork::GetUserID(); }
bool IsOwnClan(const ServerUser& place) { return OwnClan() && place.ClanID == OwnClan()->ClanID; }

}  // namespace

// ---- the rows ---------------------------------------------------------------------------------------------

ServerUser& RankingList::Places::At(int index) {
    // The lookup itself inserts an empty entry for a new index, which is then given a row. Indexes
    // count from 0 and ranks from 1.
    std::shared_ptr<ServerUser>& place = Rows[index];
    if (!place) {
        place = std::make_shared<ServerUser>();
        place->Rank = index + 1;
    }
    return *place;
}

ListObject RankingList::Places::GetItem(int index) {
    // Makes sure that the row exists. The list gets the same shared object that ShowListReceived
    // fills later, so a reload is enough to show the data.
    At(index);
    return Rows[index];
}

void RankingList::DoAwake() {
    _scrollList = Host().GetBelow<ScrollList>(engine::Parts::All);
    _scrollList->ScrollDone.Add(this, [this](int first, int last) { ListScrolled(first, last); });
    _scrollList->InitializeItemHandler.emplace_back([this](ListItem& item) { RefreshItem(item); });
}

void RankingList::RefreshItem(ListItem& item) const {
    auto* place = dynamic_cast<RankingListItem*>(&item);
    if (!place) return;
    place->RemoteListID = RemoteListID;
    place->ScoreIconSpriteName = ScoreIconSpriteName;
}

// Can be called again for a list already shown: the rows stay, and the first chunk is requested
// anew without the waiting sign. Another RemoteListID drops the old rows first.
void RankingList::ShowList() {
    if (_places && _places->List != RemoteListID) Clear();
    if (!_places) _places = std::make_shared<Places>(RemoteListID);
    LoadChunk(0);
    if (_places->IsShown) return;
    _chunksInView = {0};  // from here on OnFrame requests the first chunk anew whenever it is too old
    Awaited->Await();
}

bool RankingList::IsAwaited() const { return Awaited->IsAwaited(); }

void RankingList::Clear() {
    UserRank = -1;
    Awaited->Came();
    _afterFailure.Reset();
    // Also makes pending replies void, since they compare their own Places with this one.
    _places = nullptr;
    _chunksInView.clear();
    _chunksToLoad.clear();
    _chunksLoaded.clear();
    _scrollList->ClearAndReset();
}

void RankingList::GoToTop() { _scrollList->GoToIndex(0); }

// Requests the player's chunk at once, without the delay for scrolling. For UserRank 60 that is
// chunk 2, and the list goes to row 58, so that two better rows stay in sight.
void RankingList::GoToSelf() {
    if (UserRank < 0 || !_places) return;
    LoadChunk(UserRank / ChunkLength);
    _scrollList->GoToIndex(std::max(UserRank - 2, 0));
}

// ---- requesting rows --------------------------------------------------------------------------------------

// Requests the visible chunks and the one after them. A chunk that leaves the view within ChunkLoadDelay is
// not requested.
void RankingList::ListScrolled(int first, int last) {
    if (!_places) return;
    // Rows 20 to 30 give the chunks 0, 1 and 2. The set merges equal numbers when all visible rows
    // lie in one chunk.
    _chunksInView = {first / ChunkLength, last / ChunkLength, last / ChunkLength + 1};
    std::erase_if(_chunksToLoad, [&](const auto& pending) { return !_chunksInView.contains(pending.first); });
    AskForOldChunks();
}

void RankingList::AskForOldChunks() {
    const double now = engine::Clock::UnscaledTime();
    for (const int chunk : _chunksInView) {
        const auto loaded = _chunksLoaded.find(chunk);
        // A chunk is due if it was never requested or its last request is over 120 seconds old. An
        // entry that already waits keeps its time; otherwise the calls from OnFrame would restart
        // the delay in each frame.
        if (loaded == _chunksLoaded.end() || now - loaded->second > AskAgainAfter)
            _chunksToLoad.try_emplace(chunk, now);
    }
}

void RankingList::OnFrame() {
    AskForOldChunks();  // ranks change while the player reads
    if (_chunksToLoad.empty()) return;
    const double latest = engine::Clock::UnscaledTime() - ChunkLoadDelay;
    std::vector<int> due;
    // Chunks leave the waiting map as they are collected, so each is requested once.
    std::erase_if(_chunksToLoad, [&](const auto& pending) {
        if (pending.second < latest) due.push_back(pending.first);
        return pending.second < latest;
    });
    for (const int chunk : due) LoadChunk(chunk);
}

void RankingList::LoadChunk(int chunk) {
    // Noted at the request and not at the reply, so that OnFrame doesn't ask again while the
    // answer is on its way.
    _chunksLoaded[chunk] = engine::Clock::UnscaledTime();
    const PackagePointer package = VanePackage::Make("rankList", OrderKind::Question);
    package->AddValue("list", _places->List);
    package->AddValue("r", chunk * ChunkLength);
    package->OnlyFor(Host());
    // The callbacks share ownership of the Places they asked for, so its name can still be logged
    // after Clear has dropped it.
    const auto failed = [self = engine::Ref(*this), asked = _places, chunk](const VanePackage&) {
        engine::LogError("ERROR GETTING LIST: " + asked->List);
        // Makes the request look almost too old: with a pause of 5 seconds it is dated 115 seconds
        // back and passes the limit of 120 after those 5.
        if (self && self->_places == asked)
            self->_chunksLoaded[chunk] =
                engine::Clock::UnscaledTime() - AskAgainAfter + self->_afterFailure.Next();
    };
    package->CallbackSuccess = [self = engine::Ref(*this), asked = _places, failed](VanePackage& reply) {
        // A reply without rows of data counts as a failure and is repeated after the same pause.
        if (!reply.ResponseJSON.Has("data")) return failed(reply);
        if (self && self->_places == asked) self->ShowListReceived(reply);
    };
    package->CallbackError = failed;
    VaneNetwork::Instance->SessionSend(package);
}

// ---- answers of the server --------------------------------------------------------------------------------

void RankingList::ShowListReceived(const VanePackage& package) {
    const engine::Json& reply = package.ResponseJSON;
    Awaited->Came();
    _afterFailure.Reset();
    // The former count is kept to see below whether the list has become filled or empty.
    const int32_t before = std::exchange(_places->Count, std::max(reply["rows"].Int(), 0));
    if (reply.Has("userRank"))
        UpdateCurrentUserRanking(reply["userRank"].Int(),
                                 reply.Has("userRankShow") ? reply["userRankShow"].Int() : -1);
    for (const engine::Json& row : reply["data"].Elements()) {
        const int32_t rank = row["r"].Int();
        // Ranks count from 1; a lower one would give a negative index.
        if (rank < 1) continue;
        ServerUser& place = _places->At(rank - 1);
        place.SetEventRankAndScore(_places->List, rank, row.Has("rs") ? row["rs"].Int() : rank,
                                   row["s"].Int());
        place.UserID = row["uid"].Int();
        place.Name = row["un"].TextOr("");
        place.ClanID = row["cid"].Int();
        place.ClanName = row["cn"].TextOr("");
        TellRecords(place);
    }
    // Comes after the loop, so that listeners find the records up to date.
    UserScoreUpdated.Raise();
    const bool isFilled = before == 0 && _places->Count > 0, isEmptied = before > 0 && _places->Count == 0;
    // The list is handed over at the first reply and whenever it changes between empty and filled.
    // Otherwise its rows are only reloaded. The exchange stands first so that IsShown is set in
    // every case.
    if (!std::exchange(_places->IsShown, true) || isFilled || isEmptied)
        _scrollList->SetList(_places);
    else
        _scrollList->ReloadAllItems();
}

// Copies a row into the records only if it belongs to the player, or to his clan where clans are
// ranked. It runs for each row received, so most calls change nothing.
void RankingList::TellRecords(const ServerUser& place) const {
    const std::string& list = _places->List;
    if (list == WarOfPlayers) {
        if (IsOwn(place) && GameManager::War())
            GameManager::War()->UpdateRankAndScore(place.Rank, place.Score);
        return;
    }
    const int32_t score = place.GetScore(list);
    if (list == WarOfClans) {
        if (IsOwnClan(place)) OwnClan()->UpdateWarRanking(place.GetRank(list), score);
        return;
    }
    ServerQuestEvent* event = EventOf(list);
    // Read before the area's event is looked up, so an area ranking is always matched by player.
    const bool isOfClans = event && event->Scope == "clan";
    if (!event) event = AreaEventOf(list);
    if (!event || !(isOfClans ? IsOwnClan(place) : IsOwn(place))) return;
    event->ScoreTotal = score;
    event->Rank = place.GetRank(list);
    event->RankShow = place.GetRankShow(list);
}

// The rank counts from 0 here but from 1 in the records: 4 becomes 5, and a negative rank becomes
// -1. It runs before the rows are read, so the player's own row, if it is in the reply, has the
// last word.
void RankingList::UpdateCurrentUserRanking(int32_t rank, int32_t rankShow) {
    if (rank == UserRank) return;
    UserRank = rank;
    const int32_t counted = rank < 0 ? -1 : rank + 1;
    if (_places->List == WarOfPlayers && GameManager::War())
        GameManager::War()->UpdateRankAndScore(counted, -1);
    else if (_places->List == WarOfClans && OwnClan())
        OwnClan()->UpdateWarRanking(counted, -1);
    else if (ServerQuestEvent* event = EventOf(_places->List)) {
        event->Rank = counted;
        // Without a rank to show, the counted one serves for both.
        event->RankShow = rankShow < 0 ? counted : rankShow;
    }
}
