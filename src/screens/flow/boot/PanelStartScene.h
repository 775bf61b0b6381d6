#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <string>

class UIFader;
namespace engine {
class Control;
class Label;
}  // namespace engine

// The start screen of a client without content to download: loads the main scene.
class PanelStartScene : public engine::Component {
  public:
    engine::Ref<UIFader> Fader{};
    engine::Ref<engine::Label> LabelLoading{};
    engine::Ref<engine::Object> PanelDownload{};
    engine::Ref<engine::Control> ButtonDownload{};
    engine::Ref<engine::Label> LabelDebug{};

    void ClickDownload();
    void ClickShowDebug();

    void OnStarted() override;
    void OnFrame() override;

  private:
    void LoadLevel();

    float _elipsisAnimTimer = 0;
    int _elipsisAnimCount = 0;
};
