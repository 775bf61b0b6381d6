#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/ui/Glance.h"

#include <glm/vec2.hpp>

namespace engine {

class Object;

struct PointerEvent {
    glm::vec2 Position{0, 0};
    glm::vec2 Pressed{0, 0};  // where the press began
    glm::vec2 Moved{0, 0};    // since the last frame
    Ref<Object> Hit{};        // the object hit by the finger; the one that gets this event may be above it
    bool Taken = false;       // in OnPointerUp: the press was cancelled, too early, or has lost its click
};

// What a component can hear of a press. The topmost graphic that takes touches is hit. Each event goes to
// that object or, if it does not hear this event, to the nearest one above it that does. So one press may
// reach different objects: a long press on a part, and the click on the widget around it. At a release the
// order is up, click, drag end, exit. If another object's drag cancels the click, as when a list scrolls,
// OnPointerUp comes when the drag begins.
struct HearsPress {
    virtual ~HearsPress() = default;
    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
};
struct HearsClick {
    Presence There{};
    virtual ~HearsClick() = default;
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};
// Widgets other than the pressed one hear this too, while a finger is dragged over them. OnPointerEnter comes
// before OnPointerDown.
struct HearsEnter {
    virtual ~HearsEnter() = default;
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}
};
struct HearsDrag {
    virtual ~HearsDrag() = default;
    virtual void OnHeld(const PointerEvent&) {}  // a finger has come down, and may begin a drag
    virtual void OnDragBegin(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnDragEnd(const PointerEvent&) {}
    virtual bool TakesDrags() const { return true; }  // false: the drag goes to an object above
    virtual bool DragCancelsClick() const { return true; }
};

// For authored files: these events run operations when a finger touches the object.
class PointerEvents : public Component, public HearsPress, public HearsEnter {
  public:
    Event<> Down{}, Up{}, Enter{}, Exit{};

    void OnPointerDown(const PointerEvent&) override { Down.Raise(); }
    void OnPointerUp(const PointerEvent&) override { Up.Raise(); }
    void OnPointerEnter(const PointerEvent&) override { Enter.Raise(); }
    void OnPointerExit(const PointerEvent&) override { Exit.Raise(); }
};
class ClickEvents : public Component, public HearsClick {
  public:
    Event<> Click{};
    void OnEnabled() override { There.Begin(); }
    void OnDisabled() override { There.End(); }
    void OnPointerClick(const PointerEvent&) override { Click.Raise(); }
};
class DragEvents : public Component, public HearsDrag {
  public:
    Event<> Begin{}, End{};
    void OnDragBegin(const PointerEvent&) override { Begin.Raise(); }
    void OnDragEnd(const PointerEvent&) override { End.Raise(); }
};

// The control that was pressed last or given to Set(). A press on anything else clears the selection, unless
// the press comes too early.
namespace Selection {
Object* Current();
void Set(Object* object);
}  // namespace Selection

// Turns the finger's input into notices, as a part of the frame's input step. A press on a widget that the
// player can't have seen yet may scroll, drag and hold, but it clicks nothing, and no control gets it.
namespace Pointer {
void Step();
Object* Hit(glm::vec2 point);     // the topmost graphic that takes touches there
void DropClick();                 // the release of the current press will click nothing
bool MayClick();                  // whether a release of the current press may still be a click
bool IsTooSoon(glm::vec2 point);  // whether a press there would come too early to click
void Clear();
}  // namespace Pointer

}  // namespace engine
