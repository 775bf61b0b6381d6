/*
 * Keeps the given record and writes its name and the campaign's count of it into the labels.
 * Without a campaign the count is 0; a null card leaves the old texts standing.
 */
#include "cards/widget/GUICardSimple.h"

#include "engine/authored/Registry.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

AUTHORED(GUICardSimple, GUIElement, Title, Number);

void GUICardSimple::SetCard(std::shared_ptr<ServerCard> card) {
    Card = std::move(card);
    if (!Card) return;
    Title->SetText(Card->Name);
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    Number->SetText(std::to_string(campaign ? campaign->GetCardCount(Card->CardID) : 0));
}
