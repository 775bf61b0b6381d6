/*
 * Runs a callback at once if there is no content manager or its content is ready, and otherwise at
 * the next change to ready or failed.
 */
#include "screens/flow/gallery/GalleryContent.h"

#include "content/AssetBundleManager.h"
#include "gui/screens/GUIScreen.h"

#include <utility>

void WhenContentIsLoaded(GUIScreen& screen, std::function<void()> goOn) {
    AssetBundleManager* content = AssetBundleManager::Instance.Get();
    using enum AssetBundleManager::StatusOption;
    if (!content || content->Status() == READY) return goOn();
    content->OnStatusChanged.Add(&screen, [screen = &screen, content, goOn = std::move(goOn)] {
        if (content->Status() != READY && content->Status() != FAILED) return;
        content->OnStatusChanged.Remove(screen);
        goOn();
    });
    // Comes after the handler is added, so no change is missed. An earlier failure is tried again.
    if (content->Status() == UNINITIALIZED || content->Status() == FAILED) content->RefreshBundles();
}
