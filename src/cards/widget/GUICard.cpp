#include "cards/widget/GUICard.h"

#include "cards/hookins/HookIn.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/render/Sprite.h"
#include "gui/buttons/GUIButton.h"
#include "state/cards/ServerCard.h"

AUTHORED(GUICard, ListItem, CARD_FACE_PARTS, CardShade, CardGlowStatic, TimerCircle, CostCustomContainer,
         CostCustom, NumberTotalReg, NumberTotalUpg, NumberDeck, NumberDeckShadow, NumberArrowsPanel,
         NumberDeckPositionDeck, IconUpgradeNumber, StarImage, PlusImage, MarkerPanel, InfoButton,
         CardBackside, ParticleContainer, PanelHookIn, GlowManager, CardAnimator, Button, DespawnDisable,
         DespawnCanvasGroups, AnchorTop, AnchorMana, AnchorColor, AnchorAttackType, AnchorAttackDamage,
         AnchorNumber, LongPressDuration, ShowUpgradedIfAny, HideInfoButton, EnableClickInfo, Price,
         ClickInfo, OnPressDown, OnPressUp);

// ---- binding ----

void GUICard::DoSetDisplayObject(const ListObject& object, int) {
    Card = object.As<ServerCard>();
    if (Card)
        RefreshDisplayObject();
    else
        engine::LogError("Invalid class of object set on List Item");
    Refresh();
}
void GUICard::RefreshDisplayObject() {
    ShowFace();
    RefreshDynamicValues();
}
void GUICard::RefreshDynamicValues() {}
int GUICard::GetID() const { return Card ? Card->CardID : 0; }

GUICard* GUICard::InstantiateCardOnObject(const engine::Object& source, engine::Object& parent,
                                          float cardWidth) {
    engine::Object& copy = engine::Copy(source, &parent);
    auto* card = copy.Get<GUICard>();
    engine::Check(card, "There is no card on " + source.Name());
    engine::RectTransform& place = *copy.Rect();
    place.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    place.SetAnchoredPosition({0, 0});
    place.SetSizeDelta({cardWidth, 0});
    place.SetLocalScale(1);
    place.SetLocalAngles({0, 0, 0});
    return card;
}
GUICard* GUICard::InstantiateCardOnObjectAndInit(const engine::Object& source, engine::Object& parent,
                                                 float cardWidth, const CardPointer& card, float,
                                                 Function click, Function refresh) {
    GUICard* made = InstantiateCardOnObject(source, parent, cardWidth);
    if (card) made->Init(nullptr, card, 0, 0, {}, std::move(click), std::move(refresh));
    return made;
}

// ---- looks ----

void GUICard::SetGlowing(bool glowing) {
    _glowing = glowing;
    _glowingChanged = true;
}
void GUICard::Glow() {
    if (GlowManager) GlowManager->EnableGlow(true);
}
void GUICard::OnLateFrame() {
    if (!std::exchange(_glowingChanged, false)) return;
    if (GlowManager) GlowManager->EnableGlow(_glowing);
}
void GUICard::ButtonEnabled(bool enabled) {
    if (Button) Button->SetOn(enabled);
}
void GUICard::SetWidth(float width) { Host().Rect()->SetWidth(width); }
void GUICard::SetDisableColor(const engine::Color&) {}
void GUICard::SetShadeColor(const engine::Color& color) {
    if (CardBackground) CardBackground->SetColor(color);
}
void GUICard::UpdateCardNumber(bool, bool, const ServerCard*) {}
void GUICard::UpdateMarkersAnimate(int newValue) {
    if (Card) Card->Markers = newValue;
}
void GUICard::PlayParticles(std::string_view) {}
void GUICard::AwardAsReward(float) {}
void GUICard::Adjust_Minimal(ListItem&, int, int) {}
void GUICard::Adjust_LongList(ListItem&, int, int) {}

bool GUICard::CanPlay(CardPlayer* hero, bool forceDisable, std::string&) { return hero && !forceDisable; }

// ---- clicks and details ----

void GUICard::Click() {
    if (Enabled() && _clickFunction) _clickFunction(*this);
}
bool GUICard::TryClickInfo() { return false; }
void GUICard::ShowCardDetails() {}
void GUICard::OnPressDown() { _longPress = LongPressDuration; }
void GUICard::OnPressUp() { _longPress = -1; }
void GUICard::OnFrame() {}
void GUICard::OnSelectChange(bool selected) {
    if (GlowManager) GlowManager->EnableGlow(selected || _glowing);
}
void GUICard::OnEnabledChange(bool enabled) {
    if (Button) Button->SetInteractable(enabled);
    Refresh();
}

// ---- hook-ins ----

HookIn* GUICard::GetHookIn(std::string_view name) const {
    const auto found = _hookIns.find(name);
    return found == _hookIns.end() ? nullptr : found->second.Get();
}
void GUICard::RegisterHookIn(const std::string& name, HookIn& hookIn) { _hookIns[name] = hookIn; }
void GUICard::ClearHookIns() {
    for (const auto& [name, hookIn] : _hookIns)
        if (hookIn) engine::Destroy(hookIn->Host());
    _hookIns.clear();
}

// ---- use again ----

void GUICard::ResetToStartState() { ClearHookIns(); }
void GUICard::ResetOnSpawn() { ClearHookIns(); }
void GUICard::OnSpawned() {}
void GUICard::OnDespawned() { ResetOnSpawn(); }
void GUICard::Remove() { CardAnimator ? CardAnimator->AnimateRemoval() : ListItem::Remove(); }
void GUICard::SetController(std::shared_ptr<engine::Controller> controller) {
    if (CardAnimator) CardAnimator->Init(std::move(controller));
}
void GUICard::ResetSlide() {
    if (CardAnimator) CardAnimator->Reset();
}
void GUICard::SlideIn(std::function<void()> done) {
    if (CardAnimator)
        CardAnimator->PlaySlideFromRight([done = std::move(done)](GUICardAnimator*) {
            if (done) done();
        });
}
