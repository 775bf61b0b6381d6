/*
 * Shows the quests of the day, a main one and a row for each objective. Show registers the box as
 * a modal screen, fills it and listens for updates, which fill the rows again while the box is
 * open.
 */
#include "screens/campaign/ModalDailyQuest.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "gui/screens/GUIRoot.h"
#include "screens/campaign/ListItemQuest.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"

AUTHORED(ModalDailyQuest, GUIElement, Title, QuestMain, QuestObjectives, Show);

engine::Ref<ModalDailyQuest> ModalDailyQuest::Instance;
using Quillvane::GameManager;

void ModalDailyQuest::DoAwake() {
    if (engine::BecomeInstance(*this)) Host().SetActive(false);
}

void ModalDailyQuest::Show() {
    ServerQuests* quests = GameManager::Quests();
    if (!quests) return;
    GUIRoot::Instance->RegisterModalScreen(*this);
    Host().SetActive(true);
    Title->SetText(quests->DailyRenewed ? "New Daily Quests!" : "Daily Quests");
    ShowQuests();
    if (!quests->QuestsDaily.empty()) quests->MarkAsViewed();
    // A claim counts in the summary, and a new day brings new quests.
    quests->QuestsUpdated.Remove(this);
    // The listener stays after the box has closed, hence the test inside. The Remove before it
    // keeps further visits from adding another.
    quests->QuestsUpdated.Add(this, [this] {
        if (Host().IsActive()) ShowQuests();
    });
}

void ModalDailyQuest::ShowQuests() {
    const auto& dailies = GameManager::Quests()->QuestsDaily;
    const auto show = [&](ListItemQuest& row, size_t id) {
        // The quests are keyed by number as text: "0" is the main one, "1" belongs to the first
        // objective. A missing quest hides its row.
        const auto quest = dailies.Get(std::to_string(id));
        row.Host().SetActive(quest != nullptr);
        if (quest) row.SetDisplayObject(ListObject(quest), 0, 0);
    };
    show(*QuestMain, 0);
    for (size_t i = 0; i < QuestObjectives.size(); ++i) show(*QuestObjectives[i], i + 1);
}
