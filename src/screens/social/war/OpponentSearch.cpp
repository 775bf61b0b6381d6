#include "screens/social/war/OpponentSearch.h"

#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/scene/UtilScene.h"
#include "foundation/text/Util.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/lists/AwaitedList.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/Offers.h"
#include "screens/social/war/Opponent.h"
#include "screens/social/war/WarRequest.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <algorithm>
#include <array>

using Quillvane::GameManager;

namespace {

constexpr double AfterReply = 1, BeforeReveal = 0.5;  // seconds
constexpr float LongestDelay = 2.5F;                  // seconds; each reveal waits a random time up to this
constexpr std::array<float, 3> Tilts{-3, 2, -1};      // of the battlefields' pictures, in degrees

}  // namespace

// ---- when to look for opponents ---------------------------------------------------------------------------

bool OpponentSearch::AreScoutsOut() const { return !_loadingOpponents.expired() || _revealing.IsRunning(); }

bool OpponentSearch::MayFind() const { return !AreScoutsOut() && !_opponentTimer.IsRunning(); }

void OpponentSearch::Show() {
    if (MayFind()) FindOpponents(false);
    if (!AreScoutsOut()) ShowOpponents(true);
}

void OpponentSearch::Tick(bool isListShown) {
    RefreshOthers();
    if (!isListShown || !MayFind() || !_foundNobody.IsOver()) return;
    FindOpponents(false);
    ShowOpponents(false);
}

void OpponentSearch::Redraw() {
    const int32_t cost = std::max(GameManager::Rules()->RedrawOpponentsGems, 1);
    if (GameManager::Campaign()->Gold2 < cost) {
        engine::LogInfo("Not enough gems!");
        Offers::Instance().ShowMissingMoney(MoneyType::Gem, cost);
        return;
    }
    if (AreScoutsOut()) return;
    FindOpponents(true);
    ShowOpponents(false);
}

// ---- asking the server ------------------------------------------------------------------------------------

void OpponentSearch::FindOpponents(bool paid) {
    const auto package = WarRequest("find", paid ? OrderKind::Payment : OrderKind::Question);
    const auto request = std::make_shared<const bool>();
    package->CallbackSuccess = [this, screen = engine::Ref(_screen), request](VanePackage& reply) {
        if (screen) OpponentsReceived(reply);
    };
    package->CallbackError = [this, screen = engine::Ref(_screen), request, paid](VanePackage& failed) {
        if (screen) OpponentsReceivedError(failed);
        if (paid) VaneConnector::ShowError(failed);  // a free search is repeated without a tap
    };
    _loadingOpponents = request;
    EnableRedraw(false);
    _screen.RedrawGemLabel->SetText(Util::ToGUI(GameManager::Rules()->RedrawOpponentsGems));
    _opponentStartTime = engine::Clock::UnscaledTime() + engine::Random::Float(0, LongestDelay);
    if (paid) {
        package->AddValue("pay", "1");
        GameManager::Instance->Payments.Send(package);
    } else {
        Util::DestroyChildren(_screen.OpponentList.Get());
        _screen.AwaitedOpponents->Await();  // Tick repeats the search
        VaneNetwork::Instance->SessionSend(package);
    }
}

void OpponentSearch::OpponentsReceived(VanePackage& reply) {
    _loadingOpponents.reset();
    if (reply.Error) return;
    _revealing.Stop();
    _revealing = _host.StartRoutine(RevealOpponents(reply.shared_from_this()));
}

void OpponentSearch::OpponentsReceivedError(const VanePackage& failed) {
    _loadingOpponents.reset();
    _foundNobody.Reset();  // Tick repeats a failed search at once
    if (failed.IsOutcomeUnknown())
        _opponentTimer.StopTimer();  // the list may be outdated: allows a new search at once
    else if (_opponentTimer.IsRunning())
        ShowOpponents(true);
}

engine::Routine OpponentSearch::RevealOpponents(std::shared_ptr<VanePackage> reply) {
    co_await engine::RealSeconds(AfterReply);
    Util::DestroyChildren(_screen.OpponentList.Get());
    const engine::Json found = reply->ResponseJSON["oppo"];
    if (!found) {
        _opponentTimer.StopTimer();
        _screen.ForgetOpponent();
        co_return;
    }
    _screen.AwaitedOpponents->Came();
    _foundNobody.Reset();
    ListOpponents(found["us"]);
    _opponentTimer.StartTimer(static_cast<float>(GameManager::Rules()->WarOpponentLockTime),
                              found["ttl"].Float());
    if (InfoBarCampaign::Instance) InfoBarCampaign::Instance->UpdateCounters();
    co_await engine::Until(
        [this] { return _opponentStartTime <= engine::Clock::UnscaledTime() - BeforeReveal; });
    ShowOpponents(true);
    _screen.ForgetOpponent();
}

void OpponentSearch::ListOpponents(const engine::Json& found) {
    std::vector<engine::Json> entries;
    for (const engine::Json& entry : found.Elements()) entries.push_back(entry);
    std::ranges::stable_sort(entries, {}, [](const engine::Json& entry) { return entry["r"].Int(); });
    for (size_t i = 0; i < entries.size(); ++i) {
        Opponent& row = GUIElement::InstantiateElement(*_screen.OpponentTemplate, _screen.OpponentList.Get());
        if (row.LevelImage)
            row.LevelImage->Host().Transform().SetLocalAngles({0, 0, Tilts[i % Tilts.size()]});
        row.Init(entries[i], [this](int32_t userID) { _screen.ClickOpponent(userID); });
    }
}

void OpponentSearch::ShowOpponents(bool show) {
    _screen.OpponentAnimator->SetBool("ShowOpponents", show);
    EnableRedraw(show);
    RefreshOthers();
}

void OpponentSearch::EnableRedraw(bool enabled) const {
    if (auto* button = _screen.RedrawGemLabel->Host().GetAbove<engine::Button>())
        button->SetInteractable(enabled);
}

void OpponentSearch::RefreshOthers() const {
    const bool waits = !AreScoutsOut() && _opponentTimer.IsRunning();
    _screen.LabelOthers->SetText(
        waits ? "New opponents\nin " +
                    Util::SecondsToString(_opponentTimer.Remaining(), 10, ":", Util::TimeStringUnit::None)
              : "");
}
