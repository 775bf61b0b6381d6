#pragma once
#include "engine/core/Component.h"
#include "engine/ui/PointerEvents.h"

// Lies on the touch area of a card, and reports presses to the card: a long one opens the card's details.
class CardEventHandler : public engine::Component, public engine::HearsPress, public engine::HearsEnter {
  public:
    void OnPointerDown(const engine::PointerEvent& event) override;
    void OnPointerUp(const engine::PointerEvent& event) override;
    void OnPointerExit(const engine::PointerEvent& event) override;
};
