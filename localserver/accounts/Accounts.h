#pragma once
#include "accounts/Guesses.h"
#include "base/Call.h"
#include "base/vault/Shelf.h"

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

struct Account {
    int UserID = 0;
    std::string AccountID{};
    std::string Name{};  // empty until the player has chosen one
    std::string Email{};
    std::string PasswordHash{};
    std::set<std::string> Services{};
    bool IsGenerated = false;  // made by a load test
};

// Refuses a request whose time looks old, though perhaps only the device's clock is wrong. The refusal tells
// the server's time ("st"), and the device sends the request again with that time signed, too. A stranger who
// repeats an old request cannot sign it.
class WrongClock : public Refusal {
    using Refusal::Refusal;
};

struct Session {
    static constexpr std::int64_t LongestWay = 60;  // seconds that a request may take to get here

    int UserID = 0;
    std::string ID{};
    std::string Key{};        // signs the requests, never travels after the login
    std::int64_t Behind = 0;  // seconds by which the device's clock is behind the server's
    // The next four times are kept in memory only.
    std::int64_t Since = 0,  // when the session began
        Changed = 0,         // when the device sent its latest change of name or login, by its own clock
        Named = 0;           // when it sent its first change for a player without a name, by its own clock
    std::int64_t NamedHere = 0;  // when the server received that change, by the server's clock

    // Whether the call is signed with this session's key and at most `LongestWay` old, by the device's time
    // or by the server's ("st"): a stranger who finds the URL of an old call cannot use it again. A call
    // without the device's time counts as new. `time`: the key of the device's time.
    bool HasSent(const Call& call, const char* time = "ts") const;
    bool IsBeingNamed(std::int64_t time) const;
};

// A login that the device keeps for itself: no e-mail, no password, only its secret.
struct DeviceLogin {
    std::string ID{};
    std::string Secret{};
};

// The players' accounts and the sessions of their devices. Both are stored, so they survive a restart.
class Accounts {
  public:
    explicit Accounts(Vault& vault);

    // Each text may be empty. Refuses a taken or forbidden name or address, and a password of blanks only.
    Account& Create(const std::string& name, const std::string& email, const std::string& password);
    // New players get ids above this one, since stored data may still name it.
    void Avoid(int userID);
    // New players get none of these ids.
    void Reserve(int first, int count) { _reserved = {first, first + count}; }
    Account* Find(int userID) { return _accounts.Open(userID); }
    const Account* Find(int userID) const { return _accounts.Find(userID); }
    const std::map<int, Account>& All() const { return _accounts.All(); }
    const Account* FindByName(const std::string& name) const;
    const Account* FindByEmail(const std::string& email) const;
    // The address in small letters and without blanks around it; empty when the text is too long.
    static std::string PlainEmail(const std::string& typed);
    // The account that already has this name, address and password: the reply to its sign-up was lost, and
    // the player signs up again. Null without one.
    const Account* FindSignedUp(const Call& call);
    // Refuses with the same words whether the address or the password is wrong.
    const Account& FindByPassword(const Call& call);
    // Whether the password is the account's. Refuses a guesser who has been wrong too often within a minute.
    bool Opens(const Account* account, const std::string& password, const Call& guesser);
    bool MayGuess(const Call& guesser) const { return _guesses.MayGo(guesser); }
    // The account that this device has just made and not used yet: the reply was lost, and the player may
    // sign up again with another name, address or password.
    Account* FindUnentered(const std::string& deviceID);
    void NoteMade(int userID) { _unentered.insert(userID); }
    void NoteEntered(int userID) { _unentered.erase(userID); }
    // Whether the account may have this name and this address; either may be empty. `userID` is 0 for a new
    // account.
    bool MayHave(int userID, const std::string& name, const std::string& email) const;
    void Rename(Account& account, const std::string& name);
    void ChangeEmail(Account& account, const std::string& email);
    void ChangePassword(Account& account, const std::string& password);

    // A device has one session: a new one ends the one before. A player has at most 20 devices: a new one
    // ends the oldest session. Generated players share a device: each has one session. `time`: when
    // the device sent the request, by its own clock; 0 if unknown.
    Session SignIn(const Account& account, const std::string& deviceID, std::int64_t time);
    // Refuses a late sign-in that the device has given up: it would end the session that has begun since.
    void CheckIsLatest(const Call& signIn) const;
    // Refuses a request without a session, with another key, or signed too long ago.
    const Session& Check(const Session* session, const Call& call);
    const Session* SessionOfDevice(const std::string& deviceID) const;
    // Refuses a change that arrives after a later one of the same device: the player had given it up.
    void NoteChange(const std::string& deviceID, std::int64_t time);
    const Session* FindSession(int userID, const std::string& sessionID) const;
    std::vector<Session> SessionsOf(int userID) const;
    void SignOutOtherDevices(int userID, const std::string& deviceID);
    void EndSessions();  // ends the sessions of all devices, but not those of generated players
    // The sessions that have ended since the last call.
    std::vector<Session> TakeEnded() { return std::exchange(_ended, {}); }

    // The session of the generated player whose key `isIt` accepts. Looks only at the newest 1000 players;
    // null if none of them has such a key.
    const Session* FindByKey(const std::function<bool(const std::string& key)>& isIt) const;
    const Session* FindGenerated(int userID, const std::string& sessionID) const;
    const Session& RenewGenerated(int userID);  // a new session with the same key

    DeviceLogin CreateDeviceLogin(const Account& account);
    // The account of a device login, whose secret is put into `secret`. Null when the id is unknown.
    const Account* FindByDeviceLogin(const std::string& loginID, std::string& secret) const;
    // Refuses a login request that first came more than a minute ago, or is too old to tell: a stranger who
    // finds its URL cannot sign in with it.
    void SpendDeviceLogin(const Call& login);

    // This server cannot ask sign-in services: a proof belongs to the player who sent it first.
    Account* FindByProof(const std::string& proof);
    void LinkProof(Account& account, const std::string& service, const std::string& proof);

  private:
    struct StoredLogin {
        int UserID = 0;
        std::string Secret{};
        // The latest logins: when the device sent each, by its own clock, and when it first came, by the
        // server's.
        std::map<std::int64_t, std::int64_t> Spent{};
    };
    const Session& KeepGenerated(Session session);
    void End(const std::string& device);
    // The name and the address as they are stored. Both functions refuse what is taken or not allowed.
    std::string CheckName(int userID, const std::string& wanted) const;
    std::string CheckEmail(int userID, const std::string& wanted) const;
    std::vector<std::string> DevicesOf(int userID) const;

    Shelf<int, Account> _accounts;
    Shelf<std::string, Session> _devices;
    Shelf<int, Session> _generated;
    Shelf<std::string, StoredLogin> _logins;
    Shelf<std::string, int> _proofs;  // user ids by the digest of the proof
    // Player ids by address in small letters. An account may have changed its address since.
    std::map<std::string, int> _byEmail{};
    std::map<int, std::set<std::string>> _devicesOf{};  // some devices may belong to another player by now
    Guesses _guesses{};
    std::set<int> _unentered{};
    std::vector<Session> _ended{};
    int _nextID = 1000;               // lower ids are the server's own
    std::pair<int, int> _reserved{};  // reserved ids: the first, and the one after the last
};
