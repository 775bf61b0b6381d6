#pragma once
#include "base/Purse.h"

#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <limits>
#include <map>
#include <mutex>
#include <string>

// Who is connected, at all ports of the server. Nobody keeps it waiting without end, and there is always room
// for a new guest: for him goes one who has asked nothing yet, then of those who share the most crowded
// address the one who has been silent for the longest. No address takes all the room.
class Crowd {
  public:
    using Clock = std::chrono::steady_clock;
    enum class State {
        Asks,        // the guest's request is awaited, up to its last letter
        IsAnswered,  // nothing is expected of the guest
        Takes,       // the next piece of what is sent to the guest
        Talks        // has a WebSocket, on which pings show that the guest is there
    };

    // So many files may the program have open; some of them it keeps for itself.
    explicit Crowd(std::size_t files);

    // Whether there is room for somebody new. Others are asked to go, and awaited for a second.
    bool MakeRoom();
    // A caller who opens the door counts as one of its guests until he leaves, which is before the handle is
    // closed.
    int Enter(const void* door, int handle, std::string address);
    void Leave(int guest);
    // Also that the guest goes on with the same: his time begins anew.
    void Note(int guest, State state);
    // So much more has come of what the guest asks. There is room for so much of all long requests that have
    // only begun: for more, the one that has begun first goes.
    void NoteSent(int guest, std::size_t bytes);
    // A WebSocket takes more files; false when there is no room.
    bool MayTalk(int guest);
    // Over a WebSocket something may wait for the guest until he takes it; false when he has to go. There is
    // room for so much of all of them: for more goes the guest who has taken nothing for the longest.
    bool MayWait(int guest, std::size_t bytes);
    void NoteTaken(int guest, std::size_t bytes);
    // Ends the connections of those who have kept the server waiting for too long.
    void LetGo(Clock::time_point now = Clock::now());
    // The one with the least claim to stay.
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
    // These need the lock. Of those who have come after the given guest nobody has to go: that one may just
    // be about to ask. With an address it is one of those who share it.
    bool MakeRoom(std::unique_lock<std::mutex>& lock, std::size_t files, int guest = Nobody);
    void EndOne(int guest = Nobody, const std::string& address = {});
    static void End(Guest& guest);

    const std::size_t _room;
    std::mutex _mutex{};
    std::condition_variable _left{};
    std::map<int, Guest> _guests{};
    std::map<std::string, int> _crowds{};  // by address
    std::size_t _files = 0;
    Purse<int> _unread{32 << 20}, _begun{32 << 20};
    int _last = 0;
};
