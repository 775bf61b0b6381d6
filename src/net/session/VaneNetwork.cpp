/*
 * Keeps the player's one network object alive across scenes, with his identity, the session's
 * status and the traffic to the server. `OnCreated` first settles which object is the instance,
 * then loads the stored identity and only then listens to the connector. Requests leave by `Send`
 * or by the session's queue, and received packages come back through `OnReply`, which can end the
 * doubt about the session and sets the clock. The ways out of a session meet in `LeaveSession`,
 * which clears its id and key in memory. `Save` alone decides what the device still holds at the
 * next start.
 */
#include "net/session/VaneNetwork.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Untold.h"
#include "engine/data/Preferences.h"
#include "engine/device/Device.h"
#include "engine/net/HttpClient.h"
#include "engine/ui/Label.h"
#include "foundation/config/ClientBaseConfig.h"
#include "foundation/device/SaveObject.h"
#include "foundation/text/Util.h"
#include "net/boxes/NetBoxes.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/session/DeviceLogins.h"

#include <algorithm>
#include <numeric>

AUTHORED(VaneNetwork, Component, GlobalSettings, Connector, ServerStatusLocation, ClearInfoOnStart, DebugText,
         GooglePlayClientID);

namespace {

constexpr const char* IdentityRecord = "rnetwork";
constexpr size_t KeptResponseTimes = 10;
constexpr double WaitForNewScene = 0.2;
constexpr double LongestFarewell = 5;  // seconds to wait at most until unsent changes are sent

}  // namespace

engine::Ref<VaneNetwork> VaneNetwork::Instance;
std::optional<LoginBehaviourType> VaneNetwork::UsedBehaviour;
int32_t VaneNetwork::ChatPingTimer = 5;

int32_t VaneNetwork::GetUserID() { return Instance ? Instance->UserID : -1; }
VaneConnectorHTTP* VaneNetwork::Http() {
    return Instance ? dynamic_cast<VaneConnectorHTTP*>(Instance->Connector.Get()) : nullptr;
}

// ---- start and end ----------------------------------------------------------------------------------------

void VaneNetwork::OnCreated() {
    // A scene that contains its own network object makes another one each time it is loaded. The
    // first one keeps its session and queue and learns of the new scene; the newcomer leaves
    // before it takes over `Instance` or subscribes to anything.
    if (Instance) {
        engine::LogInfo("A network object is there already: the new one goes");
        Instance->SceneReloaded();
        engine::Destroy(Host());
        return;
    }
    Instance = this;
    PlayerSession::Use(this);
    engine::Untold::WaitFor(*this, [this] { return _requests.IsBusy(); });
    // Only an object at the root is kept here. One with a parent lives as long as its parent does.
    if (!Host().Parent()) engine::KeepAcrossScenes(Host());
    const bool debug = engine::Device::IsDebugBuild();
    // This must come before `LoadIdentity`, or the deleted identity would already be in memory and
    // the next `Save` would write it back.
    if (debug && ClearInfoOnStart) VQPlayerPrefs::Delete(IdentityRecord);
    // A set `UsedBehaviour` wins in both kinds of build. With anything but autoLogin,
    // `LoadIdentity` reads no record and `Save` writes none, so a record that is already there
    // stays as it was.
    LoginBehaviour =
        UsedBehaviour.value_or(debug ? LoginBehaviourType::requireLogin : LoginBehaviourType::autoLogin);
    DeviceID = engine::Device::Id();
    LoadIdentity();
    // Without a connector the object is still the instance and has its identity, but `Send`
    // abandons what it is given.
    if (!Connector) return;
    Connector->Init();
    Connector->SubscribePackageReceived.Subscribe(*this, [this](VanePackage& package) { OnReply(package); });
}

void VaneNetwork::OnDestroyed() {
    CancelAllCurrentPackages();
    PlayerSession::Forget(*this);
}

void VaneNetwork::SceneReloaded() {
    _isUnproven = true;
    engine::LogInfo("The scene was loaded anew while the network is " + engine::EnumName(_status));
    if (_status == ServerStatus::connected) engine::StartRoutineFor(Host(), TellNewScene());
}

engine::Routine VaneNetwork::TellNewScene() {
    co_await engine::RealSeconds(WaitForNewScene);
    // Raised directly, because the status is still connected and `UpdateStatus` would see no
    // change and stay silent. To the new scene's subscribers it looks like a login that has just
    // succeeded. One that subscribes after the short wait misses it.
    SubscribeStatusUpdated.Raise(ServerStatus::connected, ServerStatus::loggingIn, "", "");
}

// ---- identity ---------------------------------------------------------------------------------------------

void VaneNetwork::LoadIdentity() {
    // Without a record the fields keep their defaults. `UserID` is then -1, and
    // `SetupInitialConnection` returns false.
    const auto record =
        LoginBehaviour == LoginBehaviourType::autoLogin ? SaveObject::Load(IdentityRecord) : std::nullopt;
    if (!record) return;
    UserID = record->GetInt("uid", -1);
    AccountID = record->GetString("aid");
    Username = record->GetString("uname");
    Email = record->GetString("email");
    SharedID = record->GetString("sid");
    SharedKey = record->GetString("skey");
    ChoosesSignIn = record->GetBool("out");
    // The server may have ended the stored session in the meantime, so it counts as unproven until
    // a reply to one of its requests arrives.
    _isUnproven = true;
    // Records of older clients don't contain the kind of sign-in.
    const SignInKind likely = !Email.empty()                ? SignInKind::password
                              : DeviceLogins::All().empty() ? SignInKind::none
                                                            : SignInKind::device;
    // The guess is used if "by" holds no known name. A record without "by" but with an email gives
    // password; without an email, a login stored on the device gives device, and otherwise it is
    // none.
    SignedInBy = engine::EnumFromName(record->GetString("by"), likely);
}

void VaneNetwork::Save() {
    if (LoginBehaviour == LoginBehaviourType::autoLogin) {
        // Empty values are written as well. That is how `ForgetSession` removes the session from
        // the device: "sid" and "skey" become empty, while "uid" and the names stay.
        SaveObject record(IdentityRecord);
        record.SetInt("uid", UserID);
        record.SetString("by", engine::EnumName(SignedInBy));
        record.SetBool("out", ChoosesSignIn);
        // A value that the record can't hold is left out, so that the player keeps his login.
        for (const auto& [key, value] : {std::pair("aid", &AccountID),
                                         {"uname", &Username},
                                         {"email", &Email},
                                         {"sid", &SharedID},
                                         {"skey", &SharedKey}}) {
            try {
                record.SetString(key, *value);
            } catch (const engine::Fault&) {
                engine::LogError("The identity can't keep its " + std::string(key));
            }
        }
        record.Save();
    }
    // With another kind of sign-in, `Username` belongs to an account that the device's logins
    // don't open, so it must not name one of them.
    if (SignedInBy == SignInKind::device) DeviceLogins::NameUsed(Username);
    if (!engine::DevicePreferences().Save()) TellNoRoom();
}

std::string VaneNetwork::ShownName() const {
    return Username.empty() ? "Your player" : Util::Foreign(Username);
}

void VaneNetwork::TellNoRoom() {
    NetBoxes::Message message;
    message.Title = "No Room";
    message.Text = NoRoom;
    NetBoxes::Instance().ShowMessage(message);
}

// Forgets the session; it stays stored on the device until `Save` is called.
void VaneNetwork::LeaveSession() {
    // The queue is cancelled while the session's key still exists, so that no waiting request is
    // sent without it. `_loggedIn` changes before the status does, so that a subscriber who asks
    // `IsLoggedIn` gets the new answer.
    CancelAllCurrentPackages();
    SharedID.clear();
    SharedKey.clear();
    _loggedIn = false;
    UpdateStatus(ServerStatus::disconnected);
}

// Forgets the session on the device, too. The player's identity stays stored.
void VaneNetwork::ForgetSession() {
    LeaveSession();
    Save();
}

void VaneNetwork::EndSession(const std::string& why) {
    // The device forgets the session before the box opens. Even if the game is closed without an
    // answer, the next start doesn't take up the ended session.
    ForgetSession();
    NetBoxes::Message message;
    message.EndsSession = true;
    message.Title = "Signed Out";
    message.Text = why.empty() ? "This session has ended. Please sign in again." : why;
    message.Done = [](bool) { StartAgain(); };
    NetBoxes::Instance().ShowMessage(message);
}

void VaneNetwork::DoubtSession(const std::string& why) {
    // Unlike `EndSession`, this leaves the stored session alone, because "Try again" needs it: the
    // next network object loads it from the record.
    LeaveSession();
    NetBoxes::Message message;
    message.EndsSession = true;
    message.Title = "Sign-in Refused";
    message.Text = (why.empty() ? "The game server refused your sign-in." : why) +
                   "\nTry again, or sign in with another account.";
    message.HasCancel = true;
    message.OKLabel = "Try again";
    message.CancelLabel = "Sign in";
    message.Done = [](bool triesAgain) {
        // Id and key are already empty in memory, so saving now removes them from the device and
        // the restart finds no session. `Instance` is looked up when the player answers, as the
        // object may be gone by then.
        if (!triesAgain && Instance) Instance->Save();
        StartAgain();
    };
    NetBoxes::Instance().ShowMessage(message);
}

void VaneNetwork::StartAgain() {
    // The old object has to go before the scene loads. Otherwise `OnCreated` would find it as the
    // instance and destroy the new one.
    if (Instance) engine::Destroy(Instance->Host());
    engine::Scenes::Load("maingame");
}

void VaneNetwork::LogOut() { StartRoutine(LeaveAccount(NetBoxes::Instance().ShowLoading("Logging out..."))); }

// The loading box stays until the scene is gone.
engine::Routine VaneNetwork::LeaveAccount(std::function<void()> /*uncover*/) {
    // The changes must go out while the session still has its key and queue; `ForgetSession` below
    // clears both.
    engine::Untold::TellAll();
    const double latest = engine::Clock::UnscaledTime() + LongestFarewell;
    // Waits frame by frame until nothing is under way, but not past the limit: a logout begun at
    // 100 goes on at 105 even if the server doesn't answer. The unscaled clock keeps running while
    // game time is stopped.
    while (engine::Untold::IsUnderWay() && engine::Clock::UnscaledTime() < latest)
        co_await engine::NextFrame();
    // Set before `ForgetSession`, which saves it as "out". In the other order the next start would
    // not know that the player has logged out.
    ChoosesSignIn = true;
    ForgetSession();
    StartAgain();
}

// ---- status -----------------------------------------------------------------------------------------------

void VaneNetwork::UpdateStatus(ServerStatus status, const std::string& errorCode,
                               const std::string& errorText) {
    // The new status is in place before the subscribers hear of it, so they can ask `Status` or
    // change it again. Repeating the current status raises nothing, even with another error text.
    const ServerStatus old = std::exchange(_status, status);
    if (old != status) SubscribeStatusUpdated.Raise(status, old, errorCode, errorText);
}

bool VaneNetwork::SetupInitialConnection() {
    // True means only that a player is known. With user 7 and an empty key the result is true
    // although nothing is connected, so the caller has to look at `Status`.
    if (UserID < 0) return false;
    SetupConnection();
    return true;
}

void VaneNetwork::SetupConnection(const VanePackage* package) {
    if (package && package->Error) {
        UpdateStatus(ServerStatus::disconnected, package->ErrorCode, package->ErrorText);
        return;
    }
    if (SharedID.empty() || SharedKey.empty()) return;
    _loggedIn = true;
    UpdateStatus(ServerStatus::connected);
}

// ---- requests ---------------------------------------------------------------------------------------------

void VaneNetwork::SessionSend(const PackagePointer& package) { _requests.Send(package); }

void VaneNetwork::Send(const PackagePointer& package, VanePackage::Function completion) {
    // A key that the package brings along stays. `LoginByDevice` relies on this to sign with the
    // device login's secret instead of the session's key.
    if (package->SharedKey.empty()) package->SharedKey = SharedKey;
    package->Callback = std::move(completion);
    package->AddValue("v", ClientVersion());
    if (Connector)
        Connector->Send(package);
    else
        VaneConnector::Abandon(*package);
}

void VaneNetwork::CancelAllCurrentPackages() { _requests.CancelAll(); }

// ---- replies ----------------------------------------------------------------------------------------------

bool VaneNetwork::IsUnproven(const VanePackage& package) const {
    // The "sid" is the one that was sent with the request. A late answer to an earlier session's
    // request carries another id and proves nothing about this one.
    return _isUnproven && !package.IsDataPackage && package.QueryValues().Get("sid") == SharedID;
}

void VaneNetwork::OnReply(const VanePackage& package) {
    const engine::Json& reply = package.ResponseJSON;
    if (IsUnproven(package)) _isUnproven = false;
    if (const engine::Json server = reply["svr"]; server.IsPresent())
        if (auto* label = DebugText ? DebugText->Get<engine::Label>() : nullptr)
            label->SetText(server["mem"].TextOr("") + " KB / " + server["mempeak"].TextOr("") +
                           " KB :: " + server["clients"].TextOr("") + " clients");
    _clock.Read(package);
}

engine::Clock::Ticks VaneNetwork::ServerNow() {
    return Instance ? Instance->_clock.Now() : engine::Clock::UtcNow();
}

void VaneNetwork::AddResponseTime(float seconds) {
    _responseTimes.push_back(seconds);
    // The new time goes in first, so the eleventh pushes out the oldest and the mean covers ten.
    // The list is therefore not empty at the division below.
    if (_responseTimes.size() > KeptResponseTimes) _responseTimes.pop_front();
    // The start value has to be a float. With a plain 0 the sum would be an int, and 0.2 and 0.4
    // would add up to 0 instead of 0.6.
    ResponseTimeAvg = std::accumulate(_responseTimes.begin(), _responseTimes.end(), 0.f) /
                      static_cast<float>(_responseTimes.size());
}

void VaneNetwork::CheckServerStatus() {
    const ClientBaseConfig* config = ClientBaseConfig::Instance.Get();
    if (config && config->Server == GameServer::Dev) return;
    const std::string address = VaneConnector::StatusFile(ServerStatusLocation);
    engine::LogInfo("SERVERSTATUS: " + address);
    // The reply may come after `StartAgain` has destroyed this object, so the callback holds a
    // reference that it can test, and its own copy of the address.
    engine::HttpClient::Shared().Send({.Url = address}, [self = engine::Ref(*this),
                                                         address](engine::HttpReply& reply) {
        if (!self) return;
        try {
            engine::Check(reply.IsSuccess(), "no status");
            engine::LogInfo("SERVERSTATUS: " + address + "\n" + reply.Body);
            const engine::Json status = engine::Json::Parse(reply.Body);
            // A status of 0 is a valid answer: the server is unavailable, and its own title and
            // text tell the player why. The fixed text below is for a failed request or an
            // unreadable body.
            self->RemoteServerStatus = {status["serverstatus"].Int() > 0, status["title"].TextOr(""),
                                        status["text"].TextOr("")};
        } catch (const std::exception&) {
            self->RemoteServerStatus = {false, "Game Server Unavailable",
                                        "The game server could not be contacted. Please try again later."};
        }
    });
}
