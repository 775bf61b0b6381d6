#pragma once
#include "gui/elements/GUIElement.h"
#include "state/codes/CardCodes.h"

#include <string>

// The settings of a filter for cards.
class ScrollListFilterBase : public GUIElement {
  public:
    enum class SortOption { Alpha, Cost, Rarity };

    SortOption Sort = SortOption::Alpha;
    HeroClass HeroClassFilter = HeroClass::None;  // None: any; All: cards for every class, and all heroes
    RarityType RarityFilter = RarityType::None;   // None: any; heroes always pass
    bool DisableClassAll = false;                 // true: the player has to choose a class
    bool DisableRarityAll = false;                // true: the player has to choose a rarity
};
ENUM_NAMES(ScrollListFilterBase::SortOption, Alpha, Cost, Rarity)

// Further settings for a filter, found by name. They lie on the filter's object.
class ScrollListSubFilter : public ScrollListFilterBase {
  public:
    std::string FilterName{};
};

// Marks a button that chooses a class. Its child "Glow" shows the choice; its child "Number", if there is
// one, shows how many cards the class has.
class TagHeroClass : public engine::Component {
  public:
    ::HeroClass HeroClass = ::HeroClass::None;
};
