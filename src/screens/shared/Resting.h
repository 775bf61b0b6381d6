#pragma once
#include <memory>

class ServerDeck;
class ServerHero;

// Heroes who are hurt too badly to fight.
namespace Resting {

bool Has(const ServerHero& hero);
// Who of this party is well last; none when all can fight.
std::shared_ptr<ServerHero> Last(const ServerDeck& deck);
// Tells the player who has to rest. False when this party can fight.
bool Stops(const ServerDeck* deck);

}  // namespace Resting
