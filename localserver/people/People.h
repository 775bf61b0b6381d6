#pragma once
#include "state/Profile.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct World;

// A player or a villager, as others see him.
struct Person {
    int UserID = 0;
    std::string Name{};
    int Clan = 0;  // the id of the clan; 0: none
    int Level = 1;
    int Hero = 0;            // the hero whose portrait stands for this person
    std::int64_t Score = 0;  // the score in the war; 0 before the first raid
};

// Players and villagers together. A villager has a profile like a player's, with heroes, a deck for the
// defence, a keep and a place in the war. It is computed for each request and never stored.
namespace People {

std::optional<Person> Find(const World& world, int userID);
// All who can be in a ranking: players with a name who have a result in the war, the gauntlet or an event;
// `player`, if he has a name; then villagers.
std::vector<Person> All(const World& world, int player = 0);
int PlaceOf(const World& world, int userID);  // in the war's ranking, from 1 on; 0 without a score
std::optional<Profile> ProfileOf(const World& world, int userID);
std::string NameOf(const World& world, int userID);  // empty for an unknown id or a player without a name
// Refuses a player who has not chosen a name yet: the others could neither see nor ignore him.
void CheckName(const World& world, int userID);

}  // namespace People
