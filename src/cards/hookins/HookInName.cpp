/*
 * Writes the card's name on the panel, and hides the panel if there is no card, no positive id or
 * no name.
 */
#include "cards/hookins/HookInName.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "state/cards/ServerCard.h"

AUTHORED(HookInName, HookIn, LabelName);

void HookInName::Refresh() {
    const ServerCard* card = _card ? _card->Card.get() : nullptr;
    const bool hasName =
        card && card->CardID > 0 && !card->Name.empty();  // an empty place and money have none
    Host().SetActive(hasName);
    if (hasName) LabelName->SetText(card->Name);
}
