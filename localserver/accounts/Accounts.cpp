#include "accounts/Accounts.h"

#include "base/Call.h"
#include "base/Names.h"
#include "base/Secrets.h"
#include "frame/Clock.h"

#include <algorithm>
#include <cctype>
#include <ranges>

namespace {

constexpr std::size_t ShortestName = 3;
constexpr std::size_t LongestName = 14;
constexpr int MostGuesses = 10;
constexpr std::int64_t TimeOfGuesses = 60;

bool IsSame(const std::string& text, const std::string& other) {
    return std::ranges::equal(text, other, [](unsigned char letter, unsigned char one) {
        return letter == one || std::tolower(letter) == std::tolower(one);
    });
}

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

Json PrintAccount(const Account& account) {
    return {{"aid", account.AccountID},
            {"name", account.Name},
            {"email", account.Email},
            {"password", account.PasswordHash},
            {"services", Json::ListOf(account.Services)},
            {"generated", int(account.IsGenerated)}};
}

Account ReadAccount(const int& userID, const Json& kept) {
    Account account;
    account.UserID = userID;
    account.AccountID = kept["aid"].Text();
    account.Name = kept["name"].Text();
    account.Email = kept["email"].Text();
    account.PasswordHash = kept["password"].Text();
    account.IsGenerated = kept["generated"].Int() == 1;
    for (const Json& service : kept["services"].AsItems()) account.Services.insert(service.Text());
    return account;
}

Json PrintSession(const Session& session) {
    return {{"uid", session.UserID}, {"sid", session.ID}, {"key", session.Key}, {"behind", session.Behind}};
}

template <class Key>
Session ReadSession(const Key&, const Json& kept) {
    return {int(kept["uid"].Int()), kept["sid"].Text(), kept["key"].Text(), kept["behind"].Int()};
}

}  // namespace

Accounts::Accounts(Vault& vault)
    : _accounts(vault, "accounts", ReadAccount, PrintAccount),
      _devices(vault, "devices", ReadSession, PrintSession),
      _generated(vault, "generated", ReadSession, PrintSession),
      _logins(
          vault, "logins",
          [](const std::string&, const Json& kept) {
              StoredLogin login{int(kept["uid"].Int()), kept["secret"].Text(), {}};
              for (const auto& [time, spent] : kept["spent"].AsMembers()) login.Spent[time] = spent.Int();
              return login;
          },
          [](const StoredLogin& login) {
              Json kept{{"uid", login.UserID}, {"secret", login.Secret}};
              for (const auto& [time, spent] : login.Spent) kept["spent"][time] = spent;
              return kept;
          }),
      _proofs(
          vault, "proofs", [](const std::string&, const Json& kept) { return int(kept.Int()); },
          [](const int& userID) { return Json(userID); }) {
    for (const auto& [userID, account] : _accounts.All()) {
        Avoid(userID);
        if (!account.Email.empty()) _byEmail[Lower(account.Email)] = userID;
    }
}

void Accounts::Avoid(int userID) { _nextID = std::max(_nextID, userID + 1); }

Account& Accounts::Create(const std::string& name, const std::string& email, const std::string& password) {
    Account account;
    if (!name.empty()) Rename(account, name);
    if (!email.empty()) ChangeEmail(account, email);
    if (!password.empty()) ChangePassword(account, password);
    if (_nextID >= _reserved.first && _nextID < _reserved.second) _nextID = _reserved.second;
    account.UserID = _nextID++;
    account.AccountID = RandomHex(6);
    if (!account.Email.empty()) _byEmail[Lower(account.Email)] = account.UserID;
    return _accounts.Put(account.UserID, account);
}

const Account* Accounts::FindByName(const std::string& name) const {
    for (const auto& [userID, account] : _accounts.All())
        if (!account.Name.empty() && Names::AreSame(account.Name, name)) return &account;
    return nullptr;
}

const Account* Accounts::FindSignedUp(const std::string& name, const std::string& email,
                                      const std::string& password) const {
    const Account* account = email.empty() || password.empty() ? nullptr : FindByName(Trim(name));
    const bool isHis =
        account && IsSame(account->Email, Trim(email)) && IsPassword(password, account->PasswordHash);
    return isHis ? account : nullptr;
}

const Account* Accounts::FindByEmail(const std::string& email) const {
    const std::string wanted = Trim(email);
    const auto found = wanted.empty() ? _byEmail.end() : _byEmail.find(Lower(wanted));
    const Account* account = found == _byEmail.end() ? nullptr : Find(found->second);
    return account && IsSame(account->Email, wanted) ? account : nullptr;
}

bool Accounts::MayGuess(const std::string& email) const {
    const auto guesses = _guesses.find(Lower(Trim(email)));
    return guesses == _guesses.end() || guesses->second.Wrong < MostGuesses ||
           guesses->second.Since + TimeOfGuesses < Clock().Now();
}

const Account& Accounts::FindByPassword(const std::string& email, const std::string& password) {
    if (!MayGuess(email))
        throw Refusal("LOGIN", "Too many wrong passwords. Please wait a minute and try again.");
    const Account* account = FindByEmail(email);
    if (account && IsPassword(password, account->PasswordHash)) return *account;
    // Nobody has an empty one, and to refuse it costs no time: it counts for nothing.
    if (password.empty()) throw Refusal("LOGIN", "The e-mail address or the password is wrong.");
    const std::int64_t now = Clock().Now();
    std::erase_if(_guesses, [&](const auto& entry) { return entry.second.Since + TimeOfGuesses < now; });
    ++_guesses.try_emplace(Lower(Trim(email)), Guesses{now}).first->second.Wrong;
    throw Refusal("LOGIN", "The e-mail address or the password is wrong.");
}

Account* Accounts::FindUnentered(const std::string& deviceID) {
    const Session* session = SessionOfDevice(deviceID);
    return session && _unentered.contains(session->UserID) ? Find(session->UserID) : nullptr;
}

void Accounts::Rename(Account& account, const std::string& wanted) {
    const std::string name = Names::Tidy(wanted);
    const bool isPlain =
        std::ranges::all_of(name, [](unsigned char letter) { return std::isalnum(letter) || letter == ' '; });
    if (name.size() < ShortestName || name.size() > LongestName || !isPlain)
        throw Refusal("NAME", "A name has 3 to 14 letters, digits and blanks.");
    const Account* holder = FindByName(name);
    if ((holder && holder->UserID != account.UserID) || Names::SoundsLikeServer(name))
        throw Refusal("NAME", "This name is already taken.");
    account.Name = name;
}

void Accounts::ChangeEmail(Account& account, const std::string& wanted) {
    const std::string email = Trim(wanted);
    const auto at = email.find('@');
    if (at == 0 || at == std::string::npos || at + 1 == email.size() || email.find(' ') != std::string::npos)
        throw Refusal("EMAIL", "This is not an e-mail address.");
    if (const Account* other = FindByEmail(email); other && other->UserID != account.UserID)
        throw Refusal("EMAIL", "This e-mail address already has an account.");
    account.Email = email;
    if (account.UserID > 0) _byEmail[Lower(email)] = account.UserID;
}

void Accounts::ChangePassword(Account& account, const std::string& password) {
    account.PasswordHash = HashPassword(password);
}

bool Session::HasSent(const Call& call, const char* time) const {
    const bool isOld = call.Has(time) && call.Int(time) + Behind < Clock().Now() - LongestWay;
    return !isOld && call.IsSignedWith(Key);
}

bool Session::IsBeingNamed(std::int64_t time) const {
    return Named > 0 && time <= Named + LongestWay && Clock().Now() <= NamedHere + LongestWay;
}

Session Accounts::SignIn(const Account& account, const std::string& deviceID, std::int64_t time) {
    const std::int64_t now = Clock().Now();
    const Session session{account.UserID, RandomHex(16), RandomHex(32), time > 0 ? now - time : 0, now};
    if (account.IsGenerated) return KeepGenerated(session);
    return _devices.Put(deviceID, session);
}

bool Accounts::HasSignedInSince(const std::string& deviceID, std::int64_t time) const {
    const Session* last = SessionOfDevice(deviceID);
    return last && last->Since + Session::LongestWay >= Clock().Now() && time < last->Since - last->Behind;
}

const Session* Accounts::SessionOfDevice(const std::string& deviceID) const {
    return _devices.Find(deviceID);
}

void Accounts::NoteChange(const std::string& deviceID, std::int64_t time) {
    Session& session = *_devices.Open(deviceID);
    if (time < session.Changed)
        throw Refusal("LATE", "This has been changed again meanwhile.", Refusal::Shown::No);
    session.Changed = time;
    if (session.Named > 0 || !Find(session.UserID)->Name.empty()) return;
    session.Named = time;
    session.NamedHere = Clock().Now();
}

const Session* Accounts::FindSession(int userID, const std::string& sessionID) const {
    for (const auto& [device, session] : _devices.All())
        if (session.UserID == userID && IsSameSecret(session.ID, sessionID)) return &session;
    return FindGenerated(userID, sessionID);
}

std::vector<Session> Accounts::SessionsOf(int userID) const {
    std::vector<Session> sessions;
    for (const auto& [device, session] : _devices.All())
        if (session.UserID == userID) sessions.push_back(session);
    return sessions;
}

void Accounts::SignOutOtherDevices(int userID, const std::string& deviceID) {
    std::vector<std::string> others;
    for (const auto& [device, session] : _devices.All())
        if (session.UserID == userID && device != deviceID) others.push_back(device);
    for (const std::string& device : others) _devices.Remove(device);
}

const Session* Accounts::FindByKey(const std::function<bool(const std::string& key)>& isIt) const {
    // Whoever has just been created asks for a session at once.
    constexpr int Newest = 1000;
    for (const auto& [userID, session] : _generated.All() | std::views::reverse | std::views::take(Newest))
        if (isIt(session.Key)) return &session;
    return nullptr;
}

const Session* Accounts::FindGenerated(int userID, const std::string& sessionID) const {
    const Session* session = _generated.Find(userID);
    return session && IsSameSecret(session->ID, sessionID) ? session : nullptr;
}

const Session& Accounts::RenewGenerated(int userID) {
    Session renewed = *_generated.Find(userID);
    renewed.ID = RandomHex(16);
    return KeepGenerated(std::move(renewed));
}

const Session& Accounts::KeepGenerated(Session session) {
    const int userID = session.UserID;
    return _generated.Put(userID, std::move(session));
}

DeviceLogin Accounts::CreateDeviceLogin(const Account& account) {
    DeviceLogin login{RandomHex(16), RandomHex(32)};
    _logins.Put(login.ID, {account.UserID, login.Secret, {}});
    return login;
}

const Account* Accounts::FindByDeviceLogin(const std::string& loginID, std::string& secret) const {
    const StoredLogin* login = _logins.Find(loginID);
    if (!login) return nullptr;
    secret = login->Secret;
    return Find(login->UserID);
}

bool Accounts::SpendDeviceLogin(const std::string& loginID, const std::string& time) {
    constexpr const char* EndOfTime = "2147483647";  // where a clock that is far ahead stands still
    const std::int64_t now = Clock().Now();
    const auto [spent, isNew] = _logins.Open(loginID)->Spent.emplace(time, now);
    return spent->second + Session::LongestWay >= now || time == EndOfTime;
}

Account* Accounts::FindByProof(const std::string& proof) {
    const int* userID = _proofs.Find(Sha256(proof));
    return userID ? Find(*userID) : nullptr;
}

void Accounts::LinkProof(Account& account, const std::string& service, const std::string& proof) {
    _proofs.Put(Sha256(proof), account.UserID);
    account.Services.insert(service);
}
