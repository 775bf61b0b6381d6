/*
 * Shows how the game's content is checked and fetched, and leaves for the main scene when it is
 * ready. OnFrame asks the manager for its status and turns it into text; leaving hangs on the
 * event alone: OnStatusUpdated waits for READY and starts the fade. After a failure ClickRetry
 * sends the manager through RefreshBundles again.
 */
#include "screens/flow/boot/StartLoadScreen.h"

#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/config/ClientBaseConfig.h"
#include "gui/elements/UIFader.h"
#include "screens/flow/boot/SceneChange.h"

#include <cmath>

AUTHORED(StartLoadScreen, Component, LabelStatus, LabelCurrentStatus, LabelCurrentProgress, SliderProgress,
         Fader, LabelDebug, LabelServer, ButtonRetry, ClickRetry);

void StartLoadScreen::OnCreated() {
    LabelDebug->Host().SetActive(false);
    ButtonRetry->SetActive(false);
}

void StartLoadScreen::OnStarted() {
    const ClientBaseConfig* config = ClientBaseConfig::Instance.Get();
    const bool special = config && (config->IsServerOverride || config->Server != GameServer::Live);
    LabelServer->Host().SetActive(special);
    if (special) LabelServer->SetText("Server: " + engine::EnumName(config->Server));

    _assetManager = AssetBundleManager::Instance;
    // Subscribed before RefreshBundles, so a status change raised inside that call isn't missed.
    _assetManager->OnStatusChanged.Add(this, &StartLoadScreen::OnStatusUpdated);
    _assetManager->RefreshBundles();
}

void StartLoadScreen::OnDestroyed() {
    if (_assetManager) _assetManager->OnStatusChanged.Remove(this);
}

void StartLoadScreen::ClickRetry() {
    ButtonRetry->SetActive(false);
    _assetManager->RefreshBundles();
}

void StartLoadScreen::OnStatusUpdated() {
    if (_assetManager->Status() != AssetBundleManager::StatusOption::READY || _leaving) return;
    _assetManager->OnStatusChanged.Remove(this);
    // Together with the removed handler this keeps a further READY from starting a second fade.
    _leaving = true;
    StartRoutine(FadeToScene("maingame", Fader));
}

void StartLoadScreen::OnFrame() {
    if (!_assetManager) return;
    const AssetBundleManager& content = *_assetManager;
    switch (content.Status()) {
        case AssetBundleManager::StatusOption::UNINITIALIZED:
            break;
        case AssetBundleManager::StatusOption::LOAD_VERSIONS:
            ShowLines("Verifying game data...");
            break;
        case AssetBundleManager::StatusOption::LOAD_BUNDLES:
            if (content.LoadFilesTotalSize == 0) break;  // nothing to download
            // The count names the file in progress: with 4 of 10 done it reads "Resource 5/10",
            // and a progress of 0.456 becomes 46%.
            ShowLines("Downloading...",
                      "Resource " + std::to_string(content.LoadFilesDone + 1) + "/" +
                          std::to_string(content.LoadFilesTotal) + ": " + content.CurrentName,
                      std::to_string(std::lround(content.TotalProgress() * 100)) + "%",
                      content.TotalProgress());
            break;
        case AssetBundleManager::StatusOption::FAILED:
            ShowLines("<#CC0000>Failed to download game data.</color>\n\n" +
                      (content.ErrorCode.empty() ? "Please check your internet connection."
                                                 : content.ErrorCode + ": " + content.ErrorMessage));
            // Set in each frame of a failure, so the button stays hidden after ClickRetry only
            // once the status has changed.
            ButtonRetry->SetActive(true);
            break;
        case AssetBundleManager::StatusOption::READY:
            ShowLines("Starting game...");
            break;
    }
}

void StartLoadScreen::ShowLines(const std::string& status, const std::string& current,
                                const std::string& percent, float progress) {
    LabelStatus->SetText(status);
    LabelCurrentStatus->SetText(current);
    LabelCurrentProgress->SetText(percent);
    // A negative progress, the default, means no bar; 0 still shows an empty one. Callers that
    // pass just a status clear the other two texts.
    SliderProgress->Host().SetActive(progress >= 0);
    if (progress >= 0) SliderProgress->SetValue(progress);
}
