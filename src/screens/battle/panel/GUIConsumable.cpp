/*
 * Shows a potion button with its remaining number, and passes a use on to `PanelInGame` with its
 * group.
 */
#include "screens/battle/panel/GUIConsumable.h"

#include "battle/scene/choice/BoardChoice.h"
#include "cards/hand/GUICardListDisplay.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "screens/battle/panel/PanelInGame.h"

AUTHORED(GUIConsumable, GUIElement, ConsumableGroup, Number, Button, Click);

void GUIConsumable::ShowNumber(int32_t number, const std::string& whyNot) {
    Number->SetText(std::to_string(number));
    // The reason doubles as the switch: an empty text enables the button, any other disables it
    // and is kept for `OnPointerClick` to tell.
    Button->SetInteractable(whyNot.empty());
    _whyNot = whyNot;
}

void GUIConsumable::OnPointerClick(const engine::PointerEvent&) { BoardChoice::TellWhyNot(_whyNot); }

size_t GUIConsumable::Meaning(glm::vec2) const {
    return PanelInGame::Instance->DisplayCard->MeaningOfNextTap();
}

void GUIConsumable::Click() { PanelInGame::Instance->ClickConsumable(ConsumableGroup); }
