#pragma once
#include "foundation/tiles/Coordinate.h"

#include <optional>
#include <vector>

class GameHero;

// Shows in the opponent's turn who acts and on whom: lights the ring of the unit that acts, and lays a
// crosshair under each unit, or on the tile, that it aims at.
namespace DeedMarks {

// Replaces the marks of the deed before.
void Show(GameHero& actor, const std::vector<GameHero*>& targets = {},
          const std::optional<Coordinate>& tile = {});
// Called when the deed is over: the marks stay as long as the numbers of its damage, or until the next deed.
void End();

}  // namespace DeedMarks
