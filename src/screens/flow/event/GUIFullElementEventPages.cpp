// The pages of an event: one is open at a time.
#include "content/AssetBundleManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "gui/elements/UIFader.h"
#include "screens/flow/event/GUIEventGoalItem.h"
#include "screens/flow/event/GUIFullElementEvent.h"
#include "screens/flow/event/RankingList.h"
#include "screens/flow/event/RewardObject.h"
#include "state/quests/ServerQuestEvent.h"

#include <algorithm>

namespace {

constexpr float FadeSeconds = 0.5F;
constexpr int32_t FrontCardWidth = 260;
// A front card takes 196 units with its gap, and the gap after the last card is taken off again:
// three cards give a row of 3 * 196 - 40 = 548 units.
constexpr float FrontCardPlace = 196, FrontCardGap = 40;
constexpr const char* EarnPoints =
    "Complete Event Objectives to earn <sprite name=\"trophy\" color=#FFD636FF><#FFAE1CFF>Event "
    "Points</color>";

// The children are listed before the first is destroyed, so the loop doesn't walk a list that
// changes under it.
void Clear(engine::Object& container) {
    const auto old = container.Children();
    for (engine::Object* child : old) engine::Destroy(*child);
}

// Picks a key among the tiers or milestones; 0 when there are none.
template <class Choice>
int32_t KeyOf(const ServerQuestEvent::RewardTable& table, Choice choice) {
    // Zero doubles as "nothing chosen yet", so the tables must not use it as a key. For the keys
    // 1, 10 and 50, Least picks 1 and Most picks 50; an empty table leaves 0.
    int32_t chosen = 0;
    for (const auto& [key, cards] : table) chosen = chosen == 0 ? key : choice(chosen, key);
    return chosen;
}
int32_t Least(int32_t a, int32_t b) { return std::min(a, b); }
int32_t Most(int32_t a, int32_t b) { return std::max(a, b); }

// The ID is tested before the type, so "wu" gets its own text whatever its type is. Other events
// fall through to the general text, which differs only in who wins: the clan's members or the
// single player.
std::string HowToWin(const ServerQuestEvent& event) {
    if (event.ID == "wu")
        return "War Rewards are awarded at the end of every week.\nRaid players, gain rank and increase your "
               "Reward!";
    if (event.Type == "gauntlet")
        return "Survive <size=+20><sprite name=\"melee\" color=#FFD636FF></size><#FFAE1CFF>Enemy "
               "Waves</color> to enter the ranking list. Players with tied scores will share the rank one "
               "lower than their scores merit.\nWhen the event concludes your best performance in the "
               "Gauntlet will earn you the above Rewards!";
    return std::string(EarnPoints)
        .append(".\nWhen the event concludes your ")
        .append(event.Scope == "clan"
                    ? "clan's Final Rank will earn all participating members the above Rewards!"
                    : "Final Rank will earn you the above Rewards!");
}

// A missing count of 0 means that no milestone is left to reach. Then only the general sentence
// remains, and the clan's rule about who contributes or receives is left out as well.
std::string HowToReach(const ServerQuestEvent& event, int32_t missing) {
    std::string text = EarnPoints;
    text += " and unlock Milestone Rewards!";
    if (missing > 0)
        text += "\n<size=+10><#FFAE1CFF>" + Util::ToGUI(missing) + " points</color> for next reward!";
    if (missing > 0 && event.Scope == "clan")
        text += event.MilestoneScope == "single"
                    ? " Only your individual points contribute to Milestone Rewards."
                    : " All active clan members will receive every unlocked reward.";
    return text;
}

}  // namespace

// Returns true only if the page has just been opened, and callers fill it only then. A click on
// the open page, or one without an event, still gives its sound but changes nothing.
bool GUIFullElementEvent::OpenPage(const char* name, const Part& button, const Page& content, bool sound) {
    if (sound) SoundConfig::Play(&SoundConfig::ButtonClick, 1);
    if (!_event || _page == name) return false;
    // Must come before the new name is set, because it empties _page.
    HideAllContent();
    _page = name;
    // The results page has no button of its own and passes an empty one.
    if (button) button->Find("Glow")->SetActive(true);
    content->Fade(0, FadeSeconds, 0, 1, true);
    return true;
}

void GUIFullElementEvent::HideAllContent() {
    // Stopped first: a routine that still waits for its next frame would otherwise add its rewards
    // to the list of the page opened next.
    _filling.Stop();
    // With no page named, OpenPage accepts any name again, including that of the page just hidden.
    _page.clear();
    Clear(*RankRewardList);
    for (const Part& button : {ButtonFront, ButtonRankings, ButtonRewards, ButtonMilestones})
        button->Find("Glow")->SetActive(false);
    SubTitle->Host().Parent()->SetActive(false);
    // ContentRewards serves two pages, rewards and milestones. That is why the open page is known
    // by its name and not by its content.
    for (const Page& page : {ContentFront, ContentRankings, ContentRewards, ContentResults})
        page->SetOpacity(0);
}

// ---- the front page ---------------------------------------------------------------------------------------

void GUIFullElementEvent::ShowFront(bool sound) {
    // Everything below runs once for each opening, so the anchors are emptied before new cards are
    // copied into them.
    if (!OpenPage("front", ButtonFront, ContentFront, sound)) return;
    Description->SetText(_event->Description);
    Clear(*FrontAnchorReward);
    Clear(*FrontAnchorMilestone);
    const bool hasScore = _event->RealScore() >= 1;
    FrontPanelMilestone->SetActive(hasScore);
    // Without a score the reward panel invites the player to compete and is shown in any case.
    // With a score it needs rewards to show, and the milestone panel stands beside it.
    FrontPanelRewards->SetActive(!hasScore || !_event->Rewards.empty());
    if (hasScore) {
        ShowNextReward();
        ShowNextMilestone();
    } else {
        FrontRewardLabel->SetText("Compete\n<size=+20>To Win");
        // The best prize has the smallest key among ranks but the largest among milestones. Ranks
        // 1, 10 and 50 give the cards of 1; milestones of 100 and 500 points give those of 500.
        const auto& table = _event->ShowRanks ? _event->Rewards : _event->Milestones;
        if (const int32_t best = KeyOf(table, _event->ShowRanks ? Least : Most); best > 0)
            ShowCards(*FrontAnchorReward, table.Get(best));
    }
    GUIEventGoalItem::Fill(*FrontGoalContainer, *GoalItemTemplate, *_event);
}

void GUIFullElementEvent::ShowNextReward() {
    // A result above 0 is a better tier that can still be reached. Otherwise the player's present
    // tier is shown, and the label says "Reward" instead of "Next Reward".
    const int32_t better = _event->GetNextReward(_event->RankShow);
    const int32_t tier = better > 0 ? better : _event->GetCurrentReward(_event->RankShow);
    // Neither call need give a key of the table, for example when the player is below every tier.
    // The label and the cards are then left alone.
    if (!_event->Rewards.Has(tier)) return;
    FrontRewardLabel->SetText((better > 0 ? "Next Reward\n<size=+20>#" : "Reward\n<size=+20>#") +
                              _event->RewardLabels.Get(tier));
    ShowCards(*FrontAnchorReward, _event->Rewards.Get(tier));
}

void GUIFullElementEvent::ShowNextMilestone() {
    const int32_t next = _event->GetNextMilestoneKey(_event->RealScore());
    // A key of 0 means that no milestone lies ahead. The anchor stays empty, as ShowFront has
    // cleared it.
    if (next == 0) return FrontMilestoneLabel->SetText("Milestones\n\n\n<size=+20>All\nEarned");
    FrontMilestoneLabel->SetText(
        "Next Milestone\n<size=+20><sprite name=\"trophy\" color=#FFD636FF><#FFAE1CFF>" + Util::ToGUI(next));
    ShowCards(*FrontAnchorMilestone, _event->Milestones.Get(next));
}

void GUIFullElementEvent::ShowCards(engine::Object& anchor, const RecordList<ServerCard>& cards) const {
    auto& reward = *engine::Copy(RewardTemplate->Host(), &anchor).Get<RewardObject>();
    // Has to be set before Show, which makes the cards in this width.
    reward.CardWidth = FrontCardWidth;
    reward.Show(cards);
    // The row gets the width of its cards. Its component Fits then scales the row to the size of the box,
    // which gets its share of the page by the number of its cards.
    anchor.Parent()->Rect()->SetWidth(static_cast<float>(cards.size()) * FrontCardPlace - FrontCardGap);
    auto* share = anchor.GetAbove<engine::LayoutElement>();
    // Two cards get twice the share of one. The lower bound keeps a share for a box without cards.
    share->FlexibleWidth = std::max(1.F, static_cast<float>(cards.size()));
    share->OnFieldsWritten();
}

// ---- rankings ---------------------------------------------------------------------------------------------

void GUIFullElementEvent::ShowRankings(bool sound) {
    // The page opens even if there is no ranking list; only the filling is skipped. The routine is
    // kept in _filling so that HideAllContent can stop it before it asks for rows.
    if (OpenPage("rankings", ButtonRankings, ContentRankings, sound) && RankingList)
        _filling = engine::StartRoutineFor(*this, ListRanks());
}

engine::Routine GUIFullElementEvent::ListRanks() {
    co_await engine::NextFrame();
    RankingList->ShowList();
}

// ---- rewards and milestones -------------------------------------------------------------------------------

void GUIFullElementEvent::ShowRewards(bool sound) {
    if (OpenPage("rewards", ButtonRewards, ContentRewards, sound))
        _filling = engine::StartRoutineFor(*this, ListRewards());
}

void GUIFullElementEvent::ShowMilestones(bool sound) {
    // Shares its content and RankRewardList with the rewards page. Going from one to the other
    // empties the list and fills it anew.
    if (OpenPage("milestones", ButtonMilestones, ContentRewards, sound))
        _filling = engine::StartRoutineFor(*this, ListMilestones());
}

// Appends a copy of the template to RankRewardList. The reference lets the caller reorder the
// reward, make it glow or mark it as claimed.
RewardObject& GUIFullElementEvent::AddReward(const RecordList<ServerCard>& cards,
                                             const std::string& title) const {
    auto& reward = *engine::Copy(RewardTemplate->Host(), RankRewardList.Get()).Get<RewardObject>();
    reward.Show(cards, title);
    return reward;
}

void GUIFullElementEvent::ShowSubTitle(const char* title) const {
    SubTitle->SetText(title);
    SubTitle->Host().Parent()->SetActive(true);
}

// Fills the list a frame after the page has opened, then marks the tier of the player's present
// rank and scrolls to it.
engine::Routine GUIFullElementEvent::ListRewards() {
    co_await engine::NextFrame();
    ShowSubTitle("Rewards");
    RewardDescription->SetText(HowToWin(*_event));
    const int32_t rank = _event->RankShow;
    engine::Ref<RewardObject> focus;
    for (const auto& [worst, cards] : _event->Rewards) {
        RewardObject& reward = AddReward(cards, "#" + _event->RewardLabels.Get(worst));
        reward.Host().MoveToFirst();  // the page shows the best tier last
        // A tier's key is the worst rank that still wins it, so the first key not below the rank
        // is the player's tier. With tiers 1, 10 and 50, rank 7 gets 10. Without a rank no tier is
        // marked.
        if (!focus && rank > 0 && worst >= rank) focus = reward;
    }
    if (focus) focus->EnableGlow(true, true);
    // ScrollToReward reads the positions of the rewards, so the new ones get a frame to be laid
    // out first.
    co_await engine::NextFrame();
    ScrollToReward(focus ? &focus->Host() : nullptr);
}

// Fills the same list with milestones, marks those already reached and scrolls to the first that
// is not.
engine::Routine GUIFullElementEvent::ListMilestones() {
    co_await engine::NextFrame();
    ShowSubTitle("Milestones");
    const int32_t points = _event->RealScore();
    int32_t missing = 0;
    engine::Ref<RewardObject> focus;
    for (const auto& [score, cards] : _event->Milestones) {
        RewardObject& reward =
            AddReward(cards, "<sprite name=\"trophy\" color=#FFD636FF tint=1>" + Util::ToGUI(score));
        reward.Label->SetAutoSize(false);
        // With 120 points and milestones at 50, 100 and 200, the first two are claimed. The third
        // gets the focus, and 80 points are missing. Later ones are neither claimed nor glowing.
        if (points >= score) {
            reward.SetToClaimed();
        } else if (!focus) {
            focus = reward;
            missing = score - points;
            reward.EnableGlow(true, false);
        }
        reward.Label->SetColor(MileStoneLabelColor);  // keeps the label legible on a claimed milestone
    }
    // Follows the loop, which finds out how many points are missing.
    RewardDescription->SetText(HowToReach(*_event, missing));
    co_await engine::NextFrame();
    ScrollToReward(focus ? &focus->Host() : nullptr);
}

// Turns the focus into a scroll position from 0 at the first reward to 1 at the last. With the
// first at x = 100, the last at 900 and the focus at 500, it is (500 - 100) / 800 = 0.5. Without a
// focus the list goes to its start.
void GUIFullElementEvent::ScrollToReward(const engine::Object* focus) const {
    const auto rewards = RankRewardList->Children();
    float place = 0;
    if (focus && !rewards.empty()) {
        const auto x = [](const engine::Object& reward) { return reward.Transform().LocalPosition().x; };
        const float first = x(*rewards.front()), way = x(*rewards.back()) - first;
        // A single reward is both first and last; the test avoids a division by zero.
        place = way == 0 ? 0 : (x(*focus) - first) / way;
    }
    RankRewardListScroll->SetHorizontal(place);
}

// ---- results ----------------------------------------------------------------------------------------------

void GUIFullElementEvent::ShowResults(bool sound) {
    if (!OpenPage("results", {}, ContentResults, sound)) return;
    for (size_t place = 0; place < ResultNameLabels.size(); ++place) ShowPodium(place);
    // Both a rank and a score are needed to count as a participant. The podium above is filled
    // either way.
    if (_event->RankShow < 1 || _event->RealScore() < 1)
        return ResultMessageLabel->SetText("\n\n<size=-10><#BBBBBB>You did not participate.");
    std::string message = "<size=+60>#" + Util::ToGUI(_event->RankShow) + "</size>\nYour Rank";
    if (_event->HasUserReward) message += "\n\n<size=-10><#BBBBBB>Claim your reward\nfrom the main menu!";
    ResultMessageLabel->SetText(message);
}

// Fills one place of the podium. The place may have no winner; its name and score are then
// emptied, so that nothing remains from an earlier event.
void GUIFullElementEvent::ShowPodium(size_t place) const {
    const engine::Json winner = _event->TopRanks[place];
    const bool isPlayer = _event->Scope == "user";
    const std::string clan = Util::Foreign(winner["cn"].TextOr(""));
    std::string name = "<#C3BDB2FF>" + clan;
    std::shared_ptr<engine::Sprite> portrait;
    if (isPlayer) {
        name = Util::Foreign(winner["un"].TextOr(""));
        // A player's clan goes on a second, smaller line. In other scopes the clan's name is the
        // only line.
        if (!clan.empty()) name += "\n<size=-20><#C3BDB2FF>" + clan;
        if (winner.Has("p")) portrait = AssetBundleManager::GetPortraitHero(winner["p"].TextOr("") + "_pts");
    }
    // Players with equal scores share the better place.
    size_t first = place;
    while (first > 0 && _event->TopRanks[first - 1]["s"].Int() == winner["s"].Int()) --first;
    // Scores of 500, 500 and 300 give the places 1, 1 and 3, since the search goes back only while
    // the score before is equal. A place without a winner keeps its own number.
    ResultPlaceLabels[place]->SetText(std::to_string((winner.IsPresent() ? first : place) + 1));
    ResultNameLabels[place]->SetText(winner.IsPresent() ? name : "");
    ResultScoreLabels[place]->SetText(winner.IsPresent() ? Util::ToGUI(winner["s"].Int()) : "");
    ResultPortraits[place]->SetSprite(portrait);
    ResultPortraits[place]->Host().SetActive(portrait != nullptr);
    // The trophy stands in for a missing portrait, so a winner has one or the other.
    ResultTrophies[place]->SetActive(winner.IsPresent() && !portrait);
}
