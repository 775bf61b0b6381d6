/*
 * Turns the authored JSON of a level into a battle, and derives variants of the level by editing a
 * copy of that JSON, so that the level itself stays unchanged. Build sets up the board, lets the
 * party join and then puts the authored units one after another. For each of them Make starts from
 * the rulebook or from a copied hero and lays the authored values over it.
 */
#include "battle/story/Level.h"

#include "battle/rules/Rulebook.h"

#include <algorithm>
#include <set>

namespace {

std::vector<int> ReadCards(const Json& list) {
    std::vector<int> cards;
    for (const Json& card : list.AsItems()) cards.push_back(int(card.Int()));
    return cards;
}

// "copy 2" copies the player's second hero; numbers from 4 on mean heroes who are not in this battle, if
// there are any. A copy has none of the hero's power, and plays no cards.
Unit Copy(int number, const BattleState& now) {
    constexpr int Company = 3;
    std::vector<Unit> heroes;
    for (const Unit& unit : now.Units)
        if (unit.IsHero() && unit.Owner == Side::Player) heroes.push_back(unit);
    if (number > Company && !now.AtHome.empty()) heroes = now.AtHome;
    if (heroes.empty()) return {};
    // With two heroes at home, "copy 5" takes index (5 - 3 - 1) % 2 = 1, the second. The remainder
    // makes a number beyond the end of the list begin again at its first hero.
    Unit copy = heroes[std::size_t(number > Company ? number - Company - 1 : number - 1) % heroes.size()];
    copy.ID = copy.Hero = 0;
    copy.Name = "Fair Copy";
    copy.Life = copy.Own.Life;
    copy.Power = 0;
    copy.Own.Effects[Muster::PlaysNoCards] = 1;
    return copy;
}

}  // namespace

bool Level::HasLeader(const Json& wave) {
    return std::ranges::any_of(wave.AsItems(), [](const Json& unit) { return unit.Has("name"); });
}

int Level::LastRound() const {
    const std::string goal = _authored["goal"].Text();
    return goal.starts_with("last ") ? int(Json(goal.substr(5)).Int()) : 0;
}

Battle Level::Build(const Rulebook& rules, Party party, std::uint64_t seed) const {
    Battle battle(rules, Board({{"b", _authored["box"]}, {"os", _authored["os"]}, {"obs", _authored["obs"]}}),
                  seed);
    std::vector<Tile> places;
    for (const Json& place : _authored["start"].AsItems()) places.push_back(ReadTile(place.Text()));
    party.OnTop = ReadCards(_authored["top"]);
    party.IsOwnFirst = _authored["ownFirst"].Int() == 1;
    // The party joins before the units are put: a "copy" takes its hero from the battle, and Put
    // leaves out a hero who is already there.
    battle.Join(Side::Player, party, places);
    for (const auto& [name, authored] : _authored["units"].AsMembers()) Put(name, authored, battle);
    // Has to follow the units, whose classes and levels decide which cards are dealt.
    if (_authored["elite"].Int() == 1) DealToElites(battle);
    battle.FaceEnemies();
    return battle;
}

Level Level::Harder(int levels) const {
    Json authored = _authored;
    // A level without a number counts as 1, so that Harder(2) makes it 3.
    authored.Merge({{"level", _authored["level"].Int(1) + levels}, {"elite", 1}});
    return Level(std::move(authored));
}

Level Level::ForVeterans() const {
    Json authored = _authored;
    authored.Remove("top");
    return Level(std::move(authored));
}

Level Level::WithoutLessons() const {
    Json authored = _authored;
    authored.Remove("tags");
    return Level(std::move(authored));
}

void Level::DealToElites(Battle& battle) const {
    constexpr int LevelsOfRarity = 4, Copies = 2;
    // A set, so that several units of one class don't bring the same card more than once. A unit
    // of level 9 asks for the upgrades of rarity 9 / 4 = 2.
    std::set<int> cards;
    for (const Unit& unit : battle.Now().Units)
        if (unit.Owner == Side::Enemy && !unit.Class.empty())
            for (const int card : battle.Rules().Cards.UpgradesFor(unit.Class, unit.Level / LevelsOfRarity))
                cards.insert(card);
    Party elites;
    for (const int card : cards) elites.Deck.insert(elites.Deck.end(), Copies, {card, true});
    battle.Join(Side::Enemy, elites, {});
}

// A hero whom the level adds may already be there: when the level is played again, he may be in the player's
// party.
void Level::Put(const std::string& name, const Json& authored, Battle& battle) const {
    // Made before the test, which needs the final name: the level can override the one from the
    // rulebook.
    Unit unit = Make(authored, battle);
    const bool isThere = std::ranges::any_of(
        battle.Now().Units, [&](const Unit& one) { return one.IsHero() && one.Name == unit.Name; });
    if (isThere) return;
    unit.Key = name;
    battle.Add(std::move(unit), ReadCards(authored["cards"]));
}

Side Level::ReadSide(const std::string& side) {
    return side == "ally" ? Side::Player : side == "none" ? Side::None : Side::Enemy;
}

Unit Level::Make(const Json& authored, const Battle& battle) const {
    const std::string kind = authored["is"].Text(), at = authored["at"].Text();
    const int level = int(_authored["level"].Int(1) + authored["up"].Int());
    Unit unit = kind.starts_with("copy ") ? Copy(int(Json(kind.substr(5)).Int(1)), battle.Now())
                                          : battle.Rules().Muster.Make(kind, level);
    // The later name wins: one for this single unit replaces the level's name for its kind.
    for (const Json& name : {_authored["names"][kind], authored["name"]})
        if (!name.IsNull()) unit.Name = name.Text();
    if (authored.Has("figure")) unit.Figure = authored["figure"].Text();
    unit.Size = int(authored["size"].Int(1));
    unit.Owner = ReadSide(authored["side"].Text());
    unit.IsHidden = authored["hidden"].Int() == 1;
    unit.Keeps = authored["keeps"].Int() == 1;
    // Relies on the owner set above. A chest that isn't the enemy's loses its role as a chest, and
    // the elite values below go to enemies other than chests.
    unit.IsChest = unit.IsChest && unit.Owner == Side::Enemy;
    if (_authored["elite"].Int() == 1 && unit.Owner == Side::Enemy && !unit.IsChest)
        battle.Rules().Muster.MakeElite(unit);
    if (authored["stays"].Int() == 1) unit.Own.Effects["cm"] = unit.Own.Effects["firm"] = 1;
    // "at" can name a unit instead of a tile, and the new unit then starts from that unit's tile.
    // The named one has to be in the battle already, so the order of the entries matters.
    const Unit* there = battle.Now().Find(at);
    unit.At = there ? there->At : ReadTile(at);
    return unit;
}
