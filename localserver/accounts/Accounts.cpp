#include "accounts/Accounts.h"

#include "base/Call.h"
#include "base/Names.h"
#include "base/Secrets.h"
#include "frame/Clock.h"

#include <algorithm>
#include <cctype>

namespace {

constexpr std::size_t ShortestName = 3;
constexpr std::size_t LongestName = 14;

bool IsSame(const std::string& text, const std::string& other) {
    return std::ranges::equal(text, other, [](unsigned char letter, unsigned char one) {
        return letter == one || std::tolower(letter) == std::tolower(one);
    });
}

std::string Trim(const std::string& text) {
    const auto first = text.find_first_not_of(" \t\r\n");
    if (first == std::string::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

Json Print(const Account& account) {
    return {{"uid", account.UserID},
            {"aid", account.AccountID},
            {"name", account.Name},
            {"email", account.Email},
            {"password", account.PasswordHash},
            {"services", Json::ListOf(account.Services)},
            {"generated", int(account.IsGenerated)}};
}

Json Print(const Session& session) {
    return {{"uid", session.UserID}, {"sid", session.ID}, {"key", session.Key}, {"behind", session.Behind}};
}

Session ReadSession(const Json& entry) {
    return {int(entry["uid"].Int()), entry["sid"].Text(), entry["key"].Text(), entry["behind"].Int()};
}

}  // namespace

Accounts::Accounts(Ledger ledger) : _ledger(std::move(ledger)) {
    const Json state = _ledger.Load();
    _nextID = int(state["next"].Int(_nextID));
    for (const Json& account : state["accounts"].AsItems()) Read(account);  // as older servers kept them
    for (const auto& [userID, account] : state["players"].AsMembers()) Read(account);
    for (const auto& [device, entry] : state["devices"].AsMembers()) _devices[device] = ReadSession(entry);
    for (const auto& [userID, entry] : state["generated"].AsMembers())
        _generated[std::stoi(userID)] = ReadSession(entry);
    for (const auto& [id, entry] : state["logins"].AsMembers()) {
        _logins[id] = {int(entry["uid"].Int()), entry["secret"].Text(), {}};
        for (const auto& [time, spent] : entry["spent"].AsMembers()) _logins[id].Spent[time] = spent.Int();
    }
    for (const auto& [digest, userID] : state["proofs"].AsMembers()) _proofs[digest] = int(userID.Int());
}

void Accounts::Read(const Json& entry) {
    Account account;
    account.UserID = int(entry["uid"].Int());
    account.AccountID = entry["aid"].Text();
    account.Name = entry["name"].Text();
    account.Email = entry["email"].Text();
    account.PasswordHash = entry["password"].Text();
    account.IsGenerated = entry["generated"].Int() == 1;
    for (const Json& service : entry["services"].AsItems()) account.Services.insert(service.Text());
    _accounts[account.UserID] = account;
}

void Accounts::Save() {
    for (const int userID : _changedAccounts)
        if (const Account* account = Find(userID)) Keep("players", std::to_string(userID), Print(*account));
    _changedAccounts.clear();
    if (_changes.Size() == 0) return;
    _changes["next"] = _nextID;
    _ledger.Add(_changes);
    _changes = Json::Object();
}

Account& Accounts::Create(const std::string& name, const std::string& email, const std::string& password) {
    Account account;
    if (!name.empty()) Rename(account, name);
    if (!email.empty()) ChangeEmail(account, email);
    if (!password.empty()) ChangePassword(account, password);
    account.UserID = _nextID++;
    account.AccountID = RandomHex(6);
    _changedAccounts.insert(account.UserID);
    return _accounts[account.UserID] = account;
}

Account* Accounts::Find(int userID) {
    const auto found = _accounts.find(userID);
    return found == _accounts.end() ? nullptr : &found->second;
}

const Account* Accounts::Find(int userID) const {
    const auto found = _accounts.find(userID);
    return found == _accounts.end() ? nullptr : &found->second;
}

Account* Accounts::FindByName(const std::string& name) {
    for (auto& [userID, account] : _accounts)
        if (!account.Name.empty() && Names::AreSame(account.Name, name)) return &account;
    return nullptr;
}

Account* Accounts::FindSignedUp(const std::string& name, const std::string& email,
                                const std::string& password) {
    Account* account = email.empty() || password.empty() ? nullptr : FindByName(Trim(name));
    const bool isHis =
        account && IsSame(account->Email, Trim(email)) && IsPassword(password, account->PasswordHash);
    return isHis ? account : nullptr;
}

Account& Accounts::FindByPassword(const std::string& email, const std::string& password) {
    const std::string wanted = Trim(email);
    for (auto& [userID, account] : _accounts) {
        if (account.Email.empty() || !IsSame(account.Email, wanted)) continue;
        if (IsPassword(password, account.PasswordHash)) return account;
    }
    throw Refusal("LOGIN", "The e-mail address or the password is wrong.");
}

void Accounts::Rename(Account& account, const std::string& wanted) {
    const std::string name = Names::Tidy(wanted);
    const bool isPlain =
        std::ranges::all_of(name, [](unsigned char letter) { return std::isalnum(letter) || letter == ' '; });
    if (name.size() < ShortestName || name.size() > LongestName || !isPlain)
        throw Refusal("NAME", "A name has 3 to 14 letters, digits and blanks.");
    const Account* holder = FindByName(name);
    if ((holder && holder->UserID != account.UserID) || Names::AreSame(name, Names::OfServer))
        throw Refusal("NAME", "This name is already taken.");
    account.Name = name;
    _changedAccounts.insert(account.UserID);
}

void Accounts::ChangeEmail(Account& account, const std::string& wanted) {
    const std::string email = Trim(wanted);
    const auto at = email.find('@');
    if (at == 0 || at == std::string::npos || at + 1 == email.size() || email.find(' ') != std::string::npos)
        throw Refusal("EMAIL", "This is not an e-mail address.");
    for (const auto& [userID, other] : _accounts)
        if (userID != account.UserID && IsSame(other.Email, email))
            throw Refusal("EMAIL", "This e-mail address already has an account.");
    account.Email = email;
    _changedAccounts.insert(account.UserID);
}

void Accounts::ChangePassword(Account& account, const std::string& password) {
    account.PasswordHash = HashPassword(password);
    _changedAccounts.insert(account.UserID);
}

bool Session::HasSent(const Call& call, const char* time) const {
    const bool isOld = call.Has(time) && call.Int(time) + Behind < Clock().Now() - LongestWay;
    return !isOld && call.IsSignedWith(Key);
}

Session Accounts::SignIn(const Account& account, const std::string& deviceID, std::int64_t time) {
    const std::int64_t now = Clock().Now();
    const Session session{account.UserID, RandomHex(16), RandomHex(32), time > 0 ? now - time : 0, now};
    if (account.IsGenerated) return KeepGenerated(session);
    Keep("devices", deviceID, Print(session));
    return _devices[deviceID] = session;
}

bool Accounts::HasSignedInSince(const std::string& deviceID, std::int64_t time) const {
    const Session* last = SessionOfDevice(deviceID);
    return last && last->Since + Session::LongestWay >= Clock().Now() && time < last->Since - last->Behind;
}

const Session* Accounts::SessionOfDevice(const std::string& deviceID) const {
    const auto found = _devices.find(deviceID);
    return found == _devices.end() ? nullptr : &found->second;
}

const Session* Accounts::FindSession(int userID, const std::string& sessionID) const {
    for (const auto& [device, session] : _devices)
        if (session.UserID == userID && IsSameSecret(session.ID, sessionID)) return &session;
    return FindGenerated(userID, sessionID);
}

std::vector<Session> Accounts::SessionsOf(int userID) const {
    std::vector<Session> sessions;
    for (const auto& [device, session] : _devices)
        if (session.UserID == userID) sessions.push_back(session);
    return sessions;
}

void Accounts::SignOutOtherDevices(int userID, const std::string& deviceID) {
    std::erase_if(_devices, [&](const auto& entry) {
        const bool isOther = entry.second.UserID == userID && entry.first != deviceID;
        if (isOther) Keep("devices", entry.first, {});
        return isOther;
    });
}

const Session* Accounts::FindByKey(const std::function<bool(const std::string& key)>& isIt) const {
    // Whoever has just been created asks for a session at once.
    for (auto entry = _generated.rbegin(); entry != _generated.rend(); ++entry)
        if (isIt(entry->second.Key)) return &entry->second;
    return nullptr;
}

const Session* Accounts::FindGenerated(int userID, const std::string& sessionID) const {
    const auto found = _generated.find(userID);
    return found != _generated.end() && IsSameSecret(found->second.ID, sessionID) ? &found->second : nullptr;
}

const Session& Accounts::RenewGenerated(int userID) {
    Session renewed = _generated.at(userID);
    renewed.ID = RandomHex(16);
    return KeepGenerated(std::move(renewed));
}

const Session& Accounts::KeepGenerated(Session session) {
    Keep("generated", std::to_string(session.UserID), Print(session));
    return _generated[session.UserID] = std::move(session);
}

DeviceLogin Accounts::CreateDeviceLogin(const Account& account) {
    DeviceLogin login{RandomHex(16), RandomHex(32)};
    _logins[login.ID] = {account.UserID, login.Secret, {}};
    Keep("logins", login.ID, {{"uid", account.UserID}, {"secret", login.Secret}});
    return login;
}

Account* Accounts::FindByDeviceLogin(const std::string& loginID, std::string& secret) {
    const auto found = _logins.find(loginID);
    if (found == _logins.end()) return nullptr;
    secret = found->second.Secret;
    return Find(found->second.UserID);
}

bool Accounts::SpendDeviceLogin(const std::string& loginID, const std::string& time) {
    constexpr const char* EndOfTime = "2147483647";  // where a clock that is far ahead stands still
    const std::int64_t now = Clock().Now();
    const auto [spent, isNew] = _logins.at(loginID).Spent.emplace(time, now);
    if (isNew) _changes["logins"][loginID]["spent"][time] = now;
    return spent->second + Session::LongestWay >= now || time == EndOfTime;
}

Account* Accounts::FindByProof(const std::string& proof) {
    const auto found = _proofs.find(Sha256(proof));
    return found == _proofs.end() ? nullptr : Find(found->second);
}

void Accounts::LinkProof(Account& account, const std::string& service, const std::string& proof) {
    const std::string digest = Sha256(proof);
    _proofs[digest] = account.UserID;
    Keep("proofs", digest, account.UserID);
    account.Services.insert(service);
    _changedAccounts.insert(account.UserID);
}
