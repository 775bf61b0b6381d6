/*
 * Fills a list entry with a hero's name, injuries and figure, and passes clicks on to the deck
 * editor. Enabling or disabling the entry changes name colour, figure brightness and button
 * together, while the list's show and hide calls reach only the figure's model.
 */
#include "screens/collection/HeroListItem.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/models/ModelDisplay.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/shared/InjuryPanel.h"
#include "state/cards/ServerHero.h"

AUTHORED(HeroListItem, ListItem, Name, DisabledColor, ModelAnchor, BackShadowSprite, Button, Injuries,
         ModelScale);

void HeroListItem::DoSetDisplayObject(const ListObject& object, int) {
    const auto hero = object.As<ServerHero>();
    // Any other kind of object leaves the entry as it was.
    if (!hero) return;
    Hero = hero;
    Host().SetName("ListHero: " + hero->Name);
    Name->SetText(Util::ToRichText(hero->Name, "15"));
    Injuries->SetHero(hero);
    _figure.Show(hero.get(), *ModelAnchor, *Button,
                 {.Shadow = BackShadowSprite.Get(), .Scale = ModelScale, .Tag = "selectList"});
}

void HeroListItem::OnEnabledChange(bool enabled) {
    Name->SetColor(enabled ? engine::Color() : DisabledColor);
    _figure.TweenBrightness(enabled ? 1 : HeroFigure::DimBrightness);
    Button->SetInteractable(enabled);
}

void HeroListItem::Click() {
    // Enabled is checked here as well as on the button, so a disabled entry never reaches the
    // editor.
    if (Enabled() && PanelDeckManagerEdit::Instance) PanelDeckManagerEdit::Instance->ClickHeroListSlot(Hero);
}

// ---- with the list's filter -------------------------------------------------------------------------------

void HeroListItem::OnShow() {
    // The figure has no model before the first hero is set, or if no displayer existed then.
    if (_figure.Model) _figure.Model->Show(true);
}

void HeroListItem::OnHide() {
    if (_figure.Model) _figure.Model->Show(false);
}

engine::Routine HeroListItem::DelayShowModel(float delay) {
    co_await engine::Seconds(delay);
    OnShow();
}
