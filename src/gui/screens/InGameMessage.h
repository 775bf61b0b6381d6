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

// A short text over a screen. It disappears by itself, unless it has no time limit.
class InGameMessage : public GUIElement {
  public:
    engine::Ref<engine::Label> Title{}, SubTitle{};
    engine::Ref<engine::Object> SubtitleContainer{};
    engine::Ref<engine::Animator> Animator{};  // hides the message when its flag "Hide" is set
    std::vector<std::shared_ptr<engine::Sound>> Sounds{};

    void Show(const std::string& text, float scale) { Show(text, {}, 0, scale); }
    // `seconds` of game time; 0: until Hide is called.
    void Show(const std::string& title, const std::string& subTitle, float seconds, float scale);
    void Hide() override;
    void HideNow();      // hides the message without an animation
    void HidePassing();  // hides the message if it has a time limit
    void PlaySound(int index);

    void DoAwake() override { HideNow(); }
    void OnFrame() override;
    void OnDisabled() override;

  private:
    float _timer = 0;
    bool _stays = false;
};
