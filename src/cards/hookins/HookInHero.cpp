/*
 * Fills the hero panel of a card from its HeroCard record and hides the panel if the card holds no
 * hero. Refresh sets level and bars, then calls ShowStrength for the numbers and EnabledRefresh
 * for their color; both can also be called alone when just that part changes. The glow is
 * separate: StartGlow and ContinueGlow drive the animator through its "State" value.
 */
#include "cards/hookins/HookInHero.h"

#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/sound/AudioUtil.h"
#include "gui/counters/GUILevelBadge.h"
#include "gui/counters/GUILevelBar.h"
#include "gui/elements/Switch.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ServerHero.h"

AUTHORED(HookInHero, HookIn, LevelBadge, SliderXP, SliderRenown, LabelDamage, LabelArmor, LabelLife,
         DamageSword, DamageArrow, Glow, SoundGlow0, SoundGlow1, LabelsColor, PlayGlowSound0, PlayGlowSound1);

void HookInHero::Refresh() {
    // Both bars are hidden first, so that one shown for an earlier card does not stay. They come
    // back only for an owned hero whose card asks for them.
    SliderXP->Host().SetActive(false);
    SliderRenown->Host().SetActive(false);
    const auto card = std::dynamic_pointer_cast<HeroCard>(_card ? _card->Card : nullptr);
    Host().SetActive(card && card->Hero);
    if (!card || !card->Hero) return;
    const ServerHero& hero = *card->Hero;
    LevelBadge->Host().SetActive(hero.Owned);
    if (hero.Owned) {
        LevelBadge->Set(hero.Level, hero.Renown);
        if (card->ShowBarXP) {
            SliderXP->Host().SetActive(true);
            SliderXP->StopAndSetXP(hero.XP);
        }
        if (card->ShowBarRenown) {
            SliderRenown->Host().SetActive(true);
            SliderRenown->StopAndSetXP(hero.RenownXP);
        }
    }
    ShowStrength();
    EnabledRefresh();
}

void HookInHero::ShowStrength() {
    // Looks the hero up again, since a caller may come here without going through Refresh.
    const auto card = std::dynamic_pointer_cast<HeroCard>(_card ? _card->Card : nullptr);
    if (!card || !card->Hero) return;
    const ServerHero& hero = *card->Hero;
    const std::string melee = std::to_string(hero.ArmorMelee()),
                      missile = std::to_string(hero.ArmorMissile());
    LabelDamage->SetText(hero.GenerateDamageString());
    // Equal values count as ranged: 3 melee and 3 missile damage show the arrow.
    const bool isArcher = hero.DamageMissile() >= hero.DamageMelee();
    Switch(DamageSword, !isArcher);
    Switch(DamageArrow, isArcher);
    // Equal armor is written once: 4 and 4 give "4", while 4 and 6 give "4/6", melee first.
    LabelArmor->SetText(melee == missile ? melee : melee + "/" + missile);
    LabelLife->SetText(std::to_string(hero.Life()));
}

void HookInHero::EnabledRefresh() {
    // A panel without a card gets the color of an enabled one.
    const engine::Color color =
        !_card || _card->Enabled() ? LabelsColor : ColorExtentions::Lighten(LabelsColor, -0.4f);
    for (const auto& label : {LabelDamage, LabelArmor, LabelLife}) label->SetColor(color);
}

void HookInHero::StartGlow() {
    // Switched off and on again, so that a call during a running glow does not find it on already.
    Glow->SetOn(false);
    Glow->SetOn(true);
    Glow->SetInt("State", 0);
}
void HookInHero::ContinueGlow() { Glow->SetInt("State", 1); }
void HookInHero::PlayGlowSound0() { AudioUtil::PlayClip2D(SoundGlow0, 1); }
void HookInHero::PlayGlowSound1() { AudioUtil::PlayClip2D(SoundGlow1, 1); }
