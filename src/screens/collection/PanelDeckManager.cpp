/*
 * Moves between the list of decks and the editor, and keeps the shared title in step. ShowDeck
 * gives the editor its deck before showing it, because the editor reads that deck as it opens;
 * ShowDeckSelect saves the deck before the list returns. The name can be tapped only while a deck
 * is open.
 */
#include "screens/collection/PanelDeckManager.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/collection/PanelDeckManagerSelect.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"

AUTHORED(PanelDeckManager, GUIScreen, TitleLabel, DeckNameButton, ShowDeckSelect);

engine::Ref<PanelDeckManager> PanelDeckManager::Instance;

void PanelDeckManager::OnAwake() { engine::BecomeInstance(*this); }

void PanelDeckManager::OnShow(bool) { SetListTitle("Party"); }

void PanelDeckManager::SetListTitle(const std::string& title) {
    SetTitle(title);
    DeckNameButton->SetInteractable(false);
}

void PanelDeckManager::ShowDeckSelect() {
    SetListTitle("Decks");
    PanelDeckManagerEdit::Instance->SaveDeck();
    PanelDeckManagerSelect::Instance->Show();
}

void PanelDeckManager::ShowDeck(DeckSelectItem& item) {
    if (!item.Locked) {
        DeckNameButton->SetInteractable(true);
        PanelDeckManagerEdit::Instance->SetDeckID(item.DeckID);
        PanelDeckManagerEdit::Instance->Show();
        return;
    }
    engine::LogInfo("CLICKED LOCKED DECK");
    // A player who already has premium gets no offer, so a tap on a locked deck does nothing more
    // for him.
    if (Quillvane::GameManager::Campaign()->IsPremium) return;
    constexpr int32_t NoBattle = -1;
    // The plain message stands in when ShowPremium reports false. After a purchase, BuyPremium has
    // the list read its decks again.
    if (!Offers::Instance().ShowPremium(NoBattle, [this] { BuyPremium(); }))
        MessageBox::Instance->Show("Premium account", "You need a premium account for this party.", true);
}

void PanelDeckManager::BuyPremium() {
    engine::LogInfo("PREMIUM BOUGHT - RELOAD DECKS");
    PanelDeckManagerSelect::Instance->UpdateDecks();
}
