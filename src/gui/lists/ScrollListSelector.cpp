/*
 * Keeps the selected indices of the scroll list on the same object and marks the items that show
 * them. Events of the list drive it: a clearing forgets the indices, a scroll may deselect, an
 * item that is set gets its mark afresh, and a click toggles. DoAwake must find the list first;
 * without one nothing is connected.
 */
#include "gui/lists/ScrollListSelector.h"

#include "engine/authored/Registry.h"
#include "gui/lists/ScrollList.h"

AUTHORED(ScrollListSelector, GUIElement, MaxSelectedItems, ClearAfterScroll);

void ScrollListSelector::DoAwake() {
    _scrollList = Host().Get<ScrollList>();
    if (!_scrollList) return;
    _scrollList->ListCleared.Add(this, [this] { _selected.clear(); });
    _scrollList->ScrollDone.Add(this, [this](int, int) { OnScrolled(); });
    _scrollList->ScrollListItemSet.Add(
        this, [this](ListItem& item) { item.SetSelected(IsSelected(item.ItemIndex)); });
    _scrollList->ScrollListItemClicked.Add(this, [this](ListItem& item) { OnItemClicked(item); });
}

void ScrollListSelector::OnItemClicked(ListItem& item) {
    if (MaxSelectedItems == 0) return;
    _scrollPosAtLastSelect = _scrollList->ScrollPosition;
    if (IsSelected(item.ItemIndex)) {
        item.SetSelected(false);
        // The index goes before the event, so a listener that asks IsSelected already gets false.
        std::erase(_selected, item.ItemIndex);
        ItemSelectChange.Raise(&item, false);
        return;
    }
    // A limit of 1 moves the selection to the tapped entry, while a higher one refuses further
    // entries: with 3 of 3 selected, 3 >= 3 returns without a change. A negative limit fails both
    // tests.
    if (MaxSelectedItems == 1 && !_selected.empty()) {
        ListItem* old = _scrollList->GetListItem(_selected.front());
        if (old) old->SetSelected(false);
        _selected.clear();
        ItemSelectChange.Raise(old, false);
    } else if (MaxSelectedItems > 0 && static_cast<int>(_selected.size()) >= MaxSelectedItems) {
        return;
    }
    item.SetSelected(true);
    _selected.push_back(item.ItemIndex);
    ItemSelectChange.Raise(&item, true);
    SelectionChanged.Raise(static_cast<int>(_selected.size()));
}

void ScrollListSelector::OnScrolled() {
    if (ClearAfterScroll > 0 && !_selected.empty() &&
        std::abs(_scrollList->ScrollPosition - _scrollPosAtLastSelect) >= ClearAfterScroll)
        ClearAllSelections();
}

void ScrollListSelector::ClearAllSelections() {
    // Walks over a copy, since a listener of ItemSelectChange may alter _selected during the loop.
    for (const int index : std::vector(_selected))
        if (ListItem* item = _scrollList ? _scrollList->GetListItem(index) : nullptr) {
            item->SetSelected(false);
            ItemSelectChange.Raise(item, false);
        }
    _selected.clear();
    SelectionChanged.Raise(0);
}

bool ScrollListSelector::IsSelected(int index) const {
    return std::ranges::find(_selected, index) != _selected.end();
}

ListItem* ScrollListSelector::GetFirstSelectedItem() const {
    return _selected.empty() ? nullptr : _scrollList->GetListItem(_selected.front());
}
