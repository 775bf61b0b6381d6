#include "devtools/load/TestVaneNetwork.h"

#include "devtools/load/TestUser.h"
#include "devtools/load/TestUserManager.h"
#include "devtools/load/ValueWidget.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "engine/device/Device.h"
#include "net/connector/VaneConnector.h"

AUTHORED(TestVaneNetwork, Component, Connector);

engine::Ref<TestVaneNetwork> TestVaneNetwork::Instance;

void TestVaneNetwork::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    Connector->Init();
    DeviceID = engine::Device::Id();
    DeviceType = VaneDeviceType::android;
}

void TestVaneNetwork::Send(TestUser& user, const PackagePointer& package, VanePackage::Function callback) {
    TestUserManager::Instance->CountRequests->ModValue(1);
    package->SharedKey = user.SharedKey;
    package->Callback = [self = engine::Ref(user), callback = std::move(callback)](VanePackage& reply) {
        if (reply.Error && self) self->TellStop(reply.ErrorCode + " " + reply.ErrorText);
        // RESYNC would load the game in place of the test.
        if (reply.ErrorCode == "RESYNC") reply.ErrorCode = "RESYNC refused";
        if (callback) callback(reply);
    };
    Connector->Send(package);
}

void TestVaneNetwork::SessionSend(TestUser& user, const PackagePointer& package) {
    if (user.SessionKey.empty()) return;
    package->AddValue("uid", user.UserID);
    package->AddValue("seskey", user.SessionKey);
    package->IncludeHash = true;
    engine::LogInfo("SESSIONSEND");
    Send(user, package);
}
