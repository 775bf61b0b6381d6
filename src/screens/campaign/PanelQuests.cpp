/*
 * Shows either the daily quests or one category of achievements in a single shared list. QuestType
 * and QuestTypeCategory hold the chosen tab: ChooseTab or a click sets them, and RefreshQuests
 * then redraws everything from ServerQuests. While the tab has no data, AreMissing keeps the
 * waiting sign up and has the quests requested. News from the server and the timer lead back to
 * RefreshQuests when the list itself must change; otherwise the items are just reloaded in place.
 */
#include "screens/campaign/PanelQuests.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/text/Util.h"
#include "gui/lists/AwaitedList.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/campaign/DailyQuestReward.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"

#include <algorithm>

AUTHORED(PanelQuests, GUIScreen, QuestList, Awaited, NoneToday, DailyTimerLabel, GlowDaily, GlowAchievements,
         GlowAchievementsGauntlet, StarDaily, StarAchievements, StarAchievementsGauntlet,
         ButtonStarAchievementsGauntlet, BannerDailyNew, DailyRewardContainer, DailyRewardTemplate,
         ClickDaily, ClickAchievements);

engine::Ref<PanelQuests> PanelQuests::Instance;

using Quillvane::GameManager;
using enum ServerQuest::QuestType;

namespace {

constexpr int DaysInARow = 5;
// Up to five daily quests stand still; from the sixth on the list scrolls.
constexpr size_t DailiesInView = 5;
constexpr const char* Gauntlet = "gnt";

RecordList<ServerQuest> InCategory(const ServerQuests& quests, const std::string& category) {
    RecordList<ServerQuest> chosen;
    // Quests without text are left out. An empty category matches just the quests whose own
    // category is empty, so the main tab does not include the gauntlet's.
    for (const auto& [id, quest] : quests.QuestsAchievements)
        if (!quest->Text.empty() && quest->Category == category) chosen.push_back(quest);
    return chosen;
}

}  // namespace

void PanelQuests::OnAwake() {
    if (!engine::BecomeInstance(*this)) return;
    // Clears the day entries that the layout brings along; MakeDays creates the real ones at the
    // first show. The template must not lie below this container, or it would be destroyed here
    // too.
    for (DailyQuestReward* day : DailyRewardContainer->GetAllBelow<DailyQuestReward>(engine::Parts::All))
        engine::Destroy(day->Host());
}

void PanelQuests::OnStart() {
    GameManager::Quests()->QuestsUpdated.Add(this, [this] { OnQuestsUpdated(); });
}

void PanelQuests::OnShow(bool) {
    const ServerQuests& quests = *GameManager::Quests();
    ButtonStarAchievementsGauntlet->SetActive(!InCategory(quests, Gauntlet).empty());
    // ChooseTab must run before RefreshQuests, which reads the tab it sets. The days must exist by
    // then as well, because ShowDailies colours them.
    ChooseTab(quests);
    if (_days.empty()) MakeDays();
    RefreshQuests();
}

// Opens the achievements if more rewards wait there than among the daily quests.
void PanelQuests::ChooseTab(const ServerQuests& quests) {
    // A tie goes to the daily quests, and the main achievements go before the gauntlet. With 1
    // daily, 2 main and 5 gauntlet rewards the main tab opens; with 1, 1 and 2 it is the
    // gauntlet's. Until the quests are ready the daily tab is taken.
    const bool main = quests.Ready && quests.UnclaimedDaily < quests.UnclaimedAchievements;
    const bool gauntlet = quests.Ready && quests.UnclaimedDaily < quests.UnclaimedAchievementsGauntlet;
    QuestType = main || gauntlet ? Achievement : Daily;
    QuestTypeCategory = !main && gauntlet ? Gauntlet : "";
}

void PanelQuests::MakeDays() {
    for (int day = 1; day <= DaysInARow; ++day) {
        engine::Object& copy = engine::Copy(DailyRewardTemplate->Host(), DailyRewardContainer.Get());
        copy.Transform().SetLocalScale(1);
        auto& reward = *copy.Get<DailyQuestReward>();
        // The last entry reads "Day 5+", as it also stands for longer streaks.
        reward.Title->SetText("Day " + std::to_string(day) + (day == DaysInARow ? "+" : ""));
        reward.RewardCount->SetText(Util::ToGUI(day));
        reward.RefreshColor(day, 0);  // no day counts until the quests are known
        _days.emplace_back(reward);
    }
}

// ---- tabs -------------------------------------------------------------------------------------------------

void PanelQuests::ClickDaily() {
    QuestType = Daily;
    RefreshQuests();
}

void PanelQuests::ClickAchievements(std::string category) {
    QuestType = Achievement;
    QuestTypeCategory = std::move(category);
    RefreshQuests();
}

void PanelQuests::RefreshQuests() {
    const bool isDaily = QuestType == Daily;
    GlowDaily->SetActive(isDaily);
    GlowAchievements->SetActive(!isDaily && QuestTypeCategory.empty());
    GlowAchievementsGauntlet->SetActive(!isDaily && QuestTypeCategory == Gauntlet);
    DailyRewardContainer->SetActive(isDaily);
    ServerQuests& quests = *GameManager::Quests();
    // The request is handed over as a function, which fetches the quests object anew when it runs.
    if (AreMissing(quests))
        Awaited->Await([] { GameManager::Quests()->RefreshQuests(); });
    else
        Awaited->Came();
    // An empty list has two meanings: still loading, or nothing today. The notice appears only for
    // the second.
    NoneToday->SetActive(isDaily && quests.QuestsDaily.empty() && !AreMissing(quests));
    if (isDaily)
        ShowDailies(quests);
    else
        ShowAchievements(quests);
    // RefreshStars switches all marks off if the quests are not ready, so it is skipped here to
    // leave the marks as they are until then.
    if (quests.Ready) RefreshStars();
    // Comes last, so that the banner of new quests stays for this visit.
    if (isDaily && !quests.QuestsDaily.empty()) quests.MarkAsViewed();
}

// Whether the tab waits for quests from the server. Without daily quests it waits until the server says that
// there are none today.
bool PanelQuests::AreMissing(const ServerQuests& quests) const {
    // Achievements that are already loaded count as present even while the quests are not ready,
    // so they stay on the screen during a reload.
    if (QuestType != Daily) return !quests.Ready && quests.QuestsAchievements.empty();
    return quests.QuestsDaily.empty() && (!quests.Ready || !quests.HasNoneToday());
}

void PanelQuests::ShowAchievements(const ServerQuests& quests) {
    // ShowDailies may have switched scrolling off in the shared list.
    QuestList->ScrollRect()->SetOn(true);
    RecordList<ServerQuest> shown = InCategory(quests, QuestTypeCategory);
    // The stable sort keeps quests that compare as equal in their previous order, so they do not
    // change places between refreshes of the same data.
    std::ranges::stable_sort(
        shown, [](const auto& a, const auto& b) { return ServerQuests::CompareForView(*a, *b) < 0; });
    QuestList->SetList(MakeListObjects(shown));
}

void PanelQuests::ShowDailies(const ServerQuests& quests) {
    RecordList<ServerQuest> shown;
    for (const auto& [id, quest] : quests.QuestsDaily) shown.push_back(quest);
    QuestList->ScrollRect()->SetOn(shown.size() > DailiesInView);
    std::ranges::sort(shown, {}, &ServerQuest::ID);
    QuestList->SetList(MakeListObjects(shown));
    // Without today's quests the streak cannot be placed, so the days keep their colours.
    if (AreMissing(quests)) return;
    // all_of is true for an empty list, hence the extra test.
    const bool allDone = !shown.empty() && std::ranges::all_of(shown, &ServerQuest::AllCompleted);
    // Indexes start at 0. With a streak of 3 the number passed is 3, the index of "Day 4"; once
    // all of today's quests are completed it is 2, the index of "Day 3".
    for (size_t i = 0; i < _days.size(); ++i)
        _days[i]->RefreshColor(static_cast<int>(i), quests.DailyStreak - (allDone ? 1 : 0));
}

void PanelQuests::RefreshStars() {
    const ServerQuests& quests = *GameManager::Quests();
    StarDaily->SetActive(quests.Ready && quests.UnclaimedDaily > 0);
    StarAchievements->SetActive(quests.Ready && quests.UnclaimedAchievements > 0);
    StarAchievementsGauntlet->SetActive(quests.Ready && quests.UnclaimedAchievementsGauntlet > 0);
    BannerDailyNew->SetActive(quests.Ready && quests.DailyRenewed);
}

// ---- news -------------------------------------------------------------------------------------------------

void PanelQuests::OnQuestsUpdated() {
    // Nothing is lost while the panel is hidden, since OnShow draws everything again.
    if (!IsVisible()) return;
    // Reloading items in place works only if the list already holds the right quests. In these
    // three cases it has to be built again.
    if (!QuestList->Populated || Awaited->IsAwaited() || ShowsOldQuests(*GameManager::Quests()))
        return RefreshQuests();
    QuestList->ReloadAllItems();
    RefreshStars();
}

// Whether the list of daily quests is empty or still shows quests of an earlier day.
bool PanelQuests::ShowsOldQuests(const ServerQuests& quests) const {
    if (QuestType != Daily) return false;
    const auto first = QuestList->GetBackingItem<ServerQuest>(0);
    // Looks up the first shown quest by its ID and compares the record found. One item is enough,
    // because SetList replaces the list as a whole.
    return !first || quests.QuestsDaily.Get(first->ID) != first;
}

void PanelQuests::OnTimerEachSecond() {
    const ServerQuests& quests = *GameManager::Quests();
    // Quests can go missing while the panel is open. IsAwaited keeps this from starting over each
    // second.
    if (AreMissing(quests) && !Awaited->IsAwaited()) RefreshQuests();
    if (!quests.Ready) return;
    const float left = quests.DailyRefreshTimer->Remaining();
    DailyTimerLabel->SetText(left > 0 ? Util::SecondsToString(left, 10, ":", Util::TimeStringUnit::None)
                                      : "");
}
