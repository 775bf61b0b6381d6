/*
 * Builds units from authored JSON, which the constructor files by kind, and for heroes also by id.
 * Make does the shared work, and MakeHero calls it with the hero's model, then replaces what holds
 * only for creatures. MakeElite changes a creature that Make has already finished.
 */
#include "battle/rules/Muster.h"

#include <cctype>
#include <sstream>

namespace {

constexpr int MoreLife = 9;         // percent of a creature's life that each level adds
constexpr int LifeOfElite = 25;     // additional life of an elite, in percent
constexpr int LevelsPerDamage = 3;  // each 3 levels add 1 damage: first at level 4

// The numbers of an authored hero or creature, in the order in which clients read those of heroes.
Stats ReadStats(const Json& authored, int level) {
    Stats stats;
    int lifePerLevel = 0;
    // The order has to be that of the numbers in "stats". One character is skipped after each
    // number, and if the text ends early, the remaining fields keep their defaults.
    int* const fields[] = {&stats.Life,         &lifePerLevel,      &stats.PowerPerTurn,  &stats.ArmorMelee,
                           &stats.ArmorMissile, &stats.DamageMelee, &stats.DamageMissile, &stats.Range,
                           &stats.Move,         &stats.Sprint};
    std::istringstream numbers(authored["stats"].Text());
    for (int* const field : fields) {
        numbers >> *field;
        numbers.ignore();
    }
    // The authored numbers are those of level 1. 30 life with 4 per level gives 38 at level 3.
    stats.Life += lifePerLevel * (level - 1);
    // A damage of 0 stays 0 at every level. A damage of 3 becomes 5 at level 7, as 6 / 3 adds 2.
    for (int* const damage : {&stats.DamageMelee, &stats.DamageMissile})
        if (*damage > 0) *damage += (level - 1) / LevelsPerDamage;
    stats.Crit = int(authored["crit"].Int());
    stats.Reach = 1;
    return stats;
}

std::string Lower(std::string text) {
    for (char& letter : text) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

}  // namespace

Muster::Muster(const Json& creatures, const Json& heroes) {
    for (const auto& [kind, values] : creatures.AsMembers()) _kinds[kind] = values;
    // Heroes come second, so a hero's model replaces a creature kind of the same name.
    for (const Json& hero : heroes.AsItems()) {
        _kinds[hero["model"].Text()] = hero;
        _heroes[int(hero["id"].Int())] = hero;
    }
}

Unit Muster::Make(const std::string& kind, int level) const {
    Unit unit;
    unit.Kind = unit.Figure = unit.Name = kind;
    unit.Level = level;
    unit.Own.Life = unit.Own.Reach = 1;
    if (const auto known = _kinds.find(kind); known != _kinds.end()) {
        const Json& authored = known->second;
        unit.Name = authored["name"].Text();
        if (authored.Has("figure")) unit.Figure = authored["figure"].Text();
        unit.Own = ReadStats(authored, level);
        unit.IsChest = authored["chest"].Int() == 1;
        // Only kinds without a class grow by percent, rounded to the nearest: 20 life at level 3
        // is (20 * 118 + 50) / 100 = 24.
        if (authored.Has("class"))
            unit.Class = char(std::tolower(authored["class"].Text()[0]));
        else
            unit.Own.Life = (unit.Own.Life * (100 + MoreLife * (level - 1)) + 50) / 100;
    }
    // Has to come after ReadStats, whose result replaces all of Own. MakeHero and MakeElite take
    // the effect away again.
    unit.Own.Effects[PlaysNoCards] = 1;
    unit.Life = unit.Own.Life;
    return unit;
}

void Muster::MakeElite(Unit& creature) const {
    // Raises the full life first and then sets the current life to it, so the creature ends
    // unhurt. The quarter is rounded down: 30 becomes 37.
    creature.Life = creature.Own.Life += creature.Own.Life * LifeOfElite / 100;
    const auto known = _kinds.find(creature.Kind);
    if (known == _kinds.end()) return;
    const Json& authored = known->second;
    // A creature that was given another name than its kind's keeps it.
    if (creature.Name == authored["name"].Text()) creature.Name = "Elite " + creature.Name;
    if (!authored.Has("plays")) return;
    creature.Class = authored["plays"].Text();
    creature.Own.PowerPerTurn = 1;
    creature.Own.Effects.erase(PlaysNoCards);
}

Unit Muster::MakeHero(int hero, int level) const {
    const auto authored = _heroes.find(hero);
    Unit unit = Make(authored == _heroes.end() ? std::string() : authored->second["model"].Text(), level);
    unit.Name = authored == _heroes.end() ? std::string() : authored->second["name"].Text();
    if (authored != _heroes.end()) unit.Key = Lower(authored->second["short"].Text());
    // Removes PlaysNoCards, which Make gives to every unit.
    unit.Own.Effects.clear();
    unit.Hero = hero;
    unit.Owner = Side::Player;
    return unit;
}
