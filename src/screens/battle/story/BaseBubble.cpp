#include "screens/battle/story/BaseBubble.h"

#include "engine/authored/Registry.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"
#include "screens/shared/BoardRoom.h"

#include <algorithm>

AUTHORED(BaseBubble, GUIElement, Bubble, Tail, Offset, CanvasOffset);

namespace {

// Distances from the left or right edge of the screen, as parts of its width. A bubble nearer than EdgeToLean
// leans inwards; farther than EdgeToStandUp it stands upright again.
constexpr float EdgeToLean = 0.25F, EdgeToStandUp = 0.35F;
constexpr float Corner = 46;  // the graphic's corners, where no tail fits

}  // namespace

void BaseBubble::DoAwake() {
    if (Tail) _tailAcross = Tail->Rect()->AnchoredPosition().x;
    Host().SetActive(false);
}

void BaseBubble::OnLateFrame() {
    UpdatePosition();
    DoUpdate();
}

void BaseBubble::Follow(engine::Object* target) {
    _lastPlacement = Placement::None;
    Target = target;
}

void BaseBubble::UpdatePosition() {
    const engine::Camera* camera = engine::Camera::Main();
    const engine::Canvas* canvas = engine::Canvas::Above(Host());
    if (!Target || !camera || !canvas) return;
    const glm::vec2 seen(camera->WorldToViewport(Target->Transform().Position() + Offset));
    Lean(seen.x);
    const glm::vec2 screen = canvas->Host().Rect()->Size();
    const glm::vec2 over = (seen - 0.5F) * screen + CanvasOffset;
    const engine::RectTransform& words = *Bubble->Rect();
    const engine::Rect wanted{over + glm::vec2(words.LocalPosition()) + words.Local().Min, words.Size()};
    const glm::vec2 way = BoardRoom::MakeRoom(Host(), BoardRoom::Rank::Speech, wanted);
    Host().Rect()->SetAnchoredPosition(over + way);
    PointTail(-way.x);
}

void BaseBubble::PointTail(float aside) const {
    if (!Tail) return;
    const engine::RectTransform& rect = *Bubble->Rect();
    const float middle = rect.LocalPosition().x + (rect.Local().Min.x + rect.Local().Max().x) / 2;
    const float reach = std::max(rect.Size().x / 2 - Corner, 0.F);
    const float across = std::clamp(_tailAcross + aside, middle - reach, middle + reach);
    Tail->Rect()->SetAnchoredPosition({across, Tail->Rect()->AnchoredPosition().y});
}

void BaseBubble::Lean(float across) {
    const float edge = _lastPlacement == Placement::Middle ? EdgeToLean : EdgeToStandUp;
    const Placement placement = across < edge       ? Placement::Left
                                : across > 1 - edge ? Placement::Right
                                                    : Placement::Middle;
    if (placement == _lastPlacement) return;
    _lastPlacement = placement;
    engine::RectTransform& rect = *Bubble->Rect();
    const auto hang = [&](glm::vec2 position, float side) {
        rect.SetAnchors({side, 0.5F}, {side, 0.5F});
        rect.SetPivot({side, 0});
        rect.SetAnchoredPosition(position);
    };
    if (placement == Placement::Middle) hang({21, 120}, 0.5F);
    if (placement == Placement::Left) hang({-76, 120}, 0);
    if (placement == Placement::Right) hang({140, 118}, 1);
}
