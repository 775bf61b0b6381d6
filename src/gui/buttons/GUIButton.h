#pragma once
#include "engine/sound/Sound.h"
#include "engine/ui/Control.h"

#include <memory>
#include <string>
#include <vector>

// The button of every screen. It plays a sound at each click, even while it can't be used. It may tint all
// its graphics, and may pulse in step with all other buttons.
class GUIButton : public engine::Button {
  public:
    engine::Ref<engine::Object> Content{};
    bool Highlight = false;
    bool PlayClickSound = true;
    std::shared_ptr<engine::Sound> ClickSound{};  // null: SoundConfig::ButtonClick
    float ClickSoundVolume = 0.5f;
    bool TransitionSiblings = false;  // also tints every graphic below the target graphic

    void Init() {}
    void SetActive(bool active);  // shows or hides Content
    void SetLabel(const std::string& text);
    void SetEnabled(bool enabled, bool instant);
    const std::vector<engine::Ref<engine::Graphic>>& Graphics();

    void OnPointerClick(const engine::PointerEvent& event) override;

  protected:
    void ChangeLook(engine::Look look, bool instant) override;

  private:
    engine::Color _tintColor{};
    engine::Ref<engine::Graphic> _graphicsOf{};
    std::vector<engine::Ref<engine::Graphic>> _graphics{};
};
