/*
 * Gathers quads for drawing and tells the canvas what to do again when a graphic or a group
 * changes. Changes to a graphic end in MarkLooks, which has the canvas drawn again, and MarkDirty
 * also asks for a new Build. A group tells the canvas above it about colour and touches, and the
 * controls below it whether they can be used.
 */
#include "engine/ui/Graphic.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/Tween.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Material.h"
#include "engine/ui/Control.h"
#include "engine/ui/QuadMesh.h"

namespace engine {

AUTHORED(Graphic, Component, TakesTouches)
    .Property("Color", &Graphic::Color, &Graphic::SetColor)
    .Property("Material", &Graphic::Material, &Graphic::SetMaterial);
AUTHORED(CanvasGroup, Component)
    .Property("Alpha", &CanvasGroup::Alpha, &CanvasGroup::SetAlpha)
    .Property("Interactable", &CanvasGroup::Interactable, &CanvasGroup::SetInteractable)
    .Property("TakesTouches", &CanvasGroup::TakesTouches, &CanvasGroup::SetTakesTouches);

// Only the last part can grow, which keeps the drawing order: quads of styles A, A, B, A make
// three parts.
void QuadMesh::Add(const QuadStyle& style, std::span<const QuadVertex> corners, Kept own) {
    if (_parts.empty() || _parts.back().Own != own || !(_parts.back().Style == style))
        _parts.push_back({style, own, {}});
    auto& all = _parts.back().Corners;
    all.insert(all.end(), corners.begin(), corners.end());
}

void QuadMesh::Add(const QuadStyle& style, const Rect& place, glm::vec2 uvMin, glm::vec2 uvMax, Color color) {
    const uint32_t tint = Pack(color);
    const glm::vec2 min = place.Min, max = place.Max();
    // The corners go around the rectangle, starting at Min. The third pair runs from 0 to 1 across
    // the rectangle, whatever part of the picture is shown.
    const QuadVertex corners[4] = {{{min, 0}, uvMin, {0, 0}, tint},
                                   {{min.x, max.y, 0}, {uvMin.x, uvMax.y}, {0, 1}, tint},
                                   {{max, 0}, uvMax, {1, 1}, tint},
                                   {{max.x, min.y, 0}, {uvMax.x, uvMin.y}, {1, 0}, tint}};
    Add(style, corners);
}

Graphic::Graphic() : Component(ComponentKind::Graphic) {}
Graphic::~Graphic() = default;

void Graphic::SetColor(engine::Color color) {
    if (color == _color) return;
    _color = color;
    MarkLooks();
}

void Graphic::SetTint(engine::Color tint) {
    if (tint == _tint) return;
    _tint = tint;
    MarkLooks();
}

void Graphic::FadeTint(engine::Color tint, float seconds) {
    if (seconds <= 0 || !Host().IsActiveInTree()) {
        // A running fade has to stop first, or its next step would overwrite the tint set here.
        Tweens::Stop(Host(), "tint");
        SetTint(tint);
        return;
    }
    // The fade starts from the tint of this moment, even halfway through another fade. The Ref
    // lets a step do nothing once the graphic is gone.
    const auto step = [self = Ref<Graphic>(this), from = _tint, tint](float t) {
        if (self) self->SetTint(Lerp(from, tint, t));
    };
    Tweens::Value(Host(), "tint", 0, 1, seconds, step, {.Unscaled = true});
}

void Graphic::OverrideAlpha(std::optional<float> alpha) {
    if (alpha == _alphaOverride) return;
    _alphaOverride = alpha;
    MarkLooks();
}

void Graphic::SetMaterial(std::shared_ptr<engine::Material> material) {
    _material = std::move(material);
    MarkLooks();
}

Color Graphic::DrawnColor() const { return _color * _tint; }

bool Graphic::IsHit(glm::vec3 world) const { return Host().Rect() && Host().Rect()->ContainsWorld(world); }

Rect Graphic::Reach() const { return Host().Rect() ? Host().Rect()->Local() : Rect{}; }

void Graphic::MarkDirty() {
    _dirty = true;
    MarkLooks();
}

void Graphic::MarkLooks() {
    // Without a canvas nobody is told, but _dirty keeps its value for later.
    if (_canvas) _canvas->MarkChanged();
}

CanvasGroup::CanvasGroup() : Component(ComponentKind::Group) {}

void CanvasGroup::SetColor(engine::Color color) {
    if (color == _color) return;
    _color = color;
    TellCanvas();
}

void CanvasGroup::SetInteractable(bool interactable) {
    if (interactable == _interactable) return;
    _interactable = interactable;
    TellControls();
}

void CanvasGroup::SetTakesTouches(bool takes) {
    if (takes == _takesTouches) return;
    _takesTouches = takes;
    TellCanvas();
}

void CanvasGroup::TellSwitched() {
    TellCanvas();
    // A group that leaves its controls usable makes no difference to them when it is switched on
    // or off.
    if (!_interactable) TellControls();
}

void CanvasGroup::TellCanvas() {
    if (Canvas* canvas = Host().GetAbove<Canvas>()) canvas->MarkOrderChanged();
}

void CanvasGroup::TellControls() {
    for (auto* control : Host().GetAllBelow<Control>()) control->ShowLook(false);
}

}  // namespace engine
