/*
 * Fills one answer button from its Option and reports OptionID when clicked. Struck out and closed
 * answers can't be pressed.
 */
#include "screens/battle/story/DialogueChoice.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

#include <utility>

AUTHORED(DialogueChoice, Component, Text, Button, DisableColor, RedLine, Click);

void DialogueChoice::Init(const Option& option, Callback clickCallback) {
    OptionID = option.ID;
    _clickCallback = std::move(clickCallback);
    Text->SetText(option.Text);
    if (RedLine) RedLine->SetActive(option.StruckOut);
    Button->SetInteractable(!option.StruckOut && !option.Closed);
    // A struck out answer keeps its text colour, even if it is also closed or seen. Below, closed
    // goes before seen.
    if (option.StruckOut) return;
    if (option.Closed)
        Text->SetColor(DisableColor);
    else if (option.Seen)
        Text->SetColor({0.5F, 0.5F, 0.5F, 1});
}

void DialogueChoice::Click() {
    // Calls a copy, as the call destroys this button.
    if (const Callback clicked = _clickCallback) clicked(OptionID);
}
