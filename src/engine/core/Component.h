#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class Object;
class Type;
class Transform;
class RectTransform;

// The notices that a component type overrides: a type without per-frame notices costs nothing in a frame.
struct Notices {
    bool Frame = false;
    bool LateFrame = false;
    bool FirstDrawn = false;
    bool Moved = false;
    bool Children = false;
};

// The kinds that drawing looks for among thousands of components, without a dynamic_cast.
enum class ComponentKind : uint8_t { Other, Graphic, Group, Clip };

// A part of an object that gives the object its behaviour. Override the notices that you need; keep them
// public.
class Component : public Referable {
  public:
    explicit Component(ComponentKind kind = ComponentKind::Other);

    // Called once, inside the call that makes this component part of an active object: loading, copying,
    // adding or activating. Authored fields are set.
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    // Called once, before the first OnFrame or OnLateFrame: at the beginning of a frame, or right before its
    // late notices for a component that was made or first switched on during the frame.
    virtual void OnStarted() {}
    virtual void OnFrame() {}
    // Called after routines, completions and animation: sees this frame's animated values.
    virtual void OnLateFrame() {}
    // Called once, after the first frame that was drawn with this component switched on.
    virtual void OnFirstDrawn() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    // The place, size or drawing order of the object, or of a parent, has changed.
    virtual void OnMoved() {}
    // A child came, went, was switched on or off, or changed its order or its size.
    virtual void OnChildrenChanged() {}
    // Called when authored fields were loaded, copied or changed by a clip, perhaps without their setters.
    virtual void OnFieldsWritten() {}
    virtual void OnPaused(bool) {}  // the application was suspended, or is back
    virtual void OnQuit() {}

    Object& Host() const { return *_host; }
    ComponentKind Kind() const { return _kind; }
    uint32_t Number() const { return _number; }  // unique in the process

    // The component's own switch. A component works when it is on and its object is active.
    bool IsOn() const { return _on; }
    void SetOn(bool on);
    bool IsWorking() const;

    // The routine ends when the object is switched off or destroyed, but not when only the component is
    // switched off. On an inactive object it does not start, and an error is logged.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

    // Calls after `seconds` of game time (0: in the next frame), even if the component or its object is
    // switched off.
    void CallLater(double seconds, std::function<void()> call);
    template <class T>
        requires std::is_base_of_v<Component, T>
    void CallLater(double seconds, void (T::*method)()) {
        CallLater(seconds, [this, method] { (static_cast<T*>(this)->*method)(); });
    }
    void CallLater(double seconds, std::string_view operation);  // an authored operation by its name
    void CancelCalls();

    const engine::Type* AuthoredType() const;  // none for a class that no authored file can name

  private:
    friend class Object;
    friend class World;
    friend class Type;
    template <class T>
    friend T* NewComponent();

    Object* _host = nullptr;
    mutable const engine::Type* _type = nullptr;
    uint32_t _number;
    Notices _notices{};
    ComponentKind _kind;
    bool _on = true;
    bool _inCreation = false, _created = false, _enabled = false, _started = false, _waitsForStart = false,
         _drawn = false;
    bool _inFrame = false, _inLate = false;  // whether the world's lists hold this component
};

// Makes a component that knows which notices its type overrides. Objects and the registry use it.
template <class T>
T* NewComponent() {
    T* component = new T;
    component->_notices = {!std::is_same_v<decltype(&T::OnFrame), void (Component::*)()>,
                           !std::is_same_v<decltype(&T::OnLateFrame), void (Component::*)()>,
                           !std::is_same_v<decltype(&T::OnFirstDrawn), void (Component::*)()>,
                           !std::is_same_v<decltype(&T::OnMoved), void (Component::*)()>,
                           !std::is_same_v<decltype(&T::OnChildrenChanged), void (Component::*)()>};
    return component;
}

}  // namespace engine
