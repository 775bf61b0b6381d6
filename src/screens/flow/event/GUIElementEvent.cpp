/*
 * Shows a compact view of one quest event, with its standing, goals, next rewards and remaining
 * time. Show takes the event and fills the labels; after that, OnTimerEachSecond keeps the time
 * current and hides the banner once the event is long over, while OnFrame turns the pages. These
 * methods share _event, and IsOver guards against its being null. ShowFullEvent hands the same
 * event to the shared full panel.
 */
#include "screens/flow/event/GUIElementEvent.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Label.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "gui/screens/GUIScreen.h"
#include "screens/flow/event/GUIEventGoalItem.h"
#include "screens/flow/event/GUIFullElementEvent.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuestEvent.h"

AUTHORED(GUIElementEvent, GUIElement, GoalItemTemplate, GoalContainer, Pages, Title, Description, EventType,
         Rank, Score, NextReward, NextMilestone, Timer, CycleInterval, MainEventScreen, ClickPage,
         ShowFullEvent);

namespace {

constexpr float ShownAfterEnd = 1800;  // seconds

}  // namespace

// Remaining falls below zero after the deadline: at -1799 seconds the banner still shows, at -1800
// it is over. No event counts as over, so whoever gets false here may use _event.
bool GUIElementEvent::IsOver() const { return !_event || _event->Deadline->Remaining() <= -ShownAfterEnd; }

void GUIElementEvent::Show(const std::shared_ptr<ServerQuestEvent>& event) {
    // Compares IDs, not pointers, because fresh data for the same event can come in a new object.
    const bool isAnother = !_event || !event || _event->ID != event->ID;
    _event = event;
    Host().SetActive(!IsOver());
    if (IsOver()) return;
    if (isAnother) {
        _turnedByPlayer = false;
        _sinceTurn = 0;
        // Uses the total score, and falls back to the first page if the layout has no second one.
        ShowPage(event->ScoreTotal >= 1 && Pages.size() > 1 ? 1 : 0);
    }
    Title->SetText(event->Name);
    Description->SetText(event->Description);
    EventType->SetText(event->Scope == "clan" ? "Clan Event" : "Event");
    ShowStanding();
    GUIEventGoalItem::Fill(*GoalContainer, *GoalItemTemplate, *event);
    NextReward->SetText("Final\nReward Tier\n\n<size=+25><#DBCCAEFF>" +
                        event->GetCurrentRewardTier(event->RankShow) + "</color></size>");
    NextReward->Host().Parent()->SetActive(event->ShowRanks);
    // A key of zero or less means there is no milestone to announce, and hides that part.
    const int32_t next = event->GetNextMilestoneKey(event->RealScore());
    NextMilestone->SetText(
        "Milestone\nReward at\n\n<size=+25><sprite name=\"trophy\" color=#FFD636FF><#FFAE1CFF>" +
        std::to_string(next) + "</color></size>");
    NextMilestone->Host().Parent()->SetActive(next > 0);
    // Fills the timer at once, without waiting for the next tick.
    OnTimerEachSecond();
}

// A missing campaign counts as having no clan.
bool GUIElementEvent::NeedsClan() const {
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    return _event && _event->Scope == "clan" && !(campaign && campaign->Clan);
}

void GUIElementEvent::ShowStanding() {
    const bool needsClan = NeedsClan();
    Score->Host().SetActive(!needsClan);
    // Without a clan the rank label carries the hint to join one, so it is needed even in events
    // that show no ranks.
    Rank->Host().SetActive(needsClan || _event->ShowRanks);
    if (needsClan) {
        Rank->SetText("Join a\nClan to\nparticipate");
        return;
    }
    // Negative values mean unknown here: a rank of -1 gives "?", a score of -1 an empty label.
    Rank->SetText(_event->RankShow < 0 ? "?" : "#" + Util::ToGUI(_event->RankShow));
    const int32_t score = _event->RealScore();
    Score->SetText(score < 0 ? ""
                             : "<sprite name=\"trophy\" color=#FFD636FF><#FFAE1CFF>" + Util::ToGUI(score));
}

void GUIElementEvent::OnTimerEachSecond() {
    if (IsOver()) return Host().SetActive(false);
    const float left = _event->Deadline->Remaining();
    Timer->SetText(left > 0 ? Util::SecondsToString(left, 10, ":", Util::TimeStringUnit::None) : "Done");
}

// ---- pages ------------------------------------------------------------------------------------------------

void GUIElementEvent::ShowPage(size_t page) {
    _page = page;
    for (size_t i = 0; i < Pages.size(); ++i) Pages[i]->SetActive(i == page);
}

void GUIElementEvent::OnFrame() {
    // Time spent under these conditions is not added up, so a banner that starts turning again
    // does not jump at once.
    if (_turnedByPlayer || Pages.empty() || NeedsClan()) return;
    _sinceTurn += engine::Clock::UnscaledDelta();
    if (_sinceTurn <= CycleInterval) return;
    _sinceTurn = 0;
    // Wraps around: with three pages, page 2 is followed by page 0.
    ShowPage((_page + 1) % Pages.size());
}

// Both buttons turn to the next page.
void GUIElementEvent::ClickPage(bool) {
    // Stops the automatic turning until Show receives an event with another ID.
    _turnedByPlayer = true;
    if (!Pages.empty()) ShowPage((_page + 1) % Pages.size());
    SoundConfig::Play(&SoundConfig::ButtonClick, 1);
}

void GUIElementEvent::ShowFullEvent() {
    GUIFullElementEvent* panel = GUIFullElementEvent::Shared();
    if (!panel || !MainEventScreen) return;
    // The panel is shared, so it is first placed in this screen, then filled, and the screen opens
    // last.
    panel->ShowInScreen(*MainEventScreen);
    panel->Show(_event);
    MainEventScreen->Show();
}
