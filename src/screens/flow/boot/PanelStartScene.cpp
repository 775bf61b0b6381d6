/*
 * Starts loading the main scene as soon as the screen starts, while a label shows moving dots.
 * OnStarted and ClickDownload both go through LoadLevel, which runs FadeToScene as a routine;
 * OnFrame animates the label beside it.
 */
#include "screens/flow/boot/PanelStartScene.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "gui/elements/UIFader.h"
#include "screens/flow/boot/SceneChange.h"

AUTHORED(PanelStartScene, Component, Fader, LabelLoading, PanelDownload, ButtonDownload, LabelDebug,
         ClickDownload, ClickShowDebug);

void PanelStartScene::OnStarted() {
    PanelDownload->SetActive(false);
    LabelLoading->Host().SetActive(false);
    LabelLoading->SetText("Loading");
    LabelDebug->Host().SetActive(false);
    LabelDebug->SetText("");
    LoadLevel();
}

void PanelStartScene::ClickDownload() {
    ButtonDownload->SetInteractable(false);
    LoadLevel();
}

void PanelStartScene::ClickShowDebug() { LabelDebug->Host().SetActive(true); }

void PanelStartScene::OnFrame() {
    constexpr float Step = 0.7F;
    constexpr int Dots = 3;
    _elipsisAnimTimer += engine::Clock::Delta();
    if (_elipsisAnimTimer < Step) return;
    _elipsisAnimTimer = 0;
    // Every 0.7 seconds the count goes to 1, 2, 3 and a dot is added; the next step would be 4, so
    // it returns to 0 and the text loses its dots.
    if (++_elipsisAnimCount > Dots) _elipsisAnimCount = 0;
    LabelLoading->SetText(_elipsisAnimCount == 0 ? "Loading" : LabelLoading->Text() + " .");
}

void PanelStartScene::LoadLevel() {
    PanelDownload->SetActive(false);
    LabelLoading->Host().SetActive(true);
    StartRoutine(FadeToScene("maingame", Fader));
}
