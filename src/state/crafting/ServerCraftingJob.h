#pragma once
#include "engine/data/EnumNames.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/time/Timer.h"

class ServerCard;
class VanePackage;

// One place of the workshop: cards go in, time passes, a card comes out. What the player does shows at once;
// a refused request restores the job from its copy.
class ServerCraftingJob : public IJSONSerializable {
  public:
    enum class JobType { None, Craft, Dismantle, Upgrade };
    enum class JobStatus { Uninitialized, Idle, Working, Done };

    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    void CopyFrom(const ServerCraftingJob& job);  // copies all but `RollbackVersion`

    // ---- filling an idle job; on other jobs these functions do nothing ----
    bool SelectInCard(const std::shared_ptr<ServerCard>& card);
    bool SelectDismantleAuto();  // takes up to 100 copies that no deck can use
    bool RemoveCard(int slot);
    void RemoveAllCards();
    int32_t CountInCards() const;
    int32_t CountInCards(int32_t card) const;  // copies of this card
    std::string NeedConfirm() const;           // the question that the player has to confirm; empty: none
    bool ValidForSubmit() const;
    std::string WhatIsMissing() const;  // what the chosen card still needs; empty: nothing
    int32_t CalcCraftTime() const;      // in seconds

    static int32_t OwnedOf(const ServerCard& part);  // copies that the player has, or the amount of money

    // ---- ahead of the server's answer; the package notes what a refusal gives back ----
    void ClientStartCrafting(VanePackage& package);
    void ClientStartSkipping(VanePackage& package);
    bool CanIncreaseTargetCardNumber() const;
    bool IncreaseTargetCardNumber(VanePackage& package);
    void ClientClaim(VanePackage& package);
    bool DoRollback();  // returns false without a `RollbackVersion`
    void Confirm();     // the server has accepted the changes: drops `RollbackVersion`

    bool ClientRefresh();  // returns true when the job's time has just run out

    std::shared_ptr<Timer> JobTimer = std::make_shared<Timer>();
    JobType Type = JobType::None;
    RecordList<ServerCard> CardsIn{};  // null: an empty slot
    std::shared_ptr<ServerCard> ResultCard{}, TargetCard{};
    JobStatus Status = JobStatus::Uninitialized;
    int32_t OriginalTime = 0;  // seconds for one card
    bool CanModifyNumber = false, HasBeenModified = false;
    float SkippingStarted = 0;  // when the player paid to end the job at once; 0: he did not
    std::shared_ptr<ServerCraftingJob> RollbackVersion{};

  private:
    bool HasRareCard() const;
    void KeepForRollback();
};
ENUM_NAMES(ServerCraftingJob::JobType, None, Craft, Dismantle, Upgrade)
ENUM_NAMES(ServerCraftingJob::JobStatus, Uninitialized, Idle, Working, Done)
