#pragma once
#include <functional>
#include <memory>
#include <string>

class ServerArea;
class ServerDeck;
class ServerHero;

// Heroes who are hurt too badly to fight.
namespace Resting {

// The hero of this deck who has to rest longest; none if all can fight.
std::shared_ptr<ServerHero> Last(const ServerDeck& deck);
// A screen from which the player can't go to the menu or the map himself.
struct Place {
    std::string Advice{};              // what the player can do here
    std::function<void()> LeaveFor{};  // takes the player to the map
};

// Whether a resting hero keeps the deck from a battle. False if the server's rules leave that to the server.
bool Holds(const ServerDeck& deck);
// Like Holds, but a box also tells the player who has to rest and what he can do. `place`: advice for this
// screen, in place of the usual one. If the area requires the resting hero, no other can replace him.
bool Stops(const ServerDeck* deck, const ServerArea* area = nullptr, const Place& place = {});

}  // namespace Resting
