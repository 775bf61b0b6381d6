#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "state/quests/ServerQuest.h"
#include "state/quests/ServerQuestEvent.h"
#include "state/sync/NextTry.h"

#include <map>

class VanePackage;

// The player's quests and the events that are on. It renews the quests of the day when their time has run
// out, counts what can be claimed, and shows one after another what was completed.
class ServerQuests : public engine::Component, public IJSONSerializable {
  public:
    engine::Event<> QuestsUpdated{}, EventsUpdated{}, DailyQuestsRenewed{}, RewardClaimed{};

    // Reads a section with all quests. UpdateFromJSON ignores all others until the first of these has come.
    void UpdateFromJSONInitial(const engine::Json& section, const JSONOptions& options = {});
    void UpdateFromJSON(const engine::Json& section, const JSONOptions& options = {}) override;
    bool RefreshQuests();  // false if the quests are already being loaded
    static bool IsLoading();
    bool HasFailed() const { return _nextTry.IsPlanned(); }  // the last request has failed
    bool HasNoneToday() const;                               // the server has sent none for today
    void RefreshFutureEvents();
    void LoadEventBaseData(const std::string& event);

    void QuestUpdated(const ServerQuest& quest);  // the quest was claimed, or a claim was refused
    void RefreshCounters();
    void MarkEventViewed(const std::string& event);
    void MarkAsViewed() { KeepRenewed(false); }  // the player has seen the quests of the day
    void ShowCompletePopups();                   // ends HoldCompletetionPopups

    std::shared_ptr<ServerQuestEvent> GetCurrentEvent() const;  // may be null
    RecordList<ServerQuestEvent> GetCompletedEvents(bool unviewedOnly) const;
    // `type`: "a" for achievements, "d" for daily quests.
    std::shared_ptr<ServerQuest> GetQuest(std::string_view type, const std::string& id) const;
    std::shared_ptr<ServerQuest> GetQuest(ServerQuest::QuestType type, const std::string& id) const;
    // The order of the quests screen: below 0 when a comes first.
    static int CompareForView(const ServerQuest& a, const ServerQuest& b);

    // The daily quest "0" counts how many of the others are completed and claimed.
    TextRecordTable<ServerQuest> QuestsDaily{}, QuestsStory{}, QuestsAchievements{};
    TextRecordTable<ServerQuestEvent> Events{};
    std::shared_ptr<ServerQuestEvent> FirstFutureEvent{};  // null without one
    std::shared_ptr<ServerQuestEvent> WarEventUser{}, WarEventClan{};
    std::shared_ptr<Timer> DailyRefreshTimer = std::make_shared<Timer>();
    bool DailyRenewed = false;  // the player has not seen the new daily quests yet; stored over a restart
    int32_t DailyStreak = 0;
    bool Initialized = false;
    bool Ready = false;                   // false while the day's quests are still to come
    bool HoldCompletetionPopups = false;  // true while a battle carries out an order, or is summed up
    int32_t UnclaimedDaily = 0, UnclaimedAchievements = 0, UnclaimedAchievementsGauntlet = 0,
            UnclaimedTotal = 0;
    bool CanClaimDaily = false;
    std::set<int32_t> MarkAreas{}, MarkDailyAreas{};  // areas that quests mark on the world map

    void OnCreated() override;
    void OnFrame() override;

  private:
    void ReadQuests(TextRecordTable<ServerQuest>& table, const engine::Json& quests,
                    ServerQuest::QuestType type);
    RecordList<ServerQuestEvent> ReadEvents(const engine::Json& events);
    void CountCompletedDailies();
    void KeepRenewed(bool renewed);
    void ApplyViewedEvents();
    void CountToNextPopup(double now);  // `now` in unscaled seconds, as _nextPopup
    void ShowNextCompletePopup();
    void QuestInfoReceived(const VanePackage& package);
    void Failed();
    void AskPage(const std::string& page, void (ServerQuests::*read)(const engine::Json&));
    void FutereEventsReceived(const engine::Json& page);
    void EventBaseDataReceived(const engine::Json& page);

    std::deque<std::shared_ptr<ServerQuest>> _completedQuests{};
    std::optional<double> _nextPopup{};  // when the next popup may open, in unscaled seconds
    double _nextDay = 0;                 // new daily quests are not asked for before this time
    double _noneUntil = 0;               // no daily quests until then: the server has sent none
    NextTry _nextTry{};
    std::map<std::string, std::weak_ptr<VanePackage>> _pages{};  // requests that are under way, by page
};
