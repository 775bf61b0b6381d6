/*
 * Keeps a timed record fresh. OnFrame asks for a refresh once the timer of a ready record has run
 * out, and Loading lets only one be under way. UpdateFromJSON makes the record ready; a failed
 * refresh undoes that, which stops the automatic requests until the record is read again.
 */
#include "state/sync/BaseServerTimedComponent.h"

#include "engine/core/Object.h"
#include "net/session/VaneNetwork.h"

void BaseServerTimedComponent::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    engine::LogInfo("UPDATE SERVER COMPONENT JSON: " + Host().Name());
    Ready = DoUpdateFromJSON(node);
    (Ready ? OnJsonUpdateSuccess : OnJsonUpdateFail).Raise();
}

void BaseServerTimedComponent::OnFrame() {
    if (Ready && !Loading && MainTimer && MainTimer->Remaining() <= 0) Refresh();
}

void BaseServerTimedComponent::Refresh() {
    VaneNetwork* network = VaneNetwork::Instance.Get();
    // The network is tested first, so that Loading is not left set when nothing can be sent.
    if (!network || std::exchange(Loading, true)) return;
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    FillRefreshPackage(*package);
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        if (!self) return;
        self->Loading = false;
        self->OnRefreshSuccess(reply);
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage& reply) {
        if (!self) return;
        self->Ready = self->Loading = false;
        self->OnRefreshFail(reply);
    };
    network->SessionSend(package);
}
