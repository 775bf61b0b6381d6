#pragma once
#include "gui/screens/GUIScreen.h"
#include "state/quests/ServerQuest.h"

#include <string>
#include <vector>

class AwaitedList;
class DailyQuestReward;
class ScrollInfinite;
class ServerQuests;
namespace engine {
class Label;
}

// The player's quests: those of the day with the days in a row on which he did them all, and achievements.
class PanelQuests : public GUIScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    static engine::Ref<PanelQuests> Instance;

    // ---- set in the layout ----
    engine::Ref<ScrollInfinite> QuestList{};
    engine::Ref<AwaitedList> Awaited{};
    Part NoneToday{};  // the server has given the day no quests
    engine::Ref<engine::Label> DailyTimerLabel{};
    Part GlowDaily{}, GlowAchievements{}, GlowAchievementsGauntlet{};  // the chosen tab
    Part StarDaily{}, StarAchievements{}, StarAchievementsGauntlet{};  // there is something to claim
    Part ButtonStarAchievementsGauntlet{};                             // the gauntlet's tab
    Part BannerDailyNew{};
    Part DailyRewardContainer{};
    engine::Ref<DailyQuestReward> DailyRewardTemplate{};

    ServerQuest::QuestType QuestType = ServerQuest::QuestType::Daily;
    std::string QuestTypeCategory{};  // of achievements

    void ClickDaily();
    void ClickAchievements(std::string category);

    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnTimerEachSecond() override;

  private:
    void ChooseTab(const ServerQuests& quests);
    void MakeDays();
    void RefreshQuests();
    void ShowDailies(const ServerQuests& quests);
    void ShowAchievements(const ServerQuests& quests);
    void RefreshStars();
    bool AreMissing(const ServerQuests& quests) const;
    void OnQuestsUpdated();
    bool ShowsOldQuests(const ServerQuests& quests) const;

    std::vector<engine::Ref<DailyQuestReward>> _days{};
};
