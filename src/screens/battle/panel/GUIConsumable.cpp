#include "screens/battle/panel/GUIConsumable.h"

#include "cards/hand/GUICardListDisplay.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "screens/battle/panel/PanelInGame.h"

AUTHORED(GUIConsumable, GUIElement, ConsumableGroup, Number, Button, Click);

void GUIConsumable::ShowNumber(int32_t number, bool usable) {
    Number->SetText(std::to_string(number));
    Button->SetInteractable(usable);
}

size_t GUIConsumable::Meaning(glm::vec2) const {
    return PanelInGame::Instance->DisplayCard->MeaningOfNextTap();
}

void GUIConsumable::Click() { PanelInGame::Instance->ClickConsumable(ConsumableGroup); }
