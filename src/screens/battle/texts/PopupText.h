#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Pool.h"

#include <string>
#include <vector>

namespace engine {
class Label;
}

// A text that rises, fades and returns to its pool. At the upper edge of the screen it stops rising.
class PopupText : public engine::Component, public engine::HearsPool {
  public:
    float Speed = 1;  // world units per second, upwards
    float Duration = 1, FadeDuration = 0.5F;

    void Init(const std::string& text, engine::Color color);  // without this the template's text shows

    void OnHandedOut() override;
    void OnFrame() override;

  private:
    void SetAlpha(float alpha);
    glm::vec3 WayIntoScreen() const;

    std::vector<engine::Ref<engine::Label>> _lines{};  // the text, then the template's other lines
    float _duration = 0, _fadeDuration = 0;
};
