/*
 * Loads the main scene in the background while a label counts dots, then fades and activates it.
 * OnStarted begins the load by itself, and ClickDownload begins it anew. LoadLevel polls the
 * progress, and the scene is activated only in the callback that FadeToLevel hands to the fader.
 */
#include "screens/boot/PanelStartScene.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "gui/elements/UIFader.h"

AUTHORED(PanelStartScene, Component, Fader, LabelLoading, PanelDownload, ButtonDownload, LabelDebug,
         ClickDownload, ClickShowDebug);

void PanelStartScene::OnStarted() {
    PanelDownload->SetActive(false);
    LabelLoading->Host().SetActive(false);
    LabelLoading->SetText("Loading");
    LabelDebug->Host().SetActive(false);
    LabelDebug->SetText("");
    StartRoutine(LoadLevel("maingame"));
}

void PanelStartScene::ClickDownload() {
    ButtonDownload->SetInteractable(false);
    StartRoutine(LoadLevel("maingame"));
}

void PanelStartScene::ClickShowDebug() { LabelDebug->Host().SetActive(true); }

void PanelStartScene::OnFrame() {
    constexpr float Step = 0.7F;
    constexpr int Dots = 3;
    _elipsisAnimTimer += engine::Clock::Delta();
    if (_elipsisAnimTimer < Step) return;
    _elipsisAnimTimer = 0;
    if (++_elipsisAnimCount > Dots) _elipsisAnimCount = 0;
    // Adds to the label's own text, so the dots grow from one to three; the fourth step wraps the
    // count to 0 and restores the bare word.
    LabelLoading->SetText(_elipsisAnimCount == 0 ? "Loading" : LabelLoading->Text() + " .");
}

engine::Routine PanelStartScene::LoadLevel(std::string scene) {
    PanelDownload->SetActive(false);
    LabelLoading->Host().SetActive(true);
    _loader = engine::Scenes::LoadInBackground(scene);
    while (!_loader->IsDone()) {
        co_await engine::Seconds(0.5);
        // Polling goes on until the scene is done, and _fading keeps it from starting the fade
        // again.
        if (_fading || _loader->Progress() < 0.9F) continue;
        FadeToLevel();
    }
}

void PanelStartScene::FadeToLevel() {
    _fading = true;
    Fader->Fade(1, 1, 0, 1, true, [loader = _loader] { loader->Activate(); });
}
