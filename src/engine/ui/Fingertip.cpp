#include "engine/ui/Fingertip.h"

#include "engine/core/Object.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"

#include <algorithm>
#include <vector>

namespace engine {

namespace {

constexpr float Points = 44, PointsOfAScreen = 385;  // width of a fingertip, height of a phone held across
constexpr float KeptPart = 0.8f;  // makes a control that lies on a larger one count as nearer to the finger

std::vector<Ref<Control>> controls;

bool CanBePressed(const Object& object) {
    const auto works = [](const auto* hears) {
        const auto* component = dynamic_cast<const Component*>(hears);
        return component && component->IsWorking();
    };
    return std::ranges::any_of(object.GetAll<HearsClick>(), works) ||
           std::ranges::any_of(object.GetAll<HearsPress>(), works);
}

// The part of the screen that shows an object. Empty unless the object is on a canvas of mode Screen, where a
// unit of the world is a pixel.
Rect PlaceOf(const Object& host) {
    const RectTransform* rect = host.Rect();
    const Canvas* canvas = rect ? Canvas::Above(host) : nullptr;
    if (!canvas || canvas->Mode != CanvasMode::Screen) return {};
    const Rect local = rect->Local();
    const glm::vec2 a(rect->ToWorld({local.Min, 0})), b(rect->ToWorld({local.Max(), 0}));
    const glm::vec2 min = glm::max(glm::min(a, b), glm::vec2(0));
    return {min, glm::max(glm::min(glm::max(a, b), Screen::Size()) - min, glm::vec2(0))};
}

// The distance beside a control, on each axis, at which a tap still counts for the control. It is twice as
// large for a control at an edge of the screen, since there is room for taps on one side only.
glm::vec2 ReachOf(const Rect& place) {
    glm::vec2 lacking = glm::max(Fingertip::Width() - place.Size, 0.f);
    for (int axis = 0; axis < 2; ++axis)
        if (place.Min[axis] > 0 && place.Max()[axis] < Screen::Size()[axis]) lacking[axis] /= 2;
    return lacking;
}

}  // namespace

float Fingertip::Width() { return Screen::Size().y * Points / PointsOfAScreen; }

Object* Fingertip::Meant(glm::vec2 point) {
    Object* hit = Canvas::HitAny(point);
    const Object* under = hit;
    while (under && !CanBePressed(*under)) under = under->Parent();
    const Rect kept = under ? PlaceOf(*under) : Rect{};

    Object* meant = hit;
    float nearest = Width();
    for (const auto& control : controls) {
        if (!control || &control->Host() == under) continue;
        const Rect place = PlaceOf(control->Host());
        if (place.Size.x < 1 || place.Size.y < 1) continue;
        const glm::vec2 edge = glm::clamp(point, place.Min + 0.5f, place.Max() - 0.5f);
        const glm::vec2 away = glm::abs(point - edge);
        const glm::vec2 reach = ReachOf(place);
        const float distance = glm::length(away);
        if (away.x > reach.x + 0.5f || away.y > reach.y + 0.5f || distance >= nearest) continue;
        const bool liesOnIt =
            under && (control->Host().IsBelow(*under) || kept.Contains(place.Center())) &&
            KeptPart * glm::distance(point, place.Center()) < glm::distance(point, kept.Center());
        if ((kept.Size.x > 0 && !liesOnIt) || !control->IsInteractable()) continue;
        // Another widget may cover all but the rim of the control, as a page does its tabs.
        Object* there = Canvas::HitAny(glm::mix(edge, place.Center(), 0.2f));
        if (!there || !there->IsBelow(control->Host())) continue;
        meant = there;
        nearest = distance;
    }
    return meant;
}

void Fingertip::Add(Control& control) { controls.emplace_back(control); }

void Fingertip::Remove(Control& control) {
    std::erase_if(controls, [&](const auto& each) { return !each || each == control; });
}

}  // namespace engine
