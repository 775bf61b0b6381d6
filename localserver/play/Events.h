#pragma once
#include "base/Json.h"
#include "people/Ranking.h"

#include <cstdint>
#include <string>
#include <vector>

struct Clan;
struct Request;
struct World;

// Events, one after the other: players compete for some hours. They get points for what they do in battles,
// prizes for some sums of points, and a prize for their place at the end.
namespace Events {

// Notes the prizes of all events that have ended since the last call.
void Decide(World& world, std::int64_t now);
// The section of events: the present one, and the player's result in the last one if he took part.
Json Section(Request& request);
// Like Section, but also tells the client which of the events that it still shows ("evs") are over.
Json News(Request& request);
// Counts the player's deeds, which have the same names as for quests.
void Count(Request& request, const std::vector<std::string>& deeds);
// The event that is on, without the values that change each second; null between two events.
Json Current(const Request& request);
Ranking RankingOf(const World& world, const std::string& event, std::int64_t now);
// The points of a clan's members in an event: {"id", "un", "s"}.
Json ScoresOf(const Request& request, const Clan& clan, const std::string& event);
// The page "events_future": the next event.
Json Coming(const World& world);

}  // namespace Events
