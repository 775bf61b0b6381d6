/*
 * Answers the "war" requests: Answer looks up the request's "type" in Pages and calls the function
 * found there. The functions for the keep, its gold and the rations pass the work on to Keeps or
 * Standing and reply with an empty object. Finding an opponent and starting a raid build replies
 * of their own, so their functions stand in the table directly.
 */
#include "war/WarPages.h"

#include "play/Decks.h"
#include "play/Request.h"
#include "play/World.h"
#include "war/Keeps.h"
#include "war/Opponents.h"
#include "war/Raids.h"
#include "war/Standing.h"

#include <map>
#include <string>

namespace {

Json ChangeDeck(Request& request) {
    Keeps::SetDeck(request.Player, request.Int("deckID"));
    return Json::Object();
}

Json Furnish(Request& request) {
    request.Game.Keeps->Furnish(request.Player, request.Int("levelID"), ReadNumbers(request.Text("modIDs")),
                                request.Now);
    return Json::Object();
}

Json ClaimEarnings(Request& request) {
    request.Game.Keeps->Claim(request.Player, request.Int("claimCardID"), request.Now);
    return Json::Object();
}

Json ClaimStash(Request& request) {
    Standing::TakeStash(request);
    return Json::Object();
}

Json Refill(Request& request) {
    Standing::Refill(request);
    return Json::Object();
}

using Page = Json (*)(Request&);

// Both kinds of start share one function, which reads "type" again to tell a test from a real
// raid. A new type needs a row here, or Answer refuses it.
const std::map<std::string, Page> Pages{
    {"changeDeck", ChangeDeck}, {"changeDefenseMods", Furnish}, {"claimDefCardTimer", ClaimEarnings},
    {"claimStash", ClaimStash}, {"find", Opponents::Find},      {"refill", Refill},
    {"start", Raids::Start},    {"startTest", Raids::Start},
};

}  // namespace

namespace WarPages {

Json Answer(Request& request) {
    const auto page = Pages.find(request.Text("type"));
    if (page == Pages.end())
        throw Refusal("WAR", "The server does not know this request.", Refusal::Shown::No);
    return page->second(request);
}

}  // namespace WarPages
