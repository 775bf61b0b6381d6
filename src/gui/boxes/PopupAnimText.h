#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

// A text that plays its animation once and disappears: damage, notices, tool tips.
class PopupAnimText : public engine::Component {
  public:
    engine::Ref<engine::Animator> Animator{};
    engine::Ref<engine::Label> TextGUI{}, TextGUI2{}, SubTextGUI{};
    std::vector<engine::Ref<engine::Image>> BackgroundImages{};
    std::string AnimationTrigger = "PopIn";
    float AnimationDelay = 0;  // seconds; below 0: the animation waits for StartAnimation
    bool DestroyWhenDone = true, DisableWhenDone = false;

    bool IsPlaying = false;
    std::function<void()> DoneCallback{};  // not called for a text that is switched off before its end

    void Init(const std::string& text, const std::string& subText);
    void StartAnimation();
    void SetColor(const engine::Color& color);
    void AnimationDone();  // called when the animation reaches its last state

    void OnDisabled() override;

  private:
    void End();
};
