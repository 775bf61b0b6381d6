/*
 * Relays TCP connections between a client and a server and can hold back what they send, as if
 * packets were lost. One thread accepts clients and starts a thread for each, which connects to
 * the server and moves bytes both ways. In each direction Take collects bytes in a Direction, and
 * Send passes them on or puts them off. LosePackets may be called from outside meanwhile, so a
 * mutex guards its wishes.
 */
#pragma once
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <chrono>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

// The way from a client to its server. Packets can get lost on it while its connections stay. As a system
// does, it goes on sending them, with pauses that double; once the client has closed, for less than a minute.
class LossyWay {
  public:
    // Time passes `speed` times as fast as outside.
    LossyWay(std::string address, int port, double speed)
        : _address(std::move(address)), _port(port), _firstPause(0.2 / speed) {
        _listener = ::socket(AF_INET, SOCK_STREAM, 0);
        // Port 0 lets the system choose a free one, which is read back below for Url.
        sockaddr_in own = Place(0);
        socklen_t size = sizeof own;
        EXPECT_EQ(::bind(_listener, reinterpret_cast<sockaddr*>(&own), size), 0);
        EXPECT_EQ(::listen(_listener, 64), 0);
        ::getsockname(_listener, reinterpret_cast<sockaddr*>(&own), &size);
        _ownPort = ntohs(own.sin_port);
        _accepting = std::thread([this] { Accept(); });
    }
    ~LossyWay() {
        // The order matters: the flag is set before the shutdown wakes accept, and the accepting
        // thread is joined before the loop, because it adds to _connections.
        _isEnding = true;
        ::shutdown(_listener, SHUT_RDWR);
        _accepting.join();
        for (std::thread& connection : _connections) connection.join();
        ::close(_listener);
    }
    LossyWay(const LossyWay&) = delete;
    LossyWay& operator=(const LossyWay&) = delete;

    std::string Url() const { return "http://" + _address + ":" + std::to_string(_ownPort); }
    // All of them, or what is sent with these words in it.
    void LosePackets(bool lose, std::string with = {}) {
        const std::lock_guard lock(_mutex);
        _losesPackets = lose;
        _lost = std::move(with);
    }

  private:
    using Clock = std::chrono::steady_clock;
    // Held is what waits to be sent, Next the time of the next try, Pause the wait after another
    // loss, and Lost the failed tries so far.
    struct Direction {
        int From = -1, To = -1;
        std::string Held{};
        Clock::time_point Next{};
        std::chrono::duration<double> Pause{};
        int Lost = 0;
        bool IsOver = false;
    };

    sockaddr_in Place(int port) const {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_port = htons(static_cast<uint16_t>(port));
        ::inet_pton(AF_INET, _address.c_str(), &place.sin_addr);
        return place;
    }
    void Accept() {
        for (;;) {
            const int client = ::accept(_listener, nullptr, nullptr);
            if (_isEnding || client < 0) return;
            _connections.emplace_back([this, client] { Carry(client); });
        }
    }
    void Carry(int client) {
        const int server = ::socket(AF_INET, SOCK_STREAM, 0);
        const sockaddr_in there = Place(_port);
        ::connect(server, reinterpret_cast<const sockaddr*>(&there), sizeof there);
        Direction out{.From = client, .To = server}, back{.From = server, .To = client};
        // Goes on until the server has closed and its last bytes are delivered or given up.
        while (!_isEnding && !(back.IsOver && back.Held.empty())) {
            // A closed client would report itself in each round; poll passes over -1. The timeout
            // of 2 ms lets waiting bytes and _isEnding be noticed.
            std::array<pollfd, 2> ends{{{out.IsOver ? -1 : client, POLLIN, 0}, {server, POLLIN, 0}}};
            ::poll(ends.data(), ends.size(), 2);
            if (ends[0].revents) Take(out);
            if (ends[1].revents) Take(back);
            Send(out);
            Send(back);
        }
        ::close(client);
        ::close(server);
    }
    void Take(Direction& way) const {
        std::array<char, 65536> bytes{};
        const ssize_t size = ::recv(way.From, bytes.data(), bytes.size(), 0);
        if (size <= 0) way.IsOver = true;
        // Bytes that arrive while others wait join them and keep their schedule. A failed recv
        // returns -1, which must not become a length.
        if (size <= 0 || !way.Held.empty()) return void(way.Held.append(bytes.data(), size > 0 ? size : 0));
        way.Held.assign(bytes.data(), static_cast<size_t>(size));
        way.Next = Clock::now();
        way.Pause = std::chrono::duration<double>(_firstPause);
        way.Lost = 0;
    }
    bool IsLost(const std::string& packet) const {
        const std::lock_guard lock(_mutex);
        return _losesPackets && packet.find(_lost) != std::string::npos;
    }
    void Send(Direction& way) const {
        if (!way.Held.empty() && Clock::now() >= way.Next) {
            if (IsLost(way.Held)) {
                // At speed 1 the tries come after 0, 0.2, 0.6 and 1.4 seconds. The ninth loss
                // falls at 0.2 * 255 = 51 seconds, and then the bytes are dropped if their sender
                // has closed.
                way.Next += std::chrono::duration_cast<Clock::duration>(way.Pause);
                way.Pause *= 2;
                if (++way.Lost > 8 && way.IsOver) way.Held.clear();
                return;
            }
            // send may take just a part. MSG_NOSIGNAL turns a closed receiver into an error
            // instead of a signal that ends the program.
            for (size_t sent = 0; sent < way.Held.size();) {
                const ssize_t size =
                    ::send(way.To, way.Held.data() + sent, way.Held.size() - sent, MSG_NOSIGNAL);
                if (size <= 0) break;
                sent += static_cast<size_t>(size);
            }
            way.Held.clear();
        }
        // Passes the end on after the last bytes, for this direction alone, so a reply can still
        // come back.
        if (way.IsOver && way.Held.empty()) ::shutdown(way.To, SHUT_WR);
    }

    std::string _address;
    int _port, _ownPort = 0, _listener = -1;
    double _firstPause;
    std::atomic<bool> _isEnding = false;
    mutable std::mutex _mutex{};
    bool _losesPackets = false;
    std::string _lost{};
    std::vector<std::thread> _connections{};
    std::thread _accepting{};
};
