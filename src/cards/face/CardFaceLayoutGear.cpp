// Faces of equipment, potions, resources and crates.
#include "cards/face/CardFaceLayout.h"
#include "content/AssetBundleManager.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/look/EffectConfig.h"
#include "state/cards/ServerCard.h"

using namespace ColorExtentions;
using CardType = ServerCard::CardType;

// Call it after ShowBackground: a card without an image gets a window, whose shade comes from the
// background's tint.
void CardFaceLayout::ShowGearPicture(Parts::ImagePart Parts::*part) {
    if (_card.Image.empty()) {
        ShowWindow();
        return Show(part, nullptr);
    }
    // Allies and landmarks have their own sprites; other types that come here, such as resources
    // and crates, are looked up among the equipment.
    Show(part, _card.Type == CardType::WarAlly       ? EffectConfig::GetAllySprite(_card.Image)
               : _card.Type == CardType::WarLandmark ? EffectConfig::GetLandmarkSprite(_card.Image)
                                                     : EffectConfig::GetEquipmentSprite(_card.Image));
}

void CardFaceLayout::LayoutEquipment() {
    // A negative ID marks an empty place for equipment, not an item.
    if (_card.CardID < 0) return LayoutEquipmentSlot();
    const int rarity = _card.Rarity;
    const engine::Color own = _game.GetClassColorEq(_card.Class);
    _face.Layout = &Parts::TextEquipment;
    _face.Title.Font = CardConfig::Of(_config.FontPresets, rarity);
    _face.Title.Text = _card.Name;
    // The text is chosen without Rules(), so asking for an upgraded face does not change what
    // equipment says.
    _face.Rules.Text = IsPicture() ? _card.TextForDisplay() : _card.Text;
    _face.Rules.Tint = _config.EqTextColor;
    // Equipment takes its background from the upgrade list whether or not it is upgraded.
    ShowBackground(CardConfig::Of(_config.AbilityBackgroundUpgrade, rarity), own);
    ShowTextBox(CardConfig::Of(_config.EqTextBox, rarity),
                LightenRelative(SaturateRelative(own, -0.6f), 0.2f));
    Show(&Parts::CardDecoration, CardConfig::Of(_config.EqDecorations, rarity));
    ShowGearPicture(&Parts::CardImageEquipment);
    if (!IsPicture()) {
        // Widgets show high rarity by the pulsing glow, as the stars are for pictures only: Mythic
        // pulses fully, Epic at 0.65 and lower rarities not at all.
        _face.CircleGlow = rarity >= Mythic ? 1 : rarity == Epic ? 0.65f : 0;
        return;
    }
    const CardSubType kind = _card.SubType;
    // Other gear shares the shield with armour; a subtype outside these three gets no mark.
    if (kind == CardSubType::Armor || kind == CardSubType::Other) _face.Marks.push_back(&Parts::TypeShield);
    if (kind == CardSubType::Weapon) _face.Marks.push_back(&Parts::TypeSword);
    // Gear for all classes has no gem, just as ShowClassSideIcon gives it no side icon.
    if (_card.Class != HeroClass::All) _face.ClassGem = _config.GetClassGem(_card.Class);
    ShowElementDamage();
    ShowStartMarkers();
    ShowClassSideIcon();
    ShowRarityStars(rarity, rarity == Mythic ? _config.AbiRarity4StarColor : _config.EqRarityStarColor);
}

// The face of an empty place for a hero's equipment.
void CardFaceLayout::LayoutEquipmentSlot() {
    // No title is set, so the title is hidden.
    _face.Layout = &Parts::TextStandard;
    ShowBackground(CardConfig::Of(_config.AbilityBackground, 1), {0.2f, 0.2f, 0.2f, 1});
    ShowWindow();
    // Armour and other equipment share the second wording.
    _face.Rules.Text = _card.Type == CardType::EquipmentWeapon ? "Equip weapon" : "Equip item";
    _face.Rules.Tint = {0.6f, 0.6f, 0.6f, 1};
    // Keeps the text to the middle, from 0.2 to 0.8 of the width.
    _face.Rules.Sides = {0.2f, 0.8f};
    _face.Glows = true;
}

void CardFaceLayout::LayoutEquipmentEmpty() {
    _face.Layout = &Parts::TextTextOnly;
    ShowBackground(_config.EqEmptyBackground,
                   _card.Number < 1 ? _config.EqEmptyNoneBackColor : _config.EqEmptyBackColor);
    _face.Rules.Text = IsPicture() ? _card.TextForDisplay() : _card.Text;
    _face.Rules.Tint = _config.EqEmptyTextColor;
    _face.Glows = true;
    // Unlike the slot above, which keeps the default, this face glows without streaks of light
    // along its edges.
    _face.HasGlow = false;
}

void CardFaceLayout::LayoutConsumable() {
    // Only pictures branch off here, so on widgets a GPerma item looks like any other consumable.
    if (IsPicture() && _card.SubType == CardSubType::GPerma) return LayoutPermanentItem();
    const int rarity = _card.Rarity;
    // The look of instant items is for pictures, too; widgets use the common colour and
    // decoration.
    const bool isInstant = IsPicture() && _card.SubType == CardSubType::GInstant;
    const engine::Color back = isInstant ? _config.ConGauntletInstBackColor : _config.ConBackColor;
    _face.Layout = &Parts::TextEquipment;
    ShowBackground(IsPicture() ? CardConfig::Of(_config.AbilityBackground, rarity) : _config.ConBackground,
                   back);
    // The box is derived from the same colour as the background, so it follows the instant variant
    // without a case of its own.
    ShowTextBox(CardConfig::Of(_config.EqTextBox, rarity),
                LightenRelative(SaturateRelative(back, -0.6f), 0.6f));
    Show(&Parts::CardDecoration,
         isInstant ? _config.ConGauntletInstDeco : CardConfig::Of(_config.ConDecorations, rarity));
    ShowGearPicture(&Parts::CardImageEquipment);
    _face.Title.Text = _card.Name;
    _face.Rules.Text = IsPicture() ? _card.TextForDisplay() : _card.Text;
    // Widgets keep the authored title font and text colour and get no marks.
    if (!IsPicture()) return;
    _face.Title.Font = CardConfig::Of(_config.FontPresets, rarity);
    _face.Rules.Tint = engine::Color::Black();
    if (_card.SubType == CardSubType::Heal) _face.Marks.push_back(&Parts::TypePotion);
    if (_card.SubType == CardSubType::Power) _face.Marks.push_back(&Parts::TypePotionPlus);
    ShowScope();
    ShowRarityStars(rarity, _config.ConRarityStarColor);
}

// The face of an item of the subtype GPerma: one large picture.
void CardFaceLayout::LayoutPermanentItem() {
    _face.Layout = &Parts::TextFullImage;
    ShowBackground(CardConfig::Of(_config.AbilityBackground, _card.Rarity), _config.ConBackColor);
    // If the image is not found, the part is left out, and the background and texts remain.
    if (auto picture = AssetBundleManager::GetImage("CardEquipmentImages/" + _card.Image))
        Show(&Parts::CardImageFull, std::move(picture));
    _face.Title.Text = _card.Name;
    // Needs no check for widgets, because LayoutConsumable comes here for pictures only.
    _face.Rules.Text = _card.TextForDisplay();
}

// Serves both craft and quest resources. No early return for widgets is needed, since
// ShowRarityStars skips them itself.
void CardFaceLayout::LayoutResource() {
    const int rarity = _card.Rarity;
    _face.Layout = &Parts::TextEquipment;
    _face.Title.Font = CardConfig::Of(_config.FontPresets, rarity);
    _face.Title.Text = _card.Name;
    _face.Rules.Text = IsPicture() ? _card.TextForDisplay() : _card.Text;
    _face.Rules.Tint = _config.ResTextColor;
    ShowBackground(CardConfig::Of(_config.ResBackground, rarity), _config.ResBackColor);
    ShowTextBox(CardConfig::Of(_config.EqTextBox, rarity),
                LightenRelative(SaturateRelative(_config.ResBackColor, -0.6f), 0.6f));
    ShowGearPicture(&Parts::CardImageSpecial);
    ShowRarityStars(rarity, _config.ResRarityStarColor);
}

void CardFaceLayout::LayoutCrate() {
    _face.Layout = &Parts::TextGoldCard;  // crates look like money, which is a reward, too
    // Comes before the picture, because a crate without an image gets a window in a shade of this
    // colour.
    ShowBackground(_config.CrateRewardBackground, _config.CrateRewardBackColor);
    ShowGearPicture(&Parts::CardImageSpecial);
    _face.Title.Text = _card.Name;
    // An empty text is still a value, while none would hide the text. ShowArea stops at either.
    _face.Rules.Text = "";
}
