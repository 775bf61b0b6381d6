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

// What became of the orders that carry a number ("netID"), for clients that have missed the reply. It is
// known for a minute, also when the player signs in elsewhere meanwhile, and of his last orders for as long
// as there is room: however long his line is gone, he will hear of what he has paid for.
//
// What is kept of a player is bounded, whatever he asks for, and what is kept of all of them too.
//
// An order that was given up is void. The system goes on sending it long after the client has closed the
// connection, so it comes when the player sees, and was told, that nothing was done. It is refused
// - when the client has asked what became of it, and has heard that there is no reply;
// - when the client has loaded everything anew since. Who compares the times at which both were signed asks
//   one clock, that of the device, whatever it shows. What leaves side by side with a load is seconds apart
//   at most; an order that is given up has been waited for longer. A clock that is set back just after a load
//   has its orders refused until it has caught up: a minute at most, since further back it has to sign our
//   time.
class Replies {
  public:
    explicit Replies(std::int64_t now) : _start(now) {}

    void Keep(int userID, const Call& call, const Json& reply, std::int64_t now);
    // For the page "retry": "0" says only that there is no reply. To a client that tells that the order left
    // `age` seconds ago "never" promises that it was not carried out, and won't be.
    std::string Tell(int userID, const std::string& number, std::int64_t now, std::optional<int> age = {});
    // The answer to an order that must not be carried out: "0" when it was given up, or its reply, when the
    // client sends it once more because the first answer was lost.
    std::optional<std::string> FindSettled(const Session& session, const Call& call, std::int64_t now) const;
    // The client knows all that was done until then.
    void NoteLoad(const Session& session, const Call& call, std::int64_t now);
    void ForgetLoad(const std::string& sessionID) {
        _loads.erase(sessionID);
    }  // the device's clock has been set
    // The client has started anew: what it asks from now on is no repetition.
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
        std::int64_t Forgotten = 0;  // when the newest of those came that are no longer known
    };
    void Forget(int userID, std::int64_t now);
    void ForgetSilent(std::int64_t now);  // what concerns players who ask for nothing any more
    void Drop(int userID, const std::string& number);
    std::optional<std::string> FindRepeated(int userID, const Call& call, std::int64_t now) const;

    std::int64_t _start, _nextLook = 0;
    std::map<int, OfPlayer> _replies{};
    Purse<std::pair<int, std::string>> _purse{16 << 20};  // by player and number
    struct Load {
        std::int64_t Signed = 0, Came = 0;  // by the clock of the device, and by ours
    };
    std::map<std::string, Load> _loads{};  // the last one of each session
};
