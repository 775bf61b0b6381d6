#pragma once
#include "engine/core/Event.h"
#include "engine/sound/Sound.h"
#include "gui/elements/GUIElement.h"
#include "gui/lists/ItemListBase.h"
#include "gui/lists/ListItem.h"

#include <memory>
#include <vector>

class ScrollListSelector;
struct FiltersList;

// The base of long lists, which show their entries through a few items that are used again.
class ScrollList : public GUIElement, public ItemListBase {
  public:
    // What the list shows. GetItem may return an empty entry that is filled later, as in a ranking whose rows
    // the server has still to send.
    struct IBackingList {
        virtual ~IBackingList() = default;
        virtual int GetTotalCount() const = 0;
        virtual ListObject GetItem(int index) = 0;
    };
    // Keeps a copy of the collection, so later changes of the original do not show.
    struct BaseBackingList : IBackingList {
        explicit BaseBackingList(std::vector<ListObject> items) : Items(std::move(items)) {}
        int GetTotalCount() const override { return static_cast<int>(Items.size()); }
        ListObject GetItem(int index) override { return Items[static_cast<size_t>(index)]; }
        std::vector<ListObject> Items{};
    };

    // ---- set in the scene ----
    engine::Ref<engine::Object> ListElementTemplate{};
    // Sounds for building a short and a longer list. Set both or none.
    std::shared_ptr<engine::Sound> InstantiateSoundSingle{}, InstantiateSoundMore{};

    engine::Event<> ListCleared{};         // raised by SetList for a collection, not for an IBackingList
    engine::Event<int, int> ScrollDone{};  // index of the first and last item, which may lie beyond the list
    engine::Event<ListItem&> ScrollListItemSet{}, ScrollListItemClicked{};

    // Called for each item, each time that the list is built.
    std::vector<ListItem::Function> InitializeItemHandler{};
    ListItem::Function ClickItemHandler{}, RefreshItemHandler{};

    float ScrollPosition = 0;  // how far from the list's start, in layout units
    bool Populated = false;    // a list has been set since this widget woke

    void SetList(std::shared_ptr<IBackingList> list);  // null changes nothing on the screen
    void SetList(std::vector<ListObject> collection);
    void RefreshSortAndFilter();

    ScrollListSelector* Selector() const { return _selector.Get(); }
    FiltersList* Filter() const { return _filter.Get(); }
    template <class T>
    std::shared_ptr<T> GetBackingItem(int index) const {
        return GetBackingObject(index).template As<T>();
    }

    void DoAwake() override;
    virtual void DoSetList(std::shared_ptr<IBackingList> list) = 0;
    virtual void GoToIndex(int) {}
    virtual void ClearAndReset() {}
    void ClickItem(ListItem& item) override;
    virtual void RefreshItem(ListItem& item);
    virtual ListObject GetBackingObject(int index) const = 0;
    virtual ListItem* GetListItem(int index) const = 0;  // null while that entry is not shown
    virtual std::vector<ListItem*> GetListItems() const = 0;
    virtual ListItem* RefreshListItem(int index) = 0;
    virtual void RefreshItems() = 0;
    virtual void ReloadAllItems() = 0;  // to be called when entries or their number have changed

  private:
    engine::Ref<ScrollListSelector> _selector{};
    engine::Ref<FiltersList> _filter{};
    std::shared_ptr<IBackingList> _list{};
};

// A component beside a list, which decides which entries the list shows, in which order.
struct FiltersList {
    virtual ~FiltersList() = default;
    // The filtered list, kept up to date by the filter.
    virtual std::shared_ptr<ScrollList::IBackingList> SetCardList(std::vector<ListObject> list) = 0;
};
