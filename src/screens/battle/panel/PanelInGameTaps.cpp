#include "battle/scene/LevelManager.h"
#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "gui/screens/PressCatcher.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/battle/story/SpeechBubbleManager.h"
#include "screens/battle/story/TextBoxAnchor.h"

#include <utility>

// ModalEnable makes ModalScreen catch all taps. The first tap, or the end of the time limit, calls the
// callback once. ModalScreen stays active until ModalDisable, as most callbacks begin the next wait.

int32_t PanelInGame::ModalEnable(Callback tapped, float seconds) {
    _modalClickHandler = std::move(tapped);
    _modalTimer = seconds;
    _modalEnabled = true;
    ModalScreen->SetActive(true);
    // A wait without a time limit may come after the last turn: hides the warning about too many cards.
    if (_modalClickHandler && seconds <= 0) ShowHandLimit(false);
    EndReminder();
    return ++_modalWait;
}

void PanelInGame::ModalDisable(int32_t wait) {
    if (wait != 0 && wait != _modalWait) return;
    _modalClickHandler = nullptr;
    _modalTimer = 0;
    _modalEnabled = false;
    EndReminder();
    ModalScreen->SetActive(false);
    RefreshEndTurnButton(true);
}

// Notes a press on one of the player's heroes while actions still play: he is selected when they are over.
// Presses during speech, or on something that covers the board, don't count.
void PanelInGame::ModalPress() {
    const SpeechBubbleManager* speech = SpeechBubbleManager::Instance.Get();
    const bool isTalking = speech && speech->Host().GetBelow<SpeechBubble>();
    const engine::Object* behind = engine::Canvas::HitAny(engine::Input::Pointer(), ModalScreen.Get());
    const bool seesBoard = IsActive() && behind && behind->Get<PressCatcher>();
    if (LevelManager::Instance && !isTalking && seesBoard) LevelManager::Instance->Choice.NoteTap();
}

void PanelInGame::ModalClick() { EndWait(); }

void PanelInGame::EndWait() {
    const Callback tapped = std::exchange(_modalClickHandler, nullptr);
    EndReminder();
    if (tapped) tapped();
}

void PanelInGame::CountModal() {
    if (!_modalEnabled) return;
    if (_modalTimer <= 0) return RemindOfTap();
    _modalTimer -= engine::Clock::UnscaledDelta();
    if (_modalTimer <= 0) EndWait();
}

// Shows "Click to continue" after 2.5 seconds, as the player may not know that a talk waits for his tap.
void PanelInGame::RemindOfTap() {
    constexpr float Patience = 2.5F;  // real seconds
    const bool isTold = SpeechBubbleManager::Instance->IsSpeaking() ||
                        TextBoxAnchor::Instance->Host().GetBelow<TextBox>() != nullptr;
    if (!_modalClickHandler || _remindsOfTap || PanelHeroInfo->IsVisible() || !isTold) return;
    _waitedForTap += engine::Clock::UnscaledDelta();
    if (_waitedForTap < Patience || LabelClickToContinue->Host().Parent()->IsActive()) return;
    _remindsOfTap = true;
    ShowClickToContinue(true, {});
}

void PanelInGame::EndReminder() {
    _waitedForTap = 0;
    if (std::exchange(_remindsOfTap, false)) ShowClickToContinue(false, {});
}

void PanelInGame::ShowClickToContinue(bool show, const std::string& text) {
    LabelClickToContinue->Host().Parent()->SetActive(show);
    LabelClickToContinue->SetText("Click " + (text.empty() ? "to continue" : text));
}

// ---- taps on the board ------------------------------------------------------------------------------------

size_t PanelInGame::MeaningOfClick(glm::vec2 at) const {
    return LevelManager::Instance ? LevelManager::Instance->Choice.MeaningOfNextTap(at) : 0;
}

bool PanelInGame::ClickOnlyLeadsOn() const {
    return LevelManager::Instance && LevelManager::Instance->Choice.ConfirmsCostlyWalk();
}

void PanelInGame::DoClick() {
    if (LevelManager::Instance) LevelManager::Instance->Choice.ClickDown();
}

bool PanelInGame::DoLongClick() {
    return LevelManager::Instance && LevelManager::Instance->Choice.ClickDownLong();
}

void PanelInGame::DoHoldDown() {
    if (LevelManager::Instance) LevelManager::Instance->View.DoHoldDown();
}

void PanelInGame::StopHoldDown() {
    if (LevelManager::Instance) LevelManager::Instance->View.StopHoldDown();
}

void PanelInGame::ClickBackKey() {
    if (!LevelManager::Instance || !LevelManager::Instance->Choice.TakeCardsBack()) ClickBack();
}
