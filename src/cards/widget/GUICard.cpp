/*
 * Binds a card widget to a record and handles its looks, presses and hook-ins. Binding clears what
 * the last record left behind, stores the new one and then refreshes, since the widget is reused
 * for many cards. Changes of the glow are only noted in flags and reach the glow manager in the
 * late frame, while selection sets it at once. A press starts a countdown that OnFrame runs down
 * until the details open.
 */
#include "cards/widget/GUICard.h"

#include "cards/CardBoxes.h"
#include "cards/hookins/HookIn.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/scene/ParticlePlayer.h"
#include "foundation/look/GameConfig.h"
#include "gui/buttons/GUIButton.h"
#include "state/cards/HeroCard.h"
#include "state/player/GameOptions.h"

AUTHORED(GUICard, ListItem, CARD_FACE_PARTS, CardShade, CardGlowStatic, TimerCircle, CostCustomContainer,
         CostCustom, NumberTotalReg, NumberTotalUpg, NumberDeck, NumberDeckShadow, NumberArrowsPanel,
         NumberDeckPositionDeck, IconUpgradeNumber, StarImage, PlusImage, MarkerPanel, InfoButton,
         CardBackside, FaceMaterial, ParticleContainer, PanelHookIn, GlowManager, CardAnimator, Button,
         DespawnDisable, DespawnCanvasGroups, AnchorTop, AnchorMana, AnchorColor, AnchorAttackType,
         AnchorAttackDamage, AnchorNumber, ShowUpgradedIfAny, HideInfoButton, EnableClickInfo, Price,
         ClickInfo, OnPressDown, OnPressUp);

namespace {

// 715 / 500 is 1.43, so a card 300 wide is 429 high.
constexpr float Shape = 715.0f / 500;  // height of a card divided by its width

}  // namespace

// ---- binding ----

void GUICard::DoSetDisplayObject(const ListObject& object, int) {
    // Stopped before Card changes, or the running pip animation would carry on with the new
    // record.
    _markers.Stop();
    if (CardShade) CardShade->Host().SetActive(false);
    if (CardGlowStatic) CardGlowStatic->Host().SetActive(false);
    SetGlowing(false);
    // An object of another class leaves Card null: the error is logged, GetID gives 0 and the
    // details stay shut.
    Card = object.As<ServerCard>();
    if (Card)
        RefreshDisplayObject();
    else
        engine::LogError("Invalid class of object set on List Item");
    Refresh();
}
int GUICard::GetID() const { return Card ? Card->CardID : 0; }

bool GUICard::OnlyLeadsOn() const { return CardAnimator && !CardAnimator->IsFaceUp; }

GUICard* GUICard::InstantiateCardOnObject(const engine::Object& source, engine::Object& parent,
                                          float cardWidth) {
    engine::Object& copy = engine::Copy(source, &parent);
    auto* card = copy.Get<GUICard>();
    engine::Check(card, "There is no card on " + source.Name());
    engine::RectTransform& place = *copy.Rect();
    place.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    place.SetAnchoredPosition({0, 0});
    // The height stays 0 here; OnLateFrame derives the height of a separate Content from the
    // width.
    place.SetSizeDelta({cardWidth, 0});
    place.SetLocalScale(1);
    place.SetLocalAngles({0, 0, 0});
    return card;
}
GUICard* GUICard::InstantiateCardOnObjectAndInit(const engine::Object& source, engine::Object& parent,
                                                 float cardWidth, const CardPointer& card, float floatSpeed,
                                                 Function click, Function refresh) {
    GUICard* made = InstantiateCardOnObject(source, parent, cardWidth);
    // The order matters. FloatEnable comes first because Init writes float values only while
    // floating is on, and AdjustFloatSpeed comes last because it scales the random speed that Init
    // picks.
    if (GUICardAnimator* animator = made->CardAnimator.Get()) {
        if (floatSpeed <= 0) animator->FloatEnable(false);
        animator->Init();
        animator->AdjustFloatSpeed(floatSpeed);
    }
    if (card) made->Init(nullptr, card, 0, 0, {}, std::move(click), std::move(refresh));
    return made;
}

// ---- looks ----

void GUICard::SetGlowing(bool glowing) {
    // Only noted here, so several changes within a frame cost one call to the glow manager, with
    // the last value.
    _glowing = glowing;
    _glowingChanged = true;
}
void GUICard::Glow() {
    // Leaves _glowing as it is, so the next noted change or selection decides again whether the
    // glow stays.
    if (GlowManager) GlowManager->EnableGlow(true);
}
void GUICard::OnLateFrame() {
    // The exchange clears the flag as it reads it. A selected card keeps its glow even when
    // _glowing is false.
    if (std::exchange(_glowingChanged, false) && GlowManager) GlowManager->EnableGlow(_glowing || Selected());
    // Lists turn the content around a point within the card, so its height has to fit its width.
    if (!Content || Content == &Host()) return;
    engine::RectTransform& place = *Content->Rect();
    const float height = Host().Rect()->Size().x * Shape;
    // Compared first, so the size is written only when the width has changed and not in each
    // frame.
    if (place.SizeDelta().y != height) place.SetSizeDelta({place.SizeDelta().x, height});
}
void GUICard::ButtonEnabled(bool enabled) {
    if (Button) Button->SetOn(enabled);
}
void GUICard::SetWidth(float width) {
    // A layout group goes by the preferred width, and the rect is set for places without one.
    if (auto* element = Host().Get<engine::LayoutElement>()) element->SetPreferredWidth(width);
    Host().Rect()->SetWidth(width);
}
void GUICard::SetDisableColor(const engine::Color& color) {
    if (!Button) return;
    engine::ColorBlock colors = Button->Colors();
    colors.Disabled = color;
    Button->SetColors(colors);
}
// Shades the parts of a face that is built from them, since they cover the background.
void GUICard::ShadeParts(const engine::Color& color) {
    const engine::Object* parts = CardBackground ? CardBackground->Host().Child(0) : nullptr;
    if (auto* all = parts ? parts->Get<engine::CanvasGroup>() : nullptr) all->SetColor(color);
}
void GUICard::SetShadeColor(const engine::Color& color) {
    if (CardBackground) CardBackground->SetColor(color);
    ShadeParts(color);
    if (!CostCustom || !CostCustomContainer) return;
    // Stored once, before the first tint. Each shade multiplies these authored colours, not the
    // ones on screen: shading by 0.5 twice gives 0.5 and not 0.25, and white brings the authored
    // look back.
    if (!_badgeLook) _badgeLook = {CostCustom->Color(), CostCustomContainer->Color(), CostCustom->Material()};
    const bool isShaded = color != engine::Color::White();
    const GameConfig* config = GameConfig::Instance.Get();
    CostCustom->SetColor(_badgeLook->Text * color);
    CostCustom->SetMaterial(isShaded && config ? config->TitleFontPreset : _badgeLook->Font);
    CostCustomContainer->SetColor(_badgeLook->Back * color);
}
void GUICard::PlayParticles(std::string_view name) {
    // A name without a matching child plays nothing.
    const engine::Object* particles = ParticleContainer ? ParticleContainer->Find(name) : nullptr;
    if (auto* player = particles ? particles->Get<engine::ParticlePlayer>() : nullptr) player->Play();
}

// ---- clicks and details ----

void GUICard::Click() {
    // A copy: the click may send this card back to the pool, which takes the function from it.
    if (const Function click = _clickFunction; click && Enabled()) click(*this);
}
// The result tells ShowCardDetails whether the tap is dealt with; on false it opens the ordinary
// card box instead.
bool GUICard::TryClickInfo() {
    if (!EnableClickInfo || !Card) return false;
    using enum ServerCard::CardType;
    if (Card->Type == Crate || Card->Type == Pack) {
        CardBoxes::Instance().ShowContents(Card);
        return true;
    }
    if (Card->Type != Hero) return false;
    if (const auto hero = std::dynamic_pointer_cast<HeroCard>(Card))
        CardBoxes::Instance().ShowHero(hero->Hero, hero->ShowAsLevel);
    return true;
}
void GUICard::ShowCardDetails() {
    if (Card && !TryClickInfo()) CardBoxes::Instance().ShowCard(Card, ParentList());
}
// A setting of 0 starts no countdown, since OnFrame ignores values that aren't above 0.
void GUICard::OnPressDown() { _longPress = GameOptions::LongPressSeconds(); }
void GUICard::OnPressUp() { _longPress = -1; }
void GUICard::OnFrame() {
    if (_longPress <= 0) return;
    // Unscaled time, so the wait doesn't depend on the game's speed. With 0.5 s and frames of 0.2
    // s it goes 0.3, 0.1, -0.1 and opens in the third frame; being below 0, it can't open again
    // until the next press.
    _longPress -= engine::Clock::UnscaledDelta();
    // For a card that lies face down the time runs out without showing anything, so a long press
    // can't reveal it.
    if (_longPress > 0 || (CardAnimator && !CardAnimator->IsFaceUp)) return;
    // The press has been used as a long press, so its click is dropped before the box opens.
    engine::Pointer::DropClick();
    ShowCardDetails();
}
void GUICard::OnSelectChange(bool selected) {
    // A card that glows for its own sake stays lit when it is deselected.
    if (GlowManager) GlowManager->EnableGlow(selected || _glowing);
    TellHookIns([=](HookIn& hookIn) { hookIn.SelectChange(selected); });
}
void GUICard::OnEnabledChange(bool enabled) {
    if (Button) Button->SetInteractable(enabled);
    Refresh();
    TellHookIns([](HookIn& hookIn) { hookIn.EnabledRefresh(); });
}

// ---- hook-ins ----

HookIn* GUICard::GetHookIn(std::string_view name) const {
    // The map compares with std::less<>, so a string_view is looked up without building a string.
    const auto found = _hookIns.find(name);
    return found == _hookIns.end() ? nullptr : found->second.Get();
}
// A second hook-in under the same name takes over the entry; the earlier one is not destroyed
// here.
void GUICard::RegisterHookIn(const std::string& name, HookIn& hookIn) { _hookIns[name] = hookIn; }
void GUICard::ClearHookIns() {
    // The map is emptied before anything is destroyed, so code that runs meanwhile finds no
    // hook-in that is about to go.
    for (const auto& [name, hookIn] : std::exchange(_hookIns, {}))
        if (hookIn) engine::Destroy(hookIn->Host());
}
void GUICard::TellHookIns(const std::function<void(HookIn&)>& tell) {
    if (_hookIns.empty()) return;
    const auto all = _hookIns;  // a copy: each call may add or clear hook-ins
    for (const auto& [name, hookIn] : all)
        if (hookIn) tell(*hookIn);
}
