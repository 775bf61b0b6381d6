/*
 * Creates and finds player accounts, checks passwords and signed requests, and starts and ends
 * sessions. Accounts, sessions, device logins and proofs are kept in shelves of the vault. The
 * indexes by address and by user are rebuilt from those shelves at the start and may hold outdated
 * entries, so lookups compare a hit with the shelf before they use it. A login leads to SignIn,
 * whose session key then signs the requests that Check accepts. Sessions that end or are replaced
 * gather in a list until TakeEnded fetches them. Guess counts and the set of unentered accounts
 * are in memory only, so a restart forgets them.
 */
#include "accounts/Accounts.h"

#include "accounts/Passwords.h"
#include "base/Clock.h"
#include "base/Names.h"
#include "base/Secrets.h"

#include <algorithm>
#include <cctype>
#include <ranges>

namespace {

// Both limits count bytes after Names::Tidy. The refusal in CheckName spells them out as "3 to
// 14", so change the text with them.
constexpr std::size_t ShortestName = 3;
constexpr std::size_t LongestName = 14;
constexpr std::size_t LongestEmail = 254;
constexpr std::size_t LongestTyped = 300;  // bytes of a name or an address, with the blanks around it
constexpr std::size_t MostDevices = 20;
// Login times remembered for one device login. With fewer, SpendDeviceLogin would sooner refuse a
// late request as too old to tell.
constexpr std::size_t MostSpent = 30;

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

// Whether the text looks like "name@house.org".
bool IsEmail(std::string_view text) {
    // The first "@" splits the text and a second one is refused below. Bytes above 127 pass, so
    // addresses need not be ASCII.
    const auto at = text.find('@');
    if (at == 0 || at == std::string_view::npos || text.size() > LongestEmail) return false;
    if (std::ranges::any_of(text, [](unsigned char letter) { return letter <= ' ' || letter == 127; }))
        return false;
    std::string_view house = text.substr(at + 1);
    const auto ending = house.rfind('.');
    // At least two characters must follow the last dot: for "b.co" the size 4 minus the position 1
    // is 3, which passes, while "b.c" gives 2 and fails. An empty house has no dot, so front() is
    // not reached for it.
    return ending != 0 && ending != std::string_view::npos && house.size() - ending > 2 &&
           house.find('@') == std::string_view::npos && house.find("..") == std::string_view::npos &&
           house.front() != '.';
}

// Whether the call has a time of the server ("st") that is at most `LongestWay` old. Call this after the
// check of the signature, which covers that time.
bool SignsOurTime(const Call& call) {
    return call.Has("st") && call.Int("st") + Session::LongestWay >= Clock().Now();
}

Json PrintAccount(const Account& account) {
    return {{"aid", account.AccountID},
            {"name", account.Name},
            {"email", account.Email},
            {"password", account.PasswordHash},
            {"services", Json::ListOf(account.Services)},
            {"generated", int(account.IsGenerated)}};
}

// The id is the shelf's key, so PrintAccount does not store it. The other fields must have the
// same names here and there, or they are not read back.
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

// Leaves out the times that are kept in memory only. A session read back therefore has Since 0 and
// counts as older than those begun after the restart.
Json PrintSession(const Session& session) {
    return {{"uid", session.UserID}, {"sid", session.ID}, {"key", session.Key}, {"behind", session.Behind}};
}

// A template on the key, since one shelf of sessions is keyed by device and the other by user id.
// The id is taken from the stored session in both cases.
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
              for (const auto& [time, spent] : kept["spent"].AsMembers())
                  login.Spent[Json(time).Int()] = spent.Int();
              while (login.Spent.size() > MostSpent) login.Spent.erase(login.Spent.begin());
              return login;
          },
          [](const StoredLogin& login) {
              Json kept{{"uid", login.UserID}, {"secret", login.Secret}};
              for (const auto& [time, spent] : login.Spent) kept["spent"][std::to_string(time)] = spent;
              return kept;
          }),
      _proofs(
          vault, "proofs", [](const std::string&, const Json& kept) { return int(kept.Int()); },
          [](const int& userID) { return Json(userID); }) {
    // Rebuilds what is not stored: the next free id and the index by address. If the highest
    // stored id is 1500, the next player gets 1501.
    for (const auto& [userID, account] : _accounts.All()) {
        Avoid(userID);
        if (!account.Email.empty()) _byEmail[Lower(account.Email)] = userID;
    }
    // Adds a device to the index of its session's user. It serves the stored sessions now and is
    // also given to the shelf, so that devices it reports later are indexed as well.
    const auto note = [this](const std::string& device) {
        if (const Session* session = _devices.Find(device)) _devicesOf[session->UserID].insert(device);
    };
    for (const auto& [device, session] : _devices.All()) note(device);
    _devices.WhenTakenBack(note);
}

void Accounts::Avoid(int userID) { _nextID = std::max(_nextID, userID + 1); }

// The checks run before an id is taken, so a refusal uses up no id and stores nothing. Meanwhile
// the account has UserID 0, which makes a name or an address held by anyone count as taken.
Account& Accounts::Create(const std::string& name, const std::string& email, const std::string& password) {
    Account account;
    if (!name.empty()) Rename(account, name);
    if (!email.empty()) ChangeEmail(account, email);
    if (!password.empty()) ChangePassword(account, password);
    // Jumps over the reserved ids in one step: with 2000 to 2099 reserved, a next id of 2000
    // becomes 2100.
    if (_nextID >= _reserved.first && _nextID < _reserved.second) _nextID = _reserved.second;
    account.UserID = _nextID++;
    account.AccountID = RandomHex(6);
    // ChangeEmail could not index the address above, as the account had no id yet.
    if (!account.Email.empty()) _byEmail[Lower(account.Email)] = account.UserID;
    return _accounts.Put(account.UserID, account);
}

// Compares with each account in turn, as Names::AreSame decides what is equal and a map could not
// look that up. Players without a name are skipped, so an empty text finds none of them.
const Account* Accounts::FindByName(const std::string& name) const {
    if (name.size() > LongestTyped) return nullptr;
    for (const auto& [userID, account] : _accounts.All())
        if (!account.Name.empty() && Names::AreSame(account.Name, name)) return &account;
    return nullptr;
}

// The password is tried only after name and address match. A wrong one then counts as a guess, and
// Opens may throw when there were too many.
const Account* Accounts::FindSignedUp(const Call& call) {
    const std::string email = Names::Trim(call.Text("newemail")), password = call.Text("newpassword");
    const Account* account =
        email.empty() || password.empty() ? nullptr : FindByName(call.Text("newusername"));
    return account && IsSame(account->Email, email) && Opens(account, password, call) ? account : nullptr;
}

const Account* Accounts::FindByEmail(const std::string& email) const {
    const std::string wanted = PlainEmail(email);
    const auto found = wanted.empty() ? _byEmail.end() : _byEmail.find(wanted);
    const Account* account = found == _byEmail.end() ? nullptr : Find(found->second);
    return account && Lower(account->Email) == wanted ? account : nullptr;
}

std::string Accounts::PlainEmail(const std::string& typed) {
    return typed.size() > LongestTyped ? "" : Lower(Names::Trim(typed));
}

bool Accounts::Opens(const Account* account, const std::string& password, const Call& guesser) {
    if (password.empty()) return false;  // no account has an empty password, so this needs no slow hash
    // Asked before any hash is computed, so a guesser over the limit costs little. Even the right
    // password is refused until the guesses are forgotten.
    if (!MayGuess(guesser))
        throw Refusal("LOGIN", "Too many wrong passwords. Please wait a minute and try again.");
    // Without an account no spelling matches, so a login with an unknown address is counted as a
    // wrong guess, too.
    const auto isHis = [&](const std::string& spelling) {
        return account && IsPassword(spelling, account->PasswordHash);
    };
    if (std::ranges::any_of(SpellingsOf(password), isHis)) return true;
    _guesses.NoteWrong(guesser);
    return false;
}

const Account& Accounts::FindByPassword(const Call& call) {
    const Account* account = FindByEmail(call.Text("email"));
    if (!Opens(account, call.Text("password"), call))
        throw Refusal("LOGIN", "The e-mail address or the password is wrong.");
    // Opens does not return true for a null account, so there is one here.
    return *account;
}

Account* Accounts::FindUnentered(const std::string& deviceID) {
    const Session* session = SessionOfDevice(deviceID);
    return session && _unentered.contains(session->UserID) ? Find(session->UserID) : nullptr;
}

std::string Accounts::CheckName(int userID, const std::string& wanted) const {
    // A text that is too long becomes empty, which the check of the length below then refuses.
    std::string name = wanted.size() > LongestTyped ? "" : Names::Tidy(wanted);
    const bool isPlain =
        std::ranges::all_of(name, [](unsigned char letter) { return std::isalnum(letter) || letter == ' '; });
    if (name.size() < ShortestName || name.size() > LongestName || !isPlain)
        throw Refusal("NAME", "A name has 3 to 14 letters, digits and spaces.");
    const Account* holder = FindByName(name);
    // The player's own name is no obstacle, so it can be changed to another spelling that
    // Names::AreSame takes for the same.
    if ((holder && holder->UserID != userID) || Names::SoundsLikeServer(name))
        throw Refusal("NAME", "This name is already taken.");
    return name;
}

std::string Accounts::CheckEmail(int userID, const std::string& wanted) const {
    std::string email = wanted.size() > LongestTyped ? "" : Names::Trim(wanted);
    if (!IsEmail(email)) throw Refusal("EMAIL", "This is not an e-mail address.");
    if (const Account* other = FindByEmail(email); other && other->UserID != userID)
        throw Refusal("EMAIL", "This e-mail address already has an account.");
    // The address is stored with its capitals as typed. Only the comparisons use small letters.
    return email;
}

// Runs the same checks as the real change, so both agree, and turns a Refusal into false. Other
// exceptions pass through.
bool Accounts::MayHave(int userID, const std::string& name, const std::string& email) const {
    try {
        if (!name.empty()) CheckName(userID, name);
        if (!email.empty()) CheckEmail(userID, email);
        return true;
    } catch (const Refusal&) {
        return false;
    }
}

void Accounts::Rename(Account& account, const std::string& wanted) {
    account.Name = CheckName(account.UserID, wanted);
}

void Accounts::ChangeEmail(Account& account, const std::string& wanted) {
    account.Email = CheckEmail(account.UserID, wanted);
    // An account that Create is still filling has id 0 and must not enter the index. The entry of
    // the former address stays, and FindByEmail sees through it.
    if (account.UserID > 0) _byEmail[Lower(account.Email)] = account.UserID;
}

void Accounts::ChangePassword(Account& account, const std::string& password) {
    // Refusing what is empty after tidying keeps the rule that Opens relies on: no account has an
    // empty password.
    const std::string tidy = TidyPassword(password);
    if (tidy.empty()) throw Refusal("PASSWORD", "A password needs more than spaces.");
    account.PasswordHash = HashPassword(tidy);
}

bool Session::HasSent(const Call& call, const char* time) const {
    // Adding Behind turns the device's time into the server's. With Behind 100, a call of device
    // time 1000 counts as sent at 1100 and is old once the server's clock is past 1160.
    const bool isOld = call.Has(time) && call.Int(time) + Behind < Clock().Now() - LongestWay;
    return call.IsSignedWith(Key) && (!isOld || SignsOurTime(call));
}

// Each comparison stays within one clock: the change's time against the device's own Named, and
// the present against the server's NamedHere. A wrong device clock thus cannot stretch the minute.
bool Session::IsBeingNamed(std::int64_t time) const {
    return Named > 0 && time <= Named + LongestWay && Clock().Now() <= NamedHere + LongestWay;
}

Session Accounts::SignIn(const Account& account, const std::string& deviceID, std::int64_t time) {
    const std::int64_t now = Clock().Now();
    const Session session{account.UserID, RandomHex(16), RandomHex(32), time > 0 ? now - time : 0, now};
    if (account.IsGenerated) return KeepGenerated(session);
    std::vector<std::string> devices = DevicesOf(account.UserID);
    // This device's old session will be replaced anyway, so it must not count towards the limit.
    // With 20 others the oldest ends, and 19 plus the new one make 20.
    std::erase(devices, deviceID);
    if (devices.size() >= MostDevices)
        End(*std::ranges::min_element(
            devices, {}, [&](const std::string& device) { return _devices.Find(device)->Since; }));
    // Asked again after the possible End, so that the index is written back without devices that
    // have ended or gone to another player.
    devices = DevicesOf(account.UserID);
    _devicesOf[account.UserID] = {devices.begin(), devices.end()};
    _devicesOf[account.UserID].insert(deviceID);
    // The device's former session may belong to another player. It must end before Put replaces
    // it, or it would not be noted in `_ended`.
    End(deviceID);
    return _devices.Put(deviceID, session);
}

// End leaves the index alone, so entries without a session, or with another user's, are filtered
// here. Each device returned has a session, and callers use Find on it without a check for null.
std::vector<std::string> Accounts::DevicesOf(int userID) const {
    std::vector<std::string> devices;
    const auto known = _devicesOf.find(userID);
    if (known == _devicesOf.end()) return devices;
    for (const std::string& device : known->second)
        if (const Session* session = _devices.Find(device); session && session->UserID == userID)
            devices.push_back(device);
    return devices;
}

void Accounts::CheckIsLatest(const Call& signIn) const {
    const Session* last = SessionOfDevice(signIn.Text("devid"));
    const std::int64_t now = Clock().Now();
    // If the server's clock was set back since, the times don't tell which sign-in came first.
    if (!last || last->Since + Session::LongestWay < now || last->Since > now) return;
    // Since minus Behind is the start of the session by the device's clock. A sign-in sent at 900
    // and received at 1000 gives Behind 100 and the limit 900, so one sent at 895 is late.
    const bool isLate =
        signIn.Has("st") ? signIn.Int("st") < last->Since : signIn.Int("ts") < last->Since - last->Behind;
    if (isLate) throw WrongClock("LATE", "This device has signed in again meanwhile.", Refusal::Shown::No);
}

const Session& Accounts::Check(const Session* session, const Call& call) {
    constexpr auto Ended = "This session has ended. Please sign in again.";
    if (!session || !call.IsSignedWith(session->Key)) throw Refusal("SESSION", Ended);
    // The key was right, so only the time is at fault. WrongClock lets the device repeat the
    // request with "st".
    if (!session->HasSent(call)) throw WrongClock("SESSION", Ended);
    if (!call.Has("st")) return *session;
    // A signed "st" shows that the device's clock has moved, so Behind is measured anew. The loop
    // finds the device whose session this is; a generated player's session has none and stays as
    // it is.
    for (const std::string& device : DevicesOf(session->UserID)) {
        if (_devices.Find(device) != session) continue;
        Session& own = *_devices.Open(device);
        own.Behind = Clock().Now() - call.Int("ts");
        // The last change was timed by the clock before it moved. If that had been ahead,
        // NoteChange would refuse new changes as late.
        own.Changed = 0;
    }
    return *session;
}

const Session* Accounts::SessionOfDevice(const std::string& deviceID) const {
    return _devices.Find(deviceID);
}

// The device must have a session, and its user an account. Call this before a new name is stored,
// since the first naming is noted only while the name is empty. An equal time passes, so the same
// change may be sent twice.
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
    for (const std::string& device : DevicesOf(userID))
        if (const Session* session = _devices.Find(device); IsSameSecret(session->ID, sessionID))
            return session;
    return FindGenerated(userID, sessionID);
}

std::vector<Session> Accounts::SessionsOf(int userID) const {
    std::vector<Session> sessions;
    for (const std::string& device : DevicesOf(userID)) sessions.push_back(*_devices.Find(device));
    return sessions;
}

// DevicesOf returns a copy, so ending sessions does not disturb the loop.
void Accounts::SignOutOtherDevices(int userID, const std::string& deviceID) {
    for (const std::string& device : DevicesOf(userID))
        if (device != deviceID) End(device);
}

// The device's name is copied, as End takes a reference and the original lies in the entry that
// End removes.
void Accounts::EndSessions() {
    while (!_devices.All().empty()) End(std::string(_devices.All().begin()->first));
}

void Accounts::End(const std::string& device) {
    const Session* session = std::as_const(_devices).Find(device);
    if (!session) return;
    // Copied before Remove, since the pointer leads into the shelf.
    _ended.push_back(*session);
    _devices.Remove(device);
}

// Ids grow with each new player, so walking the map backwards meets the newest first.
const Session* Accounts::FindByKey(const std::function<bool(const std::string& key)>& isIt) const {
    // A generated player asks for a session right after its creation, so only the newest are compared.
    constexpr int Newest = 1000;
    for (const auto& [userID, session] : _generated.All() | std::views::reverse | std::views::take(Newest))
        if (isIt(session.Key)) return &session;
    return nullptr;
}

const Session* Accounts::FindGenerated(int userID, const std::string& sessionID) const {
    const Session* session = _generated.Find(userID);
    return session && IsSameSecret(session->ID, sessionID) ? session : nullptr;
}

// The player must already have a generated session. The copy keeps its key and its clock
// difference, so the device can go on signing as before.
const Session& Accounts::RenewGenerated(int userID) {
    Session renewed = *_generated.Find(userID);
    renewed.ID = RandomHex(16);
    return KeepGenerated(std::move(renewed));
}

const Session& Accounts::KeepGenerated(Session session) {
    const int userID = session.UserID;
    // The replaced session is noted as ended first, because Put overwrites what `last` points to.
    if (const Session* last = _generated.Find(userID)) _ended.push_back(*last);
    return _generated.Put(userID, std::move(session));
}

DeviceLogin Accounts::CreateDeviceLogin(const Account& account) {
    DeviceLogin login{RandomHex(16), RandomHex(32)};
    _logins.Put(login.ID, {account.UserID, login.Secret, {}});
    return login;
}

// `secret` is left untouched when the id is unknown. Finding the account proves nothing yet: the
// caller still has to check the signature with the secret.
const Account* Accounts::FindByDeviceLogin(const std::string& loginID, std::string& secret) const {
    const StoredLogin* login = _logins.Find(loginID);
    if (!login) return nullptr;
    secret = login->Secret;
    return Find(login->UserID);
}

// The login id must be known, so call this after FindByDeviceLogin and the check of the signature.
void Accounts::SpendDeviceLogin(const Call& login) {
    if (SignsOurTime(login)) return;
    const std::int64_t now = Clock().Now(), time = login.Int("ts");
    auto& spent = _logins.Open(login.Text("lServiceID"))->Spent;
    // Login times that were forgotten are earlier than all times in `spent`.
    const bool mayBeSpent = spent.size() >= MostSpent && time < spent.begin()->first;
    // emplace keeps the first arrival if the time is already there. A login that first came at
    // 1000 may be repeated until 1060 and is refused from 1061. A time that is new here is stored
    // with `now` and passes.
    if (mayBeSpent || spent.emplace(time, now).first->second + Session::LongestWay < now)
        throw WrongClock("SESSION", "This session has ended. Please sign in again.");
    if (spent.size() > MostSpent) spent.erase(spent.begin());
}

// The shelf is keyed by the digest, so the proof itself is not stored.
Account* Accounts::FindByProof(const std::string& proof) {
    const int* userID = _proofs.Find(Sha256(proof));
    return userID ? Find(*userID) : nullptr;
}

// The account needs its id already, so link it after Create. This does not look for an earlier
// owner; ask FindByProof first.
void Accounts::LinkProof(Account& account, const std::string& service, const std::string& proof) {
    _proofs.Put(Sha256(proof), account.UserID);
    account.Services.insert(service);
}
