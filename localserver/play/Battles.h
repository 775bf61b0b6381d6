#pragma once
#include "base/Json.h"
#include "battle/rules/Order.h"
#include "battle/story/Answer.h"

#include <variant>

struct Call;
struct Request;

// The requests of battles. The running battle lies in the player's profile: it is read from there, and
// written back together with all that it has given or cost him.
namespace Battles {

Json Start(Request& request);   // "newgame"
Json Load(Request& request);    // "gamedata"
Json Act(Request& request);     // "actions"
Json Cancel(Request& request);  // "cancelgame"

// What a request for "actions" wants: an order, or the answer to a question. Refuses anything else.
std::variant<Order, Answer> ReadAction(const Call& call);

}  // namespace Battles
