/*
 * Lightens the given colour, then saturates the result and sets it on the graphic. Graphic()
 * searches on first use and again whenever the kept Ref is empty; if it finds none, SetColor does
 * nothing.
 */
#include "gui/elements/ImageColorModifier.h"

#include "engine/authored/Registry.h"
#include "foundation/look/ColorHSL.h"

AUTHORED(ImageColorModifier, Component, Lightness, Saturation);

engine::Graphic* ImageColorModifier::Graphic() {
    if (!_graphic) _graphic = Host().GetBelow<engine::Graphic>(engine::Parts::All);
    return _graphic.Get();
}

void ImageColorModifier::SetColor(const engine::Color& color) {
    if (!Graphic()) return;
    const engine::Color lighter = ColorExtentions::LightenRelative(color, Lightness);
    Graphic()->SetColor(ColorExtentions::SaturateRelative(lighter, Saturation));
}
