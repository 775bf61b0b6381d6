// What a step of a card or a scene does.
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/rules/Step.h"
#include "battle/rules/Witness.h"

#include <algorithm>
#include <tuple>

namespace {

constexpr int LevelsPerGrowth = 4;  // levels of the acting unit that add 1 to heals and states

// Whether a potion causes the step. The level of the unit that drinks it adds nothing to the healing.
bool IsPotion(const Cause& cause) { return cause.Card > 0 && cause.Card < Battle::FirstID; }

// Squared distance between the corner tiles, whatever the sizes of the units. MeantBy only
// compares these values with each other, so the root isn't needed.
int DistanceOf(const Unit& unit, const Unit& other) {
    const int across = unit.At.X - other.At.X, along = unit.At.Y - other.At.Y;
    return across * across + along * along;
}

// The direction from the unit to the other, between their nearest tiles.
int WayBetween(const Unit& unit, const Unit& other) {
    // Moves a coordinate into the span first to first + size - 1 that a unit covers on that axis.
    const auto nearest = [](int to, int first, int size) { return std::clamp(to, first, first + size - 1); };
    // The other unit's tile is chosen first, then the unit's own tile nearest to it. For a unit of
    // size 2 at (0,0) and one of size 1 at (1,3), these are (1,3) and (1,1), so the way is
    // straight along Y and not slanted as it would be from the corner (0,0).
    const Tile to{nearest(unit.At.X, other.At.X, other.Size), nearest(unit.At.Y, other.At.Y, other.Size)};
    return WayTo({nearest(to.X, unit.At.X, unit.Size), nearest(to.Y, unit.At.Y, unit.Size)}, to);
}

// Turns until the last card of this number leaves the unit; 0 without a card that leaves.
int TurnsLeft(const BattleState& now, int number, int unit) {
    int turns = 0;
    // Copies of the same card aren't added up: with 2 and 5 turns left the result is 5.
    for (const Card& card : now.InPlay)
        if (card.On == unit && card.Number == number) turns = std::max(turns, card.Expires);
    return turns;
}

// The side that the step means. A step of a scene acts for the player.
Side SideOf(const BattleState& now, const Step& step, const Cause& cause) {
    const Unit* by = now.Find(cause.By);
    // A cause without an acting unit, or with one that nobody owns, counts as the player's, and
    // "foe" then means the side against the player.
    const Side own = by && by->Owner != Side::None ? by->Owner : Side::Player;
    return step.To == "foe" ? Other(own) : own;
}

// Whether a step for all enemies means this unit: no chest, and no unit that cannot be attacked.
bool IsEnemyOf(const Battle& battle, Side side, const Unit& unit) {
    if (unit.Owner != Other(side) || unit.IsChest) return false;
    const Stats stats = battle.StatsOf(unit);
    return !stats.Has("na") && !stats.Has("nt") && !stats.Has("nto");
}

// Returns IDs and not pointers, so the caller can go through the list while the step changes the
// units. The list is made once, before the step acts on the first unit.
std::vector<int> MeantBy(const Battle& battle, const Step& step, const Cause& cause) {
    // Fallen units would fail the Stands() test below, so the targets are handed on as they are.
    if (step.To == "fallen") return cause.Targets;
    const BattleState& now = battle.Now();
    const Side side = SideOf(now, step, cause);
    std::vector<const Unit*> meant;
    for (const Unit& unit : now.Units) {
        // A step with no known word in To means the chosen targets. With "near" the targets
        // themselves are left out, because the step is then for the units around them.
        const bool isTarget = std::ranges::find(cause.Targets, unit.ID) != cause.Targets.end();
        const bool isMeant = step.To == "self"       ? unit.ID == cause.By
                             : step.To == "attacker" ? unit.ID == cause.Foe
                             : step.To == "allies"   ? unit.Owner == side
                             : step.To == "enemies"  ? IsEnemyOf(battle, side, unit)
                                                     : isTarget;
        if (isMeant && unit.Stands() && !(step.More.Has("near") && isTarget)) meant.push_back(&unit);
    }
    // Only the first target is the middle. Without one, neither the distance nor the limit "most"
    // applies.
    const Unit* middle = cause.Targets.empty() ? nullptr : now.Find(cause.Targets.front());
    if (step.More.Has("near") && middle) {
        std::erase_if(meant,
                      [&](const Unit* unit) { return !unit->IsNear(*middle, int(step.More["near"].Int())); });
        // The sort puts the closest first, so the cut below drops the farthest: of five units in
        // reach and a "most" of 2, the two closest stay. Units at equal distance keep their order
        // in the state.
        std::ranges::stable_sort(meant, {}, [&](const Unit* unit) { return DistanceOf(*unit, *middle); });
        meant.resize(std::min(meant.size(), std::size_t(step.More["most"].Int())));
    }
    std::vector<int> units;
    for (const Unit* unit : meant) units.push_back(unit->ID);
    return units;
}

// The name of a potion, or of a card that is in play or was just played.
std::string NameOf(const Battle& battle, int card) {
    // A card that was just played may already lie in a discard pile, so both piles are searched
    // after the cards in play. An ID found nowhere is looked up as a card number, which is how a
    // potion gets its name.
    const auto isMeant = [card](const Card& one) { return one.ID == card; };
    const BattleState& now = battle.Now();
    for (const std::vector<Card>* cards : {&now.InPlay, &now.Sides[0].Discarded, &now.Sides[1].Discarded})
        if (const auto found = std::ranges::find_if(*cards, isMeant); found != cards->end())
            return battle.Rules().Cards.Of(*found).Name;
    return battle.Rules().Cards.Of(card).Name;
}

}  // namespace

// Whole steps only: level 3 gives 0, level 7 gives 1 and level 8 gives 2. A cause without an
// acting unit gives 0.
int Battle::GrowthOf(const Cause& cause) const {
    const Unit* by = _now.Find(cause.By);
    return by ? by->Level / LevelsPerGrowth : 0;
}

// Checks the step's condition, then hands the step to the piles, to the ground, to the card itself
// or to each unit it means. A condition that isn't met ends the step without any effect.
void Battle::Act(const Step& step, const Cause& cause, Witness& witness) {
    using enum Step::Verb;
    const Unit* by = _now.Find(cause.By);
    if (step.If == "kill" && !cause.HasKilled) return;
    // Without an acting unit this condition doesn't hold the step back.
    if (step.If == "still" && by && by->HasMoved) return;
    if (step.If == "fire" && cause.Kind != Element::Fire) return;
    switch (step.Does) {
        case Draw:
        case Discard:
        case Recover:
        case Fetch:
            return ActOnPiles(step, cause);
        case Spawn:
        case Ground:
        case Break:
        case Sight:
            return ActOnGround(step, cause, witness);
        case Leave:
            // The verbs brought in by "using enum" hide methods of the same name, so Leave needs
            // "this->" here, as do Draw and Push further down.
            return step.What == "all" ? LeaveAll(cause.Card) : this->Leave(cause.Card);
        case Block:
            return;  // BlocksOf has already counted it in the attack's damage
        case Give:
            // With a pile named in Of the new card goes to that pile; otherwise Give falls through
            // and lays a card on each unit that is meant.
            if (!step.Of.empty()) return ActOnPiles(step, cause);
            [[fallthrough]];
        default:
            for (const int unit : MeantBy(*this, step, cause)) ActOn(unit, step, cause, witness);
    }
}

// Does the part of a step that concerns one unit. Act calls it once for each unit from MeantBy, so
// amounts aren't shared out: a damage of 3 on two units is 3 for each.
void Battle::ActOn(int unit, const Step& step, const Cause& cause, Witness& witness) {
    using enum Step::Verb;
    Unit& target = Get(unit);
    switch (step.Does) {
        case Heal:
            return HealBy(unit, step, cause);
        case Power:
            // The outer max keeps a unit that already has more than MostPower from losing power
            // through the cap.
            target.Power = std::max(target.Power, std::min(target.Power + step.Amount, MostPower));
            return;
        case Damage: {
            const auto card = std::ranges::find(_now.InPlay, cause.Card, &Card::ID);
            // The markers count only while the causing card is in play; if it has left, the step's
            // own amount is used.
            int damage = step.What == "markers" && card != _now.InPlay.end() ? card->Markers : step.Amount;
            if (step.More["twice"].Text() == "moved" && target.HasMoved) damage *= 2;
            // The cause is copied so that the step's element applies to this damage alone and the
            // caller's cause stays as it was for further units.
            Cause own = cause;
            own.Kind = step.Kind;
            return Hurt(unit, damage, own, witness);
        }
        case Give: {
            // The card is given by its name in What or, if that is empty, by its number in Amount.
            const int number = step.What.empty() ? step.Amount : _rules.Cards.NumberOf(step.What);
            int turns = step.For;
            if (turns > 0 && step.To == "attacker") ++turns;  // the attacker's current turn does not count
            // Laying the card again prolongs it: a step for 2 turns on a unit whose card has 3
            // left lays it for 5.
            if (step.More.Has("more")) turns += TurnsLeft(_now, number, unit);
            return Lay(number, unit, turns, cause);
        }
        case Lift:
            return LiftFrom(unit, step);
        // A written way is read as an offset from the zero tile. Otherwise the push leads away
        // from the acting unit, and without one the way is NoWay, on which Push does nothing.
        case Push: {
            const int way = step.More.Has("way") ? WayTo({}, ReadTile(step.More["way"].Text()))
                            : cause.By != 0      ? WayBetween(Get(cause.By), target)
                                                 : NoWay;
            return this->Push(unit, way, step.Amount, witness);
        }
        case Jump:
        case Swap:
            return Place(unit, step, cause, witness);
        case Ready:
            if (step.What == "attack") ++target.AttacksLeft;
            // 2 gives back both the walk and the sprint, see CostLeft; an extra attack is added to
            // those that are left.
            if (step.What == "move") target.MovesLeft = 2;
            return;
        default:
            return;
    }
}

void Battle::HealBy(int unit, const Step& step, const Cause& cause) {
    if (step.To == "fallen") {
        Get(unit).Life = step.Amount;  // keeps the unit from falling, even when it cannot be healed
        return;
    }
    const bool isShare = step.What == "half dealt";
    // Half of the damage dealt, rounded up: 5 gives 3 and 1 gives 1.
    const int life = isShare ? (cause.Dealt + 1) / 2 : step.Amount;
    // Nothing dealt means no healing at all, not even the bonus. A share grows with the damage
    // already, so it gets no addition for the level.
    if (life > 0) Heal(unit, life + MoreHealedBy(cause, !isShare));
}

// The bonus is for cards at the moment they are played: scenes, potions and cards that lie in play
// get none. A unit of level 8 with a "healing" of 3 adds 2 + 3 = 5, or 3 where the level doesn't
// count. The acting unit must still be in the state, because it is looked up without a check.
int Battle::MoreHealedBy(const Cause& cause, bool grows) const {
    const bool isInPlay = std::ranges::find(_now.InPlay, cause.Card, &Card::ID) != _now.InPlay.end();
    if (cause.By == 0 || IsPotion(cause) || isInPlay) return 0;
    const Stats stats = StatsOf(*_now.Find(cause.By));
    const auto more = stats.Effects.find("healing");
    return (grows ? GrowthOf(cause) : 0) + (more == stats.Effects.end() ? 0 : more->second);
}

// Only cards with a time limit can be removed, and none from a unit with "prc". LiftFrom, CardsFor
// and the check before a card is offered share this test, so they agree on what is removable.
bool Battle::CanLift(const Card& card, bool isHarm) const {
    const CardRule& rule = _rules.Cards.Of(card);
    return card.Expires > 0 && (isHarm ? rule.IsHarmful : rule.IsHelpful) &&
           !StatsOf(*_now.Find(card.On)).Has("prc");
}

// Cards that prevent healing are removed first, then cards with the most damage, then cards that last
// longest.
void Battle::LiftFrom(int unit, const Step& step) {
    std::vector<const Card*> cards;
    for (const Card& card : _now.InPlay)
        if (card.On == unit && CanLift(card, step.Of == "harm")) cards.push_back(&card);
    // The tuples are compared from left to right, largest first. A "sick" card without markers
    // comes before one with 5 markers, and of two cards with 5 markers the one that expires later
    // goes first.
    std::ranges::stable_sort(cards, std::greater(), [this](const Card* card) {
        return std::tuple(_rules.Cards.Of(*card).While.Has("sick"), card->Markers, card->Expires);
    });
    // The pointers lead into InPlay, which Leave changes, so the IDs are collected before the
    // first card leaves.
    std::vector<int> lifted;
    for (const Card* card : cards)
        if (int(lifted.size()) < step.Amount) lifted.push_back(card->ID);
    for (const int card : lifted) Leave(card);
}

// Moves the acting unit, for a swap to the tile of the other unit and for a jump to the aimed
// tile, or nowhere if none was aimed at. The witness is told before each change and so still sees
// the unit on its old tile.
void Battle::Place(int unit, const Step& step, const Cause& cause, Witness& witness) {
    const Tile from = Get(cause.By).At;
    const Tile to = step.Does == Step::Verb::Swap ? Get(unit).At : cause.At.value_or(from);
    witness.IsPushed(Get(cause.By), to, true);
    Get(cause.By).At = to;
    // A jump leaves the other unit alone, and a unit that swaps with itself is already in place.
    if (step.Does != Step::Verb::Swap || unit == cause.By) return;
    witness.IsPushed(Get(unit), from, true);
    Get(unit).At = from;
}

// The cards a random choice may fall on. The causing card is never among them, nor are cards of
// the class named in "but".
std::vector<int> Battle::CardsFor(const Step& step, const Cause& cause) const {
    const Side side = SideOf(_now, step, cause);
    std::vector<int> cards;
    const auto isMeant = [&](const Card& card) {
        return card.ID != cause.Card && _rules.Cards.Of(card).Class != step.More["but"].Text();
    };
    if (step.Of == "play") {  // helpful cards on the side's units
        for (const Card& card : _now.InPlay)
            if (const Unit* on = _now.Find(card.On);
                on->Owner == side && on->Stands() && CanLift(card, false) && isMeant(card))
                cards.push_back(card.ID);
        return cards;
    }
    const Piles& piles = _now.PilesOf(side);
    // This must pick the same pile as the choice of "from" in ActOnPiles, which searches that pile
    // for the ID and uses the result unchecked.
    const bool isFromHand = step.Does == Step::Verb::Discard || step.Of == "hand";
    for (const Card& card : step.Of == "deck" ? piles.Deck : isFromHand ? piles.Hand : piles.Discarded)
        if (isMeant(card)) cards.push_back(card.ID);
    return cards;
}

void Battle::ActOnPiles(const Step& step, const Cause& cause) {
    using enum Step::Verb;
    const Side side = SideOf(_now, step, cause);
    Piles& piles = _now.PilesOf(side);
    const auto putIntoDeck = [&](const Card& card) {
        // One more than the size, so the card can also land at the very end; an empty deck leaves
        // only position 0.
        piles.Deck.insert(piles.Deck.begin() + _now.Chance.Roll(int(piles.Deck.size()) + 1), card);
    };
    if (step.Does == Draw) return this->Draw(side, step.Amount, NameOf(*this, cause.Card));
    if (step.Does == Fetch) return Offer(side, cause.Card);
    if (step.Does == Give) {
        const Card card{.ID = NewID(),
                        .Number = step.Amount,
                        .IsUpgraded = step.More["upgraded"].Int() == 1,
                        .Owner = side};
        if (step.Of == "hand")
            piles.Hand.push_back(card);
        else
            putIntoDeck(card);
        return;
    }

    const bool isDiscard = step.Does == Discard;
    std::vector<Card>& from = step.Of == "deck"                ? piles.Deck
                              : isDiscard || step.Of == "hand" ? piles.Hand
                                                               : piles.Discarded;
    // The possible cards are listed anew each time, because each choice takes one away. With fewer
    // cards than Amount the step ends early.
    for (int left = step.Amount; left > 0; --left) {
        const std::vector<int> possible = CardsFor(step, cause);
        if (possible.empty()) return;
        const int id = possible[std::size_t(_now.Chance.Roll(int(possible.size())))];
        if (step.Of == "play") {
            this->Leave(id);
            continue;
        }
        const auto chosen = std::ranges::find(from, id, &Card::ID);
        // Copied before the erase, which ends the life of the element in the pile.
        const Card card = *chosen;
        from.erase(chosen);
        if (isDiscard)
            piles.Discarded.push_back(card);
        else
            putIntoDeck(card);
    }
}

void Battle::ActOnGround(const Step& step, const Cause& cause, Witness& witness) {
    const Unit* by = _now.Find(cause.By);
    // The step's own tile goes first, then the aimed tile, then that of the acting unit.
    const Tile at = step.At.value_or(cause.At.value_or(by ? by->At : Tile()));
    if (step.Does == Step::Verb::Spawn) {
        // The new unit has the level of the one that calls it, or 1 in a scene. Add moves it to
        // the nearest free place if its tile is taken.
        Unit unit = _rules.Muster.Make(step.What, by ? by->Level : 1);
        unit.Owner = SideOf(_now, step, cause);
        unit.At = at;
        Add(std::move(unit));
    } else if (step.Does == Step::Verb::Sight) {
        _now.Sight = step.Amount;
        // For counts rounds of two turns: 2 rounds from turn 5 last until turn 9. -1 means without
        // end.
        _now.SightUntil = step.For > 0 ? _now.Turn + 2 * step.For : -1;
    } else if (step.Does == Step::Verb::Ground) {
        LayGround(step, at);
    } else if (step.At) {
        _now.Ground.Break(at);
    } else if (by) {
        // Covers the unit and a border of one tile: for size 2 at X 3 this is X 2 to 5.
        for (int x = by->At.X - 1; x <= by->At.X + by->Size; ++x)
            for (int y = by->At.Y - 1; y <= by->At.Y + by->Size; ++y) _now.Ground.Break({x, y});
        // Damage equal to its remaining life is meant to open each chest.
        for (const int chest : ChestsBeside(*by)) Hurt(chest, Get(chest).Life, cause, witness);
    }
}

// Steps of levels have a corner and a size "w,h", and replace what levels have laid in the same place. Steps
// of cards have a distance around the aimed tile, and add a zone each time.
void Battle::LayGround(const Step& step, Tile at) {
    Tile size = ReadTile(step.More["size"].Text());
    // Lifts only what levels have laid with exactly this corner and size; zones of cards stay.
    if (step.What == "none") return _now.Ground.Lift(at, size.X, size.Y);
    const bool isOfCard = size == ReadTile("");
    if (isOfCard) {
        const int around = int(step.More["size"].Int());
        const Tile first = _now.Ground.First(), last = _now.Ground.Last();
        // The end must be worked out before "at" becomes the corner. A distance of 2 around (0,5)
        // on a board from (0,0) to (9,9) ends at (2,7) and starts at (0,3), so the zone is 3 wide
        // and 5 high.
        const Tile end{std::min(at.X + around, last.X), std::min(at.Y + around, last.Y)};
        at = {std::max(at.X - around, first.X), std::max(at.Y - around, first.Y)};
        size = {end.X - at.X + 1, end.Y - at.Y + 1};
    }
    _now.Ground.Lay(
        {at, size.X, size.Y, step.What[0], step.For > 0 ? _now.Turn + 2 * step.For : -1, isOfCard});
}
