/*
 * Holds the shared art for card widgets and picks single pictures from it by hero class or kind of
 * pack. When a CardConfig is created it tries to become the shared Instance; the one that succeeds
 * also passes its two scope colours on to UtilString as hex text. The two getters only read the
 * fields and change nothing.
 */
#include "foundation/look/CardConfig.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/sound/Sound.h"
#include "engine/ui/ColorBlockFields.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/text/UtilString.h"

// These are the names of the fields in the header, so a field that is renamed there has to be
// renamed here too.
AUTHORED(CardConfig, Component, CardTemplateBase, GlowExtraEffectHookIn, HeroHookInTemplate,
         ConsumableHookInTemplate, PackHookInTemplate, PackEqHookInTemplate, ReinforceCardHookInTemplate,
         ReinforceCardOwnHookInTemplate, CardReplacedHookInTemplate, WarCardHookInTemplate, CardMarkerGlow,
         CastCardAfterGlimmerBlue, CastCardAfterGlimmerRed, FontPresets, CardBackground, TimerCircles,
         ButtonColors, ColorScopeNeg, ColorScopePos, ShadeRedColor, ShadeDarkColor, ShadeDarkLightColor,
         SoundCardMakerGlow, SoundCardMakerShade, AbilityBackground, AbilityBackgroundUpgrade,
         AbilityTextColor, AbiRarity3StarColor, AbiRarity4StarColor, AbilityAttackBGColor,
         AbilityAttackFontColor, AbilityDeco, AbilityTextbox, AbilityTextboxUpgrade, AbilityUpgradeIcon,
         EqEmptyBackground, EqEmptyBackColor, EqEmptyNoneBackColor, EqEmptyGlowColor, EqEmptyTextColor,
         EqTextColor, EqRarityStarColor, EqDecorations, EqTextBox, InnateBackground, InnateBackgroundUpgrade,
         SupportBackColor, RevengeFontPreset, RevengeTextColor, RevengeRarityStarColor, RevengeBackColor,
         RevengeBackground, ResBackground, ResBackColor, ResTextColor, ResRarityStarColor, ConBackground,
         ConBackColor, ConRarityStarColor, ConDecorations, ConGauntletInstDeco, ConGauntletInstBackColor,
         CrateRewardBackground, GoldRewardBackground, GemRewardBackground, WarTokenRewardBackground,
         MerchantBackground, MerchantImage, GoldCounterBackground, CrateRewardBackColor, GoldRewardBackColor,
         GemRewardBackColor, GemRewardFontColor, WarTokenRewardBackColor, MerchantBackColor,
         GoldCounterBackColor, GoldRewardImages, GemRewardImages, WarTokenRewardImages, PackBackground,
         PackBackground2, PackEqBackground, PackEqBackground2, WarLevelBackColors, WarLevelBackColor,
         WarMetalDecoColor, WarRarityStarColor, WarTextColor, ClassGemArcher, ClassGemFighter, ClassGemMage,
         ClassGemPriest, ClassGemRogue);

engine::Ref<CardConfig> CardConfig::Instance;

void CardConfig::OnCreated() {
    using ColorExtentions::Hex;
    // The colours are turned into text once, at this moment, so ColorScopeNeg and ColorScopePos
    // must have their values before this runs; later changes to them do not reach UtilString. A
    // config that fails to become the instance leaves the colours alone.
    if (engine::BecomeInstance(*this)) UtilString::SetScopeColors(Hex(ColorScopeNeg), Hex(ColorScopePos));
}

CardConfig::SpritePointer CardConfig::GetClassGem(HeroClass hero) const {
    // The position in this table is the number of the enum value, so the order has to follow
    // HeroClass, with the null entries standing for None and All.
    const SpritePointer gems[] = {nullptr,        ClassGemArcher, ClassGemFighter, ClassGemMage,
                                  ClassGemPriest, ClassGemRogue,  nullptr};
    // A negative number becomes a huge one in this cast, so the single check against the size
    // rejects values on both sides of the table.
    const auto index = static_cast<size_t>(hero);
    return index < std::size(gems) ? gems[index] : nullptr;
}

// Any kind other than the three named gets PackBackground. The result refers to a field of this
// config, so it may not be kept longer than the config itself.
const CardConfig::SpritePointer& CardConfig::GetPackPicture(std::string_view kind) const {
    return kind == "eq"     ? PackEqBackground
           : kind == "eqx5" ? PackEqBackground2
           : kind == "cp2"  ? PackBackground2
                            : PackBackground;
}
