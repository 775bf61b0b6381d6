#include "accounts/Register.h"

#include "accounts/Accounts.h"
#include "accounts/Passwords.h"
#include "base/Names.h"
#include "base/Secrets.h"

namespace {

Json SignedIn(Accounts& accounts, const Account& account, const Call& call) {
    const Session session = accounts.SignIn(account, call.Text("devid"), call.Int("ts"));
    return {{"uid", account.UserID}, {"aid", account.AccountID}, {"sid", session.ID},
            {"skey", session.Key},   {"uname", account.Name},    {"email", account.Email}};
}

// The reply to a sign-up, or to a login by device or service. A player without a name is asked for one.
Json Welcome(Accounts& accounts, const Account& account, const Call& call) {
    Json reply = SignedIn(accounts, account, call);
    reply["services"] = Json::ListOf(account.Services);
    if (account.Name.empty()) {
        reply["noUsername"] = 1;
        // If the name with the player's id is taken, tries random numbers: counting up could take long.
        constexpr int Numbers = 10'000'000;  // with more digits the name would be too long
        int number = account.UserID;
        while (accounts.FindByName("Warden " + std::to_string(number)))
            number = int(RandomNumber() % Numbers);
        reply["nameSuggest"] = "Warden " + std::to_string(number);
    }
    return reply;
}

// Changes all or, after a refusal, nothing. Empty texts leave the old value.
void ChangeCredentials(Accounts& accounts, Account& account, const Call& call) {
    const std::string name = call.Text("newusername"), email = call.Text("newemail"),
                      password = call.Text("newpassword");
    Account changed = account;
    if (!name.empty()) accounts.Rename(changed, name);
    if (!email.empty()) accounts.ChangeEmail(changed, email);
    if (!password.empty()) accounts.ChangePassword(changed, password);
    account = changed;
}

Json CreateAccount(Accounts& accounts, const Call& call) {
    const std::string name = call.Text("newusername"), email = call.Text("newemail"),
                      password = call.Text("newpassword"), device = call.Text("devid");
    const bool isGenerated = call.Text("trt") == "1";  // generated players share a device
    if (const Account* own = accounts.FindSignedUp(call)) return Welcome(accounts, *own, call);
    if (Account* own = isGenerated ? nullptr : accounts.FindUnentered(device)) {
        ChangeCredentials(accounts, *own, call);
        return Welcome(accounts, *own, call);
    }
    Account& account = accounts.Create(name, email, password);
    account.IsGenerated = isGenerated;
    if (!isGenerated) accounts.NoteMade(account.UserID);
    return Welcome(accounts, account, call);
}

// For generated players. The request names no player: the key of its signature tells which one sent it.
Json StartSession(Accounts& accounts, const Call& call) {
    constexpr std::size_t LongestRequest = 1000;  // bytes: its signature is checked with many keys
    const Session* session =
        call.SignedText.size() > LongestRequest
            ? nullptr
            : accounts.FindByKey([&](const std::string& key) { return call.IsSignedWith(key); });
    if (!session) throw Refusal("SESSION", "This session has ended. Please sign in again.");
    return {{"seskey", accounts.RenewGenerated(session->UserID).ID}};
}

Json SignInWithPassword(Accounts& accounts, const Call& call) {
    return SignedIn(accounts, accounts.FindByPassword(call), call);
}

Json SignInWithDevice(Accounts& accounts, const Call& call) {
    if (call.Has("lServiceID")) {
        std::string secret;
        const Account* account = accounts.FindByDeviceLogin(call.Text("lServiceID"), secret);
        if (!account || !call.IsSignedWith(secret))
            throw Refusal("DEVICE", "This device is not known to the game server.");
        accounts.SpendDeviceLogin(call);
        Json reply = Welcome(accounts, *account, call);
        // Linked services are left out: the client would try to sign in with them first at every start.
        reply["services"] = Json::List();
        return reply;
    }
    const Account& account = accounts.Create({}, {}, {});
    Json reply = Welcome(accounts, account, call);
    const DeviceLogin login = accounts.CreateDeviceLogin(account);
    reply["lServiceID"] = login.ID;
    reply["lServiceKey"] = login.Secret;
    return reply;
}

// What a sign-in service has handed to the player, as one text.
std::string Proof(const Call& call, const std::string& service) {
    std::string proof;
    for (const char* key : {"token2", "token"})
        if (proof.empty()) proof = call.FormText(key);
    if (proof.empty() && !call.Text("sig").empty()) proof = call.Text("playerID") + "|" + call.Text("sig");
    if (proof.empty()) throw Refusal("SERVICE", "The sign-in service has not confirmed who you are.");
    return service + "|" + proof;
}

std::string ServiceName(const Call& call) {
    const std::string service = call.Text("service");
    if (service == "googlePlay") return "googleplay";
    if (service == "gameCenter") return "gamecenter";
    throw Refusal("SERVICE", "This sign-in service is not known.");
}

Json SignInWithService(Accounts& accounts, const Call& call) {
    if (call.Text("service") == "device") return SignInWithDevice(accounts, call);
    const std::string service = ServiceName(call);
    const std::string proof = Proof(call, service);
    Account* account = accounts.FindByProof(proof);
    if (!account) {
        account = &accounts.Create({}, {}, {});
        accounts.LinkProof(*account, service, proof);
    }
    return Welcome(accounts, *account, call);
}

Json UpdateCredentials(Accounts& accounts, const Call& call) {
    const Session* session = &accounts.Check(accounts.SessionOfDevice(call.Text("devid")), call);
    Account* account = accounts.Find(session->UserID);
    accounts.NoteChange(call.Text("devid"), call.Int("ts"));
    const std::string name = call.Text("newusername"), email = call.Text("newemail"),
                      password = call.Text("newpassword");
    // If there is a password, it is needed for all changes but a first name alone.
    const bool isFirstName = account->Name.empty() && email.empty() && password.empty();
    if (!isFirstName && !account->PasswordHash.empty() &&
        !accounts.Opens(account, call.Text("password"), call))
        throw Refusal("LOGIN", "The password is wrong.");

    // If the reply was lost, the player is asked for his name again, and may choose another one.
    const bool isNamed = !account->Name.empty() && !session->IsBeingNamed(call.Int("ts"));
    if (!name.empty() && isNamed && !Names::AreSame(name, account->Name))
        throw Refusal("NAME",
                      "Your name is already " + account->Name + ". You can change it in Options for gems.");

    ChangeCredentials(accounts, *account, call);
    if (call.Text("removedevices") == "1") accounts.SignOutOtherDevices(account->UserID, call.Text("devid"));
    return {{"uname", account->Name}, {"email", account->Email}};
}

}  // namespace

std::vector<Password> PasswordsOf(const Accounts& accounts, const Call& call) {
    std::vector<Password> passwords;
    const std::string action = call.Text("a"), typed = call.Text("password"), next = call.Text("newpassword"),
                      name = call.Text("newusername"), email = call.Text("newemail");
    const auto compare = [&](const std::string& password, const Account* account) {
        if (password.empty() || !accounts.MayGuess(call)) return;
        const bool hasOne = account && !account->PasswordHash.empty();
        for (const std::string& spelling : SpellingsOf(password))
            passwords.push_back({spelling, hasOne ? account->PasswordHash : "nobody$"});
    };
    const Session* session = accounts.SessionOfDevice(call.Text("devid"));
    const Account* own = session ? accounts.Find(session->UserID) : nullptr;
    if (action == "registerNewDevice") {
        compare(typed, accounts.FindByEmail(call.Text("email")));
        return passwords;
    }
    const bool isUpdate = action == "updateCredentials" && session && session->HasSent(call);
    if (!isUpdate && action != "initial") return passwords;
    if (isUpdate) compare(typed, own);
    if (next.empty()) return passwords;
    if (accounts.MayHave(own ? own->UserID : 0, name, email)) passwords.push_back({TidyPassword(next), ""});
    // After a lost reply the player signs up again, though his account exists already.
    const Account* known = isUpdate ? nullptr : accounts.FindByEmail(email);
    if (known && known == accounts.FindByName(name)) compare(next, known);
    return passwords;
}

Json AnswerRegister(Accounts& accounts, const Call& call) {
    // A session is stored under its device's id.
    if (call.Text("devid").empty())
        throw Refusal("DEVICE", "The device has not said which one it is.", Refusal::Shown::No);
    const std::string action = call.Text("a");
    const bool signsIn = action != "updateCredentials" && action != "startSession";
    // Generated players share a device, and sign in side by side.
    if (signsIn && call.Text("trt") != "1") accounts.CheckIsLatest(call);
    Json reply;
    if (action == "initial")
        reply = CreateAccount(accounts, call);
    else if (action == "registerNewDevice")
        reply = SignInWithPassword(accounts, call);
    else if (action == "updateCredentials")
        reply = UpdateCredentials(accounts, call);
    else if (action == "startSession")
        reply = StartSession(accounts, call);
    else if (action == "loginService")
        reply = SignInWithService(accounts, call);
    else
        throw Refusal("REQUEST", "The game server does not know this request.");
    return reply;
}

Json LinkService(Accounts& accounts, const Call& call) {
    const Session& session = accounts.Check(accounts.SessionOfDevice(call.Text("devid")), call);
    Account* account = accounts.Find(session.UserID);
    const std::string service = ServiceName(call);
    const std::string proof = Proof(call, service);
    const Account* holder = accounts.FindByProof(proof);
    if (holder && holder != account) throw Refusal("SERVICE", "Another account is linked to this player.");
    accounts.LinkProof(*account, service, proof);
    return {{"result", 1}, {"services", Json::ListOf(account->Services)}};
}
