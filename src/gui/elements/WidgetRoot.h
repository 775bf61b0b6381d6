#pragma once
#include "engine/core/Upward.h"

class GUIElement;
struct IGUIModalScreen;

// The root above all widgets, as they see it.
class WidgetRoot : public engine::Upward<WidgetRoot> {
  public:
    virtual ~WidgetRoot() = default;
    virtual void RegisterGUIElement(GUIElement& element);          // wakes a widget that was made later
    virtual void RegisterModalScreen(IGUIModalScreen& /*box*/) {}  // becomes the topmost one
    virtual void DeregisterModalScreen(IGUIModalScreen& /*box*/) {}
};
