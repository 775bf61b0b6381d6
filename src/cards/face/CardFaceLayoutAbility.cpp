// Faces of abilities, heroes and innate cards.
#include "cards/face/CardFaceLayout.h"
#include "content/AssetBundleManager.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/text/Util.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ServerHero.h"

using namespace ColorExtentions;

namespace {

// Bundles hold two portraits of each figure: the one whose name ends with "_pts" is preferred.
std::shared_ptr<engine::Sprite> Portrait(const std::string& figure) {
    auto portrait = AssetBundleManager::GetPortraitHero(figure + "_pts");
    if (!portrait) portrait = AssetBundleManager::GetPortraitHero(figure);
    // A figure with neither portrait gets the default card sprite.
    return portrait ? portrait : EffectConfig::GetCardSprite("default");
}

// Takes colour out before lightening, so the box keeps only a hint of the card's own colour behind
// the text.
engine::Color PaleBox(const engine::Color& back, float lighter) {
    return LightenRelative(SaturateRelative(back, -0.8f), lighter);
}

}  // namespace

// Sets the parts in common to all abilities and leaves the colours to one of three methods.
// Widgets get the picture, texts, cost and attack value; scope and duration marks are for pictures
// only.
void CardFaceLayout::LayoutAbility() {
    // On widgets a Clan card is treated as an ordinary ability, with its card sprite and class
    // colours.
    const bool isLent = IsPicture() && _card.SubType == CardSubType::Clan;
    _face.Layout = &Parts::TextStandard;
    // Revenge is tested before isLent, so a Revenge card of subtype Clan takes the Revenge
    // colours, yet its picture is still a portrait.
    if (_card.Type == ServerCard::CardType::Revenge)
        ColorRevenge();
    else if (isLent)
        ColorLentHero();
    else
        ColorAbility();
    Show(&Parts::CardImage, isLent ? Portrait(_card.Image) : EffectConfig::GetCardSprite(_card.Image));
    _face.Title.Text = IsPicture() ? Util::ToRichText(_card.Name, "15") : _card.Name;
    _face.Rules.Text = Rules();
    const int power = _hasUpgradedValues ? _card.UpgPower : _card.Power;
    // A negative power leaves the cost empty and so hides the badge; a power of 0 is shown as "0".
    if (power >= 0) _face.Cost = std::to_string(power);
    ShowAttack();
    if (!IsPicture()) return;
    ShowScope();
    if (_card.ExpireCountTotal == -2) Show(&Parts::CardDurInfinity, nullptr);
}

// These colours do not depend on the upgrade; on an upgraded Revenge card only the text, cost and
// attack value can change.
void CardFaceLayout::ColorRevenge() {
    const engine::Color back = _config.RevengeBackColor;
    _face.Title.Font = _config.RevengeFontPreset;
    _face.Rules.Tint = CardConfig::Of(_config.RevengeTextColor, _card.Rarity);
    ShowBackground(CardConfig::Of(_config.RevengeBackground, _card.Rarity), back);
    ShowTextBox(CardConfig::Of(_config.AbilityTextbox, _card.Rarity), PaleBox(back, 0.25f));
    ShowRarityStars(_card.Rarity, _config.RevengeRarityStarColor);
}

// Background, text colour and text box all use entry 0 of their lists, whatever the rarity, so
// text and box stay matched. Only the title font and the upgrade marks follow the rarity, and no
// stars are set.
void CardFaceLayout::ColorLentHero() {
    const engine::Color back = _config.SupportBackColor;
    _face.Title.Font = CardConfig::Of(_config.FontPresets, _card.Rarity);
    _face.Rules.Tint = CardConfig::Of(_config.AbilityTextColor, 0);
    ShowBackground(
        CardConfig::Of(_isUpgraded ? _config.AbilityBackgroundUpgrade : _config.AbilityBackground, 0), back);
    ShowTextBox(CardConfig::Of(_config.AbilityTextbox, 0), PaleBox(back, 0.25f));
    ShowUpgradeLook('A');
}

void CardFaceLayout::ColorAbility() {
    // Picks the entry for this card's rarity from a config list.
    const auto of = [this](const auto& list) { return CardConfig::Of(list, _card.Rarity); };
    const engine::Color dark = _game.GetClassColor(_card.Class, true);
    engine::Color back =
        LightenRelative(SaturateRelative(_game.GetClassColor(_card.Class, false), -0.15f), 0.1f);
    // Has to come before ShowBackground, which stores the tint as it is at that moment.
    if (IsPicture() && _card.IsJunk) back = LightenRelative(SaturateRelative(back, -0.6f), 0.2f);
    ShowBackground(of(_isUpgraded ? _config.AbilityBackgroundUpgrade : _config.AbilityBackground), back);

    // The text's colour depends on the rarity, so the colour of the box below it must, too.
    const bool isPrecious = _card.Rarity >= Epic;
    const engine::Color box =
        isPrecious ? LightenRelative(dark, -0.15f) : _game.GetClassColorTextBox(_card.Class);
    _face.Title.Font = of(_config.FontPresets);
    _face.Rules.Tint = of(_config.AbilityTextColor);
    ShowTextBox(of(_isUpgraded ? _config.AbilityTextboxUpgrade : _config.AbilityTextbox), box);
    // Without a sprite the decoration is not listed at all, which hides the part.
    if (auto deco = isPrecious ? of(_config.AbilityDeco) : nullptr)
        Show(&Parts::CardDecoration, std::move(deco));

    ShowUpgradeLook('A');
    ShowElementDamage();
    ShowStartMarkers();
    ShowClassSideIcon();
    // Special abilities pass -1, which ShowRarityStars turns into 0 stars. For rarities below Epic
    // the star colour is lightened twice: by 0.25 from the box here and by 0.35 in
    // ShowRarityStars.
    ShowRarityStars(_card.SubType == CardSubType::Special ? -1 : _card.Rarity,
                    _card.Rarity == Mythic ? _config.AbiRarity4StarColor
                    : isPrecious           ? _config.AbiRarity3StarColor
                                           : LightenRelative(box, 0.25f));
}

void CardFaceLayout::ShowAttack() {
    using enum ServerCard::AttackType;
    // Leaves the attack value empty, which hides its badge.
    if (_card.Attack == No) return;
    const int value = _hasUpgradedValues ? _card.UpgAttackValue : _card.AttackValue;
    // A value of 3 reads "+3", 0 reads "-" and a negative one reads "x".
    _face.AttackValue = value > 0 ? "+" + std::to_string(value) : value == 0 ? "-" : "x";
    _face.AttackTint = _config.AbilityAttackBGColor;
    _face.AttackValueTint = _config.AbilityAttackFontColor;
    if (!IsPicture()) return;
    // Attack types other than these two get the range icon, so a new melee type must be added
    // here.
    const bool isMelee = _card.Attack == Melee || _card.Attack == MeleeAll;
    Show(isMelee ? &Parts::CardIconAttackMelee : &Parts::CardIconAttackRange, nullptr);
}

// LayoutByType uses this for pictures only. The look is fixed to the Rare entries and the upgrade
// background, whatever the card's own rarity or upgrade; only the class colour varies.
void CardFaceLayout::LayoutHero() {
    const engine::Color own = _game.GetClassColorEq(_card.Class);
    const int rare = static_cast<int>(RarityType::Rare);
    _face.Layout = &Parts::TextHero;
    ShowBackground(CardConfig::Of(_config.AbilityBackgroundUpgrade, rare), own);
    Show(&Parts::CardDecoration, CardConfig::Of(_config.EqDecorations, rare), PaleBox(own, 0.5f));
    ShowTextBox(CardConfig::Of(_config.AbilityTextbox, rare), PaleBox(own, 0.3f));
    Show(&Parts::CardImage, Portrait(_card.Image));
    _face.Title.Text = Util::ToRichText(_card.Name, "15");
    _face.Title.PlateTint = PaleBox(own, 0.3f);
    // The place of the rules holds the name of the class.
    _face.Rules.Text = engine::EnumName(_card.Class);
    _face.Rules.Tint = LightenRelative(SaturateRelative(own, -0.3f), 0.3f);
    const auto* card = dynamic_cast<const HeroCard*>(&_card);
    // A card of type Hero need not be a HeroCard or have its hero set; it then goes without the
    // weapon mark.
    if (!card || !card->Hero) return;
    // Range 1 shows the sword, range 2 and above the arrow.
    _face.Marks.push_back(card->Hero->Range() < 2 ? &Parts::HeroIconSword : &Parts::HeroIconArrow);
}

void CardFaceLayout::LayoutInnate() {
    const engine::Color own = _game.GetClassColorEq(_card.Class);
    _face.Layout = &Parts::TextText;
    ShowBackground(_isUpgraded && IsPicture() ? _config.InnateBackgroundUpgrade : _config.InnateBackground,
                   own);
    _face.Title.Text = _card.Name;
    // The tag sets a dark grey for the text of priests. It is added for pictures only; widgets get
    // the plain rules.
    _face.Rules.Text = (IsPicture() && _card.Class == HeroClass::Priest ? "<#333>" : "") + Rules();
    // Widgets end here with a plain text box, while pictures get the parchment, upgrade marks and
    // class backdrop instead.
    if (!IsPicture()) return ShowTextBox(CardConfig::Of(_config.AbilityTextbox, 0), PaleBox(own, 0.3f));
    Show(&Parts::CardParchment, nullptr, SaturateRelative(LightenRelative(own, 0.3f), -0.5f));
    ShowUpgradeLook('I');
    // Indexed by the number of the HeroClass, so the order must match that enum and a new class
    // needs an entry here. A null entry means no backdrop.
    static constexpr Parts::ImagePart Parts::*backdrops[] = {nullptr,
                                                             &Parts::InnateBackArcher,
                                                             &Parts::InnateBackFighter,
                                                             &Parts::InnateBackMage,
                                                             &Parts::InnateBackPriest,
                                                             &Parts::InnateBackRogue,
                                                             &Parts::InnateBackMonster};
    if (const auto backdrop = backdrops[static_cast<size_t>(_card.Class)]) Show(backdrop, nullptr);
}
