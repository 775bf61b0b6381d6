#pragma once
#include "base/Files.h"

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

struct Call;

struct Account {
    int UserID = 0;
    std::string AccountID{};
    std::string Name{};  // empty until the player has chosen one
    std::string Email{};
    std::string PasswordHash{};
    std::set<std::string> Services{};
    bool IsGenerated = false;  // by a load test
};

struct Session {
    static constexpr std::int64_t LongestWay = 60;  // seconds that a request may take to get here

    int UserID = 0;
    std::string ID{};
    std::string Key{};        // signs the requests, never travels after the login
    std::int64_t Behind = 0;  // seconds by which the clock of its device is behind ours
    std::int64_t Since = 0;   // when it began; not kept, since it matters for a minute only

    // Signed with its key, and not long ago: whoever finds an old address cannot use it again.
    bool HasSent(const Call& call, const char* time = "ts") const;
};

// A login that the device keeps for itself: no e-mail, no password, only its secret.
struct DeviceLogin {
    std::string ID{};
    std::string Secret{};
};

// Who may play, and from which device. All of it survives a restart.
class Accounts {
  public:
    explicit Accounts(Ledger ledger);

    // Each field may be empty. Refuses what is taken or not allowed.
    Account& Create(const std::string& name, const std::string& email, const std::string& password);
    Account* Find(int userID);
    const Account* Find(int userID) const;
    const std::map<int, Account>& All() const { return _accounts; }
    Account* FindByName(const std::string& name);
    // Of somebody who signs up once more, because he has missed the reply; none unless all three are his.
    Account* FindSignedUp(const std::string& name, const std::string& email, const std::string& password);
    // Refuses with the same words whether the address or the password is wrong.
    Account& FindByPassword(const std::string& email, const std::string& password);
    void Rename(Account& account, const std::string& name);
    void ChangeEmail(Account& account, const std::string& email);
    void ChangePassword(Account& account, const std::string& password);

    // A device has one session; a new one ends the one before. Generated players share a device: each of them
    // has one session.
    // The time is what the device believes it to be, or 0.
    Session SignIn(const Account& account, const std::string& deviceID, std::int64_t time);
    // Whether this sign-in comes late: the device has given it up and signed in again a moment ago. It would
    // end the session in which its player is. An hour later only a clock that was set back has older times.
    bool HasSignedInSince(const std::string& deviceID, std::int64_t time) const;
    const Session* SessionOfDevice(const std::string& deviceID) const;
    const Session* FindSession(int userID, const std::string& sessionID) const;
    std::vector<Session> SessionsOf(int userID) const;
    void SignOutOtherDevices(int userID, const std::string& deviceID);

    // Of the generated player whose key this is; none when it is nobody's.
    const Session* FindByKey(const std::function<bool(const std::string& key)>& isIt) const;
    const Session* FindGenerated(int userID, const std::string& sessionID) const;
    const Session& RenewGenerated(int userID);  // with the same key

    DeviceLogin CreateDeviceLogin(const Account& account);
    // None when the id is unknown.
    Account* FindByDeviceLogin(const std::string& loginID, std::string& secret);
    // False when the device has signed in with this time of its clock before, and not just now: whoever finds
    // the address of an old login cannot use it again.
    bool SpendDeviceLogin(const std::string& loginID, const std::string& time);

    // Sign-in services cannot be asked on this machine: whoever holds a proof is the player it belongs to.
    Account* FindByProof(const std::string& proof);
    void LinkProof(Account& account, const std::string& service, const std::string& proof);

    void Save();  // what has changed since the last time

  private:
    struct StoredLogin {
        int UserID = 0;
        std::string Secret{};
        std::map<std::string, std::int64_t> Spent{};  // times of the device, and ours
    };
    void Read(const Json& account);
    void Keep(const char* table, const std::string& key, Json value) {
        _changes[table][key] = std::move(value);
    }
    const Session& KeepGenerated(Session session);

    Ledger _ledger;
    Json _changes = Json::Object();
    std::set<int> _changedAccounts{};
    std::map<int, Account> _accounts{};
    std::map<std::string, Session> _devices{};
    std::map<int, Session> _generated{};
    std::map<std::string, StoredLogin> _logins{};
    std::map<std::string, int> _proofs{};  // digest to user id
    int _nextID = 1000;                    // lower ids are the server's own
};
