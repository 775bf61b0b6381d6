/*
 * Lists itself among the living roots, wakes the widgets below it and rescales them when the
 * configuration reports itself. Each root leaves the list when it is destroyed.
 */
#include "gui/screens/GUIRootSimple.h"

#include "engine/authored/Registry.h"
#include "foundation/look/GameConfig.h"
#include "gui/elements/GUIElement.h"
#include "gui/resolution/ResolutionBase.h"

AUTHORED(GUIRootSimple, Component);

std::vector<engine::Ref<GUIRootSimple>> GUIRootSimple::Instances;

void GUIRootSimple::OnCreated() {
    // Entries whose root is already gone are dropped before the new one is added.
    std::erase_if(Instances, [](const auto& root) { return !root; });
    Instances.emplace_back(this);
    // References are gathered before any widget wakes, because one that wakes may destroy others;
    // those then test as empty and are skipped.
    std::vector<engine::Ref<GUIElement>> elements;
    for (GUIElement* element : Host().GetAllBelow<GUIElement>(engine::Parts::All))
        elements.emplace_back(element);
    for (const auto& element : elements)
        if (element) engine::Guard("waking a widget", [&] { element->DoAwake(); });
    GameConfig::Known().Add(this, [this](const GameConfig&) { ChangeUIResolution(); });
}

void GUIRootSimple::OnDestroyed() {
    std::erase_if(Instances, [this](const auto& root) { return !root || root == this; });
}

void GUIRootSimple::ChangeUIResolution() { ResolutionBase::ReScaleBelow(Host()); }
