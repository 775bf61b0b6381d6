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

    // Signed with the user's key, if the package is to be signed.
    void Send(TestUser& user, const PackagePointer& package, VanePackage::Function callback = {});
    // Within the user's session. Nothing is sent without one.
    void SessionSend(TestUser& user, const PackagePointer& package);

    void OnCreated() override;
};
