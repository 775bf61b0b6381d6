#include "foundation/look/CardConfig.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/render/Sprite.h"

AUTHORED(CardConfig, Component, CardTemplateBase, GlowExtraEffectHookIn, HeroHookIn, ReinforcementHookIn,
         ReinforcementOwnHookIn, ConsumableHookIn, ReplacedHookIn, WarHookIn, FontPresets, CardBackground,
         TimerCircles, ButtonColors, ColorScopeNeg, ColorScopePos, CardMarkerGlow, CastCardAfterGlimmerBlue,
         CastCardAfterGlimmerRed, AbilityBackground, AbilityBackgroundUpgrade, AbilityTextColor,
         AbiRarity3StarColor, AbiRarity4StarColor, AbilityAttackBGColor, AbilityAttackFontColor, AbilityDeco,
         AbilityTextbox, AbilityTextboxUpgrade, AbilityUpgradeIcon, EqEmptyBackground, EqEmptyBackColor,
         EqEmptyGlowColor, EqEmptyTextColor, EqTextColor, EqRarityStarColor, EqDecorations, EqTextBox,
         InnateBackground, SupportBackColor, RevengeFontPreset, RevengeTextColor, RevengeRarityStarColor,
         RevengeBackground, RevengeBackColor, ResBackColor, ResTextColor, ResRarityStarColor, ResBackground,
         ConBackground, ConBackColor, ConRarityStarColor, ConDecorations, ConGauntletInstDeco,
         ConGauntletInstBackColor, CrateRewardBackground, CrateRewardBackColor, GoldRewardBackground,
         GoldRewardBackColor, GoldRewardImages, GemRewardBackground, GemRewardBackColor, GemRewardFontColor,
         GemRewardImages, WarTokenRewardBackground, WarTokenRewardBackColor, WarTokenRewardImages,
         MerchantBackground, MerchantBackColor, MerchantImage, GoldCounterBackground, GoldCounterBackColor,
         PackBackground, PackBackground2, PackEqBackground, PackEqBackground2, WarLevelBackColors,
         WarLevelBackColor, WarMetalDecoColor, WarRarityStarColor, WarTextColor, ClassGemArcher,
         ClassGemFighter, ClassGemMage, ClassGemPriest, ClassGemRogue);

engine::Ref<CardConfig> CardConfig::Instance;

void CardConfig::OnCreated() { engine::BecomeInstance(*this); }

CardConfig::SpritePointer CardConfig::GetClassGem(HeroClass hero) const {
    const SpritePointer gems[] = {nullptr,        ClassGemArcher, ClassGemFighter, ClassGemMage,
                                  ClassGemPriest, ClassGemRogue,  nullptr};
    const auto index = static_cast<size_t>(hero);
    return index < std::size(gems) ? gems[index] : nullptr;
}
