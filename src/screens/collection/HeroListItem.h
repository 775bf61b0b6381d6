#pragma once
#include "engine/core/Color.h"
#include "engine/core/Routine.h"
#include "gui/lists/ListItem.h"
#include "screens/collection/HeroFigure.h"

#include <memory>

class GUIButton;
class InjuryPanel;
class ServerHero;
namespace engine {
class Label;
}

// One of the player's heroes in the editor, to be put into a deck. All figures carry the tag "selectList".
class HeroListItem : public ListItem {
  public:
    // ---- set in the layout ----
    engine::Ref<engine::Label> Name{};
    engine::Color DisabledColor{};  // colour of the name while the hero can't be chosen
    engine::Ref<engine::Object> ModelAnchor{};
    engine::Ref<engine::Object> BackShadowSprite{};  // a template
    engine::Ref<GUIButton> Button{};
    engine::Ref<InjuryPanel> Injuries{};
    float ModelScale = 1;

    std::shared_ptr<ServerHero> Hero{};

    void OnEnabledChange(bool enabled) override;
    void OnShow() override;
    void OnHide() override;
    void DoSetDisplayObject(const ListObject& object, int totalCount) override;
    void RefreshDisplayObject() override {}
    void Click() override;

    engine::Routine DelayShowModel(float delay);  // seconds

  private:
    HeroFigure _figure{};
};
