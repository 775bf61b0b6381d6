#pragma once
#include "engine/data/EnumNames.h"
#include "foundation/codes/HeroClass.h"

class ServerCard;
class ServerDeck;

// Which cards the deck editor lists, and in which order, as the player has chosen it.
class CardChoice {
  public:
    enum class SortOption { Alpha, Cost, Rarity };
    enum class FilterOwnOption { Owned, Deck };
    enum class Filter { None, Own, Class };

    HeroClass Class = HeroClass::None;  // None: every class; All: only cards for all classes
    FilterOwnOption Own = FilterOwnOption::Owned;

    void ClickSort();
    void ClickFilter(const ServerDeck& deck);  // steps through the classes of the deck's heroes
    void ClickFilterOwn();

    const char* SortLabel() const;
    bool IsBefore(const ServerCard& a, const ServerCard& b) const;
    Filter FilterThatHides(const ServerCard& card, const ServerDeck& deck) const;

    // Below 0: `a` comes first. New cards come before all others.
    static int SortByAlpha(const ServerCard& a, const ServerCard& b);
    static int SortByCost(const ServerCard& a, const ServerCard& b);
    static int SortByRarity(const ServerCard& a, const ServerCard& b);

  private:
    SortOption _sort = SortOption::Alpha;  // kept from visit to visit
};
ENUM_NAMES(CardChoice::SortOption, Alpha, Cost, Rarity)
ENUM_NAMES(CardChoice::FilterOwnOption, Owned, Deck)
