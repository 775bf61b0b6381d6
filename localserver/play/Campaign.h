#pragma once
#include "play/CardList.h"
#include "play/Profile.h"

#include <cstdint>
#include <filesystem>

// The authored world, and how a player's profile looks in it to his client.
class Campaign {
  public:
    static constexpr int MostDecks = 9;

    Campaign(const std::filesystem::path& world, const CardList& cards);

    Profile NewPlayer(int userID) const;
    // All of "campaign".
    Json Full(const Profile& profile, std::int64_t now) const;
    // The amounts, which always travel together, and what has changed.
    Json Changes(const Profile& profile, std::int64_t now) const;
    Json Deck(const Profile& profile, int id) const;
    Json Store(const Profile& profile, std::int64_t now) const;
    // What is sold for real money, by its number or by its name in the platform's store; or null.
    Json Product(int id, const std::string& vendorID) const;
    // Rewards as they are authored, in the form that clients read.
    Json Rewards(const Json& authored, bool areTaken = false) const;
    // An open area, or none.
    const Json* FindArea(const Profile& profile, int id) const;

    // Takes the reward into the profile.
    void Give(Profile& profile, const Json& authored) const;

  private:
    Json Scalars(const Profile& profile, std::int64_t now) const;
    Json Hero(int userID, int id, const Json& own, std::int64_t now) const;
    Json Area(const Profile& profile, const Json& authored) const;
    int OrderOf(const Json& authored) const;  // its place in the campaign, from 1 on
    bool IsOpen(const Profile& profile, const Json& authored) const;

    const CardList& _cards;
    Json _start{}, _heroes{}, _areas{}, _store{};
};
