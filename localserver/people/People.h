#pragma once
#include "state/Profile.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct World;

// Everybody who can be met, written to and raided: a player or a villager.
struct Person {
    int UserID = 0;
    std::string Name{};
    int Clan = 0;  // 0: none
    int Level = 1;
    int Hero = 0;            // the face of this person in pictures
    std::int64_t Score = 0;  // in the war: "score" of the notes "war"; 0 before the first fight in it
};

// One table of players and villagers. A villager has a profile like everybody else: heroes, the deck of the
// defence and the notes "keep" and "war". It is computed anew each time, and nothing of it is kept.
namespace People {

std::optional<Person> Find(const World& world, int userID);
// All who can stand in a ranking: players with a name who compete in anything, this one too if there is one,
// then villagers.
std::vector<Person> All(const World& world, int player = 0);
int PlaceOf(const World& world, int userID);  // in the war's ranking, from 1 on; 0 without a score
std::optional<Profile> ProfileOf(const World& world, int userID);
std::string NameOf(const World& world, int userID);  // empty for nobody
// Refuses a player who has not chosen a name yet: the others could neither see nor ignore him.
void CheckName(const World& world, int userID);

}  // namespace People
