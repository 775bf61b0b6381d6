/*
 * Narrows a list of cards by class and rarity, sorts it, and keeps the captions and class buttons
 * of the filter row in step. SetCardList stores the cards in _baseList, and ApplyFilter writes
 * those that pass into _filteredList, which the caller was given. The choices are read from
 * _currentFilter, which is this object or a sub-filter that SetFilter finds by name. The refresh
 * methods for captions do not touch the cards; RefreshList does that. Taps on a class or rarity
 * raise OnFilterChanged, while SetFilterByClass alone does not.
 */
#include "cards/filter/ScrollListFilter.h"

#include "engine/authored/Registry.h"
#include "engine/core/Part.h"
#include "engine/data/NameOrder.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/collections/CircularList.h"
#include "foundation/text/Util.h"
#include "state/cards/HeroCard.h"

#include <algorithm>

AUTHORED(ScrollListFilterBase, GUIElement, Sort, HeroClassFilter, RarityFilter, DisableClassAll,
         DisableRarityAll);
AUTHORED(ScrollListSubFilter, ScrollListFilterBase, FilterName);
AUTHORED(TagHeroClass, Component, HeroClass);
AUTHORED(ScrollListFilter, ScrollListFilterBase, FilterContainer, LabelSort, LabelFilterByClass,
         LabelFilterByRarity, ClassFilterButtonBox, LabelMessage, ClickSort, ClickFilterByClass,
         ClickFilterByRarity);

// Shared by all filters: ClickSort writes it and Reset starts from it, while SetSort changes only
// the filter in use.
ScrollListFilter::SortOption ScrollListFilter::PreferredSort = SortOption::Alpha;

namespace {

// Gives the value that follows in the ring of the enum. If that is None and a choice has to be
// made, it goes one further, so repeated taps go round without stopping at None.
template <class T>
T After(T value, bool isNoneAllowed) {
    static CircularList<T> ring = CircularList<T>::CreateFromEnum();
    const auto* next = ring.Get(value)->Next;
    return next->Value == T::None && !isNoneAllowed ? next->Next->Value : next->Value;
}

// The starting value of a filter: none, or the first choice if one has to be made.
template <class T>
T NoneOrFirst(bool isNoneAllowed) {
    return isNoneAllowed ? T::None : After(T::None, false);
}

// Gives -1, 0 or 1, of which ApplyFilter reads the sign: Compare(2, 5) is -1, so 2 comes first.
int Compare(int a, int b) { return a < b ? -1 : a > b; }

// Writes the player's choice. Without a choice, writes what can be chosen, in small capitals.
void ShowChoice(const engine::Ref<engine::Label>& label, bool isNone, const std::string& text) {
    if (!label) return;
    label->SetSmallCaps(isNone);
    label->SetText(text);
}

ScrollListFilter::ClassNumbers CountByClass(const std::vector<std::shared_ptr<ServerCard>>& cards) {
    ScrollListFilter::ClassNumbers numbers;
    // A class without cards gets no entry, and RefreshClassButtons relies on that.
    for (const auto& card : cards) ++numbers[card->Class];
    return numbers;
}

}  // namespace

void ScrollListFilter::DoStart() {
    // The order matters: RefreshSort asks the scroll list for its tag, and RefreshFilterByClass
    // needs the glows that TakeClassButtons collects.
    _scrollList = Host().Get<ScrollList>();
    RefreshSort();
    TakeClassButtons();
    RefreshFilterByClass();
    RefreshFilterByRarity();
}

// ---- cards ------------------------------------------------------------------------------------------------

std::shared_ptr<ScrollList::IBackingList> ScrollListFilter::SetCardList(std::vector<ListObject> list) {
    // An empty base list still stands for cards, of which there are none. No base list means that
    // the objects are not cards, and ApplyFilter then does nothing.
    _baseList.emplace();
    for (const ListObject& object : list) {
        if (!object) continue;
        CardPointer card = object.As<ServerCard>();
        if (!card) {  // the list does not contain cards
            _baseList.reset();
            break;
        }
        _baseList->push_back(std::move(card));
    }
    ApplyFilter();
    return _filteredList;
}

void ScrollListFilter::ApplyFilter() {
    if (!_baseList) return;
    std::vector<CardPointer> cards;
    std::ranges::copy_if(*_baseList, std::back_inserter(cards),
                         [this](const CardPointer& card) { return FilterCardForList(*card); });
    // The pre-sort decides first, and the chosen sort only breaks its ties. Cards equal in both
    // keep the order of the base list.
    std::ranges::stable_sort(cards, [this](const CardPointer& a, const CardPointer& b) {
        const int first = _preCardSort ? _preCardSort(*a, *b) : 0;
        return (first != 0 ? first : _cardSort(*a, *b)) < 0;
    });
    // Only the items are replaced, not the list object, so a holder of the pointer from
    // SetCardList gets the new cards.
    _filteredList->Items = MakeListObjects(cards);
    if (LabelMessage) LabelMessage->Host().SetActive(cards.empty());
    Host().SetActive(true);
}

void ScrollListFilter::RefreshList() {
    ApplyFilter();
    if (_scrollList) _scrollList->RefreshSortAndFilter();
}

// A card has to match both class and rarity. HeroClass::All lets hero cards of any class through,
// and hero cards pass whatever rarity is chosen.
bool ScrollListFilter::FilterCardForList(const ServerCard& card) const {
    const bool isHero = dynamic_cast<const HeroCard*>(&card) != nullptr;
    const HeroClass hero = _currentFilter->HeroClassFilter;
    const RarityType rarity = _currentFilter->RarityFilter;
    const bool hasClass = hero == HeroClass::None || hero == card.Class || (hero == HeroClass::All && isHero);
    return hasClass && (rarity == RarityType::None || isHero || card.Rarity == static_cast<int>(rarity));
}

// Number 5 and NumberUpgraded 2 leave 3, which counts as spare; 4 and 2 leave 2, which does not.
// The arguments are swapped so that cards with a spare come first.
int ScrollListFilter::PreSortByUpgrade(const ServerCard& a, const ServerCard& b) {
    const auto hasSpare = [](const ServerCard& card) { return card.Number - card.NumberUpgraded > 2; };
    return Compare(hasSpare(b), hasSpare(a));
}
int ScrollListFilter::SortByAlpha(const ServerCard& a, const ServerCard& b) {
    return engine::CompareNames(a.Name, b.Name);
}
int ScrollListFilter::SortByCost(const ServerCard& a, const ServerCard& b) {
    return a.Power == b.Power ? SortByAlpha(a, b) : Compare(a.Power, b.Power);
}
int ScrollListFilter::SortByRarity(const ServerCard& a, const ServerCard& b) {
    return a.Rarity == b.Rarity ? SortByAlpha(a, b) : Compare(a.Rarity, b.Rarity);
}

// ---- settings ---------------------------------------------------------------------------------------------

void ScrollListFilter::Reset() {
    // Set first, since the refresh methods read the current filter, which may still be a
    // sub-filter. The cards are not filtered anew here.
    _currentFilter = *this;
    Sort = PreferredSort;
    HeroClassFilter = NoneOrFirst<HeroClass>(!DisableClassAll);
    RarityFilter = NoneOrFirst<RarityType>(!DisableRarityAll);
    RefreshSort();
    RefreshFilterByClass();
    RefreshFilterByRarity();
    SetClassNumbers({});
}

// Chooses whose settings count from now on. An unknown name gives false and leaves this object's
// own settings in use. Captions and cards stay as they are until they are refreshed.
bool ScrollListFilter::SetFilter(std::string_view name) {
    _currentFilter = *this;
    if (name.empty()) return true;
    for (ScrollListSubFilter* other : Host().GetAll<ScrollListSubFilter>()) {
        if (other->FilterName != name) continue;
        _currentFilter = *other;
        return true;
    }
    return false;
}

void ScrollListFilter::ClearChoice() {
    _currentFilter->HeroClassFilter = NoneOrFirst<HeroClass>(!_currentFilter->DisableClassAll);
    _currentFilter->RarityFilter = NoneOrFirst<RarityType>(!_currentFilter->DisableRarityAll);
}

void ScrollListFilter::SetSort(SortOption sort) {
    // Made active first, or the test below would fail for a row that is only hidden itself. Under
    // an inactive parent the list is not refreshed.
    Host().SetActive(true);
    _currentFilter->Sort = sort;
    RefreshSort();
    if (Host().IsActiveInTree()) RefreshList();
}

void ScrollListFilter::SetFilterByClass(HeroClass heroClass) {
    Host().SetActive(true);
    if (_currentFilter->HeroClassFilter == heroClass) return;
    _currentFilter->HeroClassFilter = heroClass;
    RefreshFilterByClass();
    if (Host().IsActiveInTree()) RefreshList();
}

void ScrollListFilter::ClickSort() {
    static auto ring = CircularList<SortOption>::CreateFromEnum({SortOption::Rarity});
    // A sort that the ring does not hold stays as it is.
    if (const auto* current = ring.Get(_currentFilter->Sort))
        PreferredSort = _currentFilter->Sort = current->Next->Value;
    RefreshSort();
    RefreshList();
}

void ScrollListFilter::ClickFilterByClass() {
    _currentFilter->HeroClassFilter =
        After(_currentFilter->HeroClassFilter, !_currentFilter->DisableClassAll);
    RefreshFilterByClass();
    RefreshList();
    OnFilterChanged.Raise();
}

void ScrollListFilter::ClickFilterByRarity() {
    _currentFilter->RarityFilter = After(_currentFilter->RarityFilter, !_currentFilter->DisableRarityAll);
    RefreshFilterByRarity();
    RefreshList();
    OnFilterChanged.Raise();
}

// ---- the row ----------------------------------------------------------------------------------------------

void ScrollListFilter::ShowFilter(bool tabs, bool classes) {
    if (FilterContainer) FilterContainer->SetActive(tabs);
    if (ClassFilterButtonBox) ClassFilterButtonBox->SetActive(classes);
    // Brings back the buttons that RefreshClassButtons has hidden; a button is reached as the
    // parent of its glow.
    for (const auto& [hero, glow] : _classFilterBoxGlows) glow->Parent()->SetActive(true);
    RefreshSort();
    RefreshFilterByClass();
    RefreshFilterByRarity();
    OnShowStateChanged.Raise();
}

void ScrollListFilter::RefreshSort() {
    _preCardSort = _scrollList && _scrollList->HasTag("upgrade") ? &PreSortByUpgrade : nullptr;
    struct Way {
        const char* Caption;
        SortFunction Function;
    };
    static const std::map<SortOption, Way> ways = {{SortOption::Alpha, {"A-Z", &SortByAlpha}},
                                                   {SortOption::Cost, {"1-9", &SortByCost}},
                                                   {SortOption::Rarity, {"Rarity", &SortByRarity}}};
    // A new SortOption needs an entry above, as at() throws for a missing one.
    const Way& way = ways.at(_currentFilter->Sort);
    _cardSort = way.Function;
    if (LabelSort) LabelSort->SetText(way.Caption);
}

void ScrollListFilter::RefreshFilterByClass() {
    const HeroClass hero = _currentFilter->HeroClassFilter;
    ShowChoice(LabelFilterByClass, hero == HeroClass::None,
               hero == HeroClass::None  ? "Class"
               : hero == HeroClass::All ? "Any Class"
                                        : engine::EnumName(hero));
    for (const auto& [of, glow] : _classFilterBoxGlows) glow->SetActive(of == hero);
}

void ScrollListFilter::RefreshFilterByRarity() {
    const RarityType rarity = _currentFilter->RarityFilter;
    const bool isNone = rarity == RarityType::None;
    ShowChoice(LabelFilterByRarity, isNone, isNone ? "Rarity" : engine::EnumName(rarity));
}

// ---- the box of classes -----------------------------------------------------------------------------------

void ScrollListFilter::TakeClassButtons() {
    if (!ClassFilterButtonBox) return;
    for (const TagHeroClass* tag : ClassFilterButtonBox->GetAllBelow<TagHeroClass>(engine::Parts::All)) {
        // Buttons that are inactive at this point get no handler and no glow entry, so the methods
        // that go through the glows do not switch them on.
        if (!tag->Host().IsActive()) continue;
        tag->Host().Get<engine::Button>()->Click.Add(this, [this, hero = tag->HeroClass] {
            // A tap on the chosen class shows the cards of all classes again.
            const bool isReleased =
                _currentFilter->HeroClassFilter == hero && !_currentFilter->DisableClassAll;
            // With DisableClassAll a tap on the chosen class keeps it: SetFilterByClass returns
            // early, yet OnFilterChanged is raised.
            SetFilterByClass(isReleased ? HeroClass::None : hero);
            OnFilterChanged.Raise();
        });
        _classFilterBoxGlows[tag->HeroClass] = tag->Host().Find("Glow");
    }
}

// Leaves only the buttons of classes that occur in the cards, then filters by the first of them in
// the box. If no button remains, the filter stays as it was.
void ScrollListFilter::RefreshClassButtons(const std::vector<CardPointer>& cards) {
    const ClassNumbers numbers = CountByClass(cards);
    for (const auto& [hero, glow] : _classFilterBoxGlows) glow->Parent()->SetActive(numbers.contains(hero));
    for (const TagHeroClass* tag : ClassFilterButtonBox->GetAllBelow<TagHeroClass>(engine::Parts::All))
        if (tag->Host().IsActive() && numbers.contains(tag->HeroClass))
            return SetFilterByClass(tag->HeroClass);
}

// No value hides the numbers, while a map that lacks a class writes 0 on its button.
void ScrollListFilter::SetClassNumbers(const std::optional<ClassNumbers>& numbers) {
    for (const auto& [hero, glow] : _classFilterBoxGlows) {
        engine::Object* number = glow->Parent()->Find("Number");
        if (!number) continue;
        number->SetActive(numbers.has_value());
        if (!numbers) continue;
        const auto found = numbers->find(hero);
        engine::Part<engine::Label>(*number).SetText(
            Util::ToGUI(found == numbers->end() ? 0 : found->second));
    }
}

void ScrollListFilter::SetClassNumbersFromList(const std::vector<CardPointer>& cards) {
    SetClassNumbers(CountByClass(cards));
}
