#pragma once
#include "battle/rules/BattleState.h"
#include "battle/rules/CardRules.h"

#include <vector>

class Battle;

// What a unit can aim at, with its own attack or a card, by the same rules as in clients. What does not
// depend on the unit's place is computed once, as the opponent compares many places.
class Aim {
  public:
    Aim(const Battle& battle, const Unit& by, bool isShot, const CardRule* with);
    // The units that can be chosen as target from the tile `from`; for a card that hits several at once, all
    // that it hits, with its area around `at`.
    std::vector<int> Targets(Tile from, Tile at) const;
    // For a card that is aimed at a tile or an area: the tiles that can be chosen. Empty for other cards.
    std::vector<Tile> Places(Tile from) const;

  private:
    enum class Reach { Beside, Shot, Range, Sight, Area };

    void FindLimits(const Stats& own, const CardRule* with);
    void FindCandidates(const Battle& battle, CardRule::Aims aims, const CardRule* with);
    bool IsInReach(const Unit& unit, Tile from, Tile at) const;
    bool IsInRange(Tile from, Tile tile) const;
    bool Sees(const Unit* unit, Tile from, Tile tile) const;  // `unit`: the unit on the tile, or null

    const BattleState& _now;
    const Unit& _by;
    Reach _reach = Reach::Beside;
    bool _isAttack = true;
    Tiles _taken{};  // tiles where other units stand
    std::vector<const Unit*> _candidates{};
    int _limit = 0;  // 16 times the square of the longest distance
    int _blast = 0;
    int _ignored = 0;  // how many obstacles may be in the line of sight
};
