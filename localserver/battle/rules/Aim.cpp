/*
 * Settles in two stages what a unit can aim at. The constructor sorts the attack or card into one
 * kind of reach, then fixes its range, blast, ignored obstacles and list of candidates. Targets
 * and Places test those candidates, or the tiles of the ground, against a given place, so one
 * object serves for many places. It keeps pointers and references into the battle's state next to
 * values computed from it, so it has to be built anew once units, cards in play or ground change.
 */
#include "battle/rules/Aim.h"

#include "battle/rules/Battle.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace {

constexpr int Everything = 20;  // a card that ignores this many obstacles ignores them all
constexpr int Anywhere = std::numeric_limits<int>::max();

int ModOf(const CardRule* card, const std::string& letters) {
    if (!card) return 0;
    const auto mod = card->Mods.find(letters);
    return mod == card->Mods.end() ? 0 : std::atoi(mod->second.c_str());
}

// A quarter of a tile is added to the range, which makes the area rounder.
int LimitOf(int range) { return range > 0 ? (4 * range + 1) * (4 * range + 1) : -1; }

}  // namespace

Aim::Aim(const Battle& battle, const Unit& by, bool isShot, const CardRule* with)
    : _now(battle.Now()), _by(by), _taken(_now.TakenBy(by.ID)) {
    using enum CardRule::Attacks;
    // A card's own attack overrides `isShot`, which counts only without a card. With no card the
    // result is Range or Melee, so `with` is not null where its target is read below.
    const CardRule::Attacks attack = with ? with->Attack : isShot ? Range : Melee;
    const CardRule::Aims aims = attack != No ? CardRule::Aims::Enemy : with->Target;
    _isAttack = attack != No;
    if (attack == Melee || attack == MeleeAll || aims == CardRule::Aims::AnyAdjacent)
        _reach = Reach::Beside;
    else if (attack == Range)
        _reach = Reach::Shot;
    else if (attack == RangeAll)
        _reach = Reach::Range;
    else
        _reach = attack == RangeTile || aims == CardRule::Aims::Tile ? Reach::Area : Reach::Sight;
    FindLimits(battle.StatsOf(by), with);
    FindCandidates(battle, aims, with);
}

void Aim::FindLimits(const Stats& own, const CardRule* with) {
    const bool isUnlimited = _reach == Reach::Sight || (_reach == Reach::Area && !_isAttack) ||
                             (_reach == Reach::Area && own.Has("icr"));
    // IsInRange compares 16 times the squared distance. So 32 admits a diagonal neighbour (16 * 2)
    // but not a tile two steps away (16 * 4).
    const int besideOnly = 2 * 16;
    // For range 3 the limit is 13 * 13 = 169: a tile 3 across and 1 up passes with 160, one 3
    // across and 2 up fails with 208. Range 0 or less gives -1, which not even distance 0 meets.
    _limit = isUnlimited                               ? Anywhere
             : _reach == Reach::Area && own.Range == 0 ? besideOnly
                                                       : LimitOf(own.Range + ModOf(with, "r"));
    _blast = ModOf(with, "b");
    const auto through = own.Effects.find("io");
    // The card's number and the unit's effect do not add up; the larger one counts.
    _ignored = std::max(ModOf(with, "o"), through == own.Effects.end() ? 0 : through->second);
}

void Aim::FindCandidates(const Battle& battle, CardRule::Aims aims, const CardRule* with) {
    if (aims == CardRule::Aims::Self) {
        _candidates = {&_by};
        return;
    }
    const auto hasIt = [&](const Unit& unit) {
        return std::ranges::any_of(
            _now.InPlay, [&](const Card& card) { return card.On == unit.ID && card.Number == with->Number; });
    };
    for (const Unit& unit : _now.Units) {
        const bool isFriend = unit.Owner == _by.Owner;
        if (!unit.Stands() || unit.Owner == Side::None || (isFriend && aims == CardRule::Aims::Enemy) ||
            (!isFriend && aims == CardRule::Aims::Ally) || (unit.ID == _by.ID && _reach == Reach::Beside))
            continue;
        const Stats stats = battle.StatsOf(unit);
        // hasIt reads `with`, which is null for a unit's own attack, so `_isAttack` has to be
        // tested before it.
        if (stats.Has("nt") || (!isFriend && stats.Has("nto")) || (_isAttack ? stats.Has("na") : hasIt(unit)))
            continue;
        // Only attacks can be aimed at a chest.
        if (!_isAttack && (unit.IsChest || battle.WhyNoUse(*with, unit))) continue;
        _candidates.push_back(&unit);
    }
}

std::vector<int> Aim::Targets(Tile from, Tile at) const {
    std::vector<int> targets;
    for (const Unit* unit : _candidates)
        if (IsInReach(*unit, from, at)) targets.push_back(unit->ID);
    return targets;
}

bool Aim::IsInReach(const Unit& unit, Tile from, Tile at) const {
    if (unit.ID == _by.ID) return true;
    if (_reach == Reach::Beside) return unit.IsNear(from, _by.Size, 1);
    // Here `from` plays no part: Places tells whether `at` can be chosen, and this finds who
    // stands within the blast around it.
    if (_reach == Reach::Area) return unit.IsNear(at, 1, _blast);
    // One tile of a large unit is enough, if that tile passes all the tests.
    for (int x = 0; x < unit.Size; ++x)
        for (int y = 0; y < unit.Size; ++y) {
            const Tile tile{unit.At.X + x, unit.At.Y + y};
            const bool isBeside = std::abs(tile.X - from.X) <= 1 && std::abs(tile.Y - from.Y) <= 1;
            if (_now.Ground.Holds(tile) && !(_reach == Reach::Shot && isBeside) && IsInRange(from, tile) &&
                Sees(&unit, from, tile))
                return true;
        }
    return false;
}

bool Aim::IsInRange(Tile from, Tile tile) const {
    const int x = tile.X - from.X, y = tile.Y - from.Y;
    return 16 * (x * x + y * y) <= _limit;
}

bool Aim::Sees(const Unit* unit, Tile from, Tile tile) const {
    if (_ignored >= Everything) return true;
    if (!unit || unit->Size == 1) return _now.Ground.Sees(from, tile, _taken, _ignored);
    Tiles others = _taken;  // without the unit's own tiles, since it does not hide itself
    others.Remove(unit->At, unit->Size, unit->Size);
    return _now.Ground.Sees(from, tile, others, _ignored);
}

std::vector<Tile> Aim::Places(Tile from) const {
    std::vector<Tile> places;
    if (_reach != Reach::Area) return places;
    const Tile first = _now.Ground.First(), last = _now.Ground.Last();
    for (int x = first.X; x <= last.X; ++x)
        for (int y = first.Y; y <= last.Y; ++y) {
            const Tile tile{x, y};
            const Obstacle* obstacle = _now.Ground.ObstacleAt(tile);
            // Any obstacle keeps a card without attack off its tile; an attack is kept off just by
            // those that block sight. A unit on the tile does not rule it out.
            if (tile != from && !(obstacle && (obstacle->BlocksSight || !_isAttack)) &&
                IsInRange(from, tile) && Sees(_now.StandsAt(tile), from, tile))
                places.push_back(tile);
        }
    return places;
}
