#include "gui/elements/GUIElement.h"

#include "engine/authored/Registry.h"
#include "gui/resolution/ResolutionBase.h"
#include "gui/screens/GUIRoot.h"

AUTHORED(GUIElement, Component, Hide);

void GUIElement::Init(::GUIRoot& root) { GUIRoot = root; }

void GUIElement::Hide() {
    auto* box = dynamic_cast<IGUIModalScreen*>(this);
    if (box && GUIRoot::Instance) GUIRoot::Instance->DeregisterModalScreen(*box);
    Host().SetActive(false);
    OnHide();
}

engine::Object& GUIElement::MakeCopy(const engine::Object& source, engine::Object* parent) {
    engine::Object& copy = engine::Copy(source, parent, engine::Keep::World);
    if (parent) copy.Transform().SetLocalScale(1);
    return copy;
}

void GUIElement::Wake(GUIElement& element) {
    if (GUIRoot::Instance)
        GUIRoot::Instance->RegisterGUIElement(element);
    else
        element.DoAwake();
    ResolutionBase::ReScaleBelow(element.Host());
}
