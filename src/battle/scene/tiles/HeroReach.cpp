/*
 * Works out which units and tiles a hero can reach, and words the reason when he cannot. A card is
 * first turned into an Aim; GetAimedTile then tests the target's tiles for range and line of
 * sight. The target lists and the reasons share these checks, so what the player may choose agrees
 * with what he is told. The board is read afresh on each call, but a ranged search writes TmpPos
 * into the heroes it examines.
 */
#include "battle/scene/tiles/HeroReach.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/tiles/CardUse.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "battle/scene/tiles/RangeTargetCheckLOS.h"
#include "battle/scene/tiles/TileManager.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

namespace {

constexpr std::string_view ForOthers = "others";  // a card with this word is never played on the hero himself
// If at least this many obstacles are ignored, no line of sight is checked.
constexpr int32_t SeesThroughAll = 20;

bool IsOf(const GameHero& hero, HeroReach::Faction whom) {
    using Faction = HeroReach::Faction;
    return whom == Faction::All || (whom == Faction::Ally ? hero.IsAlly() : hero.IsEnemy());
}

// The extra 0.25 rounds the circle out: range 3 gives a squared radius of 10.5625, so offset (3,
// 1) with 10 is inside and (3, 2) with 13 is not. The lower limit of 0 matters for negative
// ranges, as -2 would otherwise square to 3.0625 and take in neighbours.
bool IsInCircle(const Coordinate& offset, int32_t range) {
    const double radius = std::max(range + 0.25, 0.0);
    const double x = offset.X, y = offset.Y;
    return x * x + y * y <= radius * radius;
}

bool HasLine(const GameHero& hero, const Coordinate& from, const Coordinate& to, const HeroReach::Aim& aim,
             RangeTargetCheckLOS checker) {
    // The larger allowance counts, not the sum: 1 from the card and 2 from the hero let 2
    // obstacles stand in the way.
    const int32_t mayStandThere =
        std::max(aim.IgnoreObstaclesMod, hero.GetEffect(HeroEffect::IgnoreObstacles));
    return !aim.LineOfSight || mayStandThere >= SeesThroughAll ||
           Coordinates::Line(from, to, checker, mayStandThere);
}

// The aim of a card for one target, or for all in reach.
HeroReach::Aim AimOf(const ServerCard& card) {
    // A card that is no attack reaches any distance but still needs a line of sight, as
    // LineOfSight keeps its default.
    if (card.Attack == ServerCard::AttackType::No)
        return {.CheckRange = false,
                .IgnoreObstaclesMod = card.PlayIgnoreObstacles,
                .Whom = HeroReach::WhomOf(card),
                .IsAttack = false};
    return {.RangeMod = card.PlayRange,
            .IgnoreObstaclesMod = card.PlayIgnoreObstacles,
            .BesideToo = card.Attack == ServerCard::AttackType::RangeAll};
}

}  // namespace

// Needs neither a line of sight nor a range, just adjacency, and leaves out the hero himself.
HeroReach::Heroes HeroReach::GetPossibleMeleeTargets(const GameHero& hero, Faction whom,
                                                     bool isAttack) const {
    Heroes targets;
    for (const auto& [tile, unit] : _board.GameUnits()) {
        auto* target = dynamic_cast<GameHero*>(unit.Get());
        if (target && target->HeroID != hero.HeroID && IsOf(*target, whom) && target->CanBeTarget() &&
            target->CanBeTargetedBy(hero, isAttack) && target->IsAdjacent(hero))
            targets.emplace_back(*target);
    }
    return targets;
}

// The hero himself can be in the result if the faction admits him, so callers who want others
// compare HeroID.
HeroReach::Heroes HeroReach::GetPossibleRangedTargets(const GameHero& hero, const Aim& aim) const {
    Heroes targets;
    for (const auto& [tile, unit] : _board.GameUnits()) {
        auto* target = dynamic_cast<GameHero*>(unit.Get());
        if (!target || !target->CanBeTarget() || !IsOf(*target, aim.Whom) ||
            !target->CanBeTargetedBy(hero, aim.IsAttack))
            continue;
        // Stored even if no tile is found, which clears an older aim. A later search overwrites
        // it, also one that ignores the line of sight.
        target->TmpPos = GetAimedTile(hero, *target, aim);
        if (target->TmpPos) targets.emplace_back(*target);
    }
    return targets;
}

// Counts visible units as well, so it tells of hidden ones just when a search with line of sight
// has found nobody else.
bool HeroReach::HasHiddenTargets(const GameHero& hero, Aim aim) const {
    aim.LineOfSight = false;
    return std::ranges::any_of(GetPossibleRangedTargets(hero, aim),
                               [&](const auto& target) { return target->HeroID != hero.HeroID; });
}

HeroReach::Heroes HeroReach::GetTargetsOf(const GameHero& hero, const ServerCard& card) const {
    using enum ServerCard::AttackType;
    if (card.Attack == Melee || card.Attack == MeleeAll)
        return GetPossibleMeleeTargets(hero, Faction::Enemy, true);
    if (card.Attack == No) return GetReceiversOf(hero, card);
    // Other attacks, such as RangeTile, have no heroes to choose from.
    if (card.Attack != Range && card.Attack != RangeAll) return {};
    return GetPossibleRangedTargets(hero, AimOf(card));
}

HeroReach::Heroes HeroReach::GetReceiversOf(const GameHero& hero, const ServerCard& card) const {
    using enum ServerCard::TargetType;
    Heroes targets;
    if (card.Target == AnyAdjacent)
        targets = GetPossibleMeleeTargets(hero, Faction::All, false);
    else if (card.Target == Ally || card.Target == Enemy || card.Target == Any)
        targets = GetPossibleRangedTargets(hero, AimOf(card));
    // The same check words the refusal for the player, so a hero is offered exactly when there is
    // no reason against him.
    std::erase_if(targets, [&](const auto& target) { return !WhyNotReceived(*target, hero, card).empty(); });
    return targets;
}

std::string HeroReach::WhyNotHit(const GameHero& hero, const GameHero& target, const ServerCard* card) const {
    using enum ServerCard::AttackType;
    using Target = ServerCard::TargetType;
    // Without a card the hero attacks by himself: at range if he has any, otherwise in melee.
    // AttackType::No can thus come from a card alone, which makes the use of card in the next line
    // valid.
    const ServerCard::AttackType attack = card ? card->Attack : hero.Range() > 0 ? Range : Melee;
    const Target aimed = attack == No ? card->Target : attack == RangeTile ? Target::Tile : Target::Enemy;
    Aim aim = card ? AimOf(*card) : Aim();
    if (aimed == Target::Self || aimed == Target::Tile || !target.CanBeTarget() || !IsOf(target, aim.Whom))
        return {};
    if (!target.CanBeTargetedBy(hero, aim.IsAttack)) return "Cannot be attacked";
    const std::string refused = card ? WhyNotReceived(target, hero, *card) : "";
    if (!refused.empty()) return refused;
    const bool isBeside = target.IsAdjacent(hero);
    const std::string spent = aim.IsAttack && !hero.CanAttack() ? "No attacks left" : "";
    if (attack == Melee || attack == MeleeAll || aimed == Target::AnyAdjacent)
        return isBeside ? spent : card ? "Target is not adjacent" : "";
    // By himself a hero may also strike a neighbour, even if he is an archer, so the ranged test
    // is skipped there. If the target can be reached, spent attacks are the one reason left.
    if ((!card && isBeside) || GetAimedTile(hero, target, aim)) return spent;
    if (!spent.empty()) return {};
    if (card && !card->CanBeShot(hero.Range())) return "Hero has no ranged attack";
    // Just for Range: RangeAll reaches adjacent targets too.
    if (attack == Range && isBeside) return "Too close for a ranged attack";
    // Tries again without the line of sight. If a tile is found now, the line was the obstacle; if
    // not, the distance was.
    aim.LineOfSight = false;
    return GetAimedTile(hero, target, aim) ? "Line of sight is blocked" : "Out of range";
}

// Attacks pass at once. For other cards the general refusals come first, and the question of use
// comes last.
std::string HeroReach::WhyNotReceived(const GameHero& target, const GameHero& from,
                                      const ServerCard& card) const {
    if (card.Attack != ServerCard::AttackType::No) return {};
    if (target.HasRealCard(card.RealCardID)) return "Card already on hero";
    if (target.HeroID == from.HeroID && card.PlaySpecialRules.contains(ForOthers))
        return "Choose another hero";
    return target.Types.contains("chest") ? "Has no effect on chests" : WhyNoUse(target, card);
}

// Judges by the first other unit in sight alone, and the result is empty if that unit could
// receive the card. The order matters: hidden targets are looked for once nobody is in sight.
std::string HeroReach::WhyNobodyReceives(const GameHero& hero, const ServerCard& card, const Aim& aim) const {
    for (const auto& target : GetPossibleRangedTargets(hero, aim))
        if (target->HeroID != hero.HeroID) return WhyNotReceived(*target, hero, card);
    if (HasHiddenTargets(hero, aim)) return SightBlocked;
    return aim.Whom == Faction::Ally    ? "no other ally in sight"
           : aim.Whom == Faction::Enemy ? "no enemy in sight"
                                        : "no other target in sight";
}

HeroReach::Faction HeroReach::WhomOf(const ServerCard& card) {
    using enum ServerCard::TargetType;
    return card.Target == Ally ? Faction::Ally : card.Target == Enemy ? Faction::Enemy : Faction::All;
}

// The nearest tile of the target that a shot can reach.
std::optional<Coordinate> HeroReach::GetAimedTile(const GameHero& hero, const GameHero& target,
                                                  const Aim& aim) const {
    // The sorted order makes the first fitting tile the answer. A large target may touch the hero
    // with one tile and still be shot at on a tile farther away, since adjacency is tested for
    // each tile.
    for (const Coordinate& pos : Coordinates::GetCoordsRangeSorted(hero.Pos(), target.Pos(), target.Size())) {
        const bool inRange = !aim.CheckRange || ((aim.BesideToo || !pos.IsAdjacent(hero.Pos())) &&
                                                 IsInCircle(pos - hero.Pos(), hero.Range() + aim.RangeMod));
        if (_board.GetTile(pos) && inRange &&
            HasLine(hero, hero.Pos(), pos, aim, {_board.GameUnits(), _board.Obstacles(), &hero, &target}))
            return pos;
    }
    return {};
}

HeroReach::Tiles HeroReach::ComputeTargetTiles(const GameHero& hero, const std::optional<Coordinate>& origin,
                                               const Aim& aim, bool onlyValidMoveTiles) const {
    const Coordinate from = origin.value_or(hero.Pos());
    const bool isArcher = hero.Range() > 0;
    // A hero without range reaches 1 tile, whatever RangeMod says; an archer with range 3 and a
    // modifier of 1 reaches 4.
    const int32_t range = aim.CheckRange && hero.Range() == 0 ? 1 : hero.Range() + aim.RangeMod;
    Tiles targets;
    const BoundingBox& bounds = _board.Bounds();
    for (int32_t x = bounds.MinX; x <= bounds.MaxX; ++x)
        for (int32_t y = bounds.MinY; y <= bounds.MaxY; ++y) {
            const Coordinate pos(x, y), offset = pos - from;
            // The square test alone gives a melee hero his eight neighbours. For an archer the
            // circle cuts the corners: at range 3, offset (3, 3) passes the square but not the
            // circle.
            const bool inRange =
                !aim.CheckRange || (std::max(std::abs(offset.X), std::abs(offset.Y)) <= range &&
                                    (!isArcher || IsInCircle(offset, range)));
            const auto obstacle = _board.Obstacles().Get(pos);
            OverlayTile* tile = _board.GetTile(pos);
            // An obstacle that does not block sight may be aimed at, but not moved onto.
            if (!tile || pos == from || !inRange || (obstacle && (onlyValidMoveTiles || obstacle->BlockLOS)))
                continue;
            if (HasLine(hero, from, pos, aim, {_board.GameUnits(), _board.Obstacles(), &hero, pos}))
                targets.Set(pos, *tile);
        }
    return targets;
}

std::string HeroReach::WhyNoUse(const GameHero& hero, const ServerCard& card) const {
    return CardUse::WhyNone(hero, card, _board.GameUnits(), _board.Obstacles());
}

// Goes from the hero's own limits to the other units, and is empty if the card has no condition or
// somebody can receive it.
std::string HeroReach::WhyNobodyHasUse(const GameHero& hero, const ServerCard& card) const {
    if (!card.CanBeShot(hero.Range())) return "Hero has no ranged attack";
    if (card.Target == ServerCard::TargetType::Self) return WhyNoUse(hero, card);
    const bool isForEnemies = card.Target == ServerCard::TargetType::Enemy;
    if (!CardUse::IsNeeded(card) || !GetTargetsOf(hero, card).empty()) return {};
    std::string first;
    for (const auto& [tile, unit] : _board.GameUnits()) {
        const auto* other = dynamic_cast<const GameHero*>(unit.Get());
        // Sides are told apart by UserID. For cards not meant for enemies, the hero himself is
        // among those examined.
        const bool isMeant = other && other->CanBeTarget() && (other->UserID != hero.UserID) == isForEnemies;
        if (!isMeant) continue;
        const std::string reason = WhyNoUse(*other, card);
        // This unit would profit but was not among the targets, so sight is given as the reason.
        if (reason.empty()) return isForEnemies ? "Nothing to remove in sight" : "No ally in sight needs it";
        // An ally with full life does not supply the reason; if there are no others, the text is
        // "No ally is hurt". A hurt but poisoned ally does supply his.
        if (first.empty() && (isForEnemies || other->Life() < other->LifeMax())) first = reason;
    }
    return !first.empty() ? first : isForEnemies ? "No targets in range" : "No ally is hurt";
}
