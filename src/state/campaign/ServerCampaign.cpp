/*
 * Holds the player's campaign and keeps it in step with the server. UpdateFromJSON merges a
 * section into the tables of heroes, areas, cards and decks, then rebuilds the derived counts, and
 * only then informs DeckEdits and raises events. Between sections, money and cards change locally,
 * and the GiveBack methods undo such changes. OnFrame drives what depends on time: healing, a due
 * refresh of the clan, storing deck edits and refreshing rewards.
 */
#include "state/campaign/ServerCampaign.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Untold.h"
#include "net/chat/ChatNetwork2.h"
#include "net/reporting/AttributionManager.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerDeck.h"
#include "state/campaign/ServerReward.h"
#include "state/cards/GlobalCard.h"
#include "state/cards/Injuries.h"
#include "state/cards/ServerHero.h"
#include "state/clan/ServerCache.h"
#include "state/clan/ServerClan.h"
#include "state/rules/PackInfo.h"
#include "state/rules/ServerRules.h"
#include "state/upward/CurrencyBar.h"
#include "state/upward/GameView.h"
#include "state/upward/Records.h"

#include <fmt/format.h>

#include <algorithm>

AUTHORED(ServerCampaign, Component);

namespace {

// The 45 places make five pages of nine.
constexpr int32_t Decks = 45, DecksOfAPage = 9;

// Reads a list into the table. If the list is broken, the rest of the section is still read.
template <class T>
RecordList<T> Merge(RecordTable<T>& table, const engine::Json& list, const JSONOptions& options = {}) {
    // Stays empty if reading fails, so callers then act as if the list had brought no changes.
    RecordList<T> updated;
    engine::Guard("a list of the campaign",
                  [&] { updated = JSONSerializable::UpdateFromJSON(table, list, options); });
    return updated;
}

}  // namespace

void ServerCampaign::OnCreated() {
    // Hands out a pointer to this object, which OnDestroyed has to take back.
    NetRollback::Use(this);
    // `::Decks` is the constant and `this->Decks` the table. Places 1 to 45 each get a deck of
    // their own before the server has sent anything.
    for (int32_t id = 1; id <= ::Decks; ++id) this->Decks.Set(id, std::make_shared<ServerDeck>(id));
    ClearLastNewByClass();
    engine::Untold::Keep(*this, [this] {
        for (const auto& [id, deck] : this->Decks) deck->SaveEdits();
        DeckEdits.Keep(this->Decks);
    });
}

void ServerCampaign::OnStarted() {
    ChatNetwork2* chat = ChatNetwork2::Instance.Get();
    if (!chat) return;
    chat->SubscribeChatChannelsUpdated.Subscribe(*this, [this] {
        // Asks for the instance again instead of capturing `chat`, which may be gone when the
        // event comes.
        const ChatNetwork2* there = ChatNetwork2::Instance.Get();
        if (there)
            ChatChannelsUpdated(there->HasChannel(ChatClient::ChannelClan()),
                                there->GetClanChannel().has_value());
    });
    chat->SubscribeChatMessageReceived.Subscribe(*this, [this](bool, const auto& byChannel, const auto&) {
        const ChatClient::Messages* ofClan = byChannel.Find(ChatClient::ChannelClan());
        if (!ofClan) return;
        std::vector<int32_t> writers;
        // One entry for each message, so a member who wrote twice is in the list twice.
        for (const auto& message : *ofClan) writers.push_back(message->UserID);
        ClanMembersWrote(writers);
    });
}

void ServerCampaign::OnDestroyed() { NetRollback::Forget(*this); }

// ---- the server's section ---------------------------------------------------------------------------------

void ServerCampaign::UpdateFromJSON(const engine::Json& section, bool) {
    // Comes first, since the currency bar and the battle timers further down need the new balances
    // and battle ids.
    ReadScalars(section);
    // The cached profile of the player shows his areas, his cards and his keep, which may have changed.
    ServerCache::ClearUser(VaneNetwork::GetUserID());
    const size_t heroesBefore = Heroes.size();
    const auto heroes = Merge(Heroes, section["heroes"]);
    for (const auto& hero : heroes) hero->Owned = true;
    const auto areas = Merge(Areas, section["areas"]);
    const auto cards = Merge(Cards, section["cards"]);
    const auto decks = Merge(this->Decks, section["decks"]);
    engine::Guard("rewards", [&] { ReadRewards(section["rewards"]); });
    Merge(GlobalCards, section["gcs"], {"remove"});
    if (section.Has("clan")) UpdateClan(section["clan"]);
    if (section.Has("rate")) NeedRate = true;
    // UpdateCurrentGames, called in here, matches timers with the battle ids that ReadScalars has
    // set.
    ReadResources(section);
    ReadStreaks(section["ps"]);
    // Reaches only the areas that this section has updated, not the whole table.
    if (const engine::Json pillage = section["pillage"])
        for (const auto& area : areas) area->UpdatePillageTimer(pillage);
    if (section["tmp"].Has("lr")) _lastRewardID = section["tmp"]["lr"].Int();
    if (_firstUpdate) CurrencyBar::Instance().SetCurrencies({Gold, Gold2, GoldWar});

    // Makes sure that the first page is complete, whatever the merge has left in the table.
    for (int32_t id = 1; id <= DecksOfAPage; ++id)
        if (!this->Decks.Has(id)) this->Decks.Set(id, std::make_shared<ServerDeck>(id));
    // These counts are rebuilt after the merges, so that they don't mix old cards with new decks.
    UpdateCardDeckUseCounts();
    TrackNewCards(cards);
    UpdateCardCountsByClass();
    UpdateDeckNewCards();
    // The first section fills the campaign from nothing, so its heroes are not announced as
    // updates.
    const bool first = std::exchange(_firstUpdate, false);
    if (!first)
        for (const auto& hero : heroes) ServerHeroUpdated.Raise(*hero);
    // Goes by the key and not by the updated decks, so DeckEdits also learns from a list that
    // changed nothing. It runs before the event, so that listeners find the working copies already
    // adjusted.
    if (section.Has("decks")) DeckEdits.Learn(this->Decks);
    if (!decks.empty()) ServerDeckUpdated.Raise();
    // Only a section that takes the player from exactly three heroes to four sets this off; a jump
    // from two to four does not.
    if (heroesBefore == 3 && Heroes.size() == 4)
        GameView::Instance().RegisterHelpTrigger(HelpTrigger::HeroNew);
    if (AttributionManager::Instance) AttributionManager::Instance->Event_Progress(CampaignProgress);
    if (ErrorReporter::Instance && Areas.size() > 3) ErrorReporter::Instance->DisableLogActions();
}

void ServerCampaign::ReadScalars(const engine::Json& section) {
    const auto number = [&](const char* key) { return section[key].Int(); };
    // A new battle does not keep the timer of the one before.
    const auto readBattle = [&](const char* key, int32_t& battle, std::shared_ptr<Timer>& expire) {
        if (number(key) != battle) expire = nullptr;
        battle = number(key);
    };
    Gold = number("gold");
    Gold2 = number("gold2");
    GoldWar = number("goldwar");
    // The balances now come from the server, so they get a new edition that sets them apart from
    // earlier local changes.
    _moneyEdition = NewEdition();
    CampaignStarted = number("started") == 1;
    CampaignProgress = number("prg");
    ClanHeroID = number("clanHeroID");
    ClanEdits.LearnHero(ClanHeroID);
    ClanHeroXP = number("clanHeroXP");
    readBattle("gameID", _currentGameID, CurrentGameExpire);
    readBattle("wGameID", _currentGameWarID, CurrentGameWarExpire);
    CurrentAreaID = number("areaID");
    CurrentAreaOrder = number("areaOrder");
    DeckPages = number("dps");
    DecksAvailable = number("ds");
    IsPremium = number("pr") == 1;
    NameChangeGemCost = number("ncg");
}

void ServerCampaign::ReadResources(const engine::Json& section) {
    const engine::Json resources = section["tr"];
    // A resource that the section does not mention keeps its state.
    for (const auto& [key, resource] : {std::pair("clan", &TimePointsClan), std::pair("war", &TimePointsWar),
                                        std::pair("warr", &TimePointsWarRefresh)})
        if (resources.Has(key)) resource->Update(resources[key]);
    // Each entry is a pair of battle and seconds: [17, 90] gives battle 17 a timer of 90 seconds
    // if it is one of the two current battles.
    for (const engine::Json& game : section["gxt"].Elements())
        UpdateCurrentGames(game[0].Int(), game[1].Float());
}

void ServerCampaign::ReadStreaks(const engine::Json& streaks) {
    // The streaks are stored in the pack records of the rules, so without rules, or for an unknown
    // pack, the counts are dropped.
    const ServerRules* rules = Records::Rules();
    if (!rules) return;
    for (const auto& [pack, counts] : streaks.Members())
        if (const auto known = rules->PackInfo.find(pack); known != rules->PackInfo.end())
            known->second->UpdateStreaksUsers(counts);
}

// ---- money and battles ------------------------------------------------------------------------------------

void ServerCampaign::ModifyCurrency(MoneyType money, int32_t value) {
    // Adds `value` as it is, without a floor at zero. Other kinds of money change nothing here and
    // read as 0 in GetCurrency.
    if (money == MoneyType::Gold) Gold += value;
    if (money == MoneyType::Gem) Gold2 += value;
    if (money == MoneyType::WarToken) GoldWar += value;
}

int32_t ServerCampaign::GetCurrency(MoneyType money) const {
    return money == MoneyType::Gold       ? Gold
           : money == MoneyType::Gem      ? Gold2
           : money == MoneyType::WarToken ? GoldWar
                                          : 0;
}

int32_t ServerCampaign::GetCurrency(CardSubType money) const {
    return money == CardSubType::Gold       ? Gold
           : money == CardSubType::Gems     ? Gold2
           : money == CardSubType::WarToken ? GoldWar
                                            : 0;
}

void ServerCampaign::GiveBack(int gold, int gems, int war) {
    Gold += gold;
    Gold2 += gems;
    GoldWar += war;
}

std::string ServerCampaign::Balances() const {
    return fmt::format("gold {}\ngems {}\nwar {}", Gold, Gold2, GoldWar);
}

uint32_t ServerCampaign::CardEdition(int cardId) const {
    const auto card = Cards.Get(cardId);
    return card ? card->CopiesEdition : 0;
}

void ServerCampaign::GiveBackCard(int cardId, int copies, int upgraded, uint32_t edition) {
    // Copies go back only onto the count they were taken from. If the edition was 5 then and is 6
    // now, the count has been replaced meanwhile, and adding to it would give the player copies
    // too many.
    if (const auto card = Cards.Get(cardId); card && edition == card->CopiesEdition) {
        card->Number += copies;
        card->NumberUpgraded += upgraded;
    }
}

void ServerCampaign::UpdateCurrentGames(int32_t game, float secondsLeft) {
    // Negative seconds remove the timer, while 0 still makes one that has run out.
    const auto timer = secondsLeft < 0 ? nullptr : std::make_shared<Timer>(secondsLeft);
    if (game == _currentGameID)
        CurrentGameExpire = timer;
    else if (game == _currentGameWarID)
        CurrentGameWarExpire = timer;
}

bool ServerCampaign::RaidAllowed() const {
    // Needs at least three heroes of level 4 or higher: levels 4, 5, 4 will do, but 4, 4, 3 will
    // not.
    return std::ranges::count_if(Heroes, [](const auto& hero) { return hero.second->Level > 3; }) > 2;
}

std::shared_ptr<GlobalCard> ServerCampaign::GetGlobalCard(int32_t id) {
    auto card = GlobalCards.Get(id);
    if (card && card->Deadline && card->Deadline->IsRunning()) return card;
    // The lookup also tidies up: a card that has run out or has no deadline leaves the table. So
    // don't call this while iterating over GlobalCards.
    GlobalCards.Remove(id);
    return nullptr;
}

std::string ServerCampaign::Print() const {
    std::string text = "\n Gold: " + std::to_string(Gold) + "\n Areas:";
    for (const auto& [id, area] : Areas) text += "\n  - " + area->Name + " (" + std::to_string(id) + ")";
    return text;
}

// ---- timers -----------------------------------------------------------------------------------------------

void ServerCampaign::OnFrame() {
    HealHeroes();
    if (_clanIsOld) RefreshClan();
    // Stores the working copies about once a second instead of on each frame, in unscaled time so
    // that a slowed or paused game does not delay it.
    if ((_nextKeep -= engine::Clock::UnscaledDelta()) <= 0) {
        // Starts again from 1 instead of adding 1, so a long frame does not lead to several stores
        // in a row.
        _nextKeep = 1;
        DeckEdits.Keep(Decks);
    }
    // Zero or less means that no refresh is due. With 0.01 left and a frame of 0.02 the countdown
    // ends at -0.01 and refreshes once; after that this line returns until a new time is set.
    if (_nextRewardUpdate <= 0) return;
    _nextRewardUpdate -= engine::Clock::UnscaledDelta();
    if (_nextRewardUpdate <= 0) RefreshRewards();
}

// Heals each hero whose injury timer has run out.
void ServerCampaign::HealHeroes() {
    for (const auto& [id, hero] : Heroes) {
        // A timer that was never started may also show nothing remaining, so IsStarted has to be
        // tested before the hero counts as healed.
        if (!HasToRest(hero->Injuries) || !hero->InjuryTimer->IsStarted() ||
            hero->InjuryTimer->Remaining() > 0)
            continue;
        engine::LogInfo("INJURED HERO DONE: " + hero->Name);
        // Both are reset before the event, so that listeners see a healed hero.
        hero->Injuries = 0;
        hero->InjuryTimer->StopTimer();
        ServerHeroUpdated.Raise(*hero);
    }
}
