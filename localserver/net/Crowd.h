#pragma once
#include "base/Purse.h"

#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <limits>
#include <map>
#include <mutex>
#include <string>

// The guests who are connected to the server, at all ports. Guests who keep the server waiting for a minute
// are disconnected. If there is no room for a new guest, the server disconnects one who has not asked for
// anything yet, else the longest silent guest of the most crowded address. So no address can take all the
// room.
class Crowd {
  public:
    using Clock = std::chrono::steady_clock;
    enum class State {
        Asks,        // the guest's request has not arrived completely
        IsAnswered,  // the server works on the reply
        Takes,       // the guest has to take the next piece of the reply
        Talks        // has a WebSocket, on which pings show that the guest is there
    };

    // `files`: the number of files that the program may have open.
    explicit Crowd(std::size_t files);

    // Whether there is room for a new guest. If not, others have to go; waits for that for a second at most.
    bool MakeRoom();
    // Adds a guest of the port `door` and returns his number. Leave has to be called before the handle is
    // closed.
    int Enter(const void* door, int handle, std::string address);
    void Leave(int guest);
    // Notes the guest's state. His minute begins anew, also in the same state.
    void Note(int guest, State state);
    // Notes that more bytes of the guest's request have arrived. Unfinished long requests may take 32 MB
    // together; above that the oldest one has to go.
    void NoteSent(int guest, std::size_t bytes);
    // Whether the guest can get a WebSocket, which takes more files.
    bool MayTalk(int guest);
    // Whether a WebSocket may keep these bytes until the guest takes them; false when he has to go. All
    // guests together may leave 32 MB waiting; above that the guest who has taken nothing for the longest
    // time has to go.
    bool MayWait(int guest, std::size_t bytes);
    void NoteTaken(int guest, std::size_t bytes);
    // Ends the connections of guests who have kept the server waiting for a minute.
    void LetGo(Clock::time_point now = Clock::now());
    // Ends the connection of the guest who has to go first.
    void LetOneGo();
    void HangUp(const void* door);

  private:
    static constexpr int Nobody = std::numeric_limits<int>::max();
    struct Guest {
        const void* Door = nullptr;
        int Handle = 0;
        std::string Address{};
        State Is = State::Asks;
        Clock::time_point Since{};
        bool HasAsked = false, IsLeaving = false;
        std::size_t Files = 0, Sent = 0;
    };
    // Call these with `_mutex` locked. Only guests who came before `guest` have to go: a later one may just
    // be about to ask. With an address only its guests have to go.
    bool MakeRoom(std::unique_lock<std::mutex>& lock, std::size_t files, int guest = Nobody);
    void EndOne(int guest = Nobody, const std::string& address = {});
    static void End(Guest& guest);

    const std::size_t _room;
    std::mutex _mutex{};
    std::condition_variable _left{};
    std::map<int, Guest> _guests{};
    std::map<std::string, int> _crowds{};  // the number of guests by address
    std::size_t _files = 0;
    Purse<int> _unread{32 << 20}, _begun{32 << 20};
    int _last = 0;
};
