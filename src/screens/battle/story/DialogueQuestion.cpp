/*
 * Opens and closes a question and reports one answer at most. Open removes old answers, keeps the
 * callback and hides the parts in InItsPlace; OnHide brings them back.
 */
#include "screens/battle/story/DialogueQuestion.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Graphic.h"

#include <utility>

AUTHORED(DialogueQuestion, GUIElement, InItsPlace, ClickOption);

void DialogueQuestion::Open(Choice choiceCallback) {
    Clear();
    _choiceCallback = std::move(choiceCallback);
    Host().SetActive(true);
    ShowWhatIsInItsPlace(false);
}

void DialogueQuestion::OnHide() {
    Clear();
    ShowWhatIsInItsPlace(true);
}

void DialogueQuestion::ShowWhatIsInItsPlace(bool show) const {
    for (const auto& part : InItsPlace) {
        part->SetAlpha(show ? 1 : 0);
        part->SetTakesTouches(show);
    }
}

void DialogueQuestion::ClickOption(int32_t optionID) {
    // Taken out before Hide, since OnHide empties the member. It is called last, so that it can
    // open the next question without that being hidden again.
    const Choice chosen = std::exchange(_choiceCallback, nullptr);
    Hide();
    if (chosen) chosen(optionID);
}

void DialogueQuestion::Clear() {
    CancelCalls();
    _choiceCallback = nullptr;
    for (engine::Object* answer : Answers().Children()) engine::Destroy(*answer);
}
