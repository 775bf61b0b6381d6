/*
 * Follows the first touch and turns it into notices for the objects under it. Pointer::Step runs
 * once a frame and passes the touch to Begin, Drag and End, which share a single press. Begin
 * picks the objects for press, click and drag, and the later steps keep to them, while the entered
 * object changes as the finger moves. Handler finds the object for a kind of event, and Tell
 * notifies the components on it. As handlers may change the press or the selection, the code
 * stores new state before it notifies and reads it again afterwards.
 */
#include "engine/ui/PointerEvents.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/Signpost.h"

#include <utility>

namespace engine {

AUTHORED(PointerEvents, Component, Down, Up, Enter, Exit);
AUTHORED(ClickEvents, Component, Click);
AUTHORED(DragEvents, Component, Begin, End);

namespace {

constexpr float DragDistance = 0.06f;  // inches that a finger moves before a press is a drag

// End clears only Active and Over; the other fields keep the values of the last press until Begin
// or Clear replaces them.
struct Press {
    bool Active = false;
    glm::vec2 Start{0, 0}, Last{0, 0};
    Ref<Object> Over{};     // the object that the finger has entered last
    Ref<Object> Pressed{};  // the object that has got OnPointerDown
    Ref<Object> Clicked{};  // the object that is to get the click
    size_t Meaning = 0;     // MeaningOf the click when the press began
    Ref<Object> Dragged{};
    bool MayClick = false, Dragging = false;
};
Press press;
Ref<Object> selected;

// Returns the nearest object, from the given one upwards, with a working component that hears this
// event. For drags, components that refuse them are passed over.
template <class Hears>
Object* Handler(Object* from) {
    for (Object* object = from; object; object = object->Parent())
        for (Hears* hears : object->GetAll<Hears>()) {
            const auto* component = dynamic_cast<const Component*>(hears);
            if (!component || !component->IsWorking()) continue;
            if constexpr (std::is_same_v<Hears, HearsDrag>)
                if (!hears->TakesDrags()) continue;
            return object;
        }
    return nullptr;
}

enum class To { All, AllButControls };

template <class Hears>
void Tell(const Ref<Object>& object, void (Hears::*notice)(const PointerEvent&), const PointerEvent& event,
          To whom = To::All) {
    if (!object) return;
    for (Hears* hears : object->GetAll<Hears>()) {
        const auto* component = dynamic_cast<const Component*>(hears);
        if (whom == To::AllButControls && dynamic_cast<const Control*>(component)) continue;
        // Tested just before each notice, since a component may have been switched off after Begin
        // chose its object.
        if (component && component->IsWorking())
            Guard("a press on " + component->Host().Path(), [&] { (hears->*notice)(event); });
    }
}

void MoveOver(Object* object, const PointerEvent& event) {
    if (press.Over == object) return;
    const Ref<Object> left = press.Over;
    // Stored before the exit notice and read again after it, as a handler may call Pointer::Clear,
    // and then nothing is to be entered.
    press.Over = object;
    Tell(left, &HearsEnter::OnPointerExit, event);
    if (press.Over) Tell(press.Over, &HearsEnter::OnPointerEnter, event);
}

// A number for the effect of a click at this point.
size_t MeaningOf(const Ref<Object>& clicked, glm::vec2 at) {
    size_t meaning = 0;
    for (const Object* object = clicked.Get(); object; object = object->Parent())
        for (const auto* part : object->GetAll<MeansSomething>()) meaning = meaning * 31 + part->Meaning(at);
    return meaning;
}

void Begin(Object* hit, const PointerEvent& event) {
    press = {.Active = true, .Start = event.Position, .Last = event.Position};
    press.MayClick = Glance::HasSeen(hit, event.Position);
    if (press.MayClick) Glance::Tap(event.Position);
    MoveOver(Handler<HearsEnter>(hit), event);
    // Null if there is no control here or above, and then Selection::Set clears the selection. A
    // control that hears drags itself also decides where the search for the drag's object begins.
    Object* control = hit;
    while (control && !control->Get<Control>()) control = control->Parent();
    press.Pressed = Handler<HearsPress>(hit);
    if (press.MayClick) {
        Selection::Set(control);
        press.Clicked = Handler<HearsClick>(hit);
        // Taken before OnPointerDown is sent, so a change made by that handler also counts against
        // the click.
        press.Meaning = MeaningOf(press.Clicked, event.Position);
    }
    // A press that counts for a button beside the finger still drags the list under the finger.
    press.Dragged =
        Handler<HearsDrag>(control && control->Get<HearsDrag>() ? hit : Pointer::Hit(event.Position));
    Tell(press.Dragged, &HearsDrag::OnHeld, event);
    Tell(press.Pressed, &HearsPress::OnPointerDown, event, press.MayClick ? To::All : To::AllButControls);
}

void Drag(PointerEvent event) {
    if (!press.Dragging) {
        // At 300 dots per inch the finger must move 0.06 * 300 = 18 from the start. Once a drag
        // has begun, it goes on even if the finger returns.
        if (!press.Dragged || glm::distance(event.Position, press.Start) < DragDistance * Screen::Dpi())
            return;
        press.Dragging = true;
        Tell(press.Dragged, &HearsDrag::OnDragBegin, event);
        const auto* drag = press.Dragged ? press.Dragged->Get<HearsDrag>() : nullptr;
        // An object that hears both the drag and the click keeps its click.
        if (drag && drag->DragCancelsClick() && press.Dragged != press.Clicked) {
            press.MayClick = false;
            if (press.Pressed != press.Dragged) {
                event.Taken = true;
                // Empties Pressed as it notifies, so that End doesn't send a second OnPointerUp.
                Tell(std::exchange(press.Pressed, {}), &HearsPress::OnPointerUp, event);
                event.Taken = false;
            }
        }
    }
    Tell(press.Dragged, &HearsDrag::OnDrag, event);
}

// A click counts if it would still do the same as when the finger came down.
bool IsMeant(const Press& ended, Object* hit) {
    // Compares the meaning at the point where the press began, not at the release, so that a small
    // movement of the finger alone doesn't change it.
    return ended.MayClick && ended.Clicked && Handler<HearsClick>(hit) == ended.Clicked.Get() &&
           MeaningOf(ended.Clicked, ended.Start) == ended.Meaning;
}

void End(Object* hit, bool released, PointerEvent event) {
    // The copy and the decision about the click come before any notice, so handlers can't alter
    // them.
    const Press ended = press;
    const bool isClick = released && IsMeant(ended, hit);
    press.Active = false;
    if (ended.Dragging) Glance::FollowDrag();
    event.Taken = !released || !ended.MayClick;
    Tell(ended.Pressed, &HearsPress::OnPointerUp, event);
    if (isClick) Tell(ended.Clicked, &HearsClick::OnPointerClick, event);
    if (ended.Dragging) Tell(ended.Dragged, &HearsDrag::OnDragEnd, event);
    // Handlers may have changed the press, so the entered object is put back for MoveOver to send
    // it the exit.
    press.Over = ended.Over;
    MoveOver(nullptr, event);
}

}  // namespace

Object* Selection::Current() { return selected.Get(); }

void Selection::Set(Object* object) {
    if (selected == object) return;
    const Ref<Object> old = selected;
    selected = object;
    if (Control* control = old ? old->Get<Control>() : nullptr) control->OnDeselected();
    // Reads the selection again, because OnDeselected may have set another one.
    if (Control* control = selected ? selected->Get<Control>() : nullptr) control->OnSelected();
}

Object* Pointer::Hit(glm::vec2 point) { return Canvas::HitAny(point); }

void Pointer::Step() {
    Glance::Step();
    // A press that is still active goes on without a touch, so that it is ended below.
    if (Input::TouchCount() == 0 && !press.Active) return;
    if (Input::TouchCount() > 0 && Input::FirstTouch().Phase == TouchPhase::Began) Signposts::Follow();
    const Touch touch = Input::FirstTouch();
    Object* hit = Fingertip::Meant(touch.Position);
    const PointerEvent event{touch.Position, press.Active ? press.Start : touch.Position,
                             press.Active ? touch.Position - press.Last : glm::vec2(0), Ref<Object>(hit)};
    if (touch.Phase == TouchPhase::Began) return Begin(hit, event);
    // After Clear, a finger that is still down is ignored until a new touch begins.
    if (!press.Active) return;
    press.Last = touch.Position;
    if (touch.Phase == TouchPhase::Moved || touch.Phase == TouchPhase::Still)
        MoveOver(Handler<HearsEnter>(hit), event);
    // The release also counts as movement, so a quick swipe can still become a drag in its last
    // frame.
    if (touch.Phase == TouchPhase::Moved || touch.Phase == TouchPhase::Ended) Drag(event);
    if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled || Input::TouchCount() == 0)
        End(hit, touch.Phase == TouchPhase::Ended, event);
}

void Pointer::DropClick() { press.MayClick = false; }

bool Pointer::MayClick() { return press.MayClick; }

bool Pointer::IsTooSoon(glm::vec2 point) { return !Glance::HasSeen(Fingertip::Meant(point), point); }

// Sends no up, exit or deselect notices; the state is simply dropped.
void Pointer::Clear() {
    press = {};
    Signposts::Clear();
    Glance::Forget();
    selected = nullptr;
}

}  // namespace engine
