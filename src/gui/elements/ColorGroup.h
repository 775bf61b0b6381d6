#pragma once
#include "engine/core/Component.h"
#include "engine/ui/Graphic.h"

#include <vector>

// Gives several graphics one colour, either one of `Colors` or any other.
class ColorGroup : public engine::Component {
  public:
    std::vector<engine::Ref<engine::Graphic>> Elements{};
    std::vector<engine::Color> Colors{};

    void SetColor(int index);
    void SetColor(engine::Color color);
    void SetCrossfadeColor(int index, float seconds);  // fades the tints, not the colours, in real time
    void SetCrossfadeColor(engine::Color color, float seconds);

  private:
    const engine::Color& At(int index) const;
};
