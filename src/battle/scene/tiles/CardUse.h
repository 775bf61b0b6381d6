#pragma once
#include "battle/scene/level/BoardMaps.h"

#include <string>

class GameHero;
class ServerCard;

// Whether a card would change anything. The server checks the same when the card is played.
namespace CardUse {

// True for a card that can only be played where it changes something.
bool IsNeeded(const ServerCard& card);
// The reason why the card would change nothing for `hero`, as the player reads it. Empty if it would.
std::string WhyNone(const GameHero& hero, const ServerCard& card, const UnitMap& units,
                    const ObstacleMap& obstacles);

}  // namespace CardUse
