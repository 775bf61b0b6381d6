#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <vector>

class ListItemQuest;
namespace engine {
class Label;
}

// The daily quests in a box. Their rewards can be claimed here, too.
class ModalDailyQuest : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<ModalDailyQuest> Instance;

    // ---- set in the layout ----
    engine::Ref<engine::Label> Title{};
    engine::Ref<ListItemQuest> QuestMain{};  // the summary, which counts the others
    std::vector<engine::Ref<ListItemQuest>> QuestObjectives{};

    void Show();

    void OnSubmit() override {}
    void OnBack() override {}  // only the box's own buttons close it
    bool HearsBack() const override { return false; }
    void DoAwake() override;

  private:
    void ShowQuests();
};
