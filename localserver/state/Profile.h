#pragma once
#include "base/vault/Shelf.h"
#include "battle/cards/CardList.h"
#include "state/Notes.h"
#include "state/Quests.h"
#include "state/Spoils.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <tuple>
#include <vector>

// What a player owns and has reached. A request works on a copy, so that a refused one leaves nothing behind.
struct Profile {
    int UserID = 0;
    int Gold = 0, Gems = 0, WarTokens = 0;
    std::map<int, Copies> Cards{};
    std::vector<int> Won{};        // cards, the one that he has got last first
    std::map<int, Json> Heroes{};  // by id: {"level","xp","wounds","restedAt"}
    std::map<int, Json> Decks{};   // by id, as clients send them: {"name","cards","heroes","worn"}
    std::map<int, Json> Areas{};   // by id: {"won","done","open"}, from the first visit on
    std::map<int, Json> Gifts{};   // by id: {"text","at","list","taken"}
    ::Notes Notes{};
    ::Quests Quests{};
    Json Battle{};  // the running one with all that belongs to it; null without one
    ::Spoils Spoils{};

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
        std::string arranged = Notes.Keep.Print() + Notes.Lent.Print();
        for (const auto& [id, deck] : Decks) arranged += std::to_string(id) + deck.Print();
        return std::tuple(arranged, HasNews, HasNewKeep, ChangedCards, ChangedHeroes, ChangedAreas,
                          ChangedGifts);
    }
    int CountOf(int card) const;
    // Whether the player has bought a product that is sold once only, named as in the platform's store.
    bool HasBought(const std::string& product) const;
    // Refuses to go below 0, or above what anybody can have.
    void AddCards(int card, std::int64_t number, int upgraded = 0);
    void AddMoney(const std::string& kind, std::int64_t amount);  // "gold", "gems" or "goldw"
    // The chance of what the player finds outside of battles: from 0 to one less than the number of sides.
    int Roll(int sides);
    Json& Hero(int id) { return ChangedHeroes.insert(id), Heroes[id]; }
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
