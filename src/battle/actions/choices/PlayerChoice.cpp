/*
 * Keeps a question open until the server takes an answer. Ask stores how to show it, AskAgain
 * shows it and raises _asked, and Send closes it while the answer is on its way; Failed opens it
 * again and may repeat it.
 */
#include "battle/actions/choices/PlayerChoice.h"

#include "battle/scene/LevelManager.h"
#include "engine/core/Surely.h"
#include "net/connector/VaneConnector.h"

bool PlayerChoice::IsOpen() const {
    return _asked > 0 && !_sending && _asker.State == ClientAction::PerformState::Performing;
}

void PlayerChoice::Ask(Callback show, Failure failure) {
    _show = std::move(show);
    _failure = std::move(failure);
    _asked = std::max(_asked, 1);
    AskAgain();
}

void PlayerChoice::AskAgain() {
    if (!IsOpen()) return;
    ++_asked;
    _show();
}

PlayerChoice::Callback PlayerChoice::WhenForgotten() {
    // AskAgain raises the count before it calls _show, so a handler made there carries its own
    // showing's number. One made at 2 does nothing when it is dropped after the question has been
    // shown again at 3.
    return engine::Surely(_asker, [this, asked = _asked] {
        if (asked == _asked) AskAgain();
    });
}

bool PlayerChoice::Send(const Parameters& answer) { return Send(answer, _failure); }

bool PlayerChoice::Send(const Parameters& answer, Failure failure) {
    if (!IsOpen() || !LevelManager::Instance) return false;
    auto& carrier = ClientAction::CreateAction<ClientAction>();
    carrier.Parameters = answer;
    // Only Failed resets this, so an answer that the server takes leaves the question closed.
    _sending = true;
    // Copied first, since `failure` is moved into the handler below and the order in which
    // arguments are evaluated is not fixed.
    const OrderKind kind = failure.Kind;
    LevelManager::Instance->Link.QueueClientActions(
        carrier,
        [this, asker = engine::Ref(_asker), failure = std::move(failure)](VanePackage& reply) {
            if (asker) Failed(failure, reply);
        },
        kind);
    return true;
}

void PlayerChoice::Failed(const Failure& failure, VanePackage& reply) {
    _sending = false;
    if (failure.Undo) failure.Undo(reply);
    if (!failure.Banner.empty())
        VaneConnector::ShowRefusal(reply, failure.Banner);
    else if (!failure.Undo)
        BattleLink::TellFailedChoice(reply);
    if (failure.AskAgain) AskAgain();
}
