#pragma once
#include "gui/screens/GUIScreen.h"

// A plain screen for a layout that gives each kind of goods a screen of its own.
// No asset uses it yet.
class PanelStore : public GUIScreen {
  public:
    enum class StoreItemType { Consumable, Local, Global, Pack };
};
