#include "battle/opponent/Strikes.h"

#include "battle/opponent/Discards.h"
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"

#include <algorithm>
#include <limits>

namespace {

// Values in points of damage. Added: if the target falls, for the share of life that it lacks, for each
// effect of a card, and for each further target. Taken off: for a sprint, for each enemy beside a unit that
// shoots, and for the cost of the way.
constexpr double Kill = 5, Missing = 2, Sprint = 1.5, Beset = 1.2, Way = 0.005, Effect = 1.5, Further = 4;
// For units of the player's enemies: added for the closest target, and for a target that would fall.
constexpr double Closest = 5;

bool IsForOne(const CardRule* card) {
    return !card || card->Attack == CardRule::Attacks::Melee || card->Attack == CardRule::Attacks::Range;
}

}  // namespace

Strikes::Strikes(const Battle& battle, const Unit& by) : _battle(battle), _by(by), _prey(battle, by) {
    const Stats stats = battle.StatsOf(by);
    const std::vector<Card>& hand = battle.Now().PilesOf(by.Owner).Hand;
    if (by.AttacksLeft < 1 || stats.Has("ca") || (hand.empty() && !IsAnybodyNear(stats))) return;
    // The player's enemies prefer the closest target, and a tutorial tells him so. His own units don't.
    if (by.Owner == Side::Enemy) _closest = StepsToClosest();
    Take(Order::Kind::Melee, 0);
    if (stats.Range > 0) Take(Order::Kind::Shot, 0);
    for (const Card& card : hand)
        if (battle.Rules().Cards.Of(card).Attack != CardRule::Attacks::No && !battle.WhyNotPlay(by, card.ID))
            Take(Order::Kind::Card, card.ID);
}

// Whether an enemy is near enough for a unit without cards: a quick check, as most creatures are far away.
bool Strikes::IsAnybodyNear(const Stats& stats) const {
    const int steps = stats.Move + stats.Sprint + std::max(stats.Range, 1);
    return std::ranges::any_of(_battle.Now().Units, [&](const Unit& unit) {
        return unit.Stands() && unit.Owner == Other(_by.Owner) && unit.IsNear(_by, steps);
    });
}

int Strikes::StepsToClosest() const {
    int steps = std::numeric_limits<int>::max();
    for (const Unit* unit : _prey.Enemies) steps = std::min(steps, unit->StepsTo(_by));
    return steps;
}

void Strikes::Take(Order::Kind use, int card) {
    using enum CardRule::Attacks;
    const BattleState& now = _battle.Now();
    const CardRule* with = nullptr;
    bool isShot = use == Order::Kind::Shot;
    if (card != 0) {
        with = &_battle.Rules().Cards.Of(*std::ranges::find(now.PilesOf(_by.Owner).Hand, card, &Card::ID));
        isShot = with->Attack != Melee && with->Attack != MeleeAll;
    }
    Weapon weapon{.Aims = Aim(_battle, _by, isShot, with),
                  .Use = {.Does = use, .Unit = _by.ID, .Card = card},
                  .IsShot = isShot,
                  .With = with};
    if (with) {
        weapon.Use.Discards = Discards(_battle, *with, card);
        weapon.Worth = Effect * double(with->Does.size()) - with->Power;
    }
    for (const Unit& enemy : now.Units) {
        if (!enemy.Stands() || enemy.Owner != Other(_by.Owner)) continue;
        const double damage =
            _battle.ExpectedDamage({.By = _by.ID, .From = _by.At, .IsShot = isShot, .With = with}, enemy);
        if (damage < Prey::LeastBlow && _prey.CanBeHurt) {
            weapon.Against[enemy.ID] = 0;
            continue;
        }
        const double missing = 1 - double(enemy.Life) / std::max(_battle.StatsOf(enemy).Life, 1);
        const bool falls = damage >= enemy.Life;
        const bool isPreferred = _closest > 0 && (falls || enemy.StepsTo(_by) <= _closest);
        weapon.Against[enemy.ID] = std::min<double>(damage, enemy.Life) + (falls ? Kill : 0) +
                                   (isPreferred ? Closest : 0) + Missing * missing;
    }
    _weapons.push_back(std::move(weapon));
}

int Strikes::Beside(Tile tile) const {
    return int(std::ranges::count_if(_battle.Now().Units, [&](const Unit& unit) {
        return unit.Stands() && unit.Owner == Other(_by.Owner) && unit.IsNear(tile, _by.Size, 1);
    }));
}

std::optional<Order> Strikes::Best() const {
    if (_weapons.empty()) return {};
    const int walk = _by.MovesLeft > 1 ? 10 * _battle.StatsOf(_by).Move : 0;
    std::map<Tile, Path> places = _battle.PathsOf(_by);
    places[_by.At] = {};
    Choice best;
    for (const auto& [tile, path] : places) {
        const double worth = -Way * path.Cost - (path.Cost > walk ? Sprint : 0);
        const double beset = Beset * Beside(tile);
        Choice here{.Worth = best.Worth};
        for (const Weapon& weapon : _weapons)
            Compare(weapon, tile, worth - (weapon.IsShot ? beset : 0), here);
        if (!here.First) continue;
        best = here;
        if (tile != _by.At)
            best.First = {.Does = Order::Kind::Move, .Unit = _by.ID, .At = tile, .Steps = path.Steps};
    }
    return best.First;
}

std::optional<Order> Strikes::BestFromHere() const {
    Choice best;
    for (const Weapon& weapon : _weapons) Compare(weapon, _by.At, 0, best);
    return best.First;
}

void Strikes::Compare(const Weapon& weapon, Tile from, double worth, Choice& best) const {
    const bool isArea = weapon.With && weapon.With->Attack == CardRule::Attacks::RangeTile;
    for (const Tile at : isArea ? weapon.Aims.Places(from) : std::vector{from}) {
        const std::vector<int> targets = weapon.Aims.Targets(from, at);
        for (const int target : targets) {
            const double further = IsForOne(weapon.With) ? 0 : Further * double(targets.size() - 1);
            const double sum = worth + weapon.Worth + weapon.Against.at(target) + further;
            if (sum <= best.Worth) continue;
            best = {sum, weapon.Use};
            best.First->Target = IsForOne(weapon.With) ? target : -1;
            best.First->At = isArea ? at : _battle.Now().Find(target)->At;
        }
    }
}
