#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <string>

class AssetBundleManager;
class UIFader;
namespace engine {
class Label;
class Slider;
}  // namespace engine

// The first thing a player sees: checks and fetches the game's content, then goes over to the main scene.
class StartLoadScreen : public engine::Component {
  public:
    engine::Ref<engine::Label> LabelStatus{}, LabelCurrentStatus{}, LabelCurrentProgress{};
    engine::Ref<engine::Slider> SliderProgress{};
    engine::Ref<UIFader> Fader{};  // covers the screen before the main scene opens
    engine::Ref<engine::Label> LabelDebug{};
    engine::Ref<engine::Label>
        LabelServer{};  // names the server; hidden for the live one, unless chosen by override
    engine::Ref<engine::Object> ButtonRetry{};

    void ClickRetry();

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

  private:
    void OnStatusUpdated();
    void ShowLines(const std::string& status, const std::string& current = {},
                   const std::string& percent = {}, float progress = -1);

    engine::Ref<AssetBundleManager> _assetManager{};
    bool _leaving = false;
};
