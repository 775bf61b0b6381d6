/*
 * Passes one colour on to a list of graphics, either by setting it or by fading their tints. The
 * versions that take an index look the colour up in Colors and call those that take a colour.
 */
#include "gui/elements/ColorGroup.h"

#include "engine/authored/Registry.h"

// SetColor is overloaded, so the cast is needed to choose the version with an index.
AUTHORED(ColorGroup, Component, Elements, Colors)
    .Member("SetColor", static_cast<void (ColorGroup::*)(int)>(&ColorGroup::SetColor));

const engine::Color& ColorGroup::At(int index) const {
    // Tested while still signed: cast to size_t, a negative index would become a huge one.
    engine::Check(index >= 0 && index < static_cast<int>(Colors.size()),
                  Host().Path() + " has no colour " + std::to_string(index));
    return Colors[static_cast<size_t>(index)];
}

void ColorGroup::SetColor(int index) { SetColor(At(index)); }

void ColorGroup::SetColor(engine::Color color) {
    // Empty entries in the list are skipped.
    for (const auto& element : Elements)
        if (element) element->SetColor(color);
}

void ColorGroup::SetCrossfadeColor(int index, float seconds) { SetCrossfadeColor(At(index), seconds); }

void ColorGroup::SetCrossfadeColor(engine::Color color, float seconds) {
    for (const auto& element : Elements)
        if (element) element->FadeTint(color, seconds);
}
