#pragma once
#include "engine/core/Routine.h"
#include "foundation/events/SubscribeHandler.h"
#include "net/package/VanePackage.h"

#include <optional>
#include <string>

class VaneNetwork;

// Signs in with the account that the device's platform knows, or with this device alone, and links the
// running account with the platform's.
class ServiceSignIn : public engine::Referable {
  public:
    // Whether the game server (Local) or the platform has refused a sign-in. Means nothing after a success.
    enum class ServiceTypes { Local, Provider };
    using ServiceConnection =
        SubscribeHandler<ServiceTypes, bool /*success*/, std::string /*status*/, std::string /*error code*/,
                         std::string /*message*/, bool /*may retry*/>;

    explicit ServiceSignIn(VaneNetwork& network) : _network(network) {}

    ServiceConnection SubscribeServiceConnectionUpdated{};
    SubscribeHandler<> SubscribeServiceIngameConnectionDone{};
    // Without a platform this may end at once with the status "disconnected": then a password is wanted.
    void StartRegisterToService();
    void GooglePlay_LoginByDevice() { LoginByDevice(0); }
    // Signs in with one of the device's logins. A place behind the last one makes a new player.
    void LoginByDevice(size_t place);
    void SignUpByDevice();  // makes a new player, and keeps the device's other logins
    // The place of the device login that the server has refused, if any. Until the server accepts it, the
    // player can only go on with another account.
    std::optional<size_t> RefusedLogin() const { return _refusedLogin; }
    void Login_GooglePlay_Manual();  // links the current account with the platform's
    void EndConnecting() { _isConnecting = false; }

    // ---- also used by GameCenterSignIn ----
    void TellService(ServiceTypes service, bool success, const std::string& status,
                     const std::string& code = {}, const std::string& message = {});
    void TellAuthorizing(ServiceTypes service);
    void PlatformFailed(const std::string& report, const char* place, int code, const std::string& text);
    bool FailsOnPurpose();  // a developer's switch: this object's first two platform sign-ins fail
    void SendServiceRequest(const PackagePointer& package, VanePackage::Function completion,
                            VanePackage::Function error);
    VanePackage::Function AuthorizationFailed();

  private:
    void SignInWithoutPlatform();
    engine::Routine SignInToPlatform();
    void AskPlatform();
    void OnPlatformAnswer(bool success, const std::string& authCode, const std::string& idToken,
                          int errorCode, const std::string& errorText);
    void SendPlatformAccount(const std::string& authCode, const std::string& idToken);
    void LinkPlatformAccount(const std::string& authCode, const std::string& idToken);
    void EndLink(const std::string& text);

    VaneNetwork& _network;
    bool _isConnecting = false;
    std::optional<size_t> _refusedLogin{};
    int _testFailCount = 2;
};
