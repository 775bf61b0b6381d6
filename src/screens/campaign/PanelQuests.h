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

// The player's daily quests, with the days in a row on which all were completed, and his achievements.
class PanelQuests : public GUIScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    static engine::Ref<PanelQuests> Instance;

    // ---- set in the layout ----
    engine::Ref<ScrollInfinite> QuestList{};
    engine::Ref<AwaitedList> Awaited{};
    Part NoneToday{};  // shown if the server has no quests for today
    engine::Ref<engine::Label> DailyTimerLabel{};
    Part GlowDaily{}, GlowAchievements{}, GlowAchievementsGauntlet{};  // mark the chosen tab
    Part StarDaily{}, StarAchievements{}, StarAchievementsGauntlet{};  // mark tabs with a reward to claim
    Part ButtonStarAchievementsGauntlet{};                             // the gauntlet's tab
    Part BannerDailyNew{};
    Part DailyRewardContainer{};
    engine::Ref<DailyQuestReward> DailyRewardTemplate{};

    ServerQuest::QuestType QuestType = ServerQuest::QuestType::Daily;
    std::string QuestTypeCategory{};  // of the shown achievements: "gnt" (gauntlet) or ""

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
