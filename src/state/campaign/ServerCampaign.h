#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/time/GrowingPause.h"
#include "foundation/time/Timer.h"
#include "net/package/NetRollback.h"
#include "state/campaign/DeckEdits.h"
#include "state/clan/ClanEdits.h"
#include "state/codes/CardCodes.h"

#include <set>

class GlobalCard;
class ServerArea;
class ServerCard;
class ServerClan;
class ServerDeck;
class ServerHero;
class ServerReward;
class VanePackage;

// The player's own account: money, progress, heroes, areas, cards, decks, rewards and clan, as the server
// last sent them. Screens and battles may change values ahead of the server, whose next answer replaces them.
class ServerCampaign : public engine::Component, public NetRollback {
  public:
    engine::Event<ServerHero&> ServerHeroUpdated{};
    engine::Event<> ServerDeckUpdated{}, ClanUpdated{};

    void UpdateFromJSON(const engine::Json& section, bool test);

    // ---- money and battles ----
    void ModifyCurrency(MoneyType money, int32_t value);
    int32_t GetCurrency(MoneyType money) const;
    int32_t GetCurrency(CardSubType money) const;
    // Ids of the battle and of the raid in progress. 0: none; -1: its time is up.
    int32_t CurrentGameID() const { return Running(_currentGameID, CurrentGameExpire); }
    int32_t CurrentGameWarID() const { return Running(_currentGameWarID, CurrentGameWarExpire); }
    void UpdateCurrentGames(int32_t game, float secondsLeft);  // below 0: the battle does not expire
    bool RaidAllowed() const;
    std::shared_ptr<GlobalCard> GetGlobalCard(int32_t card);  // null without it, or once its time is up

    // ---- areas (ServerCampaignAreas.cpp) ----
    std::shared_ptr<ServerArea> GetArea(int32_t area) const { return Areas.Get(area); }
    RecordList<ServerArea> UnlockAreasFromJSON(const engine::Json& areas);
    void UpdateAreas(const engine::Json& areas);
    void UpdateAreaCompletions(const engine::Json& explored);

    // ---- cards and decks (ServerCampaignCards.cpp) ----
    // Without `ownedOnly` also finds cards of the catalogue. May be null.
    std::shared_ptr<ServerCard> GetCard(int32_t card, bool ownedOnly) const;
    int32_t GetCardCount(int32_t card) const;
    // The call with a card's id returns null and adds nothing if the player never had the card.
    std::shared_ptr<ServerCard> AddCard(int32_t card, int32_t change);
    std::shared_ptr<ServerCard> AddCard(const ServerCard& card, int32_t change);
    int32_t GetCardCountMaxInDeck(int32_t card) const;
    void UpdateCardDeckUseCounts();
    RecordList<ServerCard> UpdateCardsBaseData(const engine::Json& cards);  // keeps the owned numbers
    void UpdateDeckCardsShort(const engine::Json& changes);
    void FitDecks(int32_t card);  // removes copies that the player no longer has
    // Reads a deck from the answer to `order`. If the answer leaves out the cards or the heroes' equipment,
    // the deck gets what the order has sent under keys that begin with `prefix`; if the order has none
    // either, the deck keeps its own.
    std::shared_ptr<ServerDeck> UpdateDeckFull(const engine::Json& deck, const VanePackage* order = nullptr,
                                               const std::string& prefix = {});
    void MarkDeckAsViewed(int32_t deck);  // -1: all decks
    void UpdateDeckNewCards();
    RecordList<ServerDeck> ValidDecks() const;

    // ---- heroes, rewards and clan (ServerCampaignHeroes.cpp) ----
    std::shared_ptr<ServerHero> GetServerHero(int32_t hero) const { return Heroes.Get(hero); }
    RecordList<ServerHero> GetServerHeroes(const std::vector<int32_t>& heroes) const;
    bool HasHeroOfClass(HeroClass hero) const;
    void ReadRewards(const engine::Json& rewards);
    void RefreshRewards();  // asks the server for new rewards
    // Gives the player this reward ahead of the server's answer; a refused request takes it back.
    void AwardRewardCard(ServerCard& card, VanePackage* package);
    void UpdateClan(const engine::Json& section);
    void RefreshClan();
    // Loads the clan as soon as the client is connected and no other load of the clan is under way.
    void RefreshClanSoon() { _clanIsOld = true; }
    void RefreshAfterPause(float /*seconds*/) { RefreshClan(); }
    // Reports from the chat: who wrote the new messages in the clan's channel, and which clan channels the
    // player is in. The clan is loaded again if two or more of these messages come from users whom `Clan`
    // does not list, or if the channels do not fit `Clan`. While that lasts, the pauses between loads grow.
    void ClanMembersWrote(const std::vector<int32_t>& users);
    void ChatChannelsUpdated(bool inOwnClanChannel, bool inAnyClanChannel);

    std::string Print() const;

    int32_t Gold = 0, Gold2 = 0, GoldWar = 0;  // gold, gems, war tokens
    bool CampaignStarted = false;
    int32_t CampaignProgress = -2;
    int32_t ClanHeroID = 0, ClanHeroXP = 0;
    int32_t CurrentAreaID = 0, CurrentAreaOrder = 0;
    int32_t DecksAvailable = 0, DeckPages = 0;
    bool IsPremium = false;
    int32_t NameChangeGemCost = 0;
    bool NeedRate = false;
    TimeResource TimePointsClan{}, TimePointsWar{}, TimePointsWarRefresh{};
    RecordTable<ServerHero> Heroes{};
    RecordTable<ServerArea> Areas{};
    RecordTable<ServerCard> Cards{};
    RecordTable<ServerDeck> Decks{};
    RecordTable<ServerReward> Rewards{};
    RecordTable<GlobalCard> GlobalCards{};
    // Null if the battle does not expire.
    std::shared_ptr<Timer> CurrentGameExpire{}, CurrentGameWarExpire{};
    std::shared_ptr<ServerClan> Clan{};  // null without a clan
    ::DeckEdits DeckEdits{};
    ::ClanEdits ClanEdits{ClanHeroID};
    engine::Clock::Ticks LastNewCards = 0;
    using Dates = engine::OrderedMap<HeroClass, engine::Clock::Ticks>;
    using Counts = engine::OrderedMap<HeroClass, int32_t>;
    Dates LastNewByClass{}, LastNewWeaponByClass{}, LastNewArmorByClass{};
    Counts CardCountByClass{}, CardWeaponCountByClass{},
        CardArmorCountByClass{};  // number of different cards

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;
    void OnFrame() override;

    uint32_t MoneyEdition() const override { return _moneyEdition; }
    uint32_t CardEdition(int cardId) const override;
    std::string Balances() const override;
    void GiveBack(int gold, int gems, int war) override;
    void GiveBackCard(int cardId, int copies, int upgraded, uint32_t edition) override;

  private:
    static int32_t Running(int32_t game, const std::shared_ptr<Timer>& expire) {
        return expire && expire->Remaining() <= 0 ? -1 : game;
    }
    void ReadScalars(const engine::Json& section);
    void ReadResources(const engine::Json& section);
    void ReadStreaks(const engine::Json& streaks);
    void HealHeroes();

    // For one kind of cards, by class: when the latest new card came, and how many different cards there are.
    // `GroupOf` returns null for kinds that are not counted.
    struct Group {
        Dates ServerCampaign::*News;
        Counts ServerCampaign::*Count;
    };
    static const Group* GroupOf(const ServerCard& card);
    void ClearLastNewByClass();
    void TrackNewCards(const RecordList<ServerCard>& updated);
    void RestoreNewCards();
    void NoteNewCard(const ServerCard& card);
    void UpdateCardCountsByClass();
    void MarkDeck(ServerDeck& deck) const;

    int32_t _currentGameID = 0, _currentGameWarID = 0;
    uint32_t _moneyEdition = 0;
    bool _firstUpdate = true;
    float _nextRewardUpdate = 600;  // seconds until the next request for rewards
    float _nextKeep = 1;
    int32_t _lastRewardID = -1;
    bool _loadingClan = false, _clanIsOld = false;
    GrowingPause _strangersInChat{30, 3600}, _otherChannels{30, 3600};
    // Id of the clan for which the pause `_otherChannels` has grown. 0: no clan.
    int32_t _otherChannelsOf = -1;
};
