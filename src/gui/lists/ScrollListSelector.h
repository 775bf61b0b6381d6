#pragma once
#include "engine/core/Event.h"
#include "gui/elements/GUIElement.h"

#include <vector>

class ListItem;
class ScrollList;

// Remembers which entries of a scroll list are selected, whichever items show them now. It remembers their
// index: after another sorting, the entries that have moved there are selected.
class ScrollListSelector : public GUIElement {
  public:
    int MaxSelectedItems = 1;    // 0: no selection; below 0: any number
    float ClearAfterScroll = 0;  // scrolling this far from the last click deselects all; 0: never

    engine::Event<int> SelectionChanged{};  // number selected; not raised when a tap only deselects
    // The item is null if a tap on another item has deselected an entry that is not shown. ClearAllSelections
    // raises no event for such entries.
    engine::Event<ListItem*, bool> ItemSelectChange{};

    bool IsSelected(int index) const;
    int FirstSelectedIndex() const { return _selected.empty() ? -1 : _selected.front(); }
    ListItem* GetFirstSelectedItem() const;  // null while the entry is not shown
    void ClearAllSelections();

    void DoAwake() override;

  private:
    void OnItemClicked(ListItem& item);
    void OnScrolled();

    engine::Ref<ScrollList> _scrollList{};
    std::vector<int> _selected{};
    float _scrollPosAtLastSelect = 0;
};
