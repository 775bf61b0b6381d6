/*
 * Holds the look shared across the game and answers questions about the colours and icons of hero
 * classes. On creation, the config that becomes the Instance works out the size of the screen from
 * its pixels and density, and stores it as small, normal or big. The colour getters look up a
 * ClassColors record and lighten the result slightly through Shown, except for equipment, which
 * gets the plain colour.
 */
#include "foundation/look/GameConfig.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Screen.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/Window.h"
#include "engine/sound/Sound.h"
#include "foundation/device/PanelDB.h"
#include "foundation/look/ColorHSL.h"

#include <fmt/format.h>

#include <cmath>

AUTHORED_RECORD(ClassColors, All, Archer, Fighter, Mage, Priest, Rogue);
AUTHORED(GameConfig, Component, InGameMessageDuration, TextDamageColor, TextHealColor, TextRemCardColor,
         HeroHUDCrosshair, HeroHUDCircle, HeroHUDNumbers, HudFriendly, HudFriendlySelected, HudEnemy,
         HudEnemySelected, HudNeutral, HudNeutralSelected, Class, ClassLight, ClassDark, ClassDarkX,
         ClassTextBox, ClassPortrait, ClassArcherIcon, ClassFighterIcon, ClassMageIcon, ClassPriestIcon,
         ClassRogueIcon, ColorStat, ColorStatBack, ColorStatBuff, ColorStatBuffBack, ColorStatDebuff,
         ColorStatDebuffBack, RenownStarDisabled, RenownStarActive, TitleFontPreset, TitleFontPresetGold,
         TitleFontPresetSilver, TitleBanner, TitleBannerGold, BadgePotion, BadgeWar, IconAreaRadius1,
         IconAreaRadius2, Circle, CircleBroken, ButtonBackGlowFull, ButtonBackGlowHalf, CombatStinger,
         WinStinger, LoseStinger, GameSummaryWinMusic, GameSummaryLoseMusic, CardDrawPopup, PopupXP,
         PopupRenown, PopupLevelUp, HiddenEventsGUI, HiddenOptionsGUI);

namespace {

constexpr float UnknownDpi = 150;
constexpr float SmallInches = 7, BigInches = 15;  // the screen's diagonal: small below 7 inches, big above 15
// A share of the way to white: a lightness of 0.5 becomes 0.535.
constexpr float ClassLightening = 0.07F;

// A class without a colour of its own is shown in white, which the lightening leaves unchanged.
engine::Color Shown(const ClassColors& colors, HeroClass hero) {
    const engine::Color* color = colors.Find(hero);
    return ColorExtentions::LightenRelative(color ? *color : engine::Color::White(), ClassLightening);
}

}  // namespace

const engine::Color* ClassColors::Find(HeroClass hero) const {
    // The position is the number of the HeroClass value. All comes last here, although it is the
    // first name in the record above, and None has no colour.
    const engine::Color* const colors[] = {nullptr, &Archer, &Fighter, &Mage, &Priest, &Rogue, &All};
    const auto index = static_cast<size_t>(hero);
    // The pointer leads into this record, so it is valid only as long as the record lives. Callers
    // have to expect null, for None as well as for numbers outside the table.
    return index < std::size(colors) ? colors[index] : nullptr;
}

engine::Ref<GameConfig> GameConfig::Instance;

engine::Event<const GameConfig&>& GameConfig::Known() {
    // Created at the first call, so code that runs before this file's globals are set up can
    // already use the event.
    static engine::Event<const GameConfig&> known;
    return known;
}

void GameConfig::OnCreated() {
    // A further config stops here and neither measures the screen nor adds a line to the panel.
    if (!engine::BecomeInstance(*this)) return;
    const glm::vec2 size = engine::Screen::Size();
    const float dpi = engine::Screen::Dpi();
    // The diagonal in pixels divided by the pixels per inch. A density outside 25 to 1000 is taken
    // as unknown and replaced: 1920 x 1080 at 400 dpi gives about 5.5 inches, while a reported 0
    // gives about 14.7.
    const float inches = std::hypot(size.x, size.y) / (dpi >= 25 && dpi <= 1000 ? dpi : UnknownDpi);
    // The limits themselves, exactly 7 and exactly 15 inches, count as normal.
    DeviceScreenSize = inches < SmallInches ? ScreenSize::Small
                       : inches > BigInches ? ScreenSize::Big
                                            : ScreenSize::Normal;
    PanelDB::AddLine(
        "GUI", fmt::format("Screen Size diagInch={} size={}", inches, engine::EnumName(DeviceScreenSize)));
}

// Keeps the screen on, as players may think for minutes without touching it.
void GameConfig::OnEnabled() { engine::Window::Instance().KeepAwake(); }

engine::Color GameConfig::GetClassColor(HeroClass hero, bool dark) const {
    // The dark variant comes from ClassDarkX; ClassDark serves the equipment colour below.
    return Shown(dark ? ClassDarkX : Class, hero);
}
engine::Color GameConfig::GetClassColorLight(HeroClass hero) const { return Shown(ClassLight, hero); }
engine::Color GameConfig::GetClassColorTextBox(HeroClass hero) const { return Shown(ClassTextBox, hero); }
engine::Color GameConfig::GetClassColorPortrait(HeroClass hero) const { return Shown(ClassPortrait, hero); }
// Skips Shown, so the colour is returned as it is set, without the lightening, but a class without
// one is white here too.
engine::Color GameConfig::GetClassColorEq(HeroClass hero) const {
    const engine::Color* color = ClassDark.Find(hero);
    return color ? *color : engine::Color::White();
}

std::shared_ptr<engine::Sprite> GameConfig::GetClassIcon(HeroClass hero) const {
    switch (hero) {
        case HeroClass::Archer:
            return ClassArcherIcon;
        case HeroClass::Fighter:
            return ClassFighterIcon;
        case HeroClass::Mage:
            return ClassMageIcon;
        case HeroClass::Priest:
            return ClassPriestIcon;
        case HeroClass::Rogue:
            return ClassRogueIcon;
        // None and All have no icon, so callers have to be ready for null.
        default:
            return nullptr;
    }
}
