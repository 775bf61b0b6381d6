/*
 * Writes an elemental popup: a fixed word for the codes "ei" and "ep", otherwise the damage with
 * the element's name below it in smaller type.
 */
#include "screens/battle/texts/PopupTextElement.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"

AUTHORED(PopupTextElement, Component, Text, ColorFire, ColorHoly, ColorIce, ColorStorm, ColorUnholy);

void PopupTextElement::Init(ElementType element, std::string_view resistCode, int32_t damage) {
    const std::string name = element == ElementType::Unholy ? "vile" : engine::EnumName(element);
    Text->SetText(resistCode == "ei"   ? "Immune"
                  : resistCode == "ep" ? "Resist"
                                       : "+" + std::to_string(damage) + "\n<size=-2>" + name);
    const Corners& colors = ColorsOf(element);
    // Reorders the corners to bottom left, top left, top right, bottom right. The list needs four
    // colours, since at() throws on fewer.
    Text->SetGradient({colors.at(2), colors.at(0), colors.at(1), colors.at(3)});
}

const PopupTextElement::Corners& PopupTextElement::ColorsOf(ElementType element) const {
    switch (element) {
        case ElementType::Holy:
            return ColorHoly;
        case ElementType::Ice:
            return ColorIce;
        case ElementType::Storm:
            return ColorStorm;
        case ElementType::Unholy:
            return ColorUnholy;
        // Elements without a case above, fire among them, take the fire colours.
        default:
            return ColorFire;
    }
}
