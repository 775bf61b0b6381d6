#include "battle/board/BattleExits.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/ClientAction.h"
#include "battle/board/PlayerOrders.h"
#include "battle/figures/units/GameUnit.h"
#include "battle/scene/LevelManager.h"
#include "engine/core/Clock.h"
#include "net/boxes/NetBoxes.h"
#include "net/connector/VaneConnector.h"
#include "net/package/VanePackage.h"
#include "net/session/VaneNetwork.h"
#include "state/battles/ServerGameUser.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"

#include <utility>

// What the player orders and chooses, and what the server says to it.

namespace {

constexpr float SecondsToLoading = 0.5F;
constexpr const char* Refused = "Combat Action Failed";
constexpr int RefusalsToDoubt = 2;             // in a row, of what the board had allowed
constexpr const char* OutOfStep = "GAMESYNC";  // refuses what was ordered on a board that is no longer true

PackagePointer MakeRequest(const ClientAction& first, OrderKind kind) {
    std::vector<engine::OrderedMap<std::string, std::string>> actions;
    for (const ClientAction* action = &first; action; action = action->NextAction.Get())
        actions.push_back(action->Parameters);
    PackagePointer package = VanePackage::Make("play", kind);
    package->AddValue("a", "actions");
    package->AddActions(actions, -1);
    return package;
}

}  // namespace

void LevelManager::Send(const PackagePointer& package, const ClientAction& action) {
    _sendingActions = true;
    if (!action.HandlesLoadingCircle()) _actionsSentTimer = SecondsToLoading;
    VaneNetwork::Instance->SessionSend(package);
}

void LevelManager::EndSending() {
    _sendingActions = false;
    _actionsSentTimer = -1;
    BattlePanel::Instance().ShowLoadingFader(false);
}

// Nobody knows whether a lost order was carried out: the server's board tells. Until then he gives no other.
void LevelManager::LoadAnew(VanePackage& lost, double seconds) {
    if (seconds > 0) {
        StartRoutine(LoadAnewLater(lost.shared_from_this(), seconds));
        return;
    }
    if (lost.CallbackError) lost.CallbackError(lost);
    if (lost.QueryValues().Get("gameid") == std::to_string(_gameID)) LoadAnew();
}

engine::Routine LevelManager::LoadAnewLater(PackagePointer lost, double seconds) {
    co_await engine::RealSeconds(seconds);
    LoadAnew(*lost, 0);
}

void LevelManager::LoadAnew() {
    EndSending();
    _refusals = 0;
    if (_game && _game->Status != GameStatus::Active)
        return;  // he looks at its summary, and goes on from there
    BattleExits::Instance().ReloadBattle(_gameID);
}

// False if the board is true, or if it was loaded for the same refusal already: it would come again.
bool LevelManager::LoadedAnewFor(const VanePackage& refused, bool isInDoubt) {
    if (refused.ErrorCode != OutOfStep && !isInDoubt) return false;
    const std::string reason = std::to_string(_gameID) + refused.ErrorText;
    if (std::exchange(_loadedAnewFor, reason) == reason) return false;
    if (isInDoubt) VaneConnector::ShowRefusal(refused, Refused);
    LoadAnew();
    return true;
}

void LevelManager::ShowLoading() {
    if (!_sendingActions) return;
    _actionsSentTimer = -1;
    BattlePanel::Instance().ShowLoadingFader(true);
}

void LevelManager::CountToLoading() {
    if (_actionsSentTimer <= 0) return;
    _actionsSentTimer -= engine::Clock::UnscaledDelta();
    if (_actionsSentTimer <= 0) ShowLoading();
}

// ---- orders -----------------------------------------------------------------------------------------------

void LevelManager::SendClientActions(ClientAction& action) {
    const PackagePointer package = MakeRequest(action, OrderKind::Move);
    if (_sendingActions || _performingActions) {
        engine::LogInfo(fmt::format(
            "PERFORMING ACTIONS - CANNOT SEND NEW ACTION TO SERVER:\n{}\nSending: {} Performing: {}\n"
            "Current Action: {}",
            package->MakeBaseQuery(), _sendingActions, _performingActions,
            _currentAction ? _currentAction->Host().Name() : ""));
        engine::Destroy(action.Host());
        return;
    }
    _woundedTalk.Stop();
    View.NoteDeed();
    if (ServerQuests* quests = Quillvane::GameManager::Quests()) quests->HoldCompletetionPopups = true;
    package->CallbackSuccess =
        InThisBattle([this](const VanePackage& reply) { ReceiveClientActionsResponse(reply); });
    package->CallbackError =
        InThisBattle([this](const VanePackage& reply) { ReceiveClientActionsResponseError(reply); });
    Send(package, action);
    if (!action.CanStartBeforeResponse()) {
        engine::Destroy(action.Host());
        return;
    }
    action.Host().SetParent(_actionsContainer.Get());
    PerformActions({action}, {}, false);
}

void LevelManager::ReceiveClientActionsResponse(const VanePackage& reply) {
    EndSending();
    _loadedAnewFor.clear();
    _refusals = 0;
    ClientAction* own = _currentAction && !_currentAction->ValidFromServer ? _currentAction.Get() : nullptr;
    const ActionKinds::Actions actions = ReadActions(reply.ResponseJSON, own);
    if (own && !own->ValidFromServer && !own->CancelAction) {
        engine::LogWarning("The server's answer says nothing of the player's action");
        own->RejectFromServer();
        own->CancelAction = true;
    }
    PerformActions(
        actions, [this] { ClientActionsPerformed(); }, false);
}

void LevelManager::ReceiveClientActionsResponseError(const VanePackage& refused) {
    EndSending();
    if (refused.IsLostOrder() || LoadedAnewFor(refused, ++_refusals >= RefusalsToDoubt)) return;
    if (!_currentAction || _currentAction->ValidFromServer) {
        engine::LogInfo("PLAYER ACTION FAILED - HANDLE ERROR!");
        return;
    }
    engine::LogInfo("PLAYER ACTION FAILED - ROLLBACK!");
    if (_currentAction->RejectFromServer()) RollBack(refused);
}

void LevelManager::RollBack(const VanePackage& refused) {
    _nextAction.Stop();
    _actionsQueue.clear();
    _currentAction = nullptr;
    EndPerforming();
    BattlePanel::Instance().RefreshEndTurnButton(true);
    ClientActionsPerformed();
    VaneConnector::ShowRefusal(refused, Refused);
}

// ---- choices within an action -----------------------------------------------------------------------------

void LevelManager::QueueClientActions(ClientAction& choice, std::function<void(VanePackage&)> failed,
                                      OrderKind kind) {
    engine::Destroy(choice.Host());
    if (!_performingActions) {
        engine::LogError("NOT PERFORMING ACTIONS - CANNOT QUEUE NEW ACTION TO SERVER");
        return;
    }
    const PackagePointer package = MakeRequest(choice, kind);
    package->CallbackSuccess = InThisBattle([this, asker = _currentAction](const VanePackage& reply) {
        QueueClientActionsResponse(reply, asker.Get());
    });
    package->CallbackError = InThisBattle([this, failed = std::move(failed)](VanePackage& reply) {
        EndSending();
        if (reply.IsLostOrder() || LoadedAnewFor(reply)) return;  // he is asked once more
        if (failed)
            failed(reply);
        else
            TellFailedChoice(reply);
    });
    Send(package, choice);
}

void LevelManager::TellFailedChoice(const VanePackage& reply) {
    if (reply.DisplayToUserError) return VaneConnector::ShowError(reply);
    NetBoxes::Message message;
    message.Title = "Game Error";
    message.Text =
        "<i>" + NetBoxes::InRed("ER-" + reply.ErrorCode + ": " + reply.ErrorText) +
        "</i>\nThere was regrettably an error performing the action. Try exiting and enter the game "
        "again.";
    NetBoxes::Instance().ShowMessage(message);
}

void LevelManager::QueueClientActionsResponse(const VanePackage& reply, ClientAction* asker) {
    EndSending();
    _loadedAnewFor.clear();
    const ActionKinds::Actions actions = ReadActions(reply.ResponseJSON);
    // A time limit may have ended the question, and with it the batch.
    if (!_performingActions)
        return PerformActions(
            actions, [this] { ClientActionsPerformed(); }, false);
    for (const auto& action : actions) {
        if (!action) continue;
        action->TurnReplay = false;
        _actionsQueue.push_back(action);
    }
    if (asker && _currentAction == asker) asker->OnContinue(true);
}

// ---- the end of the turn ----------------------------------------------------------------------------------

void LevelManager::EndTurn() {
    if (!IsMyTurn() || !Choice.TurnFromCards()) return;
    const auto user = _game->CurrentUser();
    const int32_t surplus = user ? Table.HandSize() - user->HandMaxSize : 0;
    if (surplus > 0)
        BattlePanel::Instance().DisplayDiscardCards(
            InThisBattle([this](const Cards& cards) { EndTurnDiscardSelected(cards); }), surplus,
            Table.PlayerHand());
    else
        EndTurnDiscardSelected({});
}

void LevelManager::EndTurnDiscardSelected(const Cards& cards) {
    ClientAction* order = PlayerOrders::Instance().EndTurn(cards);
    GameUnit::ClearSelection();
    if (order) SendClientActions(*order);
}
