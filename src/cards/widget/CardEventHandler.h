#pragma once
#include "engine/core/Component.h"
#include "engine/ui/PointerEvents.h"

// On the area of a card that a finger hits: tells the card of presses, so that a long one opens its details.
class CardEventHandler : public engine::Component, public engine::HearsPress, public engine::HearsEnter {
  public:
    void OnPointerDown(const engine::PointerEvent& event) override;
    void OnPointerUp(const engine::PointerEvent& event) override;
    void OnPointerExit(const engine::PointerEvent& event) override;
};
