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

// The requests of battles. The running battle lies in the player's profile: it is read from there, and
// written back together with all that it has given or cost him.
namespace Battles {

Json Start(Request& request);   // "newgame"
Json Load(Request& request);    // "gamedata"
Json Act(Request& request);     // "actions"
Json Cancel(Request& request);  // "cancelgame"

// A battle of this company begins; the reply loads it.
Json Open(Request& request, Occasion occasion, Level level, const Party& defenders = {});
// The battle that is on there already, or whose end the player has not seen; null when it is another one.
Json GoOn(Request& request, const Occasion& there);
// Closes the last battle if the player has seen how it ended. Refuses as long as the menu offers to go on
// with it.
void LeaveLast(Request& request);
// One whose time has run out so many seconds ago, while the player was elsewhere, is lost; the menu tells
// him.
void EndLate(Request& request, std::int64_t secondsAgo = 0);
// While the server is closed, no battle's time passes.
void StandStill(World& world, std::int64_t seconds);
// Starts a battle. A refusal is returned in its place, and changes nothing for the player.
Json TryStart(Request& request, Json (*start)(Request&));

// What a request for "actions" wants: an order, or the answer to a question. Refuses anything else.
std::variant<Order, Answer> ReadAction(const Call& call);

}  // namespace Battles
