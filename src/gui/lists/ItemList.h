#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/lists/ItemListBase.h"
#include "gui/lists/ListItem.h"

#include <glm/vec2.hpp>
#include <optional>

namespace engine {
class LayoutGroup;
}
class ItemListLayout;

// A list with an item for each object, which may keep a selection: hands, shelves, rewards.
class ItemList : public GUIElement, public ItemListBase {
  public:
    // ---- set in the scene ----
    engine::Ref<engine::Object> ListItemTemplate{};
    std::string PoolItemName{};             // if set, items come from the pool's list of this name
    engine::Ref<engine::Object> Content{};  // holds the items; by default the list itself
    int MaxItemsBaseSpacing = 0;            // items beyond this number change the spacing; 0: none do
    float SpacingPerExtraItem = 0;
    float ItemPreferredWidth = 0;
    glm::vec2 ItemPivot{0.5F, 0.5F};
    int MaxSelectedItems = 0;  // 0: no selection; below 0: any number

    std::vector<engine::Ref<ListItem>> ListItems{};
    std::function<void(ListItem&)> ClickCallback{};

    // If the list had one object and gets one again, the same item shows the new one and stays selected.
    void SetList(const std::vector<ListObject>& objects);
    ListItem* AddItem(const ListObject& object);
    void Clear();

    // Selects the item, or deselects it if it is selected. If MaxSelectedItems is 1, deselects the item that
    // was selected before. Selects nothing once a higher limit is reached.
    void SelectItem(ListItem& item);
    ListItem* FirstSelectedItem() const;
    void UnselectAll();
    int SelectedCount() const { return static_cast<int>(_selectedItems.size()); }

    void Filter(const std::function<bool(ListItem&)>& shown);
    void RefreshAll();
    std::vector<ListItem*> GetItems(const std::function<bool(ListItem&)>& wanted) const;
    template <class T>
    T* GetItemCast(int index) const {
        return index < 0 || index >= static_cast<int>(ListItems.size())
                   ? nullptr
                   : dynamic_cast<T*>(ListItems[static_cast<size_t>(index)].Get());
    }
    template <class T>
    std::vector<T*> GetItemsCast() const {  // nullptr for an item of another class
        std::vector<T*> items;
        for (const auto& item : ListItems) items.push_back(dynamic_cast<T*>(item.Get()));
        return items;
    }
    template <class T>
    T* GetItem(const std::function<bool(ListItem&)>& wanted) const {
        const auto found = GetItems(wanted);
        return found.empty() ? nullptr : dynamic_cast<T*>(found.front());
    }

    void DoAwake() override;
    void ClickItem(ListItem& item) override;
    virtual void AdjustItemList();
    virtual void AdjustItem(int /*index*/, int /*count*/, ListItem&) {}
    virtual void OnClickItem(ListItem&) {}
    virtual void RefreshItem(ListItem&) {}

  protected:
    // When many items overlap, at least this width of each, in canvas units, stays uncovered for a finger.
    static constexpr float Finger = 72;

    // The layout of a row or column; may be null.
    engine::LayoutGroup* Row() const { return _singleLayoutGroup.Get(); }
    float BaseSpacing() const { return _baseSpacing; }
    // The layout's spacing for this number of items; empty: the layout keeps its spacing.
    virtual std::optional<float> SpacingFor(size_t count) const;

  private:
    ListItem* AddItemToList(const ListObject& object);
    void Bind(ListItem& item, const ListObject& object, int index);

    engine::Ref<engine::LayoutGroup> _singleLayoutGroup{};
    engine::Ref<ItemListLayout> _layout{};
    float _baseSpacing = 0;
    std::vector<engine::Ref<ListItem>> _selectedItems{};  // in the order in which they were selected
};

class ItemListAutoLayout : public ItemList {};
