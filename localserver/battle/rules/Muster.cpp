#include "battle/rules/Muster.h"

Muster::Muster(const Json& creatures, const Json& heroes) {
    for (const auto& [kind, values] : creatures.AsMembers()) _kinds[kind] = values;
    for (const Json& hero : heroes.AsItems()) _heroes[int(hero["id"].Int())] = hero;
}

Unit Muster::Make(const std::string& kind, int level) const {
    Unit unit;
    unit.Kind = unit.Figure = unit.Name = kind;
    unit.Level = level;
    unit.Life = unit.Own.Life = unit.Own.Reach = 1;
    return unit;
}

Unit Muster::MakeHero(int hero, int level) const {
    const auto authored = _heroes.find(hero);
    Unit unit = Make(authored == _heroes.end() ? std::string() : authored->second["model"].Text(), level);
    unit.Hero = hero;
    unit.Owner = Side::Player;
    return unit;
}
