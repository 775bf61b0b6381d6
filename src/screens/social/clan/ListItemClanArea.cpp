/*
 * Fills one row of the list of clan quests from its `ServerClanArea`. `DoSetDisplayObject` stores
 * the quest and draws the whole row, while `RefreshDynamicValues` redraws just the timer, so that
 * a running countdown does not touch the other labels. A long press hands the quest's number and
 * name to `Neighbours`, which shows the scores.
 */
#include "screens/social/clan/ListItemClanArea.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "screens/shared/Neighbours.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/clan/ServerClanArea.h"
#include "state/hub/GameManager.h"

#include <cmath>

AUTHORED(ListItemClanArea, ListItem, Title, TimerLabel, ProgressLabel, ProgressSlider, LongPress);

void ListItemClanArea::DoSetDisplayObject(const ListObject& object, int) {
    ClanArea = object.As<ServerClanArea>();
    RefreshDisplayObject();
}

void ListItemClanArea::RefreshDisplayObject() {
    if (!ClanArea) return;
    const int32_t life = ClanArea->Life, total = ClanArea->LifeTotal;
    Title->SetText(ClanArea->Name);
    ProgressSlider->SetRange(0, static_cast<float>(total));
    ProgressSlider->SetValue(static_cast<float>(life));
    // `Life` counts up to `LifeTotal`: 30 of 100 gives "30 / 100", and 100 of 100 gives "Won!".
    ProgressLabel->SetText(life < total ? fmt::format("{} / {}", life, total) : "<size=+30>Won!</size>");
    RefreshTimer();
}

void ListItemClanArea::RefreshTimer() {
    const Timer* timer = ClanArea ? ClanArea->DeadlineTimer.get() : nullptr;
    if (!timer) return;
    // A timer that has not started yet shows its full duration.
    const float left = timer->IsStarted() ? timer->Remaining() : timer->Duration;
    // An expired or endless timer leaves the label empty.
    TimerLabel->SetText(left > 0 && std::isfinite(left)
                            ? Util::SecondsToString(left, 10, ":", Util::TimeStringUnit::None)
                            : "");
}

void ListItemClanArea::LongPress() {
    const auto clan = Quillvane::GameManager::Campaign()->Clan;
    if (ClanArea && clan && clan->HasPermission("participation"))
        Neighbours::Instance().ShowClanScores(Neighbours::ClanEffort::Area, std::to_string(ClanArea->AreaID),
                                              ClanArea->Name);
}
