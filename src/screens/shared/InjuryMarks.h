#pragma once
#include "gui/elements/GUIElement.h"

#include <vector>

namespace engine {
class Label;
}

// Scars, and below them the time until the heroes have rested.
class InjuryMarks : public GUIElement {
  public:
    std::vector<engine::Ref<engine::Object>> Scars{};
    engine::Ref<engine::Object> CounterContainer{};
    engine::Ref<engine::Label> Counter{};

  protected:
    void ShowScars(const std::vector<bool>& scars, bool counts);  // without a scar, hides all
    void ShowTime(float seconds);
};
