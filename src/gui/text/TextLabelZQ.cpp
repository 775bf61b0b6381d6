/*
 * Reads and sets the text of a label, and does without one quietly.
 */
#include "gui/text/TextLabelZQ.h"

#include "engine/authored/Registry.h"

AUTHORED(TextLabelZQ, GUIElement, SetText);

engine::Label* TextLabelZQ::Label() {
    // Looked up at first use, and again as long as none is found.
    if (!_label) _label = Host().Get<engine::Label>();
    return _label.Get();
}

std::string TextLabelZQ::text() { return Label() ? Label()->Text() : ""; }

void TextLabelZQ::SetText(const std::string& text) {
    if (Label()) Label()->SetText(text);
}
