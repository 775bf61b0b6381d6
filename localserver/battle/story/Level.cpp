#include "battle/story/Level.h"

#include "battle/rules/Rulebook.h"

Battle Level::Build(const Rulebook& rules, Party party, std::uint64_t seed) const {
    Battle battle(rules, Board({{"b", _authored["box"]}, {"os", _authored["os"]}, {"obs", _authored["obs"]}}),
                  seed);
    std::vector<Tile> places;
    for (const Json& place : _authored["start"].AsItems()) places.push_back(ReadTile(place.Text()));
    for (const Json& card : _authored["top"].AsItems()) party.OnTop.push_back(int(card.Int()));
    battle.Join(Side::Player, party, places);
    for (const auto& [key, authored] : _authored["units"].AsMembers()) {
        Unit unit = Make(authored, battle.Now(), rules);
        unit.Key = key;
        std::vector<int> cards;
        for (const Json& card : authored["cards"].AsItems()) cards.push_back(int(card.Int()));
        battle.Add(std::move(unit), cards);
    }
    return battle;
}

Unit Level::Make(const Json& authored, const BattleState&, const Rulebook& rules) const {
    Unit unit =
        rules.Muster.Make(authored["is"].Text(), int(_authored["level"].Int(1) + authored["up"].Int()));
    unit.At = ReadTile(authored["at"].Text());
    return unit;
}
