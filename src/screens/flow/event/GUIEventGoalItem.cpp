/*
 * Fills a container with copies of a template row, one for each goal of an event, and lets each
 * copy set its own labels, bar and checkmark from its goal. Fill rebuilds the whole list on each
 * call, so changes made to a row do not outlast it.
 */
#include "screens/flow/event/GUIEventGoalItem.h"

#include "engine/authored/Registry.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "state/quests/ServerQuest.h"
#include "state/quests/ServerQuestEvent.h"

AUTHORED(GUIEventGoalItem, Component, Text, Progress, Points, Slider, Checkmark);

namespace {

constexpr size_t LongText = 16;    // letters: the first line of a text this long or longer is indented
constexpr size_t LineOfTile = 22;  // letters: the menu's tile has room for so many on a line

}  // namespace

// Without a goal, only the checkmark is hidden; the labels keep their former texts.
void GUIEventGoalItem::Init(std::shared_ptr<ServerQuest> goal) {
    _goal = std::move(goal);
    Checkmark->SetActive(false);
    if (!_goal) return;
    // The two limits work separately: 18 letters are indented but stay on one line, 23 are
    // indented and wrapped.
    const size_t length = engine::TextLength(_goal->Text);
    Text->SetText((length >= LongText ? "<line-indent=5%>" : "") + _goal->Text);
    Text->SetWrap(length > LineOfTile);
    Points->SetText("<sprite name=\"trophy\" color=#FFD636FF>+" + _goal->RewardValue);
    // A negative target marks a goal that is rewarded each time, so it has no bar. A target of 0
    // gives an empty bar instead of a division by zero, and 3 of 12 fills a quarter.
    const int32_t target = _goal->ProgressTarget;
    Slider->Host().SetActive(target >= 0);
    if (target < 0) {
        Progress->SetText("each");
    } else {
        Slider->SetFillAmount(target == 0 ? 0
                                          : static_cast<float>(_goal->Progress) / static_cast<float>(target));
        Progress->SetText(Util::ToGUI(_goal->Progress) + " / " + Util::ToGUI(target));
    }
    Checkmark->SetActive(_goal->HasPersonalCompleted());
}

void GUIEventGoalItem::Fill(engine::Object& container, const GUIEventGoalItem& rowTemplate,
                            const ServerQuestEvent& event) {
    // The list of children is taken before any row is destroyed. The main goals then come before
    // the extra ones.
    const auto old = container.Children();
    for (engine::Object* row : old) engine::Destroy(*row);
    for (const auto* goals : {&event.MainQuests, &event.ExtraQuests})
        for (const auto& [id, goal] : *goals) {
            engine::Object& row = engine::Copy(rowTemplate.Host(), &container);
            // Resets the copy's scale and rotation, so that it follows the container's alone.
            row.Transform().SetLocalScale(1);
            row.Transform().SetLocalAngles({0, 0, 0});
            row.Get<GUIEventGoalItem>()->Init(goal);
        }
}
