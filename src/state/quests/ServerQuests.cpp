/*
 * Holds the player's quests and events, keeps them up to date with the server and announces what
 * he has completed. Records arrive through UpdateFromJSON, which sorts them into tables, recounts
 * the rewards to claim and raises the signals for the screens. OnFrame drives what depends on
 * time: the next popup, another try after a failure, and the request for new quests when the day
 * is over. Sections are ignored until UpdateFromJSONInitial has run once. What the player has seen
 * is kept on the device in a record of his own.
 */
#include "state/quests/ServerQuests.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/NameOrder.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/SaveObject.h"
#include "net/session/VaneNetwork.h"
#include "state/upward/GameView.h"

#include <fmt/format.h>

#include <algorithm>

AUTHORED(ServerQuests, Component);

using QuestType = ServerQuest::QuestType;

namespace {

constexpr float FullDay = 86400;         // seconds
constexpr double WaitBeforePopup = 1.5;  // seconds until the screen has settled
// Serves twice, in seconds: as the pause between requests at the end of a day, and as the time for
// which an empty list of daily quests is believed.
constexpr double WaitForNewDay = 10 * 60;
constexpr const char* SummaryQuest = "0";  // counts the other quests of the day
constexpr const char* Renewed = "renewed";
constexpr const char* RefreshLock = "refreshQuests";

// What the player has seen of events, and whether he has still to see the quests of the day.
std::string RecordKey() { return "events" + std::to_string(VaneNetwork::GetUserID()); }
// Without a saved record this starts an empty one under the same key, so callers can change and
// save it either way.
SaveObject LoadRecord() { return SaveObject::Load(RecordKey()).value_or(SaveObject(RecordKey())); }

std::shared_ptr<ServerQuestEvent> MakeWarRanking(const char* id, const char* scope, const char* name) {
    auto event = std::make_shared<ServerQuestEvent>();
    event->ID = id;
    event->Scope = scope;
    event->Name = name;
    event->Type = "war";
    return event;
}

// The order of the IDs makes the choice independent of the order in which the events arrived. They
// compare as text, so "10" comes before "9".
void SortByID(RecordList<ServerQuestEvent>& events) {
    std::sort(events.begin(), events.end(), [](const auto& a, const auto& b) { return a->ID < b->ID; });
}

}  // namespace

void ServerQuests::OnCreated() {
    // The two war rankings stand apart from the Events table, so the lookups over that table do
    // not find them.
    WarEventUser = MakeWarRanking("wu", "user", "War Ranks");
    WarEventClan = MakeWarRanking("wc", "clan", "Clan Ranks");
}

void ServerQuests::OnFrame() {
    const double now = engine::Clock::UnscaledTime();
    CountToNextPopup(now);
    if (_nextTry.IsDue()) RefreshQuests();
    // Asks for a new day only if there are old quests to replace, their timer has run out and the
    // pause since the last request is over.
    if (!Ready || QuestsDaily.empty() || DailyRefreshTimer->Remaining() > 0 || now < _nextDay) return;
    _nextDay = now + WaitForNewDay;  // if the answer brings no new end of the day, the next request waits
    // The quests of the old day go at once, so the screens do not offer them while the request is
    // under way.
    QuestsDaily.Clear();
    RefreshCounters();
    QuestsUpdated.Raise();
    RefreshQuests();
}

// ---- reading the server's records -------------------------------------------------------------------------

void ServerQuests::UpdateFromJSONInitial(const engine::Json& section, const JSONOptions& options) {
    Initialized = true;
    // Read before the section is, because KeepRenewed compares with this value to decide whether
    // to save.
    DailyRenewed = LoadRecord().GetBool(Renewed);
    UpdateFromJSON(section, options);
}

void ServerQuests::UpdateFromJSON(const engine::Json& section, const JSONOptions&) {
    if (!Initialized) return;
    const bool isRenewed = section["dn"].Int() == 1;
    // Saved first, though DailyQuestsRenewed is raised last, when the tables and counters are
    // those of the new day.
    if (isRenewed) KeepRenewed(true);
    if (const float left = section["dt"].Float(); left > 0) {
        DailyRefreshTimer->StartTimer(FullDay, left);
        _nextDay = 0;  // the next quests are asked for as soon as this time has run out
    }
    if (section.Has("ds")) DailyStreak = section["ds"].Int();
    if (const engine::Json quests = section["qs"]) {
        ReadQuests(QuestsDaily, quests["d"], QuestType::Daily);
        // Comes after reading the daily quests, which overwrites the progress of the summary with
        // the server's.
        CountCompletedDailies();
        ReadQuests(QuestsStory, quests["s"], QuestType::Story);
        ReadQuests(QuestsAchievements, quests["a"], QuestType::Achievement);
        RefreshCounters();
    }
    const RecordList<ServerQuestEvent> events = ReadEvents(section["ev"]);
    // The quests have arrived, so a further try that was planned is not needed.
    if (!QuestsDaily.empty()) _nextTry.Drop();
    // News of events lack the quests of the day: these may still be missing.
    Ready = !QuestsDaily.empty() || !(IsLoading() || HasFailed());
    for (const auto& event : events) {
        // The goals are fetched here because the next update of the event empties its queue.
        for (const auto& goal : event->GetAndResetCompletedQuests()) _completedQuests.push_back(goal);
        LoadEventBaseData(event->ID);
    }

    QuestsUpdated.Raise();
    if (!events.empty()) EventsUpdated.Raise();
    if (isRenewed) DailyQuestsRenewed.Raise();
}

void ServerQuests::KeepRenewed(bool renewed) {
    // If the flag stays the same, the device is not written to.
    if (std::exchange(DailyRenewed, renewed) == renewed) return;
    // Loaded anew because the same record also holds the viewed events, which must survive the
    // saving.
    SaveObject record = LoadRecord();
    record.SetBool(Renewed, renewed);
    record.Save();
}

void ServerQuests::ReadQuests(TextRecordTable<ServerQuest>& table, const engine::Json& quests,
                              QuestType type) {
    RecordList<ServerQuest> updated;
    engine::Guard("quests", [&] { updated = JSONSerializable::UpdateFromJSON_String(table, quests); });
    for (const auto& quest : updated) {
        quest->Type = type;
        // A copy waits for its popup, since the quest in the table may be changed or cleared
        // before its turn.
        if (quest->CompletedInLastUpdate) _completedQuests.push_back(quest->Clone());
    }
}

RecordList<ServerQuestEvent> ServerQuests::ReadEvents(const engine::Json& node) {
    if (!node.IsPresent()) return {};
    RecordList<ServerQuestEvent> updated;
    engine::Guard("events", [&] { updated = JSONSerializable::UpdateFromJSON_String(Events, node); });
    std::vector<std::string> ids;
    for (const auto& [id, event] : Events) ids.push_back(id);
    PanelDB::AddLine("quest", fmt::format("Update events: {}", fmt::join(ids, ",")));
    // Events that have just come in do not know yet that the player has seen their end.
    ApplyViewedEvents();
    return updated;
}

// Marks the events whose end the player has seen. Events that the server has not sent since the game started
// are dropped from the record.
void ServerQuests::ApplyViewedEvents() {
    std::optional<SaveObject> record = SaveObject::Load(RecordKey());
    if (!record) return;
    const auto saved = record->GetList<std::string>("viewed");
    if (saved.empty()) return;
    std::vector<std::string> known;
    for (const std::string& id : saved) {
        const auto event = Events.Get(id);
        // An ID without an event is not copied to the new list and so leaves the record.
        if (!event) continue;
        event->Viewed = true;
        known.push_back(id);
    }
    record->SetList("viewed", known);
    record->Save();
    PanelDB::AddLine(
        "quest", fmt::format("EVENT VIEWED UPDATED: {} -> {}", fmt::join(saved, ","), fmt::join(known, ",")));
}

// ---- counting what can be claimed -------------------------------------------------------------------------

void ServerQuests::CountCompletedDailies() {
    const auto summary = QuestsDaily.Get(SummaryQuest);
    if (!summary) return;
    // Counts the quests whose reward has been claimed, not just the completed ones. If two of
    // three are completed and one of these is claimed, the progress is 1.
    summary->Progress = 0;
    for (const auto& [id, quest] : QuestsDaily)
        summary->Progress += id != SummaryQuest && quest->Completed == 1 && !quest->UnclaimedRewards;
}

void ServerQuests::RefreshCounters() {
    UnclaimedDaily = UnclaimedAchievements = UnclaimedAchievementsGauntlet = 0;
    MarkAreas.clear();
    MarkDailyAreas.clear();
    int completedDailies = 0;
    for (const auto& [id, quest] : QuestsDaily) {
        // The bool adds 1 or 0. The summary quest is counted here like the others, both as
        // unclaimed and as completed.
        UnclaimedDaily += quest->UnclaimedRewards;
        completedDailies += quest->Completed > 0;
        MarkDailyAreas.insert(quest->MarkAreas.begin(), quest->MarkAreas.end());
    }
    // The map shows the areas of the daily and the story quests; MarkDailyAreas keeps the daily
    // ones alone.
    MarkAreas = MarkDailyAreas;
    for (const auto& [id, quest] : QuestsStory)
        MarkAreas.insert(quest->MarkAreas.begin(), quest->MarkAreas.end());
    for (const auto& [id, quest] : QuestsAchievements) {
        UnclaimedAchievements += quest->UnclaimedRewards && quest->Category.empty();
        UnclaimedAchievementsGauntlet += quest->UnclaimedRewards && quest->Category == "gnt";
    }
    UnclaimedTotal = UnclaimedDaily + UnclaimedAchievements + UnclaimedAchievementsGauntlet;
    // Three completed entries are needed, the summary included. With three completed and one
    // unclaimed it is true, with two completed it is false.
    CanClaimDaily = completedDailies > 2 && UnclaimedDaily > 0;
}

void ServerQuests::QuestUpdated(const ServerQuest& quest) {
    // A change of the summary itself needs no recount, as it is not among the quests that it
    // counts.
    if (quest.Type == QuestType::Daily && quest.ID != SummaryQuest) CountCompletedDailies();
    RefreshCounters();
    QuestsUpdated.Raise();  // raised after counting, so that the star of a claimed quest disappears
}

// ---- asking the server ------------------------------------------------------------------------------------

bool ServerQuests::IsLoading() { return VanePackage::IsSyncLocked(RefreshLock); }

bool ServerQuests::RefreshQuests() {
    // The lock lets one request run at a time. False tells the caller that nothing was sent.
    if (!VaneNetwork::Instance || IsLoading()) return false;
    Ready = false;
    // This request takes the place of a planned further try.
    _nextTry.Drop();
    const PackagePointer package = VanePackage::Make("play", OrderKind::Refresh);
    package->AddValue("a", "questupdate");
    package->SyncLockKey = RefreshLock;
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        if (self) self->QuestInfoReceived(reply);
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage&) {
        if (self) self->Failed();
    };
    VaneNetwork::Instance->SessionSend(package);
    return true;
}

void ServerQuests::QuestInfoReceived(const VanePackage& package) {
    const engine::Json section = package.ResponseJSON["quest"];
    // A reply without the quests counts as a failure, so another try follows.
    if (!section.IsPresent()) return Failed();
    const engine::Json day = section["qs"]["d"];
    // An empty list is a real answer, unlike a missing one. It is remembered for ten minutes so
    // that HasNoneToday can tell "none" from "not loaded".
    if (day.IsPresent() && day.Size() == 0) _noneUntil = engine::Clock::UnscaledTime() + WaitForNewDay;
    // Not UpdateFromJSON: if the player's data have lacked the quests, it still ignores all sections.
    UpdateFromJSONInitial(section);
}

bool ServerQuests::HasNoneToday() const {
    return QuestsDaily.empty() &&
           (DailyRefreshTimer->Remaining() > 0 || engine::Clock::UnscaledTime() < _noneUntil);
}

void ServerQuests::Failed() {
    // Ready was set to false when the request went out, so true means that a later update has
    // brought the quests.
    if (Ready) return;  // the quests have come with another reply
    // OnFrame asks again once _nextTry is due.
    _nextTry.Fail(*this);
    QuestsUpdated.Raise();
}

void ServerQuests::AskPage(const std::string& page, void (ServerQuests::*read)(const engine::Json&)) {
    // A request that is under way is sent again by itself if its answer is lost: one is enough.
    std::weak_ptr<VanePackage>& asked = _pages[page];
    // The weak pointer expires when nobody holds the package any more, and then the page may be
    // asked for again.
    if (!VaneNetwork::Instance || !asked.expired()) return;
    const PackagePointer package = VanePackage::Make(page, OrderKind::Question);
    package->IsDataPackage = true;
    package->CallbackError = VanePackage::CallbackNoAction;
    package->CallbackSuccess = [self = engine::Ref(*this), page, read](VanePackage& reply) {
        if (!self) return;
        // Forgotten before the page is read, so that the reader may ask for the same page again.
        self->_pages.erase(page);
        (*self.*read)(reply.ResponseJSON);
    };
    // Noted before sending, so that a second call finds the request under way.
    asked = package;
    VaneNetwork::Instance->SessionSend(package);
}

void ServerQuests::RefreshFutureEvents() { AskPage("events_future", &ServerQuests::FutereEventsReceived); }

void ServerQuests::FutereEventsReceived(const engine::Json& page) {
    TextRecordTable<ServerQuestEvent> events;
    JSONSerializable::UpdateFromJSON_String(events, page["ev"]);
    // Starts from nothing, so a page without a coming event clears the one that was shown before.
    FirstFutureEvent = nullptr;
    for (const auto& [id, event] : events) {
        const float left = event->Deadline->Remaining();
        // Finds the event whose deadline is nearest and still ahead. With 7200, 3600 and 0 seconds
        // left it is the one with 3600.
        if (left > 0 && (!FirstFutureEvent || left < FirstFutureEvent->Deadline->Remaining()))
            FirstFutureEvent = event;
    }
}

void ServerQuests::LoadEventBaseData(const std::string& event) {
    AskPage("events/event_" + event, &ServerQuests::EventBaseDataReceived);
}

void ServerQuests::EventBaseDataReceived(const engine::Json& page) {
    const auto event = Events.Get(page["ID"].TextOr(""));
    // The event may have left the table while the page was on its way.
    if (!event) return;
    // Kept because UpdateFromJSON sets RankShow to Rank when the page has no "rs".
    const int32_t rankShown = event->RankShow;
    event->UpdateFromJSON(page);
    // The page is the same for all players: if it has no rank, the rank that is shown stays.
    if (!page.Has("r") && !page.Has("rs")) event->RankShow = rankShown;
}

// ---- announcing completed quests --------------------------------------------------------------------------

// Shows a waiting popup also if the one before it has gone without saying so, as with its screen.
void ServerQuests::CountToNextPopup(double now) {
    const bool isFree = !HoldCompletetionPopups && !GameView::Instance().IsQuestCompletedPlaying();
    // Whatever holds up the popups also resets the wait, so the full time runs again afterwards.
    if (!isFree || _completedQuests.empty()) return _nextPopup.reset();
    // If the way is free at second 10, the popup comes at 11.5, unless something interrupts the
    // wait.
    if (!_nextPopup) _nextPopup = now + WaitBeforePopup;
    if (now < *_nextPopup) return;
    _nextPopup.reset();
    ShowNextCompletePopup();
}

void ServerQuests::ShowCompletePopups() {
    HoldCompletetionPopups = false;
    // Does not wait for the screen to settle, unlike the popups that OnFrame starts.
    ShowNextCompletePopup();
}

void ServerQuests::ShowNextCompletePopup() {
    GameView& view = GameView::Instance();
    if (HoldCompletetionPopups || _completedQuests.empty() || view.IsQuestCompletedPlaying()) return;
    const std::shared_ptr<ServerQuest> quest = _completedQuests.front();
    // Taken out before it is shown, so the callback at the end of the popup goes on with the next
    // quest.
    _completedQuests.pop_front();
    const char* title = quest->Type == QuestType::Achievement  ? "Achievement!"
                        : quest->Type == QuestType::EventExtra ? "Event Goal Completed!"
                                                               : "Quest Completed!";
    view.ShowQuestCompleted(title, quest->Text, [self = engine::Ref(*this)] {
        if (self) self->ShowNextCompletePopup();
    });
}

// ---- looking up -------------------------------------------------------------------------------------------

std::shared_ptr<ServerQuestEvent> ServerQuests::GetCurrentEvent() const {
    RecordList<ServerQuestEvent> current;
    // An event counts as current if it is active and its start has passed; among several the first
    // by ID is chosen.
    for (const auto& [id, event] : Events)
        if (event->Active && event->StartTime < engine::Clock::UtcNow()) current.push_back(event);
    SortByID(current);
    return current.empty() ? nullptr : current.front();
}

RecordList<ServerQuestEvent> ServerQuests::GetCompletedEvents(bool unviewedOnly) const {
    RecordList<ServerQuestEvent> completed;
    for (const auto& [id, event] : Events)
        if (!event->Active && event->ShowResult() && !(unviewedOnly && event->Viewed))
            completed.push_back(event);
    SortByID(completed);
    return completed;
}

void ServerQuests::MarkEventViewed(const std::string& id) {
    const auto event = Events.Get(id);
    if (!event) return;
    event->Viewed = true;
    // Loaded anew, so that the renewed flag in the same record is kept when it is saved.
    SaveObject record = LoadRecord();
    auto viewed = record.GetList<std::string>("viewed");
    // Viewing an event again does not add its ID twice.
    if (std::find(viewed.begin(), viewed.end(), id) == viewed.end()) viewed.push_back(id);
    record.SetList("viewed", viewed);
    record.Save();
}

std::shared_ptr<ServerQuest> ServerQuests::GetQuest(std::string_view type, const std::string& id) const {
    // Story quests and unknown types give null here, without a line in the log.
    return type == "a" ? QuestsAchievements.Get(id) : type == "d" ? QuestsDaily.Get(id) : nullptr;
}

std::shared_ptr<ServerQuest> ServerQuests::GetQuest(QuestType type, const std::string& id) const {
    // Only the daily quests and the achievements can be looked up by type.
    if (type != QuestType::Daily && type != QuestType::Achievement) {
        engine::LogInfo("NO LIST");
        return nullptr;
    }
    auto quest = (type == QuestType::Daily ? QuestsDaily : QuestsAchievements).Get(id);
    if (!quest) engine::LogInfo("NO QUEST");
    return quest;
}

int ServerQuests::CompareForView(const ServerQuest& a, const ServerQuest& b) {
    // Quests with a reward to claim come first, then open ones, then those that are completed and
    // claimed; within each group the title decides.
    if (a.UnclaimedRewards != b.UnclaimedRewards) return a.UnclaimedRewards ? -1 : 1;
    if (a.AllCompleted() != b.AllCompleted()) return a.AllCompleted() ? 1 : -1;
    return engine::CompareNames(a.Title, b.Title);
}
