#include "battle/scene/BattleLink.h"

#include "battle/board/BattleExits.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/ClientAction.h"
#include "battle/scene/ActionQueue.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "net/boxes/NetBoxes.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"
#include "state/battles/ServerGame.h"

#include <fmt/format.h>

#include <utility>

// Sends the player's orders and choices, and plays the server's answers.

namespace {

constexpr float SecondsToLoading = 0.5F;
constexpr const char* Refused = "Combat Action Failed";
constexpr int RefusalsToDoubt = 2;  // the number of refusals in a row after which the board is loaded again
// The server's code for refusing an order given on a board that differs from its own.
constexpr const char* OutOfStep = "GAMESYNC";

PackagePointer MakeRequest(const ClientAction& first, OrderKind kind) {
    std::vector<engine::OrderedMap<std::string, std::string>> actions;
    for (const ClientAction* action = &first; action; action = action->NextAction.Get())
        actions.push_back(action->Parameters);
    PackagePointer package = VanePackage::Make("play", kind);
    package->AddValue("a", "actions");
    package->AddActions(actions, -1);
    return package;
}

engine::Routine Later(double seconds, std::function<void()> then) {
    co_await engine::RealSeconds(seconds);
    then();
}

}  // namespace

void BattleLink::Forget() {
    if (_sending) EndSending();
    _refusals = 0;
    _expires = _needsResync = false;
}

void BattleLink::Send(const PackagePointer& package, const ClientAction& action) {
    _sending = true;
    const BoardState board = _board.DescribeState();
    _orderedOn = fmt::format("{} {} {} {}", _board.GameID(), board.Readable, board.Spent,
                             action.Parameters.Get("blockid"));  // the question that the player answers
    if (!action.HandlesLoadingCircle()) _untilLoading = SecondsToLoading;
    VaneNetwork::Instance->SessionSend(package);
}

void BattleLink::EndSending() {
    _sending = false;
    _untilLoading = -1;
    BattlePanel::Instance().ShowLoadingFader(false);
}

void BattleLink::ShowLoading() {
    if (!_sending) return;
    _untilLoading = -1;
    BattlePanel::Instance().ShowLoadingFader(true);
}

void BattleLink::Count() {
    if (_untilLoading <= 0) return;
    _untilLoading -= engine::Clock::UnscaledDelta();
    if (_untilLoading <= 0) ShowLoading();
}

// ---- loading the battle again -----------------------------------------------------------------------------

// The server may have carried out a lost order or not: loads its board again. Until then the player can give
// no other order.
void BattleLink::LoadAnew(VanePackage& lost, double seconds) {
    if (seconds > 0) {
        engine::StartRoutine(
            Later(seconds, InThisBattle([this, order = lost.shared_from_this()] { LoadAnew(*order, 0); })));
        return;
    }
    if (lost.CallbackError) lost.CallbackError(lost);
    if (lost.QueryValues().Get("gameid") == std::to_string(_board.GameID())) LoadAnew();
}

void BattleLink::LoadAnew() {
    EndSending();
    _refusals = 0;
    const auto game = _board.Game();
    if (game && game->Status != GameStatus::Active)
        return;  // the battle is over: the player goes on from its summary
    BattleExits::Instance().ReloadBattle(_board.GameID());
}

// Loads the battle again if the refusal means that the board may differ from the server's. Returns false if
// not, or if the last load was for the same refusal on the same board: another load would not help.
bool BattleLink::LoadedAnewFor(const VanePackage& refused, bool isInDoubt) {
    if (refused.ErrorCode != OutOfStep && !isInDoubt) return false;
    const std::string reason = _orderedOn + refused.ErrorText;
    if (std::exchange(_loadedAnewFor, reason) == reason) return false;
    if (isInDoubt) VaneConnector::ShowRefusal(refused, Refused);
    LoadAnew();
    return true;
}

// ---- orders -----------------------------------------------------------------------------------------------

void BattleLink::SendClientActions(ClientAction& action) {
    const PackagePointer package = MakeRequest(action, OrderKind::Move);
    if (_sending || _queue.PerformingActions()) {
        const ClientAction* current = _queue.Current();
        engine::LogInfo(
            fmt::format("PERFORMING ACTIONS - CANNOT SEND NEW ACTION TO SERVER:\n{}\nSending: {} Performing: "
                        "{}\nCurrent Action: {}",
                        package->MakeBaseQuery(), _sending, _queue.PerformingActions(),
                        current ? current->Host().Name() : ""));
        engine::Destroy(action.Host());
        return;
    }
    _board.NoteOrder();
    package->CallbackSuccess =
        InThisBattle([this](const VanePackage& reply) { ReceiveClientActionsResponse(reply); });
    package->CallbackError =
        InThisBattle([this](const VanePackage& reply) { ReceiveClientActionsResponseError(reply); });
    Send(package, action);
    if (action.CanStartBeforeResponse())
        _queue.PerformOwn(action);
    else
        engine::Destroy(action.Host());
}

void BattleLink::PerformAnswer(const engine::Json& answer, ClientAction* own) {
    const ActionQueue::Actions actions = _queue.ReadActions(answer, own);
    if (own && !own->ValidFromServer) {  // the server has not carried out the order
        if (!own->CancelAction) engine::LogWarning("The server's answer says nothing of the player's action");
        own->RejectFromServer();
        own->CancelAction = true;
    }
    _queue.PerformActions(
        actions, [this] { _board.ClientActionsPerformed(); }, false);
}

void BattleLink::ReceiveClientActionsResponse(const VanePackage& reply) {
    EndSending();
    _loadedAnewFor.clear();
    _refusals = 0;
    PerformAnswer(reply.ResponseJSON, _queue.Unconfirmed());
}

void BattleLink::ReceiveClientActionsResponseError(const VanePackage& refused) {
    EndSending();
    ClientAction* order = _queue.Unconfirmed();
    const bool wasExpected = order && order->MayBeRefused();
    if (refused.IsLostOrder() || LoadedAnewFor(refused, !wasExpected && ++_refusals >= RefusalsToDoubt))
        return;
    if (!order) {
        engine::LogInfo("PLAYER ACTION FAILED - HANDLE ERROR!");
        return;
    }
    engine::LogInfo("PLAYER ACTION FAILED - ROLLBACK!");
    if (order->RejectFromServer()) RollBack(refused);
}

void BattleLink::RollBack(const VanePackage& refused) {
    _queue.DropAll();
    BattlePanel::Instance().RefreshEndTurnButton(true);
    _board.ClientActionsPerformed();
    _board.NoteUndone();
    VaneConnector::ShowRefusal(refused, Refused);
}

// ---- choices within an action -----------------------------------------------------------------------------

void BattleLink::QueueClientActions(ClientAction& choice, std::function<void(VanePackage&)> failed,
                                    OrderKind kind) {
    engine::Destroy(choice.Host());
    if (!_queue.PerformingActions()) {
        engine::LogError("NOT PERFORMING ACTIONS - CANNOT QUEUE NEW ACTION TO SERVER");
        return;
    }
    const PackagePointer package = MakeRequest(choice, kind);
    package->CallbackSuccess =
        InThisBattle([this, asker = engine::Ref(_queue.Current())](const VanePackage& reply) {
            QueueClientActionsResponse(reply, asker.Get());
        });
    package->CallbackError = InThisBattle([this, failed = std::move(failed)](VanePackage& reply) {
        EndSending();
        if (reply.IsLostOrder() || LoadedAnewFor(reply)) return;  // the battle loads, and asks again
        if (failed)
            failed(reply);
        else
            TellFailedChoice(reply);
    });
    Send(package, choice);
}

void BattleLink::TellFailedChoice(const VanePackage& reply) {
    if (reply.DisplayToUserError) return VaneConnector::ShowError(reply);
    NetBoxes::Message message;
    message.Title = "Game Error";
    message.Text =
        "<i>" + NetBoxes::InRed("ER-" + reply.ErrorCode + ": " + reply.ErrorText) +
        "</i>\nThere was regrettably an error performing the action. Try exiting and enter the game "
        "again.";
    NetBoxes::Instance().ShowMessage(message);
}

void BattleLink::QueueClientActionsResponse(const VanePackage& reply, ClientAction* asker) {
    EndSending();
    _loadedAnewFor.clear();
    // A time limit may have ended the question, and with it the batch.
    if (!_queue.PerformingActions()) return PerformAnswer(reply.ResponseJSON);
    _queue.AddActions(_queue.ReadActions(reply.ResponseJSON));
    if (asker && _queue.Current() == asker) asker->OnContinue(true);
}
