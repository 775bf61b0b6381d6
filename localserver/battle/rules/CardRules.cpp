/*
 * Turns the authored card list into two tables of CardRule by card number, one for plain and one
 * for upgraded copies, which the lookups then only read. Each card's object goes through ReadRule,
 * which calls ReadValues and its helpers. An unknown attack, target or step stops the loading with
 * an exception, while unknown words in "use" and unknown keys in "while" do not. An upgraded rule
 * is read from a changed copy of the whole object, so it is complete without the plain one.
 */
#include "battle/rules/CardRules.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>
#include <stdexcept>

namespace {

// Find turns the position in this list into the enumerator, so the order here has to match
// CardRule::Attacks, and that of the next list CardRule::Aims. "Range" at position 3 becomes
// Attacks::Range.
constexpr const char* Attacks[] = {"No", "Melee", "MeleeAll", "Range", "RangeAll", "RangeTile"};
constexpr const char* Aims[] = {"Self", "Ally", "Enemy", "Any", "Tile", "AnyAdjacent"};

template <class Kind>
Kind Find(const auto& names, const Json& name) {
    // Null gives the enumerator with the value 0: Attacks::No or Aims::Self.
    if (name.IsNull()) return Kind();
    const auto found = std::ranges::find(names, name.Text());
    if (found == std::end(names)) throw std::invalid_argument("no kind of card: " + name.Text());
    return Kind(found - std::begin(names));
}

// "d=2;o" gives "d" the text "2" and "o" the text "0". If a modifier is repeated, the last one
// counts.
std::map<std::string, std::string> ReadMods(const std::string& list) {
    std::map<std::string, std::string> mods;
    std::istringstream pairs(list);
    for (std::string pair; std::getline(pairs, pair, ';');) {
        const std::size_t equals = pair.find('=');
        mods[pair.substr(0, equals)] = equals == std::string::npos ? "0" : pair.substr(equals + 1);
    }
    return mods;
}

// Reads the modifier "use". Clients read the same words.
void ReadUses(CardRule& rule) {
    using enum CardRule::Use;
    const std::map<std::string, CardRule::Use> uses{{"hurt", Hurt}, {"mana", Power},    {"discarded", Pile},
                                                    {"harm", Harm}, {"things", Things}, {"help", Help}};
    std::istringstream words(rule.Mods["use"]);
    for (std::string word; std::getline(words, word, ',');) {
        // "all" is no use but sets the flag below: "hurt,all" gives one use, Hurt, and
        // IsForAllAllies.
        if (const auto use = uses.find(word); use != uses.end()) rule.Uses.push_back(use->second);
        rule.IsForAllAllies |= word == "all";
    }
}

std::vector<Step> ReadSteps(const Json& authored) {
    std::vector<Step> steps = Step::ReadAll(authored);
    // Step::ReadAll leaves out what it cannot read, so a smaller count is the only sign of a
    // misspelt step.
    if (steps.size() != authored.Size())
        throw std::invalid_argument("no step of a card: " + authored.Print());
    return steps;
}

// A key that is no value of units is an effect, such as "ca".
Stats ReadStats(const Json& authored) {
    // Second is null for a key that sets a single value. "armor" with 2 sets both ArmorMelee and
    // ArmorMissile to 2.
    struct Name {
        const char* Key;
        int Stats::*First;
        int Stats::*Second;
    };
    constexpr Name Names[] = {
        {"armor", &Stats::ArmorMelee, &Stats::ArmorMissile},
        {"armorMissile", &Stats::ArmorMissile, nullptr},
        {"damage", &Stats::DamageMelee, &Stats::DamageMissile},
        {"damageMelee", &Stats::DamageMelee, nullptr},
        {"damageMissile", &Stats::DamageMissile, nullptr},
        {"crit", &Stats::Crit, nullptr},
        {"life", &Stats::Life, nullptr},
        {"move", &Stats::Move, nullptr},
        {"range", &Stats::Range, nullptr},
        {"sprint", &Stats::Sprint, nullptr},
    };
    Stats stats;
    for (const auto& [key, value] : authored.AsMembers()) {
        const auto name = std::ranges::find_if(Names, [&](const Name& name) { return key == name.Key; });
        if (name != std::end(Names)) {
            stats.*name->First = int(value.Int());
            if (name->Second) stats.*name->Second = int(value.Int());
        } else if (key == "resist") {
            stats.Elements[Step::ReadElement(value.Text())] = 'p';
        } else {
            stats.Effects[key] = int(value.Int());
        }
    }
    return stats;
}

CardRule ReadValues(const Json& card) {
    // Bits of "scope", which can be combined: 3 makes a card both helpful and harmful.
    constexpr int Helps = 1, Harms = 2;
    CardRule rule;
    rule.Number = int(card["id"].Int());
    rule.Name = card["name"].Text();
    rule.Type = ReadCardType(card["type"].Text());
    rule.IsDrunkInBattles = rule.Type == CardType::Potion && card["sub"].Text() != "mi";
    rule.Class = card.Has("class") ? card["class"].Text() : "x";
    rule.Rarity = int(card["rarity"].Int());
    rule.IsHelpful = (card["scope"].Int() & Helps) != 0;
    rule.IsHarmful = (card["scope"].Int() & Harms) != 0;
    rule.Power = int(card["power"].Int());
    rule.Attack = Find<CardRule::Attacks>(Attacks, card["attack"]);
    rule.AttackValue = int(card["attackValue"].Int());
    rule.Target = Find<CardRule::Aims>(Aims, card["target"]);
    rule.Mods = ReadMods(card["mods"].Text());
    if (rule.Has("use")) ReadUses(rule);
    // Without a number of their own, abilities and potions go at the end of the turn, and all
    // other types stay.
    rule.Expires = int(card["expireTotal"].Int(
        rule.Type == CardType::Ability || rule.Type == CardType::Potion ? 0 : Card::Stays));
    rule.Does = ReadSteps(card["does"]);
    rule.While = ReadStats(card["while"]);
    for (const auto& [event, steps] : card["on"].AsMembers()) rule.On[event] = ReadSteps(steps);
    rule.IsOnce = card["once"].Int() == 1;
    rule.Hits = card["hits"];
    return rule;
}

// Adds the card's id and name to the message, since the helpers know only the word that they could
// not read. Other kinds of exceptions pass through unchanged.
CardRule ReadRule(const Json& card) {
    try {
        return ReadValues(card);
    } catch (const std::invalid_argument& fault) {
        throw std::invalid_argument("card " + card["id"].Text() + ", \"" + card["name"].Text() +
                                    "\": " + fault.what());
    }
}

}  // namespace

const std::map<std::string, std::string> CardRule::ClassNames{
    {"a", "Archer"}, {"f", "Fighter"}, {"m", "Mage"}, {"p", "Priest"}, {"r", "Rogue"}};

// A modifier without a number gives 0, just like a missing one; only Has tells them apart.
int CardRule::NumberOf(const std::string& mod) const {
    const auto found = Mods.find(mod);
    return found == Mods.end() ? 0 : std::atoi(found->second.c_str());
}

CardRules::CardRules(const Json& cards) {
    for (const Json& card : cards.AsItems()) {
        const int number = int(card["id"].Int());
        _rules[number] = ReadRule(card);
        // This key decides whether a card can be upgraded. Without it the card gets no entry in
        // _upgraded, and UpgradesFor does not offer it.
        if (!card.Has("upgradedPower")) continue;
        Json upgraded = card;
        upgraded["power"] = card["upgradedPower"];
        upgraded["attackValue"] = card["upgradedAttackValue"];
        // Merged after the two numbers above are set, so that "upgraded" is applied on top of
        // them.
        upgraded.Merge(card["upgraded"]);
        _upgraded[number] = ReadRule(upgraded);
    }
}

// Asking for the upgraded copy of a card that has none gives its plain rule. Nothing is static
// because a reference to it is returned.
const CardRule& CardRules::Of(int number, bool isUpgraded) const {
    static const CardRule Nothing;
    const auto& rules = isUpgraded && _upgraded.contains(number) ? _upgraded : _rules;
    const auto rule = rules.find(number);
    return rule == rules.end() ? Nothing : rule->second;
}

std::vector<int> CardRules::UpgradesFor(const std::string& heroClass, int mostRarity) const {
    std::vector<int> cards;
    // The class and rarity are those of the upgraded rule. The map's order makes the result ascend
    // by card number.
    for (const auto& [number, rule] : _upgraded)
        if ((rule.Class == "x" || rule.Class == heroClass) && rule.Rarity <= mostRarity)
            cards.push_back(number);
    return cards;
}

// If several cards share the name, the lowest number is returned; 0 means that there is none.
int CardRules::NumberOf(const std::string& name) const {
    const auto rule =
        std::ranges::find_if(_rules, [&](const auto& entry) { return entry.second.Name == name; });
    return rule == _rules.end() ? 0 : rule->first;
}
