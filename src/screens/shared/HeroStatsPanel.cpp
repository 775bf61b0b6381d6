#include "screens/shared/HeroStatsPanel.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "gui/counters/GUILevelBadge.h"
#include "gui/counters/GUILevelBar.h"
#include "gui/elements/ColorGroup.h"
#include "gui/elements/ImageColorModifier.h"
#include "gui/elements/Switch.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/Injuries.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

#include <algorithm>

AUTHORED(HeroStatsPanel, GUIElement, ArmorShowHighestOnly, ArmorShowIcons, ColorCodeStats, LifeShowBoth, Name,
         Level, Life, Armor, Damage, Crit, Range, Move, ExtraAttacks, HealGemsLabel, LabelRarityStars,
         LabelRarityStarsShadow, Portrait, ArmorIconBack, LevelBadge, LevelBar, MarkerRareBoss, DetailsPanel,
         HealButton, DamageObject, DamageObjectMelee, DamageObjectRanged, CritObject, DamageIcons,
         DamageIconsBack, ElementsContainer, ElementContainers, ColorElementResist, ColorElementWeak,
         ClassColorElements, ClassColorLightElements, ClickHeroCards, ClickHeroGear, ClickHeroInfo,
         ClickHeroSwitch);

namespace {

constexpr int32_t MostMarks = 9;  // the largest number of marks for extra attacks
// Rules of cards whose damage or chance of a critical hit depends on the target: only the server knows how
// much.
constexpr std::string_view Harder = "harder", MoreCritical = "critical";

bool IsPlaying(std::string_view kind) {
    const auto card = BattleBoard::Instance().CardBeingPlayed();
    return card && card->PlaySpecialRules.contains(kind);
}

void Write(const HeroStatsPanel::LabelPart& label, const std::string& text) {
    if (label) label->SetText(text);
}
void Write(const HeroStatsPanel::LabelPart& label, int32_t number) { Write(label, std::to_string(number)); }

struct StatColors {
    engine::Color Text{}, Back{};
};
// `change`: by how much a value has risen since the start of the battle.
StatColors ColorsFor(int32_t change) {
    const GameConfig& look = *GameConfig::Instance;
    if (change > 0) return {look.ColorStatBuff, look.ColorStatBuffBack};
    if (change < 0) return {look.ColorStatDebuff, look.ColorStatDebuffBack};
    return {look.ColorStat, look.ColorStatBack};
}

}  // namespace

void HeroStatsPanel::DoStart() {
    if (ServerCampaign* campaign = Quillvane::GameManager::Campaign())
        campaign->ServerHeroUpdated.Add(this, [this](ServerHero& hero) { HeroUpdated(hero); });
    SetRarityStars(0, -1);
}

void HeroStatsPanel::HeroUpdated(const ServerHero& hero) {
    if (_hero && _hero->ServerHeroID() == hero.HeroID) Refresh();
}

void HeroStatsPanel::SetHero(const ShownHero& hero) {
    _hero = hero;
    Refresh();
}

void HeroStatsPanel::SetHero(const std::string& name, HeroClass heroClass, const std::string& portrait) {
    _hero = {};
    Write(Name, Util::ToRichText(name, "15"));
    const auto sprite = AssetBundleManager::GetPortrait(portrait);
    ShowPortrait(sprite, heroClass);
    // Hides the parts that would still show the last hero's data.
    Switch(MarkerRareBoss, false);
    Switch(ElementsContainer, false);
    Switch(LevelBadge, sprite != nullptr);
    if (LevelBadge) LevelBadge->ShowRank(false);
}

void HeroStatsPanel::Refresh() {
    if (!_hero) return;
    Write(Name, Util::ToRichText(_hero->Name, "15"));
    const auto* unit = dynamic_cast<const GameHero*>(_hero.Get());
    ShowPortrait(unit ? unit->FindPortrait() : AssetBundleManager::GetPortrait(_hero->InGamePortrait),
                 _hero->Class);
    Write(Level, _hero->Level);
    const std::string life = std::to_string(std::max(_hero->Life(), 0));
    Write(Life, LifeShowBoth ? fmt::format("{}/{}", life, _hero->LifeMax()) : life);
    ShowArmor();
    ShowDamage();
    Write(Crit, fmt::format("{}%{}", _hero->Crit() * 5, IsPlaying(MoreCritical) ? "+" : ""));
    Write(Range, _hero->Range());
    if (Range) Range->Host().Parent()->SetActive(_hero->Range() > 0);
    Write(Move, fmt::format("{}+{}", _hero->Move(), _hero->Sprint()));
    const int32_t extraAttacks = _hero->AttacksLeft() - 1;
    Switch(ExtraAttacks, extraAttacks > 0);
    Write(ExtraAttacks, std::string(static_cast<size_t>(std::clamp(extraAttacks, 0, MostMarks)), '+'));
    if (ExtraAttacks && Damage) ExtraAttacks->SetColor(Damage->Color());
    Switch(LevelBadge, true);
    if (LevelBadge) {
        LevelBadge->ShowRank(true);
        LevelBadge->Set(_hero->Level, _hero->Renown);
    }
    if (LevelBar) LevelBar->SetXP(_hero->XP);
    Switch(MarkerRareBoss, _hero->StarBoss);
    ShowClassColors();
    ShowElements();
}

// Without a portrait the name also takes its room.
void HeroStatsPanel::ShowPortrait(const std::shared_ptr<engine::Sprite>& sprite, HeroClass heroClass) {
    if (!Portrait) return;
    Portrait->SetSprite(sprite);
    Portrait->SetColor(sprite ? engine::Color() : GameConfig::Instance->GetClassColor(heroClass, true));
    if (Name) Name->SetMargins(sprite ? glm::vec4(0) : glm::vec4(-136, 0, 0, 0));
}

void HeroStatsPanel::ShowArmor() {
    if (!Armor) return;
    const int32_t melee = _hero->ArmorMelee(), missile = _hero->ArmorMissile();
    if (melee == missile || ArmorShowHighestOnly)
        Write(Armor, std::max(melee, missile));
    else if (ArmorShowIcons)
        Write(Armor, fmt::format("<sprite name=\"melee\">{}\n<sprite name=\"ranged\">{}", melee, missile));
    else
        Write(Armor, fmt::format("{}/{}", melee, missile));
    if (!ColorCodeStats) return;
    const auto [text, back] = ColorsFor(melee + missile - _hero->GetInitialStat(Stat::ArmorMelee) -
                                        _hero->GetInitialStat(Stat::ArmorMissile));
    Armor->SetColor(text);
    if (ArmorIconBack) ArmorIconBack->SetColor(back);
}

void HeroStatsPanel::ShowDamage() {
    const int32_t best = std::max(_hero->DamageMelee(), _hero->DamageMissile());
    const bool strikes = best != 0 || !DamageObject;
    Switch(DamageObject, strikes);
    Switch(CritObject, strikes);
    if (!strikes) return;
    const bool ranged = _hero->DamageMissile() >= _hero->DamageMelee();
    Switch(DamageObjectMelee, !ranged);
    Switch(DamageObjectRanged, ranged);
    const auto card = BattleBoard::Instance().CardBeingPlayed();
    const int32_t extra = card && card->Attack != ServerCard::AttackType::No ? card->AttackValue : 0;
    const int32_t initial = _hero->GetInitialStat(ranged ? Stat::DamageMissile : Stat::DamageMelee);
    const bool isHarder = IsPlaying(Harder);
    Write(Damage, isHarder ? fmt::format("{}+", ServerHero::GetLeastDamage(initial, best, extra))
                           : ServerHero::GenerateDamageString(initial, best, extra));
    if (!ColorCodeStats) return;
    const auto [text, back] = ColorsFor(best + extra + int32_t{isHarder} - initial);
    if (Damage) Damage->SetColor(text);
    if (DamageIconsBack) DamageIconsBack->SetColor(back);
}

void HeroStatsPanel::ShowClassColors() {
    const GameConfig& look = *GameConfig::Instance;
    for (const ImagePart& image : ClassColorElements)
        image->SetColor(look.GetClassColor(_hero->Class, false));
    for (const ImagePart& image : ClassColorLightElements) {
        const engine::Color light = look.GetClassColorLight(_hero->Class);
        if (auto* modifier = image->Host().Get<ImageColorModifier>())
            modifier->SetColor(light);
        else
            image->SetColor(light);
    }
}

void HeroStatsPanel::ShowElements() {
    if (!ElementsContainer) return;
    bool any = false;
    for (size_t i = 0; i < ElementContainers.size(); ++i) {
        const char status = _hero->ElementStatus(static_cast<int32_t>(i));
        engine::Object& element = *ElementContainers[i];
        if (status == ' ') element.SetActive(false);
        if (status != 'i' && status != 'p' && status != 'w') continue;
        any = true;
        element.SetActive(true);
        element.Child(0)->SetActive(status == 'i');
        element.Child(0)->Get<engine::Graphic>()->SetColor(ColorElementResist);
        element.Child(1)->Get<engine::Graphic>()->SetColor(status == 'w' ? ColorElementWeak
                                                                         : ColorElementResist);
    }
    ElementsContainer->SetActive(any);
}

void HeroStatsPanel::AttackFade(bool fade) {
    constexpr engine::Color Grey{0.43F, 0.43F, 0.43F}, DarkGrey{0.34F, 0.34F, 0.34F};
    if (Damage) Damage->SetTint(fade ? Grey : engine::Color());
    for (const ImagePart& icon : DamageIcons) icon->SetTint(fade ? DarkGrey : engine::Color());
}

// Hiding the details makes the panel lower by their height.
void HeroStatsPanel::ShowDetails(bool show) {
    if (!DetailsPanel || DetailsPanel->IsActive() == show) return;
    DetailsPanel->SetActive(show);
    engine::RectTransform& panel = *Host().Rect();
    const float height = DetailsPanel->Rect()->Size().y;
    panel.SetHeight(panel.Size().y + (show ? height : -height));
}

void HeroStatsPanel::SetRarityStars(int32_t rarityMin, int32_t rarityMax) {
    const bool shown = rarityMax >= rarityMin;
    Switch(LabelRarityStars, shown);
    Switch(LabelRarityStarsShadow, shown);
    if (!shown) return;
    const auto stars = [](int32_t rarity) {
        return fmt::format("{}<sprite name=\"cstar\" tint>", rarity + 1);
    };
    Write(LabelRarityStars, stars(rarityMin) + (rarityMin < rarityMax ? "  - " + stars(rarityMax) : ""));
}

void HeroStatsPanel::OnFrame() {
    if (HealButton && _hero && HasToRest(_hero->Injuries))
        Write(HealGemsLabel, ServerHero::GemCostToHeal(_hero->InjuryTime()));
}
