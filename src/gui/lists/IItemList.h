#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class ListItem;

// Sets layout, rotation or marks of an item each time that the list binds it to an object. `totalCount` is -1
// if the list does not know it.
using AdjustItemFunction = std::function<void(ListItem& item, int index, int totalCount)>;

// What a list offers its items.
struct IItemList {
    virtual ~IItemList() = default;
    virtual const std::vector<AdjustItemFunction>& GetAdjustPre() const = 0;   // run before an item is bound
    virtual const std::vector<AdjustItemFunction>& GetAdjustPost() const = 0;  // run after an item is bound
    virtual void ClickItem(ListItem& item) = 0;
    // Tags are words that change how the items behave.
    virtual bool HasTag(std::string_view tag) const = 0;
    virtual void SetTag(const std::vector<std::string>& tags) = 0;
    virtual void ClearTags() = 0;
};
