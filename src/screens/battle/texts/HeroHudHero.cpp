/*
 * Shows a hero's numbers and signs. UpdateStats hides everything first and then switches on what
 * the hero's present state calls for, so nothing stale stays from the last call. A dead hero keeps
 * only the skull, and the star if it has one.
 */
#include "screens/battle/texts/HeroHudHero.h"

#include "battle/figures/units/GameHero.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"

AUTHORED(HeroHudHero, HeroHud, Life, Power, Skull, CannotTarget, Star, Tip, Animator);

namespace {

constexpr engine::Color Safe{1, 1, 1, 1}, Wounded{1, 0.5F, 0.5F, 1}, Dying{1, 0, 0, 1};
constexpr float TipInside = 5;  // how far the tip lies over the numbers' frame
constexpr int32_t DyingBelow = 15, RacingBelow = 5;

// Divides and rounds up: a quarter of 30 is (30 + 3) / 4 = 8.
int32_t PartOf(int32_t value, int32_t parts) { return (value + parts - 1) / parts; }

// With most at 30, life 8 is Dying, 9 to 15 Wounded and 16 Safe. With most at 100, life 20 is
// within the quarter of 25 but above 15, so still Wounded.
engine::Color ColorOf(int32_t life, int32_t most) {
    if (life <= PartOf(most, 4) && life <= DyingBelow) return Dying;
    return life > PartOf(most, 2) ? Safe : Wounded;
}

// Full life never races, even if it is 5 or less. Half rounds down here and life must lie below
// it, so 15 of 30 is coloured Wounded but has no pulse.
int HeartPulseOf(int32_t life, int32_t most) {
    if (life <= RacingBelow && life < most) return 2;
    return life < most / 2 ? 1 : 0;
}

}  // namespace

void HeroHudHero::DoInit() { HideAll(); }

void HeroHudHero::PointUp(bool up) {
    const float height = Tip->Parent()->Rect()->Size().y;
    Tip->Rect()->SetAnchoredPosition({0, up ? height - TipInside : TipInside});
    Tip->Transform().SetLocalAngles({0, 0, up ? 180 : 0});
}

void HeroHudHero::HideAll() {
    for (const auto& label : {Life, Power}) label->Host().SetActive(false);
    for (const auto& sign : {Skull, CannotTarget, Star}) sign->SetActive(false);
}

void HeroHudHero::UpdateStats() {
    HideAll();
    const GameHero* hero = _gh.Get();
    if (!hero) return;
    const int32_t life = hero->Life();
    Skull->SetActive(life < 1);
    Star->SetActive(hero->StarBoss);
    if (life < 1) return;
    Life->Host().SetActive(!hero->IgnoreDamage);
    Power->Host().SetActive(hero->IsAlly() || hero->Power() > 0);
    Power->SetText(std::to_string(hero->Power()));
    ShowLife(life, hero->LifeMax());
    const bool isAimedAt = hero->IsMarked();
    CannotTarget->SetActive(hero->IsEnemy() && !isAimedAt && hero->HasEffect(HeroEffect::CannotBeAttacked));
}

void HeroHudHero::ShowLife(int32_t life, int32_t most) {
    Life->SetText(std::to_string(life));
    Life->SetColor(ColorOf(life, most));
    if (Animator) Animator->SetInt("HeartPulse", HeartPulseOf(life, most));
}
