// Units: how they come, move, are pushed and go.
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/rules/Step.h"
#include "battle/rules/Witness.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace {

// Stats count Move and Sprint in tiles, paths count in cost; this converts between them.
constexpr int CostOfTile = 10;
constexpr int BumpDamage = 2;
constexpr int TurnsOfChest = 8;

// The cost of the longest way that the unit can still go: its walk and its sprint.
int CostLeft(const Unit& unit, const Stats& stats) {
    // With a Move of 4 and a Sprint of 3, a unit with 2 moves left can go for 70, with 1 left for
    // 30, and with none for 0.
    if (stats.Has("ca") || stats.Has("cm")) return 0;
    return CostOfTile * ((unit.MovesLeft > 1 ? stats.Move : 0) + (unit.MovesLeft > 0 ? stats.Sprint : 0));
}

// Each character is a direction digit, which the caller must have checked. The "::" reaches the
// function for one direction, which this overload would otherwise hide.
int CostOf(const std::string& steps) {
    int cost = 0;
    for (const char step : steps) cost += ::CostOf(step - '0');
    return cost;
}

}  // namespace

// The order matters: the tile is sought before the unit is in the list, and the cards are laid
// after that, because they need its ID.
int Battle::Add(Unit unit, const std::vector<int>& cards) {
    unit.ID = NewID();
    unit.At = Nearest(unit.At, unit.Size);
    unit.IsFriend = unit.Owner != Side::Enemy && unit.Own.Move > 0;
    if (unit.IsChest) unit.Until = _now.Turn + TurnsOfChest;
    // Compared before cards can change the greatest life. A unit that comes with 10 of 10 and a
    // card that adds 2 starts with 12, while one with 7 of 10 keeps its 7.
    const bool isUnhurt = unit.Life == unit.Own.Life;
    const int id = unit.ID;
    _now.Units.push_back(std::move(unit));
    for (const int card : cards) Lay(card, id, 0, {});
    if (Get(id).IsChest) Lay(_rules.Cards.NumberOf("Crumbling"), id, 0, {});
    // Looked up only after the cards are laid; the local unit has been moved from and must not be
    // used again.
    Unit& added = Get(id);
    if (isUnhurt) added.Life = StatsOf(added).Life;
    MakeReady(added);
    FaceEnemy(added);
    return id;
}

void Battle::FaceEnemies() {
    for (Unit& unit : _now.Units) FaceEnemy(unit);
}

// Turns the unit to the closest standing enemy that isn't a chest, measured between corners. Of
// equally close ones the first in the list counts, and without an enemy the facing stays.
void Battle::FaceEnemy(Unit& unit) const {
    if (unit.IsChest || unit.Owner == Side::None) return;
    const auto distance = [&unit](const Unit& other) {
        const int x = other.At.X - unit.At.X, y = other.At.Y - unit.At.Y;
        return x * x + y * y;
    };
    const Unit* nearest = nullptr;
    for (const Unit& other : _now.Units)
        if (other.Owner == Other(unit.Owner) && other.Stands() && !other.IsChest &&
            (!nearest || distance(other) < distance(*nearest)))
            nearest = &other;
    if (nearest) unit.Facing = WayTo(unit.At, nearest->At);
}

// A free tile at the wished place has distance 0 and wins at once. Among equally close tiles the
// one with the lower X, then the lower Y, is taken. If there is room nowhere, the wished tile
// comes back unchanged.
Tile Battle::Nearest(Tile at, int size) const {
    const Tiles taken = _now.TakenBy();
    const Tile first = _now.Ground.First(), last = _now.Ground.Last();
    Tile nearest = at;
    int least = std::numeric_limits<int>::max();
    for (int x = first.X; x <= last.X; ++x)
        for (int y = first.Y; y <= last.Y; ++y) {
            const int distance = (x - at.X) * (x - at.X) + (y - at.Y) * (y - at.Y);
            if (distance >= least || !_now.Ground.HasRoom({x, y}, size, taken)) continue;
            nearest = {x, y};
            least = distance;
        }
    return nearest;
}

// Gives a unit what it has for one turn. It runs at the beginning of its side's turn, and also
// when a unit is added or raised.
void Battle::MakeReady(Unit& unit, int morePower) {
    const Stats stats = StatsOf(unit);
    unit.MovesLeft = 2;
    unit.AttacksLeft = unit.AttacksPerTurn;
    unit.PotionsLeft = 1;
    unit.HasMoved = false;
    if (!stats.Has(Muster::PlaysNoCards))
        unit.Power = std::max(unit.Power, std::min(unit.Power + stats.PowerPerTurn + morePower, MostPower));
}

// The unit stays in the list and is only marked, so its ID can still be looked up. Its cards are
// collected first because Leave changes the cards in play.
void Battle::Remove(int unit) {
    Get(unit).IsGone = true;
    std::vector<int> cards;
    for (const Card& card : _now.InPlay)
        if (card.On == unit) cards.push_back(card.ID);
    for (const int card : cards) Leave(card);
}

void Battle::Show(int unit) {
    Unit& shown = Get(unit);
    if (!shown.IsHidden) return;
    shown.At = Nearest(shown.At, shown.Size);  // another unit may stand where this one has waited
    shown.IsHidden = false;
}

// A unit other than a hero that joins the player fights without cards: it loses its power, and
// MakeReady gives none to units with this mark.
void Battle::ChangeSide(int unit, Side side) {
    Unit& changed = Get(unit);
    changed.Owner = side;
    if (side != Side::Player || changed.IsHero()) return;
    changed.Own.Effects[Muster::PlaysNoCards] = 1;
    changed.Power = 0;
}

// Brings back the player's fallen units that lie on the board, with half of their greatest life
// rounded down, but at least 1: 15 gives 7.
void Battle::Raise() {
    const bool isHisTurn = _now.Active() == Side::Player && !_now.IsTurnOver;
    for (Unit& unit : _now.Units)
        if (unit.LiesWhenFallen() && unit.Owner == Side::Player && unit.Life <= 0) {
            unit.At = Nearest(unit.At, unit.Size);
            unit.Life = std::max(StatsOf(unit).Life / 2, 1);
            unit.WasRaised = true;
            const int power = unit.Power;
            MakeReady(unit);
            unit.Power = power;  // without the power that MakeReady adds for the beginning of a turn
        }
    Piles& own = _now.PilesOf(Side::Player);
    for (std::vector<Card>* cards : {&own.Hand, &own.Deck, &own.Discarded})
        for (Card& card : *cards) {
            if (card.Was == 0) continue;  // only cards that had become vengeance are changed back
            // The exchange also clears Was, so raising again leaves the card alone.
            card.Number = std::exchange(card.Was, 0);
            card.IsUpgraded = std::exchange(card.WasUpgraded, false);
        }
    // Outside the player's own turn the current turn ends here. The truce lasts until BeginTurn
    // starts a turn of the player.
    if (!isHisTurn) _now.IsTurnOver = _now.IsTruce = true;
}

// An empty result means that the unit may act. The existence test must come before the other tests
// of the unit, which use the pointer.
std::optional<std::string> Battle::WhyNotUse(int unit) const {
    const Unit* used = _now.Find(unit);
    if (_now.IsTurnOver) return "The turn is over";
    if (!used || used->IsGone || used->IsHidden) return "There is no such hero";
    if (used->Owner != _now.Active()) return "This is not your hero";
    if (used->Life <= 0) return "Hero is dead";
    if (StatsOf(*used).Has("ca")) return "Hero cannot act";
    return {};
}

// The unit's own tiles don't count as taken, so a large unit can step onto a place that overlaps
// its old one.
std::map<Tile, Path> Battle::PathsOf(const Unit& unit) const {
    return _now.Ground.Paths(unit.At, unit.Size, CostLeft(unit, StatsOf(unit)), _now.TakenBy(unit.ID));
}

// Walks the ordered steps one by one, so each tile on the way needs room, not just the last. The
// cost is that of the steps as given, even if a shorter way exists.
std::optional<std::string> Battle::WhyNotMove(const Order& order) const {
    if (auto reason = WhyNotUse(order.Unit)) return reason;
    const Unit& unit = *_now.Find(order.Unit);
    const Tiles taken = _now.TakenBy(unit.ID);
    Tile at = unit.At;
    for (const char step : order.Steps) {
        if (step < '0' || step > '8' || step - '0' == NoWay) return "There is no such step";
        at = Next(at, step - '0');
        if (!_now.Ground.HasRoom(at, unit.Size, taken)) return "Something is in the way";
    }
    if (at != order.At || order.Steps.empty()) return "These steps do not lead there";
    const Stats stats = StatsOf(unit);
    if (stats.Has("cm")) return "Hero cannot move";
    if (CostOf(order.Steps) > CostLeft(unit, stats)) return "This is too far";
    return {};
}

// Expects an order that WhyNotMove has accepted; the last step gives the facing, so there must be
// one.
void Battle::Move(const Order& order, Witness& witness) {
    witness.Moves(Get(order.Unit), order.Steps, order.At);
    Unit& unit = Get(order.Unit);
    // With a Move of 4, a way of cost 40 is a walk and leaves the sprint, while 50 uses up both. A
    // second move is a sprint however short it is.
    const bool isSprint = unit.MovesLeft < 2 || CostOf(order.Steps) > CostOfTile * StatsOf(unit).Move;
    unit.At = order.At;
    unit.Facing = order.Steps.back() - '0';
    unit.MovesLeft = isSprint ? 0 : 1;
    unit.HasMoved = true;
    if (isSprint) Lay(_rules.Cards.NumberOf("Unbalanced"), order.Unit, 1, {.By = order.Unit});
}

void Battle::Push(int unit, int way, int tiles, Witness& witness) {
    // A copy, so that place and size stay at hand while Hurt changes the unit.
    const Unit pushed = Get(unit);
    if (way == NoWay || !pushed.Stands() || StatsOf(pushed).Has("firm")) return;
    const Tiles taken = _now.TakenBy(unit);
    Tile to = pushed.At;
    bool isStopped = false;
    // Goes tile by tile and stops at the first without room: pushed 3 tiles with the second
    // blocked, the unit moves 1 and bumps. The damage is the same however many tiles were left.
    for (; tiles > 0 && !isStopped; --tiles) {
        isStopped = !_now.Ground.HasRoom(Next(to, way), pushed.Size, taken);
        if (!isStopped) to = Next(to, way);
    }
    if (to != pushed.At) {
        witness.IsPushed(Get(unit), to, false);
        Get(unit).At = to;
    }
    if (!isStopped) return;
    witness.IsPushed(Get(unit), to, false);
    Hurt(unit, BumpDamage, {}, witness);
    for (int x = 0; x < pushed.Size; ++x)
        for (int y = 0; y < pushed.Size; ++y) {
            // Looks one tile ahead of each tile of the unit, so a large unit breaks what stands
            // along its whole front. Obstacles that block sight hold.
            const Tile tile = Next({to.X + x, to.Y + y}, way);
            const Obstacle* obstacle = _now.Ground.ObstacleAt(tile);
            if (obstacle && !obstacle->BlocksSight) _now.Ground.Break(tile);
        }
}
