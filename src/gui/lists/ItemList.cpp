/*
 * Fills Content with a ListItem for each object, taken from the pool or copied from the template,
 * and tracks which items are selected. SetList and AddItem bind the items first; then
 * AdjustItemList sets the spacing and lets subclasses adjust each item. A click comes back through
 * the function given in Bind to ClickItem, which calls ClickCallback and then OnClickItem;
 * selecting is left to those two. DoAwake has to run before the list is filled, since it finds
 * Content and the layout and clears the list.
 */
#include "gui/lists/ItemList.h"

#include "engine/authored/Registry.h"
#include "engine/core/Pool.h"
#include "engine/core/World.h"
#include "engine/ui/Layout.h"
#include "gui/lists/ItemListLayout.h"

AUTHORED(ItemList, GUIElement, ListItemTemplate, PoolItemName, Content, MaxItemsBaseSpacing,
         SpacingPerExtraItem, ItemPreferredWidth, ItemPivot, MaxSelectedItems);
AUTHORED(ItemListAutoLayout, ItemList);

void ItemList::DoAwake() {
    if (!Content) Content = Host();
    _singleLayoutGroup = Content->Get<engine::LayoutGroup>();
    _layout = Content->Get<ItemListLayout>();
    // Noted before AdjustItemList changes the spacing, so that SpacingFor starts from the same
    // value each time and its changes don't add up.
    if (_singleLayoutGroup) _baseSpacing = _singleLayoutGroup->Spacing();
    Clear();
}

// ---- items ------------------------------------------------------------------------------------------------

void ItemList::SetList(const std::vector<ListObject>& objects) {
    if (objects.size() == 1 && ListItems.size() == 1 && ListItems.front()) {
        Bind(*ListItems.front(), objects.front(), 0);
    } else {
        Clear();
        for (const ListObject& object : objects) AddItemToList(object);
    }
    AdjustItemList();
}

ListItem* ItemList::AddItem(const ListObject& object) {
    ListItem* item = AddItemToList(object);
    AdjustItemList();
    return item;
}

ListItem* ItemList::AddItemToList(const ListObject& object) {
    engine::Object* made = nullptr;
    if (!PoolItemName.empty())
        made = engine::Pool::Instance() ? engine::Pool::Instance()->Spawn(PoolItemName) : nullptr;
    else if (ListItemTemplate)
        made = &engine::Copy(*ListItemTemplate);
    engine::Check(made && made->Get<ListItem>(), "A list has no template for its items: " + Host().Path());
    ListItem& item = *made->Get<ListItem>();
    // Comes before Bind, as an item from the pool may still carry the state of its last use.
    item.ResetOnSpawn();
    made->SetParent(Content.Get(), engine::Keep::Local);
    // The item is bound before it is appended, so the current size is its index: 0 for the first,
    // 3 for the fourth.
    Bind(item, object, static_cast<int>(ListItems.size()));
    if (engine::RectTransform* rect = item.Content->Rect()) rect->SetPivot(ItemPivot);
    if (auto* layout = made->Get<engine::LayoutElement>(); layout && ItemPreferredWidth > 0)
        layout->SetPreferredWidth(ItemPreferredWidth);
    ListItems.emplace_back(item);
    return &item;
}

void ItemList::Bind(ListItem& item, const ListObject& object, int index) {
    item.Init(
        this, object, index, -1, AdjustItemFunction, [this](ListItem& clicked) { ClickItem(clicked); },
        [this](ListItem& stale) { RefreshItem(stale); });
}

void ItemList::Clear() {
    for (const engine::Ref<ListItem>& item : ListItems) {
        if (!item) continue;
        // Items must go back the way they came, so PoolItemName must not switch between empty and
        // set while the list holds items.
        if (PoolItemName.empty())
            engine::Destroy(item->Host());
        else
            engine::Pool::Return(item->Host());
    }
    ListItems.clear();
    // An item returned to the pool may live on, so its Ref wouldn't become empty by itself.
    _selectedItems.clear();
}

void ItemList::AdjustItemList() {
    const int count = static_cast<int>(ListItems.size());
    // An ItemListLayout replaces SpacingFor altogether. An override of SpacingFor may give a value
    // only if Row() isn't null, since the group is used here without another test.
    if (_layout)
        _layout->RefreshLayout(*this);
    else if (const auto spacing = SpacingFor(ListItems.size()))
        _singleLayoutGroup->SetSpacing(*spacing);
    for (int i = 0; i < count; ++i)
        if (ListItem* item = ListItems[static_cast<size_t>(i)].Get()) AdjustItem(i, count, *item);
}

std::optional<float> ItemList::SpacingFor(size_t count) const {
    if (!_singleLayoutGroup || MaxItemsBaseSpacing <= 0 || SpacingPerExtraItem == 0) return {};
    const int extra = std::max(static_cast<int>(count) - MaxItemsBaseSpacing, 0);
    const float spacing = _baseSpacing + SpacingPerExtraItem * static_cast<float>(extra);
    // With base spacing 10, -5 per extra item, a limit of 5 and 20 items, the spacing would be 10
    // - 5 * 15 = -65. At a preferred width of 100 it is raised to 72 - 100 = -28, which leaves 72
    // units of each overlapped item uncovered.
    return ItemPreferredWidth > 0 ? std::max(spacing, Finger - ItemPreferredWidth) : spacing;
}

std::vector<ListItem*> ItemList::GetItems(const std::function<bool(ListItem&)>& wanted) const {
    std::vector<ListItem*> items;
    for (const engine::Ref<ListItem>& item : ListItems)
        if (item && wanted(*item)) items.push_back(item.Get());
    return items;
}

void ItemList::Filter(const std::function<bool(ListItem&)>& shown) {
    // Loops over a copy, so that code called from here may change ListItems without breaking the
    // loop.
    for (const engine::Ref<ListItem>& item : std::vector(ListItems))
        if (item) item->Show(shown(*item));
}

void ItemList::RefreshAll() {
    for (const engine::Ref<ListItem>& item : std::vector(ListItems)) {
        if (!item) continue;
        item->RefreshDynamicValues();
        item->Refresh();
    }
}

// ---- selection --------------------------------------------------------------------------------------------

void ItemList::ClickItem(ListItem& item) {
    if (ClickCallback) ClickCallback(item);
    OnClickItem(item);
}

void ItemList::SelectItem(ListItem& item) {
    if (MaxSelectedItems == 0) return;
    const auto deselect = [&](ListItem& selected) {
        selected.SetSelected(false);
        std::erase(_selectedItems, &selected);
    };
    if (item.Selected()) return deselect(item);
    if (MaxSelectedItems == 1 && !_selectedItems.empty()) {
        // The item is selected, though other code has cleared its mark.
        if (_selectedItems.front() == &item) return;
        // If the selected item no longer exists, there is no mark to clear and only its empty
        // entry is dropped.
        _selectedItems.front() ? deselect(*_selectedItems.front()) : _selectedItems.clear();
    } else if (MaxSelectedItems > 0 && SelectedCount() >= MaxSelectedItems) {
        // With a limit of 3, a fourth item is refused until one is deselected; a negative limit
        // doesn't lead here.
        return;
    }
    item.SetSelected(true);
    _selectedItems.emplace_back(item);
}

ListItem* ItemList::FirstSelectedItem() const {
    return _selectedItems.empty() ? nullptr : _selectedItems.front().Get();
}

void ItemList::UnselectAll() {
    // The selection is emptied before the marks are cleared, so code that SetSelected runs already
    // finds nothing selected.
    for (const engine::Ref<ListItem>& item : std::exchange(_selectedItems, {}))
        if (item) item->SetSelected(false);
}
