/*
 * Registers itself as a modal screen while it is enabled, so that back reaches OnBack. Switching
 * the object off there also ends the registration, through OnDisabled.
 */
#include "gui/elements/BackCloses.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "gui/elements/WidgetRoot.h"

AUTHORED(BackCloses, Component);

void BackCloses::OnEnabled() { WidgetRoot::Instance().RegisterModalScreen(*this); }
void BackCloses::OnDisabled() { WidgetRoot::Instance().DeregisterModalScreen(*this); }
void BackCloses::OnBack() { Host().SetActive(false); }
