#pragma once
#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Ref.h"
#include "gui/elements/WidgetRoot.h"

// The base of every widget and screen. GUIRoot calls DoAwake and DoStart of all widgets below it, parents
// first, whether they are switched on or not. A widget that is made later, or lies below a GUIRootSimple,
// gets only DoAwake.
class GUIElement : public engine::Component {
  public:
    engine::Ref<WidgetRoot> GUIRoot{};  // the root that woke the widget; null below a GUIRootSimple

    void Init(WidgetRoot& root) { GUIRoot = root; }

    virtual void DoAwake() {}
    virtual void DoStart() {}
    // Called when new data of the player have come while the widget is visible. Not for widgets made later.
    virtual void OnNews() {}
    virtual bool IsVisible() const { return Host().IsActiveInTree(); }
    // Takes a box off the stack of open boxes, switches the object off, and calls OnHide.
    virtual void Hide();
    virtual void OnHide() {}
    virtual void OnAnimateHideDone() {}  // called when the hide animation is over

    // Copies a template's widget below the parent, at scale 1, and wakes it. Keep a Ref of it.
    template <class T>
    static T& InstantiateElement(const T& source, engine::Object* parent = nullptr) {
        engine::Object& copy = MakeCopy(source.Host(), parent);
        T* element = copy.Get<T>();
        engine::Check(element, "A copy has lost its widget: " + copy.Name());
        Wake(*element);
        return *element;
    }

  private:
    static engine::Object& MakeCopy(const engine::Object& source, engine::Object* parent);
    static void Wake(GUIElement& element);
};
