#pragma once
#include "engine/ui/Glance.h"
#include "engine/ui/PointerEvents.h"
#include "gui/elements/GUIElement.h"

#include <string>

class GUIButton;
namespace engine {
class Label;
}

// A button for one group of potions, with how many the player may still use in this battle.
class GUIConsumable : public GUIElement, public engine::HearsClick, public engine::MeansSomething {
  public:
    std::string ConsumableGroup{};  // "heal" or "power"
    engine::Ref<engine::Label> Number{};
    engine::Ref<GUIButton> Button{};

    // `whyNot` is empty if the player may use one
    void ShowNumber(int32_t number, const std::string& whyNot);
    void Click();
    void OnPointerClick(const engine::PointerEvent&) override;  // a disabled button tells why
    size_t Meaning(glm::vec2 at) const override;

  private:
    std::string _whyNot{};
};
