/*
 * Mirrors the picture of a story box by scaling it by -1 along the chosen axes.
 */
#include "screens/battle/story/TextBox.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"

AUTHORED(TextBox, Component, Text, Flippable, LayoutGroup);

void TextBox::Flip(bool across, bool upsideDown) {
    Flippable->Transform().SetLocalScale({across ? -1 : 1, upsideDown ? -1 : 1, 1});
}
