#pragma once
#include "engine/core/Component.h"

class ItemList;

// Places the items of a list by a rule of its own.
class ItemListLayout : public engine::Component {
  public:
    virtual void RefreshLayout(ItemList& list) = 0;
};

// Side by side: in a container that grows with them, or sharing the width that there is.
class ItemListLayoutHorizontal : public ItemListLayout {
  public:
    bool DynamicSize = false;
    float Padding = 0;
    void RefreshLayout(ItemList& list) override;
};
