#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Pool.h"

#include <string>
#include <vector>

namespace engine {
class Label;
}

// Rises, fades and goes back to its pool.
class PopupText : public engine::Component, public engine::HearsPool {
  public:
    float Speed = 1;  // upwards, in a second
    float Duration = 1, FadeDuration = 0.5F;

    void Init(const std::string& text, engine::Color color);  // else it shows the template's own

    void OnHandedOut() override;
    void OnFrame() override;

  private:
    void SetAlpha(float alpha);

    std::vector<engine::Ref<engine::Label>> _lines{};  // the template may have more below the text
    float _duration = 0, _fadeDuration = 0;
};
