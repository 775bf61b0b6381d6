/*
 * Runs the header, buttons and choice of first page for the one shared panel of events and
 * rankings. Each public way in, such as Show or ShowWar, first calls Take, which stores the event
 * and undoes what the previous one hid, then sets its own labels and opens a page. From then on,
 * OnTimerEachSecond and the ranking list's updates refresh the header from _event. For a running
 * event opened by Show, the timer also switches to the results when it ends.
 */
#include "screens/flow/event/GUIFullElementEvent.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"
#include "screens/flow/event/GUIEventGoalItem.h"
#include "screens/flow/event/RankingList.h"
#include "screens/flow/event/RewardObject.h"
#include "screens/shared/Neighbours.h"
#include "state/campaign/OwnClan.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuestEvent.h"

#include <algorithm>

AUTHORED(GUIFullElementEvent, GUIElementHidden, RewardTemplate, GoalItemTemplate, Title, EventType, Timer,
         FooterTitle, ObjectFooter, Rank, Score, ObjectRankScore, ObjectClanScoreDetails, ButtonRanksGotoSelf,
         ObjectButtons, ButtonFront, ButtonRankings, ButtonRewards, ButtonMilestones, ObjectButtonDone,
         ContentFront, ContentRankings, ContentRewards, ContentResults, Description, FrontPanelRewards,
         FrontPanelMilestone, FrontRewardLabel, FrontMilestoneLabel, FrontAnchorReward, FrontAnchorMilestone,
         FrontGoalContainer, FrontNoClanContainer, RankingList, SubTitle, RankRewardListScroll,
         RankRewardList, RewardDescription, MileStoneLabelColor, ResultMessageLabel, ResultPlaceLabels,
         ResultNameLabels, ResultScoreLabels, ResultPortraits, ResultTrophies, ShowFront, ShowRankings,
         ShowRewards, ShowMilestones, ClickFindClan, ClickClanScoreDetails);

namespace {

bool IsOfClan(const ServerQuestEvent& event) { return event.Scope == "clan"; }

const char* KindOf(const ServerQuestEvent& event) { return IsOfClan(event) ? "Clan Event" : "Event"; }

}  // namespace

// Gives null if there is no configuration, or none of its hidden event objects, so callers have to
// check the result.
GUIFullElementEvent* GUIFullElementEvent::Shared() {
    const GameConfig* config = GameConfig::Instance.Get();
    return config && config->HiddenEventsGUI ? config->HiddenEventsGUI->Get<GUIFullElementEvent>() : nullptr;
}

bool GUIFullElementEvent::HasRanking(const ServerQuestEvent& event) const {
    return RankingList || !event.Rewards.empty();
}

void GUIFullElementEvent::DoAwake() {
    GUIElementHidden::DoAwake();
    ::GUIRoot::Instance->OnTimerEachSecond.Add(this, [this] { OnTimerEachSecond(); });
    // The player's rank can arrive with the list, after the header was filled, so the header is
    // refreshed again.
    if (RankingList) RankingList->UserScoreUpdated.Add(this, [this] { RefreshRankAndScore(); });
    ButtonRanksGotoSelf->SetActive(false);
    HideAllContent();
}

// Empties the pages when the panel goes out of use, but keeps _event until the next Take replaces
// it.
void GUIFullElementEvent::OnDisabled() {
    if (!RankRewardList) return;  // the panel is being destroyed
    HideAllContent();
    if (RankingList) RankingList->Clear();
}

// ---- choosing the event -----------------------------------------------------------------------------------

bool GUIFullElementEvent::Take(const EventPointer& event) {
    _page.clear();  // else OpenPage would not open the same page for another event
    ObjectClanScoreDetails->SetActive(false);
    // Without an event the former one stays in _event, and false tells the caller to open nothing.
    if (!event) return false;
    _event = event;
    // Show alone sets this again, so wars, area events and results do not switch pages by
    // themselves when time runs out.
    _isRunning = false;
    Title->SetText(event->Name);
    EventType->SetText(KindOf(*event));
    // Set before any page opens, so that the list already belongs to the new event.
    if (RankingList) RankingList->RemoteListID = event->ID;
    ResetButtons();
    // ShowEnd, ShowRanking and ShowResult hide parts of the header. As the panel is shared, these
    // have to be brought back for each event.
    ObjectRankScore->SetActive(true);
    ObjectFooter->SetActive(true);
    ObjectButtonDone->SetActive(false);
    return true;
}

// Offers only pages that have something to show. Callers that want fewer buttons hide them
// afterwards.
void GUIFullElementEvent::ResetButtons() {
    ObjectButtons->SetActive(true);
    ButtonFront->SetActive(true);
    ButtonRankings->SetActive(_event->ShowRanks && RankingList);
    ButtonRewards->SetActive(!_event->Rewards.empty());
    ButtonMilestones->SetActive(!_event->Milestones.empty());
}

void GUIFullElementEvent::Show(const EventPointer& event) {
    if (!Take(event)) return;
    FooterTitle->SetText("Event End:");
    const ServerClan* clan = OwnClan();
    // The same condition is checked again in ClickClanScoreDetails; keep the two alike.
    ObjectClanScoreDetails->SetActive(IsOfClan(*event) && clan && clan->HasPermission("participation"));
    if (RankingList) RankingList->ScoreIconSpriteName = "trophy";
    RefreshRankAndScore();
    // An event that has already ended goes straight to its results. For an active one the flag
    // makes OnTimerEachSecond watch for the end.
    _isRunning = event->Active;
    if (_isRunning)
        ShowFront(false);
    else
        ShowEnd();
    OnTimerEachSecond();
}

// In an event without ranks, only players who earned points see their score.
void GUIFullElementEvent::ShowEnd() {
    // Cleared first, so that the timer does not open the results again each second and pull the
    // player off another page.
    _isRunning = false;
    ObjectRankScore->SetActive(_event->ShowRanks || _event->RealScore() >= 1);
    ShowResults(false);
}

void GUIFullElementEvent::ShowWar(const EventPointer& event) {
    if (Take(event)) ShowRanking(KindOf(*event), "Weekly Rewards:", "war");
}

void GUIFullElementEvent::ShowAreaEvent(const EventPointer& event) {
    if (!Take(event)) return;
    const bool isGauntlet = event->Type == "gauntlet";
    ShowRanking(isGauntlet ? "Gauntlet" : "Area Event",
                isGauntlet ? "Gauntlet Rewards:" : "Area Rewards:", "melee");
}

// Expects Take to have run, and replaces the type it wrote in the header. Rankings have no front
// page, so its button goes, and the ranks open first, or the rewards if the layout has no ranking
// list.
void GUIFullElementEvent::ShowRanking(const char* type, const char* footer, const char* icon) {
    EventType->SetText(type);
    FooterTitle->SetText(footer);
    ObjectFooter->SetActive(!IsOfClan(*_event));
    ButtonFront->SetActive(false);
    // With this ID the whole row of buttons is hidden, so the player stays on the page opened
    // below.
    if (_event->ID == "wc") ObjectButtons->SetActive(false);
    if (RankingList) RankingList->ScoreIconSpriteName = icon;
    if (RankingList)
        ShowRankings(false);
    else
        ShowRewards(false);
    OnTimerEachSecond();
    // Comes after the page has opened, so that the rank label takes account of a ranking list that
    // is awaited by then.
    RefreshRankAndScore();
}

void GUIFullElementEvent::ShowResult(const EventPointer& event) {
    if (!Take(event)) return;
    // Only the results and the button to finish are left; the other pages cannot be reached from
    // here.
    for (const Part& part : {ObjectButtons, ObjectRankScore, ObjectFooter}) part->SetActive(false);
    ObjectButtonDone->SetActive(true);
    ShowResults(false);
    OnTimerEachSecond();
}

// ---- the header -------------------------------------------------------------------------------------------

void GUIFullElementEvent::RefreshRankAndScore() {
    // The ranking list and the timer can call this before an event was chosen.
    if (!_event) return;
    const bool needsClan = IsOfClan(*_event) && !OwnClan();
    FrontGoalContainer->SetActive(!needsClan);
    FrontNoClanContainer->SetActive(needsClan);
    Score->Host().SetActive(!needsClan);
    // This button depends on Rank, while the label below uses RankShow. It needs a ranking list as
    // well as a rank.
    ButtonRanksGotoSelf->SetActive(!needsClan && RankingList && _event->Rank >= 0);
    if (needsClan) return Rank->SetText("");
    const int32_t rank = _event->RankShow;
    // While the list is still awaited, a negative rank may yet change, so the label stays empty
    // rather than claim that the player is not ranked.
    const bool isUnknown = rank < 0 && RankingList && RankingList->IsAwaited();
    // The first case that fits wins: events without ranks use the label as a caption for the
    // score. Otherwise a RankShow of 12 gives "#12", and -1 gives "Not Ranked" once nothing is
    // awaited.
    Rank->SetText(!_event->ShowRanks ? "<#8A706B><size=-40>Score:"
                  : isUnknown        ? ""
                  : rank < 0         ? "Not\nRanked"
                                     : "#" + Util::ToGUI(rank));
    Score->SetText(ScoreText());
}

std::string GUIFullElementEvent::ScoreText() const {
    const std::string name = _event->Type == "war" ? "war" : _event->Type == "gauntlet" ? "melee" : "trophy";
    const std::string icon = "<sprite name=\"" + name + "\" color=#FFD636FF>";
    // Raises negative scores to 0. This matters for the two lines of a clan event, which are
    // written even when a score is below zero.
    const auto points = [](int32_t score) { return Util::ToGUI(std::max(score, 0)); };
    // The first line has two icons and the clan's points, the second one icon and the player's own points.
    if (IsOfClan(*_event) && _event->MilestoneScope == "single")
        return "<cspace=-0.5em>" + icon + icon + "</cspace>" + points(_event->ScoreTotal) + "\n<size=-10>" +
               icon + points(_event->ScoreUser);
    // A war without a rank shows no points, even if the total is positive. In other types only a
    // negative total leaves the label empty, so a score of 0 is still shown.
    const bool isUnranked = _event->Type == "war" && _event->RankShow < 0;
    return isUnranked || _event->ScoreTotal < 0 ? "" : icon + points(_event->ScoreTotal);
}

void GUIFullElementEvent::OnTimerEachSecond() {
    if (!_event) return;
    // the event has just ended while the player looks at it
    if (_isRunning && !_event->Active && Host().IsActiveInTree()) ShowEnd();
    // Checked after the possible switch to the results, since ShowEnd may just have hidden this
    // part.
    if (ObjectRankScore->IsActiveInTree()) RefreshRankAndScore();
    const float left = _event->Deadline->Remaining();
    const bool hasEnd = _event->Deadline->EndDateTime > 0;  // a server may not tell the end of a ranking
    Timer->SetText(left > 0 ? Util::SecondsToString(left, 10, ":", Util::TimeStringUnit::None)
                   : hasEnd ? "Done"
                            : "");
}

void GUIFullElementEvent::ClickFindClan() { Neighbours::Instance().ShowClanScreen(); }

void GUIFullElementEvent::ClickClanScoreDetails() {
    // Looks the clan up anew, because the player may have left it or lost the permission since
    // Show set the button.
    const ServerClan* clan = OwnClan();
    if (_event && IsOfClan(*_event) && clan && clan->HasPermission("participation"))
        Neighbours::Instance().ShowClanScores(Neighbours::ClanEffort::Event, _event->ID, _event->Name);
}
