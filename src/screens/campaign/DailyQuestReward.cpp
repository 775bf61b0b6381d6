/*
 * Colours one day of a streak: at dailystreak 3, days 0 to 2 get ColorDone, day 3 gets ColorActive
 * and the glow, and later days get ColorInactive.
 */
#include "screens/campaign/DailyQuestReward.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

AUTHORED(DailyQuestReward, Component, Button, Title, RewardCount, Glow, ColorDone, ColorActive,
         ColorInactive);

void DailyQuestReward::RefreshColor(int index, int dailystreak) {
    Glow->Host().SetActive(index == dailystreak);
    engine::ColorBlock colors = Button->Colors();
    colors.Disabled = index < dailystreak ? ColorDone : index == dailystreak ? ColorActive : ColorInactive;
    Button->SetColors(colors);
}
