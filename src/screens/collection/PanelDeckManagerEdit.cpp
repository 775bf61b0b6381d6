#include "screens/collection/PanelDeckManagerEdit.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "state/battles/ServerGame.h"
#include "state/campaign/ServerCampaign.h"
#include "state/decks/ServerDeck.h"
#include "state/hub/GameManager.h"

AUTHORED(PanelDeckManagerEdit, GUIScreen, SceneManagerAfterLevel, ScreenTitle, PanelContinueToGame);

engine::Ref<PanelDeckManagerEdit> PanelDeckManagerEdit::Instance;

using Quillvane::GameManager;

void PanelDeckManagerEdit::OnAwake() { engine::BecomeInstance(*this); }

void PanelDeckManagerEdit::SetDeckID(int32_t deckID) {
    CurrentDeck = GameManager::Campaign()->Decks.Get(deckID)->StartDraftVersion();
}

void PanelDeckManagerEdit::Show() {
    OverrideSceneManager = nullptr;
    ContinueFromGame = nullptr;
    CurrentDeck->FilterHeroIDs.reset();
    GUIScreen::Show();
}

void PanelDeckManagerEdit::Show(std::shared_ptr<ServerGame> continueFromGame,
                                std::optional<std::vector<int32_t>> heroIDs) {
    OverrideSceneManager = SceneManagerAfterLevel;
    ContinueFromGame = std::move(continueFromGame);
    CurrentDeck->FilterHeroIDs = std::move(heroIDs);
    GUIScreen::Show();
}

void PanelDeckManagerEdit::SaveDeck() {
    if (!CurrentDeck) return;
    if (const auto deck = GameManager::Campaign()->Decks.Get(CurrentDeck->DeckID)) deck->SaveToServer();
}

void PanelDeckManagerEdit::OnClickBack() {
    if (!ContinueFromGame) SaveDeck();
    if (CurrentDeck) GameManager::Campaign()->MarkDeckAsViewed(CurrentDeck->DeckID);
}

// ---- the lower half ----

void PanelDeckManagerEdit::ShowMainSelection_Gear() {}
void PanelDeckManagerEdit::ShowMainSelection_Heroes(int slotID) { SelectHeroSlot = slotID; }
void PanelDeckManagerEdit::ClickHeroInfo(int) {}
void PanelDeckManagerEdit::ClickHeroListSlot(const std::shared_ptr<ServerHero>&) {}
void PanelDeckManagerEdit::RefreshStarsAndTutorials() { OnStarsRefreshed.Raise(); }
