#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "foundation/codes/HeroClass.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class Sprite;
}

// The art of card widgets, by kind of card.
class CardConfig : public engine::Component {
  public:
    using Template = engine::Ref<engine::Object>;
    using SpritePointer = std::shared_ptr<engine::Sprite>;
    static engine::Ref<CardConfig> Instance;

    // Templates that card widgets are made of
    Template CardTemplateBase{}, GlowExtraEffectHookIn{}, HeroHookIn{}, ReinforcementHookIn{},
        ReinforcementOwnHookIn{}, ConsumableHookIn{}, ReplacedHookIn{}, WarHookIn{};

    // All cards
    std::vector<std::string> FontPresets{};
    SpritePointer CardBackground{};
    std::vector<SpritePointer> TimerCircles{};
    std::vector<engine::Color> ButtonColors{};
    engine::Color ColorScopeNeg{}, ColorScopePos{};
    SpritePointer CardMarkerGlow{}, CastCardAfterGlimmerBlue{}, CastCardAfterGlimmerRed{};

    // Abilities
    SpritePointer AbilityBackground{}, AbilityBackgroundUpgrade{};
    engine::Color AbilityTextColor{}, AbiRarity3StarColor{}, AbiRarity4StarColor{}, AbilityAttackBGColor{},
        AbilityAttackFontColor{};
    std::vector<SpritePointer> AbilityDeco{};
    SpritePointer AbilityTextbox{}, AbilityTextboxUpgrade{};
    std::vector<SpritePointer> AbilityUpgradeIcon{};

    // Equipment
    SpritePointer EqEmptyBackground{};
    engine::Color EqEmptyBackColor{}, EqEmptyGlowColor{}, EqEmptyTextColor{}, EqTextColor{},
        EqRarityStarColor{};
    std::vector<SpritePointer> EqDecorations{};
    SpritePointer EqTextBox{};

    // Innate, support, revenge, resource and consumable cards
    SpritePointer InnateBackground{};
    engine::Color SupportBackColor{};
    std::string RevengeFontPreset{};
    engine::Color RevengeTextColor{}, RevengeRarityStarColor{};
    SpritePointer RevengeBackground{};
    engine::Color RevengeBackColor{}, ResBackColor{}, ResTextColor{}, ResRarityStarColor{};
    SpritePointer ResBackground{}, ConBackground{};
    engine::Color ConBackColor{}, ConRarityStarColor{};
    std::vector<SpritePointer> ConDecorations{};
    SpritePointer ConGauntletInstDeco{};
    engine::Color ConGauntletInstBackColor{};

    // Rewards, merchant and packs
    SpritePointer CrateRewardBackground{};
    engine::Color CrateRewardBackColor{};
    SpritePointer GoldRewardBackground{};
    engine::Color GoldRewardBackColor{};
    std::vector<SpritePointer> GoldRewardImages{};
    SpritePointer GemRewardBackground{};
    engine::Color GemRewardBackColor{}, GemRewardFontColor{};
    std::vector<SpritePointer> GemRewardImages{};
    SpritePointer WarTokenRewardBackground{};
    engine::Color WarTokenRewardBackColor{};
    std::vector<SpritePointer> WarTokenRewardImages{};
    SpritePointer MerchantBackground{};
    engine::Color MerchantBackColor{};
    SpritePointer MerchantImage{}, GoldCounterBackground{};
    engine::Color GoldCounterBackColor{};
    SpritePointer PackBackground{}, PackBackground2{}, PackEqBackground{}, PackEqBackground2{};

    // War
    std::vector<engine::Color> WarLevelBackColors{};
    engine::Color WarLevelBackColor{}, WarMetalDecoColor{}, WarRarityStarColor{}, WarTextColor{};

    // Gems of the classes
    SpritePointer ClassGemArcher{}, ClassGemFighter{}, ClassGemMage{}, ClassGemPriest{}, ClassGemRogue{};

    SpritePointer GetClassGem(HeroClass hero) const;  // none for all classes

    void OnCreated() override;
};
