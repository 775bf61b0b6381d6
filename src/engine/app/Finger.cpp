/*
 * Works out, for scripts that play the client, where an object is on the screen and what a tap
 * there would hit. The hit test starts with Fingertip::Meant and climbs the parents to the first
 * object that hears taps. Collect walks the active objects and passes on those whose own middle
 * answers a tap; Controls lists them, and Rooms also probes outwards from each middle in four
 * directions. Nothing is kept between calls, so the answers hold for the moment of the call.
 */
#include "engine/app/Finger.h"

#include "engine/core/Object.h"
#include "engine/core/Screen.h"
#include "engine/render/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/PointerEvents.h"

#include <algorithm>
#include <functional>

namespace engine::Finger {
namespace {

bool IsOnScreen(glm::vec2 point) {
    const glm::vec2 size = Screen::Size();
    return point.x >= 0 && point.y >= 0 && point.x <= size.x && point.y <= size.y;
}

// A HearsClick counts only if it is a Component that is working; failing that, a working Control
// is enough.
bool HearsTaps(const Object& object) {
    const auto hears = object.GetAll<HearsClick>();
    if (std::any_of(hears.begin(), hears.end(), [](HearsClick* each) {
            const auto* component = dynamic_cast<const Component*>(each);
            return component && component->IsWorking();
        }))
        return true;
    const Control* control = object.Get<Control>();
    return control && control->IsWorking();
}

const Object* Pressed(glm::vec2 point) {
    const Object* hit = Fingertip::Meant(point);
    while (hit && !HearsTaps(*hit)) hit = hit->Parent();
    return hit;
}

using Found = std::function<void(const Object& object, glm::vec2 middle)>;

// An inactive object hides its whole subtree. A control that is not interactable is left out
// itself, but its children are still visited.
void Collect(const Object& object, const Found& found) {
    if (!object.IsActive()) return;
    const Control* control = object.Get<Control>();
    if (HearsTaps(object) && (!control || control->IsInteractable()))
        if (const std::optional<glm::vec2> point = PointOf(object);
            point && Covered(object, *point).empty() && Pressed(*point) == &object)
            found(object, *point);
    for (const Object* child : object.Children()) Collect(*child, found);
}

void CollectAll(const Found& found) {
    for (const Object* root : Object::Roots()) Collect(*root, found);
}

struct Way {
    float Length = 0;  // in fingertips
    bool IsTight = false;
};

// Tries points 1/44 of a fingertip apart and returns the distance of the first that no longer hits
// the object: if the 11th misses, that is 11/44 = 0.25. If none misses, the length is 1 and not
// tight.
Way WayOut(const Object& object, glm::vec2 middle, glm::vec2 direction) {
    constexpr int Steps = 44;  // points to try on the length of a fingertip
    for (int i = 1; i <= Steps; ++i) {
        const float length = static_cast<float>(i) / Steps;
        const glm::vec2 point = middle + direction * (length * Fingertip::Width());
        if (!IsOnScreen(point)) return {length, true};
        const Object* pressed = Pressed(point);
        if (pressed == &object) continue;
        const auto covers = [](const Object& other, glm::vec2 at) {
            return other.Rect() && other.Rect()->ContainsWorld({at, 0});
        };
        // An ancestor, or an object whose rectangle also covers the middle, such as a backdrop,
        // does not count as a neighbour.
        const bool isNeighbour = pressed && !object.IsBelow(*pressed) && !covers(*pressed, middle);
        // If the object's rectangle goes on where taps no longer hit the object, a list cuts it off.
        return {length, isNeighbour || covers(object, point)};
    }
    return {1, false};
}

}  // namespace

std::optional<glm::vec2> PointOf(const Object& object) {
    const glm::vec3 middle = object.Rect() ? object.Transform().ToWorld({object.Rect()->Local().Center(), 0})
                                           : object.Transform().Position();
    const Canvas* canvas = Canvas::Above(object);
    if (canvas && canvas->Mode == CanvasMode::Screen) return glm::vec2(middle);
    // Several cameras may draw the object's layer: prefers one that has the object in its picture.
    std::optional<glm::vec2> outside;
    for (const Viewer* viewer : Stage::Instance().Viewers()) {
        const CameraView view = viewer->View(Screen::Size());
        if (viewer->Target() || !viewer->IsLooking() || !view.Shows(object.Layer())) continue;
        const glm::vec3 seen = view.WorldToScreen(middle);
        if (seen.z <= 0) continue;
        if (IsOnScreen(glm::vec2(seen))) return glm::vec2(seen);
        // Off-screen points are kept only as a fallback, the first one winning; Covered then
        // reports them as outside of the screen.
        if (!outside) outside = glm::vec2(seen);
    }
    return outside;
}

std::string Covered(const Object& object, glm::vec2 point) {
    if (!IsOnScreen(point)) return object.Name() + " is outside of the screen";
    const Object* hit = Fingertip::Meant(point);
    // A hit on a descendant, such as a label on a button, or on an ancestor counts as reaching the
    // object.
    if (!object.Rect() || (hit && (hit->IsBelow(object) || object.IsBelow(*hit)))) return {};
    return object.Name() + (hit ? " is covered by " + hit->Path() : " takes no touches");
}

std::vector<Reached> Controls() {
    std::vector<Reached> reached;
    CollectAll([&](const Object& object, glm::vec2 middle) { reached.push_back({object.Path(), middle}); });
    return reached;
}

std::vector<Room> Rooms() {
    std::vector<Room> rooms;
    CollectAll([&](const Object& object, glm::vec2 middle) {
        const Way left = WayOut(object, middle, {-1, 0}), right = WayOut(object, middle, {1, 0}),
                  up = WayOut(object, middle, {0, 1}), down = WayOut(object, middle, {0, -1});
        rooms.push_back({object.Path(),
                         {left.Length + right.Length, up.Length + down.Length},
                         left.IsTight || right.IsTight,
                         up.IsTight || down.IsTight});
    });
    return rooms;
}

}  // namespace engine::Finger
