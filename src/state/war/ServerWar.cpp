#include "state/war/ServerWar.h"

#include "engine/authored/Registry.h"
#include "engine/data/Unicode.h"
#include "net/connector/VaneConnector.h"
#include "net/package/VanePackage.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/codes/ServerConst.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ServerRules.h"

#include <fmt/ranges.h>

#include <algorithm>

AUTHORED(ServerWar, Component);

using Quillvane::GameManager;

namespace {

constexpr float Week = 7 * 86400;
constexpr const char* SaveLock = "saveDefSetup";

// As the server writes it.
std::string Written(const ServerWarDefense& defense) {
    return fmt::format(R"({{"wLvl":{},"wMods":[{}]}})", defense.DefenseLevelCard(),
                       fmt::join(defense.DefenseModCards, ","));
}

std::string DefaultsKey(DetailedCardType type, std::string_view rarity) {
    return engine::ToLower(engine::EnumName(type) + std::string(rarity));
}

ServerQuestEvent* WarRanking() {
    const ServerQuests* quests = GameManager::Quests();
    return quests ? quests->WarEventUser.get() : nullptr;
}

}  // namespace

// ---- reading ----------------------------------------------------------------------------------------------

void ServerWar::UpdateFromJSON(const engine::Json& campaign) {
    if (const int32_t rank = campaign["wRank"].Int(); rank >= 0) {
        Rank = rank;
        if (std::exchange(_lastRank, rank) != rank) RanksLoaded = false;
    }
    Score = campaign["wScore"].Int();
    AttackWins = campaign["wAWins"].Int();
    DefenseWins = campaign["wDWins"].Int();
    DefensekStashGold = campaign["wGold"].Int();
    WarWeeklyDeadline->StartTimer(Week, campaign["wDL"].Float());
    if (campaign.Has("wDC")) ReadWarCards(campaign["wDC"]);
    engine::Guard("the defence", [&] { ReadDefense(campaign); });
    if (const engine::Json left = _edits.TakeLeft()) ResumeDefense(left);
    if (const engine::Json left = _deckEdits.TakeLeft()) ResumeDeck(left);
    if (ServerQuestEvent* ranking = WarRanking()) ranking->Deadline = WarWeeklyDeadline;
    UpdateRankAndScore(Rank, Score);
}

// What the player has changed and not yet saved survives.
void ServerWar::ReadDefense(const engine::Json& campaign) {
    // While a save is out, the old defence can be a choice too: the player has changed his mind.
    const bool keepsWork = SavingDefense || (_requestSaveDefense && !(DefenseTemp == Defense));
    Defense = ServerWarDefense(campaign);
    UpdateTemp(keepsWork ? DefenseTemp : Defense);
}

void ServerWar::UpdateTemp(ServerWarDefense next) {
    next.DefenseDeck = _unsavedDeck > 0 ? _unsavedDeck : Defense.DefenseDeck;
    const bool isOther = !(DefenseTemp == next) || DefenseTemp.DefenseDeck != next.DefenseDeck;
    DefenseTemp = next;
    if (isOther) DefenseTempUpdated.Raise();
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
                WarCardTimers.Set(std::stoi(std::string(id)), std::make_shared<WarCardTimerData>(data));
            });
    }
    WarCardBonusAvailable.clear();
    const ServerCampaign* campaign = GameManager::Campaign();
    if (!campaign) return;
    for (const auto& [id, card] : campaign->Cards) {
        if (card->MainType != CardMainType::War || card->Number < 1) continue;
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
    // What he has not looked at stays new.
    if (!NewDefenses) NewSince = GameManager::Instance ? GameManager::Instance->LastRefresh : 0;
    for (const auto& raid : DefenseList) {
        raid->Type = ServerWarRaidInfo::RaidType::Defense;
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
    if (GameManager::Instance) GameManager::Instance->SaveRecord();
}

int32_t ServerWar::GetWarRationRefillCost() const {
    const ServerRules* rules = GameManager::Rules();
    ServerCampaign* campaign = GameManager::Campaign();
    if (!rules || !campaign || rules->WarRationsRefreshGems.empty()) return 0;
    const auto& costs = rules->WarRationsRefreshGems;
    const int32_t last = static_cast<int32_t>(costs.size()) - 1;
    return costs[static_cast<size_t>(std::clamp(campaign->TimePointsWarRefresh.PointsFromMax(), 0, last))];
}

// ---- what the cards of the defence earn -------------------------------------------------------------------

void ServerWar::RefreshWarCardBonusInfo() {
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

void ServerWar::ResumeDefense(const engine::Json& left) {
    const ServerWarDefense edited(left["to"]);
    if (edited == Defense) return;  // it has arrived
    if (!_edits.AreRecent() && !(ServerWarDefense(left["from"]) == Defense))
        return UnsavedEdits::TellLost("Your Defense", "your defense");
    _isResumed = true;
    UpdateTemp(edited);
    SaveDefenseSetup();
}

void ServerWar::ResumeDeck(const engine::Json& left) {
    const int32_t before = left["from"].Int(), chosen = left["to"].Int();
    if (chosen == Defense.DefenseDeck) return;  // it has arrived
    if (!_deckEdits.AreRecent() && before != Defense.DefenseDeck)
        return UnsavedEdits::TellLost("Your Defense", "your defense");
    SendDeck(chosen, true);
}

void ServerWar::KeepDefense() {
    const bool isUnsaved = SavingDefense || (_requestSaveDefense && !(DefenseTemp == Defense));
    _edits.Keep(isUnsaved ? fmt::format(R"({{"from":{},"to":{}}})", Written(Defense), Written(DefenseTemp))
                          : "");
    _deckEdits.Keep(
        _unsavedDeck > 0 ? fmt::format(R"({{"from":{},"to":{}}})", Defense.DefenseDeck, _unsavedDeck) : "");
}

void ServerWar::OnFrame() {
    KeepDefense();
    if (_requestSaveDefense && !SavingDefense && !(DefenseTemp == Defense) &&
        !VanePackage::IsSyncLocked(SaveLock))
        SendDefense();
}

void ServerWar::SendDefense() {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Setting);
    package->AddValue("a", "war");
    package->AddValue("type", "changeDefenseMods");
    package->AddValue("levelID", DefenseTemp.DefenseLevelCard());
    package->AddValue("modIDs", fmt::format("{}", fmt::join(DefenseTemp.DefenseModCards, ",")));
    package->SyncLockKey = SaveLock;
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage&) {
        if (!self) return;
        self->SavingDefense = self->_isResumed = false;
        if (!self->_requestSaveDefense) self->UpdateTemp(self->Defense);
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage& refused) {
        VaneConnector::ShowRefusal(refused, "Defense Change Failed");
        if (!self) return;
        if (std::exchange(self->_isResumed, false)) UnsavedEdits::TellLost("Your Defense", "your defense");
        self->SavingDefense = false;
        self->UpdateTemp(self->Defense);
    };
    GameManager::Instance->Payments.Send(package, [this] {
        _requestSaveDefense = false;
        SavingDefense = true;
    });
}

void ServerWar::SendDeck(int32_t deck, bool isResumed) {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Setting);
    package->AddValue("a", "war");
    package->AddValue("type", "changeDeck");
    package->AddValue("deckID", deck);
    package->CallbackSuccess = [self = engine::Ref(*this), deck](VanePackage&) {
        if (!self) return;
        self->Defense.DefenseDeck = deck;
        if (self->_unsavedDeck == deck) self->_unsavedDeck = 0;
    };
    package->CallbackError = [self = engine::Ref(*this), deck, isResumed](VanePackage& refused) {
        VaneConnector::ShowRefusal(refused, "Deck Change Failed");
        if (isResumed) UnsavedEdits::TellLost("Your Defense", "your defense");
        if (!self || self->_unsavedDeck != deck) return;
        self->_unsavedDeck = 0;
        self->UpdateTemp(self->DefenseTemp);
    };
    GameManager::Instance->Payments.Send(package, [&] {
        _unsavedDeck = deck;
        UpdateTemp(DefenseTemp);
    });
}
