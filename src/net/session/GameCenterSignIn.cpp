#include "net/session/GameCenterSignIn.h"

#include "engine/core/Log.h"
#include "engine/data/Base64.h"
#include "net/session/VaneNetwork.h"

namespace {

constexpr auto ReportTitle = "GameCenter Connect";

}  // namespace

void GameCenterSignIn::Login_GameCenter() {
    engine::LogInfo("Login to GameCenter");
    _isUnderWay = true;
    _network.SignIn.TellService(ServiceSignIn::ServiceTypes::Provider, true,
                                "<size=-30>Game Center</size>\nConnecting");
    Authenticate();
}

void GameCenterSignIn::LoginRetry_GameCenter() { _network.StartRoutine(Retry()); }

engine::Routine GameCenterSignIn::Retry() {
    co_await engine::RealSeconds(2);
    Authenticate();
}

void GameCenterSignIn::Authenticate() {
    engine::SignedPlayerService& service = engine::SignedPlayerService::Instance();
    if (service.IsSignedIn()) return ProvePlayer();
    service.SignIn([this,
                    network = engine::Ref(_network)](const engine::SignedPlayerService::Answer& answer) {
        if (!network) return;
        if (_network.SignIn.FailsOnPurpose())
            _network.SignIn.PlatformFailed(ReportTitle, "GC Auth Fail", 2, "SIGN_IN_CANCELLED");
        else if (answer.Success)
            ProvePlayer();
        else
            _network.SignIn.PlatformFailed(ReportTitle, "GC Auth Fail", answer.ErrorCode, answer.ErrorText);
    });
}

void GameCenterSignIn::ProvePlayer() {
    engine::SignedPlayerService::Instance().Prove(
        [this, network = engine::Ref(_network)](const engine::SignedPlayerService::Proof& proof) {
            if (!network) return;
            if (!proof.Result.Success)
                _network.SignIn.PlatformFailed(ReportTitle, "GC Sig Fail", proof.Result.ErrorCode,
                                               proof.Result.ErrorText);
            else if (std::exchange(_isUnderWay, false))
                SendAccount(proof);
            else
                engine::LogInfo("SKIPPING SERVER AUTHORIZATION");
        });
}

void GameCenterSignIn::SendAccount(const engine::SignedPlayerService::Proof& proof) {
    const engine::SignedPlayerService& service = engine::SignedPlayerService::Instance();
    const std::string time = std::to_string(proof.Time);
    engine::LogInfo("Signature of " + service.PlayerID() + " from " + proof.PublicKeyUrl + " at " + time);
    _network.UpdateStatus(ServerStatus::registering);
    const PackagePointer package = VanePackage::Make("register", OrderKind::SignIn, false);
    package->AddValue("a", "loginService");
    package->AddValue("service", "gameCenter");
    _network.AddDevice(*package);
    package->AddValue("username", service.Alias());
    package->AddValue("url", proof.PublicKeyUrl);
    package->AddValue("playerID", service.PlayerID());
    package->AddValue("time", time);
    package->AddValue("salt", engine::Base64(proof.Salt));
    package->AddValue("sig", engine::Base64(proof.Signature));
    package->AddTimeZone();
    const auto ended = [this](VanePackage& reply) {
        if (!reply.Error) _network.SignedInBy = SignInKind::platform;
        _network.InitialRegistrationCallback(reply);
    };
    _network.SignIn.SendServiceRequest(package, ended, _network.SignIn.AuthorizationFailed());
    _network.SignIn.TellAuthorizing(ServiceSignIn::ServiceTypes::Provider);
}
