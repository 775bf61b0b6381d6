#include "state/hub/Payments.h"

#include "net/boxes/NetBoxes.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/crafting/ServerCrafting.h"
#include "state/hub/GameManager.h"
#include "state/store/ServerStore.h"
#include "state/upward/CurrencyBar.h"
#include "state/upward/GameView.h"

#include <algorithm>

using Quillvane::GameManager;

namespace {

constexpr double SecondsToLookAgain = 12;
constexpr double SecondsToProof = 1;  // any success within this time proves that the server knows the session
constexpr int MostRefused = 3;        // failed loads in a row after which the session is in doubt
// Up to this many payments of unknown outcome, all combinations are compared with the server's money.
constexpr size_t MostInDoubt = 8;
constexpr auto NotDone = "Your last action has not gone through yet.";

// Subtracts the amounts in `paid` whose bits are set in `set` from the money in `purse`.
Payments::Purse Without(Payments::Purse purse, const std::vector<Payments::Purse>& paid, size_t set) {
    for (size_t i = 0; i < paid.size(); ++i)
        if (set >> i & 1) purse = purse - paid[i];
    return purse;
}

}  // namespace

bool Payments::Send(const PackagePointer& package, const std::function<void()>& foresee) {
    if (!package->TakeSyncLock()) return false;
    std::erase_if(_gathering, [&](const auto& one) { return one.expired() || one.lock() == package; });
    if (foresee) foresee();
    _waiting.push_back(package);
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
    _lost.push_back({lost.shared_from_this(), now + seconds});
    _lateUntil = std::max(_lateUntil, now + last + SecondsToLookAgain);
    if (lost.BringsPack) _packUntil = _lateUntil;
    if (seconds > 0)
        engine::StartRoutineFor(_hub.Host(), ReloadLater(_hub, seconds));
    else
        ReloadInfo();
    engine::StartRoutineFor(_hub.Host(), ReloadLater(_hub, seconds + SecondsToLookAgain));
    engine::StartRoutineFor(_hub.Host(), ReloadLater(_hub, last));
}

void Payments::LoadNews(VanePackage& done) {
    // If `done` is the request that was sent last, its `Over` sends the next payment and must not be delayed.
    const bool isInRow = _sent.lock().get() == &done;
    if (done.Rules().Kind == OrderKind::Farewell) {
        ReloadInfo();
        return done.Succeed();  // at once, since this answer also has the battle's next actions
    }
    done.TakeSyncLock();
    _unseen.push_back({done.shared_from_this(), isInRow ? nullptr : std::exchange(done.Over, nullptr)});
    ReloadInfo();
}

bool Payments::Awaits(std::string_view shown) const { return Awaits(_loading, shown); }
bool Payments::Awaits(const std::vector<Done>& orders, std::string_view shown) {
    return std::ranges::any_of(orders, [shown](const Done& one) {
        const std::vector<std::string>& all = one.Order->Shows;
        return std::ranges::find(all, shown) != all.end() && !one.Order->Tells(shown);
    });
}

// The player's data may lack the store and the workshop, which then come with requests of their own.
engine::Routine Payments::Finish(engine::Ref<GameManager> hub, std::vector<Done> done) {
    const bool isGoods = Awaits(done, Goods), isJob = Awaits(done, Job);
    co_await engine::Until([hub, isGoods, isJob] {
        return !hub || !((isGoods && hub->ServerStore && hub->ServerStore->Loading) ||
                         (isJob && hub->ServerCrafting && hub->ServerCrafting->Loading));
    });
    for (const Done& one : done) {
        const SecondsCountFrom said(one.Order->SaidAt);
        one.Order->ClearSyncLock();
        one.Order->Succeed();
        if (one.Over) engine::Guard("the end of an order", one.Over);
    }
    CurrencyBar::Instance().RefreshCurrencies();
}

void Payments::SettleLost(const VanePackage& reply) {
    _givenBack.clear();
    _cardsSeen.clear();
    const ServerCampaign* campaign = _hub.ServerCampaign.Get();
    if (campaign && MayTellPack(reply))
        for (const auto& [id, card] : campaign->Cards) _cardsSeen[id] = card->Number;
    if (&reply != _info) return;
    const double soon = engine::Clock::UnscaledTime() + SecondsToLookAgain;
    const VaneConnectorHTTP* const server = VaneNetwork::Http();
    for (const PackagePointer& order : std::exchange(_settling, {})) {
        // Counts from now, since `_lateUntil` may have passed while the connection was lost.
        _lateUntil = std::max(_lateUntil, soon);
        if (order->BringsPack) _packUntil = std::max(_packUntil, soon);
        order->ClearSyncLock();
        const Purse before = Seen();
        if (order->CallbackError) engine::Guard("a lost order", [&] { order->CallbackError(*order); });
        _givenBack.push_back(Seen() - before);
        // An order without money doesn't change the purse, so the server is asked whether it was carried out.
        if (server && _givenBack.back() == Purse())
            server->AskIfNeverDone(*order, [] { NetBoxes::Instance().ShowConnectionError(NotDone); });
    }
}

void Payments::FindLate(const VanePackage& reply, const Purse& seen) {
    const double now = engine::Clock::UnscaledTime();
    if (std::exchange(_isUndone, false)) NetBoxes::Instance().ShowConnectionError(NotDone);
    if (MayTellPack(reply)) CountFound();
    if (&reply == _info) ShowFound();
    // Other replies show that the money has changed, but not what the player has got for it.
    if (&reply != _info && now <= _lateUntil && !(Seen() == seen)) ReloadInfo();
}

std::vector<PackagePointer> Payments::Open() const {
    std::vector<PackagePointer> open;
    if (const PackagePointer sent = _sent.lock(); sent && sent->Active) open.push_back(sent);
    for (const Lost& lost : _lost) open.push_back(lost.Order);
    open.insert(open.end(), _settling.begin(), _settling.end());
    return open;
}

bool Payments::IsPackOpen() const {
    const auto isUnseen = [](const Done& one) { return one.Order->LacksPack(); };
    return std::ranges::any_of(Open(), [](const auto& order) { return order->BringsPack; }) ||
           std::ranges::any_of(_unseen, isUnseen) || std::ranges::any_of(_loading, isUnseen);
}
bool Payments::AwaitsPack() const { return engine::Clock::UnscaledTime() <= _packUntil || IsPackOpen(); }

// Whether the reply may bring a pack's cards. A refresh may bring those of a lost order.
bool Payments::MayTellPack(const VanePackage& reply) const {
    const bool isNews = &reply == _info || reply.QueryValues().Get("a") == "infoRefresh";
    return (isNews && AwaitsPack()) || reply.LacksPack();
}

// Counts the cards that came with this reply and that the player has not seen arrive.
void Payments::CountFound() {
    const ServerCampaign* campaign = _hub.ServerCampaign.Get();
    if (!campaign) return;
    for (const auto& [id, card] : campaign->Cards) {
        const auto seen = _cardsSeen.find(id);
        const int32_t more = std::min(card->Number - (seen == _cardsSeen.end() ? 0 : seen->second),
                                      card->ServerNumber - card->ServerOldNumber);
        if (more > 0) _found[id] += more;
    }
}

// Shows the cards that were counted, the rarest last.
void Payments::ShowFound() {
    const auto counted = std::exchange(_found, {});
    const ServerCampaign* campaign = _hub.ServerCampaign.Get();
    if (!campaign) return;
    RecordList<ServerCard> found;
    for (const auto& [id, more] : counted) {
        const auto card = campaign->Cards.Get(id);
        if (!card) continue;
        found.push_back(std::make_shared<ServerCard>(*card, false));
        found.back()->Number = more;
    }
    std::ranges::stable_sort(found, {}, [](const auto& card) { return card->Rarity; });
    if (!found.empty()) GameView::Instance().TurnOver(found);
}

Payments::Purse Payments::Seen() const {
    const ServerCampaign* campaign = _hub.ServerCampaign.Get();
    return campaign ? Purse{campaign->Gold, campaign->Gold2, campaign->GoldWar} : Purse();
}

// Finds out which of the open payments, and of those just given back, the server has carried out: looks for a
// set that explains the player's money.
Payments::Told Payments::Explain(const Purse& seen, const std::vector<Purse>& open) const {
    const size_t settled = _givenBack.size(), all = settled + open.size();
    if (all > MostInDoubt) return {};
    for (size_t set = 0; set < size_t(1) << all; ++set) {
        const size_t done = set & ((size_t(1) << settled) - 1), lacking = set >> settled;
        if (!(Without(Seen(), open, lacking) == Without(seen, _givenBack, done))) continue;
        bool isUndone = false;
        for (size_t i = 0; i < settled; ++i) isUndone |= (done >> i & 1) == 0 && !(_givenBack[i] == Purse());
        return {lacking, isUndone};
    }
    return {};
}

void Payments::RepeatAhead(const Purse& seen) {
    for (const auto& one : _gathering)
        if (const PackagePointer package = one.lock()) package->RepeatAhead();
    for (const PackagePointer& package : _waiting) package->RepeatAhead();
    const std::vector<PackagePointer> open = Open();  // without the order that this reply answers
    std::vector<Purse> paid;
    for (const PackagePointer& order : open)
        paid.push_back(
            {order->RollbackGold.Undone(), order->RollbackGems.Undone(), order->RollbackWar.Undone()});
    const Told told = Explain(seen, paid);
    _isUndone = told.IsUndone;
    for (size_t i = 0; i < open.size(); ++i)
        if (told.Lacks == SIZE_MAX || (told.Lacks >> i & 1)) open[i]->RepeatAhead();
}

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
    if (!_waiting.empty()) {
        const PackagePointer payment = _waiting.front();
        _waiting.pop_front();
        Leave(payment, &Payments::PaymentEnded);
    } else if (std::exchange(_reload, false)) {
        AskForInfo();
    }
}

void Payments::AskForInfo() {
    const PackagePointer info = _hub.MakeFullInfo();
    info->CallbackError = VanePackage::CallbackNoAction;
    _info = info.get();
    std::erase_if(_lost, [&, now = engine::Clock::UnscaledTime()](const Lost& lost) {
        if (lost.Due <= now) _settling.push_back(lost.Order);
        return lost.Due <= now;
    });
    std::ranges::move(std::exchange(_unseen, {}), std::back_inserter(_loading));
    Leave(info, &Payments::ReloadEnded);
}

void Payments::Leave(const PackagePointer& package, void (Payments::*ended)(const VanePackage&)) {
    _underWay = true;
    _sent = package;
    package->Over = [hub = engine::Ref(_hub), ended, raw = package.get(), own = std::move(package->Over)] {
        if (own) engine::Guard("the end of an order", own);
        if (!hub) return;
        hub->Payments._underWay = false;
        hub->Payments._sent.reset();
        (hub->Payments.*ended)(*raw);
        hub->Payments.Next();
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
    if (!AwaitsPack() || (order.BringsPack && !IsPackOpen())) _found.clear();
    if (IsRefused(order) || (order.Error && order.IsOutdated())) {
        _reload = true;
        // The player's data are loaded next, and prove the session.
        if (VaneNetwork::Instance) VaneNetwork::Instance->AskForProof();
    }
    CurrencyBar::Instance().RefreshCurrencies();
}

void Payments::ReloadEnded(const VanePackage& info) {
    if (!info.Error) SettleLost(info);  // settled now, since the reply's sections may be read later
    _info = nullptr;
    if (!info.Error) {
        _failedReloads = 0;
        if (!_loading.empty())
            engine::StartRoutineFor(_hub.Host(), Finish(_hub, std::exchange(_loading, {})));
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
