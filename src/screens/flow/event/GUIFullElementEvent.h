#pragma once
#include "engine/core/Color.h"
#include "engine/core/Routine.h"
#include "foundation/records/JSONSerializable.h"
#include "gui/screens/GUIElementHidden.h"

#include <memory>
#include <string>
#include <vector>

class RankingList;
class GUIEventGoalItem;
class RewardObject;
class ServerCard;
class ServerQuestEvent;
class UIFader;
namespace engine {
class Image;
class Label;
class ScrollView;
}  // namespace engine

// Everything about one event or ranking. There is one panel, which screens and boxes place inside themselves:
//
//     GUIFullElementEvent* panel = GUIFullElementEvent::Shared();
//     panel->ShowInScreen(screen);
//     panel->Show(event);
//     screen.Show();
class GUIFullElementEvent : public GUIElementHidden {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using Page = engine::Ref<UIFader>;
    using EventPointer = std::shared_ptr<ServerQuestEvent>;

    // ---- set in the layout ----
    engine::Ref<RewardObject> RewardTemplate{};
    engine::Ref<GUIEventGoalItem> GoalItemTemplate{};
    LabelPart Title{}, EventType{}, Timer{}, FooterTitle{};
    Part ObjectFooter{};
    LabelPart Rank{}, Score{};
    Part ObjectRankScore{};
    Part ObjectClanScoreDetails{};  // opens the scores of the clan's members
    Part ButtonRanksGotoSelf{};
    // Each button in ObjectButtons has an object "Glow" below it, which marks the open page.
    Part ObjectButtons{}, ButtonFront{}, ButtonRankings{}, ButtonRewards{}, ButtonMilestones{};
    Part ObjectButtonDone{};
    Page ContentFront{}, ContentRankings{}, ContentRewards{}, ContentResults{};

    LabelPart Description{};
    Part FrontPanelRewards{}, FrontPanelMilestone{};
    LabelPart FrontRewardLabel{}, FrontMilestoneLabel{};
    Part FrontAnchorReward{}, FrontAnchorMilestone{};
    Part FrontGoalContainer{}, FrontNoClanContainer{};  // goals, or a hint to join a clan

    engine::Ref<::RankingList> RankingList{};  // without it there is no page of ranks

    LabelPart SubTitle{};  // to hide it, hide its parent
    engine::Ref<engine::ScrollView> RankRewardListScroll{};
    Part RankRewardList{};
    LabelPart RewardDescription{};
    engine::Color MileStoneLabelColor{};

    LabelPart ResultMessageLabel{};
    // For the first three places of the ranking.
    std::vector<LabelPart> ResultPlaceLabels{}, ResultNameLabels{}, ResultScoreLabels{};
    std::vector<engine::Ref<engine::Image>> ResultPortraits{};
    std::vector<Part> ResultTrophies{};  // shown for winners without a portrait, such as clans

    static GUIFullElementEvent* Shared();  // none if the scene has no such panel

    bool HasRanking(const ServerQuestEvent& event) const;  // whether a page of ranks or rewards can open

    // ---- choosing the event; place the panel first ----
    void Show(const EventPointer& event);
    void ShowWar(const EventPointer& event);
    void ShowAreaEvent(const EventPointer& event);
    void ShowResult(const EventPointer& event);

    // ---- pages (GUIFullElementEventPages.cpp) ----
    void ShowFront(bool sound);
    void ShowRankings(bool sound);
    void ShowRewards(bool sound);
    void ShowMilestones(bool sound);
    void ShowResults(bool sound);

    void ClickFindClan();
    void ClickClanScoreDetails();
    void RefreshRankAndScore();
    void OnTimerEachSecond();

    void DoAwake() override;
    void OnDisabled() override;

  private:
    bool Take(const EventPointer& event);
    void ShowRanking(const char* type, const char* footer, const char* icon);
    void ShowEnd();
    void ResetButtons();
    std::string ScoreText() const;

    bool OpenPage(const char* name, const Part& button, const Page& content, bool sound);
    void HideAllContent();
    void ShowNextReward();
    void ShowNextMilestone();
    void ShowCards(engine::Object& anchor, const RecordList<ServerCard>& cards) const;
    engine::Routine ListRanks();
    engine::Routine ListRewards();
    engine::Routine ListMilestones();
    RewardObject& AddReward(const RecordList<ServerCard>& cards, const std::string& title) const;
    void ShowSubTitle(const char* title) const;
    void ScrollToReward(const engine::Object* focus) const;
    void ShowPodium(size_t place) const;

    EventPointer _event{};
    std::string _page{};
    bool _isRunning = false;           // from `Show` until the event has ended: the results open then
    engine::RoutineHandle _filling{};  // fills the open page
};
