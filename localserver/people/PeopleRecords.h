#pragma once
#include "base/Json.h"
#include "people/People.h"
#include "people/Ranking.h"

#include <cstdint>

struct Call;
struct Clan;

// Prints people and clans in the form that clients read.
class PeopleRecords {
  public:
    PeopleRecords(const World& world, std::int64_t now);

    Json Member(const Person& person) const;
    Json Profile(const Person& person) const;  // with this person's collection, progress and keep
    Json Listed(const Clan& clan) const;       // for lists of clans
    Json Profile(const Clan& clan) const;      // for all players: with the members
    Json Own(const Clan& clan,
             int userID) const;  // for a member: with his rights, and all that he may see

  private:
    Json MembersOf(const Clan& clan) const;
    int LastSeen(const Person& person) const;

    const World& _world;
    const std::int64_t _now;
    Ranking _people, _clans;  // the rankings of the war
};

// The page "objectInfo": profiles of the type "user" or "clan" by their ids, as all players see them.
Json AnswerObjectInfo(const World& world, const Call& call, std::int64_t now);
