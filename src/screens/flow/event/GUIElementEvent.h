#pragma once
#include "engine/core/Object.h"
#include "gui/elements/GUIElement.h"

#include <memory>
#include <vector>

class GUIEventGoalItem;
class GUIScreen;
class ServerQuestEvent;
namespace engine {
class Label;
}

// The menu's banner of the current event; hidden while there is none. Its pages turn by themselves until the
// player turns one, but not if he lacks a clan for the event.
class GUIElementEvent : public GUIElement {
  public:
    using LabelPart = engine::Ref<engine::Label>;

    // ---- set in the layout ----
    engine::Ref<GUIEventGoalItem> GoalItemTemplate{};
    engine::Ref<engine::Object> GoalContainer{};
    std::vector<engine::Ref<engine::Object>> Pages{};  // the second one is shown first once the player,
                                                       // or in a clan event his clan, has points
    LabelPart Title{}, Description{}, EventType{}, Rank{}, Score{};
    LabelPart NextReward{};  // to hide NextReward or NextMilestone, hide its parent
    LabelPart NextMilestone{}, Timer{};
    float CycleInterval = 6;  // seconds

    // ---- set in the scene ----
    engine::Ref<GUIScreen> MainEventScreen{};  // the screen for the full panel

    void ClickPage(bool forward);
    void ShowFullEvent();

    // `event` may be none. New data for the same event leave the open page as it is.
    void Show(const std::shared_ptr<ServerQuestEvent>& event);
    void OnTimerEachSecond();
    void OnFrame() override;

  private:
    bool IsOver() const;  // the event ended over half an hour ago, or there is none
    bool NeedsClan() const;
    void ShowStanding();
    void ShowPage(size_t page);

    std::shared_ptr<ServerQuestEvent> _event{};
    size_t _page = 0;
    bool _turnedByPlayer = false;
    double _sinceTurn = 0;
};
