#pragma once
#include <functional>
#include <memory>
#include <string>

class ServerArea;
class ServerDeck;
class ServerHero;

// Heroes who are hurt too badly to fight.
namespace Resting {

// Who of this party is well last; none when nobody has to rest.
std::shared_ptr<ServerHero> Last(const ServerDeck& deck);
// Where the player hears of such a hero, if neither the menu nor the map is at hand there.
struct Place {
    std::string Advice{};              // what the player can do here
    std::function<void()> LeaveFor{};  // takes the player to the map
};

// Whether the party can't leave for a resting hero's sake. Only where the server's rules say so: else it
// decides alone.
bool Holds(const ServerDeck& deck);
// Tells the player then who has to rest, and what he can do about it here; by default, what the menu offers.
// Where the area wants this very hero nobody else can take his place.
bool Stops(const ServerDeck* deck, const ServerArea* area = nullptr, const Place& place = {});

}  // namespace Resting
