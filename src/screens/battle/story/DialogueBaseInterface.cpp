#include "screens/battle/story/DialogueBaseInterface.h"

#include "engine/authored/Registry.h"
#include "gui/elements/UIFader.h"

#include <utility>

AUTHORED(DialogueBaseInterface, GUIElement, ChoiceTemplate, ChoiceContainer, ClickOption);

void DialogueBaseInterface::Open(Choice choiceCallback) {
    Clear();
    _choiceCallback = std::move(choiceCallback);
    Host().SetActive(true);
    ChoiceContainer->SetOpacity(0);
}

void DialogueBaseInterface::CreateOptions(const engine::Json& options, int32_t forcedOption,
                                          int32_t skipOption) {
    for (const engine::Json& option : options.Elements()) {
        const int32_t id = option["id"].Int();
        if (id == skipOption) continue;
        engine::Object& button = engine::Copy(ChoiceTemplate->Host(), &ChoiceContainer->Host());
        button.SetActive(false);
        button.Get<DialogueChoice>()->Init(
            {.ID = id,
             .Text = option["t"].TextOr(""),
             .Seen = option.Has("s"),
             .Closed = option.Has("d") && !(option.Has("ci") && ReEvaluateOption(option["ci"])),
             .StruckOut = forcedOption >= 0 && forcedOption != id},
            [this](int32_t chosen) { ClickOption(chosen); });
    }
    CallLater(0.1, &DialogueBaseInterface::FinalCreateOptions);
}

void DialogueBaseInterface::FinalCreateOptions() {
    for (engine::Object* button : ChoiceContainer->Host().Children()) button->SetActive(true);
    ChoiceContainer->Fade(0, 0.25F, 0, 1, true);
}

void DialogueBaseInterface::ClickOption(int32_t optionID) {
    const Choice chosen = std::exchange(_choiceCallback, nullptr);
    Hide();
    if (chosen) chosen(optionID);
}

void DialogueBaseInterface::OnDisabled() {
    if (!IsAlive()) return;
    Host().SetActive(false);
    Clear();
}

void DialogueBaseInterface::Clear() {
    CancelCalls();
    _choiceCallback = nullptr;
    for (engine::Object* button : ChoiceContainer->Host().Children()) engine::Destroy(*button);
}
