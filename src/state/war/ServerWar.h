#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "foundation/time/Timer.h"
#include "state/codes/CardCodes.h"
#include "state/sync/Setting.h"
#include "state/war/ServerWarDefense.h"
#include "state/war/WarRecords.h"

#include <set>

// The player in the week's war of the clans: his rank, his defence, who has raided it, and what its cards
// earn.
class ServerWar : public engine::Component {
  public:
    ServerWar();
    engine::Event<> DefenseUpdatesLoadedEvent{};
    engine::Event<> DefenseTempUpdated{};  // `DefenseTemp` was replaced, by an answer or by SaveDefenseDeck

    void UpdateFromJSON(const engine::Json& campaign);  // the war keys of a "campaign" section
    void UpdateDefensesFromJSON(const engine::Json& section);
    void UpdateRankAndScore(int32_t rank, int32_t score);  // values below 0 change nothing
    void MarkDefensesViewed();
    int32_t GetWarRationRefillCost() const;  // in gems
    void RefreshWarCardBonusInfo();
    // Saves the cards of the working copy as soon as they differ from the saved cards.
    void SaveDefenseSetup() { _requestSaveDefense = true; }
    void SaveDefenseDeck(int32_t deck);
    static bool IsDefenseDeck(int32_t deck);  // as saved; false without a war record

    int32_t Rank = -1, Score = 0;
    int32_t AttackWins = 0, DefenseWins = 0;
    int32_t DefensekStashGold = 0;
    std::shared_ptr<Timer> WarWeeklyDeadline = std::make_shared<Timer>();
    bool RanksLoaded = false;

    ServerWarDefense Defense{}, DefenseTemp{};  // the saved defence, and the working copy of the screens
    bool SavingDefense = false;
    RecordList<ServerWarRaidInfo> DefenseList{};
    bool NewDefenses = false;
    int32_t NewSince = 0;  // raids after this time of the server are new

    // By kind and rarity, such as "warallyr2".
    engine::OrderedMap<std::string, std::shared_ptr<WarCardDefaultData>> WarCardDefaults{};
    RecordTable<WarCardTimerData> WarCardTimers{};  // by card id
    // Kinds of which the player has an unused card that would earn something in the defence.
    std::set<DetailedCardType> WarCardBonusAvailable{};
    bool WarCardBonusClaimable = false;
    bool WarCardBonusRequireChange = false;  // a place of the defence earns nothing; another card would

    void OnFrame() override;

  private:
    void ReadDefense(const engine::Json& campaign);
    void ReadWarCards(const engine::Json& cards);
    void RefreshWarCardBonusAvailable();
    void TakeEdits();
    void ShowTemp();

    int32_t _lastRank = -1;
    bool _requestSaveDefense = false;
    Setting _cards, _deck;  // `_cards`: the battlefield and the cards in its places
};
