/*
 * Builds a button for each answer from a template and reveals them all together. CreateOptions
 * makes the panel transparent and adds the buttons inactive; 0.1 seconds later FinalCreateOptions
 * activates them and fades the container in. A click ends in ClickOption of the base class.
 */
#include "screens/battle/story/DialogueBaseInterface.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Graphic.h"
#include "gui/elements/UIFader.h"

AUTHORED(DialogueBaseInterface, DialogueQuestion, ChoiceTemplate, ChoiceContainer, Whole);

engine::Object& DialogueBaseInterface::Answers() const { return ChoiceContainer->Host(); }

void DialogueBaseInterface::CreateOptions(const engine::Json& options, int32_t forcedOption,
                                          int32_t skipOption) {
    ChoiceContainer->SetOpacity(0);
    Whole->SetAlpha(0);
    for (const engine::Json& option : options.Elements()) {
        const int32_t id = option["id"].Int();
        if (id == skipOption) continue;
        engine::Object& button = engine::Copy(ChoiceTemplate->Host(), &Answers());
        button.SetActive(false);
        // An option with "d" is closed unless it also has "ci" and those conditions hold now. With
        // a forcedOption of 2, answers 1 and 3 are struck out.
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
    for (engine::Object* button : Answers().Children()) button->SetActive(true);
    Whole->SetAlpha(1);
    ChoiceContainer->Fade(0, 0.25F, 0, 1, true);
}
