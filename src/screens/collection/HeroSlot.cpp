/*
 * Keeps one deck slot's figure, numbers and injuries in step with its hero. SetHero rebuilds the
 * figure but leaves its brightness to Refresh, which derives it from selection and injuries.
 * Updates from the campaign refresh numbers and brightness without building a new figure. Clicks
 * in the info panel go to the editor found above the slot.
 */
#include "screens/collection/HeroSlot.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/shared/HeroStatsPanel.h"
#include "screens/shared/InjuryPanel.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/Injuries.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

AUTHORED(HeroSlot, GUIElement, SlotID, NoHeroLabel, InfoPanel, Injuries, ButtonGear, ButtonSwitch,
         ButtonSelectHeroModel, ButtonPanel, StarCards, StarGear, WarnCards, WarnGear, ShadowCanvas,
         ShadowSelectColor, InjuredModelShade, ModelScale, ClickShowCards, ClickShowGear, ClickShowInfo,
         ClickSwitchHero);

void HeroSlot::DoStart() {
    if (ServerCampaign* campaign = Quillvane::GameManager::Campaign())
        campaign->ServerHeroUpdated.Add(this, [this](ServerHero& hero) { HeroUpdated(hero); });
    if (!InfoPanel) InfoPanel = Host().GetBelow<HeroStatsPanel>(engine::Parts::All);
    if (!InfoPanel) return;
    InfoPanel->OnClickHeroCards.Add(this, &HeroSlot::ClickShowCards);
    InfoPanel->OnClickHeroGear.Add(this, &HeroSlot::ClickShowGear);
    InfoPanel->OnClickHeroInfo.Add(this, &HeroSlot::ClickShowInfo);
    InfoPanel->OnClickHeroSwitch.Add(this, &HeroSlot::ClickSwitchHero);
}

void HeroSlot::SetHero(const std::shared_ptr<ServerHero>& hero) {
    // Setting the same hero again would rebuild the figure for nothing. Null always passes,
    // because Clear may have emptied _hero while the old figure still stands.
    if (hero && hero == _hero) return;
    _hero = hero;
    if (InfoPanel) {
        InfoPanel->Host().SetActive(hero != nullptr);
        ShowNumbers();
    }
    NoHeroLabel->Host().SetActive(!hero);
    Injuries->Host().SetActive(false);
    Injuries->SetHero(hero);
    _figure.Show(hero.get(), Host(), *ButtonSelectHeroModel,
                 {.Shadow = ShadowCanvas.Get(), .Scale = ModelScale});
}

void HeroSlot::ShowNumbers() {
    if (!InfoPanel || !_hero) return;
    const PanelDeckManagerEdit* editor = Editor();
    const ServerDeck* deck = editor ? editor->CurrentDeck.get() : nullptr;
    // The gear comes from the editor's current deck by SlotID; without a deck the hero is shown as
    // he is.
    InfoPanel->SetHero(deck ? _hero->Wearing(deck->GetHeroEquipment(SlotID)) : _hero);
}

// ---- its light --------------------------------------------------------------------------------------------

void HeroSlot::Refresh() {
    const bool injured = _hero && HasToRest(_hero->Injuries);
    // Selection wins over injury: a selected hero who has to rest gets 0.3, not InjuredModelShade.
    _figure.TweenBrightness(_selected ? HeroFigure::DimBrightness : injured ? InjuredModelShade : 1);
}

// Sets the brightness directly and leaves _selected alone, so the next Refresh overrides it.
void HeroSlot::DimModel(bool dim) { _figure.TweenBrightness(dim ? HeroFigure::DimBrightness : 1); }

void HeroSlot::HeroUpdated(const ServerHero& hero) {
    // Heroes are matched by ID, so the update needn't carry the same object that the slot holds.
    if (!_hero || _hero->HeroID != hero.HeroID) return;
    ShowNumbers();
    Refresh();
}

void HeroSlot::Select(bool select) {
    _selected = select;
    if (_figure.Shadow) {
        // While selected, the button has no target graphic, so its own states can't recolour the
        // tinted shadow. Deselecting hands the shadow back before ShowLook applies the button's
        // look.
        ButtonSelectHeroModel->TargetGraphic = select ? nullptr : _figure.Shadow.Get();
        if (select) _figure.Shadow->FadeTint(ShadowSelectColor, 0.1F);
        ButtonSelectHeroModel->ShowLook(false);
    }
    Refresh();
}

// ---- buttons ----------------------------------------------------------------------------------------------

PanelDeckManagerEdit* HeroSlot::Editor() const { return Host().GetAbove<PanelDeckManagerEdit>(); }

void HeroSlot::ClickShowGear() {
    // The editor is looked up at each click; a slot outside an editor ignores it.
    if (auto* editor = Editor()) editor->ShowMainSelection_Gear();
}
void HeroSlot::ClickShowInfo() {
    if (auto* editor = Editor()) editor->ClickHeroInfo(SlotID);
}
void HeroSlot::ClickSwitchHero() {
    if (auto* editor = Editor()) editor->ShowMainSelection_Heroes(SlotID);
}
