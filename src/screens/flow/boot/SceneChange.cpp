/*
 * Waits for a scene to load, gives its activation to the fade as a callback, and keeps handing
 * over sprites, one a frame, until the loading is done.
 */
#include "screens/flow/boot/SceneChange.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/render/Sprite.h"
#include "gui/elements/UIFader.h"

namespace {

void Leave(UIFader& fader, std::shared_ptr<engine::Scenes::Loading> loading) {
    fader.Fade(1, 1, 0, 1, true, [loading = std::move(loading)] { loading->Activate(); });
}

}  // namespace

engine::Routine FadeToScene(std::string scene, engine::Ref<UIFader> fader) {
    const auto loading = engine::Scenes::LoadInBackground(scene);
    engine::LogInfo("LOAD LEVEL ASYNC: START");
    // Waits before it looks at the progress, so even a scene that loads at once takes half a
    // second here.
    do co_await engine::Seconds(0.5);
    while (loading->Progress() < 0.9F);
    engine::LogInfo("LOAD LEVEL ASYNC: AT 0.9");
    Leave(*fader, loading);
    while (!loading->IsDone()) {
        // Uploads the scene's pictures while the screen fades: else its first frames would wait for them.
        engine::Sprite::HandOverOne();
        co_await engine::NextFrame();
    }
    engine::LogInfo("LOAD LEVEL ASYNC: DONE");
}
