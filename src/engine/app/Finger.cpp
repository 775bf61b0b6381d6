#include "engine/app/Finger.h"

#include "engine/core/Object.h"
#include "engine/core/Screen.h"
#include "engine/render/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/PointerEvents.h"

#include <algorithm>

namespace engine::Finger {
namespace {

bool IsOnScreen(glm::vec2 point) {
    const glm::vec2 size = Screen::Size();
    return point.x >= 0 && point.y >= 0 && point.x <= size.x && point.y <= size.y;
}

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

void Collect(const Object& object, std::vector<Reached>& reached) {
    if (!object.IsActive()) return;
    const Control* control = object.Get<Control>();
    if (HearsTaps(object) && (!control || control->IsInteractable())) {
        const std::optional<glm::vec2> point = PointOf(object);
        const Object* hit = point && Covered(object, *point).empty() ? Pointer::Hit(*point) : nullptr;
        while (hit && !HearsTaps(*hit)) hit = hit->Parent();
        if (hit == &object) reached.push_back({object.Path(), *point});
    }
    for (const Object* child : object.Children()) Collect(*child, reached);
}

}  // namespace

std::optional<glm::vec2> PointOf(const Object& object) {
    const glm::vec3 middle = object.Rect() ? object.Transform().ToWorld({object.Rect()->Local().Center(), 0})
                                           : object.Transform().Position();
    const Canvas* canvas = Canvas::Above(object);
    if (canvas && canvas->Mode == CanvasMode::Screen) return glm::vec2(middle);
    // Several cameras may look at the object, but only one has it in its picture.
    std::optional<glm::vec2> outside;
    for (const Viewer* viewer : Stage::Instance().Viewers()) {
        const CameraView view = viewer->View(Screen::Size());
        if (viewer->Target() || !viewer->IsLooking() || !view.Shows(object.Layer())) continue;
        const glm::vec3 seen = view.WorldToScreen(middle);
        if (seen.z <= 0) continue;
        if (IsOnScreen(glm::vec2(seen))) return glm::vec2(seen);
        if (!outside) outside = glm::vec2(seen);
    }
    return outside;
}

std::string Covered(const Object& object, glm::vec2 point) {
    if (!IsOnScreen(point)) return object.Name() + " is outside of the screen";
    const Object* hit = Pointer::Hit(point);
    if (!object.Rect() || (hit && (hit->IsBelow(object) || object.IsBelow(*hit)))) return {};
    return object.Name() + (hit ? " is covered by " + hit->Path() : " takes no touches");
}

std::vector<Reached> Controls() {
    std::vector<Reached> reached;
    for (const Object* root : Object::Roots()) Collect(*root, reached);
    return reached;
}

}  // namespace engine::Finger
