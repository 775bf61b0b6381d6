// Faces of the cards that form a defence in the war.
#include "cards/face/CardFaceLayout.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/text/UtilString.h"
#include "state/cards/ServerCard.h"

using namespace ColorExtentions;

void CardFaceLayout::LayoutWar(void (CardFaceLayout::*layout)()) {
    _card.CardID < 1 ? LayoutWarEmpty() : (this->*layout)();
}

void CardFaceLayout::LayoutWarEmpty() {
    using enum ServerCard::CardType;
    _face.Layout = &Parts::TextTextOnly;
    ShowBackground(_config.EqEmptyBackground, _config.EqEmptyBackColor);
    _face.Rules.Text = _card.Type == WarAlly       ? "<size=+25>Ally</size>"
                       : _card.Type == WarBanner   ? "<size=+25>War\nBanner</size>"
                       : _card.Type == WarLandmark ? "<size=+25>Landmark</size>"
                                                   : "";
    _face.Rules.Tint = _config.EqEmptyTextColor;
}

// Looks like equipment, in the metal and colours of war cards.
void CardFaceLayout::LayoutWarGear(Parts::Part Parts::*mark) {
    LayoutEquipment();
    for (CardFace::Picture& picture : _face.Pictures)
        if (picture.On == &Parts::CardDecoration) picture.Tint = _config.WarMetalDecoColor;
    if (!IsPicture()) return;
    _face.Rules.Tint = _config.WarTextColor;
    _face.Marks.push_back(mark);
    ShowRarityStars(_card.Rarity, _config.WarRarityStarColor);
}

void CardFaceLayout::LayoutWarAlly() {
    LayoutWarGear(&Parts::TypeAlly);
    if (!IsPicture()) {
        _face.Rules.Text = "<size=-5><i>" + _card.Text + "</i></size>";
        return;
    }
    // Darkens the plate, since the signs, words and numbers on it are light.
    for (CardFace::Picture& picture : _face.Pictures)
        if (picture.On == &Parts::CardBackgroundTextBox) picture.Tint = DarkenRelative(picture.Tint, 0.72f);
    constexpr std::string_view dark = "<#1D1816>", light = "<#F4EADB>";
    std::string rules = UtilString::AllyCardText(*_face.Rules.Text);
    if (const size_t at = rules.find(dark); at != rules.npos) rules.replace(at, dark.size(), light);
    _face.Rules.Text = rules;
    _face.Rules.Tint = engine::Color{0.957f, 0.918f, 0.859f, 1};
    _face.Rules.ParagraphSpacing = -0.5f;
}

void CardFaceLayout::LayoutWarBanner() { LayoutWarGear(&Parts::TypeBanner); }

void CardFaceLayout::LayoutWarLandmark() { LayoutWarGear(&Parts::TypeLandmark); }

void CardFaceLayout::LayoutWarEffect() {
    _face.Layout = &Parts::TextText;
    ShowBackground(CardConfig::Of(_config.AbilityBackgroundUpgrade, _card.Rarity), _config.WarLevelBackColor);
    Show(&Parts::CardImage, EffectConfig::GetCardSprite(_card.Image.empty() ? "default" : _card.Image));
    Show(&Parts::CardParchment, nullptr,
         SaturateRelative(LightenRelative(_config.WarLevelBackColor, 0.3f), -0.5f));
    _face.Title.Text = _card.Name;
    _face.Rules.Text = _card.TextForDisplay();
    _face.Rules.Tint = {0.1f, 0.09f, 0.08f, 1};
    _face.Rules.Sides = {0.1f, 0.9f};
    ShowRarityStars(_card.Rarity, _config.WarRarityStarColor);
}

void CardFaceLayout::LayoutWarLevel() {
    const int rarity = _card.Rarity;
    const engine::Color back =
        IsPicture() ? CardConfig::Of(_config.WarLevelBackColors, rarity) : _config.WarLevelBackColor;
    _face.Layout = IsPicture() ? &Parts::TextLevel : &Parts::TextEquipment;
    ShowBackground(CardConfig::Of(_config.AbilityBackgroundUpgrade, rarity), back);
    Show(&Parts::CardImageLevel, EffectConfig::GetLevelSprite(_card.Image));
    _face.Title.Text = _card.Name;
    _face.Rules.Text = "";
    if (!IsPicture()) return;
    _face.Title.Font = CardConfig::Of(_config.FontPresets, rarity);
    _face.Slots = {CardFace::Slot::Banner};
    _face.Slots.insert(_face.Slots.end(), static_cast<size_t>(std::max(_card.WarLevelLandmarkSlot, 0)),
                       CardFace::Slot::Landmark);
    _face.Slots.insert(_face.Slots.end(), static_cast<size_t>(std::max(_card.WarLevelAllySlot, 0)),
                       CardFace::Slot::Ally);
    _face.WarGold = "+" + std::to_string(_card.WarLevelGold);
    ShowRarityStars(rarity, _config.WarRarityStarColor);
}
