#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "net/package/VanePackage.h"

#include <deque>
#include <functional>
#include <memory>
#include <vector>

namespace Quillvane {
class GameManager;
}

// The one way for all that pays, claims or uses up. What the player is to see is done at once; the requests
// leave one after the other, since a late reply would bring the money as it was before a newer one.
//
//     const PackagePointer package = VanePackage::Make("play");
//     package->SyncLockKey = "claimStash";
//     package->CallbackError = [](VanePackage& refused) { refused.DoRollback(); };
//     const bool claimed = GameManager::Instance->Payments.Send(package, [&] {
//         campaign.Gold += gold;
//         package->RollbackGold += -gold;
//     });
class Payments {
  public:
    explicit Payments(Quillvane::GameManager& hub) : _hub(hub) {}

    // False, and nothing has changed, while another request holds the package's `SyncLockKey`. Else `foresee`
    // takes and gives ahead of the answer, and notes on the package what a refusal gives back. Without it all
    // this has been done before.
    bool Send(const PackagePointer& package, const std::function<void()>& foresee = {});

    // For an order about the player's data, be it one that does not wait in this row: when nobody knows what
    // the server did, they are loaded anew. Until they are there, all stays as the player sees it, and the
    // order keeps its `SyncLockKey`. Its error callback, which takes back what was foreseen, comes just
    // before them.
    void ReloadIfLost(VanePackage& order);

    // For a payment that further taps may join: until `Send` gets it, it counts as if it waited here.
    void Gather(const PackagePointer& package) { _gathering.emplace_back(package); }

    // The server refuses a price that has changed since the player saw it. His data are loaded anew then.
    static bool HasNewPrice(const VanePackage& refused) { return refused.ErrorCode == "PRICE"; }

    // What the server tells lacks the payments that it has not got yet: the player goes on seeing them.
    void RepeatAhead() const;
    // To be called with each reply before its news are read.
    void SettleLost(const VanePackage& reply);
    // Loads the player's data anew once no payment is under way, and tries until they come.
    void ReloadInfo();

  private:
    void Next();
    void Leave(const PackagePointer& package, void (Payments::*ended)(const VanePackage&));
    void PaymentEnded(const VanePackage& payment);
    void AskForInfo();
    void ReloadEnded(const VanePackage& info);
    static engine::Routine ReloadLater(engine::Ref<Quillvane::GameManager> hub, double seconds);

    Quillvane::GameManager& _hub;
    std::vector<std::weak_ptr<VanePackage>> _gathering{};
    std::deque<PackagePointer> _waiting{};
    std::vector<PackagePointer> _lost{}, _settling{};  // those for which an answer is on its way
    const VanePackage* _info = nullptr;                // that answer's request
    bool _underWay = false, _reload = false;
    int _failedReloads = 0;
};
