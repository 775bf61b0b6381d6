#include "net/session/SessionQueue.h"

#include "engine/core/Log.h"
#include "net/session/VaneNetwork.h"

#include <utility>

bool SessionQueue::IsBusy() const {
    return !_inFlight.empty() || (!_network.SharedKey.empty() && !_waiting.empty());
}

void SessionQueue::Send(const PackagePointer& package) {
    if (!package->TakeSyncLock()) {
        engine::LogInfo("SESSIONSEND: Sync locked (" + package->SyncLockKey + "), not sending.");
        package->End();
        return;
    }
    const bool waits = !_waiting.empty();
    if (waits)
        engine::LogInfo("SESSIONSEND: Already sending package. (count " + std::to_string(_waiting.size()) +
                        ") " + package->Page + " " + package->MakeBaseQuery());
    _waiting.push_back(package);
    if (!waits || !_last) SendNext();
}

void SessionQueue::SendNext() {
    if (_network.SharedKey.empty() || _waiting.empty()) return;
    const PackagePointer package = _waiting.front();
    _waiting.pop_front();
    _last = package.get();
    _inFlight.push_back(package);
    package->AddValue("uid", _network.UserID);
    package->AddValue("sid", _network.SharedID);
    package->IncludeHash = true;
    const auto ended = [this, network = engine::Ref(_network)](const VanePackage& done) {
        if (network) Ended(done);
    };
    package->Abandoned = [ended, raw = package.get()] { ended(*raw); };
    _network.Send(package, [ended](VanePackage& done) { ended(done); });
}

void SessionQueue::Ended(const VanePackage& package) {
    std::erase_if(_inFlight, [&](const PackagePointer& sent) { return sent.get() == &package; });
    if (_last == &package) _last = nullptr;
    SendNext();
}

void SessionQueue::CancelAll() {
    for (const PackagePointer& package : std::vector(_inFlight)) package->CancelRequest();
    for (const PackagePointer& package : std::exchange(_waiting, {})) {
        package->CancelRequest();
        VaneConnector::Abandon(*package);
    }
}
