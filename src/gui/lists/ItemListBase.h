#pragma once
#include "gui/lists/IItemList.h"

#include <set>

// Keeps the tags of a list, and the functions that adjust each item when it is bound.
class ItemListBase : public IItemList {
  public:
    std::vector<::AdjustItemFunction> AdjustItemPre{}, AdjustItemPost{};
    ::AdjustItemFunction AdjustItemFunction{};  // each item keeps a copy, run after AdjustItemPost

    const std::vector<::AdjustItemFunction>& GetAdjustPre() const override { return AdjustItemPre; }
    const std::vector<::AdjustItemFunction>& GetAdjustPost() const override { return AdjustItemPost; }
    bool HasTag(std::string_view tag) const override { return _tags.contains(tag); }
    void SetTag(const std::vector<std::string>& tags) override { _tags = {tags.begin(), tags.end()}; }
    void ClearTags() override { _tags.clear(); }

  private:
    std::set<std::string, std::less<>> _tags{};
};
