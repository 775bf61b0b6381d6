/*
 * Fills a text template by putting the same replacement in place of every variable, and writes the
 * result to the label on its object.
 */
#include "gui/text/TextTemplate.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "foundation/text/UtilString.h"

AUTHORED(TextTemplate, Component, Text, ApplySingle);

void TextTemplate::ApplySingle(const std::string& replacement) {
    auto* label = Host().Get<engine::Label>();
    if (!label) return;
    const auto word = [&replacement](const engine::PatternMatch&) { return replacement; };
    // Text itself stays unchanged, so the template can be filled again later.
    label->SetText(UtilStringHelper::RX_FindVariables.Replace(Text, word));
}

void TextTemplate::ApplyToChildren(engine::Object& widget, const std::string& replacement) {
    for (TextTemplate* text : widget.GetAllBelow<TextTemplate>()) text->ApplySingle(replacement);
}
