#include "cards/face/CardFace.h"

#include "state/cards/ServerCard.h"

CardFace CardFace::Of(const ServerCard& card, For, bool) {
    CardFace face;
    face.Texts = &CardFaceParts::TextStandard;
    face.Title.Text = card.Name;
    return face;
}

void CardFace::PutOn(CardFaceParts& parts) const {
    GUICardTextContent* texts = Texts ? (parts.*Texts).Get() : nullptr;
    parts.SetCurrentTextContent(texts);
    if (texts) texts->Show(Title.Text.value_or(""), Rules.Text.value_or(""));
}
