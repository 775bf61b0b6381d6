#include "cards/face/GUICardTextContent.h"

#include "engine/authored/Registry.h"

AUTHORED(GUICardTextContent, Component, Title, Title2, Text);

void GUICardTextContent::Remember() {
    if (_isRemembered) return;
    _isRemembered = true;
    if (Title) _title = LookOf(*Title);
    if (!Text) return;
    _text = LookOf(*Text);
    _initialParagraphSpacing = Text->ParagraphSpacing();
}

GUICardTextContent::Look GUICardTextContent::LookOf(const engine::Label& label) {
    const engine::RectTransform& place = *label.Host().Rect();
    return {label.Color(), label.Material(), label.HasGradient(), place.AnchorMin(), place.AnchorMax()};
}

void GUICardTextContent::PutBack(const Look& look, engine::Label& label) {
    label.SetColor(look.Color);
    label.SetMaterial(look.Material);
    label.SetHasGradient(look.HasGradient);
    label.Host().Rect()->SetAnchors(look.AnchorMin, look.AnchorMax);
}

void GUICardTextContent::Restore() {
    Remember();
    if (Title) PutBack(_title, *Title);
    if (Text) PutBack(_text, *Text);
}

void GUICardTextContent::SetText(const std::string& text) {
    Remember();
    if (!Text) return;
    Text->SetParagraphSpacing(_initialParagraphSpacing);
    Text->SetText(text);
}

void GUICardTextContent::Show(const std::string& title, const std::string& text) {
    Host().SetActive(true);
    if (Title2)
        Title2->SetText(title);
    else if (Title)
        Title->SetText(title);
    SetText(text);
}
