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
    bool IsGenerated = false;  // by a load test
};

// The clock of a device has been set, and what it sends looks old. With this refusal it is told the server's
// time ("st"). A device that signs that, too, is judged by the server's clock, and nobody can repeat a
// request of long ago.
class WrongClock : public Refusal {
    using Refusal::Refusal;
};

struct Session {
    static constexpr std::int64_t LongestWay = 60;  // seconds that a request may take to get here

    int UserID = 0;
    std::string ID{};
    std::string Key{};        // signs the requests, never travels after the login
    std::int64_t Behind = 0;  // seconds by which the clock of its device is behind ours
    // Not kept, since they matter for a minute only: when it began, and when the device signed the last
    // change of its player's name or login, and the first one of somebody without a name.
    std::int64_t Since = 0, Changed = 0, Named = 0;
    std::int64_t NamedHere = 0;  // by our clock: a device may say that it is tomorrow

    // Signed with its key, and not long ago: a stranger who finds an old address cannot use it again.
    bool HasSent(const Call& call, const char* time = "ts") const;
    bool IsBeingNamed(std::int64_t time) const;
};

// A login that the device keeps for itself: no e-mail, no password, only its secret.
struct DeviceLogin {
    std::string ID{};
    std::string Secret{};
};

// Who may play, and from which device. All of it survives a restart.
class Accounts {
  public:
    explicit Accounts(Vault& vault);

    // Each field may be empty. Refuses what is taken or not allowed.
    Account& Create(const std::string& name, const std::string& email, const std::string& password);
    // None of somebody who is known elsewhere will belong to a new player.
    void Avoid(int userID);
    // Nor any of these.
    void Reserve(int first, int count) { _reserved = {first, first + count}; }
    Account* Find(int userID) { return _accounts.Open(userID); }
    const Account* Find(int userID) const { return _accounts.Find(userID); }
    const std::map<int, Account>& All() const { return _accounts.All(); }
    const Account* FindByName(const std::string& name) const;
    const Account* FindByEmail(const std::string& email) const;
    // The same for all ways to type one address; empty when it is none.
    static std::string PlainEmail(const std::string& typed);
    // The account of a player who signs up once more because the reply was lost; none unless all three values
    // are its own.
    const Account* FindSignedUp(const Call& call);
    // Refuses with the same words whether the address or the password is wrong.
    const Account& FindByPassword(const Call& call);
    // Each door that compares a password asks here: for a while it refuses a guesser who has been wrong too
    // often.
    bool Opens(const Account* account, const std::string& password, const Call& guesser);
    bool MayGuess(const Call& guesser) const { return _guesses.MayGo(guesser); }
    // The account that this device has just made and that nobody has entered: its maker has missed the reply,
    // and may say it all again in other words.
    Account* FindUnentered(const std::string& deviceID);
    void NoteMade(int userID) { _unentered.insert(userID); }
    void NoteEntered(int userID) { _unentered.erase(userID); }
    // Whether the account may be called so and be reached there: either may be empty. New ones have no
    // number.
    bool MayHave(int userID, const std::string& name, const std::string& email) const;
    void Rename(Account& account, const std::string& name);
    void ChangeEmail(Account& account, const std::string& email);
    void ChangePassword(Account& account, const std::string& password);

    // A device has one session; a new one ends the one before, and that of the device on which its player has
    // not signed in for longest when he has many. Generated players share a device: each has one session.
    // The time is what the device believes it to be, or 0.
    Session SignIn(const Account& account, const std::string& deviceID, std::int64_t time);
    // Refuses a sign-in that comes late: the device has given it up and signed in again a moment ago. It
    // would end the session in which its player is.
    void CheckIsLatest(const Call& signIn) const;
    // Refuses a request that was not signed with the key of this session, or long ago. Without a session it
    // is nobody's.
    const Session& Check(const Session* session, const Call& call);
    const Session* SessionOfDevice(const std::string& deviceID) const;
    // Refuses a change that comes after one which the device has signed later: the player had given it up.
    void NoteChange(const std::string& deviceID, std::int64_t time);
    const Session* FindSession(int userID, const std::string& sessionID) const;
    std::vector<Session> SessionsOf(int userID) const;
    void SignOutOtherDevices(int userID, const std::string& deviceID);
    void EndSessions();  // of everybody
    // Those that have ended since this was asked, unless it was taken back.
    std::vector<Session> TakeEnded() { return std::exchange(_ended, {}); }

    // Of the generated player whose key this is; none when it is nobody's.
    const Session* FindByKey(const std::function<bool(const std::string& key)>& isIt) const;
    const Session* FindGenerated(int userID, const std::string& sessionID) const;
    const Session& RenewGenerated(int userID);  // with the same key

    DeviceLogin CreateDeviceLogin(const Account& account);
    // None when the id is unknown.
    const Account* FindByDeviceLogin(const std::string& loginID, std::string& secret) const;
    // Refuses when the device has signed in with this time of its clock before, and not just now: a stranger
    // who finds the address of an old login cannot use it again.
    void SpendDeviceLogin(const Call& login);

    // Sign-in services cannot be asked on this machine: the player whose proof it is, is the one who holds
    // it.
    Account* FindByProof(const std::string& proof);
    void LinkProof(Account& account, const std::string& service, const std::string& proof);

  private:
    struct StoredLogin {
        int UserID = 0;
        std::string Secret{};
        std::map<std::int64_t, std::int64_t> Spent{};  // the latest times of the device, and ours
    };
    const Session& KeepGenerated(Session session);
    void End(const std::string& device);
    // As they are kept; they refuse what is taken or not allowed.
    std::string CheckName(int userID, const std::string& wanted) const;
    std::string CheckEmail(int userID, const std::string& wanted) const;
    std::vector<std::string> DevicesOf(int userID) const;

    Shelf<int, Account> _accounts;
    Shelf<std::string, Session> _devices;
    Shelf<int, Session> _generated;
    Shelf<std::string, StoredLogin> _logins;
    Shelf<std::string, int> _proofs;  // digest to user id
    // By address in small letters. An account may have another one by now.
    std::map<std::string, int> _byEmail{};
    std::map<int, std::set<std::string>> _devicesOf{};  // a device may be another player's by now
    Guesses _guesses{};
    std::set<int> _unentered{};
    std::vector<Session> _ended{};
    int _nextID = 1000;               // lower ids are the server's own
    std::pair<int, int> _reserved{};  // the first, and the one behind the last
};
