#pragma once
#include "cards/filter/ScrollListFilterBase.h"
#include "engine/core/Event.h"
#include "gui/lists/ScrollList.h"

#include <map>
#include <optional>
#include <string_view>

class ServerCard;
namespace engine {
class Label;
}

// Filters a scroll list of cards by class and rarity, and sorts it, by the buttons of its row.
// Its own settings are the usual ones; ScrollListSubFilter components beside it hold others by name.
class ScrollListFilter : public ScrollListFilterBase, public FiltersList {
  public:
    using CardPointer = std::shared_ptr<ServerCard>;
    using ClassNumbers = std::map<HeroClass, int>;
    static SortOption PreferredSort;  // what the player chose last, on any screen

    // ---- set in the scene; each may be missing ----
    engine::Ref<engine::Object> FilterContainer{};
    engine::Ref<engine::Label> LabelSort{}, LabelFilterByClass{}, LabelFilterByRarity{};
    engine::Ref<engine::Object> ClassFilterButtonBox{};  // holds a button with a TagHeroClass for each class
    engine::Ref<engine::Label> LabelMessage{};           // shown if no card passes the filter

    engine::Event<> OnShowStateChanged{};
    engine::Event<> OnFilterChanged{};  // the player has chosen a class or a rarity

    int GetTotalCount() const { return _filteredList->GetTotalCount(); }
    std::shared_ptr<ScrollList::IBackingList> SetCardList(std::vector<ListObject> list) override;
    void ApplyFilter();
    void RefreshList();

    // ---- settings ----
    void Reset();  // drops the chosen class and rarity; the list changes with the next cards or setting
    bool SetFilter(std::string_view name);  // an empty or unknown name means the usual settings
    void ClearChoice();                     // allows any class and rarity, unless one has to be chosen
    void SetSort(SortOption sort);
    void SetFilterByClass(HeroClass heroClass);
    void RequireClassFilter(bool require) { _currentFilter->DisableClassAll = require; }
    void ShowFilter(bool show) { ShowFilter(show, show); }
    void ShowFilter(bool tabs, bool classes);

    // ---- the box of classes ----
    // Shows only the classes that have cards, and chooses the first of them.
    void RefreshClassButtons(const std::vector<CardPointer>& cards);
    void SetClassNumbers(const std::optional<ClassNumbers>& numbers);
    void SetClassNumbersFromList(const std::vector<CardPointer>& cards);

    void ClickSort();
    void ClickFilterByClass();
    void ClickFilterByRarity();

    // ---- sorting: below 0 if `a` comes first ----
    static int PreSortByUpgrade(const ServerCard& a, const ServerCard& b);  // upgradable cards first
    static int SortByAlpha(const ServerCard& a, const ServerCard& b);
    static int SortByCost(const ServerCard& a, const ServerCard& b);
    static int SortByRarity(const ServerCard& a, const ServerCard& b);
    bool FilterCardForList(const ServerCard& card) const;

    void DoAwake() override { _currentFilter = *this; }
    void DoStart() override;

  private:
    using SortFunction = int (*)(const ServerCard&, const ServerCard&);
    void RefreshSort();
    void RefreshFilterByClass();
    void RefreshFilterByRarity();
    void TakeClassButtons();

    engine::Ref<ScrollListFilterBase> _currentFilter{};
    engine::Ref<ScrollList> _scrollList{};
    std::map<HeroClass, engine::Ref<engine::Object>> _classFilterBoxGlows{};
    std::optional<std::vector<CardPointer>> _baseList{};
    std::shared_ptr<ScrollList::BaseBackingList> _filteredList =
        std::make_shared<ScrollList::BaseBackingList>(std::vector<ListObject>());
    SortFunction _preCardSort = nullptr, _cardSort = &SortByAlpha;
};
