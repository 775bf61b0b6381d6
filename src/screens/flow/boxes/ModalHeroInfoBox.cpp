/*
 * Fills a box with one hero's portrait, stats, skill cards and clan card. Show stores the hero and
 * how to present him, opens the box and calls ShowHero, which redraws all the parts. The max-level
 * toggle only flips _showAsMaxLevel and runs ShowHero again, so the parts may receive the hero's
 * MaxLevelVersion while _showHero stays the same. Skill cards are built when first needed, kept in
 * _skillCards and given new contents for later heroes.
 */
#include "screens/flow/boxes/ModalHeroInfoBox.h"

#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "gui/counters/GUILevelBar.h"
#include "gui/elements/ColorGroup.h"
#include "screens/shared/InjuryPanel.h"
#include "screens/shared/ModalCardDisplay.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ClanCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <fmt/format.h>

AUTHORED(ModalHeroInfoBox, GUIElement, HeroName, ClassName, PortraitFrame, HeroPortrait, Injuries, SliderXP,
         SliderRenown, StatDamage, StatArmor, StatLife, StatMove, StatRange, StatDamageImageSword,
         StatDamageImageArrow, SkillCardAnchors, SkillCardLocks, SkillCardUpgradeReqs, SkillCardWidth,
         ClanCardText, ClanDecoUpgrade, ClanCardUpgradeReq, LabelDisclaimer, ButtonToggleMaxLevel,
         ButtonToggleHelp, PanelHelp, ClickToggleMaxLevel, ClickToggleHelp, OnBack);

engine::Ref<ModalHeroInfoBox> ModalHeroInfoBox::Instance;

namespace {

constexpr int32_t MaxLevel = 15, MaxRenown = 3;
constexpr engine::Color Locked{0.5F, 0.5F, 0.5F};

// ShowWho uses this for both the frame and the name plate, so the two differ only in how much they
// are lightened.
engine::Color Pale(const engine::Color& color, float lighter) {
    return ColorExtentions::LightenRelative(ColorExtentions::SaturateRelative(color, -0.8F), lighter);
}

// Shows the sign with the level that the hero needs if `isMissing`, else hides the sign.
void ShowRequirement(const engine::Ref<engine::Object>& sign, bool isMissing, int32_t level) {
    sign->SetActive(isMissing);
    if (auto* label = sign->GetBelow<engine::Label>(engine::Parts::All))
        label->SetText("Level " + std::to_string(level));
}

}  // namespace

void ModalHeroInfoBox::Show(int32_t heroID) {
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    // Without a campaign or a hero of this id nothing happens, and the box stays as it was.
    if (const HeroPointer hero = campaign ? campaign->GetServerHero(heroID) : nullptr)
        Show(hero, HeroCard::ShowAs::Actual);
}

void ModalHeroInfoBox::Show(const HeroPointer& hero, HeroCard::ShowAs showAs) {
    if (!hero) return;
    // The toggle must not carry over from the hero shown before.
    _showAsMaxLevel = false;
    _showHero = hero;
    _showAs = showAs;
    // Both limits must be reached: a hero of level 15 with renown 2 still gets the toggle, since
    // his skills can improve.
    const bool isAtBest = hero->Level >= MaxLevel && hero->Renown >= MaxRenown;
    ButtonToggleMaxLevel->Host().SetActive(showAs == HeroCard::ShowAs::Actual && hero->MaxLevelVersion &&
                                           !isAtBest);
    Host().SetActive(true);
    FadeIn(true);
    ShowHero();
}

void ModalHeroInfoBox::ShowHero() {
    // Each redraw closes the help, also when the player toggles the max level, so the colour of
    // the help button is set back with it.
    PanelHelp->SetActive(false);
    ButtonToggleMaxLevel->SetColor(_showAsMaxLevel ? 1 : 0);
    ButtonToggleHelp->SetColor(0);
    // Falls back to the stored hero if there is no max-level version. The pointer is held in a
    // local because the reference below may point into it for the rest of the method.
    const HeroPointer best = _showAsMaxLevel ? _showHero->MaxLevelVersion : nullptr;
    const ServerHero& hero = best ? *best : *_showHero;
    ShowWho(hero);
    // Injuries come from the stored hero even while his max-level version fills the other parts.
    Injuries->SetHero(_showHero);
    ShowStats(hero);
    for (size_t place = 0; place < SkillCardAnchors.size(); ++place) ShowSkill(hero, place);
    ShowClanCard(hero);
    ShowDisclaimer();
}

void ModalHeroInfoBox::ShowWho(const ServerHero& hero) {
    const auto portrait = AssetBundleManager::GetPortraitHero(hero.Model);
    HeroPortrait->SetSprite(portrait);
    HeroPortrait->Host().SetActive(portrait != nullptr);
    const engine::Color color = GameConfig::Instance->GetClassColorEq(hero.Class);
    PortraitFrame->SetColor(Pale(color, 0.5F));
    HeroName->SetText(Util::ToRichText(hero.Name, "25"));
    // The plate is an image somewhere above the label, and a layout without one is accepted.
    if (auto* plate = HeroName->Host().GetAbove<engine::Image>()) plate->SetColor(Pale(color, 0.3F));
    ClassName->SetText(engine::EnumName(hero.Class));
    ClassName->SetColor(GameConfig::Instance->GetClassColorLight(hero.Class));
    SliderXP->SetXP(hero.XP);
    SliderRenown->SetXP(hero.RenownXP);
}

void ModalHeroInfoBox::ShowStats(const ServerHero& hero) {
    // A range of 1 counts as melee: it shows the sword and hides the range. From 2 on, the arrow
    // and the range appear.
    const bool isRanged = hero.Range() > 1;
    StatDamage->SetText(hero.GenerateDamageString());
    StatDamageImageSword->SetActive(!isRanged);
    StatDamageImageArrow->SetActive(isRanged);
    const int32_t melee = hero.ArmorMelee(), missile = hero.ArmorMissile();
    // Equal values are written once: 3 and 3 give "3", while 3 and 1 give "3/1", melee first.
    StatArmor->SetText(melee == missile ? std::to_string(melee) : fmt::format("{}/{}", melee, missile));
    StatLife->SetText(std::to_string(hero.Life()));
    // The two are not added up: move 4 and sprint 2 read "4+2".
    StatMove->SetText(fmt::format("{}+{}", hero.Move(), hero.Sprint()));
    StatRange->SetText(std::to_string(hero.Range()));
    StatRange->Host().Parent()->SetActive(isRanged);
}

void ModalHeroInfoBox::ShowSkill(const ServerHero& hero, size_t place) {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    // A place needs a slot in _skillCards, a skill of the hero and an unlock level in the rules.
    // The checks on size come before the indexing, since the anchors come from the layout and may
    // outnumber the others.
    const bool isKnown = place < _skillCards.size() && place < hero.LevelSkills.size() &&
                         hero.LevelSkills[place] && rules && place < rules->HeroSkillLevels.size();
    engine::Object& anchor = *SkillCardAnchors[place];
    anchor.SetActive(isKnown);
    if (!isKnown) return;

    // Renown upgrades the skills from the first place on: with renown 2, places 0 and 1 are
    // upgraded and place 2 is not.
    const bool isUpgraded = static_cast<int32_t>(place) < hero.Renown;
    // A separate card object, so the upgrade fields set below do not change the hero's own card.
    const auto skill = std::make_shared<ServerCard>(*hero.LevelSkills[place], false);
    skill->ShowUpgradedIfAny = isUpgraded;
    skill->NumberUpgraded = isUpgraded ? 1 : 0;
    engine::Ref<GUICard>& card = _skillCards[place];
    if (card) {
        card->ForceShowUpgradedIfAny = false;
        card->SetDisplayObject(skill, 0, 0);
    } else {
        card = GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase, anchor,
                                                       SkillCardWidth, skill, 0, &ClickCard, {});
        card->CardAnimator->Enable(false);
        // Placed first in the anchor so that the lock and upgrade signs lie over the card.
        card->Host().MoveToFirst();
    }
    const int32_t unlock = rules->HeroSkillLevels[place];
    const bool hasLevel = hero.Level >= unlock;
    // Only owned heroes have cards greyed for lack of level. An owned hero of level 5 with an
    // unlock at 8 gets a grey card and the sign "Level 8"; a hero who is not owned keeps the
    // bright card but still gets the sign.
    card->SetShadeColor(hero.Owned && !hasLevel ? Locked : engine::Color::White());
    // The max-level view shows no lock at all, whether or not that version counts as owned.
    const bool isLocked = !(hero.Owned && hasLevel) && !_showAsMaxLevel;
    // The lock and upgrade lists are indexed by the place of the anchor, so the layout must give
    // them an entry for each skill shown.
    ShowRequirement(SkillCardLocks[place], isLocked, unlock);
    // Needs an unlocked skill, so this sign and the lock never appear together.
    SkillCardUpgradeReqs[place]->SetActive(!isLocked && !isUpgraded);
}

void ModalHeroInfoBox::ShowClanCard(const ServerHero& hero) {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    // Without rules the level is 0, which a hero of level 0 or more meets, so no requirement is
    // shown.
    const int32_t upgradeLevel = rules ? rules->HeroClanUpgradeLevel : 0;
    const bool hasLevel = hero.Level >= upgradeLevel;
    const ServerCard* card = hero.ClanSupportCard.get();
    // The upgraded text needs the card, the level and upgrade data. The requirement sign below
    // depends on the level alone.
    const bool isUpgraded = card && hasLevel && card->HasUpgradeData;
    ClanCardText->SetText(!card        ? "[missing]"
                          : isUpgraded ? card->TextUpgradeForDisplay()
                                       : card->TextForDisplay());
    ClanDecoUpgrade->SetActive(isUpgraded);
    ShowRequirement(ClanCardUpgradeReq, !hasLevel, upgradeLevel);
}

void ModalHeroInfoBox::ShowDisclaimer() {
    const std::string preview = "Hero stats and skills are a preview of max level with all skills upgraded. ";
    // The text is set in any case, but an actual hero hides it, so the wording for the other modes
    // is never seen with him.
    LabelDisclaimer->Host().SetActive(_showAs != HeroCard::ShowAs::Actual);
    LabelDisclaimer->SetText(preview +
                             (_showAs == HeroCard::ShowAs::Max
                                  ? "Heroes obtained by purchase or reward will start out at level 1."
                                  : "Hero will be obtained as lower level."));
}

// ---- taps -------------------------------------------------------------------------------------------------

void ModalHeroInfoBox::ClickToggleMaxLevel() {
    _showAsMaxLevel = !_showAsMaxLevel;
    ShowHero();
}

void ModalHeroInfoBox::ClickToggleHelp() {
    const bool shows = !PanelHelp->IsActive();
    PanelHelp->SetActive(shows);
    ButtonToggleHelp->SetColor(shows ? 1 : 0);
}

void ModalHeroInfoBox::ClickCard(ListItem& item) {
    // Opens the card as it is displayed, with the upgrade state that ShowSkill gave it.
    if (const auto* card = dynamic_cast<GUICard*>(&item)) ModalCardDisplay::Instance->Show(card->Card);
}
