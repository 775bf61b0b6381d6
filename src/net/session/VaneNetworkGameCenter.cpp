// Signs the player in by his platform account, which a signature of the platform proves.
#include "engine/core/Log.h"
#include "engine/data/Base64.h"
#include "engine/device/SignedPlayer.h"
#include "net/session/VaneNetwork.h"

namespace {

// A failed sign-in and a failed proof are both reported under this title; the place tells them
// apart.
constexpr auto ReportTitle = "GameCenter Connect";

}  // namespace

void VaneNetwork::Login_GameCenter() {
    engine::LogInfo("Login to GameCenter");
    // Allows one registration. `ProveGameCenterPlayer` uses it up when the proof has arrived.
    _serviceAuthenticationInProgress = true;
    TellService(ServiceTypes::Provider, true, "<size=-30>Game Center</size>\nConnecting");
    AuthenticateGameCenter();
}

// A retry doesn't set `_serviceAuthenticationInProgress` again. A failed attempt leaves it set, so
// the retry can still register; once a proof has been sent, a further one ends with a log line.
void VaneNetwork::LoginRetry_GameCenter() { StartRoutine(RetryGameCenter()); }

engine::Routine VaneNetwork::RetryGameCenter() {
    co_await engine::RealSeconds(2);
    AuthenticateGameCenter();
}

void VaneNetwork::AuthenticateGameCenter() {
    engine::SignedPlayerService& service = engine::SignedPlayerService::Instance();
    // A player who is already signed in needs only the proof.
    if (service.IsSignedIn()) return ProveGameCenterPlayer();
    service.SignIn([self = engine::Ref(*this)](const engine::SignedPlayerService::Answer& answer) {
        if (!self) return;
        // Asked before the real answer is looked at, so a test can turn even a success into a
        // cancelled sign-in.
        if (self->FailsOnPurpose())
            self->PlatformFailed(ReportTitle, "GC Auth Fail", 2, "SIGN_IN_CANCELLED");
        else if (answer.Success)
            self->ProveGameCenterPlayer();
        else
            self->PlatformFailed(ReportTitle, "GC Auth Fail", answer.ErrorCode, answer.ErrorText);
    });
}

void VaneNetwork::ProveGameCenterPlayer() {
    engine::SignedPlayerService::Instance().Prove([self = engine::Ref(*this)](
                                                      const engine::SignedPlayerService::Proof& proof) {
        if (!self) return;
        // A failed proof leaves the flag alone. Otherwise the exchange reads and clears it in one
        // step, so if two proofs arrive for one login, the first registers and the second is
        // skipped.
        if (!proof.Result.Success)
            self->PlatformFailed(ReportTitle, "GC Sig Fail", proof.Result.ErrorCode, proof.Result.ErrorText);
        else if (std::exchange(self->_serviceAuthenticationInProgress, false))
            self->SendGameCenterAccount(proof);
        else
            engine::LogInfo("SKIPPING SERVER AUTHORIZATION");
    });
}

void VaneNetwork::SendGameCenterAccount(const engine::SignedPlayerService::Proof& proof) {
    const engine::SignedPlayerService& service = engine::SignedPlayerService::Instance();
    const std::string time = std::to_string(proof.Time);
    engine::LogInfo("Signature of " + service.PlayerID() + " from " + proof.PublicKeyUrl + " at " + time);
    UpdateStatus(ServerStatus::registering);
    const PackagePointer package = VanePackage::Make("register", OrderKind::SignIn, false);
    package->AddValue("a", "loginService");
    package->AddValue("service", "gameCenter");
    AddDevice(*package);
    package->AddValue("username", service.Alias());
    package->AddValue("url", proof.PublicKeyUrl);
    package->AddValue("playerID", service.PlayerID());
    package->AddValue("time", time);
    package->AddValue("salt", engine::Base64(proof.Salt));
    package->AddValue("sig", engine::Base64(proof.Signature));
    package->AddTimeZone();
    // The kind of sign-in is set before the shared callback runs, which thus finds it up to date.
    // After an error the old kind stays, but the callback still gets the reply.
    const auto ended = [this](VanePackage& reply) {
        if (!reply.Error) SignedInBy = SignInKind::platform;
        InitialRegistrationCallback(reply);
    };
    SendServiceRequest(package, ended, AuthorizationFailed());
    TellAuthorizing(ServiceTypes::Provider);
}
