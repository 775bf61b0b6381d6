#pragma once
#include "engine/core/Color.h"
#include "gui/elements/GUIElement.h"
#include "screens/collection/HeroFigure.h"

#include <memory>

class GUIButton;
class HeroStatsPanel;
class InjuryPanel;
class PanelDeckManagerEdit;
class ServerHero;
namespace engine {
class Label;
}

// One of the three heroes of the deck in the editor: his figure, his numbers, and buttons, which call the
// editor above it.
class HeroSlot : public GUIElement {
  public:
    using Part = engine::Ref<engine::Object>;

    // ---- set in the layout ----
    int SlotID = 0;  // 0 to 2, as in the deck
    engine::Ref<engine::Label> NoHeroLabel{};
    engine::Ref<HeroStatsPanel> InfoPanel{};  // if not set, the first panel below this object
    engine::Ref<InjuryPanel> Injuries{};
    engine::Ref<GUIButton> ButtonGear{}, ButtonSwitch{};
    engine::Ref<GUIButton> ButtonSelectHeroModel{};  // lies over the figure and colours its shadow
    Part ButtonPanel{};                              // the row of buttons
    Part StarCards{}, StarGear{}, WarnCards{}, WarnGear{};
    Part ShadowCanvas{};  // a template
    engine::Color ShadowSelectColor{};
    float InjuredModelShade = 0.5F;  // brightness
    float ModelScale = 1;

    // ---- what the editor calls ----
    void SetHero(const std::shared_ptr<ServerHero>& hero);  // null empties the slot
    void Clear() { _hero = nullptr; }                       // the figure stays until the next hero is set
    const std::shared_ptr<ServerHero>& Hero() const { return _hero; }
    void Select(bool select);
    void ShowNumbers();  // with the bonuses of the hero's gear
    void Refresh();
    void DimModel(bool dim);
    void HeroUpdated(const ServerHero& hero);

    // ---- buttons ----
    void ClickShowCards() {}
    void ClickShowGear();
    void ClickShowInfo();
    void ClickSwitchHero();

    void DoStart() override;

  private:
    PanelDeckManagerEdit* Editor() const;

    std::shared_ptr<ServerHero> _hero{};
    HeroFigure _figure{};
    bool _selected = false;
};
