#include "battle/scene/LevelManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "gui/screens/PressCatcher.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/battle/story/SpeechBubbleManager.h"
#include "screens/battle/story/TextBoxAnchor.h"

#include <utility>

// ---- the wait for a tap -----------------------------------------------------------------------------------

int32_t PanelInGame::ModalEnable(Callback tapped, float seconds) {
    // A wait without a time limit may come after the last turn: hides the warning about too many cards.
    if (tapped && seconds <= 0) ShowHandLimit(false);
    return _tapWait.Begin(std::move(tapped), seconds);
}

void PanelInGame::ModalDisable(int32_t wait) {
    if (!_tapWait.End(wait)) return;
    // Other actions may still play, as after the player has discarded cards: then taps go on doing nothing.
    const bool goesOn = LevelManager::Instance && LevelManager::Instance->PerformingActions();
    if (goesOn) _tapWait.Begin({}, 0);
    RefreshEndTurnButton(!goesOn);
}

// Whether the player sees speech or a text box: the hero info would cover them.
bool PanelInGame::IsTold() const {
    return !PanelHeroInfo->IsVisible() && (SpeechBubbleManager::Instance->IsSpeaking() ||
                                           TextBoxAnchor::Instance->Host().GetBelow<TextBox>() != nullptr);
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
