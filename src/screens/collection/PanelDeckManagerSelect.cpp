/*
 * Lists the campaign's decks and opens the clicked one in PanelDeckManager. OnStart ties clicks in
 * the selector to ClickDeckItem, and OnShow redraws the list from the campaign's current state.
 * Edits go to the server from OnClickBack, so a changed deck waits until the player goes back.
 */
#include "screens/collection/PanelDeckManagerSelect.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "screens/collection/PanelDeckManager.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/hub/GameManager.h"

#include <algorithm>

AUTHORED(PanelDeckManagerSelect, GUIScreen, DeckSelector, ButtonClearStars, ClickClearStars);

engine::Ref<PanelDeckManagerSelect> PanelDeckManagerSelect::Instance;

using Quillvane::GameManager;

void PanelDeckManagerSelect::OnAwake() { engine::BecomeInstance(*this); }

void PanelDeckManagerSelect::OnStart() {
    DeckSelector->Init([this](DeckSelectItem& item) { ClickDeckItem(item); });
}

void PanelDeckManagerSelect::OnShow(bool) {
    PanelDeckManager::Instance->SetListTitle("Party");
    UpdateDecks();
    ButtonClearStars->SetActive(std::ranges::any_of(GameManager::Campaign()->Decks, [](const auto& entry) {
        return entry.second->NewCards || entry.second->NewEquipment;
    }));
}

void PanelDeckManagerSelect::UpdateDecks() { DeckSelector->UpdateDecks(); }

void PanelDeckManagerSelect::ClickDeckItem(DeckSelectItem& item) {
    const ServerCampaign& campaign = *GameManager::Campaign();
    // Looked up by ID at the moment of the click, so an item without a deck finds null and only
    // logs. A deck that is still being saved isn't opened either.
    const auto deck = campaign.Decks.Get(item.DeckID);
    if (!deck)
        engine::LogInfo(campaign.IsPremium ? "DECK NOT EXIST: EXTRA PAGE" : "DECK NOT EXIST: PREMIUM");
    else if (deck->Saving)
        engine::LogInfo("SAVING DECK");
    else
        PanelDeckManager::Instance->ShowDeck(item);
}

void PanelDeckManagerSelect::ClickClearStars() {
    GameManager::Campaign()->MarkDeckAsViewed(-1);
    UpdateDecks();
    ButtonClearStars->SetActive(false);
}

// A deck whose save is still running is skipped, so no second save starts over it. Decks without
// changes cost no request.
void PanelDeckManagerSelect::OnClickBack() {
    for (const auto& [id, deck] : GameManager::Campaign()->Decks)
        if (!deck->Saving && deck->GetDisplayVersion().Changed) deck->SaveToServer();
}
