#pragma once
#include "base/Json.h"
#include "people/Ranking.h"

#include <cstdint>
#include <string>
#include <vector>

struct Clan;
struct Request;
struct World;

// All players compete for some hours: what they do in battles gives points, the points bring prizes on the
// way, and the place that they lead to brings one at the end. One event follows the other.
namespace Events {

// Notes what everybody has earned by the events that have ended since the last time.
void Decide(World& world, std::int64_t now);
// As clients read them: the one that is on, and how the last one ended for whoever took part in it.
Json Section(Request& request);
// The same, and that those are over which the player's client still knows ("evs").
Json News(Request& request);
// The player has done these things, named as for quests.
void Count(Request& request, const std::vector<std::string>& deeds);
// The event that is on, without the values that change each second; null between two events.
Json Current(const Request& request);
Ranking RankingOf(const World& world, const std::string& event, std::int64_t now);
// What the members of a clan have done for an event: {"id", "un", "s"}.
Json ScoresOf(const Request& request, const Clan& clan, const std::string& event);
// The page "events_future": what comes next.
Json Coming(const World& world);

}  // namespace Events
