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

// What raiders meet at a player's: the heroes of a deck on a battlefield, with a card in each of its places.
// Cards that stand there long enough earn something, each once a week. All of it lies in the KeepRecord.
class Keeps {
  public:
    Keeps(const std::filesystem::path& world, const CardList& cards);

    // The keys of "campaign" that clients read of it.
    Json Section(const Profile& player, std::int64_t now) const;
    // Refuses what the player does not own, and what the places of the battlefield do not take.
    void Furnish(Profile& player, int battlefield, std::vector<int> cards, std::int64_t now) const;
    static void SetDeck(Profile& player, int deck);
    // The cards that stand there earn something anew with each week. What they had earned in the last ones is
    // owed to the player.
    void Begin(Profile& player, std::int64_t now) const;
    // Gives the player what this card has earned. Refuses as long as that is nothing.
    void Claim(Profile& player, int card, std::int64_t now) const;

    static bool IsGuardedBy(const Profile& player, int deck);
    // Before a deck changes: when all heroes are taken out of it, the last ones stay on guard.
    static void Guard(Profile& player, int deck, const PlayerDeck& next);
    static PlayerDeck CompanyOf(const Profile& player);  // the deck that defends it; empty without one
    // Whether somebody defends it.
    bool IsReady(const Profile& player) const;
    // The level of a raid on this keep, with the defending cards as "keep". Null without a battlefield.
    Json LevelOf(const Profile& player) const;
    std::string PictureOf(const Profile& player) const;
    int GoldOf(const Profile& player) const;  // what the player earns when a raid is beaten off

  private:
    const Json& EarningsOf(int card) const;  // as they are authored; null for none
    std::vector<CardType> PlacesOf(int battlefield) const;
    Json Reward(const Json& earnings) const;  // as clients read it

    const CardList& _cards;
    Json _battlefields{}, _earnings{};
};
