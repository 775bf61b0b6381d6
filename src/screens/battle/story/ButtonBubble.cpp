/*
 * Places a clickable mark over an object and passes the click on. Show picks a magnifier for
 * Examine and otherwise "!" for Quest or "?", keeps the callback for ClickBubble, and darkens the
 * bubble if asked.
 */
#include "screens/battle/story/ButtonBubble.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/ColorHSL.h"

#include <utility>

AUTHORED(ButtonBubble, BaseBubble, Text, IconMagnify, ClickBubble);

void ButtonBubble::Show(engine::Object& target, BubbleType type, bool dimmed, Callback clickCallback) {
    Host().SetActive(true);
    Follow(&target);
    _clickCallback = std::move(clickCallback);
    const bool examine = type == BubbleType::Examine;
    IconMagnify->SetActive(examine);
    Text->Host().SetActive(!examine);
    Text->SetText(type == BubbleType::Quest ? "!" : "?");
    if (dimmed) Dim();
    UpdatePosition();
}

// Starts from the present colours, so a second call on the same bubble would darken it further.
void ButtonBubble::Dim() {
    for (engine::Image* image : Bubble->GetAllBelow<engine::Image>(engine::Parts::All))
        image->SetColor(ColorExtentions::DarkenRelative(image->Color(), 0.55F));
    Text->SetColor(ColorExtentions::DarkenRelative(Text->Color(), 0.65F));
}

void ButtonBubble::ClickBubble() {
    // Calls a copy, as the call may destroy the bubble.
    if (const Callback clicked = _clickCallback) clicked(0);
}
