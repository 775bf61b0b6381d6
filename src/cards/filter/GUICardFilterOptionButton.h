#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "state/codes/CardCodes.h"

#include <functional>

namespace engine {
class Image;
class Label;
}  // namespace engine

// Chooses a tag of cards with one tap, and drops the choice with the next.
class GUICardFilterOptionButton : public engine::Component {
  public:
    // ---- set in the template ----
    engine::Ref<engine::Image> Background{};
    engine::Ref<engine::Label> Text{};
    engine::Color ColorDefaultBack{}, ColorDefaultText{};    // while no tag is chosen
    engine::Color ColorActiveBack{}, ColorActiveText{};      // while this tag is chosen
    engine::Color ColorInactiveBack{}, ColorInactiveText{};  // while only other tags are chosen

    CardFilterType FilterType = CardFilterType::Armor;
    bool IsSelected = false;

    void Init(CardFilterType filterType, std::function<void()> changed);
    void Click();
    void Unselect() { IsSelected = false; }

    void SetStateDefault() { SetColors(ColorDefaultText, ColorDefaultBack); }
    void SetStateActive() { SetColors(ColorActiveText, ColorActiveBack); }
    void SetStateInActive() { SetColors(ColorInactiveText, ColorInactiveBack); }

  private:
    void SetColors(const engine::Color& text, const engine::Color& back);

    std::function<void()> _callbackOnChange{};
};
