/*
 * Holds the player's choice of filter and order for a list of cards. Each click moves one setting
 * to its next value, FilterThatHides names the filter that keeps a card out, and IsBefore compares
 * two cards through the row of Orders that the current sort option selects. The three compare
 * functions end in NewFirst, so new cards stay on top in each order.
 */
#include "screens/collection/CardChoice.h"

#include "cards/filter/ScrollListFilter.h"
#include "foundation/collections/CircularList.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"

namespace {

struct Order {
    const char* Label;
    int (*Compare)(const ServerCard& a, const ServerCard& b);
};
// Indexed by the value of SortOption, so the rows must stay in the order of that enum.
constexpr Order Orders[] = {{"A-Z", &CardChoice::SortByAlpha},
                            {"1-9", &CardChoice::SortByCost},
                            {"Rarity", &CardChoice::SortByRarity}};

// New cards come first, then `order` decides.
int NewFirst(const ServerCard& a, const ServerCard& b, int order) {
    return a.MarkAsNew() == b.MarkAsNew() ? order : a.MarkAsNew() ? -1 : 1;
}

template <class T>
T Next(T value) {
    return CircularList<T>::CreateFromEnum().Get(value)->Next->Value;
}

}  // namespace

void CardChoice::ClickSort() { _sort = Next(_sort); }
void CardChoice::ClickFilterOwn() { Own = Next(Own); }

void CardChoice::ClickFilter(const ServerDeck& deck) {
    CircularList<HeroClass> classes;
    classes.Add(HeroClass::None);
    for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot) classes.Add(deck.GetSlotClass(slot));
    classes.Add(HeroClass::All);
    // The chosen class may belong to a hero who has left the deck since. It is then not found, and
    // the filter starts again at None.
    const auto* current = classes.Get(Class);
    Class = current ? current->Next->Value : HeroClass::None;
}

const char* CardChoice::SortLabel() const { return Orders[static_cast<size_t>(_sort)].Label; }

bool CardChoice::IsBefore(const ServerCard& a, const ServerCard& b) const {
    return Orders[static_cast<size_t>(_sort)].Compare(a, b) < 0;
}

CardChoice::Filter CardChoice::FilterThatHides(const ServerCard& card, const ServerDeck& deck) const {
    // New cards stay visible under the Deck filter even without a copy in the deck. A card that
    // fails both filters is reported as Own, as this test comes first.
    if (Own == FilterOwnOption::Deck && deck.GetCardNumber(card.CardID) < 1 && !card.MarkAsNew())
        return Filter::Own;
    const bool isOfClass = Class == HeroClass::None || card.Class == Class || card.Class == HeroClass::All;
    return isOfClass ? Filter::None : Filter::Class;
}

int CardChoice::SortByAlpha(const ServerCard& a, const ServerCard& b) {
    return NewFirst(a, b, ScrollListFilter::SortByAlpha(a, b));
}
int CardChoice::SortByCost(const ServerCard& a, const ServerCard& b) {
    return NewFirst(a, b, ScrollListFilter::SortByCost(a, b));
}
int CardChoice::SortByRarity(const ServerCard& a, const ServerCard& b) {
    // The higher rarity comes first, so the operands are swapped: 3 for `a` and 1 for `b` give 1 -
    // 3 = -2.
    return NewFirst(a, b, a.Rarity == b.Rarity ? ScrollListFilter::SortByAlpha(a, b) : b.Rarity - a.Rarity);
}
