#pragma once
#include "engine/core/Component.h"
#include "engine/ui/PointerEvents.h"

// Makes one press into a click or into a long press, never both. A press that leaves the widget, or that
// scrolls a list, is neither.
class LongPress : public engine::Component, public engine::HearsPress, public engine::HearsEnter {
  public:
    engine::Event<> onClick{}, onLongPress{};

    void OnFrame() override;
    void OnDisabled() override { Forget(); }
    void OnPointerDown(const engine::PointerEvent&) override;
    void OnPointerUp(const engine::PointerEvent& event) override;
    void OnPointerExit(const engine::PointerEvent&) override { Forget(); }

  private:
    void Forget() { _longPress = -1; }

    float _longPress = -1;  // seconds until the press is long; 0 or less: no press, or it is long already
};
