/*
 * Sets the widget's alpha in each late frame to one minus the fader's opacity, so 0.3 there gives
 * 0.7 here.
 */
#include "gui/screens/FadesWithScene.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Graphic.h"
#include "gui/screens/GUIRoot.h"

AUTHORED(FadesWithScene, Component);

void FadesWithScene::OnCreated() { _group = Host().Get<engine::CanvasGroup>(); }

void FadesWithScene::OnLateFrame() {
    const GUIRoot* root = GUIRoot::Instance.Get();
    if (_group && root && root->SceneFader) _group->SetAlpha(1 - root->SceneFader->Opacity());
}
