#pragma once
#include "gui/elements/GUIElement.h"
#include "state/codes/CardCodes.h"

#include <string>

// What a filter of cards is set to.
class ScrollListFilterBase : public GUIElement {
  public:
    enum class SortOption { Alpha, Cost, Rarity };

    SortOption Sort = SortOption::Alpha;
    HeroClass HeroClassFilter = HeroClass::None;  // None: any; All: cards that every class can use
    RarityType RarityFilter = RarityType::None;   // None: any
    bool DisableClassAll = false;                 // a class has to be chosen
    bool DisableRarityAll = false;                // ... or a rarity
};
ENUM_NAMES(ScrollListFilterBase::SortOption, Alpha, Cost, Rarity)

// Other settings under a name, on the filter's object.
class ScrollListSubFilter : public ScrollListFilterBase {
  public:
    std::string FilterName{};
};

// Marks a button that chooses a class. Its child "Glow" shows the choice, and "Number", if there is one, how
// many cards it has.
class TagHeroClass : public engine::Component {
  public:
    ::HeroClass HeroClass = ::HeroClass::None;
};
