// The account side of the network object: new accounts, logins with a password, names.
#include "engine/core/Completions.h"
#include "engine/core/Log.h"
#include "engine/data/JsonRange.h"
#include "engine/data/Preferences.h"
#include "engine/data/Unicode.h"
#include "engine/device/Device.h"
#include "engine/device/SignIn.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/text/UtilString.h"
#include "net/boxes/NetBoxes.h"
#include "net/session/VaneNetwork.h"

namespace {

// Both bounds are inclusive, so names of 3 and of 14 characters pass. The name box takes its
// character limit from LongestName too, which keeps it in step with ValidateUsername.
constexpr size_t ShortestName = 3, LongestName = 14;

// Leaves the key out altogether when the value is empty, so the request says nothing about that
// field instead of sending a blank one.
void AddFilled(VanePackage& package, std::string_view key, const std::string& value) {
    if (!value.empty()) package.AddValue(key, value);
}

// " Ann " gives start 1 and end 3, so 3 characters are kept; blanks inside the text stay. A text
// of blanks only has no start, and the test for npos keeps substr from being called with it.
std::string Trimmed(const std::string& text) {
    const size_t start = text.find_first_not_of(" \t\r\n"), end = text.find_last_not_of(" \t\r\n");
    return start == std::string::npos ? "" : text.substr(start, end - start + 1);
}

// Whether the player still needs a name: the reply has the key "noUsername", with any value.
bool LacksName(const engine::Json& reply) {
    for (const auto& [key, value] : reply.Members())
        if (key == "noUsername") return true;
    return false;
}

// Ends the request as if the server had refused it.
void RefuseUnstorable(const PackagePointer& package, VanePackage::Function ended) {
    // The error fields are filled in before the callbacks run, because the completions test
    // reply.Error and an error callback may show ErrorText. The error callback is tested first,
    // since UpdateCredentials passes none.
    engine::Completions::Post([package, ended = std::move(ended)] {
        package->Error = true;
        package->ErrorCode = "DISK";
        package->ErrorText = VaneNetwork::NoRoom;
        VaneNetwork::TellNoRoom();
        ended(*package);
        if (package->CallbackError) package->CallbackError(*package);
    });
}

}  // namespace

void VaneNetwork::AddDevice(VanePackage& package) const {
    package.AddValue("devtype", engine::EnumName(DeviceType));
    package.AddValue("devid", DeviceID);
    package.AddValue("devname", engine::Device::Name());
}

// The common way out for the register requests. `completion` is this object's own follow-up and
// also runs for a refused request, so it must test reply.Error itself; `success` and `error`
// travel with the package.
void VaneNetwork::SendRegister(const PackagePointer& package, VanePackage::Function completion,
                               VanePackage::Function success, VanePackage::Function error) {
    package->CallbackSuccess = std::move(success);
    package->CallbackError = std::move(error);
    // The completions built below capture a bare `this`. Testing `self` here keeps them from
    // running once the network object is gone.
    const auto ended = [self = engine::Ref(*this), completion = std::move(completion)](VanePackage& reply) {
        if (self && completion) completion(reply);
    };
    // An unsigned request may create a player. If this device can't store his login, he would be lost at the
    // next start: the request is refused.
    if (!package->IncludeHash && !engine::DevicePreferences().CanSave())
        RefuseUnstorable(package, ended);
    else
        Send(package, ended);
}

// Empty arguments are left out of the request, so an account can be started from the device's data
// alone. If the reply then asks for a name, InitialRegistrationCallback puts the question to the
// player.
void VaneNetwork::StartRegisterNew(const std::string& email, const std::string& userName,
                                   const std::string& password, VanePackage::Function success,
                                   VanePackage::Function error) {
    UpdateStatus(ServerStatus::registering);
    const PackagePointer package = VanePackage::Make("register", OrderKind::Once, false);
    package->AddValue("a", "initial");
    AddDevice(*package);
    AddFilled(*package, "newemail", email);
    AddFilled(*package, "newusername", userName);
    AddFilled(*package, "newpassword", password);
    package->AddTimeZone();
    const auto ended = [this](VanePackage& reply) {
        // Must be set before InitialRegistrationCallback: that may call AskUsername, which offers
        // "Use e-mail" only while SignedInBy is still SignInKind::device.
        if (!reply.Error) SignedInBy = SignInKind::password;
        InitialRegistrationCallback(reply);
    };
    SendRegister(package, ended, std::move(success), std::move(error));
}

// Adds this device to an account that exists. Password and e-mail address are sent even if empty,
// unlike the optional values of a new account.
void VaneNetwork::StartRegisterExisting(const std::string& email, const std::string& password,
                                        VanePackage::Function success, VanePackage::Function error) {
    UpdateStatus(ServerStatus::loggingIn);
    const PackagePointer package = VanePackage::Make("register", OrderKind::Once);
    package->AddValue("a", "registerNewDevice");
    AddDevice(*package);
    package->AddValue("password", password);
    package->AddValue("email", email);
    package->AddTimeZone();
    const auto ended = [this](VanePackage& reply) {
        // A refused login leaves the identity in memory and the saved one as they were.
        if (reply.Error) return;
        SignedInBy = SignInKind::password;
        ReadIdentity(reply);
        // Saved before the connection is set up, so the new identity is kept even if connecting
        // fails.
        Save();
        SetupConnection(&reply);
    };
    SendRegister(package, ended, std::move(success), std::move(error));
}

// Replaces the whole identity: an id or key that the reply lacks becomes empty. Replies that only
// change names go through ReadNames, which keeps what is missing.
void VaneNetwork::ReadIdentity(const VanePackage& package) {
    const engine::Json& reply = package.ResponseJSON;
    // The old number is kept for the Username line below, which must know whether this is still
    // the same player.
    const int32_t before = std::exchange(UserID, reply["uid"].Int());
    AccountID = reply["aid"].TextOr("");
    SharedID = reply["sid"].TextOr("");
    SharedKey = reply["skey"].TextOr("");
    const std::string typed = package.QueryValues().Get("newusername");
    // The reply's name comes first, then the typed one, then the old one if the player is the
    // same. If UserID goes from 7 to 9 and neither reply nor request has a name, Username becomes
    // empty, so player 9 does not inherit the name of player 7.
    Username = reply["uname"].TextOr(!typed.empty() ? typed : UserID == before ? Username : "");
    // Emptied if the reply has no address, so that none is carried over from another player. The
    // loop below then falls back on "newemail" of a new account or "email" of a login.
    Email = reply["email"].TextOr("");
    // Not every server repeats what the player has typed.
    for (const char* key : {"newemail", "email"})
        if (Email.empty()) Email = package.QueryValues().Get(key);
    _isUnproven = ChoosesSignIn = false;
}

void VaneNetwork::ReadServices(const engine::Json& reply) {
    // A reply without the key leaves the earlier list alone. With the key, the list is built anew,
    // so a service that is no longer named drops out.
    if (!reply.Has("services")) return;
    _loginServices.emplace();
    for (const engine::Json& service : reply["services"].Elements())
        _loginServices->insert(service.TextOr(""));
}

void VaneNetwork::InitialRegistrationCallback(VanePackage& package) {
    // Comes before the error test, because connecting has ended for a failed registration too.
    SignIn.EndConnecting();
    PanelDB::AddLine("rnet", "InitialRegistrationCallback");
    if (package.Error) return;
    const engine::Json& reply = package.ResponseJSON;
    ReadIdentity(package);
    ReadServices(reply);
    if (HasLoginService("googleplay")) VQPlayerPrefs::SetInt("android_pServiceUse", 1);
    // Without a name the connection has to wait: the answer to AskUsername goes to
    // SetInitialUsername, which calls SetupConnection once the server accepts.
    if (LacksName(reply))
        AskUsername(reply["nameSuggest"].TextOr(""));
    else
        SetupConnection(&package);
    // Runs in both cases, so the identity is stored even if the player leaves while the name box
    // is open.
    Save();
}

// ---- names ------------------------------------------------------------------------------------------------

bool VaneNetwork::ValidateUsername(std::string& name, std::string& error) {
    // Changes the caller's text, so the trimmed name is what goes on. "  Al  " becomes "Al" and is
    // refused as too short, although six characters were typed.
    name = Trimmed(name);
    const size_t length = engine::TextLength(name);
    if (length < ShortestName)
        error = "Name must be at least 3 characters";
    else if (length > LongestName)
        error = "Name must be maximum 14 characters";
    else if (!UtilStringHelper::RX_AlphaNumSpace.IsIn(name))
        error = "Name must contain only A-Z, 0-9 and space.";
    else
        return true;
    return false;
}

// Asks the first time with an empty `reason`, and again with the refused name and the server's
// reason. This repeats until a name is accepted or the player cancels.
void VaneNetwork::AskUsername(const std::string& name, const std::string& reason) {
    NetBoxes::Question question;
    question.Title = "Username";
    question.Text = "Enter the name you will be known by:";
    question.Prefilled = name;
    question.Reason = reason;
    question.CharacterLimit = static_cast<int>(LongestName);
    question.NeedsTerms = true;
    // A reason means that an earlier answer was already sent, so the player need not agree to the
    // terms again.
    question.HasAgreed = !reason.empty();
    // Without a platform this is the first thing the player is asked. With an e-mail address he can make an
    // account for several devices, or log in to his own.
    question.HasCancel = SignedInBy == SignInKind::device && !engine::SignInService::Instance().Exists();
    question.CancelLabel = "Use e-mail";
    question.Validate = ValidateUsername;
    // The inner `name` is the player's answer and hides the outer one, which was only the
    // suggestion.
    question.Done = [self = engine::Ref(*this)](bool accepted, const std::string& name) {
        if (!self) return;
        if (accepted)
            self->SetInitialUsername(name);
        else
            self->SignIn.TellService(ServiceSignIn::ServiceTypes::Local, false, "");
    };
    NetBoxes::Instance().Ask(question);
}

// Saves the names at once: the sign-in screens show them after a restart.
void VaneNetwork::ReadNames(const VanePackage& package) {
    const engine::Json& reply = package.ResponseJSON;
    const std::string typed = package.QueryValues().Get("newusername");
    // With "Ann" stored and "Bob" requested, a reply without "uname" gives "Bob"; if no new name
    // was requested, "Ann" stays.
    Username = reply["uname"].TextOr(typed.empty() ? Username : typed);
    Email = reply["email"].TextOr(Email);
    Save();
}

void VaneNetwork::SetInitialUsername(const std::string& name) {
    const PackagePointer package = VanePackage::Make("register", OrderKind::Once);
    package->AddValue("a", "updateCredentials");
    package->AddValue("devtype", engine::EnumName(DeviceType));
    package->AddValue("devid", DeviceID);
    package->AddValue("newusername", name);
    // Both callbacks test their own reference, because the check in SendRegister covers only the
    // completion, and none is passed here.
    const auto accepted = [self = engine::Ref(*this)](VanePackage& reply) {
        engine::LogInfo("USERNAME UPDATED!");
        if (!self) return;
        self->ReadNames(reply);
        self->SetupConnection(&reply);
    };
    const auto refused = [self = engine::Ref(*this), name](VanePackage& reply) {
        engine::LogInfo("USERNAME UPDATE FAILED!");
        if (!self) return;
        // An unknown outcome is tested first: without an answer, nobody can say that the server
        // refused the name.
        self->AskUsername(name, reply.IsOutcomeUnknown() ? "No answer from the game server. Please try again."
                                : reply.ErrorText.empty() ? "The game server has refused this name."
                                                          : reply.ErrorText);
    };
    SendRegister(package, nullptr, accepted, refused);
}

// An empty new value means that this value stays as it is. The current password and the stored
// address go along with the request.
void VaneNetwork::UpdateCredentials(const std::string& password, const std::string& newUserName,
                                    const std::string& newEmail, const std::string& newPassword,
                                    bool removeDevices, VanePackage::Function success) {
    const PackagePointer package = VanePackage::Make("register", OrderKind::Once);
    package->AddValue("a", "updateCredentials");
    package->AddValue("devtype", engine::EnumName(DeviceType));
    package->AddValue("devid", DeviceID);
    package->AddValue("password", password);
    package->AddValue("email", Email);
    AddFilled(*package, "newusername", newUserName);
    AddFilled(*package, "newemail", newEmail);
    AddFilled(*package, "newpassword", newPassword);
    if (removeDevices) package->AddValue("removedevices", true);
    const auto ended = [this](VanePackage& reply) {
        if (!reply.Error) ReadNames(reply);
    };
    // There is no error callback: after a failure the names stay unchanged and only the completion
    // hears of it.
    SendRegister(package, ended, std::move(success), nullptr);
}
