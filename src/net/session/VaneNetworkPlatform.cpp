// The network object's sign-in with the account that the device's platform knows, or with the device alone.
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

// Preferences that hold 1 once chosen. If both are set, the platform wins, as
// `StartRegisterToService` shows.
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

void VaneNetwork::TellService(ServiceTypes service, bool success, const std::string& status,
                              const std::string& code, const std::string& message) {
    SubscribeServiceConnectionUpdated.Raise(service, success, status, code, message, true);
}

void VaneNetwork::TellAuthorizing(ServiceTypes service) {
    TellService(service, true, "<size=-30>Game Server</size>\nAuthorizing");
}

void VaneNetwork::PlatformFailed(const std::string& report, const char* place, int code,
                                 const std::string& text) {
    // Cleared before the subscribers are told, so that one who starts `Login_GooglePlay_Manual` in
    // response is not turned away as already running.
    _loginServiceConnecting = false;
    PanelDB::AddLine("gplay", "Player Disconnected: " + std::to_string(code));
    TellService(ServiceTypes::Provider, false, "Connection Failed", std::to_string(code), text);
    engine::JsonWriter trace;
    trace.BeginObject().Member("error", "1").Member("place", place);
    trace.Member("code", std::to_string(code)).Member("msg", text).EndObject();
    Report(report, trace);
}

bool VaneNetwork::FailsOnPurpose() {
    // A test switch: with the preference at 1 and a count of 2, the next two answers fail and the
    // third gets through. Each call that returns true uses up one failure, so ask just once for
    // each answer.
    if (VQPlayerPrefs::GetInt("gpSfal") != 1 || _testFailCount == 0) return false;
    --_testFailCount;
    return true;
}

// The completion must check `reply.Error` itself. The success function is left empty here, so
// whatever follows a success belongs into the completion as well.
void VaneNetwork::SendServiceRequest(const PackagePointer& package, VanePackage::Function completion,
                                     VanePackage::Function error) {
    // A server that goes down for maintenance does not answer: the player may try again later.
    package->Abandoned = [self = engine::Ref(*this)] {
        if (self) self->_loginServiceConnecting = false;
    };
    SendRegister(package, std::move(completion), {}, std::move(error));
}

// Tells `Local`, whereas `PlatformFailed` tells `Provider`: at this point the platform has
// accepted the player and the game server has not. The returned function can outlive this object,
// hence the reference that it tests.
VanePackage::Function VaneNetwork::AuthorizationFailed() {
    return [self = engine::Ref(*this)](VanePackage& reply) {
        if (!self) return;
        self->_loginServiceConnecting = false;
        engine::LogInfo("GameCenter_OnServiceRegisterFailed: " + reply.ErrorText);
        self->TellService(ServiceTypes::Local, false, "Authorization Failed", reply.ErrorCode,
                          reply.ErrorText);
    };
}

// ---- the platform's account -------------------------------------------------------------------------------

void VaneNetwork::StartRegisterToService() {
    if (!engine::SignInService::Instance().Exists()) {
        SignInWithoutPlatform();
        return;
    }
    // The device's choice counts only while a login is stored. With the platform unset, the device
    // at 1 and one login, the device signs in; without that login, or with the platform at 1, the
    // platform is asked. On a fresh install both are unset, which also leads to the platform.
    const bool usesDevice = VQPlayerPrefs::GetInt(UsesDevice) == 1 && !DeviceLogins::All().empty();
    if (VQPlayerPrefs::GetInt(UsesPlatform) != 1 && usesDevice)
        GooglePlay_LoginByDevice();
    else
        StartRoutine(SignInToPlatform());
}

void VaneNetwork::SignInWithoutPlatform() {
    if (SignedInBy != SignInKind::password) {
        GooglePlay_LoginByDevice();
        return;
    }
    // The device's login would open another account than the player's password.
    SetupInitialConnection();
    // `SetupInitialConnection` leaves the status as it was if no player is known or the session
    // lacks its id or key. Those who wait for an outcome then hear of this change instead.
    if (Status() != ServerStatus::connected) UpdateStatus(ServerStatus::disconnected);
}

engine::Routine VaneNetwork::SignInToPlatform() {
    // Set before the first wait, so that `Login_GooglePlay_Manual` can't start a second attempt
    // beside this one. Each way out has to clear it again, or the button stays dead.
    _loginServiceConnecting = true;
    engine::SignInService& service = engine::SignInService::Instance();
    // The service may need a moment after the start. Five checks half a second apart give it up to
    // 2.5 seconds, and the loop ends early once it is available.
    for (int check = 0; check < Checks && !service.IsAvailable(); ++check) co_await engine::RealSeconds(0.5);
    if (!service.IsAvailable()) {
        // The answer is only noted. This attempt ends below in either case, so even if the
        // services become available, the sign-in has to be started again.
        service.MakeAvailable([](bool available) {
            PanelDB::AddLine("gplay", available ? "Services available" : "Services unavailable");
        });
        TellService(ServiceTypes::Provider, false, "Connection Failed", "GMS0", "Google Play not available.");
        engine::JsonWriter trace;
        trace.BeginObject().Member("error", "1").Member("place", "GP Auth Unavailable").EndObject();
        Report("GooglePlay Connect", trace);
        _loginServiceConnecting = false;
        co_return;
    }
    co_await engine::RealSeconds(0.5);
    AskPlatform();
}

void VaneNetwork::AskPlatform() {
    engine::SignInService::Instance().SignIn(
        GooglePlayClientID, [self = engine::Ref(*this)](const engine::SignInService::Answer& answer) {
            if (self)
                self->OnPlatformAnswer(answer.Success, answer.AuthCode, answer.IdToken, answer.ErrorCode,
                                       answer.ErrorText);
        });
    TellService(ServiceTypes::Provider, true, PlatformConnecting);
}

void VaneNetwork::OnPlatformAnswer(bool success, const std::string& authCode, const std::string& idToken,
                                   int errorCode, const std::string& errorText) {
    // Asked once and kept, because a second call would use up another planned failure and could
    // give a different answer for the same attempt.
    const bool onPurpose = FailsOnPurpose();
    if (onPurpose || !success) {
        PlatformFailed("GooglePlay Connect", "GP Auth Fail", onPurpose ? 16 : errorCode,
                       onPurpose ? "SIGN_IN_CANCELLED" : errorText);
        return;
    }
    // The same answer serves two purposes. With a running session, the platform's account is
    // linked to the player's account; without one, it signs him in.
    if (Status() == ServerStatus::connected)
        LinkPlatformAccount(authCode, idToken);
    else
        SendPlatformAccount(authCode, idToken);
    TellAuthorizing(ServiceTypes::Provider);
}

void VaneNetwork::SendPlatformAccount(const std::string& authCode, const std::string& idToken) {
    UpdateStatus(ServerStatus::registering);
    // An auth code can be redeemed just once, so this order must not be repeated with the same
    // tokens. They travel as post values, apart from the other values.
    const PackagePointer package = VanePackage::Make("register", OrderKind::Once, false);
    package->AddValue("a", "loginService");
    package->AddValue("service", "googlePlay");
    AddDevice(*package);
    package->AddTimeZone();
    package->AddPostValue("token", authCode);
    package->AddPostValue("token2", idToken);
    const auto ended = [this](VanePackage& reply) {
        // Done before the error is looked at, so the next start asks the platform again even if
        // the server refused this time.
        RememberPlatform();
        if (!reply.Error) SignedInBy = SignInKind::platform;
        InitialRegistrationCallback(reply);
    };
    SendServiceRequest(package, ended, AuthorizationFailed());
}

// ---- the device alone -------------------------------------------------------------------------------------

void VaneNetwork::SignUpByDevice() { LoginByDevice(DeviceLogins::All().size()); }

void VaneNetwork::LoginByDevice(size_t place) {
    const std::vector<DeviceLogins::Login> logins = DeviceLogins::All();
    // A place past the end stands for no login, which is how `SignUpByDevice` asks for a new
    // player. With two logins, places 0 and 1 sign in and place 2 signs up.
    const bool known = place < logins.size();
    const DeviceLogins::Login login = known ? logins[place] : DeviceLogins::Login();
    UpdateStatus(ServerStatus::registering);
    const PackagePointer package = VanePackage::Make("register", OrderKind::SignIn, known);
    package->AddValue("a", "loginService");
    package->AddValue("service", "device");
    AddDevice(*package);
    package->AddValue("lsType", "android");
    package->AddTimeZone();
    // Only a known login sends its id and signs with its own secret. The key must be set before
    // sending, since `Send` fills in the session's key where it finds none.
    if (known) {
        package->AddValue("lServiceID", login.ID);
        package->SharedKey = login.Secret;
    }
    const auto ended = [this, login, place](VanePackage& reply) {
        if (!reply.Error) {
            const engine::Json& answer = reply.ResponseJSON;
            const DeviceLogins::Login given{answer["lServiceID"].TextOr(""),
                                            answer["lServiceKey"].TextOr("")};
            // A complete pair from the server takes precedence. Without one, a known login from
            // further back that has just worked is put to use, while the one at place 0 needs no
            // change. This comes before the callback, because a `Save` names the login in use.
            if (given.IsWhole())
                DeviceLogins::Use(given);
            else if (place > 0)
                DeviceLogins::Use(login);
            _refusedLogin.reset();
            SignedInBy = SignInKind::device;
        }
        InitialRegistrationCallback(reply);
    };
    // An unknown outcome is no refusal, as the server may have accepted the login. It therefore
    // clears the note, while a real refusal of the login at place 1 notes 1.
    SendServiceRequest(package, ended, [self = engine::Ref(*this), known, place](VanePackage& reply) {
        if (!self) return;
        // If a sign-up is refused, the login that was refused before it stays noted.
        if (known) self->_refusedLogin = reply.IsOutcomeUnknown() ? std::nullopt : std::optional(place);
        self->TellService(ServiceTypes::Local, false, "Authorization Failed", reply.ErrorCode,
                          reply.ErrorText);
    });
    TellAuthorizing(ServiceTypes::Local);
}

// ---- linking a running account ----------------------------------------------------------------------------

void VaneNetwork::Login_GooglePlay_Manual() {
    PanelDB::AddLine("gplay",
                     std::string("Register manually ") + (_loginServiceConnecting ? "RUNNING" : "-"));
    // Must come before the sign-out, which would otherwise pull the account away from an attempt
    // that is still running.
    if (_loginServiceConnecting) return;
    engine::SignInService::Instance().SignOut();
    StartRoutine(SignInToPlatform());
}

void VaneNetwork::LinkPlatformAccount(const std::string& authCode, const std::string& idToken) {
    // The running account stays signed in meanwhile: unlike `SendPlatformAccount`, this changes
    // neither the status nor `SignedInBy`.
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "loginService");
    package->AddValue("action", "connect");
    package->AddValue("service", "googlePlay");
    AddDevice(*package);
    package->AddTimeZone();
    package->AddPostValue("token", authCode);
    package->AddPostValue("token2", idToken);
    package->SharedKey = SharedKey;
    // Called when the answer arrives, so it uses the name known at that time. Without a name it
    // adds nothing, and the text reads "connected to Google Play."
    const auto named = [] {
        const std::string name = engine::SignInService::Instance().PlayerName();
        return name.empty() ? "" : " (" + Util::Foreign(name) + ")";
    };
    const auto ended = [this, named](VanePackage& reply) {
        _loginServiceConnecting = false;  // the button works again after any answer
        if (reply.Error) return;
        const engine::Json& answer = reply.ResponseJSON;
        if (answer.Has("services")) {
            // Starts from an empty set, so the server's list replaces the old one and a service
            // that it no longer names is gone. A reply without "services" leaves the old set in
            // place.
            _loginServices.emplace();
            for (const engine::Json& service : answer["services"].Elements())
                _loginServices->insert(service.TextOr(""));
        }
        // Only a result of 1 goes on to the message of success. The list of services has been
        // taken over by then, whatever the result.
        if (answer["result"].Int() != 1) return;
        // The search needs this exact spelling, in lower case, unlike the name in the request. The
        // platform is remembered for the next start only if the server lists it for the account.
        if (HasLoginService("googleplay")) RememberPlatform();
        PanelDB::AddLine("gplay", "Registered to gplay in-game");
        EndLink("Account is now connected to Google Play" + named() + ".");
    };
    // The connecting flag needs no reset here, because `ended` clears it before it looks at the
    // error.
    SendServiceRequest(package, ended, [self = engine::Ref(*this), named](VanePackage& reply) {
        if (!self) return;
        PanelDB::AddLine("gplay", "Registered to gplay in-game FAILED");
        self->EndLink("Connection to Google Play" + named() + " failed:\n" + reply.ErrorText);
    });
}

// Success and failure both end here. The event carries no result, so a subscriber who needs it has
// to ask `HasLoginService`.
void VaneNetwork::EndLink(const std::string& text) {
    NetBoxes::Message message;
    message.Title = "Connect";
    message.Text = text;
    NetBoxes::Instance().ShowMessage(message);
    SubscribeServiceIngameConnectionDone.Raise();
}
