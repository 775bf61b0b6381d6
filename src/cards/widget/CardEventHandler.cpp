/*
 * Passes pointer events to the GUICard found above this object. The card is looked up at each
 * event, so none is stored, and without a card the event is ignored.
 */
#include "cards/widget/CardEventHandler.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"

AUTHORED(CardEventHandler, Component);

void CardEventHandler::OnPointerDown(const engine::PointerEvent& event) {
    if (auto* card = Host().GetAbove<GUICard>()) card->OnPointerDown(event);
}
void CardEventHandler::OnPointerUp(const engine::PointerEvent& event) {
    if (auto* card = Host().GetAbove<GUICard>()) card->OnPointerUp(event);
}
void CardEventHandler::OnPointerExit(const engine::PointerEvent& event) {
    if (auto* card = Host().GetAbove<GUICard>()) card->OnPointerExit(event);
}
