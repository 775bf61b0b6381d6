#pragma once
#include "base/Json.h"

struct Request;

// What a client knows of its player: all of it at the start, and then what has changed.
namespace Info {

Json Full(Request& request);  // "fullinfo"
Json News(Request& request);  // "infoRefresh"
Json Quests(Request& request);
Json User(const Request& request);  // as all players see him
// What he has done himself is no news: the reply tells it.
void Answered(Request& request, Json& reply);

}  // namespace Info
