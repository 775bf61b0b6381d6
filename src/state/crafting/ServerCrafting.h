#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "state/crafting/ServerCraftingJob.h"
#include "state/sync/NextTry.h"

#include <map>
#include <optional>

// The player's workshop, job by job. It asks the server anew shortly after the next job has ended.
class ServerCrafting : public engine::Component, public IJSONSerializable {
  public:
    using JobStatus = ServerCraftingJob::JobStatus;
    engine::Event<> CraftingUpdating{};              // the request for the workshop is being sent
    engine::Event<int32_t /*slot*/> JobReplacing{};  // before the job is read again: take back unsent changes
    engine::Event<ServerCraftingJob&, int32_t /*slot*/, JobStatus /*before*/, bool /*changed*/,
                  bool /*first*/>
        CraftingJobUpdated{};

    std::map<int32_t, std::shared_ptr<ServerCraftingJob>> Jobs{};  // by slot
    std::shared_ptr<ServerCraftingJob> JobIn(int32_t slot);        // null before the server has sent the jobs
    bool Ready = false, Loading = false;
    bool UnclaimedCards = false;
    int32_t CountUpgrades(int32_t card) const;  // upgrades of this card in progress or not claimed yet
    static bool HasUpgrade(const ServerCard& card);
    // How many more copies can be upgraded, until the player has as many as a deck can hold.
    int32_t UpgradesLeft(const ServerCard& card) const;
    // Copies that can still be put into a job: not upgraded, not in another job, and not worn by a hero.
    // Those in the job `without` count as free.
    int32_t FreeCopies(const ServerCard& card, const ServerCraftingJob* without = nullptr) const;
    // Of an ability: the free copies that no deck can use, neither as they are nor upgraded. Of other cards,
    // and of those that can't be taken apart: 0.
    int32_t SpareCopies(const ServerCard& card, const ServerCraftingJob* without = nullptr) const;

    void UpdateFromJSON(const engine::Json& section, const JSONOptions& options = {}) override;
    void UpdateJobFromJSON(int32_t slot, const engine::Json& job);  // from the answer to a crafting request
    void UpdateClientJob(int32_t slot, ServerCraftingJob& job);     // the player has changed it
    void RollbackClientJob(int32_t slot, ServerCraftingJob& job);   // the server has refused the change
    void RefreshCrafting();

    void OnFrame() override;

  private:
    void Tell(ServerCraftingJob& job, int32_t slot, JobStatus before, bool changed);
    void Read(int32_t slot, const engine::Json& node, bool alwaysChanged);
    void PlanRefresh();
    void AskAnew();

    bool _isTold = false;
    int _changes = 0;  // counts the player's changes and the server's answers to them
    std::optional<engine::Clock::Ticks> _nextRefresh{};
    std::optional<engine::Clock::Ticks> _askAgain{};  // when to load again after an outdated answer
    NextTry _nextTry{};
};
