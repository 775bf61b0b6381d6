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
};

// How far a player has come in an area.
struct AreaProgress {
    std::optional<int> Won{};  // levels, from his first battle there on
    bool IsDone = false;       // has been completed, on this walk or an earlier one
    bool IsOpen = false;       // a story has opened it
    std::string Challenge{};   // that he has chosen for this walk
    std::set<std::string> ChallengesMet{};
    std::string End{};  // that he has chosen for its story
    DayCount Tries{};
    bool OwesToll = false, HasPaidToll = false;
    NewerKeys Newer{};

    int LevelsWon() const { return Won.value_or(0); }
};

// Rewards in a player's inbox.
struct ReceivedGift {
    std::string Text{};
    std::int64_t At = 0;       // when he has earned it
    Json Rewards{};            // as they are authored, each in its place
    std::vector<int> Taken{};  // 1 for each place that he has taken
    NewerKeys Newer{};

    bool IsTaken(std::size_t place) const { return place < Taken.size() && Taken[place] == 1; }
};

// What a player owns and has reached. A request works on a copy, so that a refused one leaves nothing behind.
struct Profile {
    int UserID = 0;
    int Gold = 0, Gems = 0, WarTokens = 0;
    std::map<int, Copies> Cards{};
    std::vector<int> Won{};  // cards, the one that he has got last first
    std::map<int, HeroProgress> Heroes{};
    std::map<int, PlayerDeck> Decks{};
    std::map<int, AreaProgress> Areas{};
    std::map<int, ReceivedGift> Gifts{};
    ::Notes Notes{};
    ::Quests Quests{};
    Json Battle{};  // the running one with all that belongs to it, as a Fight keeps it; null without one
    ::Spoils Spoils{};
    NewerKeys Newer{};

    // Known while the player is answered: his clan, and his place in the war; 0 for none.
    int Clan = 0, WarPlace = 0;
    // A battle for the quest of the player's clan may bring him one while it is empty.
    std::string WhyNoClanShare{};

    // What the reply has to tell.
    std::set<int> ChangedCards{}, ChangedHeroes{}, ChangedDecks{}, ChangedAreas{}, ChangedGifts{};
    bool HasNews = false;     // of money, or of anything else that always travels
    bool HasNewKeep = false;  // its cards earn something else

    Profile() = default;
    Profile(int userID, const Json& saved);
    Json Save() const;

    bool Competes() const;  // in the war, in the gauntlet or in an event
    bool HasChanged() const {
        return HasNews || HasNewKeep || !ChangedCards.empty() || !ChangedHeroes.empty() ||
               !ChangedDecks.empty() || !ChangedAreas.empty() || !ChangedGifts.empty();
    }
    auto Possessions() const { return std::tuple(Gold, Gems, WarTokens, Cards); }
    // What the player has arranged, and what the reply has to tell: if an order changes it, another device is
    // behind.
    auto Arrangements() const {
        return std::tuple(Notes.Keep, Notes.Lent, Decks, HasNews, HasNewKeep, ChangedCards, ChangedHeroes,
                          ChangedAreas, ChangedGifts);
    }
    int CountOf(int card) const;
    // Whether the player has bought a product that is sold once only, named as in the platform's store.
    bool HasBought(const std::string& product) const;
    // Refuses to go below 0, or above what anybody can have.
    void AddCards(int card, std::int64_t number, int upgraded = 0);
    void AddMoney(const std::string& kind, std::int64_t amount);  // "gold", "gems" or "goldw"
    // The chance of what the player finds outside of battles: from 0 to one less than the number of sides.
    int Roll(int sides);
    HeroProgress& Hero(int id) { return ChangedHeroes.insert(id), Heroes[id]; }
};

// All profiles, kept over a restart.
class Profiles {
  public:
    explicit Profiles(Vault& vault);
    // A copy; none yet for a new player.
    std::optional<Profile> Find(int userID) const;
    const std::map<int, Profile>& All() const { return _profiles.All(); }
    const std::set<int>& Competitors() const { return _competitors; }  // few of all
    void Keep(Profile profile);

  private:
    void NoteCompetitor(int userID);

    Shelf<int, Profile> _profiles;
    std::set<int> _competitors{};
};
