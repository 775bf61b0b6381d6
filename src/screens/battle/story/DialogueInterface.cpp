/*
 * Shows a spoken question above its list of answers. Show empties the heading, so SetHeading has
 * to be called after it.
 */
#include "screens/battle/story/DialogueInterface.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"

#include <utility>

AUTHORED(DialogueInterface, DialogueBaseInterface, LastTextLabel, HeadingLabel);

engine::Ref<DialogueInterface> DialogueInterface::Instance;

void DialogueInterface::DoAwake() {
    if (engine::BecomeInstance(*this)) Hide();
}

void DialogueInterface::Show(const std::string& lastText, const engine::Json& options, int32_t forcedOption,
                             Choice choiceCallback) {
    Open(std::move(choiceCallback));
    // Hides the frame too; an empty text would otherwise appear as a bare pair of quotes.
    LastTextLabel->Host().Parent()->SetActive(!lastText.empty());
    LastTextLabel->SetText("\"" + lastText + "\"");
    SetHeading({});
    // No answer is left out here, unless its id is -1000.
    CreateOptions(options, forcedOption, -1000);
}

void DialogueInterface::SetHeading(const std::string& heading) const {
    HeadingLabel->Host().Parent()->SetActive(!heading.empty());
    HeadingLabel->SetText(heading);
}
