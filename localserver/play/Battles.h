#pragma once
#include "base/Json.h"
#include "battle/rules/Muster.h"
#include "battle/rules/Order.h"
#include "battle/story/Answer.h"
#include "battle/story/Level.h"
#include "battle/told/Occasion.h"

#include <variant>

struct Call;
struct Request;
struct World;

// The requests of battles. The running battle is stored in the player's profile, together with all that it
// has given or cost him.
namespace Battles {

Json Start(Request& request);   // "newgame"
Json Load(Request& request);    // "gamedata"
Json Act(Request& request);     // "actions"
Json Cancel(Request& request);  // "cancelgame"

// Begins a battle with the deck that the request names, else with the last one. Returns the reply that loads
// it.
Json Open(Request& request, Occasion occasion, Level level, const Party& defenders = {});
// Loads the player's battle if it is in the same area or keep as `there`, and is running or has an end that
// he has not seen; null otherwise.
Json GoOn(Request& request, const Occasion& there);
// Closes the player's last battle. Refuses while it is running, or while he has not left the summary of a
// victory: he can go back to it from the menu.
void LeaveLast(Request& request);
// Ends a battle as lost if its time has run out at least `secondsAgo`. The player reads that in the menu.
void EndLate(Request& request, std::int64_t secondsAgo = 0);
// Extends the time limits of all battles by the time for which the game was closed.
void StandStill(World& world, std::int64_t seconds);
// Starts a battle. A refusal is returned in its place, and changes nothing for the player.
Json TryStart(Request& request, Json (*start)(Request&));

// Reads the order or the answer from a request for "actions". Refuses all others.
std::variant<Order, Answer> ReadAction(const Call& call);

}  // namespace Battles
