#include "screens/flow/tutorials/TutorialHint.h"

#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "screens/flow/tutorials/TutorialController.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

AUTHORED(TutorialHint, GUIFollowTarget, Arrow, Words, Side, Distance, Shift, Lower, IsSpare, AsksAgain,
         PutAway);

namespace {

// Whether an object is drawn after another one, and so lies on it.
bool LiesOn(const engine::Object& upper, const engine::Object& lower) {
    if (lower.IsBelow(upper)) return false;
    const engine::Object *branch = &lower, *common = lower.Parent();
    for (; common && !upper.IsBelow(*common); common = common->Parent()) branch = common;
    const engine::Object* other = &upper;
    while (other && other->Parent() != common) other = other->Parent();
    return !common || !other || other->SiblingIndex() > branch->SiblingIndex();
}

// Whether the finger is on this part of a sign, and nothing that takes touches lies on it there. The sign
// itself takes none.
bool IsTouched(const engine::Object& part, glm::vec2 finger) {
    const auto* picture = part.GetBelow<engine::Graphic>();
    if (!picture || !picture->IsHit({finger, 0})) return false;
    const engine::Object* hit = engine::Canvas::HitAny(finger);
    return !hit || !LiesOn(*hit, part);
}

}  // namespace

// Sets the size of the words at once: other hints need it to make room.
void TutorialHint::OnEnabled() {
    engine::Layout::Now(*Words);
    engine::Signpost::Stand();
}

void TutorialHint::OnDisabled() { engine::Signpost::Leave(); }

std::optional<glm::vec2> TutorialHint::PlaceMeant(glm::vec2 finger) const {
    const glm::vec2 place = PlaceToTap();
    if (!AsksForTap || glm::clamp(place, glm::vec2(0), engine::Screen::Size()) != place) return {};
    const bool isMeant = (Arrow && Arrow->IsActive() && IsTouched(*Arrow, finger)) ||
                         (!OffersChoice && IsTouched(*Words, finger));
    return isMeant ? std::optional(place) : std::nullopt;
}

std::optional<glm::vec2> TutorialHint::PlaceToRepeat() const {
    return AsksForTap && AsksAgain ? std::optional(PlaceToTap()) : std::nullopt;
}

void TutorialHint::PutAway() { TutorialController::PutAway(Host()); }

// A pointer over a unit's head means the unit: a tap at the head could hit a tile behind it.
glm::vec2 TutorialHint::PlaceToTap() const {
    const auto* unit = Target ? Target->GetAbove<GameUnit>() : nullptr;
    const engine::Camera* camera = engine::Camera::Main();
    const bool isOverHead = unit && camera && Target == &unit->SpeechPosition();
    return glm::vec2(isOverHead ? camera->WorldToScreen(unit->Middle()) : Host().Transform().Position());
}

void TutorialHint::OnLateFrame() {
    GUIFollowTarget::OnLateFrame();
    if (TargetRect)
        Host().Transform().SetPosition(
            TargetRect->Transform().ToWorld({TargetRect->Rect()->Local().Center() - glm::vec2(0, Lower), 0}));
    if (!engine::Canvas::Above(Host())) return;
    const BoardHint wish = Wish();
    if (Arrow) return Point(wish);
    if (!_authored) _authored = Words->Rect()->AnchoredPosition();
    Words->Rect()->SetAnchoredPosition(wish.Explain(*_authored).Center() - wish.There);
}

BoardHint TutorialHint::Wish() const {
    const engine::Transform& own = Host().Transform();
    BoardHint wish{.Sign = Host(), .Thing = Target.Get(), .Widget = TargetRect.Get()};
    wish.There = glm::vec2(engine::Canvas::Above(Host())->Host().Transform().ToLocal(own.Position()));
    if (TargetRect)
        wish.WidgetSize =
            TargetRect->Rect()->Size() * glm::vec2(TargetRect->Transform().Scale() / own.Scale());
    wish.Words = Words->Rect()->Size();
    if (Arrow) wish.Arrow = Arrow->Rect()->Size();
    wish.IsArrowSeen = Arrow && Arrow->IsActive();
    wish.Side = Side;
    wish.Distance = Distance;
    wish.Shift = Shift;
    wish.IsSpare = IsSpare;
    return wish;
}

void TutorialHint::Point(const BoardHint& wish) {
    constexpr glm::vec2 FarAway{0, 20000};  // moved away instead of deactivated, as inactive words have no
                                            // size
    const std::optional<BoardHint::Stand> found = wish.Point();
    Words->Rect()->SetAnchoredPosition(found ? found->Words.Center() - wish.There : FarAway);
    Arrow->Rect()->SetAnchoredPosition(found ? found->Arrow.Center() - wish.There : FarAway);
    if (found)
        Arrow->Transform().SetLocalAngles({0, 0, glm::degrees(std::atan2(-found->Way.x, found->Way.y))});
}
