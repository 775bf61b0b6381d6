#pragma once
#include "engine/core/Color.h"
#include "engine/core/Event.h"
#include "gui/elements/GUIElement.h"
#include "screens/shared/ShownHero.h"

#include <memory>
#include <string>
#include <vector>

class ColorGroup;
class GUILevelBadge;
class GUILevelBar;
class ServerHero;
namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

// The numbers of a hero, on all screens that show one. A layout may leave out any part.
class HeroStatsPanel : public GUIElement {
  public:
    using Part = engine::Ref<engine::Object>;
    using ImagePart = engine::Ref<engine::Image>;
    using LabelPart = engine::Ref<engine::Label>;

    engine::Event<> OnClickHeroCards{}, OnClickHeroGear{}, OnClickHeroInfo{}, OnClickHeroSwitch{};

    // ---- set in the layout ----
    bool ArmorShowHighestOnly = false, ArmorShowIcons = false;
    bool ColorCodeStats = false;  // marks values that are better or worse than at the start of the battle
    bool LifeShowBoth = false;    // "life/maximum"
    LabelPart Name{}, Level{}, Life{}, Armor{}, Damage{}, Crit{}, Range{}, Move{}, ExtraAttacks{};
    LabelPart HealGemsLabel{}, LabelRarityStars{};
    Part LabelRarityStarsShadow{};  // behind LabelRarityStars
    ImagePart Portrait{}, ArmorIconBack{};
    engine::Ref<GUILevelBadge> LevelBadge{};
    engine::Ref<GUILevelBar> LevelBar{};
    Part MarkerRareBoss{}, DetailsPanel{}, HealButton{};
    Part DamageObject{}, DamageObjectMelee{}, DamageObjectRanged{}, CritObject{};
    std::vector<ImagePart> DamageIcons{};
    engine::Ref<ColorGroup> DamageIconsBack{};
    Part ElementsContainer{};
    std::vector<Part> ElementContainers{};  // by element; each has the mark of immunity, then the element's
                                            // picture
    engine::Color ColorElementResist{}, ColorElementWeak{};
    std::vector<ImagePart> ClassColorElements{}, ClassColorLightElements{};

    // ---- what others call ----
    void SetHero(const ShownHero& hero);
    // Shows only the name and the portrait, or the colour of the class if there is no portrait. The numbers
    // of the last hero stay: hide them with ShowDetails.
    void SetHero(const std::string& name, HeroClass heroClass, const std::string& portrait);
    void Refresh();
    void AttackFade(bool fade);  // greys out the damage
    void ShowDetails(bool show);
    void SetRarityStars(int32_t rarityMin, int32_t rarityMax);  // rarityMin above rarityMax hides them

    void ClickHeroCards() { OnClickHeroCards.Raise(); }
    void ClickHeroGear() { OnClickHeroGear.Raise(); }
    void ClickHeroInfo() { OnClickHeroInfo.Raise(); }
    void ClickHeroSwitch() { OnClickHeroSwitch.Raise(); }

    void DoStart() override;
    void OnFrame() override;

  private:
    void HeroUpdated(const ServerHero& hero);
    void ShowPortrait(const std::shared_ptr<engine::Sprite>& sprite, HeroClass heroClass);
    void ShowArmor();
    void ShowDamage();
    void ShowElements();
    void ShowClassColors();

    ShownHero _hero{};
};
