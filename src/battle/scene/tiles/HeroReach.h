#pragma once
#include "battle/scene/level/BoardMaps.h"
#include "engine/data/EnumNames.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class GameHero;
class OverlayTile;
class ServerCard;
class TileManager;

// Whom a hero can hit from where he stands, by himself or with a card, and why not the others. A large unit
// is listed once for each of its tiles.
class HeroReach {
  public:
    enum class Faction { Ally, Enemy, All };
    using Heroes = std::vector<engine::Ref<GameHero>>;
    using Tiles = engine::OrderedMap<Coordinate, engine::Ref<OverlayTile>>;
    struct Aim {
        bool LineOfSight = true, CheckRange = true;
        int32_t RangeMod = 0;
        int32_t IgnoreObstaclesMod = 0;  // how many obstacles may stand in the way
        Faction Whom = Faction::Enemy;
        bool IsAttack = true;
        bool BesideToo = false;  // also reaches adjacent targets, which a bow cannot
        bool NeedsRoom = false;  // the aimed tile must be free
    };
    static constexpr const char* SightBlocked = "line of sight is blocked";

    explicit HeroReach(const TileManager& board) : _board(board) {}

    // ---- targets ----
    Heroes GetPossibleMeleeTargets(const GameHero& hero, Faction whom, bool isAttack) const;
    // Also sets TmpPos of each target to the tile at which the hero aims.
    Heroes GetPossibleRangedTargets(const GameHero& hero, const Aim& aim) const;
    // Whether the hero could aim at another unit if nothing blocked the line of sight.
    bool HasHiddenTargets(const GameHero& hero, Aim aim) const;
    // The heroes whom the player can choose for this card, or whom it hits.
    Heroes GetTargetsOf(const GameHero& hero, const ServerCard& card) const;
    // The faction on which a card that is no attack can be played.
    static Faction WhomOf(const ServerCard& card);
    // `origin`: the tile from which the hero would aim; none: his own.
    Tiles ComputeTargetTiles(const GameHero& hero, const std::optional<Coordinate>& origin, const Aim& aim,
                             bool onlyValidMoveTiles) const;

    // ---- reasons, as the player reads them; empty if there is none ----
    // Why the hero cannot hit this target, without a card or with this one. Empty also if the target is not
    // one for an attack or this card.
    std::string WhyNotHit(const GameHero& hero, const GameHero& target, const ServerCard* card) const;
    // Why the card cannot be played on `target`.
    std::string WhyNotReceived(const GameHero& target, const GameHero& from, const ServerCard& card) const;
    // Why the card cannot be played on any other unit: the reason of the first one in sight, if there is one.
    std::string WhyNobodyReceives(const GameHero& hero, const ServerCard& card, const Aim& aim) const;
    // Why the card would change nothing for anybody on whom `hero` can play it.
    std::string WhyNobodyHasUse(const GameHero& hero, const ServerCard& card) const;

  private:
    Heroes GetReceiversOf(const GameHero& hero, const ServerCard& card) const;
    std::string WhyNoUse(const GameHero& hero, const ServerCard& card) const;
    std::optional<Coordinate> GetAimedTile(const GameHero& hero, const GameHero& target,
                                           const Aim& aim) const;

    const TileManager& _board;
};
ENUM_NAMES(HeroReach::Faction, Ally, Enemy, All)
