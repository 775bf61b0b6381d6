#pragma once
#include "base/Json.h"
#include "people/People.h"
#include "people/Ranking.h"

#include <cstdint>

struct Call;
struct Clan;

// People and clans as clients read them.
class PeopleRecords {
  public:
    PeopleRecords(const World& world, std::int64_t now);

    Json Member(const Person& person) const;
    Json Profile(const Person& person) const;  // with what this person has collected and reached
    Json Listed(const Clan& clan) const;       // to choose from
    Json Profile(const Clan& clan) const;      // for everybody: who is in it
    Json Own(const Clan& clan,
             int userID) const;  // for one of its members: all that this one may see, and his rights

  private:
    Json MembersOf(const Clan& clan) const;
    int LastSeen(const Person& person) const;

    const World& _world;
    const std::int64_t _now;
    Ranking _people, _clans;  // in the war
};

// The page "objectInfo": profiles of the type "user" or "clan", by their ids. Of his own clan the player sees
// what everybody sees.
Json AnswerObjectInfo(const World& world, const Call& call, std::int64_t now);
