#pragma once
#include "battle/rules/BattleState.h"
#include "battle/rules/CardRules.h"

#include <vector>

class Battle;

// Whom and what a unit can aim at, bare-handed or with a card, exactly as clients offer it. What does not
// depend on where it stands is found once, so that many places are quickly compared.
class Aim {
  public:
    Aim(const Battle& battle, const Unit& by, bool isShot, const CardRule* with);
    // Whom the unit can aim at; or all whom a card without a single target strikes, with its area around this
    // tile.
    std::vector<int> Targets(Tile from, Tile at) const;
    // Where a card for a tile can be aimed at.
    std::vector<Tile> Places(Tile from) const;

  private:
    enum class Reach { Beside, Shot, Range, Sight, Area };

    void FindLimits(const Stats& own, const CardRule* with);
    void FindCandidates(const Battle& battle, CardRule::Aims aims, const CardRule* with);
    bool IsInReach(const Unit& unit, Tile from, Tile at) const;
    bool IsInRange(Tile from, Tile tile) const;
    bool Sees(const Unit* unit, Tile from, Tile tile) const;  // who stands on the tile, if anybody does

    const BattleState& _now;
    const Unit& _by;
    Reach _reach = Reach::Beside;
    bool _isAttack = true;
    Tiles _taken{};  // by all others
    std::vector<const Unit*> _candidates{};
    int _limit = 0;  // 16 times the square of the longest distance
    int _blast = 0;
    int _ignored = 0;  // so many tiles may be in the way
};
