#include "net/Crowd.h"

#include <sys/socket.h>

#include <algorithm>
#include <tuple>
#include <utility>

namespace {

constexpr std::size_t Reserve = 50;        // files for stored data and the ports themselves
constexpr std::size_t MostFiles = 10'000;  // limited, since each connection also has a thread
constexpr int MostOfAddress = 1200;        // connections: a hundred players, with twelve each
constexpr std::size_t FilesOfOne = 2;      // the guest's connection, and a bundle that he loads
constexpr std::size_t FilesOfTalk = 3;     // additional files for a WebSocket
constexpr std::chrono::seconds Patience{60};

}  // namespace

Crowd::Crowd(std::size_t files) : _room(std::min(files - std::min(files, Reserve), MostFiles)) {}

bool Crowd::MakeRoom() {
    std::unique_lock lock(_mutex);
    return MakeRoom(lock, FilesOfOne);
}

bool Crowd::MakeRoom(std::unique_lock<std::mutex>& lock, std::size_t files, int guest) {
    constexpr std::chrono::milliseconds Moment{50};
    constexpr int MostTries = 20;
    const auto hasRoom = [&] { return _files + files <= _room; };
    for (int tries = 0; !hasRoom() && tries < MostTries; ++tries) {
        EndOne(guest);
        _left.wait_for(lock, Moment, hasRoom);
    }
    return hasRoom();
}

int Crowd::Enter(const void* door, int handle, std::string address) {
    const std::lock_guard lock(_mutex);
    if (++_crowds[address] > MostOfAddress) EndOne(Nobody, address);
    _files += FilesOfOne;
    _guests[++_last] = {.Door = door,
                        .Handle = handle,
                        .Address = std::move(address),
                        .Since = Clock::now(),
                        .Files = FilesOfOne};
    return _last;
}

void Crowd::Leave(int guest) {
    const std::lock_guard lock(_mutex);
    const auto leaving = _guests.find(guest);
    const auto crowd = _crowds.find(leaving->second.Address);
    if (--crowd->second == 0) _crowds.erase(crowd);
    _files -= leaving->second.Files;
    _unread.Remove(guest);
    _begun.Remove(guest);
    _guests.erase(leaving);
    _left.notify_all();
}

void Crowd::Note(int guest, State state) {
    const std::lock_guard lock(_mutex);
    Guest& noted = _guests.at(guest);
    noted.Is = state;
    noted.Since = Clock::now();
    noted.HasAsked |= state == State::Takes;
    noted.Sent = 0;
    _begun.Remove(guest);
}

void Crowd::NoteSent(int guest, std::size_t bytes) {
    constexpr std::size_t Long = 16 << 10;  // bytes; shorter requests are not counted
    const std::lock_guard lock(_mutex);
    Guest& sending = _guests.at(guest);
    sending.Sent += bytes;
    if (sending.Sent <= Long) return;
    _begun.Grow(guest, bytes);
    while (const auto oldest = _begun.TakeSurplus()) End(_guests.at(*oldest));
}

bool Crowd::MayTalk(int guest) {
    std::unique_lock lock(_mutex);
    if (!MakeRoom(lock, FilesOfTalk, guest)) return false;
    _files += FilesOfTalk;
    _guests.at(guest).Files += FilesOfTalk;
    return true;
}

bool Crowd::MayWait(int guest, std::size_t bytes) {
    const std::lock_guard lock(_mutex);
    const Guest& waiting = _guests.at(guest);
    if (waiting.IsLeaving) return false;
    _unread.Grow(guest, bytes);
    while (const auto oldest = _unread.TakeSurplus()) End(_guests.at(*oldest));
    return !waiting.IsLeaving;
}

void Crowd::NoteTaken(int guest, std::size_t bytes) {
    const std::lock_guard lock(_mutex);
    const std::size_t unread = _unread.SizeOf(guest);
    unread > bytes ? _unread.Put(guest, unread - bytes) : _unread.Remove(guest);
}

void Crowd::LetGo(Clock::time_point now) {
    const std::lock_guard lock(_mutex);
    for (auto& [number, guest] : _guests)
        if (guest.Is != State::IsAnswered && guest.Since + Patience <= now) End(guest);
}

void Crowd::HangUp(const void* door) {
    const std::lock_guard lock(_mutex);
    for (auto& [number, guest] : _guests)
        if (guest.Door == door) End(guest);
}

void Crowd::LetOneGo() {
    const std::lock_guard lock(_mutex);
    EndOne();
}

void Crowd::EndOne(int guest, const std::string& address) {
    // Guests whose request is being worked on may stay: they may have paid for something.
    const auto claim = [&](const auto& entry) {
        const Guest& one = entry.second;
        const bool mayStay =
            one.IsLeaving || one.Is == State::IsAnswered || (!address.empty() && one.Address != address);
        return std::tuple(mayStay, one.HasAsked, -_crowds.at(one.Address), one.Since);
    };
    const auto end = _guests.lower_bound(guest);
    const auto least = std::ranges::min_element(_guests.begin(), end, {}, claim);
    if (least != end && !std::get<0>(claim(*least))) End(least->second);
}

void Crowd::End(Guest& guest) {
    guest.IsLeaving = true;
    ::shutdown(guest.Handle, SHUT_RDWR);
}
