/*
 * Turns a card into a CardFace of plain values. CardFace::Of builds a short-lived CardFaceLayout,
 * whose LayOut picks one layout method by the card's type and hands out the face it filled. The
 * layout methods and the Show helpers return nothing: they write into the shared _face, so some
 * steps depend on earlier ones. ShowWindow reads the tint that ShowBackground stored, and ShowArea
 * reads the finished rules text. Many helpers check IsPicture themselves, so layouts can call them
 * for widgets, too.
 */
#include "cards/face/CardFaceLayout.h"

#include "engine/data/Unicode.h"
#include "foundation/look/ColorHSL.h"
#include "state/cards/ServerCard.h"
#include "state/store/ServerIAPProduct.h"

#include <utility>

using namespace ColorExtentions;
using CardType = ServerCard::CardType;

namespace {

// Gives a const view of the shared instance, so the layouts can read the configs but not change
// them.
template <class T>
const T& Only(const engine::Ref<T>& instance) {
    return *instance;
}

}  // namespace

CardFace CardFace::Of(const ServerCard& card, For shownBy, bool isUpgraded) {
    return CardFaceLayout(card, shownBy, isUpgraded).LayOut();
}

// Keeps references to the card and both configs, so they must outlive the layout. _isUpgraded
// steers the look and _hasUpgradedValues the text and numbers: an upgraded card without upgrade
// data gets the upgraded look with its ordinary values.
CardFaceLayout::CardFaceLayout(const ServerCard& card, CardFace::For shownBy, bool isUpgraded)
    : _card(card),
      _config(Only(CardConfig::Instance)),
      _game(Only(GameConfig::Instance)),
      _for(shownBy),
      _isUpgraded(isUpgraded),
      _hasUpgradedValues(isUpgraded && card.HasUpgradeData) {}

CardFace CardFaceLayout::LayOut() {
    // Products have a face of their own only as pictures; on a widget they are laid out by their
    // type like other cards.
    const auto* product = dynamic_cast<const ServerIAPProduct*>(&_card);
    product&& IsPicture() ? LayoutProduct(*product) : LayoutByType();
    // Must follow the layout, because it searches the rules text that the layout has set.
    if (IsPicture()) ShowArea();
    // Moves the face out, so a layout object serves for one call.
    return std::move(_face);
}

void CardFaceLayout::LayoutByType() {
    switch (_card.Type) {
        case CardType::Text:
            return LayoutText();
        case CardType::Gems:
            return LayoutGems();
        case CardType::Gold:
            return LayoutGold();
        case CardType::GoldCounter:
            return LayoutGoldCounter();
        case CardType::Hero:
            return IsPicture() ? LayoutHero() : LayoutAbility();
        case CardType::Merchant:
            return LayoutMerchant();
        case CardType::ResourceCraft:
        case CardType::ResourceQuest:
            return LayoutResource();
        case CardType::EquipmentEmpty:
            return LayoutEquipmentEmpty();
        case CardType::EquipmentWeapon:
        case CardType::EquipmentArmor:
        case CardType::EquipmentOther:
            return LayoutEquipment();
        case CardType::Consumable:
            return LayoutConsumable();
        case CardType::Crate:
            return LayoutCrate();
        case CardType::Innate:
            return LayoutInnate();
        case CardType::Pack:
            return LayoutPack();
        case CardType::WarAlly:
            // The war kinds pass their method on instead of calling it, so that LayoutWar can
            // still choose the empty place.
            return LayoutWar(&CardFaceLayout::LayoutWarAlly);
        case CardType::WarBanner:
            return LayoutWar(&CardFaceLayout::LayoutWarBanner);
        case CardType::WarLandmark:
            return LayoutWar(&CardFaceLayout::LayoutWarLandmark);
        case CardType::WarLevel:
            return LayoutWar(&CardFaceLayout::LayoutWarLevel);
        case CardType::WarEffect:
            return IsPicture() ? LayoutWarEffect() : LayoutAbility();
        case CardType::WarToken:
            return LayoutWarToken();
        // Revenge cards come here as well; LayoutAbility tells them apart by their type.
        default:
            return LayoutAbility();
    }
}

// ---- what several kinds share ----

void CardFaceLayout::Show(Parts::ImagePart Parts::*part, SpritePointer sprite, engine::Color tint,
                          std::optional<float> height) {
    _face.Pictures.push_back({part, std::move(sprite), tint, height});
}

void CardFaceLayout::ShowBackground(SpritePointer sprite, engine::Color tint) {
    _face.Background = std::move(sprite);
    _face.BackgroundTint = tint;
}

// Call it after ShowBackground, or the shade is taken from the default tint.
void CardFaceLayout::ShowWindow() {
    Show(&Parts::CardWindow, nullptr, LightenRelative(_face.BackgroundTint, 0.3f));
}

void CardFaceLayout::ShowTextBox(SpritePointer sprite, engine::Color tint) {
    Show(&Parts::CardBackgroundTextBox, std::move(sprite), tint);
}

std::string CardFaceLayout::Rules() const {
    if (IsPicture()) return _hasUpgradedValues ? _card.TextUpgradeForDisplay() : _card.TextForDisplay();
    return _hasUpgradedValues ? _card.UpgText : _card.Text;
}

void CardFaceLayout::ShowUpgradeLook(char family) {
    if (!_isUpgraded) return;
    _face.UpgradeIcon = CardConfig::Of(_config.AbilityUpgradeIcon, _card.Rarity);
    if (IsPicture()) {
        _face.UpgradeFamily = family;
        _face.UpgradeRarity = _card.Rarity;
    } else {
        Show(&Parts::CardIconUpgrade, _face.UpgradeIcon);
    }
}

void CardFaceLayout::ShowStartMarkers() {
    // Without the mod the text stays empty, which hides the badge.
    if (IsPicture()) _face.StartMarkers = _card.GetMod("mrk").value_or("");
}

void CardFaceLayout::ShowElementDamage() {
    if (!IsPicture()) return;
    // Each of the first two characters becomes one element: "37" gives 3 and 7, "3x" gives 3 and
    // -1.
    for (const char digit : _card.GetMod("ed").value_or("").substr(0, 2))
        _face.Elements.push_back(digit >= '0' && digit <= '9' ? digit - '0' : -1);
}

void CardFaceLayout::ShowRarityStars(int rarity, engine::Color starColor) {
    if (!IsPicture()) return;
    // Rarity counts from 0, so rarity 2 gives three stars; a caller passes -1 to get none.
    _face.Stars = rarity + 1;
    _face.StarTint = LightenRelative(starColor, 0.35f);
}

void CardFaceLayout::ShowClassSideIcon() {
    const bool isGear = _card.MainType == CardMainType::Equipment;
    const bool isAbility = _card.SubType == CardSubType::Ability;
    if (!IsPicture() || _card.Class == HeroClass::All || (!isGear && !isAbility)) return;
    Show(&Parts::ClassSideIconBack, nullptr, LightenRelative(_game.GetClassColor(_card.Class, true), -0.2f));
    Show(&Parts::ClassSideIconIcon, _game.GetClassIcon(_card.Class),
         LightenRelative(SaturateRelative(_game.GetClassColorLight(_card.Class), 0.6f), 0.1f));
    // Mythic is tested first, so mythic gear gets the gold frame, not the metal one. Abilities
    // below mythic get no frame.
    if (_card.Rarity == Mythic)
        Show(&Parts::ClassSideIconFrameGold, nullptr);
    else if (isGear)
        Show(&Parts::ClassSideIconFrameMetal, nullptr);
}

void CardFaceLayout::ShowScope() {
    // The 0 is a real height and moves the icon there; an empty optional would keep the authored
    // place.
    const float height = _card.Rarity == Mythic ? 20 : 0;
    if (_card.ScopeNeg) Show(&Parts::CardIconScopeNeg, nullptr, _config.ColorScopeNeg, height);
    if (_card.ScopePos) Show(&Parts::CardIconScopePos, nullptr, _config.ColorScopePos, height);
}

void CardFaceLayout::ShowArea() {
    if (!_face.Rules.Text || _face.Rules.Text->empty()) return;
    Parts::ImagePart Parts::*icon = _card.MainType == CardMainType::Equipment    ? &Parts::CardIconAreaGear
                                    : _card.MainType == CardMainType::Innate     ? &Parts::CardIconAreaInnate
                                    : _card.MainType != CardMainType::Ability    ? nullptr
                                    : _card.Attack == ServerCard::AttackType::No ? &Parts::CardIconArea
                                                                                 : &Parts::CardIconAreaAttack;
    // Main types other than equipment, innate and ability have no area icon.
    if (!icon) return;
    const std::string rules = engine::ToLower(*_face.Rules.Text);
    const auto speaksOf = [&](std::string_view words) { return rules.find(words) != std::string::npos; };
    // The larger area wins when the rules name both. "Adjacent target" means no area here, so it
    // blocks the smaller icon even if "radius 1" also occurs.
    if (speaksOf("nearby") || speaksOf("radius 2"))
        Show(icon, _game.IconAreaRadius2);
    else if ((speaksOf("adjacent") || speaksOf("radius 1")) && !speaksOf("adjacent target"))
        Show(icon, _game.IconAreaRadius1);
}
