#pragma once
#include "engine/core/Component.h"
#include "foundation/config/GlobalSettingsZQ.h"
#include "foundation/events/SubscribeHandler.h"
#include "net/connector/VaneConnector.h"
#include "net/package/VanePackage.h"
#include "net/session/GameCenterSignIn.h"
#include "net/session/ServerClock.h"
#include "net/session/ServerStatus.h"
#include "net/session/ServiceSignIn.h"
#include "net/session/SessionQueue.h"
#include "net/session/SignInKind.h"

#include <deque>
#include <optional>
#include <set>
#include <string>
#include <vector>

class VaneConnectorHTTP;

// The player's identity and session. It sends every VanePackage to the server. It survives changes of scene,
// and if it is connected, it tells each new scene so. Only `StartAgain` replaces it.
class VaneNetwork : public engine::Component, public PlayerSession {
  public:
    static engine::Ref<VaneNetwork> Instance;
    static int32_t GetUserID();        // -1 without a network object or a player
    static VaneConnectorHTTP* Http();  // for requests that are no packages, such as reports; may be null

    // ---- set in the scene ----
    std::shared_ptr<GlobalSettingsZQ> GlobalSettings{};
    engine::Ref<VaneConnector> Connector{};
    std::string ServerStatusLocation{};
    bool ClearInfoOnStart = false;
    engine::Ref<engine::Object> DebugText{};
    std::string GooglePlayClientID{};

    // ---- identity ----
    std::string ClientVersion() const { return GlobalSettings ? GlobalSettings->GameVersion : "1.0"; }
    bool IsLoggedIn() const { return _loggedIn; }
    bool IsRegistered() const { return UserID >= 0; }
    VaneDeviceType DeviceType = VaneDeviceType::android;
    std::string DeviceID{};
    int32_t UserID = -1;
    std::string AccountID{}, Username{}, Email{};
    std::string SharedID{}, SharedKey{};  // the session's id, and the secret that signs its requests
    SignInKind SignedInBy = SignInKind::none;
    // The player has logged out, or declined the automatic sign-in: he chooses how to sign in, also after a
    // restart.
    bool ChoosesSignIn = false;
    LoginBehaviourType LoginBehaviour = LoginBehaviourType::autoLogin;
    // `LoginBehaviour` for the next network object. If unset, debug builds don't use the stored identity.
    static std::optional<LoginBehaviourType> UsedBehaviour;
    void UpdateUsername(const std::string& name) { Username = name; }
    // The player's name, for the start of a sentence; "Your player" if he has none.
    std::string ShownName() const;
    void Save();
    static constexpr auto NoRoom =
        "This device has no room left to store your account. Please free some space.";
    static void TellNoRoom();
    static void StartAgain();  // loads the game anew, from the sign-in on
    void LogOut();             // first sends the player's unsent changes

    // ---- status ----
    ServerStatus Status() const { return _status; }
    using StatusUpdated = SubscribeHandler<ServerStatus, ServerStatus, std::string, std::string>;
    StatusUpdated SubscribeStatusUpdated{};  // new and old status, error code and text
    void UpdateStatus(ServerStatus status, const std::string& errorCode = {},
                      const std::string& errorText = {});
    // Takes the stored session, without a request; false if no player is stored.
    bool SetupInitialConnection();
    void SetupConnection(const VanePackage* package = nullptr);

    // ---- requests ----
    void SessionSend(const PackagePointer& package);
    void Send(const PackagePointer& package, VanePackage::Function completion);
    void CancelAllCurrentPackages() override;
    void EndSession(const std::string& why) override;
    void DoubtSession(const std::string& why) override;
    bool IsUnproven(const VanePackage& package) const override;
    // Call it after a refusal that may be due to the session and not to the order. The session is in doubt
    // until the next request succeeds.
    void AskForProof() { _isUnproven = true; }
    bool IsProven() const { return !_isUnproven; }

    // ---- the server's time ----
    // The server's time as a local date.
    engine::Clock::Ticks GetServerDateTime(int64_t serverTime) const { return _clock.LocalDate(serverTime); }
    // The server's time in UTC. Until a reply has brought it, this device's.
    static engine::Clock::Ticks ServerNow();
    engine::Clock::Ticks WhenSaid(const VanePackage& reply) const override { return _clock.WhenSaid(reply); }
    void AddResponseTime(float seconds) override;
    float MeanResponseTime() const override { return ResponseTimeAvg; }
    float ResponseTimeAvg = 0;

    // Reads the status file and then sets `RemoteServerStatus`, also if the file could not be read. Does
    // nothing with the server Dev.
    void CheckServerStatus();
    struct RemoteStatus {
        bool Available = true;
        std::string Title{}, Text{};
    };
    std::optional<RemoteStatus> RemoteServerStatus{};

    // ---- accounts (VaneNetworkRegistration.cpp) ----
    void StartRegisterNew(const std::string& email, const std::string& userName, const std::string& password,
                          VanePackage::Function success, VanePackage::Function error);
    void StartRegisterExisting(const std::string& email, const std::string& password,
                               VanePackage::Function success, VanePackage::Function error);
    void UpdateCredentials(const std::string& password, const std::string& newUserName,
                           const std::string& newEmail, const std::string& newPassword, bool removeDevices,
                           VanePackage::Function success);
    bool HasLoginService(std::string_view name) const {
        return _loginServices && _loginServices->contains(std::string(name));
    }
    static bool ValidateUsername(std::string& name, std::string& error);
    void InitialRegistrationCallback(VanePackage& package);
    void SetInitialUsername(const std::string& name);
    void AddDevice(VanePackage& package) const;  // "devtype", "devid", "devname"
    // Sends a request that can make a new player. Refuses it if this device can't store the player's login.
    void SendRegister(const PackagePointer& package, VanePackage::Function completion,
                      VanePackage::Function success, VanePackage::Function error);
    void ReadServices(const engine::Json& reply);  // the platforms with which the account is linked

    ServiceSignIn SignIn{*this};
    GameCenterSignIn GameCenter{*this};

    static int32_t ChatPingTimer;  // seconds, as the server sends them; nothing reads them
    void SetChatPing(int32_t seconds) override { ChatPingTimer = seconds; }
    int32_t Player() const override { return UserID; }

    void OnCreated() override;
    void OnDestroyed() override;

  private:
    void LoadIdentity();
    void LeaveSession();
    void ForgetSession();
    engine::Routine LeaveAccount(std::function<void()> uncover);
    void OnReply(const VanePackage& package);
    void SceneReloaded();
    engine::Routine TellNewScene();
    // `reason`: why the player is asked again: the server has refused the last name, or has not answered.
    // With a reason, he has already agreed to the terms.
    void AskUsername(const std::string& name, const std::string& reason = {});
    void ReadIdentity(const VanePackage& package);
    void ReadNames(const VanePackage& package);

    ServerStatus _status = ServerStatus::disabled;
    bool _loggedIn = false;
    bool _isUnproven = false;  // no request has succeeded since the session came into doubt
    SessionQueue _requests{*this};
    ServerClock _clock{};
    std::deque<float> _responseTimes{};
    std::optional<std::set<std::string>> _loginServices{};
};
