#pragma once
#include "gui/boxes/FadingBox.h"
#include "state/cards/HeroCard.h"

#include <array>
#include <memory>
#include <vector>

class ColorGroup;
class GUICard;
class GUILevelBar;
class InjuryPanel;
class ListItem;
class ServerHero;
namespace engine {
class Image;
class Label;
}  // namespace engine

// One hero in full: who he is, what he can do, and what he lends to his clan. The player can also see his own
// heroes as they will be at the highest level.
class ModalHeroInfoBox : public FadingBox {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    using ImagePart = engine::Ref<engine::Image>;
    using HeroPointer = std::shared_ptr<ServerHero>;
    static constexpr size_t Skills = 3;
    static engine::Ref<ModalHeroInfoBox> Instance;

    // ---- set in the layout ----
    LabelPart HeroName{}, ClassName{};  // HeroName lies on a plate in the colour of the class
    ImagePart PortraitFrame{}, HeroPortrait{};
    engine::Ref<InjuryPanel> Injuries{};
    engine::Ref<GUILevelBar> SliderXP{}, SliderRenown{};
    // To hide StatRange, hide its parent.
    LabelPart StatDamage{}, StatArmor{}, StatLife{}, StatMove{}, StatRange{};
    Part StatDamageImageSword{}, StatDamageImageArrow{};
    // For each skill: the place of its card, and the signs that lie on that card.
    std::vector<Part> SkillCardAnchors{}, SkillCardLocks{}, SkillCardUpgradeReqs{};
    float SkillCardWidth = 240;
    LabelPart ClanCardText{};
    Part ClanDecoUpgrade{}, ClanCardUpgradeReq{};
    LabelPart LabelDisclaimer{};
    engine::Ref<ColorGroup> ButtonToggleMaxLevel{}, ButtonToggleHelp{};  // colours: off, on
    Part PanelHelp{};

    void Show(int32_t heroID);  // a hero whom the player owns
    void Show(const HeroPointer& hero, HeroCard::ShowAs showAs);
    void ClickToggleMaxLevel();
    void ClickToggleHelp();

    void OnBack() override { Hide(); }
    void DoAwake() override { Wake(*this); }

  private:
    void ShowHero();
    void ShowWho(const ServerHero& hero);
    void ShowStats(const ServerHero& hero);
    void ShowSkill(const ServerHero& hero, size_t place);
    void ShowClanCard(const ServerHero& hero);
    void ShowDisclaimer();
    static void ClickCard(ListItem& item);

    HeroPointer _showHero{};
    HeroCard::ShowAs _showAs = HeroCard::ShowAs::Actual;
    bool _showAsMaxLevel = false;
    std::array<engine::Ref<GUICard>, Skills> _skillCards{};
};
