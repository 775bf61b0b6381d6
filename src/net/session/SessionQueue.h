#pragma once
#include "net/package/VanePackage.h"

#include <deque>
#include <vector>

class VaneNetwork;

// The session's requests. While one waits for its answer, the next ones queue up. Without a session, all
// wait.
class SessionQueue {
  public:
    explicit SessionQueue(VaneNetwork& network) : _network(network) {}

    void Send(const PackagePointer& package);
    void CancelAll();
    bool IsBusy() const;  // whether an answer is awaited, or the session still has requests to send

  private:
    void SendNext();
    void Ended(const VanePackage& package);

    VaneNetwork& _network;
    std::deque<PackagePointer> _waiting{};
    std::vector<PackagePointer> _inFlight{};
    const VanePackage* _last = nullptr;  // the request sent last, until it has ended
};
