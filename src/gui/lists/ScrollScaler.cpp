/*
 * Sizes its object in each late frame by its horizontal place on the screen.
 */
#include "gui/lists/ScrollScaler.h"

#include "engine/authored/Registry.h"
#include "engine/core/Screen.h"

AUTHORED(ScrollScaler, Component, Curve, Content);

void ScrollScaler::OnCreated() { _baseScale = Host().Transform().LocalScale(); }

void ScrollScaler::Scale() {
    const float place = Host().Transform().Position().x / engine::Screen::Size().x;
    // On a screen 1000 pixels wide, this holds between x = -100 and 1100; beyond that the last
    // scale stays.
    const bool seen = place > -0.1F && place < 1.1F;
    if (seen) Host().Transform().SetLocalScale(_baseScale * Curve.At(place));
    if (Content) Content->SetActive(seen);
}
