#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "net/connector/LostOrders.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

namespace Quillvane {
class GameManager;
}

// The one way for all that pays, claims or uses up. An answer without an error means that it was done, also
// if it is empty. What the order has changed and the answer doesn't show is loaded at once: until it is there
// the order keeps its key, so that the player can't give it again, and its success callback waits.
//
// What the player is to see is done at once; the requests leave one after the other, since a late reply would
// bring the money as it was before a newer one.
//
//     const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
//     package->SyncLockKey = "claimStash";
//     package->CallbackError = [](VanePackage& refused) { refused.DoRollback(); };
//     const bool claimed = GameManager::Instance->Payments.Send(package, [&] {
//         campaign.Gold += gold;
//         package->RollbackGold += -gold;
//     });
class Payments : public LostPayments {
  public:
    explicit Payments(Quillvane::GameManager& hub) : _hub(hub) {}

    // False, and nothing has changed, while another request holds the package's `SyncLockKey`. Else `foresee`
    // takes and gives ahead of the answer, and notes on the package what a refusal gives back. Without it all
    // this has been done before.
    bool Send(const PackagePointer& package, const std::function<void()>& foresee = {});

    // Of any order about the player's data, be it one that does not wait in this row. Until they are there,
    // all stays as the player sees it, and the order keeps its `SyncLockKey`. Its error callback, which takes
    // back what was foreseen, comes just before them.
    void LoadAnew(VanePackage& lost, double seconds) override;
    void LoadNews(VanePackage& done) override;
    // For VanePackage::Shows, and whether an answer has lacked it.
    static constexpr const char *Goods = "store", *Job = "craftaction/cj";
    bool Awaits(std::string_view shown) const;
    bool IsLoading() const { return _reload || _info || _failedReloads > 0; }  // the player's data

    // For a payment that further taps may join: until `Send` gets it, it counts as if it waited here.
    void Gather(const PackagePointer& package) { _gathering.emplace_back(package); }

    // A player who is refused what this device has offered him has taken it on another one, or it costs more
    // by now: his data are loaded anew.
    static bool IsRefused(const VanePackage& payment);
    // ... as the price has changed since the player saw it.
    static bool HasNewPrice(const VanePackage& refused) { return refused.ErrorCode == "PRICE"; }
    // ... or as the player's other device has changed something since this one has loaded it, be it no
    // payment.
    static bool IsOutdated(const VanePackage& refused) { return refused.ErrorCode == "BEHIND"; }

    // What the server tells lacks the payments that it has not got yet: the player goes on seeing them. Those
    // that have left may be in it or not: they are if the purse is the one that he has `seen` before.
    struct Purse {
        int32_t Gold = 0, Gems = 0, War = 0;
        bool operator==(const Purse&) const = default;
        Purse operator-(const Purse& other) const {
            return {Gold - other.Gold, Gems - other.Gems, War - other.War};
        }
    };
    Purse Seen() const;
    void RepeatAhead(const Purse& seen);
    // To be called with each reply before its news are read.
    void SettleLost(const VanePackage& reply);
    // ... and when they have been: what differs from what the player has `seen` may be the work of a lost
    // order that was carried out later than anybody waited for it. What a pack held is turned over then.
    void FindLate(const VanePackage& reply, const Purse& seen);
    // Loads the player's data anew once no payment is under way, and tries until they come.
    void ReloadInfo();
    // A server need not say that it has forgotten the session. If it refuses all that follows, too, the
    // player is led out. Else `proven` is called, or his data are loaded anew.
    void ProveSession(std::function<void()> proven = [] {});

  private:
    struct Told {
        // Of those that are open: all, when nothing explains what the player has now.
        size_t Lacks = SIZE_MAX;
        bool IsUndone = false;  // one that was settled just now
    };
    Told Explain(const Purse& seen, const std::vector<Purse>& open) const;
    void Next();
    void Leave(const PackagePointer& package, void (Payments::*ended)(const VanePackage&));
    void PaymentEnded(const VanePackage& order);
    void AskForInfo();
    void ReloadEnded(const VanePackage& info);
    std::vector<PackagePointer> Open() const;  // orders that have left, and are not settled
    bool IsPackOpen() const;                   // that an order has brought, and no answer has shown yet
    bool AwaitsPack() const;                   // ... or one that was lost may be carried out late
    bool MayTellPack(const VanePackage& reply) const;
    void CountFound();
    void ShowFound();
    static engine::Routine Prove(engine::Ref<Quillvane::GameManager> hub, std::function<void()> proven);
    static engine::Routine ReloadLater(engine::Ref<Quillvane::GameManager> hub, double seconds);
    struct Done {
        PackagePointer Order{};
        std::function<void()> Over{};
    };
    static bool Awaits(const std::vector<Done>& orders, std::string_view shown);
    static engine::Routine Finish(engine::Ref<Quillvane::GameManager> hub, std::vector<Done> done);

    Quillvane::GameManager& _hub;
    std::vector<std::weak_ptr<VanePackage>> _gathering{};
    std::deque<PackagePointer> _waiting{};
    std::weak_ptr<VanePackage> _sent{};
    struct Lost {
        PackagePointer Order{};
        double Due = 0;  // until then the server may be at it
    };
    std::vector<Lost> _lost{};
    std::vector<PackagePointer> _settling{};  // those for which an answer is on its way
    // Orders whose answers did not show what they have changed; those for which the data are on their way.
    std::vector<Done> _unseen{}, _loading{};
    std::vector<Purse> _givenBack{};     // for those that are settled by this reply
    bool _isUndone = false;              // one of them, as he is to hear
    const VanePackage* _info = nullptr;  // that answer's request
    // How many the player had of each before a reply that may tell a pack.
    std::map<int32_t, int32_t> _cardsSeen{};
    // How many came with such replies, until the player turns them over.
    std::map<int32_t, int32_t> _found{};
    double _lateUntil = 0, _packUntil = 0;  // until then a lost order may still be carried out
    bool _underWay = false, _reload = false;
    int _failedReloads = 0;
};
