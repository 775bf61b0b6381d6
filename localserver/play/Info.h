#pragma once
#include "base/Json.h"
#include "play/News.h"

struct Request;

// What a client knows of its player: all of it at the start, and then what has changed.
namespace Info {

Json Full(Request& request);  // "fullinfo"
Json News(Request& request);  // "infoRefresh"
Json Quests(Request& request);
Json User(const Request& request);  // as all players see the player
// Adds "news" to the reply: the numbers of the changes that it covers. `before` is the last change before the
// request.
void Answered(Request& request, Json& reply, News::Number before);

}  // namespace Info
