#pragma once
#include "gui/elements/GUIElement.h"

#include <vector>

namespace engine {
class Label;
}

// Scars, and below them the time until the wounded are well.
class InjuryMarks : public GUIElement {
  public:
    std::vector<engine::Ref<engine::Object>> Scars{};
    engine::Ref<engine::Object> CounterContainer{};
    engine::Ref<engine::Label> Counter{};

  protected:
    void ShowScars(const std::vector<bool>& scars, bool counts);  // none: it hides itself
    void ShowTime(float seconds);
};
