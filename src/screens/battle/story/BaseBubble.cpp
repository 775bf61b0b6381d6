#include "screens/battle/story/BaseBubble.h"

#include "engine/authored/Registry.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"
#include "foundation/scene/UtilScene.h"

#include <limits>

AUTHORED(BaseBubble, GUIElement, Bubble, Offset, CanvasOffset);

namespace {

constexpr float EdgeToLean = 0.25F, EdgeToStandUp = 0.35F;  // parts of the screen's width
constexpr float Margin = 12;

bool Overlap(const engine::Rect& a, const engine::Rect& b) {
    return glm::all(glm::lessThan(a.Min, b.Max())) && glm::all(glm::lessThan(b.Min, a.Max()));
}

// The shortest way to where it covers none of them, and stays within the room around the middle.
glm::vec2 WayOut(const engine::Rect& bubble, const std::vector<engine::Rect>& taken, glm::vec2 room) {
    std::vector<float> across{0}, up{0};
    for (const engine::Rect& other : taken) {
        across.insert(across.end(), {other.Max().x - bubble.Min.x, other.Min.x - bubble.Max().x});
        up.insert(up.end(), {other.Max().y - bubble.Min.y, other.Min.y - bubble.Max().y});
    }
    glm::vec2 best(0);
    float shortest = std::numeric_limits<float>::max();
    for (const float x : across)
        for (const float y : up) {
            const glm::vec2 way(x, y);
            const engine::Rect moved{bubble.Min + way, bubble.Size};
            if (glm::length(way) >= shortest || glm::any(glm::lessThan(moved.Min, -room - 1.F)) ||
                glm::any(glm::greaterThan(moved.Max(), room + 1.F)) ||
                std::ranges::any_of(taken, [&](const engine::Rect& other) { return Overlap(moved, other); }))
                continue;
            best = way;
            shortest = glm::length(way);
        }
    return best;
}

}  // namespace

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
    Host().Rect()->SetAnchoredPosition(HeldOnScreen((seen - 0.5F) * screen + CanvasOffset, screen));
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

// On the canvas, from its middle.
std::vector<engine::Rect> BaseBubble::Taken() const {
    std::vector<engine::Rect> taken;
    const engine::Transform& canvas = engine::Canvas::Above(Host())->Host().Transform();
    for (const auto& part : ClearOf) {
        if (!part || !part->IsActiveInTree()) continue;
        const engine::Rect pixels = Util::PixelsOf(*part);
        const glm::vec2 low(canvas.ToLocal({pixels.Min, 0}));
        taken.push_back({low, glm::vec2(canvas.ToLocal({pixels.Max(), 0})) - low});
    }
    return taken;
}

// Words over somebody at the rim are still read.
glm::vec2 BaseBubble::HeldOnScreen(glm::vec2 place, glm::vec2 screen) const {
    const engine::RectTransform& rect = *Bubble->Rect();
    const glm::vec2 low = place + glm::vec2(rect.LocalPosition()) + rect.Local().Min;
    const glm::vec2 room = screen * 0.5F - Margin;
    glm::vec2 inwards = -glm::max(low + rect.Size() - room, glm::vec2(0));
    inwards += glm::max(-room - low, glm::vec2(0));
    return place + inwards + WayOut({low + inwards, rect.Size()}, Taken(), room);
}
