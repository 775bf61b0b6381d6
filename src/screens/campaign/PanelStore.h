#pragma once
#include "gui/screens/GUIScreen.h"

// A plain screen for layouts that have a shelf of their own for each kind of goods.
class PanelStore : public GUIScreen {
  public:
    enum class StoreItemType { Consumable, Local, Global, Pack };
};
