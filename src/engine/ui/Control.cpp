/*
 * Shows the state of buttons and sliders, and turns a finger's presses into clicks and values.
 * Control's pointer handlers set _pressed and _inside; ShowLook derives the look from them and
 * from the groups above, and ChangeLook shows it as a tint, an animation or a picture. A slider
 * works both ways: Follow turns the finger's place into a value, SetValue clamps it, and Show
 * moves the fill and the handle. The standard colours must be loaded before controls are created,
 * since each control copies them then.
 */
#include "engine/ui/Control.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/data/Unicode.h"
#include "engine/render/Sprite.h"
#include "engine/ui/ColorBlockFields.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/Image.h"

#include <algorithm>
#include <cmath>

namespace engine {

AUTHORED(Control, Component, Mode, TargetGraphic)
    .Property("Interactable", &Control::Interactable, &Control::SetInteractable)
    .Property("Colors", &Control::Colors, &Control::SetColors);
AUTHORED(Button, Control, Click, Press);
AUTHORED(Slider, Control, Fill, Handle, Changed, WholeNumbers)
    .Property("Minimum", &Slider::Minimum, &Slider::SetMinimum)
    .Property("Maximum", &Slider::Maximum, &Slider::SetMaximum)
    .Property("Value", &Slider::Value, &Slider::SetValue);

namespace {

ColorBlock standard;

// A pointer to the member, so that Of can read and LoadStandard can write through the same choice.
constexpr Color ColorBlock::*ColorOf(Look look) {
    return look == Look::Normal        ? &ColorBlock::Normal
           : look == Look::Highlighted ? &ColorBlock::Highlighted
           : look == Look::Pressed     ? &ColorBlock::Pressed
                                       : &ColorBlock::Disabled;
}

// Tints a part of a control and all below it, except other controls and what is on them.
void TintParts(const Object& part, Color tint, float seconds) {
    if (part.Get<Control>()) return;
    for (Graphic* graphic : part.GetAll<Graphic>()) graphic->FadeTint(tint, seconds);
    for (const Object* child : part.Children()) TintParts(*child, tint, seconds);
}

std::string Ending(Look look) { return look == Look::Normal ? "" : "_" + ToLower(EnumName(look)); }

// From Pressed to Disabled, "button_pressed" is cut to "button" and becomes "button_disabled". A
// picture whose own name ends like a look loses that ending too.
void ShowPicture(Graphic& target, Look look) {
    auto* image = dynamic_cast<Image*>(&target);
    if (!image || !image->Sprite()) return;
    // The picture may already be that of another look: drops the look's ending from its name.
    std::string name = image->Sprite()->Title;
    for (const Look other : EnumValues<Look>())
        if (other != Look::Normal && name.ends_with(Ending(other)))
            name.resize(name.size() - Ending(other).size());
    image->SetSprite(Sprite::Load(name + Ending(look)));
}

}  // namespace

// ---- colours ----------------------------------------------------------------------------------------------

const Color& ColorBlock::Of(Look look) const { return this->*ColorOf(look); }

const ColorBlock& ColorBlock::Standard() { return standard; }

void ColorBlock::LoadStandard() {
    Guard("the looks of buttons", [] {
        const Node file = ReadNode("styles/buttons.xml");
        file.AllowOnly({"Normal", "Highlighted", "Pressed", "Disabled"});
        // Each look needs its colour: the first that is missing or unreadable ends the loading,
        // and the looks before it keep their new colours. Multiplier and FadeTime do not come from
        // the file.
        for (const Look look : EnumValues<Look>()) {
            const std::string* text = file.Attribute(EnumName(look));
            const auto color = text ? Color::Parse(*text) : std::nullopt;
            if (!color) throw AuthoredError(file, "there is no colour for " + EnumName(look));
            standard.*ColorOf(look) = *color;
        }
    });
}

// ---- control ----------------------------------------------------------------------------------------------

void Control::SetInteractable(bool interactable) {
    if (interactable == _interactable) return;
    _interactable = interactable;
    // A control that becomes interactable counts as new: the player may not have looked at it before.
    if (auto* hears = dynamic_cast<HearsClick*>(this))
        interactable ? hears->There.Begin() : hears->There.End();
    ShowLook(false);
}

bool Control::IsInteractable() const {
    if (!_interactable) return false;
    for (const Object* object = &Host(); object; object = object->Parent())
        for (const auto* group : object->GetAll<CanvasGroup>())
            if (group->IsOn() && !group->Interactable()) return false;
    return true;
}

void Control::SetColors(const ColorBlock& colors) {
    _colors = colors;
    ShowLook(true);
}

// A press that has slid off the control shows Highlighted, and Pressed again when it comes back.
// Without a press the look is Normal even with the finger inside, which is why entering and
// leaving show the look again only while _pressed.
Look Control::CurrentLook() const {
    if (!IsInteractable()) return Look::Disabled;
    return _pressed && _inside ? Look::Pressed : _pressed ? Look::Highlighted : Look::Normal;
}

void Control::ShowLook(bool instant) {
    if (IsWorking()) ChangeLook(CurrentLook(), instant);
}

void Control::ChangeLook(Look look, bool instant) {
    if (Animator* animator = Mode == LookMode::Animation ? Host().Get<Animator>() : nullptr)
        animator->Play(EnumName(look));
    if (!TargetGraphic) return;
    const Color color = _colors.Of(look);
    // The multiplier leaves alpha alone: 2 turns a red of 0.4 into 0.8, but makes nothing more
    // opaque.
    const float m = _colors.Multiplier;
    const Color tint{color.R * m, color.G * m, color.B * m, color.A};
    const float seconds = instant ? 0 : _colors.FadeTime;
    if (Mode == LookMode::Tint) TargetGraphic->FadeTint(tint, seconds);
    if (Mode != LookMode::Pictures) return;
    ShowPicture(*TargetGraphic, look);
    for (Object* part : TargetGraphic->Host().Children()) TintParts(*part, tint, seconds);
}

void Control::OnEnabled() {
    Fingertip::Add(*this);
    ShowLook(true);
}

void Control::OnDisabled() {
    Fingertip::Remove(*this);
    // The release may not reach a control that is off; with both flags left set, it could come
    // back looking pressed.
    _pressed = _inside = false;
}

void Control::OnFieldsWritten() {
    if (!TargetGraphic) TargetGraphic = Host().Get<Graphic>();
    ShowLook(true);
}

void Control::OnPointerDown(const PointerEvent&) {
    _pressed = true;
    ShowLook(false);
}

void Control::OnPointerUp(const PointerEvent&) {
    _pressed = false;
    ShowLook(false);
}

void Control::OnPointerEnter(const PointerEvent&) {
    _inside = true;
    if (_pressed) ShowLook(false);
}

void Control::OnPointerExit(const PointerEvent&) {
    _inside = false;
    if (_pressed) ShowLook(false);
}

// ---- button -----------------------------------------------------------------------------------------------

void Button::OnEnabled() {
    Control::OnEnabled();
    There.Begin();
}

void Button::OnDisabled() {
    Control::OnDisabled();
    There.End();
}

void Button::OnPointerClick(const PointerEvent&) {
    if (IsWorking() && IsInteractable()) Click.Raise();
}

void Button::Press() { OnPointerClick({}); }

// ---- slider -----------------------------------------------------------------------------------------------

void Slider::SetRange(float minimum, float maximum) {
    _minimum = minimum;
    _maximum = maximum;
    SetValue(_value);
    // SetValue returns early when the value still fits, yet its place in the range may have moved:
    // 5 is at 0.5 in 0 to 10 and at 0.25 in 0 to 20. So Show is called here too.
    Show();
}

void Slider::SetValue(float value) {
    if (WholeNumbers) value = std::nearbyint(value);
    // std::clamp needs its bounds in order; a maximum below the minimum gives the minimum. The
    // range must be set before the value: 5 set while the maximum is still 1 becomes 1.
    value = std::clamp(value, _minimum, std::max(_minimum, _maximum));
    if (value == _value) return;
    _value = value;
    Show();
    Changed.Raise(value);
}

void Slider::OnFieldsWritten() {
    Control::OnFieldsWritten();
    Show();
}

void Slider::Show() {
    // 3 in a range of 2 to 6 gives 0.25; an empty range gives 0 instead of a division by 0.
    const float part = _maximum > _minimum ? (_value - _minimum) / (_maximum - _minimum) : 0;
    if (RectTransform* fill = Fill ? Fill->Rect() : nullptr)
        fill->SetAnchors({0, fill->AnchorMin().y}, {part, fill->AnchorMax().y});
    if (RectTransform* handle = Handle ? Handle->Rect() : nullptr)
        handle->SetAnchors({part, handle->AnchorMin().y}, {part, handle->AnchorMax().y});
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    // A press on the handle does not move it. A press on the bar moves the handle to the finger.
    if (!Handle || !event.Hit || !event.Hit->IsBelow(*Handle)) Follow(event);
}

void Slider::OnDrag(const PointerEvent& event) { Follow(event); }

void Slider::Follow(const PointerEvent& event) {
    // The anchors that Show sets are parts of the handle's parent, so the finger is measured on
    // that same rectangle.
    const RectTransform* track = Handle && Handle->Parent() ? Handle->Parent()->Rect() : Host().Rect();
    if (!track || !IsInteractable() || track->Size().x <= 0) return;
    // On a track from -100 to 100, a finger at 50 gives 0.75, and so 7.5 in a range of 0 to 10. A
    // finger beyond an end gives the value of that end.
    const float part =
        (track->ToLocal({event.Position, track->Position().z}).x - track->Local().Min.x) / track->Size().x;
    SetValue(_minimum + std::clamp(part, 0.f, 1.f) * (_maximum - _minimum));
}

}  // namespace engine
