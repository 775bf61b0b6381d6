// The network object's sign-in with the account that the device's platform knows, or with the device alone.
#include "engine/core/Log.h"
#include "engine/data/JsonRange.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Preferences.h"
#include "engine/device/SignIn.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "net/boxes/NetBoxes.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"

namespace {

constexpr auto UsesPlatform = "android_pServiceUse", UsesDevice = "android_lServiceUse",
               DeviceLoginID = "android_lServiceDeviceID", DeviceLoginSecret = "android_lServiceDeviceSecret";
constexpr int Checks = 5;
constexpr auto Authorizing = "<size=-30>Game Server</size>\nAuthorizing";
constexpr auto PlatformConnecting = "<size=-30>Play Services</size>\nConnecting";

bool HasDeviceLogin() {
    return VQPlayerPrefs::GetInt(UsesDevice) == 1 && !VQPlayerPrefs::GetString(DeviceLoginID).empty() &&
           !VQPlayerPrefs::GetString(DeviceLoginSecret).empty();
}

void ReportFailure(const char* place, const engine::OrderedMap<std::string, std::string>& details = {}) {
    engine::JsonWriter trace;
    trace.BeginObject().Member("error", "1").Member("place", place);
    for (const auto& [key, value] : details) trace.Member(key, value);
    ErrorReporter::SendErrorLog("GooglePlay Connect", trace.EndObject().Text());
}

}  // namespace

void VaneNetwork::TellService(ServiceTypes service, bool success, const std::string& status,
                              const std::string& code, const std::string& message) {
    SubscribeServiceConnectionUpdated.Raise(service, success, status, code, message, true);
}

void VaneNetwork::StartRegisterToService() {
    if (VQPlayerPrefs::GetInt(UsesPlatform) != 1 && HasDeviceLogin())
        GooglePlay_LoginByDevice();
    else
        StartRoutine(SignInToPlatform());
}

engine::Routine VaneNetwork::SignInToPlatform() {
    _loginServiceConnecting = true;
    engine::SignInService& service = engine::SignInService::Instance();
    for (int check = 0; check < Checks && !service.IsAvailable(); ++check) co_await engine::RealSeconds(0.5);
    if (!service.IsAvailable()) {
        service.MakeAvailable([](bool available) {
            PanelDB::AddLine("gplay", available ? "Services available" : "Services unavailable");
        });
        TellService(ServiceTypes::Provider, false, "Connection Failed", "GMS0", "Google Play not available.");
        ReportFailure("GP Auth Unavailable");
        _loginServiceConnecting = false;
        co_return;
    }
    co_await engine::RealSeconds(0.5);
    service.SignIn(ClientIDGooglePlay,
                   [self = engine::Ref(*this)](const engine::SignInService::Answer& answer) {
                       if (self)
                           self->OnPlatformAnswer(answer.Success, answer.AuthCode, answer.IdToken,
                                                  answer.ErrorCode, answer.ErrorText);
                   });
    TellService(ServiceTypes::Provider, true, PlatformConnecting);
}

void VaneNetwork::OnPlatformAnswer(bool success, const std::string& authCode, const std::string& idToken,
                                   int errorCode, const std::string& errorText) {
    // A developer's switch: the first attempts of a run fail.
    static int failures = 2;
    if (VQPlayerPrefs::GetInt("gpSfal") == 1 && failures > 0) {
        --failures;
        return OnPlatformAnswer(false, {}, {}, 16, "SIGN_IN_CANCELLED");
    }
    if (!success) {
        PanelDB::AddLine("gplay", "Player Disconnected: " + std::to_string(errorCode));
        TellService(ServiceTypes::Provider, false, "Connection Failed", std::to_string(errorCode), errorText);
        ReportFailure("GP Auth Fail", {{"code", std::to_string(errorCode)}, {"msg", errorText}});
        _loginServiceConnecting = false;
        return;
    }
    if (Status() == ServerStatus::connected)
        LinkPlatformAccount(authCode, idToken);
    else
        SendPlatformAccount(authCode, idToken);
    TellService(ServiceTypes::Provider, true, Authorizing);
}

void VaneNetwork::SendPlatformAccount(const std::string& authCode, const std::string& idToken) {
    UpdateStatus(ServerStatus::registering);
    const PackagePointer package = VanePackage::Make("register", false);
    package->AddValue("a", "loginService");
    package->AddValue("service", "googlePlay");
    AddDevice(*package);
    package->AddTimeZone();
    package->AddPostValue("token", authCode);
    package->AddPostValue("token2", idToken);
    package->IgnoreAutoResync = true;
    const auto ended = [this](VanePackage& reply) {
        VQPlayerPrefs::SetInt(UsesPlatform, 1);
        InitialRegistrationCallback(reply);
    };
    SendRegister(package, ended, {}, [self = engine::Ref(*this)](VanePackage& reply) {
        if (!self) return;
        self->_loginServiceConnecting = false;
        engine::LogInfo("GameCenter_OnServiceRegisterFailed: " + reply.ErrorText);
        self->TellService(ServiceTypes::Local, false, "Authorization Failed", reply.ErrorCode,
                          reply.ErrorText);
    });
}

// ---- the device alone -------------------------------------------------------------------------------------

void VaneNetwork::GooglePlay_LoginByDevice() {
    const bool known = HasDeviceLogin();
    UpdateStatus(ServerStatus::registering);
    const PackagePointer package = VanePackage::Make("register", known);
    package->AddValue("a", "loginService");
    package->AddValue("service", "device");
    AddDevice(*package);
    package->AddValue("lsType", "android");
    package->AddTimeZone();
    if (known) {
        package->AddValue("lServiceID", VQPlayerPrefs::GetString(DeviceLoginID));
        package->SharedKey = VQPlayerPrefs::GetString(DeviceLoginSecret);
    }
    package->AutoRetry = true;
    package->AutoRetryLimit = 3;
    package->IgnoreAutoResync = true;
    const auto ended = [this](VanePackage& reply) {
        const engine::Json& answer = reply.ResponseJSON;
        if (!reply.Error && answer.Has("lServiceID")) {
            VQPlayerPrefs::SetString(DeviceLoginID, answer["lServiceID"].TextOr(""));
            VQPlayerPrefs::SetString(DeviceLoginSecret, answer["lServiceKey"].TextOr(""));
            VQPlayerPrefs::SetInt(UsesDevice, 1);
            engine::DevicePreferences().Save();
        }
        InitialRegistrationCallback(reply);
    };
    SendRegister(package, ended, {}, [self = engine::Ref(*this)](VanePackage& reply) {
        if (self)
            self->TellService(ServiceTypes::Local, false, "Authorization Failed", reply.ErrorCode,
                              reply.ErrorText);
    });
    TellService(ServiceTypes::Local, true, Authorizing);
}

// ---- linking a running account ----------------------------------------------------------------------------

void VaneNetwork::Login_GooglePlay_Manual() {
    PanelDB::AddLine("gplay",
                     std::string("Register manually ") + (_loginServiceConnecting ? "RUNNING" : "-"));
    if (_loginServiceConnecting) return;
    engine::SignInService::Instance().SignOut();
    StartRoutine(SignInToPlatform());
}

void VaneNetwork::LinkPlatformAccount(const std::string& authCode, const std::string& idToken) {
    const PackagePointer package = VanePackage::Make("play");
    package->AddValue("a", "loginService");
    package->AddValue("action", "connect");
    package->AddValue("service", "googlePlay");
    AddDevice(*package);
    package->AddTimeZone();
    package->AddPostValue("token", authCode);
    package->AddPostValue("token2", idToken);
    package->SharedKey = SharedKey;
    package->IgnoreAutoResync = true;
    const std::string name = engine::SignInService::Instance().PlayerName();
    const std::string named = name.empty() ? "" : " (" + name + ")";
    const auto ended = [this, named](VanePackage& reply) {
        if (reply.Error) return;
        const engine::Json& answer = reply.ResponseJSON;
        if (answer.Has("services")) {
            _loginServices.emplace();
            for (const engine::Json& service : answer["services"].Elements())
                _loginServices->insert(service.TextOr(""));
        }
        _loginServiceConnecting = false;  // whatever the answer: the button works again
        if (answer["result"].Int() != 1) return;
        if (HasLoginService("googleplay")) VQPlayerPrefs::SetInt(UsesPlatform, 1);
        PanelDB::AddLine("gplay", "Registered to gplay in-game");
        EndLink("Account is now connected to Google Play" + named + ".");
    };
    SendRegister(package, ended, {}, [self = engine::Ref(*this), named](VanePackage& reply) {
        if (!self) return;
        PanelDB::AddLine("gplay", "Registered to gplay in-game FAILED");
        self->EndLink("Connection to Google Play" + named + " failed:\n" + reply.ErrorText);
    });
}

void VaneNetwork::EndLink(const std::string& text) {
    _loginServiceConnecting = false;
    NetBoxes::Message message;
    message.Title = "Connect";
    message.Text = text;
    NetBoxes::Instance().ShowMessage(message);
    SubscribeServiceIngameConnectionDone.Raise();
}
