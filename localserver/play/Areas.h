#pragma once
#include "base/Json.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <vector>

struct Profile;

// An area of the campaign, from the world's file areas.json.
struct Area {
    enum class Kind { Main, Side, Expedition, Clan };

    // Areas beside the main road: the next main area opens without them.
    bool IsAside() const { return Is != Kind::Main; }
    bool IsFirst() const { return Order == 1; }
    std::vector<std::string> Challenges() const;  // three in each main area, none in others

    int ID = 0;
    int Order = 0;   // its place in the campaign, from 1 on
    int Parent = 0;  // where its road starts on the map: the authored area, or the last main one before it
    Kind Is = Kind::Main;
    bool IsGauntlet = false;  // has endless waves
    bool HasBattles = false;
    int Levels = 1;              // the number of its battles; 1 for an area without any
    int Level = 1;               // the level of its creatures, which one of the player's heroes needs, too
    int Life = 0;                // of a clan quest: the sum that the clan's victories have to add
    int Attacks = 0;             // of a clan quest: what each victory costs the player
    int Toll = 0;                // gems, each time that the player begins the area
    std::optional<int> Tries{};  // how often he can begin it on a day; none: without a limit
    int Hero = 0, Card = 0;      // the hero and the card that he needs; 0: none
    std::int64_t Days = 0;       // closes at the end of each period of so many days; 0: never
    Json Authored{};             // texts, rewards, and what clients are sent as it is written
};

// The areas of the campaign, and how far players have come in them.
class Areas {
  public:
    explicit Areas(const std::filesystem::path& world);

    const std::vector<Area>& All() const { return _all; }
    const Area& Find(int id) const;  // an area with the id 0 if there is none
    const Area& OfClans() const;     // the area of clan quests; id 0 without one
    const Area& Gauntlet() const;    // the area with endless waves; id 0 without one

    std::set<int> OpenTo(const Profile& profile) const;
    std::int64_t CompletedBy(const Profile& profile) const;  // how many areas the player has completed
    int ExploredBy(const Profile& profile) const;            // the same in percent
    // The area that the player plays next: the one that he entered last, if it is not the clan's and he has
    // not won all its levels; else the first main area that is not completed; id 0 without one.
    const Area& NextOf(const Profile& profile) const;

    // The level of the area that the player enters next, from 1 on. After the last one the area begins anew.
    static int NextLevel(const Profile& profile, const Area& area);
    // The next level after `level` that the player does not skip. Higher than the area's last level if none
    // is left.
    static int LevelAfter(const Profile& profile, int area, int level);
    // Whether the player will still come to this level ("10.3": the third level of area 10), now or when he
    // plays the completed area again.
    bool LiesAhead(const Profile& profile, const std::string& level) const;

  private:
    std::vector<Area> _all{};
};
