// Choosing another deck for the next battle of the area.
#include "battle/scene/LevelManager.h"
#include "engine/ui/Label.h"
#include "screens/battle/rewards/PanelGameSummary.h"
#include "screens/shared/DeckForArea.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/PanelLoadLevel.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/rules/ChallengeMode.h"

using Quillvane::GameManager;

void PanelGameSummary::OnStart() {
    // Connects the selector once at the start. ClickContinueDeckSwitch later only fills and shows
    // it, and a tap on a deck arrives in ClickDeck.
    SwitchDeckSelector->Init([this](DeckSelectItem& item) { ClickDeck(item); });
}

std::shared_ptr<ServerArea> PanelGameSummary::Area() const {
    const ServerCampaign* campaign = GameManager::Campaign();
    return _game && campaign ? campaign->GetArea(_game->AreaID) : nullptr;
}

bool PanelGameSummary::AllowSwitchDeck() const {
    const auto area = Area();
    // The campaign needs no test of its own, because Area returns null without one. A single valid
    // deck is not enough, as there would be nothing to switch to.
    return area && area->AllowDeckSelect && GameManager::Campaign()->ValidDecks().size() > 1;
}

void PanelGameSummary::ClickContinueDeckSwitch() {
    const auto area = Area();
    if (!area) return;
    DeckForArea::Offer(*SwitchDeckSelector, *SwitchDeckSelectorText, *area,
                       _game->ChallengeMode ? _game->ChallengeMode->ID : "");
    PanelDeckSelect->Show();
}

void PanelGameSummary::ClickDeck(const DeckSelectItem& item) {
    const auto area = Area();
    if (!area) return engine::LogInfo("INVALID AREA");
    // The next battle is loaded from the inner callback, after LeaveToNextLevel has taken over,
    // and not directly on the tap. The game ID is copied beforehand, so the callback does not need
    // this panel.
    DeckForArea::Take(item, *area, [this](int32_t deckID) {
        LevelManager::Instance->LeaveToNextLevel([game = GameID(), deckID] {
            PanelLoadLevel::Instance->ShowAndLoad_NewGameNextInArea(game, {}, deckID);
        });
    });
}
