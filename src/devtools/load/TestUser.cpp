#include "devtools/load/TestUser.h"

#include "devtools/load/TestGame.h"
#include "devtools/load/TestUserManager.h"
#include "devtools/load/TestVaneNetwork.h"
#include "devtools/load/ValueWidget.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"

AUTHORED(TestUser, Component, StartGameDelay);

namespace {

void AddDevice(VanePackage& package) {
    package.AddValue("devtype", engine::EnumName(TestVaneNetwork::Instance->DeviceType));
    package.AddValue("devid", TestVaneNetwork::Instance->DeviceID);
}

}  // namespace

void TestUser::Init(std::function<void()> gamesDone) {
    IsActive = true;
    _gamesDone = std::move(gamesDone);
}

void TestUser::CreateOnServer() {
    const PackagePointer package = VanePackage::Make("register", OrderKind::Once, false);
    package->AddValue("a", "initial");
    AddDevice(*package);
    package->AddValue("devname", engine::Device::Name());
    package->AddValue("newemail", Email);
    package->AddValue("newusername", Username);
    package->AddValue("newpassword", Password);
    package->AddValue("trt", 1);
    package->CallbackSuccess = [this](VanePackage& reply) {
        UserID = reply.ResponseJSON["uid"].Int();
        SharedKey = reply.ResponseJSON["skey"].TextOr("");
        TestUserManager::Instance->Log("USER CREATED: " + std::to_string(UserID) + " : " + Email);
        TestUserManager::Instance->CountUsers->ModValue(1);
        StartSession();
    };
    package->CallbackError = [this](VanePackage&) {
        engine::LogInfo("ERROR USER: " + std::to_string(UserID) + " : " + Email);
    };
    TestVaneNetwork::Instance->Send(*this, package);
}

void TestUser::StartSession() {
    const PackagePointer package = VanePackage::Make("register", OrderKind::Once);
    package->AddValue("a", "startSession");
    AddDevice(*package);
    package->CallbackSuccess = [this](VanePackage& reply) {
        SessionKey = reply.ResponseJSON["seskey"].TextOr("");
        GetFullInfo();
    };
    TestVaneNetwork::Instance->Send(*this, package);
}

void TestUser::GetFullInfo() {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "fullinfo");
    package->AddValue("lastUpdate", -1);
    package->CallbackSuccess = [this](VanePackage&) { StartGame(); };
    TestVaneNetwork::Instance->SessionSend(*this, package);
}

void TestUser::StartGame() {
    auto& game = *engine::Copy(*TestUserManager::Instance->GameTemplate, &Host()).Get<TestGame>();
    game.Create(*this, [this] { GameDone(); });
    game.StartGame();
    --GamesLeftToStart;
}

void TestUser::TellStop(const std::string& why) const {
    const std::string line = "STOPPED: " + Username + " : " + why;
    engine::LogInfo(line);
    TestUserManager::Instance->Log(line);
}

void TestUser::GameDone() {
    if (GamesLeftToStart > 0) return CallLater(StartGameDelay, &TestUser::StartGame);
    IsActive = false;
    if (_gamesDone) _gamesDone();
}
