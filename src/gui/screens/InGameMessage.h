#pragma once
#include "engine/sound/Sound.h"
#include "gui/elements/GUIElement.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class Animator;
class Label;
}  // namespace engine

// A short text over a screen. It disappears after its time.
class InGameMessage : public GUIElement {
  public:
    engine::Ref<engine::Label> Title{}, SubTitle{};
    engine::Ref<engine::Object> SubtitleContainer{};
    engine::Ref<engine::Animator> Animator{};  // takes it away while its flag "Hide" is set
    std::vector<std::shared_ptr<engine::Sound>> Sounds{};

    void Show(const std::string& text, float scale) { Show(text, {}, 0, scale); }
    // Seconds of game time; 0: until it is hidden.
    void Show(const std::string& title, const std::string& subTitle, float seconds, float scale);
    void Hide() override;
    void HideNow();      // without its animation
    void HidePassing();  // unless it has no time limit
    void PlaySound(int index);

    void DoAwake() override { HideNow(); }
    void OnFrame() override;
    void OnDisabled() override;

  private:
    float _timer = 0;
    bool _stays = false;
};
