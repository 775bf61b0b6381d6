#pragma once
#include "base/Clock.h"
#include "base/Json.h"
#include "battle/story/Traveller.h"

#include <cstdint>

class Accounts;
class Campaign;
class CardList;
class Chat;
class Clans;
class Journal;
class Keeps;
class Levels;
class Messages;
class News;
class OtherDevices;
class Profiles;
class Store;
class Vault;
class Villagers;
class Workshop;
struct Rulebook;

// Everything that the rules work on. A source includes the headers of the parts that it uses. One lock guards
// all of it.
struct World {
    // A part of the world that the server owns. Through a const World it can only be read.
    template <class Type>
    class Part {
      public:
        Part(Type& part) : _part(part) {}
        Part(const Part&) = delete;
        Part& operator=(const Part&) = delete;

        Type* operator->() { return &_part; }
        const Type* operator->() const { return &_part; }
        Type& operator*() { return _part; }
        const Type& operator*() const { return _part; }

      private:
        Type& _part;
    };

    bool IsRepeatable = false;  // new players have the same luck each time, for tests
    ::Clock Clock{};
    Outcome NextEnd = Outcome::None;  // a test decides so how the next turn of a player ends his battle
    const Json Rules{};               // what clients get as the page "rules"
    const Json Events{};              // what players compete in, one after the other
    std::int64_t WarWeek = 0;         // whose places are still open
    std::int64_t LastEvent = -1;      // whose places are decided

    Part<::Vault> Vault;
    Part<::Accounts> Accounts;
    Part<::Profiles> Profiles;
    Part<::Clans> Clans;
    Part<::Villagers> Villagers;
    Part<::Chat> Chat;
    Part<::Messages> Messages;

    Part<CardList> Cards;
    Part<::Rulebook> Rulebook;
    Part<::Levels> Levels;
    Part<::Campaign> Campaign;
    Part<::Store> Store;
    Part<::Workshop> Workshop;
    Part<::Keeps> Keeps;

    Part<::Journal> Journal;
    Part<::News> News;
    Part<::OtherDevices> OtherDevices;
};
