#include "accounts/Accounts.h"

#include "base/Call.h"
#include "base/Secrets.h"

#include <algorithm>
#include <cctype>

namespace {

constexpr std::size_t ShortestName = 3;
constexpr std::size_t LongestName = 14;

std::string Lower(std::string text) {
    std::ranges::transform(text, text.begin(),
                           [](unsigned char letter) { return char(std::tolower(letter)); });
    return text;
}

std::string Trim(const std::string& text) {
    const auto first = text.find_first_not_of(" \t\r\n");
    if (first == std::string::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

}  // namespace

Accounts::Accounts(Document document) : _document(std::move(document)) {
    const Json state = _document.Load();
    _nextID = int(state["next"].Int(_nextID));
    for (const Json& entry : state["accounts"].AsItems()) {
        Account account;
        account.UserID = int(entry["uid"].Int());
        account.AccountID = entry["aid"].Text();
        account.Name = entry["name"].Text();
        account.Email = entry["email"].Text();
        account.PasswordHash = entry["password"].Text();
        for (const Json& service : entry["services"].AsItems()) account.Services.insert(service.Text());
        _accounts[account.UserID] = account;
    }
    for (const auto& [device, entry] : state["devices"].AsMembers())
        _devices[device] = {int(entry["uid"].Int()), entry["sid"].Text(), entry["key"].Text()};
    for (const auto& [id, entry] : state["logins"].AsMembers())
        _logins[id] = {int(entry["uid"].Int()), entry["secret"].Text()};
    for (const auto& [digest, userID] : state["proofs"].AsMembers()) _proofs[digest] = int(userID.Int());
}

void Accounts::Save() {
    Json state{{"next", _nextID}, {"accounts", Json::List()}};
    for (const auto& [userID, account] : _accounts)
        state["accounts"].Add({{"uid", userID},
                               {"aid", account.AccountID},
                               {"name", account.Name},
                               {"email", account.Email},
                               {"password", account.PasswordHash},
                               {"services", Json::ListOf(account.Services)}});
    for (const auto& [device, session] : _devices)
        state["devices"][device] = {{"uid", session.UserID}, {"sid", session.ID}, {"key", session.Key}};
    for (const auto& [id, login] : _logins)
        state["logins"][id] = {{"uid", login.UserID}, {"secret", login.Secret}};
    for (const auto& [digest, userID] : _proofs) state["proofs"][digest] = userID;
    _document.Save(state);
}

Account& Accounts::Create(const std::string& name, const std::string& email, const std::string& password) {
    Account account;
    if (!name.empty()) Rename(account, name);
    if (!email.empty()) ChangeEmail(account, email);
    if (!password.empty()) ChangePassword(account, password);
    account.UserID = _nextID++;
    account.AccountID = RandomHex(6);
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
        if (!account.Name.empty() && Lower(account.Name) == Lower(name)) return &account;
    return nullptr;
}

Account& Accounts::FindByPassword(const std::string& email, const std::string& password) {
    for (auto& [userID, account] : _accounts) {
        if (account.Email.empty() || Lower(account.Email) != Lower(Trim(email))) continue;
        if (IsPassword(password, account.PasswordHash)) return account;
    }
    throw Refusal("LOGIN", "The e-mail address or the password is wrong.");
}

void Accounts::Rename(Account& account, const std::string& wanted) {
    const std::string name = Trim(wanted);
    const bool isPlain =
        std::ranges::all_of(name, [](unsigned char letter) { return std::isalnum(letter) || letter == ' '; });
    if (name.size() < ShortestName || name.size() > LongestName || !isPlain)
        throw Refusal("NAME", "A name has 3 to 14 letters, digits and blanks.");
    const Account* holder = FindByName(name);
    if (holder && holder->UserID != account.UserID) throw Refusal("NAME", "This name is already taken.");
    account.Name = name;
}

void Accounts::ChangeEmail(Account& account, const std::string& wanted) {
    const std::string email = Trim(wanted);
    const auto at = email.find('@');
    if (at == 0 || at == std::string::npos || at + 1 == email.size() || email.find(' ') != std::string::npos)
        throw Refusal("EMAIL", "This is not an e-mail address.");
    for (const auto& [userID, other] : _accounts)
        if (userID != account.UserID && Lower(other.Email) == Lower(email))
            throw Refusal("EMAIL", "This e-mail address already has an account.");
    account.Email = email;
}

void Accounts::ChangePassword(Account& account, const std::string& password) {
    account.PasswordHash = HashPassword(password);
}

Session Accounts::SignIn(const Account& account, const std::string& deviceID) {
    return _devices[deviceID] = {account.UserID, RandomHex(16), RandomHex(32)};
}

const Session* Accounts::SessionOfDevice(const std::string& deviceID) const {
    const auto found = _devices.find(deviceID);
    return found == _devices.end() ? nullptr : &found->second;
}

const Session* Accounts::FindSession(int userID, const std::string& sessionID) const {
    for (const auto& [device, session] : _devices)
        if (session.UserID == userID && IsSameSecret(session.ID, sessionID)) return &session;
    return nullptr;
}

std::vector<Session> Accounts::SessionsOf(int userID) const {
    std::vector<Session> sessions;
    for (const auto& [device, session] : _devices)
        if (session.UserID == userID) sessions.push_back(session);
    return sessions;
}

void Accounts::SignOutOtherDevices(int userID, const std::string& deviceID) {
    std::erase_if(_devices, [&](const auto& entry) {
        return entry.second.UserID == userID && entry.first != deviceID;
    });
}

DeviceLogin Accounts::CreateDeviceLogin(const Account& account) {
    DeviceLogin login{RandomHex(16), RandomHex(32)};
    _logins[login.ID] = {account.UserID, login.Secret};
    return login;
}

Account* Accounts::FindByDeviceLogin(const std::string& loginID, std::string& secret) {
    const auto found = _logins.find(loginID);
    if (found == _logins.end()) return nullptr;
    secret = found->second.Secret;
    return Find(found->second.UserID);
}

Account* Accounts::FindByProof(const std::string& proof) {
    const auto found = _proofs.find(Sha256(proof));
    return found == _proofs.end() ? nullptr : Find(found->second);
}

void Accounts::LinkProof(Account& account, const std::string& service, const std::string& proof) {
    _proofs[Sha256(proof)] = account.UserID;
    account.Services.insert(service);
}
