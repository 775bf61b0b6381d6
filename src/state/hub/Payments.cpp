#include "state/hub/Payments.h"

#include "net/boxes/NetBoxes.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/crafting/ServerCrafting.h"
#include "state/hub/GameManager.h"
#include "state/store/ServerStore.h"
#include "state/upward/CurrencyBar.h"

#include <algorithm>

using Quillvane::GameManager;

namespace {

constexpr double SecondsToLookAgain = 12;
constexpr double SecondsToProof = 1;  // any success within this time proves that the server knows the session
constexpr int MostRefused = 3;        // failed loads in a row after which the session is in doubt
constexpr auto NotDone = "Your last action has not gone through yet.";

}  // namespace

Payments::Order& Payments::Move(VanePackage& package, Stage stage) {
    const auto found =
        std::ranges::find(_orders, &package, [](const Order& one) { return one.Package.get(); });
    if (found == _orders.end())
        _orders.push_back({.Package = package.shared_from_this()});
    else
        std::rotate(found, found + 1, _orders.end());
    _orders.back().At = stage;
    return _orders.back();
}

template <class Condition>
Payments::Orders Payments::Take(const Condition& isMeant) {
    const auto meant = std::ranges::stable_partition(_orders, std::not_fn(isMeant));
    Orders taken(std::move_iterator(meant.begin()), std::move_iterator(meant.end()));
    _orders.erase(meant.begin(), meant.end());
    return taken;
}

bool Payments::Send(const PackagePointer& package, const std::function<void()>& foresee) {
    if (!package->TakeSyncLock()) return false;
    std::erase_if(_gathering, [&](const auto& one) { return one.expired() || one.lock() == package; });
    if (foresee) foresee();
    Move(*package, Stage::Waiting);
    Next();
    return true;
}

// Loads the data after `seconds`, again 12 seconds later, and once more when the order can't arrive any more:
// a slow server may carry it out late.
void Payments::LoadAnew(VanePackage& lost, double seconds) {
    const double now = engine::Clock::UnscaledTime();
    const double last =
        std::max(lost.TimeSent + OrderRules::SecondsUnderWay - now, seconds + SecondsToLookAgain);
    lost.TakeSyncLock();
    Move(lost, Stage::Unseen).Due = now + seconds;
    _lateUntil = std::max(_lateUntil, now + last + SecondsToLookAgain);
    if (lost.BringsPack) _packs.Expect(_lateUntil);
    if (seconds > 0)
        engine::StartRoutineFor(_hub.Host(), ReloadLater(_hub, seconds));
    else
        ReloadInfo();
    engine::StartRoutineFor(_hub.Host(), ReloadLater(_hub, seconds + SecondsToLookAgain));
    engine::StartRoutineFor(_hub.Host(), ReloadLater(_hub, last));
}

void Payments::LoadMissing(VanePackage& done) {
    if (done.Rules().Kind == OrderKind::Farewell) {
        ReloadInfo();
        return done.Succeed();  // at once, since this answer also has the battle's next actions
    }
    done.TakeSyncLock();
    // If `done` is the request that was sent last, its `Over` sends the next payment and must not be delayed.
    const bool isInRow = std::ranges::any_of(
        _orders, [&](const Order& one) { return one.Package.get() == &done && one.At == Stage::Sent; });
    Move(done, Stage::Unseen).Over = isInRow ? nullptr : std::exchange(done.Over, nullptr);
    ReloadInfo();
}

bool Payments::Awaits(std::string_view shown) const { return Awaits(_orders, shown); }
bool Payments::Awaits(const Orders& orders, std::string_view shown) {
    return std::ranges::any_of(orders, [shown](const Order& one) {
        const std::vector<std::string>& all = one.Package->Shows;
        return one.At == Stage::Loading && one.IsDone() && std::ranges::find(all, shown) != all.end() &&
               !one.Package->Tells(shown);
    });
}

// The player's data may lack the store and the workshop, which then come with requests of their own.
engine::Routine Payments::Finish(engine::Ref<GameManager> hub, Orders done) {
    const bool isGoods = Awaits(done, Goods), isJob = Awaits(done, Job);
    co_await engine::Until([hub, isGoods, isJob] {
        return !hub || !((isGoods && hub->ServerStore && hub->ServerStore->Loading) ||
                         (isJob && hub->ServerCrafting && hub->ServerCrafting->Loading));
    });
    for (const Order& one : done) {
        const SecondsCountFrom said(one.Package->SaidAt);
        one.Package->ClearSyncLock();
        one.Package->Succeed();
        if (one.Over) engine::Guard("the end of an order", one.Over);
    }
    CurrencyBar::Instance().RefreshCurrencies();
}

// ---- reading a reply --------------------------------------------------------------------------------------

void Payments::Read(const VanePackage& reply, const std::function<void()>& read) {
    const bool isInfo = &reply == _info, mayTellPack = MayTellPack(reply);
    const LatePacks::Copies owned = mayTellPack ? LatePacks::Owned() : LatePacks::Copies();
    const std::vector<Purse> givenBack = isInfo ? SettleLost() : std::vector<Purse>();
    const Purse seen = Seen();
    read();
    if (RepeatAhead(seen, givenBack)) NetBoxes::Instance().ShowConnectionError(NotDone);
    if (mayTellPack) _packs.Count(owned);
    if (isInfo) return _packs.Show();
    // Other replies show that the money has changed, but not what the player has got for it.
    if (engine::Clock::UnscaledTime() <= _lateUntil && !(Seen() == seen)) ReloadInfo();
}

std::vector<Purse> Payments::SettleLost() {
    std::vector<Purse> givenBack;
    const double soon = engine::Clock::UnscaledTime() + SecondsToLookAgain;
    const VaneConnectorHTTP* const server = VaneNetwork::Http();
    for (const Order& one : Take([](const Order& one) { return one.At == Stage::Loading && one.IsLost(); })) {
        VanePackage& order = *one.Package;
        // Counts from now, since `_lateUntil` may have passed while the connection was lost.
        _lateUntil = std::max(_lateUntil, soon);
        if (order.BringsPack) _packs.Expect(soon);
        order.ClearSyncLock();
        const Purse before = Seen();
        if (order.CallbackError) engine::Guard("a lost order", [&] { order.CallbackError(order); });
        givenBack.push_back(Seen() - before);
        // An order without money doesn't change the purse, so the server is asked whether it was carried out.
        if (server && givenBack.back() == Purse())
            server->AskIfNeverDone(order, [] { NetBoxes::Instance().ShowConnectionError(NotDone); });
    }
    return givenBack;
}

bool Payments::RepeatAhead(const Purse& seen, const std::vector<Purse>& givenBack) {
    for (const auto& one : _gathering)
        if (const PackagePointer package = one.lock()) package->RepeatAhead();
    for (const Order& one : _orders)
        if (one.At == Stage::Waiting) one.Package->RepeatAhead();
    std::vector<PackagePointer> open;
    std::vector<Purse> paid;
    for (const Stage stage : {Stage::Sent, Stage::Unseen, Stage::Loading})
        for (const Order& one : _orders) {
            if (one.At != stage || !one.IsOpen()) continue;
            const VanePackage& order = *open.emplace_back(one.Package);
            paid.push_back(
                {order.RollbackGold.Undone(), order.RollbackGems.Undone(), order.RollbackWar.Undone()});
        }
    const Explained why = Explain(seen, Seen(), givenBack, paid);
    for (size_t i = 0; i < open.size(); ++i)
        if (why.LacksOrder(i)) open[i]->RepeatAhead();
    return why.IsUndone;
}

bool Payments::IsPackOpen() const {
    return std::ranges::any_of(_orders, [](const Order& one) {
        return one.IsOpen() ? one.Package->BringsPack : one.IsDone() && one.Package->LacksPack();
    });
}

// Whether the reply may bring a pack's cards. A refresh may bring those of a lost order.
bool Payments::MayTellPack(const VanePackage& reply) const {
    const bool isNews = &reply == _info || reply.QueryValues().Get("a") == "infoRefresh";
    return (isNews && AwaitsPack()) || reply.LacksPack();
}

Purse Payments::Seen() const {
    const ServerCampaign* campaign = _hub.ServerCampaign.Get();
    return campaign ? Purse{campaign->Gold, campaign->Gold2, campaign->GoldWar} : Purse();
}

// ---- one request after the other --------------------------------------------------------------------------

void Payments::ReloadInfo() {
    _reload = true;
    Next();
}

void Payments::ProveSession(std::function<void()> proven) {
    if (!VaneNetwork::Instance) return;
    VaneNetwork::Instance->AskForProof();
    engine::StartRoutineFor(_hub.Host(), Prove(_hub, std::move(proven)));
}
engine::Routine Payments::Prove(engine::Ref<GameManager> hub, std::function<void()> proven) {
    co_await engine::RealSeconds(SecondsToProof);
    if (!hub || !VaneNetwork::Instance) co_return;
    if (VaneNetwork::Instance->IsProven())
        proven();
    else
        hub->Payments.ReloadInfo();
}

void Payments::Next() {
    if (_underWay || !VaneNetwork::Instance) return;
    const auto next = std::ranges::find(_orders, Stage::Waiting, &Order::At);
    if (next != _orders.end()) {
        const PackagePointer payment = Move(*next->Package, Stage::Sent).Package;
        Leave(payment, &Payments::PaymentEnded);
    } else if (std::exchange(_reload, false)) {
        AskForInfo();
    }
}

void Payments::AskForInfo() {
    const PackagePointer info = _hub.MakeFullInfo();
    info->CallbackError = VanePackage::CallbackNoAction;
    _info = info.get();
    const double now = engine::Clock::UnscaledTime();
    for (const Order& one : Orders(_orders))  // a copy, since `Move` changes the list
        if (one.At == Stage::Unseen && one.Due <= now) Move(*one.Package, Stage::Loading);
    Leave(info, &Payments::ReloadEnded);
}

void Payments::Leave(const PackagePointer& package, void (Payments::*ended)(const VanePackage&)) {
    _underWay = true;
    package->Over = [hub = engine::Ref(_hub), ended, raw = package.get(), own = std::move(package->Over)] {
        if (own) engine::Guard("the end of an order", own);
        if (!hub) return;
        Payments& self = hub->Payments;
        self._underWay = false;
        // A lost order, or one whose answer lacks news, is `Unseen` by now and stays in the list.
        const Orders over =
            self.Take([raw](const Order& one) { return one.At == Stage::Sent && one.Package.get() == raw; });
        (self.*ended)(*raw);
        self.Next();
    };
    VaneNetwork::Instance->SessionSend(package);
}

// Lost orders don't count, since they load the data themselves, nor do orders that were never carried out.
bool Payments::IsRefused(const VanePackage& payment) {
    return payment.Error && payment.Rules().Kind == OrderKind::Payment && !payment.IsOutcomeUnknown() &&
           !payment.WasNeverDone();
}

void Payments::PaymentEnded(const VanePackage& order) {
    // Forgets the counted cards if no pack is awaited, or if this order's own answer has shown its pack.
    if (!AwaitsPack() || (order.BringsPack && !IsPackOpen())) _packs.Forget();
    if (IsRefused(order) || (order.Error && order.IsOutdated())) {
        _reload = true;
        // The player's data are loaded next, and prove the session.
        if (VaneNetwork::Instance) VaneNetwork::Instance->AskForProof();
    }
    CurrencyBar::Instance().RefreshCurrencies();
}

void Payments::ReloadEnded(const VanePackage& info) {
    if (!info.Error) SettleLost();  // settled now, since the reply's sections may be read later
    _info = nullptr;
    if (!info.Error) {
        _failedReloads = 0;
        if (Orders done = Take([](const Order& one) { return one.At == Stage::Loading; }); !done.empty())
            engine::StartRoutineFor(_hub.Host(), Finish(_hub, std::move(done)));
        return CurrencyBar::Instance().RefreshCurrencies();
    }
    const double pause = _failedReloads == 0 ? 0.5 : _failedReloads == 1 ? 2 : 5;
    ++_failedReloads;
    // Some servers forget a session without saying so: the player would wait for his data for ever.
    if (!_hub.InfoLoaded && _failedReloads >= MostRefused && !info.Cancelled && !info.IsOutcomeUnknown())
        return PlayerSession::Instance().DoubtSession(info.DisplayToUserError ? info.ErrorText : "");
    engine::StartRoutineFor(_hub.Host(), ReloadLater(_hub, pause));
}

engine::Routine Payments::ReloadLater(engine::Ref<GameManager> hub, double seconds) {
    co_await engine::RealSeconds(seconds);
    if (hub) hub->Payments.ReloadInfo();
}
