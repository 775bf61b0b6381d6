#pragma once
#include "base/Purse.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>

class Json;
struct Call;
struct Session;

// Keeps the replies to orders that have a number ("netID"), for clients that have missed them. Replies are
// kept for a minute, also when the player signs in again meanwhile. His last ones are kept for as long as
// there is room, so that he learns what he has paid for even after a long loss of connection. The memory for
// each player and for all of them together is limited.
//
// An order that the client has given up must not be carried out: the player was told that it has failed. The
// system may still deliver it after the client has closed the connection. The server refuses it
// - when the client has asked for its reply, and was told that there is none;
// - when the client has signed a load of the game more than 3 seconds after the order. Orders that are
//   sent side by side with a load are closer to it; clients wait longer before they give an order up.
//   Both times come from the device's clock. If that is set back just after a load, orders are refused
//   until it has caught up: for a minute at most, since requests that look older have to carry the
//   server's time.
class Replies {
  public:
    explicit Replies(std::int64_t now) : _start(now) {}

    void Keep(int userID, const Call& call, const Json& reply, std::int64_t now);
    // For the page "retry": the reply, or "0" if none is known. `age`: the seconds since the client has sent
    // the order, if it says so. It can then get "never": the order was not carried out and never will be.
    std::string Tell(int userID, const std::string& number, std::int64_t now, std::optional<int> age = {});
    // The answer to an order that must not be carried out again: "0" if it was given up; the first reply if
    // the client sends the order again because that was lost. None for a new order.
    std::optional<std::string> FindSettled(const Session& session, const Call& call, std::int64_t now) const;
    // Called when the client has loaded the game: it has given up all orders that it sent before.
    void NoteLoad(const Session& session, const Call& call, std::int64_t now);
    // Called when the device's clock was set, or the session has ended.
    void ForgetLoad(const std::string& sessionID) { _loads.erase(sessionID); }
    // Called when the client loads the whole game, as at each start: its next requests are new ones, even if
    // they look the same.
    void StartRun(int userID);

  private:
    struct Reply {
        std::string Request{};
        std::string Body{};
        std::int64_t Time = 0;
        bool MayRepeat = true;
    };
    struct OfPlayer {
        std::map<std::string, Reply> ByNumber{};
        std::int64_t Forgotten = 0;  // the time of the newest reply that was deleted
    };
    void Forget(int userID, std::int64_t now);
    void ForgetSilent(std::int64_t now);  // deletes old replies to players who send no requests now
    void Drop(int userID, const std::string& number);
    std::optional<std::string> FindRepeated(int userID, const Call& call, std::int64_t now) const;

    std::int64_t _start, _nextLook = 0;
    std::map<int, OfPlayer> _replies{};
    Purse<std::pair<int, std::string>> _purse{16 << 20};  // by player and number
    struct Load {
        std::int64_t Signed = 0, Came = 0;  // the time by the device's clock, and by the server's
    };
    std::map<std::string, Load> _loads{};  // the last load of each session
};
