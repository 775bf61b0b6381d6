#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/data/EnumNames.h"
#include "foundation/codes/HeroClass.h"

#include <memory>

namespace engine {
class Material;
class Sound;
class Sprite;
}  // namespace engine

// One colour for each class of heroes.
struct ClassColors {
    engine::Color All{}, Archer{}, Fighter{}, Mage{}, Priest{}, Rogue{};
    const engine::Color* Find(HeroClass hero) const;  // null for HeroClass::None
};

// The size class of the device's screen, and the look that screens and battles share.
class GameConfig : public engine::Component {
  public:
    enum class ScreenSize { Normal, Small, Big };
    static engine::Ref<GameConfig> Instance;

    ScreenSize DeviceScreenSize = ScreenSize::Normal;
    // From this number, ResolutionScaler works out how large widgets are on this screen.
    float Ratio() const { return Choose(1.0F, 0.8F, 0.4F); }
    // Raised when this component starts: widgets then fit themselves to the screen's size.
    static engine::Event<const GameConfig&>& Known();
    template <class T>
    const T& Choose(const T& small, const T& normal, const T& big) const {
        return DeviceScreenSize == ScreenSize::Small ? small
               : DeviceScreenSize == ScreenSize::Big ? big
                                                     : normal;
    }

    // ---- set in the scene ----
    float InGameMessageDuration = 3;  // seconds
    engine::Color TextDamageColor{}, TextHealColor{}, TextRemCardColor{};
    engine::Ref<engine::Object> HeroHUDCrosshair{}, HeroHUDCircle{}, HeroHUDNumbers{};
    engine::Color HudFriendly{}, HudFriendlySelected{}, HudEnemy{}, HudEnemySelected{}, HudNeutral{},
        HudNeutralSelected{};
    ClassColors Class{}, ClassLight{}, ClassDark{}, ClassDarkX{}, ClassTextBox{}, ClassPortrait{};
    std::shared_ptr<engine::Sprite> ClassArcherIcon{}, ClassFighterIcon{}, ClassMageIcon{}, ClassPriestIcon{},
        ClassRogueIcon{};
    engine::Color ColorStat{}, ColorStatBack{}, ColorStatBuff{}, ColorStatBuffBack{}, ColorStatDebuff{},
        ColorStatDebuffBack{};
    engine::Color RenownStarDisabled{}, RenownStarActive{};
    std::shared_ptr<engine::Material> TitleFontPreset{}, TitleFontPresetGold{}, TitleFontPresetSilver{};
    std::shared_ptr<engine::Sprite> TitleBanner{}, TitleBannerGold{}, BadgePotion{}, BadgeWar{};
    std::shared_ptr<engine::Sprite> IconAreaRadius1{}, IconAreaRadius2{};  // the area that a card reaches
    std::shared_ptr<engine::Sprite> Circle{}, CircleBroken{};              // on the ground, below a figure
    std::shared_ptr<engine::Sprite> ButtonBackGlowFull{},
        ButtonBackGlowHalf{};  // Full: behind a single button; Half: behind one of two
    std::shared_ptr<engine::Sound> CombatStinger{}, WinStinger{}, LoseStinger{}, GameSummaryWinMusic{},
        GameSummaryLoseMusic{};
    engine::Ref<engine::Object> CardDrawPopup{}, PopupXP{}, PopupRenown{}, PopupLevelUp{};
    engine::Ref<engine::Object> HiddenEventsGUI{}, HiddenOptionsGUI{};

    engine::Color GetClassColor(HeroClass hero, bool dark) const;
    engine::Color GetClassColorLight(HeroClass hero) const;
    engine::Color GetClassColorTextBox(HeroClass hero) const;
    engine::Color GetClassColorPortrait(HeroClass hero) const;
    engine::Color GetClassColorEq(HeroClass hero) const;
    std::shared_ptr<engine::Sprite> GetClassIcon(HeroClass hero) const;  // null for None and All

    void OnCreated() override;
    void OnEnabled() override;
    void OnStarted() override { Known().Raise(*this); }
};
ENUM_NAMES(GameConfig::ScreenSize, Normal, Small, Big)
