#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/ui/Control.h"
#include "foundation/codes/HeroClass.h"

#include <algorithm>
#include <memory>
#include <string_view>
#include <vector>

namespace engine {
class Material;
class Sound;
class Sprite;
}  // namespace engine

// The art of card widgets, by kind of card. Lists without a note are by rarity, from common to mythic.
class CardConfig : public engine::Component {
  public:
    using Template = engine::Ref<engine::Object>;
    using SpritePointer = std::shared_ptr<engine::Sprite>;
    using FontMaterial = std::shared_ptr<engine::Material>;
    using Clip = std::shared_ptr<engine::Sound>;
    static engine::Ref<CardConfig> Instance;

    // The entry of a list for a rarity. The last entry also serves for all higher rarities.
    template <class T>
    static T Of(const std::vector<T>& list, int rarity) {
        const int last = static_cast<int>(list.size()) - 1;
        return last < 0 ? T() : list[static_cast<size_t>(std::clamp(rarity, 0, last))];
    }

    // Templates that card widgets are made of
    Template CardTemplateBase{}, GlowExtraEffectHookIn{}, HeroHookInTemplate{}, ConsumableHookInTemplate{},
        PackHookInTemplate{}, PackEqHookInTemplate{}, ReinforceCardHookInTemplate{},
        ReinforceCardOwnHookInTemplate{}, CardReplacedHookInTemplate{}, WarCardHookInTemplate{};
    Template CardMarkerGlow{}, CastCardAfterGlimmerBlue{}, CastCardAfterGlimmerRed{};

    // All cards
    std::vector<FontMaterial> FontPresets{};
    std::vector<SpritePointer> CardBackground{};  // behind texts, from plain to important
    std::vector<SpritePointer> TimerCircles{};  // by the rounds of the whole timer; the first is for 2 rounds
    engine::ColorBlock ButtonColors{};
    engine::Color ColorScopeNeg{}, ColorScopePos{};
    engine::Color ShadeRedColor{}, ShadeDarkColor{}, ShadeDarkLightColor{};
    Clip SoundCardMakerGlow{}, SoundCardMakerShade{};

    // Abilities
    std::vector<SpritePointer> AbilityBackground{}, AbilityBackgroundUpgrade{};
    std::vector<engine::Color> AbilityTextColor{};
    engine::Color AbiRarity3StarColor{}, AbiRarity4StarColor{}, AbilityAttackBGColor{},
        AbilityAttackFontColor{};
    std::vector<SpritePointer> AbilityDeco{}, AbilityTextbox{}, AbilityTextboxUpgrade{}, AbilityUpgradeIcon{};

    // Equipment
    SpritePointer EqEmptyBackground{};
    engine::Color EqEmptyBackColor{}, EqEmptyNoneBackColor{}, EqEmptyGlowColor{}, EqEmptyTextColor{},
        EqTextColor{}, EqRarityStarColor{};
    std::vector<SpritePointer> EqDecorations{}, EqTextBox{};

    // Innate, support, revenge, resource and consumable cards
    SpritePointer InnateBackground{}, InnateBackgroundUpgrade{};
    engine::Color SupportBackColor{};
    FontMaterial RevengeFontPreset{};
    std::vector<engine::Color> RevengeTextColor{};
    engine::Color RevengeRarityStarColor{}, RevengeBackColor{};
    std::vector<SpritePointer> RevengeBackground{}, ResBackground{};
    engine::Color ResBackColor{}, ResTextColor{}, ResRarityStarColor{};
    SpritePointer ConBackground{};
    engine::Color ConBackColor{}, ConRarityStarColor{};
    std::vector<SpritePointer> ConDecorations{};
    SpritePointer ConGauntletInstDeco{};
    engine::Color ConGauntletInstBackColor{};

    // Rewards, merchant and packs
    SpritePointer CrateRewardBackground{}, GoldRewardBackground{}, GemRewardBackground{},
        WarTokenRewardBackground{}, MerchantBackground{}, MerchantImage{}, GoldCounterBackground{};
    engine::Color CrateRewardBackColor{}, GoldRewardBackColor{}, GemRewardBackColor{}, GemRewardFontColor{},
        WarTokenRewardBackColor{}, MerchantBackColor{}, GoldCounterBackColor{};
    // GoldRewardImages are chosen by amount. Of the other two lists, only the first picture is used.
    std::vector<SpritePointer> GoldRewardImages{}, GemRewardImages{}, WarTokenRewardImages{};
    SpritePointer PackBackground{}, PackBackground2{}, PackEqBackground{}, PackEqBackground2{};

    // War
    std::vector<engine::Color> WarLevelBackColors{};
    engine::Color WarLevelBackColor{}, WarMetalDecoColor{}, WarRarityStarColor{}, WarTextColor{};

    // Gems of the classes
    SpritePointer ClassGemArcher{}, ClassGemFighter{}, ClassGemMage{}, ClassGemPriest{}, ClassGemRogue{};

    SpritePointer GetClassGem(HeroClass hero) const;  // null for None and All
    const SpritePointer& GetPackPicture(std::string_view kind) const;

    void OnCreated() override;
};
