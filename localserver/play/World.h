#pragma once
#include "base/Clock.h"
#include "base/Json.h"
#include "battle/story/Traveller.h"

#include <cstdint>

class Accounts;
class Areas;
class Campaign;
class CardList;
class Chat;
class Clans;
class HeroList;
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

// All data that the server's rules work on. Include the headers of the parts that you use. Only one request
// at a time works on it: base/Turns.h.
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

    bool IsPlain = false;       // replies to orders have no sections that the order has not asked for
    bool IsRepeatable = false;  // new players have the same luck each time, for tests
    ::Clock Clock{};
    // Set by a test: the next player who ends a turn, whoever it is, ends his battle with this outcome.
    Outcome NextEnd = Outcome::None;
    const Json Rules{};           // the page "rules" that clients load
    const Json Events{};          // the content of events.json
    std::int64_t WarWeek = 0;     // the week of the last request; 0 before the first one
    std::int64_t LastEvent = -1;  // the last event whose prizes are given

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
    Part<HeroList> Heroes;
    Part<::Areas> Areas;
    Part<::Campaign> Campaign;
    Part<::Store> Store;
    Part<::Workshop> Workshop;
    Part<::Keeps> Keeps;

    Part<::Journal> Journal;
    Part<::News> News;
    Part<::OtherDevices> OtherDevices;
};
