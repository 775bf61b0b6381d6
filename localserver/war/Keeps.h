#pragma once
#include "base/Json.h"
#include "battle/CardType.h"

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

class CardList;
struct PlayerDeck;
struct Profile;

// The keeps of players: the heroes of a deck defend a battlefield, which has places for cards. Each week
// these cards earn something when they have stood there long enough. The data is in KeepRecord.
class Keeps {
  public:
    Keeps(const std::filesystem::path& world, const CardList& cards);

    // The keys of "campaign" about the keep.
    Json Section(const Profile& player, std::int64_t now) const;
    // Sets the battlefield and its cards. Refuses cards that the player does not own, or that don't fit their
    // place.
    void Furnish(Profile& player, int battlefield, std::vector<int> cards, std::int64_t now) const;
    static void SetDeck(Profile& player, int deck);
    // Starts the time of cards that have none yet. Unclaimed earnings of past weeks go to the player's
    // rewards.
    void Begin(Profile& player, std::int64_t now) const;
    // Gives the player what this card has earned. Refuses if it has earned nothing yet.
    void Claim(Profile& player, int card, std::int64_t now) const;

    static bool IsGuardedBy(const Profile& player, int deck);
    // Called before a deck changes. If all heroes leave it, the keep is still defended by the last ones.
    static void Guard(Profile& player, int deck, const PlayerDeck& next);
    static PlayerDeck CompanyOf(const Profile& player);  // the deck that defends the keep; empty without one
    // Whether the keep has a battlefield and heroes who defend it.
    bool IsReady(const Profile& player) const;
    // The level of a raid on this keep, with the defending cards as "keep". Null without a battlefield.
    Json LevelOf(const Profile& player) const;
    std::string PictureOf(const Profile& player) const;
    int GoldOf(const Profile& player) const;  // what the player earns when a raid is beaten off

  private:
    const Json& EarningsOf(int card) const;  // what the card earns, as in war.json; null if it earns nothing
    std::vector<CardType> PlacesOf(int battlefield) const;
    Json ShownReward(const Json& earnings) const;  // in the form that clients read

    const CardList& _cards;
    Json _battlefields{}, _earnings{};
};
