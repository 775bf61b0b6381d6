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

// All orders that pay, claim or use something up go through here. An answer without an error means that the
// order was carried out, even if the answer is empty. If it doesn't show what has changed, the player's data
// are loaded at once: until they are there, the order keeps its `SyncLockKey`, so that the player can't give
// it again, and its success callback waits.
//
// The player sees the result at once. The requests are sent one after the other: a late reply would show the
// money as it was before a newer payment.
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

    // Returns false and changes nothing while another request holds the package's `SyncLockKey`. Else
    // `foresee` changes money and cards ahead of the answer, and notes on the package what a refusal gives
    // back. Without `foresee`, the calling code has done this already.
    bool Send(const PackagePointer& package, const std::function<void()>& foresee = {});

    // Loads the player's data for a lost order, also for one that is no payment. Until they come, the player
    // sees no change, and the order keeps its `SyncLockKey`. Its error callback, which takes back what was
    // foreseen, is called just before the data are read.
    void LoadAnew(VanePackage& lost, double seconds) override;
    void LoadNews(VanePackage& done) override;
    // Values for VanePackage::Shows. `Awaits`: the data are being loaded for an order whose answer lacked
    // this.
    static constexpr const char *Goods = "store", *Job = "craftaction/cj";
    bool Awaits(std::string_view shown) const;
    bool IsLoading() const { return _reload || _info || _failedReloads > 0; }  // the player's data

    // For a payment that further taps may add to: until it is given to `Send`, it counts as waiting.
    void Gather(const PackagePointer& package) { _gathering.emplace_back(package); }

    // Whether the server has refused the payment, for example because the player has made it on another
    // device already, or because the price has changed. His data are loaded again then.
    static bool IsRefused(const VanePackage& payment);
    // Whether the order was refused because the price has changed since the player saw it.
    static bool HasNewPrice(const VanePackage& refused) { return refused.ErrorCode == "PRICE"; }

    // The player's money. A reply lacks payments that have not reached the server yet: `RepeatAhead` applies
    // them again. To find out whether the reply includes a payment that was sent, its money is compared with
    // what the player has `seen` before.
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
    // To be called with each reply after its news are read. A change of the money may come from a lost order
    // that was carried out late: then the player's data are loaded again, and the cards of a pack are shown.
    void FindLate(const VanePackage& reply, const Purse& seen);
    // Loads the player's data again once no payment is under way, and tries until they come. But if the
    // game waits for them and the server has refused them after two failures, the player has to sign in
    // again.
    void ReloadInfo();
    // Finds out whether the server still knows the session, since it may refuse all orders without saying so.
    // If any request succeeds within a second, `proven` is called; else the player's data are loaded anew.
    void ProveSession(std::function<void()> proven = [] {});

  private:
    struct Told {
        // One bit for each open order that the server's data lack. SIZE_MAX: all, since no set of them
        // explains the player's money, or there are too many to try all sets.
        size_t Lacks = SIZE_MAX;
        bool IsUndone = false;  // an order that was settled just now has not been carried out
    };
    Told Explain(const Purse& seen, const std::vector<Purse>& open) const;
    void Next();
    void Leave(const PackagePointer& package, void (Payments::*ended)(const VanePackage&));
    void PaymentEnded(const VanePackage& order);
    void AskForInfo();
    void ReloadEnded(const VanePackage& info);
    std::vector<PackagePointer> Open() const;  // orders that were sent and whose outcome is not known yet
    bool IsPackOpen() const;  // an order may have brought a pack whose cards no answer has shown yet
    bool AwaitsPack() const;  // `IsPackOpen`, or a lost order for a pack may still be carried out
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
        double Due = 0;  // when the player's data are asked for, in unscaled seconds
    };
    std::vector<Lost> _lost{};
    std::vector<PackagePointer> _settling{};  // lost orders whose outcome the data on their way will show
    // Orders whose answers did not show what has changed: before the data are asked for, and while they are
    // on their way.
    std::vector<Done> _unseen{}, _loading{};
    std::vector<Purse> _givenBack{};     // money given back for each lost order that this reply settles
    bool _isUndone = false;              // a lost order was not carried out: the player is told
    const VanePackage* _info = nullptr;  // the request for the player's data, while it is under way
    // Copies of each card that the player had before a reply that may show the contents of a pack.
    std::map<int32_t, int32_t> _cardsSeen{};
    // Copies of each card that came with such replies, until they are shown to the player.
    std::map<int32_t, int32_t> _found{};
    double _lateUntil = 0,  // until this time, a lost order may still be carried out
        _packUntil = 0;     // the same for orders that bring a pack
    bool _underWay = false, _reload = false;
    int _failedReloads = 0;
};
