/*
 * Keeps the player's war record in step with the server and the screens. A "campaign" section is
 * read into `Defense`, and through the settings `_cards` and `_deck` into the working copy
 * `DefenseTemp`. The screens change that copy and ask for a save; `TakeEdits` picks this up on the
 * next frame, or before an answer is read, and hands the cards to `_cards`. What the settings then
 * show comes back through `ShowTemp`.
 */
#include "state/war/ServerWar.h"

#include "engine/authored/Registry.h"
#include "engine/data/Unicode.h"
#include "foundation/text/Util.h"
#include "net/connector/VaneConnector.h"
#include "net/package/VanePackage.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/codes/ServerConst.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ServerRules.h"
#include "state/upward/Records.h"

#include <fmt/ranges.h>

#include <algorithm>

AUTHORED(ServerWar, Component);

namespace {

constexpr float Week = 7 * 86400;
constexpr const char* SaveLock = "saveDefSetup";

constexpr const char *Cards = "cards", *Deck = "deck";  // names of the fields

// The defence in the server's format. The battlefield and the other cards are saved as one field, since the
// battlefield decides which other cards fit.
Setting::Fields Written(const ServerWarDefense& defense) {
    // Battlefield 12 with the cards 5, 0 and 7 gives {"wLvl":12,"wMods":[5,0,7]}. The keys are
    // those that the constructor of `ServerWarDefense` reads, so `CardsOrder` and `ShowTemp` can
    // parse the text back. The deck is not in it.
    return {{Cards, fmt::format(R"({{"wLvl":{},"wMods":[{}]}})", defense.DefenseLevelCard(),
                                fmt::join(defense.DefenseModCards, ","))}};
}

PackagePointer Order(const char* type) {
    PackagePointer package = VanePackage::Make("play", OrderKind::Setting);
    package->AddValue("a", "war");
    package->AddValue("type", type);
    return package;
}

PackagePointer CardsOrder(const Setting::Fields&, const Setting::Fields& wanted) {
    const ServerWarDefense defense(engine::Json::Parse(wanted.at(Cards)));
    PackagePointer package = Order("changeDefenseMods");
    package->AddValue("levelID", defense.DefenseLevelCard());
    package->AddValue("modIDs", fmt::format("{}", fmt::join(defense.DefenseModCards, ",")));
    package->SyncLockKey = SaveLock;
    return package;
}

PackagePointer DeckOrder(const Setting::Fields&, const Setting::Fields& wanted) {
    PackagePointer package = Order("changeDeck");
    package->AddValue("deckID", wanted.at(Deck));
    return package;
}

std::string YourDefense() { return "your defense"; }

std::string DefaultsKey(DetailedCardType type, std::string_view rarity) {
    // The server's names and the player's cards both pass through here, so that their keys meet:
    // WarAlly with "r2" becomes "warallyr2".
    return engine::ToLower(engine::EnumName(type) + std::string(rarity));
}

ServerQuestEvent* WarRanking() {
    const ServerQuests* quests = Records::Quests();
    return quests ? quests->WarEventUser.get() : nullptr;
}

}  // namespace

// ---- reading the server's records -------------------------------------------------------------------------

void ServerWar::UpdateFromJSON(const engine::Json& campaign) {
    if (const int32_t rank = campaign["wRank"].Int(); rank >= 0) {
        Rank = rank;
        // Compared with `_lastRank` and not with `Rank`, since a list of raids changes `Rank` too:
        // if it has moved 7 to 9, a section that says 9 still clears `RanksLoaded`.
        if (std::exchange(_lastRank, rank) != rank) RanksLoaded = false;
    }
    Score = campaign["wScore"].Int();
    AttackWins = campaign["wAWins"].Int();
    DefenseWins = campaign["wDWins"].Int();
    DefensekStashGold = campaign["wGold"].Int();
    WarWeeklyDeadline->StartTimer(Week, campaign["wDL"].Float());
    // Must come before the defence: `ReadDefense` ends in `ShowTemp`, which works out the
    // available bonuses from these tables.
    if (campaign.Has("wDC")) ReadWarCards(campaign["wDC"]);
    engine::Guard("the defence", [&] { ReadDefense(campaign); });
    if (ServerQuestEvent* ranking = WarRanking()) ranking->Deadline = WarWeeklyDeadline;
    UpdateRankAndScore(Rank, Score);
}

void ServerWar::ReadDefense(const engine::Json& campaign) {
    const ServerWarDefense told(campaign);
    // Comes first, because `ShowTemp` below overwrites the working copy: changes that wait to be
    // saved have to become an edit of `_cards` before that.
    TakeEdits();
    _deck.Learn({{Deck, std::to_string(told.DefenseDeck)}});
    _cards.Learn(Written(told));
    Defense = told;
    ShowTemp();
}

void ServerWar::ReadWarCards(const engine::Json& cards) {
    if (const engine::Json kinds = cards["t"]) {
        WarCardDefaults.Clear();
        for (const auto& [subType, byRarity] : kinds.Members())
            for (const auto& [rarity, reward] : byRarity.Members())
                WarCardDefaults.Set(DefaultsKey(ServerConst::ToOldCardType(subType), rarity),
                                    std::make_shared<WarCardDefaultData>(reward));
    }
    if (const engine::Json timers = cards["cs"]) {
        WarCardTimers.Clear();
        for (const auto& [card, timer] : timers.Members())
            engine::Guard("the time of a war card", [&, &id = card, &data = timer] {
                // `std::stoi` throws if the key doesn't start with a number, so each timer is read
                // under its own guard.
                WarCardTimers.Set(std::stoi(std::string(id)), std::make_shared<WarCardTimerData>(data));
            });
    }
}

// The kinds of cards that would earn something if they were put into the defence. Cards that stand there
// already don't count.
void ServerWar::RefreshWarCardBonusAvailable() {
    WarCardBonusAvailable.clear();
    const ServerCampaign* campaign = Records::Campaign();
    if (!campaign) return;
    for (const auto& [id, card] : campaign->Cards) {
        if (card->MainType != CardMainType::War || card->Number < 1 || Defense.Has(id)) continue;
        const auto timer = WarCardTimers.Get(id);
        if (timer && timer->Claimed) continue;
        if (WarCardDefaults.Has(DefaultsKey(card->Type, "r" + std::to_string(card->Rarity))))
            WarCardBonusAvailable.insert(card->Type);
    }
}

void ServerWar::UpdateDefensesFromJSON(const engine::Json& section) {
    DefenseList = JSONSerializable::ListFromJSON<ServerWarRaidInfo>(section["list"]);
    DefenseWins = section["wDWins"].Int();
    DefensekStashGold = section["wGold"].Int();
    UpdateRankAndScore(section["wRank"].Int(), section["wScore"].Int());
    // Raids that the player has not looked at stay new.
    if (!NewDefenses) NewSince = Records::Instance ? Records::Instance->LastRefresh : 0;
    for (const auto& raid : DefenseList) {
        raid->Type = ServerWarRaidInfo::RaidType::Defense;
        // With `NewSince` at 1000, a raid at 1000 is old and one at 1001 is new. If another list
        // comes before the player has looked, `NewSince` stays, so that raid is new again even if
        // `LastRefresh` has moved on to 1500.
        raid->New = raid->Time > NewSince;
        NewDefenses |= raid->New;
    }
    DefenseUpdatesLoadedEvent.Raise();
}

void ServerWar::UpdateRankAndScore(int32_t rank, int32_t score) {
    ServerQuestEvent* ranking = WarRanking();
    if (rank >= 0) {
        Rank = rank;
        if (ranking) ranking->Rank = ranking->RankShow = rank;
    }
    if (score >= 0) {
        Score = score;
        if (ranking) ranking->ScoreTotal = score;
    }
}

void ServerWar::MarkDefensesViewed() {
    NewDefenses = false;
    for (const auto& raid : DefenseList) raid->New = false;
    if (Records::Instance) Records::Instance->SaveRecord();
}

int32_t ServerWar::GetWarRationRefillCost() const {
    const ServerRules* rules = Records::Rules();
    ServerCampaign* campaign = Records::Campaign();
    // A result of 0 can also mean that the cost is unknown. The test for an empty list has to
    // precede the clamp below, whose upper bound would be -1.
    if (!rules || !campaign || rules->WarRationsRefreshGems.empty()) return 0;
    const auto& costs = rules->WarRationsRefreshGems;
    const int32_t last = static_cast<int32_t>(costs.size()) - 1;
    // With the costs 10, 20 and 40, a `PointsFromMax` of 0 gives 10, 1 gives 20, and 5 is cut to 2
    // and gives 40.
    return costs[static_cast<size_t>(std::clamp(campaign->TimePointsWarRefresh.PointsFromMax(), 0, last))];
}

// ---- what the cards of the defence earn -------------------------------------------------------------------

void ServerWar::RefreshWarCardBonusInfo() {
    // Judges the saved defence, not the working copy, and relies on `WarCardBonusAvailable` as
    // `ShowTemp` last filled it. A card whose unclaimed reward is not ready yet sets neither flag.
    WarCardBonusClaimable = WarCardBonusRequireChange = false;
    const auto look = [this](int32_t card, DetailedCardType type) {
        const auto timer = WarCardTimers.Get(card);
        if (timer && timer->CanClaim())
            WarCardBonusClaimable = true;
        else if (!timer || timer->Claimed)
            WarCardBonusRequireChange |= WarCardBonusAvailable.contains(type);
    };
    look(Defense.DefenseLevelCard(), DetailedCardType::WarLevel);
    for (size_t place = 0; place < std::min(Defense.DefenseModCards.size(), Defense.DefenseModTypes.size());
         ++place)
        look(Defense.DefenseModCards[place], Defense.DefenseModTypes[place]);
}

// ---- saving -----------------------------------------------------------------------------------------------

ServerWar::ServerWar()
    : _cards({.Record = "keepCards",
              .Title = "Your Defense",
              .Called = &YourDefense,
              .Refused = "Defense Change Failed",
              .Order = &CardsOrder,
              .Gather = [this] { TakeEdits(); },
              .Changed = [this] { ShowTemp(); }}),
      _deck({.Record = "keepParty",
             .Title = "Your Defense",
             .Called = &YourDefense,
             .Refused = "Deck Change Failed",
             .Order = &DeckOrder,
             .Changed = [this] { ShowTemp(); }}) {}

// Saves what the screens have changed in the working copy.
void ServerWar::TakeEdits() {
    // The request stays set while the cards are equal, so a screen may ask for the save before it
    // changes the copy.
    if (!_requestSaveDefense || Written(DefenseTemp) == _cards.Shown()) return;
    _requestSaveDefense = false;
    _cards.Set(Written(DefenseTemp));
    _cards.Save();
}

void ServerWar::ShowTemp() {
    SavingDefense = _cards.IsUnderWay();
    const std::string& cards = _cards.Shown(Cards);
    if (cards.empty()) return;
    ServerWarDefense next(engine::Json::Parse(cards));
    next.DefenseDeck = Util::ToInt(_deck.Shown(Deck));
    // While a new deck is pending, the saved defence keeps its old one: with 3 saved and 5 wanted,
    // `Defense` says 3 and `DefenseTemp` 5.
    if (!_deck.IsEdited()) Defense.DefenseDeck = next.DefenseDeck;
    if (!_cards.IsEdited() && !(Defense == next)) {
        // The comparison leaves out the deck but the assignment copies it, so `next` carries the
        // saved deck for a moment and then gets back the shown one.
        next.DefenseDeck = Defense.DefenseDeck;
        Defense = next;
        next.DefenseDeck = Util::ToInt(_deck.Shown(Deck));
    }
    // Has to follow the update of `Defense`, whose cards don't count for the bonuses.
    RefreshWarCardBonusAvailable();
    const bool isOther = !(DefenseTemp == next) || DefenseTemp.DefenseDeck != next.DefenseDeck;
    DefenseTemp = next;
    if (isOther) DefenseTempUpdated.Raise();
}

void ServerWar::OnFrame() {
    TakeEdits();
    SavingDefense = _cards.IsUnderWay();
}

bool ServerWar::IsDefenseDeck(int32_t deck) {
    const ServerWar* war = Records::War();
    return war && war->Defense.DefenseDeck == deck;
}

void ServerWar::SaveDefenseDeck(int32_t deck) {
    _deck.Set({{Deck, std::to_string(deck)}});
    _deck.Save();
    // Shows the new deck in the working copy at once, while `IsDefenseDeck` goes on answering for
    // the saved one as long as the edit is pending.
    ShowTemp();
}
