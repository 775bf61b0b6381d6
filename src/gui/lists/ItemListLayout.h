#pragma once
#include "engine/core/Component.h"

class ItemList;

// Places the items of a list by a rule of its own.
// No asset uses it yet.
class ItemListLayout : public engine::Component {
  public:
    virtual void RefreshLayout(ItemList& list) = 0;
};

// Places items side by side. With DynamicSize, the container becomes as wide as all items and the padding.
// Without DynamicSize, the items are spread over the container's width.
// No asset uses it yet.
class ItemListLayoutHorizontal : public ItemListLayout {
  public:
    bool DynamicSize = false;
    float Padding = 0;
    void RefreshLayout(ItemList& list) override;
};
