#pragma once
#include "battle/CardType.h"
#include "battle/rules/Card.h"
#include "battle/rules/Step.h"

#include <map>
#include <string>
#include <vector>

// What a card does. An upgraded copy has a rule of its own.
struct CardRule {
    enum class Attacks { No, Melee, MeleeAll, Range, RangeAll, RangeTile };
    enum class Aims { Self, Ally, Enemy, Any, Tile, AnyAdjacent };
    // Who has a use for it: a unit that is hurt, lacks mana, has discarded cards, bears harm or help that the
    // card removes, stands beside things.
    enum class Use { Hurt, Power, Pile, Harm, Help, Things };
    static const std::map<std::string, std::string> ClassNames;  // by their letters

    int Number = 0;
    std::string Name{};
    CardType Type = CardType::None;
    std::string Class{};  // "x" is for all
    int Rarity = 0;
    bool IsDrunkInBattles = false;  // a potion; all others are drunk at home
    bool IsHarmful = false, IsHelpful = false;
    int Power = 0;
    Attacks Attack = Attacks::No;
    int AttackValue = 0;
    Aims Target = Aims::Self;
    // "d" discards, "r" range, "o" obstacles, "b" blast, "re", "sr", "use" ...
    std::map<std::string, std::string> Mods{};
    std::vector<Use> Uses{};      // any of them; none: it always does something
    bool IsForAllAllies = false;  // one who has a use for it is enough
    int Expires = Card::Stays;    // 0 when the turn ends in which it was played

    std::vector<Step> Does{};                       // after the hit
    Stats While{};                                  // added as long as it lies there
    std::map<std::string, std::vector<Step>> On{};  // "start", "end", "attack", "hit", "struck", "ally falls"
    bool IsOnce = false;                            // "on" once a turn
    Json Hits = Json::Object();                     // "pierce", "crit", "more"

    bool StaysInPlay() const { return !On.empty() || While != Stats(); }
    bool Has(const std::string& mod) const { return Mods.contains(mod); }
    int NumberOf(const std::string& mod) const;  // 0 without it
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
    int NumberOf(const std::string& name) const;  // of a state: "Dazed"
    // Those that can be upgraded and that somebody of this class can play.
    std::vector<int> UpgradesFor(const std::string& heroClass, int mostRarity) const;

  private:
    std::map<int, CardRule> _rules{}, _upgraded{};
};
