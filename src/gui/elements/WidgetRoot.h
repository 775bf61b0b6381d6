#pragma once
#include "engine/core/Upward.h"

class GUIElement;
struct IGUIModalScreen;

// What widgets need from the root of their canvas, which lies above them.
class WidgetRoot : public engine::Upward<WidgetRoot> {
  public:
    virtual ~WidgetRoot() = default;
    virtual void RegisterGUIElement(GUIElement& element);          // wakes a widget that was made later
    virtual void RegisterModalScreen(IGUIModalScreen& /*box*/) {}  // makes the box the topmost one
    virtual void DeregisterModalScreen(IGUIModalScreen& /*box*/) {}
};
