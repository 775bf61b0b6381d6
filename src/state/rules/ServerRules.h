#pragma once
#include "foundation/records/JSONSerializable.h"
#include "state/rules/PackInfo.h"
#include "state/rules/TitleTextItem.h"

#include <map>

class ChallengeMode;

// The rules of the game as the server publishes them.
class ServerRules {
  public:
    void UpdateFromJSON(const engine::Json& page);

    // `ownRank` and all ranks below it; none for an unknown rank.
    std::vector<std::string> GetPromoteRanks(std::string_view ownRank) const;
    int PlaceOfRank(std::string_view rank) const;  // of a clan's member; 0: the highest; -1: an unknown rank
    // How long ago a player was online, in words: `interval` counts the steps in `LastOnline`, whose last one
    // also stands for all longer times.
    std::string LastOnIntervalString(int32_t interval) const;
    static int32_t GemCostToSkip(float seconds, float gemsPerHour);
    int32_t GemCostToSkipCraft(float seconds) const;

    bool Loaded = false;
    int32_t DeckSizeMinimum = 0, DeckSizeMaximum = 0;
    std::vector<int32_t> DeckPagesCost{};  // gems for each further page of decks
    float SkipCraftingGemsPerHourFirst = 0, SkipCraftingGemsPerHour = 1, SkipInjuryGemsPerHour = 0.5F;
    std::vector<int32_t> LevelXPTiers{0,       500,     1500,    4500,    13500,    50000,   100000,
                                      250000,  500000,  1000000, 2000000, 3000000,  4000000, 5000000,
                                      6000000, 7000000, 8000000, 9000000, 10000000, 11000000};
    std::vector<int32_t> RenownXPTiers{0, 10, 50, 100};
    std::vector<int32_t> HeroSkillLevels{5, 10, 15};
    int32_t HeroClanUpgradeLevel = 10;
    std::vector<int32_t> WarRationsRefreshGems{};
    int32_t WarOpponentLockTime = 0, RedrawOpponentsGems = 0;
    TextRecordTable<ChallengeMode> ChallengeModes{};
    engine::Json WarRewardsJSON{};
    std::vector<std::string> ClanRanks{};  // highest first
    int32_t ClanMaxMembers = 0;
    int32_t CardID_Relic = 0;
    std::vector<int32_t> CardIDs_ClanQuest{};
    std::string LinkDiscord{}, LinkWiki{};
    std::map<std::string, std::shared_ptr<::PackInfo>, std::less<>> PackInfo{};
    bool HealSpeak_Enabled = false;
    int32_t HealSpeak_MinTime = 0, HealSpeak_Interval = 0, HealSpeak_IntervalRange = 0;
    int32_t HealSpeak_CounterIncrease = 0, HealSpeak_CounterMax = 0;
    float NetLog_LatencyForLog = 1.2F;  // seconds; slower replies are recorded
    int32_t Deck_MinCardsPerHero = 0;
    int32_t ManaMax = 10;  // the most mana that a hero can have
    bool War_AllowTestRaid = false;
    bool WoundedStayAtHome = false;  // no party leaves with a hero who has to rest
    bool OneBattle = false;  // no raid begins while a battle of the story is open, nor the other way round
    std::vector<std::string> LastOnline{};
    static std::vector<std::string> LoadingTips;
    std::vector<TitleTextItem> SupportQuestions{};

  private:
    void ReadDecks(const engine::Json& page);
    void ReadClans(const engine::Json& page);
    void ReadTexts(const engine::Json& page);
    void ReadNetwork(const engine::Json& page);
};
