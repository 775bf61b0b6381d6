#include "net/session/ServiceSignIn.h"

#include "engine/core/Log.h"
#include "engine/data/JsonRange.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Preferences.h"
#include "engine/device/SignIn.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/text/Util.h"
#include "net/boxes/NetBoxes.h"
#include "net/connector/ErrorReports.h"
#include "net/session/DeviceLogins.h"
#include "net/session/VaneNetwork.h"

namespace {

constexpr auto UsesPlatform = "android_pServiceUse", UsesDevice = "android_lServiceUse";
constexpr int Checks = 5;
constexpr auto PlatformConnecting = "<size=-30>Play Services</size>\nConnecting";

// Writes the choice to the disk now, so that the player finds the same account even after a crash.
void RememberPlatform() {
    VQPlayerPrefs::SetInt(UsesPlatform, 1);
    engine::DevicePreferences().Save();
}

void Report(const std::string& failure, const engine::JsonWriter& trace) {
    ErrorReports::Instance().Report(failure, trace.Text());
}

}  // namespace

// ---- what the sign-ins share ------------------------------------------------------------------------------

void ServiceSignIn::TellService(ServiceTypes service, bool success, const std::string& status,
                                const std::string& code, const std::string& message) {
    SubscribeServiceConnectionUpdated.Raise(service, success, status, code, message, true);
}

void ServiceSignIn::TellAuthorizing(ServiceTypes service) {
    TellService(service, true, "<size=-30>Game Server</size>\nAuthorizing");
}

void ServiceSignIn::PlatformFailed(const std::string& report, const char* place, int code,
                                   const std::string& text) {
    _isConnecting = false;
    PanelDB::AddLine("gplay", "Player Disconnected: " + std::to_string(code));
    TellService(ServiceTypes::Provider, false, "Connection Failed", std::to_string(code), text);
    engine::JsonWriter trace;
    trace.BeginObject().Member("error", "1").Member("place", place);
    trace.Member("code", std::to_string(code)).Member("msg", text).EndObject();
    Report(report, trace);
}

bool ServiceSignIn::FailsOnPurpose() {
    if (VQPlayerPrefs::GetInt("gpSfal") != 1 || _testFailCount == 0) return false;
    --_testFailCount;
    return true;
}

void ServiceSignIn::SendServiceRequest(const PackagePointer& package, VanePackage::Function completion,
                                       VanePackage::Function error) {
    // A server that goes down for maintenance does not answer: the player may try again later.
    package->Abandoned = [this, network = engine::Ref(_network)] {
        if (network) _isConnecting = false;
    };
    _network.SendRegister(package, std::move(completion), {}, std::move(error));
}

VanePackage::Function ServiceSignIn::AuthorizationFailed() {
    return [this, network = engine::Ref(_network)](VanePackage& reply) {
        if (!network) return;
        _isConnecting = false;
        engine::LogInfo("GameCenter_OnServiceRegisterFailed: " + reply.ErrorText);
        TellService(ServiceTypes::Local, false, "Authorization Failed", reply.ErrorCode, reply.ErrorText);
    };
}

// ---- the platform's account -------------------------------------------------------------------------------

void ServiceSignIn::StartRegisterToService() {
    if (!engine::SignInService::Instance().Exists()) {
        SignInWithoutPlatform();
        return;
    }
    const bool usesDevice = VQPlayerPrefs::GetInt(UsesDevice) == 1 && !DeviceLogins::All().empty();
    if (VQPlayerPrefs::GetInt(UsesPlatform) != 1 && usesDevice)
        GooglePlay_LoginByDevice();
    else
        _network.StartRoutine(SignInToPlatform());
}

void ServiceSignIn::SignInWithoutPlatform() {
    if (_network.SignedInBy != SignInKind::password) {
        GooglePlay_LoginByDevice();
        return;
    }
    // The device's login would open another account than the player's password.
    _network.SetupInitialConnection();
    if (_network.Status() != ServerStatus::connected) _network.UpdateStatus(ServerStatus::disconnected);
}

engine::Routine ServiceSignIn::SignInToPlatform() {
    _isConnecting = true;
    engine::SignInService& service = engine::SignInService::Instance();
    for (int check = 0; check < Checks && !service.IsAvailable(); ++check) co_await engine::RealSeconds(0.5);
    if (!service.IsAvailable()) {
        service.MakeAvailable([](bool available) {
            PanelDB::AddLine("gplay", available ? "Services available" : "Services unavailable");
        });
        TellService(ServiceTypes::Provider, false, "Connection Failed", "GMS0", "Google Play not available.");
        engine::JsonWriter trace;
        trace.BeginObject().Member("error", "1").Member("place", "GP Auth Unavailable").EndObject();
        Report("GooglePlay Connect", trace);
        _isConnecting = false;
        co_return;
    }
    co_await engine::RealSeconds(0.5);
    AskPlatform();
}

void ServiceSignIn::AskPlatform() {
    engine::SignInService::Instance().SignIn(
        _network.GooglePlayClientID,
        [this, network = engine::Ref(_network)](const engine::SignInService::Answer& answer) {
            if (network)
                OnPlatformAnswer(answer.Success, answer.AuthCode, answer.IdToken, answer.ErrorCode,
                                 answer.ErrorText);
        });
    TellService(ServiceTypes::Provider, true, PlatformConnecting);
}

void ServiceSignIn::OnPlatformAnswer(bool success, const std::string& authCode, const std::string& idToken,
                                     int errorCode, const std::string& errorText) {
    const bool onPurpose = FailsOnPurpose();
    if (onPurpose || !success) {
        PlatformFailed("GooglePlay Connect", "GP Auth Fail", onPurpose ? 16 : errorCode,
                       onPurpose ? "SIGN_IN_CANCELLED" : errorText);
        return;
    }
    if (_network.Status() == ServerStatus::connected)
        LinkPlatformAccount(authCode, idToken);
    else
        SendPlatformAccount(authCode, idToken);
    TellAuthorizing(ServiceTypes::Provider);
}

void ServiceSignIn::SendPlatformAccount(const std::string& authCode, const std::string& idToken) {
    _network.UpdateStatus(ServerStatus::registering);
    const PackagePointer package = VanePackage::Make("register", OrderKind::Once, false);
    package->AddValue("a", "loginService");
    package->AddValue("service", "googlePlay");
    _network.AddDevice(*package);
    package->AddTimeZone();
    package->AddPostValue("token", authCode);
    package->AddPostValue("token2", idToken);
    const auto ended = [this](VanePackage& reply) {
        RememberPlatform();
        if (!reply.Error) _network.SignedInBy = SignInKind::platform;
        _network.InitialRegistrationCallback(reply);
    };
    SendServiceRequest(package, ended, AuthorizationFailed());
}

// ---- the device alone -------------------------------------------------------------------------------------

void ServiceSignIn::SignUpByDevice() { LoginByDevice(DeviceLogins::All().size()); }

void ServiceSignIn::LoginByDevice(size_t place) {
    const std::vector<DeviceLogins::Login> logins = DeviceLogins::All();
    const bool known = place < logins.size();
    const DeviceLogins::Login login = known ? logins[place] : DeviceLogins::Login();
    _network.UpdateStatus(ServerStatus::registering);
    const PackagePointer package = VanePackage::Make("register", OrderKind::SignIn, known);
    package->AddValue("a", "loginService");
    package->AddValue("service", "device");
    _network.AddDevice(*package);
    package->AddValue("lsType", "android");
    package->AddTimeZone();
    if (known) {
        package->AddValue("lServiceID", login.ID);
        package->SharedKey = login.Secret;
    }
    const auto ended = [this, login, place](VanePackage& reply) {
        if (!reply.Error) {
            const engine::Json& answer = reply.ResponseJSON;
            const DeviceLogins::Login given{answer["lServiceID"].TextOr(""),
                                            answer["lServiceKey"].TextOr("")};
            if (given.IsWhole())
                DeviceLogins::Use(given);
            else if (place > 0)
                DeviceLogins::Use(login);
            _refusedLogin.reset();
            _network.SignedInBy = SignInKind::device;
        }
        _network.InitialRegistrationCallback(reply);
    };
    SendServiceRequest(
        package, ended, [this, network = engine::Ref(_network), known, place](VanePackage& reply) {
            if (!network) return;
            // If a sign-up is refused, the login that was refused before it stays noted.
            if (known) _refusedLogin = reply.IsOutcomeUnknown() ? std::nullopt : std::optional(place);
            TellService(ServiceTypes::Local, false, "Authorization Failed", reply.ErrorCode, reply.ErrorText);
        });
    TellAuthorizing(ServiceTypes::Local);
}

// ---- linking a running account ----------------------------------------------------------------------------

void ServiceSignIn::Login_GooglePlay_Manual() {
    PanelDB::AddLine("gplay", std::string("Register manually ") + (_isConnecting ? "RUNNING" : "-"));
    if (_isConnecting) return;
    engine::SignInService::Instance().SignOut();
    _network.StartRoutine(SignInToPlatform());
}

void ServiceSignIn::LinkPlatformAccount(const std::string& authCode, const std::string& idToken) {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "loginService");
    package->AddValue("action", "connect");
    package->AddValue("service", "googlePlay");
    _network.AddDevice(*package);
    package->AddTimeZone();
    package->AddPostValue("token", authCode);
    package->AddPostValue("token2", idToken);
    package->SharedKey = _network.SharedKey;
    const auto named = [] {
        const std::string name = engine::SignInService::Instance().PlayerName();
        return name.empty() ? "" : " (" + Util::Foreign(name) + ")";
    };
    const auto ended = [this, named](VanePackage& reply) {
        _isConnecting = false;  // the button works again after any answer
        if (reply.Error) return;
        const engine::Json& answer = reply.ResponseJSON;
        _network.ReadServices(answer);
        if (answer["result"].Int() != 1) return;
        if (_network.HasLoginService("googleplay")) RememberPlatform();
        PanelDB::AddLine("gplay", "Registered to gplay in-game");
        EndLink("Account is now connected to Google Play" + named() + ".");
    };
    SendServiceRequest(package, ended, [this, network = engine::Ref(_network), named](VanePackage& reply) {
        if (!network) return;
        PanelDB::AddLine("gplay", "Registered to gplay in-game FAILED");
        EndLink("Connection to Google Play" + named() + " failed:\n" + reply.ErrorText);
    });
}

void ServiceSignIn::EndLink(const std::string& text) {
    NetBoxes::Message message;
    message.Title = "Connect";
    message.Text = text;
    NetBoxes::Instance().ShowMessage(message);
    SubscribeServiceIngameConnectionDone.Raise();
}
