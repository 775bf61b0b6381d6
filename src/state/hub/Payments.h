#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "net/connector/LostOrders.h"
#include "state/hub/LatePacks.h"
#include "state/hub/Purse.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

namespace Quillvane {
class GameManager;
}

// All orders that pay, claim or use something up go through here. An answer without an error means that the
// order was carried out, even if the answer is empty. If it doesn't show what has changed, the player's data
// are loaded after the payments that are waiting: until they are there, the order keeps its `SyncLockKey`, so
// that the player can't give it again, and its success callback waits.
//
// `Stage` tells where an order is; docs/ways.md has a table of what begins and ends each stage. The player
// sees the result at once. The requests are sent one after the other: a late reply would show the money as it
// was before a newer payment.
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
    void LoadMissing(VanePackage& done) override;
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

    // Has `read` read the section "campaign" of a reply. Before that, settles the lost orders whose outcome
    // the reply shows. After it, applies again what the reply lacks: payments that had not reached the server
    // yet. If the money has changed because a lost order was carried out late, loads the player's data again.
    void Read(const VanePackage& reply, const std::function<void()>& read);

    // Loads the player's data again once no payment is under way, and tries until they come. But if the
    // game waits for them and the server has refused them after two failures, the player has to sign in
    // again.
    void ReloadInfo();
    // Finds out whether the server still knows the session, since it may refuse all orders without saying so.
    // If any request succeeds within a second, `proven` is called; else the player's data are loaded anew.
    void ProveSession(std::function<void()> proven = [] {});

  private:
    enum class Stage {
        Waiting,  // until the requests before it have ended
        Sent,     // until its own request has ended
        Unseen,   // no reply shows what it has changed: from `Due` on, the player's data are asked for
        Loading,  // the request for these data is under way
    };
    struct Order {
        PackagePointer Package{};
        Stage At{};
        double Due = 0;                // in unscaled seconds
        std::function<void()> Over{};  // the package's own, if it has to wait for the data, too

        bool IsLost() const { return At >= Stage::Unseen && Package->IsOutcomeUnknown(); }
        bool IsDone() const { return At >= Stage::Unseen && !IsLost(); }
        // Whether it was carried out is not known yet. While its own reply is read, it is known.
        bool IsOpen() const { return IsLost() || (At == Stage::Sent && Package->Active); }
    };
    using Orders = std::vector<Order>;

    // The only place that sets a stage. The order, which may be new here, goes to the end of the list.
    Order& Move(VanePackage& package, Stage stage);
    template <class Condition>
    Orders Take(const Condition& isMeant);  // removes these orders from the list
    void Next();
    void Leave(const PackagePointer& package, void (Payments::*ended)(const VanePackage&));
    void PaymentEnded(const VanePackage& order);
    void AskForInfo();
    void ReloadEnded(const VanePackage& info);
    std::vector<Purse> SettleLost();  // returns what was given back for each order
    // Returns whether an order that was settled just now has not been carried out.
    bool RepeatAhead(const Purse& seen, const std::vector<Purse>& givenBack);
    bool IsPackOpen() const;  // an order may have brought a pack whose cards no answer has shown yet
    bool AwaitsPack() const { return _packs.MayCome() || IsPackOpen(); }
    bool MayTellPack(const VanePackage& reply) const;
    Purse Seen() const;
    static bool Awaits(const Orders& orders, std::string_view shown);
    static engine::Routine Finish(engine::Ref<Quillvane::GameManager> hub, Orders done);
    static engine::Routine Prove(engine::Ref<Quillvane::GameManager> hub, std::function<void()> proven);
    static engine::Routine ReloadLater(engine::Ref<Quillvane::GameManager> hub, double seconds);

    Quillvane::GameManager& _hub;
    // These still belong to their screens, which can take the payment back and drop the package.
    std::vector<std::weak_ptr<VanePackage>> _gathering{};
    Orders _orders{};
    LatePacks _packs{};
    const VanePackage* _info = nullptr;  // the request for the player's data, while it is under way
    double _lateUntil = 0;               // until this time, a lost order may still be carried out
    bool _underWay = false;              // a payment or the request for the player's data
    bool _reload = false;
    int _failedReloads = 0;
};
