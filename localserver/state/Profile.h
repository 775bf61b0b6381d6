#pragma once
#include "base/vault/Shelf.h"
#include "battle/cards/CardList.h"
#include "state/DayCount.h"
#include "state/NewerKeys.h"
#include "state/Notes.h"
#include "state/PlayerDeck.h"
#include "state/Quests.h"
#include "state/Spoils.h"

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <tuple>
#include <vector>

struct HeroProgress {
    int Level = 0;
    std::int64_t Experience = 0;
    int Renown = 0;
    std::int64_t RenownExperience = 0;
    int Wounds = 0;
    std::int64_t RestedAt = 0;
    NewerKeys Newer{};

    // A hero's three wounds heal once his rest is over.
    int WoundsAt(std::int64_t now) const { return Wounds == 3 && RestedAt <= now ? 0 : Wounds; }
};

// A player's progress in an area.
struct AreaProgress {
    std::optional<int> Won{};  // levels won or skipped since he last began the area; set by his first battle
    bool IsDone = false;       // he has completed the area in this playthrough of the story
    bool IsOpen = false;       // a scene has opened the area
    std::string Challenge{};   // the challenge that he is playing
    std::set<std::string> ChallengesMet{};
    std::string End{};  // the end of the area's story that he has chosen
    DayCount Tries{};
    bool OwesToll = false, HasPaidToll = false;
    NewerKeys Newer{};

    int LevelsWon() const { return Won.value_or(0); }
};

// Rewards in a player's inbox.
struct ReceivedGift {
    std::string Text{};
    std::int64_t At = 0;       // the time at which he has earned the rewards
    Json Rewards{};            // in the form of the world's files
    std::vector<int> Taken{};  // 1 for each reward that he has taken
    NewerKeys Newer{};

    bool IsTaken(std::size_t place) const { return place < Taken.size() && Taken[place] == 1; }
};

// All that a player owns, and his progress. A request works on a copy, so that a refused one changes nothing.
struct Profile {
    int UserID = 0;
    int Gold = 0, Gems = 0, WarTokens = 0;
    std::map<int, Copies> Cards{};
    std::vector<int> Won{};  // cards that he has got since the start, also those now gone; the newest first
    std::map<int, HeroProgress> Heroes{};
    std::map<int, PlayerDeck> Decks{};
    std::map<int, AreaProgress> Areas{};
    std::map<int, ReceivedGift> Gifts{};
    ::Notes Notes{};
    ::Quests Quests{};
    Json Battle{};  // his last battle, as saved by Fight, until he has left its summary; then null
    ::Spoils Spoils{};
    NewerKeys Newer{};

    // Only set during a request: his clan, and his place in the war; 0 without one.
    int Clan = 0, WarPlace = 0;
    // Why a battle for the clan's quest cannot earn the player a reward now; empty if it can.
    std::string WhyNoClanShare{};

    // Changes that the reply has to tell the client.
    std::set<int> ChangedCards{}, ChangedHeroes{}, ChangedDecks{}, ChangedAreas{}, ChangedGifts{};
    bool HasNews = false;     // money or another value of Campaign::Scalars has changed
    bool HasNewKeep = false;  // the earnings of the keep's cards have changed

    Profile() = default;
    Profile(int userID, const Json& saved);
    Json Save() const;

    bool Competes() const;  // whether he takes part in the war, the gauntlet or an event
    bool HasChanged() const {
        return HasNews || HasNewKeep || !ChangedCards.empty() || !ChangedHeroes.empty() ||
               !ChangedDecks.empty() || !ChangedAreas.empty() || !ChangedGifts.empty();
    }
    auto Possessions() const { return std::tuple(Gold, Gems, WarTokens, Cards); }
    // The player's decks, keep and so on, and what the reply has to send. If an order changes any of these,
    // his other devices are out of date.
    auto Arrangements() const {
        return std::tuple(Notes.Keep, Notes.Lent, Decks, HasNews, HasNewKeep, ChangedCards, ChangedHeroes,
                          ChangedAreas, ChangedGifts);
    }
    int CountOf(int card) const;
    const AreaProgress& ProgressIn(int area) const;  // an empty record before his first battle there
    // Whether the player has bought this product; always false for those that are sold more than once.
    // `product` is its name in the platform's store.
    bool HasBought(const std::string& product) const;
    // Add cards or money, or take them away. Refused if too few are there. Nobody can have more than a
    // billion: further cards are refused, and further money is lost.
    void AddCards(int card, std::int64_t number, int upgraded = 0);
    void AddMoney(const std::string& kind, std::int64_t amount);  // "gold", "gems" or "goldw"
    // The player's random numbers outside of battles: from 0 to `sides` - 1.
    int Roll(int sides);
    HeroProgress& Hero(int id) { return ChangedHeroes.insert(id), Heroes[id]; }
};

// All profiles, in the stored data.
class Profiles {
  public:
    explicit Profiles(Vault& vault);
    // A copy of the profile; none before the player's first request.
    std::optional<Profile> Find(int userID) const;
    const std::map<int, Profile>& All() const { return _profiles.All(); }
    const std::set<int>& Competitors() const { return _competitors; }  // user ids of players who compete
    void Keep(Profile profile);

  private:
    void NoteCompetitor(int userID);

    Shelf<int, Profile> _profiles;
    std::set<int> _competitors{};
};
