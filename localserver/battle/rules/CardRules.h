#pragma once
#include "battle/CardType.h"
#include "battle/rules/Card.h"
#include "battle/rules/Step.h"

#include <map>
#include <string>
#include <vector>

// The rules of a card. Its upgraded copies have another CardRule.
struct CardRule {
    enum class Attacks { No, Melee, MeleeAll, Range, RangeAll, RangeTile };
    enum class Aims { Self, Ally, Enemy, Any, Tile, AnyAdjacent };
    // What makes the card useful for a unit: lost life, missing mana, discarded cards, a harmful or a helpful
    // card that it removes, obstacles or chests beside the unit.
    enum class Use { Hurt, Power, Pile, Harm, Help, Things };
    static const std::map<std::string, std::string> ClassNames;  // the names of classes by their letters

    int Number = 0;
    std::string Name{};
    CardType Type = CardType::None;
    std::string Class{};  // "x" for cards of all classes
    int Rarity = 0;
    bool IsDrunkInBattles = false;  // a potion for battles; other potions are drunk outside
    bool IsHarmful = false, IsHelpful = false;
    int Power = 0;
    Attacks Attack = Attacks::No;
    int AttackValue = 0;
    Aims Target = Aims::Self;
    // The card's modifiers by their letters: "d" cards to discard, "r" more range, "o" ignored obstacles, "b"
    // size of the blast, "re" effect that the hero needs, "sr" condition about units nearby, "use" see `Uses`
    // ...
    std::map<std::string, std::string> Mods{};
    std::vector<Use> Uses{};      // the card has an effect if one of these applies, or if there are none
    bool IsForAllAllies = false;  // helps all allies, and can be played if one of them needs it
    // Turns until the card goes. 0: at the end of the turn in which it was played.
    int Expires = Card::Stays;

    std::vector<Step> Does{};                       // carried out after the attack, if the card has one
    Stats While{};                                  // added to the unit's values while the card is on it
    std::map<std::string, std::vector<Step>> On{};  // "start", "end", "attack", "hit", "struck", "ally falls"
    bool IsOnce = false;                            // the steps in `On` happen only once a turn
    // How the attack hits: "pierce" ignores armor, "crit" makes each hit critical ("bare": only on units
    // without armor), "more" adds damage.
    Json Hits = Json::Object();

    bool StaysInPlay() const { return !On.empty() || While != Stats(); }
    bool Has(const std::string& mod) const { return Mods.contains(mod); }
    int NumberOf(const std::string& mod) const;  // the modifier's number; 0 without it
};

// The rules of all cards, made once from the card list.
class CardRules {
  public:
    CardRules() = default;
    explicit CardRules(const Json& cards);
    bool Knows(int number) const { return _rules.contains(number); }
    // A card that the list does not have does nothing.
    const CardRule& Of(int number, bool isUpgraded = false) const;
    const CardRule& Of(const Card& card) const { return Of(card.Number, card.IsUpgraded); }
    int NumberOf(const std::string& name) const;  // the number of a card by its name, such as "Dazed"
    // The cards up to this rarity that can be upgraded and that a hero of this class can play.
    std::vector<int> UpgradesFor(const std::string& heroClass, int mostRarity) const;

  private:
    std::map<int, CardRule> _rules{}, _upgraded{};
};
