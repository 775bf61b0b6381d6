#pragma once
#include "base/Json.h"
#include "play/News.h"

struct Request;

// What clients are told about their player: everything at the start, and later all changes.
namespace Info {

Json Full(Request& request);  // "fullinfo"
Json News(Request& request);  // "infoRefresh"
Json Quests(Request& request);
Json User(const Request& request);  // the player's profile, as others see it
// Adds "news" to the reply: the numbers of the changes that it covers. `before` is the last change before the
// request.
void Answered(Request& request, Json& reply, News::Number before);

}  // namespace Info
