/*
 * Sets the opacity of the graphic from a curve that repeats with the real-time clock, as long as
 * Alpha is on.
 */
#include "gui/elements/AnimateElement.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"

#include <cmath>

AUTHORED(AnimateElement, Component, Alpha, AlphaCurve, AlphaSpeed, AlphaMod);

void AnimateElement::OnFrame() {
    if (!Alpha) return;
    // Looked up when first needed, and again in later frames until one is found.
    if (!_graphic) _graphic = Host().Get<engine::Graphic>();
    if (!_graphic) return;
    const double beats = engine::Clock::UnscaledTime() * AlphaSpeed;
    // Only the fraction of the beat counts: at 10.3 s and 2 beats a second, 20.6 beats read the
    // curve at 0.6.
    _graphic->SetAlpha(AlphaCurve.At(static_cast<float>(beats - std::floor(beats))) * AlphaMod);
}
