#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"

#include <memory>
#include <string>

class UIFader;
namespace engine {
class Control;
class Label;
}  // namespace engine

// A plain way into the main scene, for a client whose content is all there.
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
    engine::Routine LoadLevel(std::string scene);
    void FadeToLevel();

    std::shared_ptr<engine::Scenes::Loading> _loader{};
    bool _fading = false;
    float _elipsisAnimTimer = 0;
    int _elipsisAnimCount = 0;
};
