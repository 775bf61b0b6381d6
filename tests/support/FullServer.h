#pragma once
#include "support/ClosedPort.h"

#include <array>

// A port of this machine that takes no more connections: a client that connects waits without an answer.
class FullServer : public ClosedPort {
  public:
    FullServer() {
        listen(Socket, 0);
        for (int& guest : _guests) {
            guest = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
            connect(guest, reinterpret_cast<const sockaddr*>(&Address), sizeof Address);
        }
    }
    ~FullServer() {
        for (const int guest : _guests) close(guest);
    }

  private:
    std::array<int, 4> _guests{};
};
