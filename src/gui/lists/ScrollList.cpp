/*
 * Hands a collection or a backing list to the derived list that draws it. Both SetList overloads
 * store it and end in RefreshSortAndFilter, which can also run alone to build the stored list
 * again. Clicks go to the event first, then to the handler.
 */
#include "gui/lists/ScrollList.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "gui/lists/ScrollListSelector.h"

AUTHORED(ScrollList, GUIElement, ListElementTemplate, InstantiateSoundSingle, InstantiateSoundMore);

void ScrollList::DoAwake() {
    Populated = false;
    if (!_selector) _selector = Host().GetBelow<ScrollListSelector>(engine::Parts::All);
    if (!_filter) _filter = Host().GetBelow<FiltersList>(engine::Parts::All);
}

void ScrollList::SetList(std::shared_ptr<IBackingList> list) {
    _list = std::move(list);
    RefreshSortAndFilter();
}

void ScrollList::SetList(std::vector<ListObject> collection) {
    _list = _filter ? _filter->SetCardList(std::move(collection))
                    : std::make_shared<BaseBackingList>(std::move(collection));
    // Comes before the rebuild, so that the selector has dropped its old indices when DoSetList
    // gets the new entries.
    ListCleared.Raise();
    RefreshSortAndFilter();
}

void ScrollList::RefreshSortAndFilter() {
    if (!_list) return;
    DoSetList(_list);
    Populated = true;
}

void ScrollList::ClickItem(ListItem& item) {
    ScrollListItemClicked.Raise(item);
    if (ClickItemHandler) ClickItemHandler(item);
}

void ScrollList::RefreshItem(ListItem& item) {
    if (RefreshItemHandler) RefreshItemHandler(item);
}
