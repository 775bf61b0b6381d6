#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "state/codes/CardCodes.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {
class Label;
}

// The damage that fire, ice or another element did to a unit, or the word "Resist" or "Immune", in the
// colours of that element.
class PopupTextElement : public engine::Component {
  public:
    using Corners = std::vector<engine::Color>;  // top left, top right, bottom left, bottom right
    engine::Ref<engine::Label> Text{};
    Corners ColorFire{}, ColorHoly{}, ColorIce{}, ColorStorm{}, ColorUnholy{};

    void Init(ElementType element, std::string_view resistCode, int32_t damage);

  private:
    const Corners& ColorsOf(ElementType element) const;
};
