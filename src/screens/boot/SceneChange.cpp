/*
 * Loads a scene in the background, fades once it is nearly ready, and activates it from the fade's
 * callback.
 */
#include "screens/boot/SceneChange.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "gui/elements/UIFader.h"

engine::Routine FadeToScene(std::string scene, engine::Ref<UIFader> fader) {
    const auto loading = engine::Scenes::LoadInBackground(scene);
    engine::LogInfo("LOAD LEVEL ASYNC: START");
    // Waits half a second at least, even for a scene that loads at once.
    do co_await engine::Seconds(0.5);
    while (loading->Progress() < 0.9F);
    engine::LogInfo("LOAD LEVEL ASYNC: AT 0.9");
    fader->Fade(1, 1, 0, 1, true, [loading] { loading->Activate(); });
    while (!loading->IsDone()) co_await engine::Seconds(0.5);
    engine::LogInfo("LOAD LEVEL ASYNC: DONE");
}
