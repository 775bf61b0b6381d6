/*
 * Registers two layout components and places a list's items in one row, by fixed steps from the
 * left or by even shares of the container's width.
 */
#include "gui/lists/ItemListLayout.h"

#include "engine/authored/Registry.h"
#include "gui/lists/ItemList.h"

AUTHORED(ItemListLayout, Component);
AUTHORED(ItemListLayoutHorizontal, ItemListLayout, DynamicSize, Padding);

void ItemListLayoutHorizontal::RefreshLayout(ItemList& list) {
    const auto count = static_cast<float>(list.ListItems.size());
    const float width = list.ItemPreferredWidth;
    const auto place = [](engine::RectTransform& rect, float anchor, float x) {
        rect.SetAnchors({anchor, 0.5F}, {anchor, 0.5F});
        rect.SetAnchoredPosition({x, 0});
    };
    for (size_t n = 0; n < list.ListItems.size(); ++n) {
        // An empty slot still uses up its index, so it leaves a gap.
        if (!list.ListItems[n]) continue;
        engine::RectTransform& rect = *list.ListItems[n]->Host().Rect();
        const auto i = static_cast<float>(n);
        if (!DynamicSize || width > 0) rect.SetSizeDelta({width, rect.SizeDelta().y});
        // With Padding 10 and width 100, the first two items get x 60 and 160.
        if (DynamicSize)
            place(rect, 0, Padding + width * (i + 0.5F));
        else
            place(rect, (i + 0.5F) / count, 0);
    }
    if (DynamicSize)
        if (const float all = width * count + 2 * Padding; all > 0) Host().Rect()->SetWidth(all);
}
