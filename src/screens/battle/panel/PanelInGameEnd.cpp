#include "engine/ui/Label.h"
#include "screens/battle/panel/PanelInGame.h"

#include <utility>

// What shows after the last turn: the loading of the loot, and the buttons to the next battle.

void PanelInGame::ShowLoadRewards(const std::string& text) {
    LoadMessageRewardsPanel->SetActive(true);
    LoadMessageRewardsLabel->SetText(text);
    LoadMessageRewardsBusy->SetActive(true);
    LoadMessageRewardsRetryButton->SetActive(false);
}

void PanelInGame::ShowLoadRewardsRetry(const std::string& text, Callback retry) {
    ShowLoadRewards(text);
    LoadMessageRewardsBusy->SetActive(false);
    LoadMessageRewardsRetryButton->SetActive(true);
    _loadMessageRetryCallback = std::move(retry);
}

void PanelInGame::HideLoadRewards() { LoadMessageRewardsPanel->SetActive(false); }

void PanelInGame::ClickLoadRewardsMessageRetry() {
    const Callback retry = std::exchange(_loadMessageRetryCallback, nullptr);
    if (retry) retry();
}

void PanelInGame::ShowContinuePanel(Callback goOn, Callback modifyDeck) {
    _callbackContinueContinue = std::move(goOn);
    _callbackContinueModify = std::move(modifyDeck);
    ModalPanelContinueButtons->SetActive(true);
}

void PanelInGame::ClickContinuePanelContinue() {
    LeaveContinuePanel(&PanelInGame::_callbackContinueContinue);
}

void PanelInGame::ClickContinuePanelModify() { LeaveContinuePanel(&PanelInGame::_callbackContinueModify); }

void PanelInGame::LeaveContinuePanel(Callback PanelInGame::*answer) {
    ModalPanelContinueButtons->SetActive(false);
    const Callback chosen = std::exchange(this->*answer, nullptr);
    if (!chosen) return;
    _callbackContinueContinue = _callbackContinueModify = nullptr;
    chosen();
}
