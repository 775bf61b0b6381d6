// Quests that the whole clan works on.
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/screens/GUIRoot.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "screens/campaign/MapManager.h"
#include "screens/shared/Letter.h"
#include "screens/social/clan/ListItemClanArea.h"
#include "screens/social/clan/PanelClan.h"
#include "state/campaign/OwnClan.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClanArea.h"
#include "state/hub/GameManager.h"

#include <algorithm>

using Quillvane::GameManager;

namespace {

constexpr float ActiveLast = 1'000'000;  // puts quests under way last: more seconds than any quest has

// Quests under way come last. Both groups are sorted by the time left, the longest first.
float PlaceInList(const std::shared_ptr<ServerClanArea>& quest) {
    // A quest without a timer counts as having 0 seconds left.
    const float left = quest->DeadlineTimer ? quest->DeadlineTimer->Remaining() : 0;
    // The list is sorted from the highest value down. A quest not under way with 3600 seconds left
    // gets 3600, and active ones with 7200 and 600 get -992800 and -999400, so they follow in that
    // order.
    return quest->IsActive() ? left - ActiveLast : left;
}

void GoToArea(const std::shared_ptr<ServerArea>& area, int32_t id) {
    // The map's target and the box's area are both set before the box is shown.
    MapManager::Instance->GoToAreaOnShow = id;
    CampaignMapAreaBox::Instance->Area = area;
    CampaignMapAreaBox::Instance->Show();
}

}  // namespace

// Rebuilds the list of quests from the clan's data. `isNews` tells that the section is open
// already and its data changed.
void PanelClan::RefreshMainAreas(bool isNews) {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    RecordList<ServerClanArea> quests;
    for (const auto& [id, quest] : clan->Areas) quests.push_back(quest);
    std::ranges::stable_sort(quests, std::ranges::greater(), &PlaceInList);
    LabelRightSideMessage->SetText("The clan has no active quests.");
    LabelRightSideMessage->Host().SetActive(quests.empty());
    // News returns here and so skips the reset of the scroll position below, which is meant for a
    // section that has just been opened.
    if (isNews) return ClanAreaList->DoAddToList(MakeListObjects(quests), 0, false);
    ClanAreaList->SetList(MakeListObjects(quests));
    ClanAreaList->ScrollRect()->SetVertical(1);
}

void PanelClan::ClanListItemClick(ListItem& item) {
    const auto* row = dynamic_cast<ListItemClanArea*>(&item);
    // Clicks on quests that are not under way do nothing.
    if (!row || !row->ClanArea || !row->ClanArea->IsActive()) return;
    const ServerCampaign& campaign = *GameManager::Campaign();
    const int32_t id = row->ClanArea->AreaID;
    const auto area = campaign.GetArea(id);
    const auto tell = [](const char* text) { MessageBox::Instance->Show("Clan Quest", text, true); };
    // `GetArea` gives nothing for an area that the player has not unlocked, and this is checked
    // first, as finishing a battle would not help him there.
    if (!area)
        return tell(
            "You have not yet unlocked this Clan Quest.\nContinue your travels in Story Mode to unlock it "
            "and "
            "help your clan defeat it!");
    // A game number of 1 or more means that a story battle is running.
    if (campaign.CurrentGameID() >= 1)
        return tell(
            "You have an active Story battle and cannot enter the Clan Quest.\nFinish your current battle "
            "first.");
    // The answer comes later, when the row may already show another quest. The function therefore
    // keeps its own copies of the area and its number instead of reading them from the row.
    MessageBox::Instance->Show(
        "Clan Quest", "Your clan is working on defeating this area!\nWould you like to attack it?", true,
        [area, id] { GoToArea(area, id); }, {}, {.Back = MessageBox::BackType::Parchment});
}

void PanelClan::OnTimerEachSecond() {
    // A letter about the clan's decision on the player, such as his removal, waits until no box is open.
    if (const auto letter = GameManager::Instance->Messages.GetMessage("clan");
        letter && !GUIRoot::Instance->HasActiveModalScreens())
        ShowLetter(*letter);
    // The letter above is handled whichever page is open, while the rest concerns the clan's page
    // alone.
    if (!PanelClanMain->IsVisible()) return;
    if (!OwnClan()) return ClickBack();  // the player lost his clan while this page was opening
    // Calls the handler set in `OnAwake` for the rows, which redraws their timers without
    // rebuilding the list.
    ClanAreaList->RefreshItems();
    TimeResource& attacks = GameManager::Campaign()->TimePointsClan;
    // Read once, so that both labels agree: with 3 of 5 points the first shows "3/5" and the
    // second counts down to the next point, and with 5 of 5 it shows "Full".
    const int32_t points = attacks.Points();
    LabelAttacks->SetText(fmt::format("{}/{}", points, attacks.PointsMax));
    LabelAttacksTimer->SetText(
        points == attacks.PointsMax
            ? "Full"
            : "+1 in\n<#D2C7B8FF><size=-5>" +
                  Util::SecondsToString(attacks.Remaining(), 10, ":", Util::TimeStringUnit::None));
}
