#include "screens/battle/story/DialogueQuestion.h"

#include "engine/authored/Registry.h"

#include <utility>

AUTHORED(DialogueQuestion, GUIElement, ClickOption);

void DialogueQuestion::Open(Choice choiceCallback) {
    Clear();
    _choiceCallback = std::move(choiceCallback);
    Host().SetActive(true);
}

void DialogueQuestion::ClickOption(int32_t optionID) {
    const Choice chosen = std::exchange(_choiceCallback, nullptr);
    Hide();
    if (chosen) chosen(optionID);
}

void DialogueQuestion::Clear() {
    CancelCalls();
    _choiceCallback = nullptr;
    for (engine::Object* answer : Answers().Children()) engine::Destroy(*answer);
}
