#pragma once
#include "net/package/VanePackage.h"
#include "net/session/ServerStatus.h"

#include <string>

class TestUser;
class VaneConnector;

// Sends the requests of generated players. It has a connector of its own, without the game's queues, locks
// and sessions.
class TestVaneNetwork : public engine::Component {
  public:
    static engine::Ref<TestVaneNetwork> Instance;

    engine::Ref<VaneConnector> Connector{};
    VaneDeviceType DeviceType = VaneDeviceType::android;
    std::string DeviceID{};

    // Signs the package with the user's key, if it is to be signed.
    void Send(TestUser& user, const PackagePointer& package, VanePackage::Function callback = {});
    // Sends the package within the user's session. Without a session it sends nothing.
    void SessionSend(TestUser& user, const PackagePointer& package);

    void OnCreated() override;
};
