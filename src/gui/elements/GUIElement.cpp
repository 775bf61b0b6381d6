/*
 * Hides widgets and wakes those that are copied from a template. A copy is first placed below its
 * parent, then the root runs its DoAwake, and only then is it rescaled, so that objects which
 * DoAwake adds below it are there by then.
 */
#include "gui/elements/GUIElement.h"

#include "engine/authored/Registry.h"
#include "gui/elements/IGUIModalScreen.h"
#include "gui/resolution/ResolutionBase.h"

AUTHORED(GUIElement, Component, Hide);

void WidgetRoot::RegisterGUIElement(GUIElement& element) { element.DoAwake(); }

void GUIElement::Hide() {
    if (auto* box = dynamic_cast<IGUIModalScreen*>(this)) WidgetRoot::Instance().DeregisterModalScreen(*box);
    Host().SetActive(false);
    // Runs last, so overrides find the object already switched off.
    OnHide();
}

engine::Object& GUIElement::MakeCopy(const engine::Object& source, engine::Object* parent) {
    engine::Object& copy = engine::Copy(source, parent, engine::Keep::World);
    if (parent) copy.Transform().SetLocalScale(1);
    return copy;
}

void GUIElement::Wake(GUIElement& element) {
    WidgetRoot::Instance().RegisterGUIElement(element);
    ResolutionBase::ReScaleBelow(element.Host());
}
