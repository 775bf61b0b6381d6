/*
 * Holds one workshop job: the cards that go in, what comes out, its status and its timer. The
 * player fills it while it is idle. Starting, skipping, increasing and claiming then change the
 * job and the campaign's cards and money at once, ahead of the server. For a refusal, the former
 * job is kept in RollbackVersion, and the package notes what was taken or given. UpdateFromJSON
 * takes over the server's record and drops the kept version; DoRollback returns to it.
 */
#include "state/crafting/ServerCraftingJob.h"

#include "engine/core/Clock.h"
#include "net/package/VanePackage.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/codes/NamedValue.h"
#include "state/codes/ServerConst.h"
#include "state/crafting/ServerCrafting.h"
#include "state/crafting/ServerRecipes.h"
#include "state/rules/ServerRules.h"
#include "state/upward/Records.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr size_t SlotsOfRecipe = 3, MostAutomatic = 100;
constexpr int32_t Rare = 2;
// Copies used up by an upgrade, besides the one that becomes the upgraded card: the player needs 3
// in all.
constexpr int32_t UpgradeCopies = 2;
constexpr float ServerHeadStart = 1.5F;  // seconds until the request to start a job reaches the server

// Points into the campaign, so that the caller can change the amount itself. Null for money that
// has no purse here.
int32_t* Purse(ServerCampaign& campaign, CardSubType money) {
    return money == CardSubType::Gold       ? &campaign.Gold
           : money == CardSubType::Gems     ? &campaign.Gold2
           : money == CardSubType::WarToken ? &campaign.GoldWar
                                            : nullptr;
}

// Whatever is neither gold nor gems counts as war tokens, so call it only for money that has a
// purse.
RollbackMoney& Rollback(VanePackage& package, CardSubType money) {
    return money == CardSubType::Gold   ? package.RollbackGold
           : money == CardSubType::Gems ? package.RollbackGems
                                        : package.RollbackWar;
}

std::shared_ptr<ServerCard> CopyOf(const std::shared_ptr<ServerCard>& card) {
    // The kept version needs a card of its own: IncreaseTargetCardNumber raises ResultCard->Number
    // in place, and a shared card would change in both.
    if (!card) return nullptr;
    auto copy = std::make_shared<ServerCard>(*card, true);
    copy->NumberUpgraded = card->NumberUpgraded;
    copy->NumberRequired = card->NumberRequired;
    return copy;
}

}  // namespace

// ---- the server's record ----------------------------------------------------------------------------------

void ServerCraftingJob::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    // Has to be remembered before the next line overwrites the status.
    const bool wasIdle = Status == JobStatus::Idle;
    // An empty or unknown name leaves the status as it is.
    if (node.Has("st")) Status = NamedValue(node["st"].View(), Status);
    if (Status == JobStatus::Idle && wasIdle) {
        // The server confirms that the job is empty. Cards that the player has put in since stay.
        return Confirm();
    }
    HasBeenModified = false;
    TargetCard = nullptr;
    CardsIn = JSONSerializable::ListFromJSON<ServerCard>(node["c"], {"shortIDs"});
    // The record's number is what the job takes. Within a job, NumberRequired holds that, while
    // Number stands for what the player owns: 3 in the record becomes Number 0 and NumberRequired
    // 3.
    for (const auto& card : CardsIn) card->NumberRequired = std::exchange(card->Number, 0);
    if (!node["ty"].View().empty()) Type = NamedValue(node["ty"].View(), Type);
    ResultCard = node.Has("rc") ? std::make_shared<ServerCard>(node["rc"]) : nullptr;
    if (ResultCard && Type == JobType::Upgrade) {
        ResultCard->IsUpgrade = true;
        ResultCard->NumberUpgraded = 1;
    }
    if (const float left = node["t"].Float(); left > 0) {
        const float units =
            Type == JobType::Dismantle || !ResultCard ? 1 : static_cast<float>(ResultCard->Number);
        // Without "ct" the total is worked out from the time known so far, but it is never less
        // than what is left.
        const float known = std::max(units * static_cast<float>(OriginalTime), left);
        // The total covers all pieces: with "ct" 60, 3 pieces and 100 seconds left, the timer
        // starts at 100 of 180. A dismantling job counts as one piece.
        JobTimer->StartTimer(node.Has("ct") ? units * node["ct"].Float() : known, left);
    } else {
        JobTimer->StopTimer();
    }
    if (node.Has("ct")) OriginalTime = node["ct"].Int();
    CanModifyNumber = node["m"].Int() == 1;
    Confirm();
}

// The server has spoken: from here on there is nothing to take back, and no skipping is awaiting
// its answer.
void ServerCraftingJob::Confirm() {
    RollbackVersion = nullptr;
    SkippingStarted = 0;
}

void ServerCraftingJob::CopyFrom(const ServerCraftingJob& job) {
    // The job gets a new timer object, so whoever holds the old pointer no longer follows this
    // job. RollbackVersion is deliberately not among the copied fields.
    JobTimer = std::make_shared<Timer>(*job.JobTimer);
    Type = job.Type;
    CardsIn = job.CardsIn;
    ResultCard = CopyOf(job.ResultCard);
    TargetCard = CopyOf(job.TargetCard);
    Status = job.Status;
    OriginalTime = job.OriginalTime;
    CanModifyNumber = job.CanModifyNumber;
    HasBeenModified = job.HasBeenModified;
    SkippingStarted = job.SkippingStarted;
}

void ServerCraftingJob::KeepForRollback() {
    const auto copy = std::make_shared<ServerCraftingJob>();
    copy->CopyFrom(*this);
    // Replaces a version kept earlier; the copy has none itself, so there is just one step back.
    RollbackVersion = copy;
}

bool ServerCraftingJob::DoRollback() {
    // Taken out first, so that a second call finds nothing and returns false. Cards and money of
    // the campaign are not restored here; their amounts are in the package.
    const auto before = std::exchange(RollbackVersion, nullptr);
    if (!before) return false;
    CopyFrom(*before);
    SkippingStarted = 0;
    return true;
}

bool ServerCraftingJob::ClientRefresh() {
    // Only the status changes, by this device's clock; RefreshCrafting calls this before it asks
    // the server.
    if (Status != JobStatus::Working || JobTimer->Remaining() > 0) return false;
    Status = JobStatus::Done;
    return true;
}

// ---- filling an idle job ----------------------------------------------------------------------------------

bool ServerCraftingJob::SelectInCard(const std::shared_ptr<ServerCard>& card) {
    if (Status != JobStatus::Idle) return false;
    // RemoveCard leaves a null in the list, and such a gap is filled before the list grows.
    const auto empty = std::ranges::find(CardsIn, nullptr);
    if (empty != CardsIn.end()) {
        *empty = card;
        return true;
    }
    // A recipe has three places; a dismantling job has no limit here.
    if (CardsIn.size() >= SlotsOfRecipe && Type != JobType::Dismantle) return false;
    CardsIn.push_back(card);
    return true;
}

bool ServerCraftingJob::SelectDismantleAuto() {
    const ServerCampaign* campaign = Records::Campaign();
    if (Status != JobStatus::Idle || Type != JobType::Dismantle || !campaign) return false;
    CardsIn.clear();
    for (const auto& [id, card] : campaign->Cards) {
        // Each spare copy becomes an entry of its own with the number 1, so 3 spare copies take 3
        // of the 100 places. Cards chosen before have been dropped.
        for (int32_t spare = Records::Crafting()->SpareCopies(*card, this); spare > 0; --spare) {
            if (CardsIn.size() >= MostAutomatic) return true;
            CardsIn.push_back(std::make_shared<ServerCard>(*card, false));
            CardsIn.back()->Number = CardsIn.back()->NumberRequired = 1;
        }
    }
    return true;
}

bool ServerCraftingJob::RemoveCard(int slot) {
    if (Status != JobStatus::Idle || slot < 0 || static_cast<size_t>(slot) >= CardsIn.size()) return false;
    // The place stays as a gap, so that the other cards keep their slots. True only if a card was
    // there.
    return std::exchange(CardsIn[static_cast<size_t>(slot)], nullptr) != nullptr;
}

void ServerCraftingJob::RemoveAllCards() {
    if (Status != JobStatus::Idle) return;
    CardsIn.clear();
    TargetCard = nullptr;
}

int32_t ServerCraftingJob::CountInCards() const {
    return static_cast<int32_t>(
        std::ranges::count_if(CardsIn, [](const auto& card) { return card != nullptr; }));
}

int32_t ServerCraftingJob::CountInCards(int32_t id) const {
    return static_cast<int32_t>(
        std::ranges::count_if(CardsIn, [id](const auto& card) { return card && card->CardID == id; }));
}

bool ServerCraftingJob::HasRareCard() const {
    // Above 2 are Epic with 3 and Mythic with 4.
    return std::ranges::any_of(CardsIn, [](const auto& card) { return card && card->Rarity > Rare; });
}

std::string ServerCraftingJob::NeedConfirm() const {
    const std::string hold = "\nHOLD OK to confirm this decision - it will not be reversible.";
    // An empty text at the end means that no question is needed. For crafting, the rarity of the
    // target decides, and consumables are exempt.
    if (Type == JobType::Craft && TargetCard && TargetCard->Rarity > Rare &&
        TargetCard->MainType != CardMainType::Consumable)
        return "You have selected to create a card using rare components." + hold;
    if (Type == JobType::Dismantle && HasRareCard())
        return "You have selected to dismantle one or more Epic or Mythic cards." + hold;
    if (Type == JobType::Upgrade && HasRareCard())
        return "You have selected to upgrade a high rarity card." + hold;
    return {};
}

bool ServerCraftingJob::ValidForSubmit() const {
    const ServerCampaign* campaign = Records::Campaign();
    if (Status != JobStatus::Idle || !campaign) return false;
    if (Type == JobType::Dismantle) return CountInCards() > 0;
    if (!TargetCard) return false;
    if (Type == JobType::Upgrade) {
        const auto card = campaign->GetCard(TargetCard->CardID, false);
        // More than 2 plain copies are needed: 4 owned with 1 upgraded will do, 3 owned with 1
        // upgraded will not.
        return card && card->Number - card->NumberUpgraded > UpgradeCopies &&
               Records::Crafting()->UpgradesLeft(*card) > 0;
    }
    return Type == JobType::Craft && std::ranges::all_of(CardsIn, [](const auto& card) {
               return !card || OwnedOf(*card) >= card->NumberRequired;
           });
}

int32_t ServerCraftingJob::OwnedOf(const ServerCard& part) {
    // Money is counted in the campaign, other parts by the number on the card itself.
    return part.MainType == CardMainType::Money ? Records::Campaign()->GetCurrency(part.SubType)
                                                : part.Number;
}

std::string ServerCraftingJob::WhatIsMissing() const {
    if (Status != JobStatus::Idle || !TargetCard || ValidForSubmit()) return {};
    const auto owned = Records::Campaign()->GetCard(TargetCard->CardID, false);
    // Checked before the number of copies, since more copies would not help a player who has
    // reached the limit.
    if (Type == JobType::Upgrade && owned && Records::Crafting()->UpgradesLeft(*owned) < 1)
        return "You already have " + std::to_string(ServerConst::MostInDeck(owned->Rarity)) +
               " upgraded copies. A deck cannot hold more.";
    if (Type == JobType::Upgrade)
        return "You need " + std::to_string(UpgradeCopies + 1) + " copies that are not upgraded.";
    std::string missing;
    for (const auto& card : CardsIn) {
        if (!card || OwnedOf(*card) >= card->NumberRequired) continue;
        const bool isMoney = card->MainType == CardMainType::Money;
        // Adds a line such as "Gold: 50 of 200" for each part that falls short.
        missing += "\n" + (isMoney ? engine::EnumName(card->SubType) : card->Name) + ": " +
                   std::to_string(OwnedOf(*card)) + " of " + std::to_string(card->NumberRequired);
    }
    return "You do not have enough for this yet." + missing;
}

int32_t ServerCraftingJob::CalcCraftTime() const {
    const ServerRecipes* recipes = Records::Recipes();
    if (!recipes) return 0;
    if (Type == JobType::Craft) {
        if (!TargetCard) return 0;
        const auto& times = TargetCard->Type == ServerCard::CardType::Ability ? recipes->TimeToCraftAbility
                            : TargetCard->Type == ServerCard::CardType::Consumable
                                ? recipes->TimeToCraftPotion
                                : recipes->TimeToCraftEquipment;
        // The choice above ends with the equipment times for whatever is left, so targets of other
        // kinds are sorted out here and take 0.
        const bool isTimed = TargetCard->Type == ServerCard::CardType::Ability ||
                             TargetCard->Type == ServerCard::CardType::Consumable ||
                             TargetCard->IsEquipment();
        return isTimed ? ServerRecipes::OfRarity(times, TargetCard->Rarity) : 0;
    }
    if (Type == JobType::Dismantle) return recipes->TimeToCraftDismantle;
    if (Type == JobType::Upgrade)
        return CardsIn.empty() || !CardsIn[0]
                   ? 0
                   : ServerRecipes::OfRarity(recipes->TimeToCraftUpgrade, CardsIn[0]->Rarity);
    // For other job types the time grows with the cards. A card is worth its rarity plus 1, and 1
    // more if it is equipment. Worths 2 and 3 give 6 * 3 * 3 * 3 * 5 = 810 seconds; an empty list
    // gives the least, 15. Doubles hold products too large for the result until they are clamped.
    double product = 1, most = 0;
    for (const auto& card : CardsIn) {
        if (!card) continue;
        const double worth = card->Rarity + 1 + card->IsEquipment();
        product *= worth;
        most = std::max(most, worth);
    }
    constexpr double Longest = std::numeric_limits<int32_t>::max();
    return static_cast<int32_t>(std::clamp(product * most * most * most * 5, 15.0, Longest));
}

// ---- changes ahead of the server's answer -----------------------------------------------------------------

void ServerCraftingJob::ClientStartCrafting(VanePackage& package) {
    ServerCampaign* campaign = Records::Campaign();
    if (!campaign) return;
    // Must come before the first change, or a rollback would restore a job that is half started.
    KeepForRollback();
    RecordList<ServerCard> used;
    for (const auto& card : CardsIn) {
        if (!card) continue;
        if (card->MainType == CardMainType::Money) {
            if (int32_t* purse = Purse(*campaign, card->SubType)) {
                *purse -= card->NumberRequired;
                // The package collects what was paid as a positive amount, to be given back after
                // a refusal.
                Rollback(package, card->SubType) += card->NumberRequired;
            }
            continue;
        }
        // A new list with copies is built without gaps and money, instead of changing the cards
        // that the kept version also refers to.
        used.push_back(std::make_shared<ServerCard>(*card, false));
        used.back()->NumberRequired = card->NumberRequired;
        package.AddRollbackCard(card->CardID, card->NumberRequired);
        campaign->AddCard(card->CardID, -card->NumberRequired);
    }
    if (Type == JobType::Upgrade && TargetCard) {
        // The copy that will be upgraded stays in the campaign; ClientClaim marks it later.
        campaign->AddCard(TargetCard->CardID, -UpgradeCopies);
        package.AddRollbackCard(TargetCard->CardID, UpgradeCopies);
    }
    Status = JobStatus::Working;
    CardsIn = std::move(used);
    ResultCard = TargetCard;
    // Worked out after the list has been replaced, so gaps and money no longer count. A recipe of
    // 60 seconds runs for 61.5 here.
    const float time = static_cast<float>(CalcCraftTime()) + ServerHeadStart;
    JobTimer->StartTimer(time, time);
}

void ServerCraftingJob::ClientStartSkipping(VanePackage& package) {
    ServerCampaign* campaign = Records::Campaign();
    const ServerRules* rules = Records::Rules();
    if (!campaign || !rules) return;
    KeepForRollback();
    SkippingStarted = static_cast<float>(engine::Clock::UnscaledTime());
    // Started seconds are charged in full: 12.3 left costs as much as 13. The job stays at work
    // until the server answers.
    const int32_t cost = rules->GemCostToSkipCraft(std::ceil(JobTimer->Remaining()));
    campaign->Gold2 -= cost;
    package.RollbackGems = cost;
}

bool ServerCraftingJob::CanIncreaseTargetCardNumber() const {
    const ServerCampaign* campaign = Records::Campaign();
    // Asks the campaign and not OwnedOf, because parts read from the server's record carry the
    // Number 0.
    return CanModifyNumber && campaign && ResultCard && std::ranges::all_of(CardsIn, [&](const auto& card) {
               return !card || campaign->GetCardCount(card->CardID) >= card->NumberRequired;
           });
}

bool ServerCraftingJob::IncreaseTargetCardNumber(VanePackage& package) {
    if (!CanIncreaseTargetCardNumber()) return false;
    if (!RollbackVersion) KeepForRollback();  // a refusal takes back all increases since the first
    for (const auto& card : CardsIn) {
        if (!card) continue;
        Records::Campaign()->AddCard(card->CardID, -card->NumberRequired);
        package.AddRollbackCard(card->CardID, card->NumberRequired);
    }
    ++ResultCard->Number;
    // One more piece takes one more OriginalTime: a job for 2 pieces of 60 seconds now makes 3 and
    // ends 60 seconds later.
    JobTimer->AddToTimer(static_cast<float>(OriginalTime));
    HasBeenModified = true;
    return true;
}

void ServerCraftingJob::ClientClaim(VanePackage& package) {
    ServerCampaign* campaign = Records::Campaign();
    if (!campaign) return;
    engine::LogInfo("CRAFT CLAIM: " +
                    (ResultCard ? ResultCard->Name + " (" + engine::EnumName(ResultCard->MainType) + " / " +
                                      engine::EnumName(ResultCard->SubType) +
                                      "): " + std::to_string(ResultCard->Number)
                                : "-"));
    // The status is not checked here, so the caller must make sure that the job is done.
    KeepForRollback();
    if (ResultCard && Type == JobType::Upgrade) {
        // Adding 0 copies only fetches the campaign's entry: the copy is already owned and just
        // becomes an upgraded one.
        ++campaign->AddCard(*ResultCard, 0)->NumberUpgraded;
        package.AddRollbackCardUpgrade(ResultCard->CardID, -1);
    } else if (ResultCard) {
        // Cards received are noted in the package as negative, the opposite of cards paid.
        campaign->AddCard(*ResultCard, ResultCard->Number);
        package.AddRollbackCard(ResultCard->CardID, -ResultCard->Number);
    }
    // With the job idle and empty, the server's "Idle" is taken by UpdateFromJSON as a mere
    // confirmation, and cards put in meanwhile stay.
    Status = JobStatus::Idle;
    TargetCard = ResultCard = nullptr;
    CardsIn.clear();
}
