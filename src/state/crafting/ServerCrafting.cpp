/*
 * Keeps the workshop's jobs in step with the server and tells listeners about their changes.
 * Records from the server pass through Read; the player's own changes come in through
 * UpdateClientJob and RollbackClientJob. After either, PlanRefresh works out when to ask the
 * server next, and OnFrame asks when that time has come. The counter _changes shows whether
 * something changed while a request was under way; its answer is then dropped and the workshop
 * loaded again.
 */
#include "state/crafting/ServerCrafting.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/codes/ServerConst.h"
#include "state/upward/Records.h"

#include <algorithm>

AUTHORED(ServerCrafting, Component);

namespace {

constexpr engine::Clock::Ticks Second = engine::Clock::TicksPerSecond;
// Three tenths of a second. The multiplication comes first, since 3 / 10 alone would be 0 in whole
// numbers.
constexpr engine::Clock::Ticks WaitAfterJob = 3 * Second / 10;

}  // namespace

void ServerCrafting::Tell(ServerCraftingJob& job, int32_t slot, JobStatus before, bool changed) {
    CraftingJobUpdated.Raise(job, slot, before, changed, before == JobStatus::Uninitialized);
}

void ServerCrafting::Read(int32_t slot, const engine::Json& node, bool alwaysChanged) {
    std::shared_ptr<ServerCraftingJob>& kept = Jobs[slot];
    if (!kept) kept = std::make_shared<ServerCraftingJob>();
    // A second owner keeps the job alive while listeners run, whatever they do to the map.
    const std::shared_ptr<ServerCraftingJob> job = kept;
    JobReplacing.Raise(slot);
    // Taken after JobReplacing, because listeners may roll the job back and so change its status.
    const JobStatus before = job->Status;
    engine::Guard("a job of the workshop", [&] { job->UpdateFromJSON(node); });
    // Once read, a job counts as known even if its record names no status; otherwise the next read
    // would be announced as the first again.
    if (job->Status == JobStatus::Uninitialized) job->Status = JobStatus::Idle;
    Tell(*job, slot, before, alwaysChanged || job->Status != before);
}

void ServerCrafting::UpdateFromJSON(const engine::Json& section, const JSONOptions&) {
    int32_t slot = 0;
    for (const engine::Json& node : section["cj"].Elements()) {
        if (node.IsPresent()) Read(slot, node, false);
        // Counts elements that are not present as well, since the position is the slot: a job, a
        // gap and a job fill slots 0 and 2.
        ++slot;
    }
    // Must be cleared before PlanRefresh, which starts from _askAgain and would plan one more
    // request.
    _askAgain.reset();
    _nextTry.Drop();
    PlanRefresh();
    Ready = _isTold = true;
    Loading = false;
}

// The server may leave out idle jobs.
std::shared_ptr<ServerCraftingJob> ServerCrafting::JobIn(int32_t slot) {
    if (const auto job = Jobs.find(slot); job != Jobs.end()) return job->second;
    if (!_isTold) return nullptr;
    const auto idle = std::make_shared<ServerCraftingJob>();
    idle->Status = JobStatus::Idle;
    // The new job is stored, so that later callers get the same object and a later record is read
    // into it.
    return Jobs[slot] = idle;
}

void ServerCrafting::UpdateJobFromJSON(int32_t slot, const engine::Json& job) {
    // Makes the answer to a workshop request that is already under way count as outdated.
    ++_changes;
    Read(slot, job, true);
    PlanRefresh();
}

void ServerCrafting::UpdateClientJob(int32_t slot, ServerCraftingJob& job) {
    ++_changes;
    // The job has already been changed, so its former status comes from the version kept for a
    // rollback, if there is one.
    Tell(job, slot, job.RollbackVersion ? job.RollbackVersion->Status : job.Status, true);
    PlanRefresh();
}

void ServerCrafting::RollbackClientJob(int32_t slot, ServerCraftingJob& job) {
    const JobStatus before = job.Status;
    job.DoRollback();
    Tell(job, slot, before, true);
    PlanRefresh();
}

int32_t ServerCrafting::CountUpgrades(int32_t card) const {
    return static_cast<int32_t>(std::ranges::count_if(Jobs, [card](const auto& entry) {
        const ServerCraftingJob& job = *entry.second;
        // Finished upgrades count until they are claimed, because NumberUpgraded rises only in
        // ClientClaim.
        return job.Type == ServerCraftingJob::JobType::Upgrade &&
               (job.Status == JobStatus::Working || job.Status == JobStatus::Done) && job.ResultCard &&
               job.ResultCard->CardID == card;
    }));
}

// Whether the card can be upgraded. Some servers tell no upgraded values at all: then each card can.
bool ServerCrafting::HasUpgrade(const ServerCard& card) {
    const ServerCampaign* campaign = Records::Campaign();
    return card.HasUpgradeData || (campaign && std::ranges::none_of(campaign->Cards, [](const auto& owned) {
                                       return owned.second->HasUpgradeData;
                                   }));
}

int32_t ServerCrafting::UpgradesLeft(const ServerCard& card) const {
    // With 4 allowed, 1 upgraded and 1 in progress, 2 are left.
    return ServerConst::MostInDeck(card.Rarity) - card.NumberUpgraded - CountUpgrades(card.CardID);
}

int32_t ServerCrafting::FreeCopies(const ServerCard& card, const ServerCraftingJob* without) const {
    // Starting an upgrade has already taken two copies from Number; the third, which becomes the
    // upgraded one, is taken off here. With 3 copies at the start, 1 - 0 - 1 leaves 0.
    int32_t free = card.Number - card.NumberUpgraded - CountUpgrades(card.CardID);
    if (card.MainType == CardMainType::Equipment) free -= card.UsedInDecks;
    // Only idle jobs are subtracted: a started one has already taken its cards out of the
    // campaign's count.
    for (const auto& [slot, job] : Jobs)
        if (job.get() != without && job->Status == JobStatus::Idle &&
            job->Type == ServerCraftingJob::JobType::Dismantle)
            free -= job->CountInCards(card.CardID);
    return free;
}

int32_t ServerCrafting::SpareCopies(const ServerCard& card, const ServerCraftingJob* without) const {
    if (card.Type != ServerCard::CardType::Ability || card.HasMod("nodestr")) return 0;
    const int32_t most = ServerConst::MostInDeck(card.Rarity), free = FreeCopies(card, without);
    // Without upgrades a deck's worth of plain copies is kept: of 6 free common ones, 2 are spare.
    if (!HasUpgrade(card) && card.NumberUpgraded == 0) return std::max(free - most, 0);
    // While upgrades are possible, plain copies are needed for them, so none is spare until the
    // upgraded ones fill a deck.
    return card.NumberUpgraded >= most ? std::max(free, 0) : 0;
}

void ServerCrafting::PlanRefresh() {
    UnclaimedCards = false;
    _nextRefresh = _askAgain;
    for (const auto& [slot, job] : Jobs) {
        if (job->Status == JobStatus::Done) UnclaimedCards = true;
        if (job->Status != JobStatus::Working) continue;
        // On this device a job can end a little earlier than on the server: without the pause each answer
        // would cause the next request.
        const engine::Clock::Ticks due =
            std::max(job->JobTimer->EndDateTime, engine::Clock::UtcNow()) + WaitAfterJob;
        // The earliest end wins, also against a planned reload.
        _nextRefresh = std::min(_nextRefresh.value_or(due), due);
    }
}

// Loads the workshop again, after an answer that is older than the player's last change.
void ServerCrafting::AskAnew() {
    Loading = false;
    _askAgain = engine::Clock::UtcNow() + WaitAfterJob;
    PlanRefresh();
}

void ServerCrafting::OnFrame() {
    const bool isDue = _nextRefresh && engine::Clock::UtcNow() > *_nextRefresh;
    if (!isDue && !_nextTry.IsDue()) return;
    // Cleared first, so that the same date does not cause a request in the next frame; the answer
    // plans the next one.
    _nextRefresh.reset();
    RefreshCrafting();
}

void ServerCrafting::RefreshCrafting() {
    if (Loading || !VaneNetwork::Instance) return;
    // Walks over a copy of the map, so that listeners may change Jobs meanwhile. The copy shares
    // the jobs themselves, so finished ones really become Done.
    for (const auto& [slot, job] : std::map(Jobs))
        if (const JobStatus before = job->Status; job->ClientRefresh()) Tell(*job, slot, before, true);
    engine::LogInfo("CRAFT - REQUESTING STATUS");
    _askAgain.reset();
    _nextTry.Drop();
    CraftingUpdating.Raise();
    Ready = false;
    Loading = true;
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "craftupdate");
    const auto failed = [self = engine::Ref(*this)](VanePackage&) {
        // The workshop may be gone by the time an answer comes.
        if (!self) return;
        self->Ready = self->Loading = false;
        self->_nextTry.Fail(*self);
    };
    package->CallbackSuccess = [self = engine::Ref(*this), failed, asked = _changes](VanePackage& reply) {
        // If _changes was 4 when asking and is 5 now, the answer may lack the last change and
        // would undo it on screen.
        if (!reply.ResponseJSON.Has("craft"))
            failed(reply);
        else if (self && self->_changes == asked)
            self->UpdateFromJSON(reply.ResponseJSON["craft"]);
        else if (self)
            self->AskAnew();
    };
    package->CallbackError = failed;
    VaneNetwork::Instance->SessionSend(package);
}
